#include "game/strip/map/TMXObject.h"

#include <algorithm>
#include <charconv>
#include <fmt/format.h>
#include <stdexcept>

#include "engine/value/Text.h"
#include "engine/value/Xml.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr std::size_t CELL_BYTES = 4;
/// The three bits above a cell's number say how its tile is turned. No map of ours turns any yet.
constexpr int NUMBER_BITS = 29;
struct Turn {
  float rotation;
  bool flipX, flipY;
};
constexpr Turn TURNS[] = {{0, false, false}, {270, false, true},  {0, false, true},    {90, false, false},
                          {0, true, false},  {270, false, false}, {180, false, false}, {270, true, false}};

void Require(bool holds, const char* complaint) {
  if (!holds) throw std::runtime_error(complaint);
}

void AddAttributes(TMXProperties& to, const XmlElement& element) {
  for (auto& [key, value] : element.Attributes()) to.values[key] = std::move(value);
}

void AddCustomProperties(TMXProperties& to, const XmlElement& element) {
  for (const XmlElement& property : element.Child("properties").Children("property"))
    to.values[property.Attribute("name").value_or("")] = property.Attribute("value").value_or("");
}

/// A custom property holds over an attribute of its name.
TMXProperties PropertiesOf(const XmlElement& element) {
  TMXProperties properties;
  AddAttributes(properties, element);
  AddCustomProperties(properties, element);
  return properties;
}

std::shared_ptr<const TMXTileSet> ReadTileSet(const XmlElement& element) {
  const auto set = std::make_shared<TMXTileSet>();
  AddAttributes(set->properties, element);
  const int first = set->properties.Whole("firstgid").value_or(-1);
  Require(first >= 0, "a tileset has no first number");
  Require(bool(element.Child("image")), "a tileset has no image");
  set->firstgid = std::uint32_t(first);
  AddAttributes(set->image, element.Child("image"));
  AddAttributes(set->offset, element.Child("tileoffset"));
  for (const XmlElement& tile : element.Children("tile")) set->tiles.push_back(PropertiesOf(tile));
  return set;
}

std::optional<std::string> UnpackCells(const XmlElement& data, const std::string& layer, std::size_t bytes) {
  const auto encoding = data.Attribute("encoding"), compression = data.Attribute("compression");
  Require(encoding && compression, "a layer doesn't say how its data is packed");
  const bool isBase64 = EqualIgnoringCase(*encoding, "base64");
  if (!isBase64) KQLog::LogWarning("TMXObject: TMX layer[" + layer + "] was NOT base64 encoded");
  if (!EqualIgnoringCase(*compression, "zlib")) {
    KQLog::LogWarning("TMXObject: TMX layer[" + layer + "] was NOT zlib compressed");
    return std::nullopt;
  }
  const auto packed = isBase64 ? FromBase64(data.FirstText()) : std::nullopt;
  auto cells = packed ? compression::DecompressData(*packed, bytes) : std::nullopt;
  if (!cells)
    KQLog::LogError("TMXObject: Unable to decompress TMX layer[" + layer + "]: damaged or too long");
  Require(!cells || cells->size() == bytes, "a layer has too few cells");
  return cells;
}

std::uint32_t CellAt(const std::string& cells, int index) {
  std::uint32_t cell = 0;
  for (std::size_t byte = CELL_BYTES; byte-- > 0;)
    cell = cell << 8 | std::uint8_t(cells[index * CELL_BYTES + byte]);
  return cell;
}

