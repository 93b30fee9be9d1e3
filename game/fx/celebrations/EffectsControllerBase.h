#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// A copy of a template of the bundle "main" at a place of the world; none, and logged, when there is none.
Ref<SceneObject> NewEffect(std::string_view path, Vector3 position, Ref<SceneObject> parent = {});

/// Base of the controllers of `EffectsManager`. What one makes lies on the page, and ends with that or when
/// it is cleared.
class EffectsControllerBase : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Answers the object. None is left alone.
  Ref<SceneObject> AddObjToClearList(Ref<SceneObject> object);
  virtual void ClearEffects();
  /// Whether `EffectsManager::ClearAllEffects` clears it.
  virtual bool IsClearedWithAll() const { return false; }

 protected:
  std::vector<Ref<SceneObject>> objectClearList;
};

}  // namespace Velmora
