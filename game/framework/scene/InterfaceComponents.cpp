/*
 * Implements small components that copy or set texts, switch sets of objects on and off, and act
 * at the start or end of an object's life. The multiplexors ask their sources through `Ask` and
 * choose from the answers which set is on. `Show` does the switching for the lockable element and
 * the multiplexor with two sets, while the one with four compares its sets itself, because they
 * may share objects.
 */
#include "game/framework/scene/InterfaceComponents.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"

namespace Velmora {
namespace {

// A missing source counts as false, so the objects for false are shown.
bool Ask(Ref<SolvantaBoolDataSource> source) { return source && source->GetValue(); }

void Show(const std::vector<Ref<SceneObject>>& objects, bool shown) {
  for (const Ref<SceneObject>& object : objects) {
    SetActive(object, shown);
  }
}

}  // namespace

void CopyTextMesh::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&CopyTextMesh::sourceTextMesh, &CopyTextMesh::destTextMeshes>();
}

// Looks every frame but writes only when the source differs from the text copied last. A text that
// something else puts into a destination therefore stays until the source changes.
void CopyTextMesh::Update() {
  if (!sourceTextMesh || sourceTextMesh->text == previousTextValue) return;
  previousTextValue = sourceTextMesh->text;
  for (const Ref<RichText>& text : destTextMeshes) {
    if (text) text->text = previousTextValue;
  }
}

void DialogInformationElement::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&DialogInformationElement::elementId, &DialogInformationElement::textComp>();
}

void DialogInformationElement::Awake() {
  Component::Awake();
  // A component set in the data has precedence. If the object has no text either, `textComp` stays
  // empty and `SetTextValue` does nothing.
  if (!textComp) textComp = Object()->Get<RichText>();
}

void DialogInformationElement::SetTextValue(std::string_view text) {
  if (textComp) textComp->text = text;
}

void DialogLockableInformationElement::Describe(ClassTable& table) {
  // The parent's table comes along, so that `elementId` and `textComp` can be set here as well.
  DialogInformationElement::Describe(table);
  table.Fields<&DialogLockableInformationElement::visibleObjectsWhenLocked,
               &DialogLockableInformationElement::visibleObjectsWhenUnlocked,
               &DialogLockableInformationElement::isLocked>();
  table.Operations<&DialogLockableInformationElement::SetLockStatus>();
}

void DialogLockableInformationElement::SetLockStatus(bool locked) {
  isLocked = locked;
  // The unlocked set comes second, so an object in both sets ends up on when unlocked and off when
  // locked.
  Show(visibleObjectsWhenLocked, locked);
  Show(visibleObjectsWhenUnlocked, !locked);
}

void SolvantaBoolDataSource::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SolvantaBoolDataSource::invertValue>();
}

void SceneObject1to2Multiplexor::Describe(ClassTable& table) {
  Component::Describe(table);
  table
      .Fields<&SceneObject1to2Multiplexor::boolSourceA, &SceneObject1to2Multiplexor::sceneObjectsForAFalse,
              &SceneObject1to2Multiplexor::sceneObjectsForATrue, &SceneObject1to2Multiplexor::checkOnAwake>();
  table.Operations<&SceneObject1to2Multiplexor::CheckSources>();
}

void SceneObject1to2Multiplexor::CheckSources() {
  const bool a = Ask(boolSourceA);
  // The set for true is switched last and so decides for an object that is in both sets.
  Show(sceneObjectsForAFalse, !a);
  Show(sceneObjectsForATrue, a);
}

void SceneObject1to2Multiplexor::Awake() {
  Component::Awake();
  // Without `checkOnAwake` the first look comes with `OnEnable`, which asks the sources regardless
  // of that field.
  if (checkOnAwake) CheckSources();
}

void SceneObject1to2Multiplexor::OnEnable() {
  Component::OnEnable();
  CheckSources();
}

void SceneObject2to4Multiplexor::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SceneObject2to4Multiplexor::boolSourceA, &SceneObject2to4Multiplexor::boolSourceB,
               &SceneObject2to4Multiplexor::sceneObjectsForAFalseBFalse,
               &SceneObject2to4Multiplexor::sceneObjectsForAFalseBTrue,
               &SceneObject2to4Multiplexor::sceneObjectsForATrueBFalse,
               &SceneObject2to4Multiplexor::sceneObjectsForATrueBTrue,
               &SceneObject2to4Multiplexor::checkOnAwake>();
  table.Operations<&SceneObject2to4Multiplexor::CheckSources>();
}

void SceneObject2to4Multiplexor::CheckSources() {
  // The order must fit the index 2 * a + b below: A true and B false gives 2, the set
  // `sceneObjectsForATrueBFalse`.
  const std::vector<Ref<SceneObject>>* const sets[] = {
      &sceneObjectsForAFalseBFalse, &sceneObjectsForAFalseBTrue, &sceneObjectsForATrueBFalse,
      &sceneObjectsForATrueBTrue};
  const bool a = Ask(boolSourceA), b = Ask(boolSourceB);
  const std::vector<Ref<SceneObject>> picked = *sets[2 * a + b];
  // Nothing is switched off that is on again a moment later.
  Show(picked, true);
  for (const auto* set : sets) {
    for (const Ref<SceneObject>& object : *set) {
      // An object in the sets 0 and 2 stays on while 2 is picked, although the loop also meets it
      // in set 0.
      if (object && std::find(picked.begin(), picked.end(), object) == picked.end()) object->SetActive(false);
    }
  }
}

void SceneObject2to4Multiplexor::Awake() {
  Component::Awake();
  if (checkOnAwake) CheckSources();
}

void SceneObject2to4Multiplexor::OnEnable() {
  Component::OnEnable();
  CheckSources();
}

void DestroySelf::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&DestroySelf::destroyTime>();
}

void DestroySelf::Start() {
  Component::Start();
  // The time counts from the start of this component, and the whole object goes, not just the
  // component.
  DestroyAfter(Object(), destroyTime);
}

void OnDestroyCallAction::Describe(ClassTable& table) { Component::Describe(table); }

void OnDestroyCallAction::OnDestroy() {
  Component::OnDestroy();
  // The check is needed because calling an empty `std::function` throws.
  if (onDestroyAction) onDestroyAction();
}

}  // namespace Velmora
