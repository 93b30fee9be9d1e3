#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/gpu/Gpu.h"
#include "engine/scene/FieldType.h"
#include "engine/value/Counted.h"

namespace Velmora {

/// Numbers and colours by the names that shaders have for them. "_Color", "_TintColor", "_Alpha",
/// "_Cutoff" and "_SpinFactor" (a blur up and down, from 0 to 1) are drawn; others are kept for the code that
/// reads them back.
class MaterialValues {
 public:
  struct Value {
    std::string name;
    /// Of a number, all four parts are the number.
    Color value;
    bool operator==(const Value&) const = default;
  };
  std::vector<Value> values;

  const Color* Find(std::string_view name) const;
  void Set(std::string_view name, Color value);
  void Set(std::string_view name, float value) { Set(name, {value, value, value, value}); }
  bool operator==(const MaterialValues&) const = default;
};

/// In templates {"_Alpha": 0.5, "_Color": "#ffd45e"}.
template <>
struct FieldType<MaterialValues> : PlainField<MaterialValues> {
  static void Read(MaterialValues& field, const Json& json, FieldContext& context);
};

/// How something is drawn, apart from its picture; an asset that many share.
struct Material {
  /// "Custom/OverlayBlend", "Custom/Cutoff", "Custom/Additive"; any other draws plainly.
  std::string shader;
  /// Drawn instead of the renderer's own picture.
  std::shared_ptr<Texture> texture;
  /// Between sorting order and distance: higher ones lie on top.
  int renderQueue = 3000;
  /// The names that this material has, with their values.
  MaterialValues values{
      {{"_Color", {}}, {"_TintColor", {}}, {"_Alpha", {}}, {"_Cutoff", {}}, {"_SpinFactor", {0, 0, 0, 0}}}};
  Counted<Material> counted{};

  static void Describe(ClassTable& table);
  Shading ShaderShading() const;
  bool IsAdditive() const;
};

}  // namespace Velmora
