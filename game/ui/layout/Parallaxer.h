#pragma once
#include "engine/scene/Component.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// Lets the layers of a card lag behind while the row of cards moves.
class Parallaxer : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  virtual void DoParallax(Vector2 dragOffset) = 0;
  /// The row has come to rest; only the sign of `direction` counts.
  virtual void DoJiggleParallax(float direction, float durationFactor) = 0;
  virtual void UndoParallax(float duration) = 0;
};

}  // namespace Velmora
