#pragma once
#include "engine/draw/Renderer.h"

namespace Velmora {

/// A simple shape, as a data asset. It stands on z 0 around its origin and rises towards the viewer.
struct Solid {
  NAMED_MEMBER_ENUM(Kind, Quad,
                    Cylinder,  // a chip
                    Slab,      // a box with round corners
                    Band);     // flat: the lower half of a ring, with the picture's top row on its inner side
  Kind kind = Kind::Quad;
  /// Width, depth and height.
  Vector3 size{100, 100, 0};
  float cornerRadius = 0;
  float bandWidth = 0;
  /// Straight pieces that a full circle is made of.
  int segments = 32;
  /// How often the edge's picture goes round.
  int edgeRepeats = 1;
  /// How much darker the edge is where it faces away from the light, which comes from the upper left.
  float shade = 0.45f;
  /// For a `MeshRenderer`: its other shapes, each as a scale of this one.
  std::vector<Vector3> blendScales;

  static void Describe(ClassTable& table);
  // As triangles, with `Corner::pixel` in parts of the picture.
  void AddFace(Mesh& mesh) const;
  void AddEdge(Mesh& mesh) const;

 private:
  /// Against the clock from the right, and back to its beginning.
  std::vector<Vector2> Outline() const;
  void AddBand(Mesh& mesh) const;
};

/// A solid with a sprite on its face and another round its edge. What faces away is not drawn.
class SolidSprite : public Renderer {
 public:
  SolidSprite() { oneSided = true; }
  static void Describe(ClassTable& table);

  std::shared_ptr<Solid> solid;
  std::shared_ptr<SpriteCollection> collection;
  /// Names in the collection; either may be empty.
  std::string face, edge;

  Bounds LocalBounds() override;

 protected:
  void AddTo(DrawQueue& queue, DrawItem item) override;

 private:
  struct Side {
    std::string sprite;
    Texture* sheet = nullptr;
    Mesh mesh;
  };
  void Build(Side& side, const std::string& sprite, void (Solid::*add)(Mesh&) const);

  std::shared_ptr<Solid> builtSolid;
  std::shared_ptr<SpriteCollection> builtFrom;
  Side builtFace, builtEdge;
};

}  // namespace Velmora
