/*
 * Takes a spin from its start to its bonuses. Spin locks the view, sets the reels going and notes
 * the time, which coLand needs later. coLand waits for the server's answer, checks and applies it,
 * and stops the reels on it. coShowWinAndBonuses then shows the win, waits for a jackpot
 * celebration if there is one, and leaves the bonuses to the handler.
 */
#include "game/slots/spin/ReelSpinController.h"

#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/SlotsEventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/UntilRaised.h"
#include "game/framework/config/PriorityConfig.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/net/NetworkManager.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/spin/SpinCompleteHandler.h"

namespace Velmora {
namespace {

/// From the start until the first reel may stop.
constexpr float MIN_SPIN_TIME = 1;

Ref<BlackjackProgressiveController> Jackpot() { return BlackjackProgressiveController::GetInstance(); }

// Turns the event into something that can be awaited: the task ends when the event is raised.
FrameTask UntilJackpotIsCollected() {
  return coUntilCalled([](const TaskHost& owner, const Answer<>::Giver& call) {
    Jackpot()->WinCelebrationComplete.Subscribe(owner, [call] { call(); });
  });
}

}  // namespace

void ReelSpinController::Awake() {
  Component::Awake();
  SubView = Object()->Get<SlotsSubView>();
}

void ReelSpinController::Activate() {
  // Must have run before a spin lands, as coLand and coShowWinAndBonuses go through the handler.
  popsicle = SubView->popsicle;
  spinButton = SubView->spinButton;
  handler = SubView->spinCompleteHandler;
}

void ReelSpinController::Track(TrackingSlots event, TrackingSlots withJackpot, std::int64_t value) const {
  UniversalAnalyticsManager::LogEvent(
      tracksJackpot && Jackpot()->progressiveIsQualified() ? withJackpot : event,
      {{"st2", SubView->GameID}, {"v", std::to_string(value)}});
}

void ReelSpinController::Spin(std::string message, float windUpSeconds) {
  isSpinning = true;
  spinStartTime = GameTime();
  // A celebration left from the spin before would otherwise be waited for again.
  jackpotCelebration.reset();
  SubView->OnSpinStart();
  EventManager::OnLockView();
  ChoreographyManager::GetInstance()->SuppressChoreographyByPriority(PriorityConfig::BELOW_LEVEL_UP_PRIORITY);
  SlotsEventManager::OnSpinStart();
  EventManager::OnWagerStart();
  if (!message.empty()) SubView->ShowMessage(std::move(message));
  // Not awaited, so the reels wind up while the answer is still on its way.
  StartTask(SubView->coStartReels(windUpSeconds));
  EffectsManager::GetInstance()->ClearAllEffects();
  Jackpot()->setSpinStarted();
}

Task<SpinOutcome> ReelSpinController::coLand(ServerCall<SlotsModels::SpinResult> request) {
  const SpinOutcome result = co_await request;
  // A caller gets nothing back both when no answer came and when it doesn't fit, and must check
  // for that.
  if (!result) co_return nullptr;
  // Checked before anything uses it, since the reels and lines are looked up by the numbers in the
  // answer.
  if (!result->Fits(*SubView->metaData->machine, SubView->symbolsAtIndexPosition.size())) {
    KQLog::LogError("The answer to a spin has reels or lines that the machine doesn't have");
    NetworkManager::FatalFailure();
    co_return nullptr;
  }
  SubView->metaData->ApplySpinResult(result);

  co_await SlotsSubView::DrainSuppressionQueue();
  if (result->TotalPayout() > 0)
    Track(TrackingSlots::ReelWin, TrackingSlots::ReelWinProgressive, result->TotalPayout());
  handler->CheckBlockingBonusEvents(result);
  // Waits for what is left of the shortest spin. If it started at 10.0 and the answer is ready at
  // 10.4, that is 0.6 seconds.
  co_await GameSeconds(float(spinStartTime + MIN_SPIN_TIME - GameTime()));
  co_await SubView->StopSpin(result);
  co_await coReelsStopped();

  if (Jackpot()->processSpinEnd()) {
    // Listening starts now, though the wait comes later in coShowWinAndBonuses. A celebration that
    // ends while the paylines are being shown is thus not missed.
    jackpotCelebration = StartTask(UntilJackpotIsCollected());
    if (IsAutoSpinMode()) StopAutoSpin(false);
  }
  SubView->OnSpinComplete();
  co_return result;
}

FrameTask ReelSpinController::coShowWinAndBonuses(SpinOutcome result) {
  // Cleared before the win is shown, so another spin may begin during the waits below. The check
  // before the chip meter is settled depends on this.
  isSpinning = false;
  if (result->TotalPayout() > 0) co_await SubView->ShowAllPaylineWin(result);
  // Waits on a copy of the handle, because a new spin resets the member in the meantime.
  if (jackpotCelebration) co_await TaskHandle(*jackpotCelebration);
  // The next spin has set the meter, and its answer must not show yet.
  if (!isSpinning) SlotsSubView::SettleChipMeter();
  co_await handler->HandleBonusEvents(result);
}

}  // namespace Velmora
