#pragma once
#include <vector>

#include "engine/input/BoxCollider.h"
#include "game/framework/Manager.h"

namespace Velmora {

class Camera;

/// What lies under a point of the screen. An open dialog limits how deep touches reach, so that nothing
/// behind it is pressed.
class RaycastManager : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<RaycastManager> GetInstance() { return Manager::GetInstance<RaycastManager>(); }

  void Initialize() override { Reset(); }
  void Reset();
  /// From now on touches reach no deeper than this depth of the world.
  void PushRayLimit(float maxRayLength);
  /// Back to the limit before; the first one stays.
  void PopRayLimit();

  /// Whatever the interface has there, at any depth.
  std::optional<RayHit> Raycast(Vector2 point) const;
  /// Only this collider, within the limit; seen through the interface's camera unless another is given.
  std::optional<RayHit> Raycast(Ref<BoxCollider> collider, Vector2 point, Ref<Camera> castCamera = {}) const;
  /// Something else lies before it.
  bool IsCovered(const RayHit& hit, Vector2 point, Ref<Camera> castCamera) const;
  /// For things of the table, seen through a camera of their own: no limit holds, but what the interface has
  /// before them may block them.
  bool Raycast3D(Ref<BoxCollider> collider, Vector2 point, Ref<Camera> castCamera, bool blockedByUI) const;

 private:
  /// Depths of the world; the last one holds.
  std::vector<float> rayLimits;
};

}  // namespace Velmora
