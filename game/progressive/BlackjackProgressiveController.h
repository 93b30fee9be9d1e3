#pragma once
#include <memory>
#include <optional>

#include "engine/tasks/Callback.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"
#include "game/progressive/ProgressiveDataModelElement.h"

namespace Velmora {

struct JackpotInfo;
struct ProgressiveGameData;
struct ProgressiveLevelData;
namespace SlotsModels {
struct JackpotSpin;
}

/// All jackpots that the server tells of, with counters that run after them; and for the machine at which the
/// player is, whether his bet plays for its jackpot and who has won it. It shows nothing itself: meters and
/// reels read it and hear its events.
class BlackjackProgressiveController : public Manager {
 public:
  static constexpr double UPDATE_PROGRESSIVE_VALUE_WAIT_TIME = 300;

  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<BlackjackProgressiveController> GetInstance() {
    return Manager::GetInstance<BlackjackProgressiveController>();
  }
  void Awake() override;
  void Update() override;

  // The jackpots, by their keys. One that isn't known, or while the server has switched them all off, is
  // logged and counts as empty.

  void setProgressiveData(const std::shared_ptr<const JackpotInfo>& info, bool shouldClearWinEvents);
  void shouldDisableFeature(bool disabled) { isEnabled = !disabled; }
  /// Files them, and looks for somebody else's win at the current machine.
  void parseIncomingProgressiveData(const std::vector<GameJackpot>& jackpots, bool shouldClearWinEvents);
  /// Asks the server for all of them, unless it has just done so.
  void updateProgressiveData();

  bool getGameHasProgressive(std::string_view key) const { return Find(key); }
  /// What its counter shows.
  std::int64_t getProgressiveValue(std::string_view key) const;
  std::int64_t getProgressiveActualValue(std::string_view key) const;
  bool getProgressiveDisabled(std::string_view key) const;
  /// On all lines of the current machine together.
  Decimal getProgressiveMinBet(std::string_view key) const;
  /// The key of the fullest one; empty when all are.
  std::string getMaximumProgressiveValue() const;

  // Where the player is. At a machine only its own counter runs.
  void SetupControllerForMenu();
  void SetupControllerForGame(const std::string& gameId, int numberOfPaylines, int symbolHeight);
  /// For who builds a meter, before the set-up: false when the player was at this machine just before.
  bool IsNewGameForMeter(const std::string& gameId) {
    return std::exchange(previousGameId, gameId) != gameId;
  }
  /// True once after every menu.
  bool consumeFirstEntry() { return std::exchange(firstEntry, false); }

  bool getProgressiveActiveOnGame() const { return !currentGameId.empty(); }
  std::optional<ProgressiveDataModelElement> GetProgressiveDataModelElementForCurrentGame() const;
  std::int64_t getCurrentProgressiveValue() const;
  Decimal getCurrentProgressiveMinBet() const;
  int symbolSize = 300;

  // The bet. Its level is a place in `BlackJackConfig::SlotsLineBets`; beyond them it is 0.
  /// Only at a machine with a jackpot.
  Event<bool /*isBetMax*/> BetChanged;

  void setCurrentBetLevel(int betLevel, bool isBetMax);
  static int GetBetPerLineForBetLevel(int level);
  std::int64_t GetBetAmountForBetLevel(int level) const {
    return std::int64_t(numLines) * GetBetPerLineForBetLevel(level);
  }
  int GetCurrentBetLevel() const { return currentBetLevel; }
  int GetCurrentBetPerLine() const { return GetBetPerLineForBetLevel(currentBetLevel); }
  std::int64_t GetCurrentBetAmount() const { return GetBetAmountForBetLevel(currentBetLevel); }
  /// True at the highest level, where it can be raised no further.
  bool progressiveCanIncreaseBetLevel() const;
  /// How many levels up to the current one play for the jackpot.
  int progressiveQualifyingLevel(std::string_view key) const;
  /// Then the reels show the jackpot's symbols, too.
  bool progressiveIsQualified() const;

  // A spin, free ones too. What its answer brings is held back until its end.
  Event<> SpinStarted;
  /// The meter's, with itself as the owner: it claims the chips and celebrates.
  Callback<std::int64_t> winPresenter;
  /// After that, with or without a meter.
  Event<std::int64_t> Won;
  Event<ProgressiveWinEventModel> RemoteWin;
  /// Between others and the meter: a panel has closed; the celebration has.
  Event<> HideWarnings, WinCelebrationComplete;
  Event<bool> MeterWanted;
  void hideProgressiveContainerElements() { HideWarnings.Raise(); }
  void handleWinCelebrationComplete() { WinCelebrationComplete.Raise(); }
  void hideProgressiveContainer() { MeterWanted.Raise(false); }
  void showProgressiveContainer() { MeterWanted.Raise(true); }

  void setSpinStarted();
  void queueWinEvent(std::int64_t amount);
  /// Only the first of a spin is announced.
  void queueRemoteWinEvent(const ProgressiveWinEventModel& win);
  /// Away from the machines a win needs no announcement, and counts as told. It ends a frame later.
  FrameTask loadFacebookUserInfoForId(std::shared_ptr<ProgressiveWinEventModel> win) const;
  /// Answers whether a celebration has begun. If not, a jackpot is a win like any other.
  bool processSpinEnd();
  bool shouldShowSymbolAtIndex(int reelIndex, int symbolIndex) const;
  bool progressiveIsSpinning() const { return isSpinning; }
  bool progressiveWonOnSpin() const { return didWinProgressive; }

  // Art
  /// Gives the game's art its level's, unless it has it.
  FrameTask LoadProgressiveData(std::shared_ptr<ProgressiveGameData> gameData);
  /// What was last asked for and is whole.
  std::shared_ptr<ProgressiveGameData> progressiveGameData;

 private:
  const ProgressiveDataModelElement* Find(std::string_view key) const;
  const ProgressiveDataModelElement* FindOrLog(std::string_view key,
                                               std::string_view attempt = "retrieve progressive value") const;
  void File(const GameJackpot& jackpot, bool shouldClearWinEvents);
  void setSpinResult(const std::shared_ptr<const SlotsModels::JackpotSpin>& result);
  bool handleWinEvent(std::int64_t amount);

  bool isEnabled = false;
  std::vector<ProgressiveDataModelElement> gameJackpots;
  JackpotPace pace;
  std::optional<double> lastRequestSeconds;

  std::string currentGameId, previousGameId;
  bool firstEntry = false;
  int numLines = 30, currentBetLevel = 0;

  bool isSpinning = false, didWinProgressive = false;
  /// For each reel, the row of its symbol.
  std::vector<std::optional<int>> symbolIndices;
  std::optional<std::int64_t> heldWin;

  std::optional<ProgressiveWinEventModel> heldRemoteWin;
};

}  // namespace Velmora
