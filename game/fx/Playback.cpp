/*
 * Small components that control when things play, show and sort. Two of them put their object on
 * real time, so that it goes on through a pause. The two that switch other objects go by different
 * clocks: `ActivationSwitch` waits in game time, while `DelayedActivation` counts its own object's
 * steps and so follows that object onto real time.
 */
#include "game/fx/Playback.h"

#include "engine/motion/Animator.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void UnpausableEffect::Awake() {
  Component::Awake();
  Object()->onRealTime = true;
}

void UnpausableEffect::AppendToChildren() {
  for (const Ref<ParticleSystem>& system : Object()->AllBelow<ParticleSystem>()) system->Play();
}

void UnpausableAnimation::Describe(ClassTable& table) {
  UnpausableEffect::Describe(table);
  table.Operations<&UnpausableAnimation::PlayAnimation>();
}

void UnpausableAnimation::PlayAnimation(std::string clipName) {
  // Without an animator on the object itself the call does nothing; those below it are not
  // searched.
  if (const Ref<Animator> animator = Object()->Get<Animator>()) animator->Play(clipName);
}

void ActivationSwitch::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ActivationSwitch::switchActivityOnThese, &ActivationSwitch::minStartDelay,
               &ActivationSwitch::maxStartDelay, &ActivationSwitch::minDelayBetweenSwitch,
               &ActivationSwitch::maxDelayBetweenSwitch, &ActivationSwitch::activate,
               &ActivationSwitch::deactivate>();
}

void ActivationSwitch::OnEnable() {
  Component::OnEnable();
  // Both on or both off is refused before anything is switched. From here on `activate` alone
  // tells the direction.
  if (activate == deactivate)
    return KQLog::Log("ERROR: You must have either 'Activate' OR 'Deactivate' checked. Only ONE is allowed");
  StartTask(coSwitch());
}

FrameTask ActivationSwitch::coSwitch() {
  co_await GameSeconds(The<Random>().Float(minStartDelay, maxStartDelay));
  // Goes through a copy, since the list may be changed while the task waits between two objects.
  for (const Ref<SceneObject>& object : std::vector(switchActivityOnThese)) {
    SetActive(object, activate);
    // Drawn anew for each object, and waited for after the last one too.
    co_await GameSeconds(The<Random>().Float(minDelayBetweenSwitch, maxDelayBetweenSwitch));
  }
}

void DelayedActivation::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&DelayedActivation::activateThis, &DelayedActivation::delay>();
}

void DelayedActivation::Update() {
  delaytime += Object()->StepSeconds();
  // True on every frame after the delay, so an object that something else switches off comes back
  // on the next one. With a delay of 2 and steps of 0.5 the fourth update reaches just 2, and the
  // fifth switches it on.
  if (delaytime > delay && activateThis) activateThis->SetActive(true);
}

void EffectsLayering::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&EffectsLayering::sortingLayer>();
}

void EffectsLayering::Start() {
  Component::Start();
  // Set once at the start; a later change of `sortingLayer` has no effect.
  if (const Ref<Renderer> shown = Object()->Get<Renderer>()) shown->sortingOrder = sortingLayer;
}

}  // namespace Velmora
