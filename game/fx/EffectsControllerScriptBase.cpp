/*
 * Adds up the age of an effect by its object's own steps and, once that exceeds a positive
 * `LifeTime`, calls back and destroys the object if it is to.
 */
#include "game/fx/EffectsControllerScriptBase.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {

void EffectsControllerScriptBase::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&EffectsControllerScriptBase::LifeTime, &EffectsControllerScriptBase::DestroyOnCompletion>();
}

void EffectsControllerScriptBase::Update() {
  age += Object()->StepSeconds();
  controllerUpdate();
}

void EffectsControllerScriptBase::controllerUpdate() {
  if (LifeTime <= 0 || age <= LifeTime) return;
  // Taken out before it is called, so that an effect which stays after its end doesn't call it
  // again on later frames.
  std::exchange(OnCompleteCallback, nullptr)();
  if (DestroyOnCompletion) Destroy(Object());
}

}  // namespace Velmora
