/*
 * Builds a fan of triangles from a tip to an arc and queues it for drawing, with the sprite's
 * sheet if there is one. Bounds and drawing each rebuild the same `fan`, so changed fields count
 * at once, and a reference from `Build` shows the latest build.
 */
#include "game/fx/meshes/WheelWedge.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {
namespace {

constexpr int MAX_SEGMENTS = 360;

}  // namespace

void WheelWedge::Describe(ClassTable& table) {
  Sprite::Describe(table);
  table.Fields<&WheelWedge::center, &WheelWedge::angle, &WheelWedge::radius, &WheelWedge::interpolation,
               &WheelWedge::centerUVIndex, &WheelWedge::outerUVIndex1, &WheelWedge::outerUVIndex2>();
}

const Mesh& WheelWedge::Build() {
  const SpriteShape* const painted = Shape();
  const auto add = [&](Vector3 position, int corner) {
    // Bit 0 picks the right side and bit 1 the top, so corner 2 is (0, 1), the upper left.
    const Vector2 parts(float(corner & 1), float(corner >> 1 & 1));
    fan.corners.push_back({.position = position, .pixel = painted ? PixelAt(*painted, parts) : parts});
  };
  fan.Clear();
  fan.pixelsInParts = !painted;
  add(center, centerUVIndex);
  const auto segments = std::uint32_t(std::clamp(interpolation, 1, MAX_SEGMENTS));
  for (std::uint32_t i = 0; i <= segments; ++i) {
    // An angle of 90 in 2 pieces gives -45, 0 and 45.
    const float clockwise = angle * float(i) / float(segments) - angle / 2;
    add(Rotation::FromAngles({0, 0, -clockwise}) * Vector3(0, radius), i % 2 ? outerUVIndex1 : outerUVIndex2);
    if (i > 0) fan.triangles.insert(fan.triangles.end(), {0, i, i + 1});
  }
  return fan;
}

void WheelWedge::AddTo(DrawQueue& queue, DrawItem item) {
  item.mesh = &Build();
  if (Shape()) item.texture = Shape()->sheet.get();
  queue.Add(item);
}

}  // namespace Velmora
