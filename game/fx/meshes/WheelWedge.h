#pragma once
#include "engine/draw/sprites/Sprite.h"

namespace Velmora {

/// A slice of a wheel, which opens upwards from its tip and is painted with corners of its sprite.
class WheelWedge : public Sprite {
 public:
  static void Describe(ClassTable& table);

  Vector3 center;
  /// In degrees.
  float angle = 0;
  float radius = 0;
  /// Of how many straight pieces the rim is made; at least one.
  int interpolation = 0;
  /// The sprite's corners for the tip, and for the rim's points in turns: 0 lower left, 1 lower right, 2
  /// upper left, 3 upper right.
  int centerUVIndex = 3, outerUVIndex1 = 2, outerUVIndex2 = 1;

  /// The fan of triangles, as the fields say now.
  const Mesh& Build();
  Bounds LocalBounds() override { return Build().Box(); }

 protected:
  void AddTo(DrawQueue& queue, DrawItem item) override;

 private:
  Mesh fan;
};

}  // namespace Velmora
