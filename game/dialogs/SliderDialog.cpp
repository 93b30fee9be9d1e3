/*
 * Shows cards side by side as pages, with `cardIndex` as the current one. The end of a drag and
 * the press of an arrow both lead to OnSliderEndDrag, which moves the index by one page at most;
 * UpdateUI then slides the strip there. Arrows are made in Awake, while Start adds the mask and
 * sets the slider's bounds. After `cards` has changed, UpdateSlider has to run again for the
 * bounds and the page indicator to follow.
 */
#include "game/dialogs/SliderDialog.h"

#include "engine/scene/ClassTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogMask.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/ui/scrolling/CardSliderPageIndicator.h"
#include "game/ui/scrolling/Slider.h"

namespace Velmora {
namespace {

/// A longer drag turns the page.
constexpr float PAGE_DRAG_THRESHOLD = 150;
constexpr float MASK_INSET = 18;
constexpr int MAX_DOTS = 24;

}  // namespace

void SliderDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  using Self = SliderDialog;
  table
      .Fields<&Self::slider, &Self::cards, &Self::CARD_OFFSET, &Self::SLIDE_SPEED, &Self::ARROW_BUTTON_OFFSET,
              &Self::shouldCreateLeftRightButtons, &Self::shouldCreateDialogMask>();
  table.Operations<&Self::LeftButtonPressed, &Self::RightButtonPressed>();
}

void SliderDialog::Awake() {
  Dialog::Awake();
  slider->endDragEvent.Subscribe(*this, [this](Ref<Slider>, Vector2 way) { OnSliderEndDrag(way); });
  if (!shouldCreateLeftRightButtons) return;
  leftButton = CreateArrow("prefabs/widgets/NP-leftButton", -ARROW_BUTTON_OFFSET);
  rightButton = CreateArrow("prefabs/widgets/NP-rightButton", ARROW_BUTTON_OFFSET);
}

Ref<SceneObject> SliderDialog::CreateArrow(std::string_view path, float x) {
  const Ref<SceneObject> arrow =
      CopyOnto(AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle("main", path), bodyTransform,
               Vector3(x, 0, -10));
  if (!arrow) return nullptr;
  arrow->FirstBelow<ScalingButton>()->targetObject = Object();
  return arrow;
}

void SliderDialog::Start() {
  if (const Ref<SceneObject> frame = bodyTransform->Find("NP-frame"); frame && shouldCreateDialogMask) {
    const Ref<DialogMask> mask = frame->GetOrAdd<DialogMask>();
    mask->content = slider->Object();
    mask->insetLeft = mask->insetRight = MASK_INSET;
  }
  UpdateSlider();
  Dialog::Start();
}

void SliderDialog::UpdateSlider() {
  // Three cards with an offset of 1000 give a range of 2000; one or none gives 0. The cast comes
  // before the subtraction, as an unsigned size of zero would wrap around.
  slider->SetUIBounds(0, 0, CARD_OFFSET * std::max(0, int(cards.size()) - 1), 0);
  pageIndicator = Object()->FirstBelow<CardSliderPageIndicator>();
  if (pageIndicator) pageIndicator->Build(int(cards.size()), cardIndex + 1, MAX_DOTS);
  SetAllowSliding(allowSliding);
}

void SliderDialog::SetAllowSliding(bool allow) {
  allowSliding = allow;
  slider->SetSlideable(CanSlide());
  ReactivateRLButtons();
}

void SliderDialog::LeftButtonPressed() { PressArrow(-1); }
void SliderDialog::RightButtonPressed() { PressArrow(1); }

void SliderDialog::PressArrow(int pageDelta) {
  PlayMainSound(SoundList::SFX_ui_button_click);
  // Acts as a drag just past the threshold: the right arrow gives -151, which turns to the next
  // page.
  OnSliderEndDrag({-pageDelta * (PAGE_DRAG_THRESHOLD + 1), 0});
}

void SliderDialog::OnSliderEndDrag(Vector2 dragOffset) {
  // Dragging to the right brings the previous card, to the left the next. Exactly 150 turns
  // nothing.
  const int delta = std::abs(dragOffset.x) <= PAGE_DRAG_THRESHOLD ? 0 : dragOffset.x > 0 ? -1 : 1;
  if (delta != 0 && cardIndex + delta >= 0 && cardIndex + delta < std::ssize(cards)) {
    cardIndex += delta;
    PlayMainSound(delta < 0 ? SoundList::SFX_cards_fanup : SoundList::SFX_cards_fan_down);
    if (pageIndicator) pageIndicator->ChangePage(delta);
  }
  // Also runs when the page stays the same, after a short drag or at either end, and so brings the
  // strip back to its card.
  UpdateUI();
}

void SliderDialog::UpdateUI() {
  ReactivateRLButtons();
  if (!CanSlide()) return;
  // Off while the strip moves, so that a drag doesn't work against the movement.
  slider->SetSlideable(false);
  // The strip moves against the index: with an offset of 1000, the third card is shown at x =
  // -2000.
  MoveTo(slider->GetUITransform(), {-CARD_OFFSET * cardIndex, 0, 0}, 1 / SLIDE_SPEED, Ease::Linear)
      .OnRealTime()
      .Then([self = Ref<SliderDialog>(this)] {
        // The dialog may be gone when the movement ends. CanSlide is asked anew, since its answer
        // may have changed meanwhile.
        if (self) self->slider->SetSlideable(self->CanSlide());
      });
}

void SliderDialog::ReactivateRLButtons() {
  // The first page has no left arrow and the last no right one; with a single card both are off.
  SetActive(leftButton, CanSlide() && cardIndex > 0);
  SetActive(rightButton, CanSlide() && cardIndex + 1 < std::ssize(cards));
}

}  // namespace Velmora
