/*
 * Runs paid spins, started by the button or by the automatic loop. StartSpinReels checks that a
 * spin may begin, locks the panel and starts coSpin, which waits for the answer, shows the wins
 * and, in automatic mode, passes on to coAutoSpin, which calls StartSpinReels again. autoSpinMode,
 * willExitAutoSpinMode and remainingAutoSpinCount steer this cycle; a stop is only noted, and
 * takes effect between spins. When another controller takes over, Exit leaves the remaining count
 * in PreservedAutoSpins, and Enter picks it up on the way back.
 */
#include "game/slots/spin/SlotsSpinController.h"

#include <algorithm>

#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/PromoManager.h"
#include "game/events/SlotsEventManager.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/player/BlackjackGameManager.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/freespins/FreeSpinController.h"
#include "game/slots/spin/SpinCompleteHandler.h"

namespace Velmora {
namespace {

constexpr float WIND_UP_SECONDS = 0.3f;
constexpr float SECONDS_BEFORE_RESUMING = 1, SECONDS_BEFORE_NEXT = 0.1f, PULSE_SECONDS = 1;

}  // namespace

// The count survives the loading of a page only if that page has the GameID that StopAutoSpin
// noted in machine.
void PreservedAutoSpins::Initialize() {
  EventManager::GameExit.Subscribe(*this, [this] { count = 0; });
  EventManager::SubViewLoaded.Subscribe(*this, [this](Ref<SubViewController> page) {
    if (page->GameID != machine) count = 0;
  });
}

FrameTask SlotsSpinController::PlayOpeningAnimation() {
  co_await NextFrame();
  if (HasPreservedAutoSpins()) co_await GameSeconds(SECONDS_BEFORE_RESUMING);
  // He may have pressed the button already. A machine's own `Enter` is for the way back from free spins.
  if (!IsSpinning()) SlotsSpinController::Enter();
}

void SlotsSpinController::Enter() { HasPreservedAutoSpins() ? RestartAutoSpins() : Unlock(); }

// StopAutoSpin has to come first: it saves the remaining count, which EndAutoSpins sets to zero,
// and it does nothing once autoSpinMode is off.
void SlotsSpinController::Exit() {
  spinButton->SetButtonEnabled(false);
  if (!autoSpinMode) return;
  StopAutoSpin(true);
  EndAutoSpins(true);
}

void SlotsSpinController::Unlock() {
  spinButton->SetButtonEnabled(true);
  SubView->SetNormalSpinButton();
  popsicle->Unlock();
  SubView->ShowHelpButton(true);
  EventManager::OnUnlockView();
}

void SlotsSpinController::SpinButtonPressed() {
  // During automatic spins a press only asks for the end. Once that has been asked, a further
  // press counts as a wish to spin.
  if (autoSpinMode && !willExitAutoSpinMode) {
    StopAutoSpin(false);
  } else {
    spinButton->SetButtonEnabled(false);
    StartSpinReels();
    SlotsEventManager::OnSpinButtonPressed();
  }
  BlackjackGameManager::GetInstance()->lastWageredAmount = SubView->GetSpinCost();
}

int SlotsSpinController::WagerPerLine() const { return popsicle->GetWagerPerLine(); }

bool SlotsSpinController::StartSpinReels() {
  if (IsSpinning() || handler->IsBonusComing()) return false;
  Stake stake;
  // The stake checked here travels with the spin: it is moved into coSpin and from there into the
  // request.
  if (!SubView->HasChipsToSpin(false, stake)) {
    EndAutoSpins(false);
    return false;
  }
  // A spin that really starts makes an older preserved count void. RestartAutoSpins has taken its
  // count out before it gets here, so resumed spins lose nothing.
  PreservedAutoSpins::GetInstance()->count = 0;
  // Automatic spins have their effect and their tracking in PulseSpinButton and coAutoSpin.
  if (!autoSpinMode) {
    EffectsManager::GetInstance()->PlayEffectWhenSpin(spinButton->Object());
    Track(TrackingSlots::SpinManual, TrackingSlots::SpinManualProgreessive, SubView->GetSpinCost());
  }
  Spin(Localized("SLOTS_GOOD_LUCK"), WIND_UP_SECONDS);
  popsicle->Lock();
  SubView->ShowHelpButton(false);
  // The wager is read now and passed by value, so the request carries the bet with which the reels
  // were started.
  StartTask(coSpin(WagerPerLine(), std::move(stake)));
  return true;
}

FrameTask SlotsSpinController::coSpin(int wagerPerLine, Stake stake) {
  const SpinOutcome result = co_await coLand(
      GameServer::GetInstance()->Slots_Spin(SubView->GameName(), wagerPerLine).Paying(std::move(stake)));
  if (!result) co_return;
  co_await SubView->GetSpinController<FreeSpinController>()->FreeSpinAccumulation(result);

  // Who spins by hand needn't wait for the celebration; a jackpot has to be collected, though.
  const bool hasJackpot = jackpotCelebration.has_value();
  if (!handler->blockingBonusInProgress && !autoSpinMode) {
    if (!hasJackpot || !locksForJackpot) Unlock();
    SubView->ShowTotalWin();
  }
  // Noted before the wait, because the handler clears blockingBonusInProgress when a bonus game
  // fails to launch or paid spins come back. Afterwards it would no longer show that the button
  // was held back.
  const bool wasLocked = hasJackpot || handler->blockingBonusInProgress;
  co_await coShowWinAndBonuses(result);
  // Free spins have taken over and this controller has exited. Its Enter unlocks the machine or
  // resumes the automatic spins later.
  if (handler->CurrentSpinState() != SpinCompleteHandler::SpinState::SPIN) co_return;

  // coAutoSpin counts down when a spin starts, so the last one ends with 0 left: a count of 3 goes
  // 2, 1, 0 and gives three spins. By hand there is something to end only if the machine may still
  // be locked.
  const bool isOver = autoSpinMode ? willExitAutoSpinMode || remainingAutoSpinCount < 1 : wasLocked;
  // The player may have started the next spin during the celebration; unlocking then would free
  // the panel under turning reels.
  if (isOver && !IsSpinning()) EndAutoSpins(false);
  SlotsEventManager::OnSpinComplete(false);
  EventManager::OnWagerComplete();
  if (!hasJackpot) SpinResultHelper(result);
  if (!autoSpinMode) co_return;
  co_await GameSeconds(SECONDS_BEFORE_NEXT);
  co_await coAutoSpin();
}

FrameTask SlotsSpinController::coReelsStopped() {
  co_await PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::PostSpin);
}

