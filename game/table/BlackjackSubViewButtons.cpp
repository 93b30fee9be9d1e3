/*
 * Turns the player's presses into new swings and into answers for a swing that waits. `Deal` and
 * `Bet2x` lead to `BeginSwing`, which marks the swing as running and starts `coPlaySwing`. From
 * then on the moves and the insurance button work by handing a reply to `moveWanted` or
 * `insuranceWanted`, which are filled while the swing waits for one. Rebets, splits and doubles
 * must first get their chips into `stake`; a refusal there leaves the bets or the open question as
 * they were.
 */
#include "engine/motion/Tween.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/bonus/BJBonusController.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/hands/BJHandController.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

using BetType = BlackjackPlayer::BetType;

constexpr float AUTO_BET_HOLD_SECONDS = 1;

void PlayButtonSound() { PlayTableSound("button_press"); }

/// From a press until the swing next waits for the player, only a level-up may take the screen.
void HoldBackChoreography() {
  ChoreographyManager::GetInstance()->SuppressChoreographyByPriority(PriorityConfig::BELOW_LEVEL_UP_PRIORITY);
}

}  // namespace

void BlackjackSubView::Deal() {
  if (!isGameEnded) return;
  PlayButtonSound();
  if (!isBetMode) return Rebet();
  // With nothing on the felt the press makes its sound and no more. Unlike `Rebet`, this way takes
  // no credits here.
  if (!handController->IsBetZero()) BeginSwing();
}

void BlackjackSubView::Rebet() {
  std::int64_t bets = handController->ValidateBet();
  if (!PlayerProgressManager::HasEnoughCredits(bets)) {
    handController->FillBetCircles(true);
    // The sum is taken again, since refilling the circles may have changed the bets.
    bets = handController->ValidateBet();
  }
  // A sum of zero is turned away before any credits are touched. Either refusal also ends
  // auto-bet, and the end-of-game buttons come back.
  if (bets <= 0 || !HasSufficientCredits(bets)) {
    AutoBetCount = 0;
    StartTask(uiController->coHandleEndGameButtons());
    return;
  }
  handController->SetLastBetType(AutoBetCount > 0 ? BetType::AutoBet : BetType::Rebet);
  BeginSwing();
}

void BlackjackSubView::Bet2x() {
  if (!isGameEnded || isBetMode) return;
  PlayButtonSound();
  // The price is asked and paid before `Bet2X` changes the bets, so a refusal leaves them
  // undoubled.
  if (!HasSufficientCredits(handController->GetPotentialBet2XAmount())) return;
  handController->Bet2X();
  BeginSwing();
}

void BlackjackSubView::BeginSwing() {
  // Must be read before `SwitchToPlayMode` clears `isBetMode`; later, every swing would look like
  // a rebet.
  const bool isRebet = !isBetMode;
  isGameEnded = false;
  bonusController->HideBonusButton(false);
  uiController->DisableAllButtons();
  HoldBackChoreography();
  if (isRebet) {
    uiController->ShowUI(uiController->uiRootPlayEnd, false, true);
  } else {
    SwitchToPlayMode();
  }
  StartTask(coPlaySwing(isRebet));
}

void BlackjackSubView::Update() {
  BJSubviewConfig::Update();
  // `isSetUp` comes first because there is no `uiController` to ask until setup is done.
  const bool isHeld =
      isSetUp && !IsCovered() && uiController->buttonBet->CurrentState() == BaseButton::ButtonStateEnum::Down;
  // Letting go, or a page on top, starts the count from zero again. At steps of 0.5 the sums 0.5
  // and 1.0 are too short, and 1.5 starts auto-bet.
  rebetHeldSeconds = isHeld ? rebetHeldSeconds + World::Get().clock.gameStep : 0;
  if (rebetHeldSeconds <= AUTO_BET_HOLD_SECONDS || !BlackjackGameManager::GetInstance()->IsAutoBetUnlocked())
    return;
  rebetHeldSeconds = 0;
  // Set before `Deal`, so that `Rebet` records the bet as an auto-bet.
  AutoBetCount = 1;
  Deal();
}

