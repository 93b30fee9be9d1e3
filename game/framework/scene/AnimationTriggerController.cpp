/*
 * Starts animation states on animators, both taken from a list of triggers that is filled as data.
 * Enabling the component plays the marked triggers, while `RunTrigger` plays a single one by its
 * place in the list, marked or not. Both go through `Play`, which passes over a trigger without an
 * animator.
 */
#include "game/framework/scene/AnimationTriggerController.h"

#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"

namespace Velmora {
namespace {

void Play(const AnimationTrigger& trigger) {
  if (trigger.animatorToRunTriggerOn) trigger.animatorToRunTriggerOn->Play(trigger.animationStateToTrigger);
}

}  // namespace

void AnimationTrigger::Describe(ClassTable& table) {
  table.Fields<&AnimationTrigger::animationStateToTrigger, &AnimationTrigger::animatorToRunTriggerOn,
               &AnimationTrigger::runOnEnable>();
}

void AnimationTriggerController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&AnimationTriggerController::triggers>();
  table.Operations<&AnimationTriggerController::RunTrigger>();
}

void AnimationTriggerController::RunTrigger(int triggerIndex) {
  // With three triggers the numbers 0 to 2 play; -1 or 3 does nothing.
  if (triggerIndex >= 0 && triggerIndex < int(triggers.size())) Play(triggers[std::size_t(triggerIndex)]);
}

void AnimationTriggerController::OnEnable() {
  Component::OnEnable();
  // Runs over a copy, so the loop stays valid even if starting an animation changes `triggers`.
  for (const AnimationTrigger& trigger : std::vector(triggers)) {
    if (trigger.runOnEnable) Play(trigger);
  }
}

}  // namespace Velmora
