#pragma once
#include <memory>

#include "engine/tasks/Callback.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/Owner.h"
#include "engine/tasks/TaskHandle.h"
#include "game/net/requests/ServerCall.h"
#include "game/player/DailyBonusState.h"

namespace Velmora {

/// Keeps the day's bonus and collects it: first the pick, then either the upgrade or the confirmation, whose
/// answer is the next day. `TimedBonusManager` has the one there is.
class DailyBonusClientController : public Owner {
 public:
  /// Whole numbers in the local storage.
  static constexpr std::string_view VIDEO_WATCHED_KEY = "DAILYBONUS_VIDEO_WATCHED";
  static constexpr std::string_view TRY_VIDEO_AGAIN_KEY = "DAILYBONUS_TRY_VIDEO_WATCH_AGAIN";

  /// None before the start. A new day is a new object, so whoever shows the old one keeps it.
  std::shared_ptr<DailyBonusState> dailyBonusStateData;
  Event<> DailyBonusStateUpdated;
  /// Set by whoever has a video for an upgrade at the trigger location "DAILY_BONUS_UPGRADE". The dialog
  /// makes the offer then, and calls this once, with whether the player wants to watch.
  Callback<bool> UpgradeOfferCallBack;

  void SetData(const DailyBonus& sent);
  /// With the quest done and the bonus due, the overlay is queued.
  void UpdateDailyBonusProgress(const DailyBonusProgress& progress);

  /// 0 when it is due, as it is from the pick on; before the start it never is.
  float GetSecondsUntilDailyBonus() const;
  bool IsDailyBonusChallengeCompleted() const;
  bool IsDailyBonusFullyReady() const;
  bool IsPrizeSelected() const;
  /// An empty one before the start.
  DailyBonusPrize SelectedPrize() const;

  /// A call that makes no sense now fails at once.
  using Success = Callback<const DailyBonusPrize&>;
  void SelectDailyBonusPrize(Success successCallback, Callback<> failCallback);
  void UpgradeDailyBonusPrizeAndConfirm(Success successCallback, Callback<> errorCallback);
  void ConfirmDailyBonusPrize(Success successCallback, Callback<> errorCallback);
  /// Runs while the server is asked to pay the prize.
  TaskHandle confirming;

 private:
  void Pay(const ServerCall<DailyBonus>& call, const Success& successCallback,
           const Callback<>& errorCallback);
};

}  // namespace Velmora
