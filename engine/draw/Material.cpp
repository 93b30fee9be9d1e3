/*
 * Finds a material's shading by its shader's name and keeps named values in a short list that is
 * searched from the front. Templates fill that list through Read, where a number is spread over
 * four colour parts, so that numbers and colours share one form.
 */
#include "engine/draw/Material.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {
namespace {

struct ShaderRow {
  std::string_view name;
  Shading shading;
  bool additive;
};
// RowOf falls back on the first row, so the plain one must stay in front.
constexpr ShaderRow SHADERS[] = {
    {"", Shading::Plain, false},
    {"Custom/OverlayBlend", Shading::Overlay, false},
    {"Custom/Cutoff", Shading::Cutoff, false},
    {"Custom/Additive", Shading::Plain, true},
};

const ShaderRow& RowOf(std::string_view shader) {
  const auto* row = std::find_if(std::begin(SHADERS), std::end(SHADERS),
                                 [=](const ShaderRow& known) { return known.name == shader; });
  return row == std::end(SHADERS) ? SHADERS[0] : *row;
}

}  // namespace

// The pointer leads into `values`, and adding a new name may invalidate it.
const Color* MaterialValues::Find(std::string_view name) const {
  for (const Value& known : values) {
    if (known.name == name) return &known.value;
  }
  return nullptr;
}

// A known name keeps its place and a new one goes to the end. Order matters to `==`, which
// compares the lists place by place.
void MaterialValues::Set(std::string_view name, Color value) {
  for (Value& known : values) {
    if (known.name == name) return void(known.value = value);
  }
  values.push_back({std::string(name), value});
}

void FieldType<MaterialValues>::Read(MaterialValues& field, const Json& json, FieldContext& context) {
  for (const auto [name, value] : json.Members()) {
    context.Part(name, value, [&] {
      if (value.Is(Json::Kind::Number)) {
        field.Set(name, As<float>(value));
      } else {
        field.Set(name, As<Color>(value));
      }
    });
  }
}

void Material::Describe(ClassTable& table) {
  table.Fields<&Material::shader, &Material::texture, &Material::renderQueue, &Material::values>();
}

Shading Material::ShaderShading() const { return RowOf(shader).shading; }
bool Material::IsAdditive() const { return RowOf(shader).additive; }

}  // namespace Velmora
