#include "game/ui/RaycastManager.h"

#include <fmt/format.h>

#include "engine/draw/Camera.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr float BASE_RAY_LIMIT = 500;
constexpr float LONGEST_3D_RAY = 30000;
/// What covers a widget lies at least so much before it.
constexpr float COVER_DISTANCE = 0.01f;

/// The interface's camera, or that of the page that took its place.
Ref<Camera> ActiveCamera() {
  for (const std::string_view name : {"MainCamera", "SubViewCamera"}) {
    if (const Ref<SceneObject> object = The<Scene>().Find(name)) return object->Get<Camera>();
  }
  return {};
}

float DepthOf(Ref<Camera> camera) { return camera ? camera->Object()->WorldPosition().z : 0; }

void LogLimit(const std::string& text) { KQLog::LogWithFilter(KQLog::LogFilter::UI, text); }

}  // namespace

void RaycastManager::Describe(ClassTable& table) { Manager::Describe(table); }

void RaycastManager::Reset() {
  rayLimits.clear();
  PushRayLimit(BASE_RAY_LIMIT);
}

void RaycastManager::PushRayLimit(float maxRayLength) {
  rayLimits.push_back(maxRayLength);
  LogLimit(fmt::format("Pushed raycast Limit: maxRayLength[{}] newDepth[{}] numDepths[{}]", maxRayLength,
                       maxRayLength - DepthOf(ActiveCamera()), rayLimits.size()));
}

void RaycastManager::PopRayLimit() {
  if (rayLimits.size() > 1) rayLimits.pop_back();
  LogLimit(fmt::format("Popped raycast Limit: newDepth[{}] numDepths[{}]",
                       rayLimits.back() - DepthOf(ActiveCamera()), rayLimits.size()));
}

std::optional<RayHit> RaycastManager::Raycast(Vector2 point) const {
  const Ref<Camera> camera = ActiveCamera();
  return camera ? CastRay(camera->ScreenRay(point)) : std::nullopt;
}

std::optional<RayHit> RaycastManager::Raycast(Ref<BoxCollider> collider, Vector2 point,
                                              Ref<Camera> castCamera) const {
  const Ref<Camera> camera = castCamera ? castCamera : ActiveCamera();
  if (!camera) return {};
  return CastRay(camera->ScreenRay(point), collider, rayLimits.back() - DepthOf(camera));
}

bool RaycastManager::IsCovered(const RayHit& hit, Vector2 point, Ref<Camera> castCamera) const {
  const Ref<Camera> camera = castCamera ? castCamera : ActiveCamera();
  return camera && CastRay(camera->ScreenRay(point), hit.distance - COVER_DISTANCE);
}

bool RaycastManager::Raycast3D(Ref<BoxCollider> collider, Vector2 point, Ref<Camera> castCamera,
                               bool blockedByUI) const {
  if (!castCamera || (blockedByUI && Raycast(point))) return false;
  return CastRay(castCamera->ScreenRay(point), collider, LONGEST_3D_RAY).has_value();
}

}  // namespace Velmora
