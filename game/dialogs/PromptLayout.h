#pragma once
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Velmora {

class RichText;
class ScalingButton;
class Sprite;

/// Makes a general dialog as high as its message needs, and its ribbon and buttons as wide as their texts.
/// Its parts are those of the template "ui/Dialog", and what `Dialog` finds in the body.
class PromptLayout : public Component {
 public:
  static void Describe(ClassTable& table);

  /// At once; changes of the texts are noticed by themselves.
  void Arrange();

  void Awake() override;
  void OnEnable() override;
  void LateUpdate() override;

 private:
  void ArrangeButtons(float y);

  Ref<Sprite> panel, inset, ribbon;
  Ref<RichText> title, message;
  Ref<SceneObject> closeButton;
  std::vector<Ref<ScalingButton>> buttons;  // from left to right
  float titleSize = 0, messageSize = 0;
  std::string arranged;
};

}  // namespace Velmora
