// How the tile map becomes tiles, dots, lines, effects and the camera's waypoints.
#include "engine/draw/Material.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/journeys/JourneyManager.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/strip/StripSubView.h"
#include "game/strip/map/MapPieces.h"
#include "game/strip/map/StripMovementController.h"
#include "game/strip/map/TMXObject.h"

namespace Velmora {
namespace {

/// Each layer lies so much before the last.
constexpr float LAYER_SPACING = 3;
// Smaller is nearer: effects at -250 lie before the pins, which stand at -190.
constexpr float TOP_LAYER_DEPTH = -50, EFFECT_DEPTH = -250;
// Building gives way to the next frame after so many items, so that a large map does not freeze
// the screen.
constexpr int ITEMS_A_FRAME = 1000;

/// It becomes a part of an asset's path.
bool IsSafeName(const std::string& name) {
  // Refuses "..", a colon and a backslash but lets a plain slash through: "fire/torch" passes,
  // "../torch" does not. An empty name passes too, so callers check for that themselves.
  if (!Contains(name, "..") && name.find_first_of(":\\") == name.npos) return true;
  KQLog::LogError("The strip's map names something outside its bundle: " + name);
  return false;
}

/// Objects are placed along the two sides of the diamond; this is the same way on the screen.
Vector2 OnScreen(float x, float y) { return {x - y, -(x + y) / 2}; }

// A missing coordinate counts as 0. An object at x 100, y 40 lands at (60, -70).
Vector2 OnScreen(const TMXProperties& object) {
  return OnScreen(object.Number("x").value_or(0), object.Number("y").value_or(0));
}

}  // namespace

// Reads the map, builds it under a new anchor and then shifts that anchor. The shift comes last
// because it needs the finished dot of challenge 1.
FrameTask StripSubView::coLoadLevel(std::string mapText) {
  std::optional<TMXObject> map = TMXObject::Read(mapText);
  if (!map) co_return;
  mapSize = {float(map->width), float(map->height), map->properties.Number("tilewidth").value_or(0),
             map->properties.Number("tileheight").value_or(0)};
  // Every place is worked out from these sizes, and AddTile divides by the map's height, so a size
  // of zero ends the load here.
  if (mapSize.tileWidth <= 0 || mapSize.tileHeight <= 0)
    co_return KQLog::LogError("The strip's tiles have no size");

  mapOffsetAnchor = NewObject("MapOffsetAnchor", stripMovementController->GetUITransform());
  stripMovementController->mapTransform = mapOffsetAnchor;
  co_await BuildTMXOntoTransform(std::move(*map));
  SetMapAnchor();
}

// Depth runs on from the tile layers into the object groups: after two tile layers at 0 and -3,
// the first group lies at -6. The item count also runs on across layers, giving up the frame after
// the first item and then after every thousandth.
FrameTask StripSubView::BuildTMXOntoTransform(TMXObject map) {
  float depth = 0;
  int items = 0;
  for (const TMXLayer& tiles : map.layers) {
    const Ref<SceneObject> layer = NewObject(tiles.name, mapOffsetAnchor);
    // Moves the whole layer, in addition to the depth that each of its tiles gets.
    if (ToLower(tiles.name).ends_with("top")) layer->SetLocalZ(TOP_LAYER_DEPTH);
    for (const TMXLayerTile& tile : tiles.tiles) {
      AddTile(tile, layer, depth);
      if (items++ % ITEMS_A_FRAME == 0) co_await NextFrame();
    }
    depth -= LAYER_SPACING;
  }
  for (const TMXObjectGroup& group : map.objectGroups) {
    const Ref<SceneObject> layer = NewObject(group.properties.Text("name"), mapOffsetAnchor);
    for (const TMXObjectGroupObject& object : group.tmxObjects) {
      co_await coAddObject(object, layer, depth);
      if (items++ % ITEMS_A_FRAME == 0) co_await NextFrame();
    }
    depth -= LAYER_SPACING;
  }
}

void StripSubView::AddTile(const TMXLayerTile& tile, Ref<SceneObject> layer, float depth) {
  if (!tile.tileSet || !tile.tileSet->properties.Has("name")) return;
  const TMXProperties& offset = tile.tileSet->offset;
  const Vector3 cell = tile.position;
  // Turns a cell of the diamond into a place: with tiles of 100 by 50, cell (2, 3) gives (250,
  // 25).
  Vector2 place{(cell.x + cell.y) * mapSize.tileWidth / 2, (cell.y - cell.x) * mapSize.tileHeight / 2};
  // The offset's y is turned round, as it counts downwards while y here grows upwards. Without an
  // x, the y is ignored as well.
  if (offset.Has("x")) place += {float(offset.Whole("x").value_or(0)), -float(offset.Whole("y").value_or(0))};
  // What stands higher up is farther away.
  const Vector3 position(place, depth + 0.5f + place.y / mapSize.HeightPixels());
  // Only notes the tile in the pool; no object is made for it here.
  tilePool.tiles.push_back({position, tile.tileSet->properties.Text("name"), layer});
}

// The type "challenge" is tested first and counts in any layer, then the polyline; only what is
// left goes by the layer's name, and the rest is ignored. The object comes by value because this
// task may be suspended while it still reads it.
FrameTask StripSubView::coAddObject(TMXObjectGroupObject object, Ref<SceneObject> layer, float depth) {
  const TMXProperties& properties = object.properties;
  if (EqualIgnoringCase(properties.Text("type"), "challenge")) {
    AddDot(properties, layer, depth);
  } else if (object.isPolyline) {
    co_await coAddConnector(object, layer, depth);
  } else if (EqualIgnoringCase(layer->name, "effects")) {
    const std::string name = properties.Text("effectpath");
    if (name.empty() || !IsSafeName(name)) co_return;
    // Not awaited, so a slow effect does not hold up the rest of the map.
    StartTask(BuildEffectWithNameOnPosition(name, properties.Text("group"),
                                            {PlaceOf(properties), EFFECT_DEPTH}, layer));
  } else if (EqualIgnoringCase(layer->name, "camerawaypoints")) {
    AddWaypoint(properties, layer);
  }
}

Vector2 StripSubView::PlaceOf(const TMXProperties& object) const {
  const std::optional<float> width = object.Number("width");
  // The shift is half the object's width, or the width of the whole map if it has none. On a 10 by
  // 10 map with tiles of 100 by 50, an object at (300, 100) with width 40 lands at (200 + 20 +
  // 500, -200 + 250), which is (720, 50).
  const float shift = width ? *width / 2 : mapSize.WidthPixels();
  return OnScreen(object) +
         Vector2(shift + mapSize.height * mapSize.tileWidth / 2, mapSize.HeightPixels() / 2);
}

void StripSubView::AddDot(const TMXProperties& object, Ref<SceneObject> layer, float depth) {
  const std::string nodeKey = object.Text("name");
  // Without a zone the dot could never be popped in, so it is logged and left out.
  if (!object.Has("group")) return KQLog::LogError("The strip's dot [" + nodeKey + "] belongs to no zone");
  const Ref<SceneObject> dot =
      Copy(dotTemplate, {.parent = layer, .position = Vector3(PlaceOf(object), depth)});
  if (!dot) return;
  dot->name = object.Text("type") + "-" + nodeKey;
  SelectMapSprite(dot, object.Has("color") ? "Dot_" + object.Text("color") : "Dot");
  WireButton(dot, "ChallengeTapped", nodeKey);
  if (const auto controller = dot->Get<ChallengeDotController>()) controller->shouldMask = true;
  // Starts hidden; MakeActiveChallengesVisible or NodePopInHelper brings it out.
  dot->SetActive(false);
  // A key used twice leads to the later dot, while the zone's list keeps both.
  dots[nodeKey] = dot;
  dotsByZone[object.Text("group")].push_back(dot);
}

FrameTask StripSubView::coAddConnector(TMXObjectGroupObject object, Ref<SceneObject> layer, float depth) {
  const Ref<SceneObject> connector = NewObject("connector-" + object.properties.Text("group"), layer);
  // The connector sits at the line's starting object, and the points below are relative to it. The
  // 10 by 10 map with tiles of 100 by 50 has its origin at (550, 300).
  const Vector2 origin((mapSize.height + 1) * mapSize.tileWidth / 2,
                       mapSize.tileHeight + mapSize.HeightPixels() / 2);
  connector->SetLocalPosition({origin + OnScreen(object.properties), depth});
  const Ref<ChallengeConnector> line = connector->Add<ChallengeConnector>();
  const std::string color = object.properties.Text("color");
  if (color.empty() || !IsSafeName(color)) co_return;

  std::vector<Vector3> points;
  // Held in a variable because the pieces from Split are views into this text.
  const std::string pairs = object.polylineProperties.Text("points");
  for (const std::string_view pair : Split(pairs, " ")) {
    const std::vector<std::string_view> numbers = Split(pair, ",");
    if (numbers.size() != 2) continue;
    const std::optional<int> x = ParseWhole(numbers[0]), y = ParseWhole(numbers[1]);
    // The pair "64,-32" becomes (96, -16) on the screen. Pairs that are not two whole numbers are
    // dropped, and the line goes on with the next.
    if (x && y) points.emplace_back(OnScreen(float(*x), float(*y)), GetPathZOffset());
  }

  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const Ref<JourneyController> journeys = JourneyController::GetInstance();
  const std::string path = "Materials/Lines/strip_" + color;
  auto material =
      co_await bundles->GetAssetFromBundle<Material>(std::string(BlackJackConfig::BUNDLE_STRIP), path);
  // The strip's own bundle comes first; the journey's is asked only when that has no such
  // material. If neither has it, no line is built.
  if (!material && journeys->isActive())
    material = co_await bundles->GetAssetFromBundle<Material>(journeys->currentJourney, path);
  if (material) line->BuildConnector(std::move(points), material);
}

void StripSubView::AddWaypoint(const TMXProperties& object, Ref<SceneObject> layer) {
  if (!object.Has("group")) return;
  const Ref<SceneObject> waypoint = NewObject("CameraWaypoint", layer);
  waypoint->SetLocalPosition({PlaceOf(object), EFFECT_DEPTH});
  std::vector<Ref<SceneObject>>& waypoints = waypointsByZone[object.Text("group")];
  const std::size_t index = std::size_t(object.Whole("index").value_or(0));
  if (index > waypoints.size())
    KQLog::LogError("A waypoint of zone [" + object.Text("group") + "] is out of order");
  // Inserted at its index, so waypoints need not come in order. An index beyond the end is logged
  // and capped: 5 in a list of two goes to the end, and so does a negative one, which turns into a
  // huge number.
  waypoints.insert(waypoints.begin() + std::ptrdiff_t(std::min(index, waypoints.size())), waypoint);
}

FrameTask StripSubView::BuildEffectWithNameOnPosition(std::string name, std::string zone, Vector3 position,
                                                      Ref<SceneObject> parent) {
  const Ref<JourneyController> journeys = JourneyController::GetInstance();
  // An active journey brings its effects in its own bundle; otherwise they come from the strip's.
  return coBuildEffect(
      journeys->isActive() ? journeys->currentJourney : std::string(BlackJackConfig::BUNDLE_STRIP),
      std::move(name), std::move(zone), {.parent = parent, .position = position});
}

FrameTask StripSubView::coBuildEffect(std::string bundle, std::string name, std::string zone,
                                      CopyOptions place) {
  const Ref<SceneObject> found =
      co_await AssetBundleManager::GetInstance()->GetTemplate(bundle, "Prefabs/effects/" + name);
  const Ref<SceneObject> effect = Copy(found, place);
  if (!effect) co_return;
  effect->name = found->name;
  // An effect without a zone shows at once; the others wait for their zone.
  effect->SetActive(zone.empty());
  effectsByZone[zone].push_back(effect);
  // Effects finish loading at different times, so each one applies the visibility again for
  // itself.
  MakeActiveEfxVisible();
}

/// A zone comes to life when the player has reached it.
void StripSubView::MakeActiveEfxVisible() {
  // Only ever switches effects on, so it can be repeated after each load. Without a strip state,
  // effects that belong to a zone stay hidden.
  const auto state = PlayerProgressManager::GetInstance()->currentStripState;
  if (!state) return;
  for (const auto& challenge : state->challenges) {
    if (challenge->challengeId < 1) continue;
    for (const Ref<SceneObject>& effect : effectsByZone[challenge->challengeGroup]) SetActive(effect, true);
  }
}

void StripSubView::SetMapAnchor() {
  if (const Ref<SceneObject> first = DotOf(1)) {
    // Puts challenge 1 at the origin: with its dot at (720, 50), the anchor goes to (-720, -50).
    // Without that dot the anchor stays where it is, and the bounds are still set.
    mapOffsetAnchor->SetLocalPosition(-first->LocalPosition());
  } else {
    KQLog::LogError("The strip's map has no dot [c1]");
  }
  SetMapBounds();
}

void StripSubView::SetMapBounds() {
  // Reads the anchor's position, so it must run after the shift. With the 10 by 10 map and its
  // anchor at (-720, -50), reach is (500, 250) and size is (1280, 1700).
  const Vector2 reach = Vector2(mapSize.height * mapSize.tileWidth, mapSize.HeightPixels()) / 2;
  const Vector2 size = reach + mapOffsetAnchor->LocalPosition().XY() + Vector2(1500, 1500);
  stripMovementController->SetUIBounds(0, -reach.y, size.x, size.y);
  stripMovementController->RegisterMapWidthConstraint(mapSize.WidthPixels() / 4, -2000);
}

}  // namespace Velmora
