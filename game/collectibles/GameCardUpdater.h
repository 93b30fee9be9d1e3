#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Gives its card the back or the front that the hub announces; the card goes on showing what it showed.
class GameCardUpdater : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;

 private:
  void OnCardBackUpdate(Ref<SceneObject> back);
  /// A skin with "Faces/Front" replaces the whole front; any other is the court figures alone.
  void OnCardFrontUpdate(Ref<SceneObject> skin);
};

}  // namespace Velmora
