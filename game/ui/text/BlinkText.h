#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class RichText;

/// Lets a text come and go; it leaves it shown. No template uses it yet.
class BlinkText : public Component {
 public:
  static void Describe(ClassTable& table);

  /// That of its own object, unless set.
  Ref<RichText> text;
  /// Blinks a second.
  float Frequency = 1;

  void Awake() override;
  void Update() override;
  void OnDestroy() override;

 private:
  float timer = 0;
};

}  // namespace Velmora
