#pragma once
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "game/framework/Manager.h"
#include "game/framework/WorldEvent.h"
#include "game/net/models/Collectibles.h"

namespace Velmora {

struct StartUpInfo;

/// What a completed set pays.
struct SetAwards {
  std::int64_t loyalty = 0, chips = 0, experience = 0;
};

/// How far the player is with each room's set of collectibles, and what hangs on that: open rooms, limits,
/// chips, side bets. The server decides; this compares what it tells with what it told before, and makes
/// events of the difference. Whoever has an answer without a common block passes it to
/// `EventManager::OnCollectibleStatsUpdate`.
class CollectibleManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<CollectibleManager> GetInstance() { return Manager::GetInstance<CollectibleManager>(); }
  void Awake() override;

  // Game by game, its unlocks before its awards; the statistics are still the old ones.
  /// After the last room there is none of that number.
  HUB_EVENT(RoomUnlocked, int /*unlockedRoomId*/, bool /*isLastRoom*/);
  HUB_EVENT(CollectibleLoyaltyAwarded, std::int64_t);
  HUB_EVENT(CollectibleXPAwarded, std::int64_t);
  HUB_EVENT(CollectibleChipsAwarded, std::int64_t);
  /// Now they are the new ones; also after an answer without any.
  HUB_EVENT(CollectibleStatsUpdateComplete);

  /// Won before this session and never acknowledged.
  std::vector<PlayerCollectible> collectiblesToBeRecovered;

  /// What the last set has opened. It waits here until a table tells the player, if not the one at which he
  /// completed it, then the next.
  struct NewRoom {
    std::string gameName;
    int id;
  };
  std::optional<NewRoom> newRoom;
  /// What the last completed set has paid.
  SetAwards setAwards;

  /// None for a game or room that the server has not told of.
  std::optional<CollectibleStatRoot> GetGameStats(std::string_view gameName) const;
  std::optional<CollectibleStatNode> GetRoomStats(std::string_view gameName, std::string_view roomName) const;

  bool IsRoomUnlocked(std::string_view gameName, std::string_view roomName) const;
  std::optional<int> GetNextUnlockRoomId(std::string_view gameName) const;

  // Without statistics these are 0, empty or off.

  int GetGameMinBet(std::string_view gameName) const { return Game(gameName).minBet; }
  int GetGameMaxBet(std::string_view gameName) const { return Game(gameName).maxBet; }
  std::vector<int> GetGameChipValues(std::string_view gameName) const { return Game(gameName).chips; }
  bool GetSideBetActive(std::string_view gameName, std::string_view roomName) const;
  std::optional<int> GetSideBetAmount(std::string_view gameName, std::string_view roomName) const;
  std::optional<PlayPhase> GetLatestMatchPoint(std::string_view gameName, std::string_view roomName) const;
  bool GetShowSideBetHelp(std::string_view gameName, std::string_view roomName) const;

  // The same where the player is.

  int GetRoomMinBet() const;
  int GetRoomMaxBet() const;
  std::vector<int> GetRoomChipValues() const;
  int GetRoomSideBet() const;

 private:
  void TakeStartUpData(const std::shared_ptr<const StartUpInfo>& info);
  void UpdateStats(const std::shared_ptr<const PlayerCollectiblesResponse>& collectibles);
  const CollectibleStatRoot& Game(std::string_view gameName) const;

  std::vector<CollectibleStatRoot> stats;
};

}  // namespace Velmora
