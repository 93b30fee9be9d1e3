#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// Marks the button of one target; below it are its picture and its bullet's "Hole".
class RurezozuTarget : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
};

/// The two targets above a card of the hi-lo game, "Higher" and "Lower". They are switched off at first.
class RurezozuHiLoTargetController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Their taps go to the page.
  void init(Ref<SceneObject> page);
  void SetTargetsEnabled(bool enable);
  void hideTargets();
  /// The other one folds away. A shot of the past is not seen again.
  void SetTargetShot(bool isHigh, bool pastAction);

 private:
  Ref<SceneObject> high, low;
};

}  // namespace Velmora
