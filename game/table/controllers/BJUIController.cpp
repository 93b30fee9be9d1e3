/*
 * Runs the buttons over a table and the panels they stand in. coCreateButtons has to succeed
 * first, since it fills the panel and button fields that the rest uses, mostly without checks.
 * After that two things are steered apart from each other: ShowUI slides whole panels in and out,
 * while EnableButton and DisableButton decide which buttons work. Whether a button is on is worked
 * out afresh from the table, its hands and the managers at each update, so the update methods can
 * be called repeatedly.
 */
#include "game/table/controllers/BJUIController.h"

#include "engine/draw/Camera.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/TableTemplates.h"
#include "game/table/chips/OverTable.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/hands/BJHandController.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/ui/layout/NinePointAnchor.h"

namespace Velmora {
namespace {

using UI = BJUIController;

// Pairs the name of an object in the prefab with the field that holds it, so that one loop can
// fill them all. A new panel or button needs its entry here, or its field stays null.
constexpr std::pair<std::string_view, Ref<SceneObject> UI::*> ROOTS[] = {
    {"UIPlay", &UI::uiRootPlay}, {"UIEnd", &UI::uiRootPlayEnd}, {"Insure", &UI::uiRootInsure},
    {"UIBet", &UI::uiRootBet},   {"UISpeed", &UI::uiRootSpeed}, {"UIHelp", &UI::uiRootHelp}};
constexpr std::pair<std::string_view, Ref<ScalingButton> UI::*> BUTTONS[] = {
    {"Double", &UI::buttonDoubleDown},
    {"Stand", &UI::buttonStand},
    {"Hit", &UI::buttonHit},
    {"Split", &UI::buttonSplit},
    {"Bet", &UI::buttonBet},
    {"Bet2x", &UI::buttonBet2X},
    {"ClearBets", &UI::buttonClearBets},
    {"Deal", &UI::buttonDeal},
    {"Clear", &UI::buttonClear},
    {"BetMax", &UI::buttonBetMax},
    {"InsureDone", &UI::buttonInsureDone},
    {"Speed", &UI::buttonSpeed},
    {"Help", &UI::buttonHelp}};

// Heights of a panel within its parent. Sliding out lowers it by 390.
constexpr float UI_SHOWN_POSITION = -75, UI_HIDE_POSITION = -465;
constexpr float BET_BUTTONS_DELAY_SECONDS = 0.3f, SPLIT_POP_SECONDS = 0.2f;
/// From the middle of a seat's circle: between its chips and its lifted cards.
constexpr Vector3 SPLIT_BUTTON_PLACE{0, 185, 0};
constexpr Vector3 INSURE_TEXT_POSITION{0, 100, -3};
// Added to half the screen so that the banner's whole width clears the edge: at a scaled width of
// 1920 it starts at x = -1410 and leaves to x = 1410.
constexpr float INSURE_TEXT_HALF_WIDTH = 450;

/// From the middle to just beyond the screen's right edge.
Vector3 InsureTextWay() { return {CameraUtils::GetScaledResolution().x / 2 + INSURE_TEXT_HALF_WIDTH, 0, 0}; }

}  // namespace

Task<bool> BJUIController::coCreateButtons() {
  const Ref<SceneObject> anchors =
      Copy(co_await coLoadTableTemplate("Prefabs/MPF/TableButtons"), {.parent = Object()});
  if (!anchors) co_return false;
  // The page must already have anchors here. The new ones take their place before the old object
  // is destroyed.
  Destroy(std::exchange(table->viewAnchors, anchors->Get<NinePointAnchor>())->Object());
  for (const auto& [name, root] : ROOTS) this->*root = anchors->FindBelow(name);
  for (const auto& [name, button] : BUTTONS) {
    const Ref<SceneObject> object = anchors->FindBelow(name);
    this->*button = object ? object->Get<ScalingButton>() : nullptr;
    // One missing button fails the whole creation, because later code uses the buttons without
    // looking for null. A missing panel is let through, as ShowUI ignores it.
    if (!(this->*button)) co_return false;
    // A target set in the prefab is kept; the others send their presses to this component's
    // object.
    if (!(this->*button)->targetObject) (this->*button)->targetObject = Object();
  }

  const Ref<SceneObject> glow = co_await coLoadTableTemplate("Prefabs/BoldPlay/BoldAction");
  for (const Ref<ScalingButton>& button : {buttonDoubleDown, buttonSplit}) {
    // UpdateBoldEffect finds the glow by this name, so the two must stay the same.
    if (glow) Copy(glow, {.parent = button->Object(), .position = Vector3(0, 0, -30)})->name = "BoldAction";
  }
  DisableAllButtons();
  // DisableButton shrinks the split button only if it was on, so its size is brought to zero here
  // in any case.
  ScaleTo(buttonSplit->Object(), 0, 0).Complete();
  ShowUI(uiRootHelp, true, true);
  co_return true;
}

// Unlike DisableButton, this doesn't stop when the button is already on. The split button is thus
// pinned again, and pops up again, when the turn has moved to another seat.
void BJUIController::EnableButton(Ref<ScalingButton> button) {
  button->SetButtonEnabled(true);
  if (button == buttonSplit) PopUpSplitButton();
  UpdateBoldEffect(button, true);
}

void BJUIController::DisableButton(Ref<ScalingButton> button) {
  // Keeps a button that is already off from playing its shrinking again.
  if (!button->IsEnabled()) return;
  button->SetButtonEnabled(false);
  if (button == buttonSplit) ScaleTo(button->Object(), 0, SPLIT_POP_SECONDS, Ease::BackIn);
  UpdateBoldEffect(button, false);
}

void BJUIController::SetButton(Ref<ScalingButton> button, bool enable) {
  enable ? EnableButton(button) : DisableButton(button);
}

void BJUIController::PopUpSplitButton() {
  const Ref<SceneObject> button = buttonSplit->Object();
  // With no active seat the button pops up where it was last pinned.
  if (const Ref<BlackjackPlayer> seat = table->handController->GetActivePlayer())
    OverTable::Pin(button, table, seat->Object(), SPLIT_BUTTON_PLACE);
  buttonSplit->ResetScale();
  // Has to follow ResetScale, so that the button grows from nothing.
  button->SetLocalScale(0);
  ScaleTo(button, 1, SPLIT_POP_SECONDS, Ease::BackOut);
}

// Lights the glow if one of the state's bold moves carries the button's message name. Buttons
// without a glow are passed over, and so is a state that hasn't come yet. Turning it off doesn't
// look at the moves.
void BJUIController::UpdateBoldEffect(Ref<ScalingButton> button, bool shouldEnable) {
  const Ref<SceneObject> effect = button->Object()->Find("BoldAction");
  if (!effect) return;
  const auto isThisMove = [&](const auto& boldMove) { return boldMove.second == button->messageName; };
  effect->Child(0)->SetActive(shouldEnable && table->state &&
                              std::ranges::any_of(table->state->commonBlock->boldMoves, isThisMove));
}

// Needs a state, which it reads without a check. Hit and stand are on for any hand; a split takes
// both the caller's pair and the state's permission.
void BJUIController::EnableButtons(bool hasAPair) {
  EnableButton(buttonHit);
  EnableButton(buttonStand);
  SetButton(buttonDoubleDown, table->state->Allows(GameActions::DoubleDown));
  SetButton(buttonSplit, hasAPair && table->state->Allows(GameActions::Split));
  BlackjackEventManager::OnGameActionButtonsActive();
}

void BJUIController::DisableAllButtons() {
  // A delayed update still waiting would otherwise switch the betting buttons on again shortly
  // after.
  updatingBetButtons.Stop();
  for (const auto& button : {buttonDeal, buttonHit, buttonStand, buttonSplit, buttonDoubleDown, buttonClear,
                             buttonBet, buttonBet2X, buttonBetMax, buttonClearBets})
    DisableButton(button);
}

// A delayed call takes the place of one still waiting, so chips laid at 0 and 0.2 seconds lead to
// one update at 0.5. What is on is decided when the wait is over, not when it began.
void BJUIController::UpdateBetButtons(bool shouldDelay) {
  if (shouldDelay) {
    return ReplaceTask(updatingBetButtons,
                       After(GameSeconds(BET_BUTTONS_DELAY_SECONDS), [this] { UpdateBetButtons(); }));
  }
  const bool hasBet = table->isBetMode && table->handController->GetTotalWager() > 0;
  SetButton(buttonClear, hasBet);
  SetButton(buttonDeal, hasBet);
  UpdateBetMaxButton();
}

// Being seen and being on are separate: outside bet mode an offered button stays visible but takes
// no press. Without credits, or during the seat tutorial, it is hidden altogether.
void BJUIController::UpdateBetMaxButton() {
  const bool isOffered = BlackjackGameManager::GetInstance()->IsBetMaxUnlocked() &&
                         !BlackjackTutorialManager::GetInstance()->IsSeatTutorialInProgress() &&
                         PlayerProgressManager::GetInstance()->CreditsBalance() > 0;
  buttonBetMax->Object()->SetActive(isOffered);
  SetButton(buttonBetMax, isOffered && table->isBetMode);
}

void BJUIController::UpdateBet2xButton() {
  SetButton(buttonBet2X, BlackjackGameManager::GetInstance()->IsBet2xUnlocked() &&
                             table->handController->IsElibleForBet2X());
}

void BJUIController::UpdateClearBetsButton() {
  SetButton(buttonClearBets, BlackjackGameManager::GetInstance()->IsClearBetsUnlocked());
}

void BJUIController::EnableRebetButtons() {
  EnableButton(buttonBet);
  UpdateBet2xButton();
  UpdateClearBetsButton();
}

// Changes only the height and keeps the panel's x and z. For an instant change the same slide is
// started and completed at once.
void BJUIController::ShowUI(Ref<SceneObject> root, bool shouldShow, bool instant) {
  if (!root) return;
  Vector3 position = root->LocalPosition();
  position.y = shouldShow ? UI_SHOWN_POSITION : UI_HIDE_POSITION;
  const Tween slide = MoveTo(root, position, table->UI_ANIMATE_INTERVAL());
  if (instant) slide.Complete();
}

void BJUIController::SwitchToBetMode() {
  ShowAccumulators(false);
  for (const auto& root : {uiRootPlay, uiRootPlayEnd, uiRootSpeed}) ShowUI(root, false);
  // Done before the panel comes in, so that the button doesn't appear or vanish on the way.
  UpdateBetMaxButton();
  ShowUI(uiRootBet, true);
}

void BJUIController::SwitchToPlayMode() {
  ShowAccumulators(true);
  for (const auto& root : {uiRootBet, uiRootPlayEnd}) ShowUI(root, false);
  ShowPlayButtons(false);
}

void BJUIController::ShowPlayButtons(bool instant) {
  for (const auto& root : {uiRootPlay, uiRootSpeed}) ShowUI(root, true, instant);
}

FrameTask BJUIController::coHandleEndGameButtons() {
  EnableButton(buttonHit);  // it deals while no seat has the turn
  ShowUI(uiRootPlayEnd, true);
  // The rebet buttons come on only after the panel has had time to slide in, and the event goes
  // out last, when they can be used.
  co_await GameSeconds(table->UI_ANIMATE_INTERVAL());
  EnableRebetButtons();
  BlackjackTutorialManager::GetInstance()->CompleteTutorial(TutorialStep::FirstGame);
  BlackjackEventManager::OnBettingButtonsActive();
}

FrameTask BJUIController::coSwitchToInsureMode() {
  const Ref<SceneObject> banner =
      co_await AssetBundleManager::GetInstance()->GetTemplate("main", "prefabs/Dialogs/InsureText");
  // Starts beyond the left edge and stops in the middle; FlyOutInsureText later sends it on to the
  // right.
  insureText = Copy(banner, {.parent = Object(), .position = INSURE_TEXT_POSITION - InsureTextWay()});
  MoveTo(insureText, INSURE_TEXT_POSITION, table->DEAL_ANIMATE_INTERVAL());
  buttonInsureDone->SetButtonText(Localized("BET_INSURE_SKIP"));
  EnableButton(buttonInsureDone);
  ShowUI(uiRootInsure, true);
  ShowUI(uiRootPlay, false);
}

// Moves the panels only. The banner leaves through FlyOutInsureText, which has to be called as
// well.
void BJUIController::SwitchOutOfInsureMode() {
  ShowUI(uiRootInsure, false);
  ShowUI(uiRootPlay, true);
}

void BJUIController::setInsureDoneToDone() { buttonInsureDone->SetButtonText(Localized("BET_INSURE_DONE")); }

void BJUIController::FlyOutInsureText() {
  // Empties the field first, so that this banner is let go of before it is destroyed and a later
  // insurance round starts with a new one.
  const Ref<SceneObject> banner = std::exchange(insureText, {});
  MoveTo(banner, INSURE_TEXT_POSITION + InsureTextWay(), table->DEAL_ANIMATE_INTERVAL());
  DestroyAfter(banner, table->DEAL_ANIMATE_INTERVAL());
}

}  // namespace Velmora
