/*
 * Holds one day's bonus, tells whether it is due and makes the server calls that pick and pay its
 * prize. The pick is written into the state at hand; after it, the upgrade and the confirmation
 * both end in `Pay`, whose answer goes through `SetData` as the next day's state. The queries
 * build on one another and give an answer even while there is no state. `DailyBonusStateUpdated`
 * is raised after new data or progress, but not after a pick.
 */
#include "game/player/DailyBonusClientController.h"

#include <limits>

#include "engine/storage/KeyValueStore.h"
#include "engine/value/Format.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/net/GameServer.h"
#include "game/player/TimedBonusManager.h"

namespace Velmora {
namespace {

// Writes 0 rather than removing the key, the counterpart of the 1 that `TimedBonusManager` writes.
void ForgetVideo() { The<KeyValueStore>().SetInteger(DailyBonusClientController::VIDEO_WATCHED_KEY, 0); }

}  // namespace

void DailyBonusClientController::SetData(const DailyBonus& sent) {
  dailyBonusStateData = std::make_shared<DailyBonusState>(sent);
  // A state that arrives with a box already picked keeps the note, since that prize is still to be
  // confirmed or upgraded.
  if (!IsPrizeSelected()) ForgetVideo();  // its box is paid
  DailyBonusStateUpdated.Raise();
}

void DailyBonusClientController::UpdateDailyBonusProgress(const DailyBonusProgress& progress) {
  if (!dailyBonusStateData) {
    KQLog::LogError("Updating dailyBonus Progress on a null state!!");
    return;
  }
  KQLog::LogWithFilter(KQLog::LogFilter::DAILYBONUS,
                       Format("Daily Bonus Progress updated with progress {0} and is complete {1}",
                              progress.goalProgress, progress.progressComplete));
  dailyBonusStateData->UpdateDailyBonusProgress(progress);
  // Taken from the message, not worked out from the counts as in the state's constructor. It also
  // decides which of the two prizes is in play, and the readiness test below reads it.
  dailyBonusStateData->progressComplete = progress.progressComplete;
  if (IsDailyBonusFullyReady()) {
    ChoreographyManager::GetInstance()->AddSequenceViaAction(
        [] { TimedBonusManager::GetInstance()->ShowDailyBonusOverlay(); });
  }
  DailyBonusStateUpdated.Raise();
}

float DailyBonusClientController::GetSecondsUntilDailyBonus() const {
  // Far from 0, so nothing looks ready before there is a state.
  if (!dailyBonusStateData) return std::numeric_limits<float>::max();
  if (IsPrizeSelected()) return 0;
  const TimeSpan left =
      TimedBonusManager::GetInstance()->TimeUntil(dailyBonusStateData->nextDailyBonusAvailable);
  // `IsDailyBonusFullyReady` compares with exactly 0. A bonus that fell due 5 seconds ago has -5
  // left, which becomes 0 here and passes.
  return std::max(float(left.TotalSeconds()), 0.f);
}

bool DailyBonusClientController::IsDailyBonusChallengeCompleted() const {
  return dailyBonusStateData && dailyBonusStateData->progressComplete;
}

bool DailyBonusClientController::IsDailyBonusFullyReady() const {
  return IsDailyBonusChallengeCompleted() && GetSecondsUntilDailyBonus() == 0;
}

bool DailyBonusClientController::IsPrizeSelected() const {
  return dailyBonusStateData && dailyBonusStateData->IsDailyBonusPrizeSelected();
}

DailyBonusPrize DailyBonusClientController::SelectedPrize() const {
  return dailyBonusStateData ? dailyBonusStateData->GetSelectedDailyBonusPrize() : DailyBonusPrize::Empty();
}

void DailyBonusClientController::SelectDailyBonusPrize(Success successCallback, Callback<> failCallback) {
  if (!dailyBonusStateData) return failCallback();
  GameServer::GetInstance()->DailyBonus_Collect().Then(
      this,
      [this, successCallback](const DailyBonusPrize& prize) {
        // Stored before the callback runs, so that the callback can already ask for the selected
        // prize, upgrade it or confirm it.
        dailyBonusStateData->PrizeSelected(prize);
        successCallback(prize);
      },
      failCallback);
}

void DailyBonusClientController::UpgradeDailyBonusPrizeAndConfirm(Success successCallback,
                                                                  Callback<> errorCallback) {
  // Needs a pick, and one that can be upgraded. Without either, no call is made, and the log tells
  // which was lacking.
  if (!IsPrizeSelected() || !SelectedPrize().IsPrizeUpgradable()) {
    KQLog::LogError(
        IsPrizeSelected()
            ? "DailyBonus is trying to upgrade the bonus that won, when it is not upgradable."
            : "DailyBonus is trying to upgrade/confirm the bonus that has not been selected yet.");
    return errorCallback();
  }
  Pay(GameServer::GetInstance()->DailyBonus_UpgradeLevelBonus(), successCallback, errorCallback);
}

void DailyBonusClientController::ConfirmDailyBonusPrize(Success successCallback, Callback<> errorCallback) {
  if (!IsPrizeSelected()) {
    KQLog::LogError("DailyBonus is trying to confirm the bonus that has not been selected yet.");
    return errorCallback();
  }
  Pay(GameServer::GetInstance()->DailyBonus_GetFinalResult(), successCallback, errorCallback);
}

void DailyBonusClientController::Pay(const ServerCall<DailyBonus>& call, const Success& successCallback,
                                     const Callback<>& errorCallback) {
  // `known` is copied before the call, because `SetData` replaces the state and `SelectedPrize`
  // would then speak of the next day.
  const auto paid = [this, known = SelectedPrize(), successCallback](const DailyBonus& nextDay) {
    // Has to precede `SetData`: whether the quest was done is read from the day being paid.
    UniversalAnalyticsManager::LogEvent(TrackingCommon::DailyBonusCollect,
                                        {{"st3", IsDailyBonusChallengeCompleted() ? "bonus" : "no_bonus"},
                                         {"v", known.grandTotalChipReward.Text()}});
    SetData(nextDay);
    UniversalAnalyticsManager::LogEvent(TrackingCommon::DailyBonus);
    EventManager::OnDailyBonusComplete();
    // The server's own account of the reward goes first, as an upgrade may have changed it; the
    // picked prize stands in when none is sent.
    successCallback(nextDay.lastDailyBonusReward.value_or(known));
  };
  const auto failed = [errorCallback](const ServerFailure& why) {
    // An upgrade that the server doesn't grant must not stand before the box itself.
    const int status = why.errorCode.value_or(UNAUTHORIZED);
    // Only a definite refusal clears the note. A failure without a code counts as `UNAUTHORIZED`
    // and, like the server errors, keeps it for another try.
    if (status != UNAUTHORIZED && status < FIRST_SERVER_ERROR) ForgetVideo();
    errorCallback();
  };
  confirming = call.Then(this, paid, failed);
}

}  // namespace Velmora
