#pragma once
#include "engine/tasks/FrameTask.h"
#include "engine/value/DateTime.h"
#include "game/framework/Manager.h"
#include "game/framework/storage/PersistentLocalPrefsManager.h"

namespace Velmora {

/// Asks the player after happy moments to rate the game: when a round is over, and no other dialog has
/// bothered him for a while. Each "later" makes it wait longer; a "no" is asked once more in another session;
/// a rating or a second "no" holds until the game has a new version.
class RatingManager : public Manager {
 public:
  enum class WinningEnum { None, MediumWin, BigWin, EpicWin, HourlyBonus, LevelUpAndProgressive };
  /// Lesser moments are not happy enough.
  static constexpr WinningEnum RateOnEvent = WinningEnum::LevelUpAndProgressive;
  static constexpr int MAX_REPEAT_STEPS = 25, MINUTE_PER_RECURS = 60;
  static constexpr double SECONDS_AFTER_OTHER_DIALOGS = 60;

  /// Of what this device remembers.
  struct Keys {
    static inline const std::string_view LAST_RATED_VERSION =
        PersistentLocalPrefsManager::Keep("Last_Rated_Version", "0.0.0");
    static inline const std::string_view LAST_ASKED_VERSION =
        PersistentLocalPrefsManager::Keep("Last_Asked_Version", "0.0.0");
    static constexpr std::string_view LAST_ASKED_TIMESTAMP = "Last_Asked_TimeStamp",
                                      RATING_HOURLY_CODE = "Rating_Hourly_Code",
                                      RATING_HOURLY_COUNT = "Rating_Hourly_Count",
                                      RATING_REPEAT_STOP = "Rating_Repeat_Stop",
                                      RATING_STEP_KVALUE = "Rating_Step_KValue";
  };

  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<RatingManager> GetInstance() { return Manager::GetInstance<RatingManager>(); }
  void Awake() override;

  /// Chips that a dialog may speak of; nobody pays them.
  int Incentive = 0;
  /// As it is stored, if the account is that of the last session.
  int MyHourlyPressed = 0;

  static bool ShouldWeShowRatingsForLevel(int level) { return level % 5 == 0; }
  /// Such a moment has come. If it is time to ask, he will be.
  void Check2ShowRatingDialog(WinningEnum winCheck);

  void PlayerAgreed();
  void PlayerDeclined();
  void PlayerDeferred();

 private:
  void RoundIsOver();
  FrameTask coAsk();

  bool ratingSessionEnable = false;
  /// He is to be asked.
  bool isDue = false;
  /// On the device's clock.
  DateTime lastDialogClosed;
};

}  // namespace Velmora
