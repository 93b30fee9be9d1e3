#pragma once
#include <limits>
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/value/geometry/Ray.h"

namespace Velmora {

/// A box that rays hit: what a finger touches of its object.
class BoxCollider : public Component {
 public:
  static void Describe(ClassTable& table);

  /// In the object's own space. A size of 0 makes it flat.
  Vector3 center, size = Vector3::One();

  /// The upright box of the world that holds it.
  Bounds WorldBounds() const;

  void OnEnable() override;
  void OnDisable() override;
};

/// Where a ray meets a collider.
struct RayHit {
  Ref<BoxCollider> collider;
  Vector3 point;
  float distance;
};

constexpr float ANY_DISTANCE = std::numeric_limits<float>::infinity();

/// Whether it hits just this collider, whatever stands before it. Never hits what is switched off, nor a box
/// that it starts in.
std::optional<RayHit> CastRay(const Ray& ray, Ref<BoxCollider> collider, float longest = ANY_DISTANCE);
/// The nearest hit of all colliders on these layers (bit 1 << layer).
std::optional<RayHit> CastRay(const Ray& ray, float longest = ANY_DISTANCE, std::uint32_t layers = ~0u);

}  // namespace Velmora
