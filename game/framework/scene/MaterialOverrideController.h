#pragma once
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/value/Color.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class Renderer;

/// A value of a material as an object wants it.
struct MaterialOverrideProperty {
  static void Describe(ClassTable& table);
  NAMED_MEMBER_ENUM(PropType, Color, Vector, Float, Range, TexEnv);
  std::string name;
  PropType type = PropType::Color;
  float floatValue = 0;
  Velmora::Color colorValue;
};

/// When changed values reach what is drawn.
NAMED_ENUM(MaterialOverrideRefreshMode, OnStart, EveryFrame, ViaScripting);

/// Gives an object, or all that is below it, other values than their shared material has, for as long as it
/// is enabled. No template uses it yet.
class MaterialOverrideController : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<MaterialOverrideProperty> properties;
  MaterialOverrideRefreshMode refreshMode = MaterialOverrideRefreshMode::OnStart;
  std::string defaultColorPropertyName = "_Color", defaultAlphaPropertyName = "_Alpha";
  bool hasChildren = true;

  // These show after the next `UpdatePropertyBlock`, which happens by itself only in the mode `EveryFrame`.
  Color GetColor() const;
  void SetColor(Color color);
  /// Of the first property that has one, a number or a colour.
  float GetAlpha() const;
  void SetAlpha(float alpha);
  void UpdatePropertyBlock();

  void OnEnable() override;
  void Start() override;
  void Update() override;
  void OnDisable() override;
  void OnChildrenChanged() override;

 private:
  FrameTask coUpdateNextFrame();
  std::vector<Ref<Renderer>> Renderers(Inactive inactive = Inactive::Skip) const;
};

}  // namespace Velmora
