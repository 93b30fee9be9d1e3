#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class BlackjackSubView;

/// The finger is on the collider of this thing of the table, and on nothing of the interface before it.
bool IsPointerOver(Ref<BlackjackSubView> table, Ref<SceneObject> object);

/// Keeps something of the interface over a place of the table, wherever the table's camera goes.
class OverTable : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  /// `place` is in the space of `thing`.
  static void Pin(Ref<SceneObject> object, Ref<BlackjackSubView> table, Ref<SceneObject> thing,
                  Vector3 place = {});

  void LateUpdate() override;

 private:
  Ref<BlackjackSubView> table;
  Ref<SceneObject> thing;
  Vector3 place;
};

}  // namespace Velmora
