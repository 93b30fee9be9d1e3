#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value/Encoding.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

/// The attributes and the custom properties of something in a tile map.
struct TMXProperties {
  std::map<std::string, std::string, std::less<>> values;

  bool Has(std::string_view key) const { return values.contains(key); }
  /// Empty when it is absent.
  std::string Text(std::string_view key) const;
  // None when it is absent, or no such number.
  std::optional<int> Whole(std::string_view key) const;
  std::optional<float> Number(std::string_view key) const;
};

/// The pictures that a map's tiles are numbered by.
struct TMXTileSet {
  std::uint32_t firstgid = 0;
  TMXProperties properties, image, offset;
  std::vector<TMXProperties> tiles;
};

/// A cell that isn't empty.
struct TMXLayerTile {
  /// Of the cell, the point that `position` means.
  static constexpr std::string_view origin = "center";

  std::uint32_t globalTileId = 0;
  /// Its column; its row, counted from 1 at the bottom; the depth of its layer.
  Vector3 position;
  float rotation = 0;
  bool flipX = false, flipY = false;
  /// None when its number lies below all sets.
  std::shared_ptr<const TMXTileSet> tileSet;
  /// In lower case.
  std::string layerName;

  std::uint32_t TileSetIndex() const { return globalTileId - (tileSet ? tileSet->firstgid : 0); }
};

/// One layer of tiles.
struct TMXLayer {
  std::string name;
  TMXProperties properties;
  /// The top row first.
  std::vector<TMXLayerTile> tiles;
  bool isEditable = true;
};

/// Something placed freely on the map, such as a dot or a waypoint.
struct TMXObjectGroupObject {
  TMXProperties properties, polylineProperties;
  bool isPolyline = false, isElipse = false;
};

/// One layer of such objects.
struct TMXObjectGroup {
  TMXProperties properties;
  std::vector<TMXObjectGroupObject> tmxObjects;
};

/// How a layer's cells are packed: as a zlib stream.
namespace compression {
inline std::string CompressData(std::string_view inData) { return Deflate(inData); }
/// None when it is damaged, or would be longer than the limit.
inline std::optional<std::string> DecompressData(std::string_view inData, std::size_t limit) {
  return Inflate(inData, limit);
}
}  // namespace compression

/// A tile map in the TMX format, with its tile sets embedded and its cells packed by zlib and base64.
struct TMXObject {
  /// In all layers together.
  static constexpr std::int64_t MOST_CELLS = 1 << 20;

  /// In cells.
  int width = 0, height = 0;
  TMXProperties properties;
  std::vector<std::shared_ptr<const TMXTileSet>> tileSets;
  std::vector<TMXLayer> layers;
  std::vector<TMXObjectGroup> objectGroups;

  /// None, and logged, when the text is no such map. A layer that is packed in another way stays empty.
  static std::optional<TMXObject> Read(std::string_view xmlString);

  static float GetZOrderForTileSetType(std::string_view tileSetType) {
    return tileSetType == "background" ? 500 : 0;
  }

  /// Letter case doesn't count.
  const TMXLayer* GetLayer(std::string_view layerName) const;
  /// The set that begins with this number.
  std::shared_ptr<const TMXTileSet> GetTileSetforGUID(std::uint32_t guid) const;
};

}  // namespace Velmora
