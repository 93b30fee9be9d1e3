/*
 * Runs a batch of free spins from the award to the total. Awards go through coAward, which notes
 * the package, to BeginFreeSpins, which enters the mode or just raises the count; coPlayBatch then
 * plays one spin after another until none remain. A batch kept by the server joins the same path
 * in PlayOpeningAnimation. The flag freespinMode tells the first award from those won meanwhile.
 */
#include "game/slots/freespins/FreeSpinController.h"

#include "game/events/SlotsEventManager.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/freespins/FreeSpinEffectsController.h"
#include "game/slots/spin/SpinCompleteHandler.h"

namespace Velmora {
namespace {

constexpr float WIND_UP_SECONDS = 0.5f;
constexpr float SECONDS_BEFORE_RESUMING = 1, ANNOUNCEMENT_SECONDS = 0.6f;
constexpr float TITLE_SCALE = 0.7f;

}  // namespace

std::string FreeSpinController::GetFreeSpinMessage() const {
  return Localized("SLOTS_FREE_SPINS_PAY", PayoutFactor());
}

std::string FreeSpinController::GetFreeSpinPayoutValue() const {
  return Localized("SLOTS_PAYOUTS", PayoutFactor());
}

FrameTask FreeSpinController::coShowTitle(std::string top, std::string bottom) {
  co_await EffectsManager::GetInstance()->Controller<FreeSpinEffectsController>()->coCreateFreeSpinText(
      top, bottom, TITLE_SCALE, TITLE_SCALE);
}

FrameTask FreeSpinController::coShowTotal() {
  co_await coShowTitle(Localized("SLOTS_FREE_SPIN_TOTAL"),
                       Localized("SLOTS_CHIPS", Util::formatNumber(freeSpinWinTotal)));
}

void FreeSpinController::UpdateRemainingFreeSpins() {
  spinButton->SetTexts(Localized("SLOTS_FREE"), Localized("SLOTS_SPINS"), remainingFreeSpinCount);
}

FrameTask FreeSpinController::HandleBonusResult(SpinOutcome result) {
  // Read before the awards, as BeginFreeSpins sets the mode. An award during a batch is left to
  // the loop that is already running, so a second one is not started.
  const bool isFirst = !freespinMode;
  co_await coAwardAll(result);
  // Started and not awaited, so the spin that won the batch can end while the batch plays.
  if (isFirst && freespinMode) StartTask(coPlayBatch());
}

FrameTask FreeSpinController::coAwardAll(SpinOutcome result) {
  const auto won = result->GetComponent<InstantFreeSpinsSpinResult>();
  // The package is dereferenced below without a further test, so HasTriggered() has to mean that
  // there is one.
  if (!won || !won->HasTriggered()) co_return;
  co_await coAnnounceInstantFreeSpins(result);
  co_await coAward(*won->freeSpinsTriggerInstant);
}

FrameTask FreeSpinController::coAnnounceInstantFreeSpins(SpinOutcome result) {
  SubView->handleFreeSpinInstantSound();
  SubView->HandleBonusHighlights(result);
  co_await GameSeconds(ANNOUNCEMENT_SECONDS);
}

FrameTask FreeSpinController::coAward(FreeSpinPackage package) {
  freeSpinsGiven.push_back(package.numFreeSpins);
  // The latest package sets the wager for all the spins still to come, also for those left from an
  // earlier one.
  requiredFreeSpinWager = package.requiredWager;
  co_await BeginFreeSpins(package.numFreeSpins);
}

FrameTask FreeSpinController::PlayOpeningAnimation() {
  // There must be a kept batch: value() does not allow for a missing one.
  const FreeSpinState batch = SubView->metaData->slotsState.freeSpinState.value();
  requiredFreeSpinWager = batch.requiredWager;
  freeSpinWinTotal = batch.amountWonInBatchSoFar;
  if (!batch.originalTotalFreeSpins.empty()) freeSpinsGiven = {batch.originalTotalFreeSpins.front()};
  co_await GameSeconds(SECONDS_BEFORE_RESUMING);
  co_await BeginFreeSpins(batch.numRemainingFreeSpins);
  // Awaited, unlike in HandleBonusResult, so the opening lasts as long as the batch.
  co_await coPlayBatch();
}

FrameTask FreeSpinController::BeginFreeSpins(int freespins) {
  EffectsManager::GetInstance()->ClearAllEffects();
  remainingFreeSpinCount += freespins;
  // The page is locked already, so a title is enough. With 4 left and 10 won the count is now 14,
  // and the button shows it after the next request.
  if (freespinMode) {
    co_await coShowTitle(plusSign + std::to_string(freespins), Localized("SLOTS_MORE_FREE_SPINS"));
    co_return;
  }
  freespinMode = true;
  EventManager::OnLockView();
  popsicle->Lock();
  SubView->ShowHelpButton(false);
  spinButton->SetButtonEnabledWithColor(false, SpinButton::COLOR_FREESPIN);
  UpdateRemainingFreeSpins();
  co_await coEnterFreeSpins();
}

FrameTask FreeSpinController::coPlayBatch() {
  while (true) {
    co_await Until([this] { return !handler->willEnterBonusGame; });
    co_await SlotsSubView::coUntilFree();
    // Read after both waits, so that spins added in the meantime still count.
    if (remainingFreeSpinCount < 1) break;
    const bool wasPlayed = co_await coSpin();
    // Without a result the task ends here, and the steps below do not run.
    if (!wasPlayed) co_return;
  }
  EffectsManager::GetInstance()->ClearAllEffects();
  co_await coLeaveFreeSpins();
  // Reset after coLeaveFreeSpins, since the total shown there is still needed.
  freespinMode = false;
  remainingFreeSpinCount = 0;
  freeSpinWinTotal = 0;
  freeSpinsGiven.clear();
  SubView->LoopIdleMessages();
  handler->ExitCurrentState();
}

Task<bool> FreeSpinController::coSpin() {
  OnFreeSpinStart();
  // The request carries the count before this spin: with 5 left it sends 5, and the button then
  // shows 4. It goes out before the reels start, and coLand waits for the answer.
  const ServerCall<SlotsModels::SpinResult> request = GameServer::GetInstance()->Slots_FreeSpin(
      SubView->GameName(), requiredFreeSpinWager, remainingFreeSpinCount--, freeSpinsGiven);
  UpdateRemainingFreeSpins();
  Spin(GetFreeSpinMessage(), WIND_UP_SECONDS);
  Track(TrackingSlots::FreeSpin, TrackingSlots::FreeSpin, 0);
  const SpinOutcome result = co_await coLand(request);
  if (!result) co_return false;
  freeSpinWinTotal += result->TotalPayout();
  // The meter moves before the win and its bonuses are shown.
  co_await FreeSpinAccumulation(result);
  co_await coShowWinAndBonuses(result);
  SlotsEventManager::OnSpinComplete(true);
  co_return true;
}

}  // namespace Velmora
