/*
 * Reads a small tile map from text and checks its tiles, sets and objects, then spoils that text
 * in several ways to see what refuses the whole map and what only empties a layer. The last test
 * counts the objects a tile pool makes per call.
 */
#include <fmt/format.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "game/strip/map/StripTilePool.h"
#include "game/strip/map/TMXObject.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using TileMapTest = TestWorld;

// Each cell goes in as four bytes, lowest first, before compression and Base64, so 0x80000065 is
// written as 65 00 00 80.
std::string Packed(const std::vector<std::uint32_t>& cells) {
  std::string bytes;
  for (const std::uint32_t cell : cells) {
    for (int shift = 0; shift < 32; shift += 8) bytes += char(cell >> shift);
  }
  return ToBase64(compression::CompressData(bytes));
}

// The top bits are flags, the rest is the tile's number. 100 still belongs to the set that starts
// at 2, 101 is the first of the next set, the third cell has no number, and 1 lies below both
// sets.
const std::string CELLS = Packed({100, 0x8000'0065, 0xE000'0000, 0x6000'0001});
const std::string MAP = fmt::format(R"(<map width="2" height="2">
  <properties><property name="width" value="9"/><property name="town" value="night"/></properties>
  <tileset firstgid="2" name="street"><image source="a"/></tileset>
  <tileset firstgid="101" name="house"><image source="b"/><tileoffset x="4" y="6"/></tileset>
  <layer name="Background"><data encoding="BASE64" compression="ZLIB">
    {}
  </data></layer>
  <objectgroup name="Paths">
    <object x="20" y="1.5"><properties><property name="x" value="10"/></properties><polyline points="0,0 5,5"/></object>
  </objectgroup>
</map>)",
                                    CELLS);

TEST_F(TileMapTest, ASmallMapIsReadWithItsTilesSetsAndObjects) {
  const auto map = TMXObject::Read(MAP);
  ASSERT_TRUE(map);
  EXPECT_EQ(map->width, 2);
  EXPECT_EQ(map->properties.Text("town"), "night");

  const std::vector<TMXLayerTile>& tiles = map->GetLayer("BACKGROUND")->tiles;
  ASSERT_EQ(tiles.size(), 3u) << "a cell with nothing but flags is empty";
  // Rows count down from the map's height: row 0 of 2 has y 2, row 1 has y 1.
  EXPECT_EQ(tiles[0].position, Vector3(0, 2, 500));
  EXPECT_EQ(tiles[0].layerName, "background");
  EXPECT_EQ(tiles[0].tileSet->properties.Text("name"), "street");
  EXPECT_EQ(tiles[1].tileSet->offset.Whole("y"), 6);
  EXPECT_TRUE(tiles[1].flipX && tiles[1].TileSetIndex() == 0);
  EXPECT_EQ(tiles[2].position, Vector3(1, 1, 500));
  EXPECT_TRUE(tiles[2].rotation == 90 && !tiles[2].tileSet);

  const TMXObjectGroupObject& path = map->objectGroups.at(0).tmxObjects.at(0);
  // The property of 10 wins over the x attribute of 20; y has only its attribute.
  EXPECT_EQ(path.properties.Number("x"), 10);
  EXPECT_EQ(path.properties.Number("y"), 1.5f);
  EXPECT_EQ(path.polylineProperties.Text("points"), "0,0 5,5");
}

TEST_F(TileMapTest, BrokenAndHostileMapsAreRefused) {
  // Multiplying the sides is not enough to judge a size: -2 times -2 is 4, the right number of
  // cells, and 65536 squared wraps to 0 in 32 bits.
  const std::pair<const char*, std::string> cases[] = {
      {"truncated", MAP.substr(0, MAP.size() / 2)},
      {"too few cells", Replace(MAP, CELLS, Packed({1, 2, 3}))},
      {"oversized", Replace(MAP, R"(width="2" height="2")", R"(width="65536" height="65536")")},
      {"a size that is no number", Replace(MAP, R"(height="2")", R"(height="two")")},
      {"a negative size", Replace(MAP, R"(width="2" height="2")", R"(width="-2" height="-2")")},
      {"entities", R"(<!DOCTYPE map [<!ENTITY night SYSTEM "file:///etc/hostname">]>)" + MAP},
      {"a set without image", Replace(MAP, R"(<image source="a"/>)", "")},
      {"a layer without name", Replace(MAP, R"(name="Background")", "")},
  };
  for (const auto& [what, text] : cases) EXPECT_FALSE(TMXObject::Read(text)) << what;
}

TEST_F(TileMapTest, ALayerThatCannotBeUnpackedStaysEmpty) {
  for (const std::string& text :
       {Replace(MAP, "ZLIB", "gzip"), Replace(MAP, "BASE64", "csv"), Replace(MAP, CELLS, CELLS.substr(0, 12)),
        Replace(MAP, CELLS, Packed(std::vector<std::uint32_t>(100'000, 1)))}) {
    const auto map = TMXObject::Read(text);
    ASSERT_TRUE(map);
    EXPECT_TRUE(map->layers.at(0).tiles.empty());
    EXPECT_EQ(map->objectGroups.size(), 1u);
  }
}

TEST_F(TileMapTest, TilesAreMadeTwentyAFrameAndOnlyOnce) {
  const Ref<SceneObject> layer = NewObject("Layer");
  StripTilePool pool{.tileTemplate = NewObject("Tile")};
  pool.tileTemplate->Add<Sprite>();
  for (int x = 0; x < 60; ++x) pool.tiles.push_back({{float(x), 0}, "street", layer});
  const MapWindow window{0, -1, 46, 1};

  // 45 of the 60 tiles count as inside the window, so the calls make 20, 20 and 5, and the result
  // stays true while some are still to come.
  for (const std::size_t made : {20, 40, 45}) {
    EXPECT_EQ(pool.ShowTilesIn(window), made < 45);
    EXPECT_EQ(layer->ChildCount(), made);
  }
  pool.ShowTilesIn({});
  EXPECT_TRUE(layer->AllBelow<Sprite>().empty());
  // The 45 objects are shown again in a single call, because they were kept and need not be made
  // anew.
  EXPECT_FALSE(pool.ShowTilesIn(window));
  EXPECT_EQ(layer->AllBelow<Sprite>().size(), 45u);
  EXPECT_EQ(layer->ChildCount(), 45u);
}

}  // namespace
}  // namespace Velmora
