#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class RichText;

/// Keeps its object's sliced sprite as large as the text that stands on it.
class TextPlate : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> text;
  /// Of both sides together.
  Vector2 margins;

  void LateUpdate() override;
};

}  // namespace Velmora
