/*
 * Keeps the player's collectible statistics by game and room and turns updates of them into
 * announcements of opened rooms and completed sets. TakeStartUpData fills the statistics;
 * UpdateStats compares what arrives with what is held, raises the events and only then merges the
 * new values, because the comparison needs the old ones. Lookups by game name ignore case and
 * answer nothing, false or an empty record when the game isn't held. After an account change there
 * is nothing to compare with until start-up data arrives again.
 */
#include "game/collectibles/CollectibleManager.h"

#include <algorithm>

#include "engine/value/Format.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/net/models/StartUpInfo.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/RoomInformation.h"

namespace Velmora {
namespace {

constexpr int FIRST_ROOM = 1;

struct AwardRow {
  CollectionAwardTypes type;
  const WorldEvent<std::int64_t>& event;
  const char* label;
};
// Links an award's type to the event it raises and the label it is recorded under. AnnounceAwards
// passes over a type that has no row here.
constexpr AwardRow AWARDS[] = {
    {CollectionAwardTypes::RoomLoyaltyAward, CollectibleManager::CollectibleLoyaltyAwarded, "LoyaltyAward"},
    {CollectionAwardTypes::RoomXPAward, CollectibleManager::CollectibleXPAwarded, "XPAward"},
    {CollectionAwardTypes::RoomChipAward, CollectibleManager::CollectibleChipsAwarded, "ChipAward"},
};

// A template, so that a const list gives a pointer to const and UpdateStats gets one it can write
// through. The pointer leads into the list and must not be kept once the list is replaced or
// cleared.
template <class Stats>
auto* FindGame(Stats& stats, std::string_view name) {
  const auto found = std::ranges::find_if(
      stats, [&](const CollectibleStatRoot& game) { return EqualIgnoringCase(game.name, name); });
  return found == stats.end() ? nullptr : &*found;
}

// An empty id equals no node's id, so a room that couldn't be resolved gives null without a check
// of its own.
const CollectibleStatNode* FindRoom(const CollectibleStatRoot& game, std::optional<int> id) {
  const auto found = std::ranges::find(game.nodes, id, &CollectibleStatNode::id);
  return found == game.nodes.end() ? nullptr : &*found;
}

constexpr KQLog::Category Trace{KQLog::LogFilter::COLLECTIBLES};

std::string TextOf(const CollectibleStatRoot& game) {
  std::string text =
      Format("CollectibleStatRoot: Name[{0}] Count[{1}] Total[{2}]", game.name, game.count, game.total);
  for (const CollectibleStatNode& room : game.nodes) {
    text += Format("\n  Node: Id[{0}] Count[{1}] Total[{2}] IsNextRoomUnlocked[{3}]", room.id, room.count,
                   room.total, room.isNextRoomUnlocked);
  }
  return text + "\n";
}

void RecordSet(const std::string& what, std::int64_t value) {
  UniversalAnalyticsManager::LogEvent(TrackingBlackjack::CollectibleSetComplete,
                                      {{"st2", BlackjackGameManager::GetInstance()->GetGameName()},
                                       {"st3", what},
                                       {"v", std::to_string(value)}});
}

/// Answers a room that has opened, if there is one.
std::optional<int> AnnounceUnlocks(const CollectibleStatRoot& before, const CollectibleStatRoot& now) {
  std::optional<int> opened;
  for (const CollectibleStatNode& room : now.nodes) {
    const CollectibleStatNode* old = FindRoom(before, room.id);
    if (!old) continue;
    Trace(Format("node: {0}", room.id));
    Trace(Format("oldnode Unlock: {0} , newnode Unlock: {1}", old->isNextRoomUnlocked,
                 room.isNextRoomUnlocked));
    // The flag belongs to the room before the one that opens, and only its change from false to
    // true counts: when it turns true on room 2, room 3 has opened, and the same data sent again
    // announces nothing.
    if (old->isNextRoomUnlocked || !room.isNextRoomUnlocked) continue;
    const int next = room.id + 1;
    KQLog::Log(Format("Enough Collectibles have caused ROOM #{0} to be UNLOCKED for game:{1}!", next,
                      BlackjackGameManager::GetInstance()->GetGameName()));
    // With rooms 1 to 5, the flag on room 5 leads to 6, which has no node. That is still passed to
    // OnRoomUnlocked, with true, but neither recorded nor answered.
    const bool isLastRoom = !FindRoom(before, next);
    CollectibleManager::OnRoomUnlocked(next, isLastRoom);
    if (isLastRoom) continue;
    RecordSet("1", before.loyaltyForCompletion);
    // If several rooms open in one update, each is announced and the last in the order of the
    // nodes is answered.
    opened = next;
  }
  return opened;
}

/// A completed set earns what the old statistics promised for it.
void AnnounceAwards(const CollectibleStatRoot& before, const CollectibleStatRoot& now) {
  for (const CollectibleStatNode& old : before.nodes) {
    const CollectibleStatNode* room = FindRoom(now, old.id);
    // The test of the old count asks whether there is one, not whether it is zero, so a rise from
    // 0 to 1 passes as a completed set. An empty new count compares as less than any number and
    // ends here.
    if (!room || !old.nextAwards || !old.collectionsCount || room->collectionsCount <= old.collectionsCount)
      continue;
    for (const CollectionAwardState& award : old.nextAwards->awards) {
      const AwardRow* row = std::ranges::find(AWARDS, award.awardType, &AwardRow::type);
      if (row == std::end(AWARDS) || award.awardValue <= 0) continue;
      row->event.Raise(award.awardValue.ToInt64());
      RecordSet(row->label, *old.collectionsCount + 1);
    }
  }
}

}  // namespace

void CollectibleManager::Awake() {
  Manager::Awake();
  // What the next account has would else be announced as newly won.
  EventManager::AccountChange.Subscribe(*this, [this] {
    stats.clear();
    newRoom.reset();
  });
  EventManager::AppStart.AddListener(*this, &CollectibleManager::TakeStartUpData);
  EventManager::CollectibleStatsUpdate.Subscribe(*this, &CollectibleManager::UpdateStats);
  EventManager::BalancesUpdate.Subscribe(*this, [this](const std::shared_ptr<const Balances>& balances) {
    constexpr DeltaReason SET = DeltaReason::CollectiblesCollectionComplete;
    // Balances without a payout for a completed set leave setAwards as it was, so the last payout
    // outlives ordinary updates.
    if (!balances || !balances->DoesDeltaExistInBalance(SET)) return;
    using enum DeltaCurrencyType;
    const auto paid = [&](DeltaCurrencyType currency) {
      return balances->GetDeltaTotal(currency, SET).ToInt64();
    };
    // Filled by position: loyalty, credits, experience must keep the order that setAwards expects.
    setAwards = {paid(Loyalty), paid(Credits), paid(Experience)};
  });
}

void CollectibleManager::TakeStartUpData(const std::shared_ptr<const StartUpInfo>& info) {
  const auto sent = info->commonValue ? info->commonValue->collectibleEvent : nullptr;
  // A copy, because the start-up data is shared and const while the lists are moved out below. If
  // no collectibles were sent, the empty response clears what was held before.
  PlayerCollectiblesResponse collectibles = sent ? *sent : PlayerCollectiblesResponse();
  stats = std::move(collectibles.stats);
  for (const CollectibleStatRoot& game : stats) Trace(TextOf(game));
  collectiblesToBeRecovered = std::move(collectibles.items);
  // What remains are the items that still have to be acknowledged.
  std::erase_if(collectiblesToBeRecovered,
                [](const PlayerCollectible& item) { return !item.isAcknowledgeRequired; });
}

void CollectibleManager::UpdateStats(const std::shared_ptr<const PlayerCollectiblesResponse>& collectibles) {
  if (collectibles) {
    for (const CollectibleStatRoot& now : collectibles->stats) {
      // A copy too, so it stays whole whatever the listeners of the events below do. A game that
      // isn't held is neither announced nor added.
      const std::optional<CollectibleStatRoot> before = GetGameStats(now.name);
      if (!before) continue;
      Trace("OnUpdateCollectibleStats: " + TextOf(now));
      // An update that opens no room leaves newRoom alone; if rooms open in several games, the
      // last game wins.
      if (const auto opened = AnnounceUnlocks(*before, now)) newRoom = {before->name, *opened};
      AnnounceAwards(*before, now);
    }
    // A second pass, so that during all announcements above the queries still answer from the old
    // statistics, for every game alike.
    for (const CollectibleStatRoot& now : collectibles->stats) {
      if (CollectibleStatRoot* held = FindGame(stats, now.name)) held->Update(now);
    }
  }
  // Called for a null response as well, so whoever waits for the end of an update hears of it
  // either way.
  OnCollectibleStatsUpdateComplete();
}

const CollectibleStatRoot& CollectibleManager::Game(std::string_view gameName) const {
  // A shared empty record lets callers search or loop over the nodes without asking whether the
  // game is known.
  static const CollectibleStatRoot UNKNOWN;
  const CollectibleStatRoot* game = FindGame(stats, gameName);
  return game ? *game : UNKNOWN;
}

std::optional<CollectibleStatRoot> CollectibleManager::GetGameStats(std::string_view gameName) const {
  const CollectibleStatRoot* game = FindGame(stats, gameName);
  return game ? std::optional(*game) : std::nullopt;
}

std::optional<CollectibleStatNode> CollectibleManager::GetRoomStats(std::string_view gameName,
                                                                    std::string_view roomName) const {
  const CollectibleStatNode* room =
      FindRoom(Game(gameName), The<RoomInformation>().GetRoomId(gameName, ToLower(roomName)));
  return room ? std::optional(*room) : std::nullopt;
}

bool CollectibleManager::IsRoomUnlocked(std::string_view gameName, std::string_view roomName) const {
  if (!PlayerProgressManager::GetInstance()->unlocks->IsUnlocked(gameName)) return false;
  const std::optional<CollectibleStatNode> room = GetRoomStats(gameName, roomName);
  if (!room) return false;
  // An empty count is not greater than 0, so it falls through to the room before. Room 3 without a
  // completed set is open only if room 2 has a node whose flag is set.
  if (room->id == FIRST_ROOM || room->collectionsCount > 0) return true;
  const CollectibleStatNode* before = FindRoom(Game(gameName), room->id - 1);
  return before && before->isNextRoomUnlocked;
}

std::optional<int> CollectibleManager::GetNextUnlockRoomId(std::string_view gameName) const {
  std::optional<int> next;
  for (const CollectibleStatNode& room : Game(gameName).nodes) {
    // Takes the smallest candidate, so the nodes need no order. With rooms 1 to 3 and the flag set
    // on room 1 alone, the candidates are 3 and 4, and 3 is answered.
    if (!room.isNextRoomUnlocked && (!next || room.id + 1 < *next)) next = room.id + 1;
  }
  return next;
}

bool CollectibleManager::GetSideBetActive(std::string_view gameName, std::string_view roomName) const {
  const auto room = GetRoomStats(gameName, roomName);
  return room && room->sideBetActive;
}

std::optional<int> CollectibleManager::GetSideBetAmount(std::string_view gameName,
                                                        std::string_view roomName) const {
  const auto room = GetRoomStats(gameName, roomName);
  return room ? room->sideBetAmount : std::nullopt;
}

std::optional<PlayPhase> CollectibleManager::GetLatestMatchPoint(std::string_view gameName,
                                                                 std::string_view roomName) const {
  const auto room = GetRoomStats(gameName, roomName);
  return room ? room->latestMatchPoint : std::nullopt;
}

bool CollectibleManager::GetShowSideBetHelp(std::string_view gameName, std::string_view roomName) const {
  const auto room = GetRoomStats(gameName, roomName);
  return room && room->showSideBetHelp;
}

// This and the next two pass on just the current gameID, whereas GetRoomSideBet also uses the
// room's name.
int CollectibleManager::GetRoomMinBet() const {
  return GetGameMinBet(BlackjackGameManager::GetInstance()->gameID);
}

int CollectibleManager::GetRoomMaxBet() const {
  return GetGameMaxBet(BlackjackGameManager::GetInstance()->gameID);
}

std::vector<int> CollectibleManager::GetRoomChipValues() const {
  return GetGameChipValues(BlackjackGameManager::GetInstance()->gameID);
}

int CollectibleManager::GetRoomSideBet() const {
  const auto current = BlackjackGameManager::GetInstance();
  // Zero stands for a room that isn't known as well as for one without an amount; GetSideBetAmount
  // answers nothing in both cases.
  return GetSideBetAmount(current->gameID, current->roomName).value_or(0);
}

}  // namespace Velmora
