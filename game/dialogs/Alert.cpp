/*
 * Closes alerts through the alert manager's list instead of the dialog manager's, and raises alert
 * events in place of dialog ones. The waiting alert adds a spinner that turns while it is up, and
 * a switch between blocking and non-blocking that changes its mask, its depth and whether the game
 * pauses.
 */
#include "game/dialogs/Alert.h"

#include "engine/draw/Renderer.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "game/dialogs/AlertManager.h"
#include "game/events/EventManager.h"
#include "game/framework/scene/SceneObjectUtils.h"

namespace Velmora {
namespace {

constexpr float TURN_SECONDS = 1.2f;

}  // namespace

void Alert::Describe(ClassTable& table) { Dialog::Describe(table); }

Ref<DialogManager> Alert::GetManager() const { return AlertManager::GetInstance(); }

// An alert that has left the list ignores further presses, so the callback runs once. Removal
// comes first, which lets the callback open the next alert without this one in the way.
void Alert::CloseAndTell(const Callback<Ref<Dialog>>& callback) {
  if (!GetManager()->IsDialogInList(this)) return;
  GetManager()->RemoveDialogFromList(this);
  callback(this);
}

void Alert::RaiseOpened() { EventManager::OnAlertOpened(this); }

// The closed event is tied to shouldAnimateOut: an alert told to vanish at once raises none. It
// comes before the base function, which destroys the object.
void Alert::OnAnimateOutComplete() {
  if (shouldAnimateOut) EventManager::OnAlertClosed(this);
  Dialog::OnAnimateOutComplete();
}

void WaitingAlert::Describe(ClassTable& table) {
  Alert::Describe(table);
  table.Fields<&WaitingAlert::spinner>();
}

void WaitingAlert::Awake() {
  Alert::Awake();
  // The base Awake has to run first, since it finds the body in which the spinner is sought.
  if (!spinner && bodyTransform) {
    spinner = SceneObjectUtils::GetChildSceneObjectByName(bodyTransform, "Spinner");
  }
}

void WaitingAlert::OnEnable() {
  Alert::OnEnable();
  if (spinner) StartTask(coTurnSpinner());
}

// One full turn takes 1.2 seconds of real time, so the spinner keeps moving while a blocking alert
// pauses the game.
FrameTask WaitingAlert::coTurnSpinner() {
  while (spinner) co_await TurnBy(spinner, {0, 0, -360}, TURN_SECONDS, Ease::Linear).OnRealTime();
}

void WaitingAlert::SetBlocking(bool blocking) {
  isBlocking = shouldShowAlphaMask = shouldHideAlphaMask = shouldPauseGame = blocking;
  Object()->SetLocalZ(blocking ? CommonConfig::ZPOS_OFFSET_WAITING_ALERT_BLOCKING
                               : CommonConfig::ZPOS_OFFSET_WAITING_ALERT_NON_BLOCKING);
  CoverPage(blocking);
  if (!alphaMaskSprite) return;
  alphaMaskSprite->Object()->SetActive(blocking);
  // One that is up already doesn't fade in any more.
  if (IsOpen()) alphaMaskSprite->color.a = 1;
}

// The key counts as handled either way, so it doesn't reach anything behind the alert.
bool WaitingAlert::OnAndroidBackButtonPressed() {
  if (!isBlocking) OnCancel();
  return true;
}

}  // namespace Velmora
