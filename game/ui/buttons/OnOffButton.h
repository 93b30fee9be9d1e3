#pragma once
#include "engine/draw/meshes/Mesh.h"
#include "engine/scene/SceneObject.h"

namespace Velmora {

class Renderer;
class RichText;

/// Shows whether something is on; pressing it is another's business. No template uses it yet.
class OnOffButton : public Component {
 public:
  static void Describe(ClassTable& table);

  bool state = true;
  Ref<Renderer> gradient;
  Ref<RichText> stateText;
  std::string onString = "ON", offString = "OFF";
  ColorGradient onColor{.start = Color::Hex(0x00c2f0), .end = Color::Hex(0x0063cc)};
  ColorGradient offColor{.start = Color::Hex(0x808080), .end = Color::Hex(0x808080)};

  void SetOnOffState(bool on);
  void ToggleOnOffState() { SetOnOffState(!state); }
};

}  // namespace Velmora
