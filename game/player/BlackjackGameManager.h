#pragma once
#include <memory>
#include <string>

#include "game/framework/Manager.h"
#include "game/framework/storage/PersistentLocalPrefsManager.h"
#include "game/net/models/Levels.h"

namespace Velmora {

/// At which game and in which room the player is, and what of the tables is open to him from which level on.
/// The room's limits and chips are `CollectibleManager`'s, the current machine is `The<CurrentMachine>()`.
class BlackjackGameManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<BlackjackGameManager> GetInstance() { return Manager::GetInstance<BlackjackGameManager>(); }
  void Awake() override;

  /// Every chip there is.
  static constexpr int ALL_CHIP_VALUES[] = {1,    5,    10,    25,    50,    100,    250,    500,    1000,
                                            2500, 5000, 10000, 25000, 50000, 100000, 250000, 1000000};

  /// Under these this device counts the blackjacks that were dealt; a felt shows both.
  static inline const std::string_view PLAYER_BLACKJACKS_KEY =
      PersistentLocalPrefsManager::Keep("PlayerBJ", 0);
  static inline const std::string_view DEALER_BLACKJACKS_KEY =
      PersistentLocalPrefsManager::Keep("DealerBJ", 0);

  // Where the player is
  std::string gameID = "SingleDeck", previousGameID;
  /// The room's position in the game's menu; it goes with every request of a table.
  std::string roomId = "0";
  std::string roomName = "Corvel";
  std::string cardsName = "Classic";
  int lastWageredAmount = 0, lastBonusGameWinnings = 0;

  /// Leaves the game as it is, and also the room when that game has no such room.
  bool SetCurrentRoomByName(std::string_view name, std::string_view gameId);
  /// "singledeck_corvel" at a table, else the game alone.
  std::string GetGameName() const;
  /// "singledeck_corvel", whatever the game is.
  std::string GetLocationForAnalytics() const;

  // What is unlocked now
  bool IsStripUnlocked() const;
  bool IsSeatRightUnlocked() const;
  bool IsSeatLeftUnlocked() const;
  bool IsBoldPlayUnlocked() const;
  bool IsAutoBetUnlocked() const;
  bool AreCollectiblesUnlocked() const;
  bool IsBet2xUnlocked() const;
  bool IsBetMaxUnlocked() const;
  bool IsClearBetsUnlocked() const;

  // What unlocks with exactly this level
  /// Of the last start-up answer.
  Unlockables unlockables;

  bool IsAnyUnlockAtLevel(int level) const { return unlockables.IsAnyUnlockAtLevel(level); }
  bool IsGameUnlockedAtLevel(int level) const { return unlockables.games.IsUnlockAtLevel(level); }
  /// Empty for none.
  std::string GetGameUnlockedAtLevel(int level) const {
    return unlockables.games.GetUnlockValueAtLevel(level);
  }
  /// And with every later one.
  bool IsStripUnlockedAtLevel(int level) const { return level >= unlockables.strip; }
  bool IsSeatRightUnlockedAtLevel(int level) const { return level == GetSeatRightUnlockLevel(); }
  bool IsSeatLeftUnlockedAtLevel(int level) const { return level == GetSeatLeftUnlockLevel(); }
  bool IsBoldPlayUnlockedAtLevel(int level) const { return level == unlockables.boldPlay; }
  bool IsAutoBetUnlockedAtLevel(int level) const;
  bool AreCollectiblesUnlockedAtLevel(int level) const { return level == unlockables.collectibles; }
  bool IsBetMaxUnlockedAtLevel(int level) const;

  std::optional<int> GetUnlockLevelForGame(const std::string& game) const {
    return unlockables.games.GetUnlockLevelAtValue(game);
  }
  int GetSeatRightUnlockLevel() const { return unlockables.seatRight; }
  int GetSeatLeftUnlockLevel() const { return unlockables.SeatLeft(); }
  /// The numbers of spins that a machine makes by itself.
  static const Unlockables::Unlockable<int>& GetAutoSpinUnlocks();
  static bool IsAutoSpinUnlockedAtLevel(int level) { return GetAutoSpinUnlocks().IsUnlockAtLevel(level); }
  /// 0 for none.
  static int GetAutoSpinUnlockedAtLevel(int level) {
    return GetAutoSpinUnlocks().GetUnlockValueAtLevel(level);
  }
};

}  // namespace Velmora
