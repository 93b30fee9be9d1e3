/*
 * Finds which boxes a ray meets, and where. Colliders enter a shared list while they are switched
 * on, and the search over layers goes through it, testing each with the same `CastRay` that serves
 * a single collider. `Entry` does the geometry in world space, on the half edges that `EdgesOf`
 * takes from the object's placement.
 */
#include "engine/input/BoxCollider.h"

#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"

namespace Velmora {

namespace {

/// All that are switched on, the first to be so first.
struct ActiveColliders {
  std::vector<Ref<BoxCollider>> all;
};

/// The box's half edges in the world. A flat box still has a direction in which it is flat.
struct Edges {
  Vector3 middle, directions[3];
  float halves[3];
};

Edges EdgesOf(const BoxCollider& box) {
  const Placement& place = box.Object()->World();
  const Vector3 axes[] = {place.right, place.up, place.forward};
  const float sizes[] = {box.size.x, box.size.y, box.size.z};
  Edges edges{place.Point(box.center), {}, {}};
  for (int i = 0; i < 3; ++i) {
    edges.directions[i] = axes[i].Normalized();
    // The axis carries the object's scale: a size of 2 at scale 3 gives a half edge of 3. A
    // negative size counts like a positive one.
    edges.halves[i] = axes[i].Length() * std::abs(sizes[i]) / 2;
  }
  // An object scaled to 0 in depth has no forward axis left, so the direction is taken from the
  // other two.
  if (edges.directions[2] == Vector3()) {
    edges.directions[2] = Cross(edges.directions[0], edges.directions[1]).Normalized();
  }
  return edges;
}

/// Where the ray enters the box; none when it passes by or starts inside.
std::optional<float> Entry(const Ray& ray, const BoxCollider& box) {
  const Edges edges = EdgesOf(box);
  const Vector3 way = edges.middle - ray.origin;
  // The stretch of the ray that is inside every pair of sides looked at so far; it begins
  // unlimited and each axis narrows it.
  float enter = -ANY_DISTANCE, leave = ANY_DISTANCE;
  for (int i = 0; i < 3; ++i) {
    // Without a direction there is no pair of sides to measure against.
    if (edges.directions[i] == Vector3()) return {};
    const float along = Dot(way, edges.directions[i]), speed = Dot(ray.direction, edges.directions[i]);
    const float half = edges.halves[i];
    // The ray runs along these sides: it either stays between them all the way or misses the box.
    if (std::abs(speed) < 1e-6f) {
      if (std::abs(along) > half) return {};
      continue;
    }
    // With the middle 10 ahead and a half edge of 1 these are 9 and 11. Against the axis they come
    // the other way round, hence the minimum and maximum. They count in lengths of
    // `ray.direction`.
    const float first = (along - half) / speed, second = (along + half) / speed;
    enter = std::max(enter, std::min(first, second));
    leave = std::min(leave, std::max(first, second));
  }
  // A negative entry means that the ray starts inside or beyond the box.
  if (enter > leave || enter < 0) return {};
  return enter;
}

}  // namespace

void BoxCollider::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&BoxCollider::center, &BoxCollider::size>();
}

void BoxCollider::OnEnable() { The<ActiveColliders>().all.push_back(this); }

void BoxCollider::OnDisable() { std::erase(The<ActiveColliders>().all, Ref<BoxCollider>(this)); }

Bounds BoxCollider::WorldBounds() const {
  const Placement& place = Object()->World();
  const Vector3 x = place.right * size.x, y = place.up * size.y, z = place.forward * size.z;
  const auto reach = [](float a, float b, float c) { return std::abs(a) + std::abs(b) + std::abs(c); };
  // Adds up what the three edges reach along each world axis. A 2 by 1 box turned by 45 degrees is
  // about 2.12 wide and high.
  return {place.Point(center), {reach(x.x, y.x, z.x), reach(x.y, y.y, z.y), reach(x.z, y.z, z.z)}};
}

std::optional<RayHit> CastRay(const Ray& ray, Ref<BoxCollider> collider, float longest) {
  if (!collider || !collider->IsActive()) return {};
  const std::optional<float> distance = Entry(ray, *collider.operator->());
  if (!distance || *distance > longest) return {};
  return RayHit{collider, ray.At(*distance), *distance};
}

std::optional<RayHit> CastRay(const Ray& ray, float longest, std::uint32_t layers) {
  std::optional<RayHit> nearest;
  for (const Ref<BoxCollider>& collider : The<ActiveColliders>().all) {
    // The shift binds before the `&`, so this reads the one bit of the object's layer.
    if (!collider || !(layers >> collider->Object()->layer & 1)) continue;
    const std::optional<RayHit> hit = CastRay(ray, collider, longest);
    // At equal distance the collider that was switched on first keeps the hit.
    if (hit && (!nearest || hit->distance < nearest->distance)) nearest = hit;
  }
  return nearest;
}

}  // namespace Velmora
