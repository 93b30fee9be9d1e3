/*
 * Builds ribbons out of pairs of corners, two for each point of a line, joined by two triangles
 * for each stretch. One kind computes its corners once, in the object's plane, whenever a line is
 * drawn. The other fixes only the number of corners and the triangles in advance, and places the
 * corners for each camera that sees it. Both rely on the same order of corners, so the triangle
 * helper serves both.
 */
#include "game/fx/meshes/LineRenderers.h"

#include "engine/draw/Camera.h"
#include "engine/scene/ClassTable.h"

namespace Velmora {
namespace {

// At two corners a point this makes at most 65534 corners.
constexpr int MAX_POINTS = 32767;
/// Where the way turns back on itself, the mitre ends after so many widths.
constexpr float LONGEST_MITRE = 4;

std::vector<std::uint32_t> RibbonTriangles(std::size_t corners) {
  std::vector<std::uint32_t> triangles;
  // Four corners give the triangles 0, 1, 3 and 3, 2, 0; six corners give four triangles. Adding
  // to `i` instead of subtracting from `corners` keeps the unsigned test right for an empty line.
  for (std::uint32_t i = 0; i + 3 < corners; i += 2)
    triangles.insert(triangles.end(), {i, i + 1, i + 3, i + 3, i + 2, i});
  return triangles;
}

}  // namespace

void MeshLineRenderer::Describe(ClassTable& table) {
  MeshRenderer::Describe(table);
  table.Fields<&MeshLineRenderer::controlPoints, &MeshLineRenderer::lineWidth>();
}

void MeshLineRenderer::Awake() {
  MeshRenderer::Awake();
  // Named with its class, so an override in a derived class is not called here.
  MeshLineRenderer::DrawLine(controlPoints);
}

void MeshLineRenderer::DrawLine(std::vector<Vector3> points, bool) {
  // The points are replaced even when there are too few to draw, although the old mesh then stays.
  controlPoints = std::move(points);
  if (controlPoints.size() < 2) return;
  const std::vector<Vector3> vertices = CalculateVerts();
  const std::vector<Vector2> uv = CalculateUV(vertices);
  const std::shared_ptr<Mesh> ribbon = OwnMesh();
  ribbon->Clear();
  ribbon->pixelsInParts = true;
  for (std::size_t i = 0; i < vertices.size(); ++i)
    ribbon->corners.push_back({.position = vertices[i], .pixel = uv[i]});
  ribbon->triangles = CalculateTriangles(vertices);
}

std::vector<Vector3> MeshLineRenderer::CalculateVerts() const {
  const std::vector<Vector3> normals = CalculateNormals();
  std::vector<Vector3> vertices;
  for (std::size_t i = 0; i < controlPoints.size(); ++i) {
    Vector3 before = i > 0 ? normals[i - 1] : Vector3(), after = i < normals.size() ? normals[i] : Vector3();
    // An end has a neighbour on one side only, and a stretch without length has no direction;
    // either borrows the other side's normal.
    if (before == Vector3()) before = after;
    if (after == Vector3()) after = before;
    const Vector3 both = before + after;
    // The sum of two unit normals gets shorter as the bend gets sharper, and dividing by its
    // length makes the mitre. With a width of 3, a straight joint has length 2 and gives 1.5 to
    // each side; a right angle has 1.41 and gives 2.12. The lower bound of 0.25 stops this at four
    // widths.
    const Vector3 side = both.Normalized() * (lineWidth / std::max(both.Length(), 1 / LONGEST_MITRE));
    vertices.insert(vertices.end(), {controlPoints[i] + side, controlPoints[i] - side});
  }
  return vertices;
}

std::vector<Vector3> MeshLineRenderer::CalculateNormals() const {
  std::vector<Vector3> normals;
  // The cross product with the forward axis lies in the plane, so differences in depth don't tilt
  // the ribbon.
  for (std::size_t i = 1; i < controlPoints.size(); ++i)
    normals.push_back(Cross(controlPoints[i] - controlPoints[i - 1], Vector3::Forward()).Normalized());
  return normals;
}

std::vector<Vector2> MeshLineRenderer::CalculateUV(const std::vector<Vector3>& vertices) {
  std::vector<Vector2> uv(vertices.size());
  // Right corners stay at (0, 0) and left ones get (1, 1), the same at every point, so the picture
  // doesn't advance along the line.
  for (std::size_t left = 1; left < uv.size(); left += 2) uv[left] = Vector2::One();
  return uv;
}

std::vector<std::uint32_t> MeshLineRenderer::CalculateTriangles(const std::vector<Vector3>& vertices) {
  return RibbonTriangles(vertices.size());
}

void CustomLineVertex::Describe(ClassTable& table) {
  table.Fields<&CustomLineVertex::position, &CustomLineVertex::color, &CustomLineVertex::width>();
}

void CustomLineRenderer::Describe(ClassTable& table) {
  MeshRenderer::Describe(table);
  table.Fields<&CustomLineRenderer::points>();
}

void CustomLineRenderer::Awake() {
  MeshRenderer::Awake();
  SetVertexCount(int(points.size()));
}

void CustomLineRenderer::SetVertexCount(int count) {
  // A negative count becomes 0 before the conversion to unsigned. Points that remain keep their
  // values.
  points.resize(std::size_t(std::clamp(count, 0, MAX_POINTS)));
  const std::shared_ptr<Mesh> ribbon = OwnMesh();
  ribbon->pixelsInParts = true;
  // The corners are blank until `FaceCamera` places them; a single point gets none.
  ribbon->corners.assign(points.size() < 2 ? 0 : 2 * points.size(), {});
  ribbon->triangles = RibbonTriangles(ribbon->corners.size());
}

void CustomLineRenderer::SetWidth(float startWidth, float endWidth) {
  // Three points from width 1 to 3 get 1, 2 and 3. `PartAt` answers 0 for the first point without
  // dividing, which matters when it is the only one.
  for (std::size_t i = 0; i < points.size(); ++i) points[i].width = Lerp(startWidth, endWidth, PartAt(i));
}

void CustomLineRenderer::SetColor(Color start, Color end) {
  for (std::size_t i = 0; i < points.size(); ++i) points[i].color = Lerp(start, end, PartAt(i));
}

void CustomLineRenderer::FaceCamera(Ref<Camera> camera) {
  if (points.size() < 2 || !camera->Sees(Object()->layer)) return;
  // The points are in the object's own space, so the eye must be too.
  const Vector3 eye = Object()->ToLocal(camera->Object()->WorldPosition());
  std::vector<Corner>& corners = OwnMesh()->corners;
  corners.resize(2 * points.size());
  Vector3 before;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const auto& [position, tint, width] = points[i];
    // Perpendicular both to the stretch and to the line of sight, which turns the ribbon's flat
    // side to the camera.
    const Vector3 after = i + 1 < points.size()
                              ? Cross(points[i + 1].position - position, eye - position).Normalized()
                              : Vector3();
    // At the first and last point one of the two is zero, so the single stretch there decides. The
    // sum is brought to unit length, so each corner lies half a width from its point, without a
    // mitre.
    const Vector3 side = (before + after).Normalized() * (width / 2);
    // The picture runs from 0 to 1 along the line by number of points, not by distance, and from 0
    // to 1 across it.
    corners[2 * i] = {.position = position - side, .pixel = {PartAt(i), 0}, .ink = Ink::Of(tint)};
    corners[2 * i + 1] = {.position = position + side, .pixel = {PartAt(i), 1}, .ink = Ink::Of(tint)};
    before = after;
  }
}

}  // namespace Velmora
