#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Makes trees of objects that sleep: they are in no list and nothing in them has run. For `Copy` and for the
/// templates.
struct Builder {
  static SceneObject* New(std::string_view name);
  /// With all that is on and below it; references inside lead into the copy.
  static SceneObject* CopyOf(const SceneObject& source);
  static Component* Add(SceneObject& object, const ClassInfo& info) { return object.NewComponent(info); }
  /// Into a tree that sleeps itself.
  static void Put(SceneObject& child, SceneObject& parent);
  /// What a Ref to a parent stands for: none is the top level. Throws when the parent is gone.
  static SceneObject* Usable(const Ref<SceneObject>& parent) {
    return parent == Ref<SceneObject>() ? nullptr : parent.operator->();
  }
  /// Under a parent or at the top level of the scene, still asleep.
  static void PutIntoScene(SceneObject& object, SceneObject* parent);
  /// Wakes it if it's active, unless its parent is dying.
  static void Wake(SceneObject& object);
  /// Frees a tree that isn't in the scene.
  static void Free(SceneObject* object);

 private:
  static SceneObject* CopyShape(const SceneObject& from, class CopyMap& copies);
  static void CopyFields(const SceneObject& from, SceneObject& to, const CopyMap& copies);
  static void MarkInScene(SceneObject& object);
};

}  // namespace Velmora
