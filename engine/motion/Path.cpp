/*
 * Builds curves from points and measures them, so that they can be travelled at even speed. The
 * constructor walks the curve with At in even steps of its parameter and stores the length up to
 * each. AtLength searches these lengths, works out the parameter that belongs to the wanted one,
 * and lets At find the point.
 */
#include "engine/motion/Path.h"

#include <stdexcept>

namespace Velmora {

namespace {

constexpr int SAMPLES_PER_POINT = 25;

/// Between `b` and `c`; `a` and `d` bend it.
Vector3 CatmullRom(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) {
  return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) +
          (b * 3 - a - c * 3 + d) * (t * t * t)) /
         2;
}

}  // namespace

Path Path::Line(std::vector<Vector3> corners) { return {Kind::Line, std::move(corners)}; }
Path Path::Quadratic(Vector3 start, Vector3 control, Vector3 end) {
  return {Kind::Quadratic, {start, control, end}};
}
Path Path::Cubic(Vector3 start, Vector3 end, Vector3 control1, Vector3 control2) {
  return {Kind::Cubic, {start, control1, control2, end}};
}
Path Path::Smooth(std::vector<Vector3> points) { return {Kind::Smooth, std::move(points)}; }

Path Path::Through(std::vector<Vector3> points) {
  // Looked up by the number of points. None counts as a line here, and the constructor then
  // refuses it.
  constexpr Kind KINDS[] = {Kind::Line, Kind::Line, Kind::Line, Kind::Quadratic, Kind::Cubic};
  const Kind kind = points.size() < std::size(KINDS) ? KINDS[points.size()] : Kind::Smooth;
  return {kind, std::move(points)};
}

Path::Path(Kind kind, std::vector<Vector3> points) : kind(kind), points(std::move(points)) {
  // The parameter of the same name has been moved from, hence `this`.
  if (this->points.empty()) throw std::invalid_argument("A path needs a point");
  const std::size_t samples = this->points.size() * SAMPLES_PER_POINT;
  lengths.reserve(samples + 1);
  lengths.push_back(0);
  Vector3 last = At(0);
  for (std::size_t i = 1; i <= samples; ++i) {
    const Vector3 next = At(float(i) / float(samples));
    lengths.push_back(lengths.back() + (next - last).Length());
    last = next;
  }
}

Vector3 Path::At(float t) const {
  if (t <= 0) return points.front();
  if (t >= 1) return points.back();
  const float u = 1 - t;
  if (kind == Kind::Quadratic) return points[0] * (u * u) + points[1] * (2 * t * u) + points[2] * (t * t);
  if (kind == Kind::Cubic) {
    return points[0] * (u * u * u) + points[1] * (3 * t * u * u) + points[2] * (3 * t * t * u) +
           points[3] * (t * t * t);
  }
  const std::size_t last = points.size() - 1;
  const float place = t * float(last);
  // Stays within the last piece even if `place` rounds up to the end; a single point is its own
  // piece. Three points at 0.75 give place 1.5: piece 1, half done.
  const std::size_t index = std::min(static_cast<std::size_t>(place), last - (last ? 1 : 0));
  const std::size_t next = std::min(index + 1, last);
  const float part = place - float(index);
  if (kind == Kind::Line) return Lerp(points[index], points[next], part);
  // At the ends, where a neighbour is lacking, the end point stands in for it.
  return CatmullRom(points[index ? index - 1 : 0], points[index], points[next],
                    points[std::min(next + 1, last)], part);
}

Vector3 Path::AtLength(float fraction) const {
  if (fraction <= 0) return points.front();
  if (fraction >= 1) return points.back();
  const float wanted = fraction * Length();
  // Begins at the second entry, so that there is one before the result. With lengths 0, 10, 30 and
  // 15 wanted, it finds 30, and the parameter is (1 + 5 / 20) / 2 = 0.625.
  const auto after = std::lower_bound(lengths.begin() + 1, lengths.end(), wanted);
  if (after == lengths.end()) return points.back();
  const float from = *(after - 1), step = *after - from;
  const float samples = float(lengths.size() - 1);
  // Samples on the same spot have no length between them to divide by.
  return At((float(after - 1 - lengths.begin()) + (step > 0 ? (wanted - from) / step : 0)) / samples);
}

}  // namespace Velmora
