#pragma once
#include "engine/draw/meshes/MeshRenderer.h"

namespace Velmora {

/// A flat ribbon of even width through points of its object's plane, mitred at the joints.
class MeshLineRenderer : public MeshRenderer {
 public:
  static void Describe(ClassTable& table);

  /// Those of a template are drawn when it wakes.
  std::vector<Vector3> controlPoints;
  /// For the next line that is drawn.
  float lineWidth = 3;

  /// With fewer than two points the last line stays.
  virtual void DrawLine(std::vector<Vector3> points, bool shouldTrace = false);

  void Awake() override;

 protected:
  /// Two for each point: right of the way, then left.
  std::vector<Vector3> CalculateVerts() const;
  /// For each stretch between two points, the direction to its right; zero for one without length.
  std::vector<Vector3> CalculateNormals() const;
  /// The picture lies across the ribbon.
  static std::vector<Vector2> CalculateUV(const std::vector<Vector3>& vertices);
  static std::vector<std::uint32_t> CalculateTriangles(const std::vector<Vector3>& vertices);
};

/// One point of a line, with the line's look there.
struct CustomLineVertex {
  static void Describe(ClassTable& table);
  Vector3 position;
  Color color;
  float width = 1;
};

/// A ribbon with a width and colour for each point, which turns to the camera that draws it.
class CustomLineRenderer : public MeshRenderer {
 public:
  CustomLineRenderer() { facesCameras = true; }
  static void Describe(ClassTable& table);

  void SetVertexCount(int count);
  // A point that it doesn't have is ignored.
  void SetPosition(int index, Vector3 position) { At(index).position = position; }
  void SetWidth(int index, float width) { At(index).width = width; }
  void SetColor(int index, Color tint) { At(index).color = tint; }
  // Evenly from the first point to the last.
  void SetWidth(float startWidth, float endWidth);
  void SetColor(Color start, Color end);

  void Awake() override;

 protected:
  void FaceCamera(Ref<Camera> camera) override;

 private:
  CustomLineVertex& At(int index) { return std::size_t(index) < points.size() ? points[index] : ignored; }
  float PartAt(std::size_t index) const { return index ? float(index) / float(points.size() - 1) : 0; }

  std::vector<CustomLineVertex> points;
  CustomLineVertex ignored;
};

}  // namespace Velmora