TMXLayer ReadLayer(const XmlElement& element, const TMXObject& map) {
  TMXLayer layer{.properties = PropertiesOf(element)};
  Require(layer.properties.Has("name"), "a layer has no name");
  layer.name = layer.properties.Text("name");
  for (const XmlElement& property : element.Child("properties").Children("property")) {
    const std::string name = property.Attribute("name").value_or("");
    KQLog::Log("Setting tmxLayer.properties[" + name + "]: " + layer.properties.Text(name));
  }
  const std::string layerName = ToLower(layer.name);
  layer.isEditable = layerName != "background" && layerName != "foreground";

  const int count = map.width * map.height;
  const auto cells = UnpackCells(element.Child("data"), layer.name, count * CELL_BYTES);
  for (int index = 0; cells && index < count; ++index) {
    const std::uint32_t cell = CellAt(*cells, index), number = cell & ((1u << NUMBER_BITS) - 1);
    if (number == 0) continue;
    const Vector3 position(float(index % map.width), float(map.height - index / map.width),
                           TMXObject::GetZOrderForTileSetType(layerName));
    const auto& [rotation, flipX, flipY] = TURNS[cell >> NUMBER_BITS];
    const auto set = std::find_if(map.tileSets.rbegin(), map.tileSets.rend(),
                                  [number](const auto& one) { return one->firstgid <= number; });
    layer.tiles.push_back(
        {number, position, rotation, flipX, flipY, set == map.tileSets.rend() ? nullptr : *set, layerName});
  }
  return layer;
}

TMXObjectGroup ReadObjectGroup(const XmlElement& element) {
  TMXObjectGroup group;
  AddAttributes(group.properties, element);
  for (const XmlElement& child : element.Children("object")) {
    TMXObjectGroupObject object{.properties = PropertiesOf(child),
                                .isPolyline = bool(child.Child("polyline")),
                                .isElipse = bool(child.Child("elipse"))};
    AddAttributes(object.polylineProperties, child.Child("polyline"));
    group.tmxObjects.push_back(std::move(object));
  }
  return group;
}

TMXObject ReadMap(std::string_view text) {
  Require(!Contains(text, "<!ENTITY"), "it declares entities");
  const XmlElement root = XmlElement::Parse(text);
  TMXObject map;
  AddCustomProperties(map.properties, root);
  AddAttributes(map.properties, root);
  map.width = map.properties.Whole("width").value_or(0);
  map.height = map.properties.Whole("height").value_or(0);
  Require(map.width > 0 && map.height > 0, "it has no size");
  const std::vector<XmlElement> layers = root.Children("layer");
  Require(std::int64_t(map.width) * map.height <=
              TMXObject::MOST_CELLS / std::max<std::int64_t>(1, layers.size()),
          "it is too large");

  for (const XmlElement& set : root.Children("tileset")) map.tileSets.push_back(ReadTileSet(set));
  for (const XmlElement& layer : layers) map.layers.push_back(ReadLayer(layer, map));
  for (const XmlElement& group : root.Children("objectgroup"))
    map.objectGroups.push_back(ReadObjectGroup(group));
  return map;
}

}  // namespace

std::string TMXProperties::Text(std::string_view key) const {
  const auto found = values.find(key);
  return found == values.end() ? "" : found->second;
}

std::optional<int> TMXProperties::Whole(std::string_view key) const { return ParseWhole(Text(key)); }

std::optional<float> TMXProperties::Number(std::string_view key) const {
  const std::string text(Trim(Text(key)));
  float number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return std::nullopt;
  return number;
}

std::optional<TMXObject> TMXObject::Read(std::string_view xmlString) {
  try {
    return ReadMap(xmlString);
  } catch (const std::runtime_error& error) {
    KQLog::LogError(fmt::format("TMXObject: Unable to parse TMX data: {}", error.what()));
    return std::nullopt;
  }
}

const TMXLayer* TMXObject::GetLayer(std::string_view layerName) const {
  for (const TMXLayer& layer : layers) {
    if (EqualIgnoringCase(layer.name, layerName)) return &layer;
  }
  KQLog::Log(fmt::format("TMXObject: Layer with name={} not found!", layerName));
  return nullptr;
}

std::shared_ptr<const TMXTileSet> TMXObject::GetTileSetforGUID(std::uint32_t guid) const {
  const auto found = std::ranges::find(tileSets, guid, &TMXTileSet::firstgid);
  return found == tileSets.end() ? nullptr : *found;
}

}  // namespace Velmora
