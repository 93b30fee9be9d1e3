/*
 * Runs the tray of betting chips and urges an idle player to bet. Init has to come first, since it
 * makes the chip box and finds the parts of the tray; coCreateChipsUI then fills the box before
 * the tray takes chips from it. Update measures the time since the last touch of a bet and starts
 * the prompt, a task that bounces the chips one after the other. Offers of chips go through the
 * player's progress manager, either after a wait or from a tap on the empty tray.
 */
#include "game/table/chips/BJChipsController.h"

#include <algorithm>

#include "engine/input/Touches.h"
#include "engine/world/World.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/TableTemplates.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/chips/ChipBox.h"
#include "game/table/chips/ChipController.h"
#include "game/table/chips/OverTable.h"
#include "game/table/hands/BJHandController.h"
#include "game/ui/layout/NinePointAnchor.h"

namespace Velmora {
namespace {

struct TrayPlace {
  Vector3 position;
  float degrees;
};
/// A little off the wells, so that the chips' faces are seen in the middle of them.
constexpr TrayPlace TRAY_PLACES[] = {
    {{-309, 18}, -8}, {{-103, -2}, -2.67f}, {{103, -2}, 2.67f}, {{309, 18}, 8}};
constexpr double SECONDS_BETWEEN_OFFERS = 0.5;

}  // namespace

void BJChipsController::Init(Ref<BlackjackSubView> page) {
  table = page;
  box = NewObject("ChipBox", table->mpf)->Add<ChipBox>();
  chipsBase = table->mpf->FindBelow("ChipsBase");
  emptyChipsBase = chipsBase->Find("EmptyChipsBase");
}

FrameTask BJChipsController::coCreateChipsUI() {
  co_await box->coFill();
  FillTray();
  const Ref<SceneObject> autoBetCounter = co_await coLoadTableTemplate("Prefabs/MPF/AutoBetCounter");
  table->viewAnchors->InstantiateAndAnchorTemplate(autoBetCounter, NinePointAnchor::Location::LowerLeft);
}

void BJChipsController::RecreateChipsUI() {
  table->TakeBetLimits();
  FillTray();
}

void BJChipsController::FillTray() {
  // The list is emptied before the objects are destroyed, so it holds none of the old chips while
  // the new ones are added.
  for (const Ref<ChipController> chip : std::exchange(chipsUI, {})) Destroy(chip->Object());
  for (const auto value : CollectibleManager::GetInstance()->GetRoomChipValues()) {
    // Values beyond the four places are left out.
    if (chipsUI.size() == std::size(TRAY_PLACES)) break;
    const Ref<SceneObject> chip = box->NewChip(int(value), chipsBase);
    // A value for which there is no chip uses up no place: the next chip takes it, because the
    // index is the number of chips so far.
    if (!chip) continue;
    const TrayPlace& place = TRAY_PLACES[chipsUI.size()];
    chip->SetLocalPosition(place.position);
    chip->SetLocalAngles({0, 0, place.degrees});
    chipsUI.push_back(chip->Add<ChipController>());
    chipsUI.back()->Initialize(table, int(value));
  }
}

void BJChipsController::EnableChipsUI(bool enable) {
  for (const Ref<ChipController> chip : chipsUI) chip->SetEnabled(enable);
}

void BJChipsController::UpdateBettingChipsAvailability(float delaySeconds, bool showInsufficient) {
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  if (showInsufficient) StartTask(coWaitToShowLowFunds(delaySeconds));
  for (const Ref<ChipController> chip : chipsUI) chip->SetAffordable(player->HasEnoughCredits(chip->amount));
  // This is also true for a tray without chips, so the empty base shows then too.
  emptyChipsBase->SetActive(std::ranges::none_of(chipsUI, [](auto chip) { return chip->IsAffordable(); }));
}

FrameTask BJChipsController::coWaitToShowLowFunds(float delaySeconds) {
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  // Remembered before the wait. If the count has changed afterwards, chips were offered in the
  // meantime and a second offer is dropped.
  const int offers = player->offersOfChips;
  co_await GameSeconds(delaySeconds);
  co_await SubViewController::coUntilFree();
  // Bet and credits are looked at after both waits, since either may have changed during them.
  if (player->offersOfChips == offers && table->handController->IsBetZero() &&
      !player->HasEnoughCredits(table->minBetLimit))
    player->ShowLowFundsDialogFlow();
}

// Despite its name the field holds a moment, not a duration; Update subtracts it from the present
// time.
void BJChipsController::NoteBetTouched() { timeSinceBetTouched = RealTime(); }

void BJChipsController::Update() {
  Component::Update();
  // Leaving here doesn't restart the wait, so time outside bet mode counts unless NoteBetTouched
  // is called.
  if (!table || !table->inputEnabled || !table->isBetMode) return;
  if (RealTime() - timeSinceBetTouched <= table->BET_PROMPT_DELAY_INTERVAL()) return;
  // Starts the next wait, without which the prompt would be asked for again in each frame.
  NoteBetTouched();
  StartPromptPlayerToBet();
}

void BJChipsController::StartPromptPlayerToBet() {
  if (!prompt.IsRunning()) prompt = StartTask(coPromptPlayerToBet());
}

void BJChipsController::StopPromptPlayerToBet() {
  // Stopping the task prevents further bounces; those that have begun belong to the chips and are
  // stopped one by one.
  prompt.Stop();
  for (const Ref<ChipController> chip : chipsUI) chip->StopBounceChip();
}

FrameTask BJChipsController::coPromptPlayerToBet() {
  co_await NextFrame();
  table->handController->ShowBetCircleDragToBetEffect();
  for (std::size_t place = 0; place < chipsUI.size(); ++place) {
    co_await GameSeconds(table->BET_PROMPT_CHIP_BOUNCE_DELAY_INTERVAL());
    if (place == 0) PlayTableSound("chip_multiple");
    // Asked again because the tray can be refilled with fewer chips during the wait above.
    if (place < chipsUI.size()) chipsUI[place]->StartBounceChip();
  }
}

void BJChipsController::CreateSnapEffect(Ref<SceneObject> circle) {
  // One effect is made at first need and then moved from circle to circle.
  if (!chipSnapEffect) chipSnapEffect = box->New(ChipBox::Prop::SnapEffect, circle);
  if (!chipSnapEffect) return;
  chipSnapEffect->SetParent(circle, Keep::Local);
  chipSnapEffect->SetActive(true);
}

void BJChipsController::DisableSnapEffect() { SetActive(chipSnapEffect, false); }

void LaunchLowFundsDialog::Update() {
  Component::Update();
  if (!The<Touches>().Primary().wentDown || RealTime() < nextOfferTime) return;
  const Ref<BlackjackSubView> table = Object()->Above<BlackjackSubView>();
  if (!table || !table->isBetMode || !IsPointerOver(table, Object())) return;
  // Set after the checks, so taps beside the tray don't delay an offer; a second tap within half a
  // second of one is ignored.
  nextOfferTime = RealTime() + SECONDS_BETWEEN_OFFERS;
  PlayerProgressManager::GetInstance()->ShowLowFundsDialogFlow();
}

}  // namespace Velmora
