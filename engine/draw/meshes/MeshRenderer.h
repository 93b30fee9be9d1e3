#pragma once
#include "engine/draw/Renderer.h"

namespace Velmora {

/// In templates the path of a data asset, a `Solid`; each of its sides shows the whole picture.
template <>
struct FieldType<std::shared_ptr<Mesh>> : PlainField<std::shared_ptr<Mesh>> {
  static void Read(std::shared_ptr<Mesh>& field, const Json& json, FieldContext& context);
};

/// Shows a shape of triangles: ribbons, wedges, what code draws itself.
class MeshRenderer : public Renderer {
 public:
  static void Describe(ClassTable& table);

  /// May be shared. Changes show at once.
  std::shared_ptr<Mesh> mesh;
  std::shared_ptr<Texture> texture;
  /// How much of each of the mesh's blend shapes shows, from 0 to 100.
  std::vector<float> blendWeights;

  /// This renderer's own mesh, copied when others share it; for changing it.
  std::shared_ptr<Mesh> OwnMesh();
  Bounds LocalBounds() override;

 protected:
  void AddTo(DrawQueue& queue, DrawItem item) override;

 private:
  const Mesh& Blended();

  std::shared_ptr<Mesh> own;
  Mesh blended;
};

}  // namespace Velmora
