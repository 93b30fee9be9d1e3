/*
 * Turns layer names or numbers from templates into layer indices, and lists of them into bit
 * masks.
 */
#include "engine/scene/Layers.h"

#include "engine/world/World.h"

namespace Velmora {

int LayerNames::Read(const Json& json) const {
  const bool isName = json.Is(Json::Kind::Text) && !json.Text().empty();
  // An unknown name yields 32, the array's size, and fails the range check below. An empty text
  // would match the first unnamed layer, so it isn't looked up.
  const int layer =
      isName ? int(std::find(names.begin(), names.end(), json.Text()) - names.begin()) : As<int>(json);
  if (layer < 0 || layer >= int(names.size())) throw JsonError(json.Line(), "there is no such layer");
  return layer;
}

void FieldType<LayerMask>::Read(LayerMask& field, const Json& json, FieldContext&) {
  if (!json.Is(Json::Kind::List)) return ReadJson(json, field.bits);
  field = 0;
  for (const Json& layer : json.Items()) field |= 1u << The<LayerNames>().Read(layer);
}

}  // namespace Velmora
