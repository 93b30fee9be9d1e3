/*
 * Shows and hides one element of the heads-up display. Show and Hide record the wish and put a new
 * task in the one slot, changing; coChange awaits the subclass's animation and only then lets
 * isShowing follow. The subclasses differ in how they drive the animator, by a flag or by
 * triggers, and in which buttons they switch when the view is locked or unlocked.
 */
#include "game/views/HUDElementController.h"

#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "game/events/EventManager.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {

void HUDElementController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&HUDElementController::type>();
}

void HUDElementController::Awake() {
  Component::Awake();
  // Inactive objects are searched too, so an animator that is switched off at this point is still
  // found.
  animator = Object()->FirstBelow<Animator>(Inactive::Include);
  EventManager::LockView.Subscribe(*this, [this] { SetButtonsEnabled(false); });
  EventManager::UnlockView.Subscribe(*this, [this] { SetButtonsEnabled(true); });
}

TaskHandle HUDElementController::Show(bool active) {
  // Set before the task starts, because coChange copies it into isShowing at the end.
  isWanted = true;
  ReplaceTask(changing, coChange(coAnimateIn(active)));
  return changing;
}

TaskHandle HUDElementController::Hide() {
  isWanted = false;
  ReplaceTask(changing, coChange(coAnimateOut()));
  return changing;
}

void HUDElementController::ToggleShow() { isWanted ? Hide() : Show(); }

FrameTask HUDElementController::coChange(FrameTask animation) {
  // Without an animator the animation isn't awaited and the state changes at once.
  if (animator) co_await std::move(animation);
  isShowing = isWanted;
  // Whoever awaits the handle goes on a frame after isShowing has changed.
  co_await NextFrame();
}

FrameTask HUDElementController::coAnimateIn(bool) { co_return; }
FrameTask HUDElementController::coAnimateOut() { co_return; }

FrameTask HUDElementController::coWaitForClips() { co_await GameSeconds(float(animator->PlayingClips())); }

void HUDElementController::SetButtonsEnabled(bool enable) {
  for (const Ref<BaseButton>& button : Object()->AllBelow<BaseButton>(Inactive::Include))
    button->SetButtonEnabled(enable);
}

FrameTask GenericHUDElementController::coAnimateIn(bool) { return coSetIn(true); }
FrameTask GenericHUDElementController::coAnimateOut() { return coSetIn(false); }

FrameTask GenericHUDElementController::coSetIn(bool in) {
  // If the flag already stands as asked, the task ends at once and doesn't wait for clips that are
  // playing.
  if (animator->HasFlag("In") == in) co_return;
  animator->SetFlag("In", in);
  co_await coWaitForClips();
}

void SettingsPanelHUDElementController::Describe(ClassTable& table) {
  GenericHUDElementController::Describe(table);
  table.Fields<&SettingsPanelHUDElementController::button>();
}

void SettingsPanelHUDElementController::SetButtonsEnabled(bool enable) {
  if (button) button->SetButtonEnabled(enable);
}

FrameTask CollectButtonHUDElementController::coAnimateIn(bool) { co_return animator->SetFlag("In", true); }
FrameTask CollectButtonHUDElementController::coAnimateOut() { co_return animator->SetFlag("In", false); }

void CollectButtonHUDElementController::SetButtonsEnabled(bool enable) {
  if (const Ref<BaseButton> button = Object()->Get<BaseButton>()) button->SetButtonEnabled(enable);
}

FrameTask ButtonHUDElementController::coAnimateIn(bool active) {
  // Without anything to collect the button still comes in, but at rest.
  return coSetStage(active ? Stage::Ready : Stage::Idle);
}

FrameTask ButtonHUDElementController::coAnimateOut() { return coSetStage(Stage::Outro); }

FrameTask ButtonHUDElementController::coSetStage(Stage next) {
  if (next != stage) {
    // A trigger that the animator hasn't used yet would still fire later. If Hide follows
    // Show(true) at once, Ready is withdrawn before Outro is set.
    animator->ResetTrigger(std::string(NameOf(stage)));
    animator->SetTrigger(std::string(NameOf(next)));
    stage = next;
  }
  // Unlike coSetIn, this waits even when the stage is unchanged, so a repeated call still lasts
  // until the clips counted now have had their time.
  co_await coWaitForClips();
}

}  // namespace Velmora
