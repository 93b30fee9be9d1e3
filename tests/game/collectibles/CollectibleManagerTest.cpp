/*
 * Checks what the collectible manager makes of the server's statistics: which news it announces,
 * which rooms count as open, and which bet limits apply. A test dispatches the start of the app
 * with a first state and then sends updates, which the manager compares with what it knew. The
 * fixture writes each announced event to the diary, so a test reads the news in order as one
 * string.
 */
#include "engine/value/Format.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/events/EventManager.h"
#include "game/net/models/Levels.h"
#include "game/net/models/StartUpInfo.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/RoomInformation.h"
#include "tests/game/net/NetworkTest.h"

namespace Velmora {
namespace {

using Rooms = std::vector<CollectibleStatNode>;
using enum CollectionAwardTypes;

// Holds the edge cases of an award: a chip amount beyond 32 bits, a zero that must not be told,
// and a fraction that is cut off, so 250.9 becomes 250 points.
const NextCollectionAwardState PROMISED{
    {{RoomUnlock, 1}, {RoomChipAward, 5'000'000'000}, {RoomXPAward, 0}, {RoomLoyaltyAward, 250.9_dec}}};

class CollectibleManagerTest : public NetworkTest {
 protected:
  Ref<CollectibleManager> collectibles = CollectibleManager::GetInstance();

  CollectibleManagerTest() {
    int id = 0;
    // Gives the rooms the ids 1 to 3 that the nodes of the tests refer to. Room 4 has no entry,
    // which makes 3 the last room.
    for (const char* room : {"corvel", "tarnhold", "carnivelle"})
      The<RoomInformation>().SetRoomId("FreeBet", room, ++id);
    PlayerProgressManager::GetInstance()->unlocks = std::make_shared<Unlocks>(Unlocks{.games = {"FreeBet"}});
    // With the last room complete there is no next one to open, yet the event still comes, with
    // the id 4 and the flag set.
    CollectibleManager::RoomUnlocked.Subscribe(player, [this](int room, bool isLast) {
      diary.push_back(Format(isLast ? "no room {0}" : "room {0}", room));
    });
    for (const auto& [event, name] : {std::pair{&CollectibleManager::CollectibleChipsAwarded, "chips"},
                                      {&CollectibleManager::CollectibleXPAwarded, "xp"},
                                      {&CollectibleManager::CollectibleLoyaltyAwarded, "points"}}) {
      event->Subscribe(
          player, [this, name](std::int64_t amount) { diary.push_back(Format("{0} {1}", amount, name)); });
    }
  }

  static std::shared_ptr<PlayerCollectiblesResponse> Stats(const char* game, const Rooms& rooms,
                                                           int maxBet = 500) {
    return std::make_shared<PlayerCollectiblesResponse>(
        std::vector{CollectibleStatRoot{.name = game, .maxBet = maxBet, .nodes = rooms}});
  }
  // Sets the state that later updates are compared with. It replaces what an earlier case has
  // left, so the cases of a loop don't depend on each other.
  static void StartWith(const Rooms& rooms) {
    const auto info = std::make_shared<StartUpInfo>();
    info->commonValue = std::make_shared<Common>(Common{.collectibleEvent = Stats("FreeBet", rooms)});
    EventManager::AppStart.Dispatch(info);
  }
};

TEST_F(CollectibleManagerTest, WhatHasChangedIsToldInOrderAndOnlyOnce) {
  const CollectibleStatNode promising{.id = 1, .collectionsCount = 1, .nextAwards = PROMISED};
  // Only the first two rows bring news. The others stay silent: an unlock taken back, a count that
  // is missing before or after, awards that were not promised before the count rose, and a room
  // that the earlier state did not hold. The awards told are those promised in the state before,
  // since the new one names the next set.
  const struct {
    Rooms before, now;
    const char* told;
  } cases[] = {
      {{promising, {.id = 2}},
       {{.id = 1, .collectionsCount = 3, .isNextRoomUnlocked = true}},
       "room 2, 5000000000 chips, 250 points"},
      {{{.id = 3}}, {{.id = 3, .isNextRoomUnlocked = true}}, "no room 4"},
      {{{.id = 1, .isNextRoomUnlocked = true}}, {{.id = 1}}, ""},
      {{promising}, {{.id = 1}}, ""},
      {{{.id = 1, .nextAwards = PROMISED}}, {{.id = 1, .collectionsCount = 1}}, ""},
      {{{.id = 1, .collectionsCount = 0}}, {promising}, ""},
      {{promising}, {{.id = 2, .collectionsCount = 2, .isNextRoomUnlocked = true}}, ""},
  };
  for (const auto& [before, now, told] : cases) {
    StartWith(before);
    // The new room stays noted until someone clears it, so without this a case would see the room
    // of the one before.
    collectibles->newRoom.reset();
    EventManager::OnCollectibleStatsUpdate(Stats("freebet", now));
    EXPECT_EQ(collectibles->newRoom.has_value(), std::string_view(told).starts_with("room")) << told;
    EXPECT_EQ(Diary(), told);
    // The same answer again equals the known state by now and must announce nothing, or a repeated
    // request would celebrate twice.
    EventManager::OnCollectibleStatsUpdate(Stats("freebet", now));
    EXPECT_EQ(Diary(), "");
  }
}

TEST_F(CollectibleManagerTest, ARoomIsOpenedByTheOneBeforeItOrByASetOfItsOwn) {
  // The nodes may come in any order; their ids decide. In the third row a card of its own opens
  // room 3 while room 2, with a count of 0, stays shut and remains the next to unlock. In the last
  // row room 2 has no node, so it is neither open nor next.
  const struct {
    Rooms rooms;
    const char* open;
    std::optional<int> next;
  } cases[] = {
      {{{.id = 1}, {.id = 2}, {.id = 3}}, "corvel", 2},
      {{{.id = 3}, {.id = 1, .isNextRoomUnlocked = true}, {.id = 2}}, "corvel, Tarnhold", 3},
      {{{.id = 1}, {.id = 2, .collectionsCount = 0}, {.id = 3, .collectionsCount = 1}},
       "corvel, carnivelle",
       2},
      {{{.id = 1, .isNextRoomUnlocked = true}}, "corvel", {}},
  };
  for (const auto& [rooms, open, next] : cases) {
    StartWith(rooms);
    for (const char* room : {"corvel", "Tarnhold", "carnivelle", "nowhere"}) {
      if (collectibles->IsRoomUnlocked("FreeBet", room)) diary.emplace_back(room);
    }
    EXPECT_EQ(Diary(), open);
    EXPECT_EQ(collectibles->GetNextUnlockRoomId("FreeBet"), next);
  }
  // Without the game itself among the unlocks even its first room is shut.
  PlayerProgressManager::GetInstance()->unlocks = std::make_shared<Unlocks>();
  EXPECT_FALSE(collectibles->IsRoomUnlocked("FreeBet", "corvel"));
}

TEST_F(CollectibleManagerTest, LimitsFollowTheAnswersOfGamesThatTheStartKnew) {
  StartWith({{.id = 1}});
  CollectibleManager::CollectibleStatsUpdateComplete.Subscribe(player, [this] {
    diary.push_back(
        Format("{0} {1}", collectibles->GetGameMaxBet("FREEBET"), collectibles->GetGameMaxBet("Other")));
  });
  EventManager::OnCollectibleStatsUpdate(nullptr);
  EventManager::OnCollectibleStatsUpdate(Stats("FreeBet", {}, 2500));
  // "Other" was not part of the start, so its limit of 10 is not taken up and stays 0.
  EventManager::OnCollectibleStatsUpdate(Stats("Other", {}, 10));
  EventManager::AppStart.Dispatch(std::make_shared<StartUpInfo>());
  EventManager::OnCollectibleStatsUpdate(nullptr);
  // One entry for each of the four updates, the two null ones included: null changes no limit but
  // still reports completion. The start in between adds no entry, but clears the limits, hence the
  // last "0 0".
  EXPECT_EQ(Diary(), "500 0, 2500 0, 2500 0, 0 0");
}

}  // namespace
}  // namespace Velmora
