#pragma once
#include "engine/draw/Renderer.h"

namespace Velmora {

/// A ribbon along the way that its object took in the last seconds.
class Trail : public Renderer {
 public:
  Trail() { facesCameras = true; }
  static void Describe(ClassTable& table);

  /// How long a place stays in it, in seconds of play; 0 clears it.
  float time = 0.5f;
  /// At the object, and at the far end.
  float startWidth = 20, endWidth = 0;
  Color startColor, endColor = Color::White().WithAlpha(0);
  /// Lies along the ribbon, its right side at the object; none is plain colour.
  std::shared_ptr<Texture> texture;

  void Clear() { way.clear(); }
  void OnEnable() override;
  void LateUpdate() override;
  Bounds LocalBounds() override;

 protected:
  void AddTo(DrawQueue& queue, DrawItem item) override;
  void FaceCamera(Ref<Camera> camera) override;

 private:
  struct Place {
    Vector3 position;
    double at;
  };
  Vector3 SideAt(std::size_t index) const;
  void Build();

  std::vector<Place> way;  // the oldest first
  double now = 0;
  std::optional<Vector3> eye;
  Vector3 towardsEye = Vector3::Back();  // for cameras that see everything from the same side
  Placement here;
  Mesh mesh;
};

}  // namespace Velmora
