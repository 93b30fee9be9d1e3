/*
 * Shows a friend's pin on the strip map, lets it pop up and down, and opens the friend's card when
 * it is tapped. While the card is open the map pin is switched off and a copy made by CopyTo
 * stands in the dialog. When the card goes, the copy shrinks away and the map pin pops up again.
 * Initialize has to come before the first PopupFriendPin, which grows the pin to the scale
 * recorded there.
 */
#include "game/strip/FriendPinController.h"

#include "engine/scene/ClassTable.h"
#include "game/dialogs/DialogManager.h"
#include "game/social/ProfilePicController.h"
#include "game/strip/StandingDialogs.h"
#include "game/strip/StripSubView.h"
#include "game/strip/map/StripMovementController.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

/// The middle of the screen, seen from a pin whose card is open.
constexpr Vector2 CARD_OFFSET{450, 500};

}  // namespace

void FriendPinController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Operations<&FriendPinController::FriendPinTapped>();
}

void FriendPinController::Initialize(const StripFriend& shown, Ref<StripSubView> itsPage) {
  stripFriend = shown;
  page = itsPage;
  restingScale = Object()->LocalScale();
}

void FriendPinController::PopupFriendPin(float delaySeconds) {
  // A pop-down still running would go on shrinking the pin and then switch it off.
  poppingDown.Stop();
  // The scale is 0 before the pin is switched on, so it doesn't flash at full size during the
  // delay.
  Object()->SetLocalScale(0);
  Object()->SetActive(true);
  const Ref<ProfilePicController> picture = Object()->FirstBelow<ProfilePicController>();
  // A picture that is already there is kept, so popping up again doesn't ask for it anew.
  if (!picture->HasProfileImage()) picture->SetStripFriendInfo(stripFriend);
  ScaleTo(Object(), restingScale, 0.5f, Ease::BackOut).After(delaySeconds).OnRealTime();
}

void FriendPinController::PopDownFriendPin() {
  if (Object()->IsActive()) ReplaceTask(poppingDown, coPopDown());
}

FrameTask FriendPinController::coPopDown() {
  co_await ScaleTo(Object(), 1, 0.2f, Ease::BackOut);
  co_await ScaleTo(Object(), 0, 0.5f, Ease::BackOut);
  Object()->SetActive(false);
}

void FriendPinController::FriendPinTapped() {
  const Ref<StripMovementController> movement = page->stripMovementController;
  if (!page->TakesTaps()) return;
  movement->TweenUIPositionTo(0.5f, movement->PositionThatCenters(Object(), CARD_OFFSET), Ease::CubicOut);
  movement->zoomCamInToDot();
  // The map pin gives way to the copy in the card. If the dialog can't be shown, comeBack brings
  // it back, provided its page still exists.
  Object()->SetActive(false);
  const Ref<FriendPinController> pin = this;
  const auto comeBack = [pin] {
    if (pin) pin->PopupFriendPin();
  };
  DialogManager::GetInstance()->ShowDialogInAssetBundle<StripFriendDialog>(
      "main", "prefabs/Dialogs/Challenges/StripFriendDialog",
      [pin](Ref<StripFriendDialog> dialog) { dialog->SetFriendPin(pin); }, {.failed = comeBack});
}

Ref<FriendPinController> FriendPinController::CopyTo(Ref<SceneObject> placeholder) const {
  const Ref<SceneObject> copy =
      Copy(Object(), {.parent = placeholder->Parent(), .position = placeholder->LocalPosition()});
  copy->SetLayerBelow(placeholder->layer);
  copy->SetLocalScale(placeholder->LocalScale());
  copy->Find("Shadow")->SetActive(false);
  // Without its button the copy takes no taps and can't open a second card.
  Destroy(copy->Get<ScalingButton>());
  const Ref<FriendPinController> pin = copy->Get<FriendPinController>();
  // This must follow SetLocalScale, because Initialize records the present scale as the resting
  // one, and PopupFriendPin then sets the scale to 0.
  pin->Initialize(stripFriend, page);
  pin->PopupFriendPin();
  return pin;
}

FrameTask FriendPinController::PopDownFriendPinFromDialog(Ref<FriendPinController> mapPin) {
  co_await RealSeconds(0.35f);
  MoveBy(Object(), {0, 230}, 0.25f).OnRealTime();
  co_await ScaleTo(Object(), 0, 0.35f, Ease::BackIn).OnRealTime();
  // The map pin may have gone with its page while the copy was flying off.
  if (mapPin) mapPin->ResetFriendPinAfterDialog();
  Destroy(Object());
}

}  // namespace Velmora