// An index of -1 means that no seat is playing; the press then deals.
void BlackjackSubView::Hit() { activeIndex == -1 ? Deal() : Choose(GameActions::Hit); }
void BlackjackSubView::Stand() { Choose(GameActions::Stand); }
void BlackjackSubView::Split() { Choose(GameActions::Split); }
void BlackjackSubView::DoubleDown() { Choose(GameActions::DoubleDown); }

// Here `move` makes no difference: splitting and doubling each cost the seat's bet once more, so
// 50 for a bet of 50. Other tables may tell them apart.
std::int64_t BlackjackSubView::PriceOf(GameActions move) const {
  return handController->GetActivePlayer()->betAmount;
}

void BlackjackSubView::Choose(GameActions move) {
  if (!moveWanted) return;
  move == GameActions::Split ? PlayTableSound("split") : PlayButtonSound();
  const std::int64_t price =
      move == GameActions::Split || move == GameActions::DoubleDown ? PriceOf(move) : 0;
  // After a refusal `moveWanted` is still filled and the buttons are still on, so the player can
  // choose another move.
  if (price > 0 && !HasSufficientCredits(price)) return;
  HoldBackChoreography();
  // Everything is switched off before the swing resumes. The giver is taken out of `moveWanted`
  // before it is called, so a second press finds none, and a new wait that begins during the call
  // isn't wiped out.
  uiController->DisableAllButtons();
  (*std::exchange(moveWanted, std::nullopt))(Choice{move, price});
}

void BlackjackSubView::InsureDone() {
  if (!insuranceWanted) return;
  PlayButtonSound();
  HoldBackChoreography();
  handController->HideInsureButtons();
  uiController->DisableButton(uiController->buttonInsureDone);
  uiController->FlyOutInsureText();
  (*std::exchange(insuranceWanted, std::nullopt))();
}

void BlackjackSubView::Clear() {
  if (!isBetMode) return;
  uiController->DisableAllButtons();
  handController->ClearBets();
  uiController->UpdateBetButtons();
  chipsController->UpdateBettingChipsAvailability();
}

void BlackjackSubView::ClearBets() {
  // While auto-bet runs the bets stay, as the next rebet needs them.
  if (AutoBetCount > 0 || isBetMode || !isGameEnded) return;
  collectibleController->ClearCollectible();
  handController->ClearBets();
  StartTask(coSwitchToBetMode(true));
  chipsController->UpdateBettingChipsAvailability();
}

FrameTask BlackjackSubView::coSwitchToBetMode(bool shouldPlaySound) {
  uiController->DisableAllButtons();
  chipsController->NoteBetTouched();
  if (shouldPlaySound) PlayTableSound("tap_felt");
  bonusController->HideBonusButton(false);
  uiController->SwitchToBetMode();
  handController->SwitchToBetModeStart();
  isBetMode = true;
  themeController->AlphaOutBetMask();
  cameraController->LowerBy(BET_MODE_CAMERA_OFFSET, BET_MODE_CAMERA_TRANSITION_INTERVAL);
  co_await GameSeconds(BET_MODE_CAMERA_TRANSITION_INTERVAL);
  // The buttons were switched off at the start and are brought up to date here, when the camera's
  // move is over.
  uiController->UpdateBetButtons();
}

void BlackjackSubView::SwitchToPlayMode() {
  isBetMode = false;
  chipsController->StopPromptPlayerToBet();
  uiController->SwitchToPlayMode();
  handController->SwitchToPlayModeStart();
  themeController->AlphaInBetMask();
  cameraController->LowerBy(0, BET_MODE_CAMERA_TRANSITION_INTERVAL);
}

void BlackjackSubView::Speed() {
  PlayButtonSound();
  // The remainder leads from the last speed back to the first: with three speeds, 0, 1, 2 and then
  // 0 again. This relies on the enum counting up from 0 without gaps.
  SetPlaySpeed(PlaySpeed((int(playSpeed) + 1) % AllOf<PlaySpeed>().size()));
  UniversalAnalyticsManager::LogEvent(TrackingBlackjack::PlaySpeed, {{"st3", NameOf(playSpeed)}});
}

void BlackjackSubView::Help() {
  PlayButtonSound();
  insuranceWanted ? uiController->LaunchInsuranceRulesDialog() : LaunchRulesDialog();
}

}  // namespace Velmora
