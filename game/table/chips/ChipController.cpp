/*
 * Takes one chip of the tray from the press to the bet. Update reads the primary pointer each
 * frame and decides between Press, Drag and EndDrag; on release it ends the drag first and then
 * offers the amount to the hand controller. EndDrag leaves the chip SELECTED, so a later tap
 * offers the same amount again without a new drag. Initialize has to come first, for Update does
 * nothing without a table. The chip itself stays in the tray: what follows the finger is a
 * separate dummy.
 */
#include "game/table/chips/ChipController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/Touches.h"
#include "engine/world/World.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/chips/ChipBox.h"
#include "game/table/chips/OverTable.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/hands/BJHandController.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {
namespace {

constexpr float PRESS_SCALE = 1.2f, PRESS_SECONDS = 0.1f, POP_SCALE = 1.25f;
constexpr float BOUNCE_HEIGHT = 75;
constexpr Color GREYED{0.3f, 0.3f, 0.3f};
/// How high above the tray a dragged chip hovers.
constexpr float DRAG_HEIGHT = 110;
/// The arrow keeps clear of the middles of both chips, and doesn't show while they are close.
constexpr float ARROW_GAP = 80, SHORTEST_DRAG_WITH_ARROW = 280;

}  // namespace

void ChipController::Initialize(Ref<BlackjackSubView> page, int value) {
  table = page;
  amount = value;
  startingPosition = Object()->LocalPosition();

  const Ref<ChipBox> box = table->chipsController->box;
  if (value < SMALLEST_PLAQUE) box->New(ChipBox::Prop::Shadow, Object());
  effect = box->New(ChipBox::Prop::SelectedEffect, Object());
  // Dummy and arrow hang beside the chip and not below it, so they don't take on its scale when it
  // pops. For the same reason they don't go with it, and OnDestroy has to remove them.
  dummyChip = box->NewChip(value, Object()->Parent());
  dragEffect = box->New(ChipBox::Prop::DragEffect, dummyChip);
  arrow = box->New(ChipBox::Prop::Arrow, Object()->Parent());
  for (const Ref<SceneObject> part : {effect, dummyChip, arrow}) SetActive(part, false);
}

void ChipController::OnDisable() {
  Component::OnDisable();
  // A disabled chip gets no more updates, so a drag left open here would leave dummy and arrow in
  // view.
  if (state == BetState::DRAGGED) EndDrag();
}

void ChipController::OnDestroy() {
  Component::OnDestroy();
  Destroy(dummyChip);
  Destroy(arrow);
}

void ChipController::SetActivated(bool activated) {
  isActivated = activated;
  Object()->Get<Renderer>()->color = activated ? Color() : GREYED;
  if (activated) return;
  // EndDrag sets SELECTED, so the state can be cleared only after it.
  EndDrag();
  state = BetState::NONE;
}

void ChipController::SetAffordable(bool affordable) {
  // A repeated call with the same answer must not start the pop again.
  if (affordable == isAffordable) return;
  isAffordable = affordable;
  const float seconds = table->BET_CHIP_POP_ANIMATE_INTERVAL();
  const Ref<SceneObject> chip = Object();
  // It has to be active before it grows; on the way out it is switched off only once it has shrunk
  // to 0.
  if (affordable) chip->SetActive(true);
  pop.Stop();
  pop = InSequence({ScaleTo(chip, POP_SCALE, seconds), ScaleTo(chip, affordable ? 1 : 0, seconds)})
            .Then([chip, affordable] { SetActive(chip, affordable); });
}

void ChipController::StartBounceChip() {
  if (!isAffordable || bounce.IsRunning() || state == BetState::DRAGGED) return;
  const float seconds = table->BET_PROMPT_CHIP_BOUNCE_ANIMATE_INTERVAL();
  bounce = InSequence({MoveTo(Object(), startingPosition + Vector3::Back() * BOUNCE_HEIGHT, seconds),
                       MoveTo(Object(), startingPosition, seconds)});
}

void ChipController::StopBounceChip() {
  bounce.Stop();
  // Stopping can leave the chip in mid-air, so it is put back by hand.
  Object()->SetLocalPosition(startingPosition);
}