void SlotsSpinController::SpinResultHelper(SpinOutcome result) {
  if (!handler->willEnterBonusGame) SubView->StartPaylineCycle(result);
}

bool SlotsSpinController::TryStartAutoSpin(int autospins) {
  // This only asks whether the chips suffice. The stake is dropped, and each spin gets its own in
  // StartSpinReels.
  if (Stake nothingYet; !SubView->HasChipsToSpin(true, nothingYet)) return false;
  BeginAutoSpins(autospins);
  UniversalAnalyticsManager::LogEvent(TrackingSlots::SpinAutoSelect,
                                      {{"st2", SubView->GameID},
                                       {"st3", "auto" + std::to_string(autospins)},
                                       {"v", std::to_string(SubView->GetSpinCost())}});
  return true;
}

void SlotsSpinController::BeginAutoSpins(int autospins) {
  if (autoSpinMode) {
    // The loop is running already, so only its count may grow: with 7 left, asking for 10 gives
    // 10, and asking for 5 leaves 7.
    remainingAutoSpinCount = std::max(remainingAutoSpinCount, autospins);
    return;
  }
  EventManager::OnLockView();
  autoSpinMode = true;
  willExitAutoSpinMode = false;
  remainingAutoSpinCount = autospins;
  spinButton->SetButtonEnabled(true);
  spinButton->SetTexts(Localized("SLOTS_AUTO"), Localized("SLOTS_SPIN"), SubView->GetSpinCost());
  EffectsManager::GetInstance()->ClearAllEffects();
  // A count below 1 starts no loop, and the mode just set is taken back at once.
  autospins < 1 ? EndAutoSpins(false) : void(StartTask(coAutoSpin()));
}

FrameTask SlotsSpinController::coAutoSpin() {
  co_await SlotsSubView::coUntilFree();
  // The stop may have come during the pause or while something lay over the machine. If reels are
  // turning, the coSpin that runs them ends the mode instead.
  if (willExitAutoSpinMode && !IsSpinning()) co_return EndAutoSpins(false);
  // A refused spin isn't counted. When chips were lacking, StartSpinReels has already ended the
  // automatic mode.
  if (!autoSpinMode || !StartSpinReels()) co_return;
  --remainingAutoSpinCount;
  StartTask(PulseSpinButton());
  spinButton->SetGlowActive(false);
  Track(TrackingSlots::SpinAuto, TrackingSlots::SpinAutoProgressive, SubView->GetSpinCost());
}

FrameTask SlotsSpinController::PulseSpinButton() {
  EffectsManager::GetInstance()->PlayEffectWhenSpin(spinButton->Object());
  spinButton->SetColor(SpinButton::COLOR_INACTIVE);
  co_await GameSeconds(PULSE_SECONDS);
  // The button comes back after a second so that a press can stop the series. If a stop has come
  // meanwhile, it stays as StopAutoSpin left it.
  if (autoSpinMode && !willExitAutoSpinMode) spinButton->SetButtonEnabled(true);
}

// Leaves autoSpinMode on, so that a turning spin still finishes as an automatic one; EndAutoSpins
// switches it off. The count must be copied before it is set to zero.
void SlotsSpinController::StopAutoSpin(bool preserve) {
  if (!autoSpinMode) return;
  if (preserve) {
    const Ref<PreservedAutoSpins> preserved = PreservedAutoSpins::GetInstance();
    preserved->machine = SubView->GameID;
    preserved->count = remainingAutoSpinCount;
  }
  remainingAutoSpinCount = 0;
  willExitAutoSpinMode = true;
  popsicle->StopAutospin(preserve);
  if (IsSpinning()) spinButton->SetButtonEnabled(false);
  SubView->SetNormalSpinButton();
}

void SlotsSpinController::EndAutoSpins(bool preserve) {
  remainingAutoSpinCount = 0;
  autoSpinMode = willExitAutoSpinMode = false;
  popsicle->StopAutospin(preserve);
  // With a bonus on its way the machine stays locked, although the mode is already off.
  if (handler->IsBonusComing()) return;
  Unlock();
  SubView->ShowTotalWin();
}

bool SlotsSpinController::HasPreservedAutoSpins() { return PreservedAutoSpins::GetInstance()->count > 0; }

void SlotsSpinController::RestartAutoSpins() {
  popsicle->ResumeAutoSpins();
  // The exchange empties the preserved count, so it can be resumed only once.
  BeginAutoSpins(std::exchange(PreservedAutoSpins::GetInstance()->count, 0));
}

}  // namespace Velmora
