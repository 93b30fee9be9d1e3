/*
 * Cuts triangles down to a rectangle that lies in an object's own space. Cut trims each triangle
 * at the four edges in turn, Between makes a new corner wherever a side crosses an edge, and the
 * polygon that remains is split into triangles again.
 */
#include "engine/draw/gpu/ClipArea.h"

namespace Velmora {
namespace {

Corner Between(const Corner& a, const Corner& b, float part) {
  const auto mix = [part](std::uint8_t from, std::uint8_t to) {
    return std::uint8_t(std::lround(float(from) + (float(to) - float(from)) * part));
  };
  // What isn't mixed below stays as it is in a.
  Corner made = a;
  made.position = a.position + (b.position - a.position) * part;
  made.pixel = a.pixel + (b.pixel - a.pixel) * part;
  made.ink = {mix(a.ink.r, b.ink.r), mix(a.ink.g, b.ink.g), mix(a.ink.b, b.ink.b), mix(a.ink.a, b.ink.a)};
  return made;
}

}  // namespace

bool ClipArea::Contains(Vector3 world) const {
  const Vector3 point = place.LocalPoint(world);
  return area.Contains({point.x, point.y});
}

std::vector<Corner> ClipArea::Cut(const std::vector<Corner>& triangles) const {
  // How far a corner lies inside of each edge.
  const auto inside = [this](const Corner& corner, int edge) {
    const Vector3 point = place.LocalPoint(corner.position);
    const float ways[] = {point.x - area.x, area.Right() - point.x, point.y - area.y, area.Top() - point.y};
    return ways[edge];
  };
  std::vector<Corner> left, shape, rest;
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    shape.assign(triangles.begin() + std::ptrdiff_t(i), triangles.begin() + std::ptrdiff_t(i) + 3);
    for (int edge = 0; edge < 4; ++edge) {
      rest.clear();
      for (std::size_t k = 0; k < shape.size(); ++k) {
        const Corner &from = shape[k], &to = shape[(k + 1) % shape.size()];
        const float a = inside(from, edge), b = inside(to, edge);
        if (a >= 0) rest.push_back(from);
        // Just one of a and b is negative here, so a - b is never 0; 3 and -1 put the new corner
        // at 3 / 4 of the way.
        if ((a >= 0) != (b >= 0)) rest.push_back(Between(from, to, a / (a - b)));
      }
      shape.swap(rest);
    }
    // A fan around the first corner: five corners give three triangles, fewer than three give
    // none.
    for (std::size_t k = 2; k < shape.size(); ++k)
      left.insert(left.end(), {shape[0], shape[k - 1], shape[k]});
  }
  return left;
}

}  // namespace Velmora