void ChipController::Update() {
  Component::Update();
  if (!table) return;
  const Touches::Pointer& finger = The<Touches>().Primary();
  if (finger.wentDown) {
    // Judged once, when the finger lands, and kept until the next landing: a touch that began
    // elsewhere stays without effect even if it is released over a circle.
    isTouchForBetting = table->isBetMode && !RaycastManager::GetInstance()->Raycast(finger.position) &&
                        GuiWidgetManager::GetInstance()->IsMeantFor(this, finger.position);
  }
  if (!table->isBetMode || !isTouchForBetting || !isAffordable || !isActivated) {
    // If betting ends or the chip becomes unaffordable during the drag, nothing is put down.
    if (state == BetState::DRAGGED) EndDrag();
  } else if (finger.wentDown) {
    if (IsPointerOver(table, Object())) Press();
  } else if (finger.wentUp && state != BetState::NONE) {
    // This also serves a tap with a chip that is only SELECTED, not dragged.
    EndDrag();
    table->handController->TryPutDownChip(amount);
  } else if (state == BetState::DRAGGED) {
    // A finger that is up without wentUp being handled above ends the drag without a bet.
    finger.isDown ? Drag() : EndDrag();
  }
  SetActive(effect, table->isBetMode && state != BetState::NONE);
}

void ChipController::Press() {
  The<Touches>().Follow(The<Touches>().Primary().finger);
  for (const Ref<ChipController> chip : table->chipsController->chipsUI) chip->state = BetState::NONE;
  // After the loop, which would otherwise reset this chip as well. The loop takes the pick from
  // the others.
  state = BetState::DRAGGED;
  table->chipsController->NoteBetTouched();
  StopBounceChip();
  PlayTableSound("chip_sliding");
  pop.Stop();
  pop = InSequence({ScaleTo(Object(), PRESS_SCALE, PRESS_SECONDS), ScaleTo(Object(), 1, PRESS_SECONDS)});
}

void ChipController::Drag() {
  table->chipsController->NoteBetTouched();
  // While it snaps, the position is left to the hand controller; otherwise the dummy follows the
  // finger.
  const bool isSnapped = table->handController->TryCreateDummyChip(dummyChip);
  if (!isSnapped) {
    const Ray ray = table->cameraController->sceneCamera->ScreenRay(The<Touches>().Primary().position);
    const float hoverZ = Object()->WorldPosition().z - DRAG_HEIGHT;
    // Where the finger's ray meets the plane at hoverZ. With the ray starting at z -1000, hoverZ
    // at -110 and a direction of z 0.5, that is 890 / 0.5 = 1780 along the ray.
    dummyChip->SetWorldPosition(ray.origin + ray.direction * ((hoverZ - ray.origin.z) / ray.direction.z));
  }
  SetActive(dummyChip, true);
  SetActive(dragEffect, !isSnapped);
  PointArrow();
}

void ChipController::PointArrow() {
  if (!arrow) return;
  // The arrow starts from the chip's upper side. Both ends are in the space of the same parent, so
  // they can be subtracted.
  const Vector3 from = startingPosition + Vector3::Back() * CHIP_HEIGHT;
  const Vector3 way = dummyChip->LocalPosition() - from;
  arrow->SetActive(way.XY().Length() >= SHORTEST_DRAG_WITH_ARROW);
  if (!arrow->IsActive()) return;
  const Rotation flat = Rotation::Between(Vector3::Up(), way.XY());
  // First a turn within the table's plane, then a tilt out of it towards the dummy.
  arrow->SetLocalRotation(Rotation::Between(way.XY(), way) * flat);
  arrow->SetLocalPosition(from + way / 2);
  // The limit of 280 leaves at least 280 - 2 * 80 = 120, so the length can't become negative.
  arrow->Get<Sprite>()->size.y = way.Length() - 2 * ARROW_GAP;
}

void ChipController::EndDrag() {
  state = BetState::SELECTED;
  if (table && table->chipsController) table->chipsController->DisableSnapEffect();
  SetActive(dummyChip, false);
  SetActive(arrow, false);
}

}  // namespace Velmora
