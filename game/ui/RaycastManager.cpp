/*
 * Finds what lies under a point of the screen by casting rays from a camera. Layers part the
 * interface from the table and from the strip's map, so that a ray for the interface does not stop
 * at the other two. Living RayLimits shorten only the rays aimed at a single collider through
 * Raycast; the search for covers and the rays for table things ignore them. Cameras are remembered
 * by layer and looked up again when they no longer serve.
 */
#include "game/ui/RaycastManager.h"

#include "engine/scene/ClassTable.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/scene/CameraManager.h"

namespace Velmora {
namespace {

constexpr float BASE_RAY_LIMIT = 500;
constexpr float LONGEST_3D_RAY = 30000;
/// What covers a widget lies at least so much before it.
constexpr float COVER_DISTANCE = 0.01f;

/// What stands on the table shares the interface's space, but is always seen behind it.
constexpr std::uint32_t TABLE_LAYERS =
    1u << BlackJackConfig::LAYER_INDEX_3D_WORLD | 1u << BlackJackConfig::LAYER_INDEX_3D_BACKGROUND |
    1u << BlackJackConfig::LAYER_INDEX_CARD_ACTIVE | 1u << BlackJackConfig::LAYER_INDEX_CARD_INACTIVE |
    1u << BlackJackConfig::LAYER_INDEX_CARDS_DRAW | 1u << BlackJackConfig::LAYER_INDEX_3D_WORLD_MASK;

/// So is the strip's map, whose camera zooms: a point of the screen is another place there.
constexpr std::uint32_t MAP_LAYER = BlackJackConfig::LAYER_MASK_STRIP;
constexpr std::uint32_t INTERFACE_LAYERS = ~(TABLE_LAYERS | MAP_LAYER);

float DepthOf(Ref<Camera> camera) { return camera ? camera->Object()->WorldPosition().z : 0; }

/// No frame that it slides through hides it there.
bool IsShown(const RayHit& hit) {
  // Clips can be nested, so the collider's object and all its ancestors are asked; one clip that
  // leaves the point out is enough to hide it.
  for (Ref<SceneObject> object = hit.collider->Object(); object; object = object->Parent()) {
    const Ref<SortingGroup> group = object->Get<SortingGroup>();
    if (const auto clip = group ? group->Clip() : std::nullopt; clip && !clip->Contains(hit.point))
      return false;
  }
  return true;
}

}  // namespace

void RaycastManager::Describe(ClassTable& table) { Manager::Describe(table); }

// The manager gets only a weak pointer, so the limit ends when the last copy of this object lets
// go of the depth. Ended ones are swept out here, which keeps the list from growing with each new
// limit.
RayLimit::RayLimit(float depth) : held(std::make_shared<const float>(depth)) {
  std::vector<std::weak_ptr<const float>>& limits = RaycastManager::GetInstance()->rayLimits;
  std::erase_if(limits, [](const auto& limit) { return limit.expired(); });
  limits.push_back(held);
}

float RaycastManager::DeepestReach() const {
  float reach = BASE_RAY_LIMIT;
  for (const auto& limit : rayLimits) {
    // Limits can only shorten the reach: with 10 and 40 alive it is 10, while a single one of 600
    // leaves it at 500.
    if (const auto depth = limit.lock()) reach = std::min(reach, *depth);
  }
  return reach;
}

std::optional<RayHit> RaycastManager::Raycast(Vector2 point) const {
  const Ref<Camera> camera = CameraManager::GetInstance()->ActiveCamera();
  return camera ? CastRay(camera->ScreenRay(point), ANY_DISTANCE, INTERFACE_LAYERS) : std::nullopt;
}

std::optional<RayHit> RaycastManager::Raycast(Ref<BoxCollider> collider, Vector2 point,
                                              Ref<Camera> castCamera) const {
  if (!collider || !collider->IsActive()) return {};
  const Ref<Camera> camera = castCamera ? castCamera : CameraOf(collider->Object());
  if (!camera) return {};
  // The reach is a depth of the world, but a ray is measured from its camera: a limit of 10 and a
  // camera at z -100 make a ray of 110.
  const auto hit = CastRay(camera->ScreenRay(point), collider, DeepestReach() - DepthOf(camera));
  return hit && IsShown(*hit) ? hit : std::nullopt;
}

Ref<Camera> RaycastManager::CameraOf(Ref<SceneObject> object) const {
  Ref<Camera>& camera = cameras[std::size_t(object->layer) % cameras.size()];
  // A remembered camera may have gone, been switched off or stopped showing this layer, so it is
  // tested at each use before the costly search.
  if (!camera || !camera->IsActive() || !camera->Sees(object->layer)) camera = CameraOfLayer(object->layer);
  return camera;
}

bool RaycastManager::IsCovered(const RayHit& hit, Vector2 point, Ref<Camera> castCamera) const {
  const Ref<Camera> camera = castCamera ? castCamera : CameraOf(hit.collider->Object());
  const bool isOnMap = hit.collider->Object()->layer == BlackJackConfig::LAYER_INDEX_STRIP;
  // Interface things are seen before the map whatever their distance, so any hit among them covers
  // it. The ray below then looks only for other things on the map.
  if (isOnMap && Raycast(point)) return true;
  // The ray stops just short of the hit, or the collider would count as its own cover: for a hit
  // at 50 it is 49.99 long.
  return camera && CastRay(camera->ScreenRay(point), hit.distance - COVER_DISTANCE,
                           isOnMap ? MAP_LAYER : INTERFACE_LAYERS);
}

bool RaycastManager::Raycast3D(Ref<BoxCollider> collider, Vector2 point, Ref<Camera> castCamera,
                               bool blockedByUI) const {
  if (!castCamera || (blockedByUI && Raycast(point))) return false;
  return CastRay(castCamera->ScreenRay(point), collider, LONGEST_3D_RAY).has_value();
}

}  // namespace Velmora
