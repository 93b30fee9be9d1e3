/*
 * Records where its object has been and draws a ribbon through those places that turns towards the
 * camera. `LateUpdate` adds and drops places in world space. `FaceCamera` notes where the viewer
 * is, and `AddTo` then builds the mesh from both, so the camera has to be set before the ribbon is
 * drawn for it.
 */
#include "engine/draw/meshes/Trail.h"

#include "engine/draw/Camera.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

/// Nearer places than this are one, in units.
constexpr float SHORTEST_STEP = 2;

}  // namespace

void Trail::Describe(ClassTable& table) {
  Renderer::Describe(table);
  table.Fields<&Trail::time, &Trail::startWidth, &Trail::endWidth, &Trail::startColor, &Trail::endColor,
               &Trail::texture>();
}

void Trail::OnEnable() {
  Renderer::OnEnable();
  // Otherwise the ribbon would run straight from where the object was switched off to where it is
  // now.
  Clear();
}

void Trail::LateUpdate() {
  now += Object()->StepSeconds();
  const Vector3 position = Object()->WorldPosition();
  // The last place moves along until it is far enough from the one before it.
  if (way.size() < 2 || (way.back().position - way[way.size() - 2].position).Length() >= SHORTEST_STEP) {
    way.push_back({position, now});
  } else {
    way.back() = {position, now};
  }
  std::erase_if(way,
                [&](const Place& place) { return now - place.at + Clock::SLACK_SECONDS >= double(time); });
}

Bounds Trail::LocalBounds() {
  Bounds box;
  if (way.empty()) return box;
  Mesh line;
  // Places are kept in world space, so the box has to be worked out anew as the object moves.
  for (const Place& place : way) line.corners.push_back({.position = Object()->ToLocal(place.position)});
  return line.Box();
}

void Trail::FaceCamera(Ref<Camera> camera) {
  const View view = camera->Look();
  // With perspective each place looks towards the eye itself; without it, one direction serves
  // them all.
  eye = view.orthographic ? std::nullopt : std::optional(view.place.origin);
  towardsEye = -view.place.forward;
}

Vector3 Trail::SideAt(std::size_t index) const {
  // The way is taken from the place before to the one after, which evens out bends. At the ends
  // the place itself stands in for the missing neighbour.
  const Vector3 before = way[index > 0 ? index - 1 : 0].position;
  const Vector3 after = way[std::min(index + 1, way.size() - 1)].position;
  const Vector3 up = eye ? *eye - way[index].position : towardsEye;
  return Cross(after - before, up).Normalized();
}

void Trail::Build() {
  mesh.Clear();
  mesh.pixelsInParts = true;
  for (std::size_t i = 0; i < way.size(); ++i) {
    // 0 at the object and 1 at the far end; the lower limit keeps a `time` of 0 from dividing by
    // zero.
    const float age = std::clamp(float(now - way[i].at) / std::max(time, 1e-4f), 0.0f, 1.0f);
    const Vector3 side = SideAt(i) * (Lerp(startWidth, endWidth, age) / 2);
    const Ink ink = Ink::Of(Lerp(startColor, endColor, age));
    for (const float up : {0.0f, 1.0f}) {
      mesh.corners.push_back({.position = way[i].position - here.origin + side * (2 * up - 1),
                              .pixel = {1 - age, up},
                              .ink = ink});
    }
    if (i == 0) continue;
    const auto last = std::uint32_t(2 * i);
    // Joins the two corners of the place before with the two just added: for the second place 0,
    // 1, 2 and 2, 1, 3.
    mesh.triangles.insert(mesh.triangles.end(), {last - 2, last - 1, last, last, last - 1, last + 1});
  }
}

void Trail::AddTo(DrawQueue& queue, DrawItem item) {
  // Must come before `Build`, which subtracts this origin. Only the origin is set, so the object's
  // turn and scale do not bend places that are already in world space.
  here.origin = Object()->WorldPosition();
  Build();
  item.place = &here;
  item.mesh = &mesh;
  if (!item.texture) item.texture = texture.get();
  queue.Add(item);
}

}  // namespace Velmora
