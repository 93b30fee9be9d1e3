#pragma once
#include <array>
#include <memory>
#include <vector>

#include "engine/input/BoxCollider.h"
#include "game/framework/Manager.h"

namespace Velmora {

class Camera;

/// What lies under a point of the screen, as deep as the `RayLimit`s let a touch reach.
class RaycastManager : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<RaycastManager> GetInstance() { return Manager::GetInstance<RaycastManager>(); }

  /// Whatever the interface has there, at any depth.
  std::optional<RayHit> Raycast(Vector2 point) const;
  /// Only this collider, within the limit; touched through the camera that shows it unless another is given.
  std::optional<RayHit> Raycast(Ref<BoxCollider> collider, Vector2 point, Ref<Camera> castCamera = {}) const;
  /// Something else lies before it.
  bool IsCovered(const RayHit& hit, Vector2 point, Ref<Camera> castCamera = {}) const;
  /// Through which the player sees it.
  Ref<Camera> CameraOf(Ref<SceneObject> object) const;
  /// For things of the table, seen through a camera of their own: no limit holds, but what the interface has
  /// before them may block them.
  bool Raycast3D(Ref<BoxCollider> collider, Vector2 point, Ref<Camera> castCamera, bool blockedByUI) const;

 private:
  friend class RayLimit;
  float DeepestReach() const;

  /// Depths of the world, each as long as its `RayLimit` lives.
  std::vector<std::weak_ptr<const float>> rayLimits;
  /// By layer; looking for them takes a walk through the scene.
  mutable std::array<Ref<Camera>, 32> cameras;
};

/// What lies deeper in the world is behind all dialogs.
constexpr float DEPTH_OF_DIALOGS = 10;

/// As long as it lives, touches reach no deeper than this depth of the world, so that nothing behind an open
/// dialog is pressed. Of several the nearest holds.
class [[nodiscard("The limit ends at once unless it has a name")]] RayLimit {
 public:
  RayLimit() = default;
  explicit RayLimit(float depth);
  void Release() { held.reset(); }

 private:
  std::shared_ptr<const float> held;
};

}  // namespace Velmora
