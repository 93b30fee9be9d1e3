/*
 * Draws a mesh set by code or a template, with its blend shapes mixed in on the way to the queue.
 * A template's mesh is built from a `Solid`, whose blend scales become offsets for each corner.
 * `AddTo` hands on the mesh itself or a mixed copy kept in this renderer, so a shared mesh stays
 * as it is.
 */
#include "engine/draw/meshes/MeshRenderer.h"

#include "engine/draw/meshes/Solid.h"
#include "engine/scene/ClassTable.h"

namespace Velmora {

void FieldType<std::shared_ptr<Mesh>>::Read(std::shared_ptr<Mesh>& field, const Json& json,
                                            FieldContext& context) {
  std::shared_ptr<Solid> solid;
  FieldType<std::shared_ptr<Solid>>::Read(solid, json, context);
  field = solid ? std::make_shared<Mesh>() : nullptr;
  if (!solid) return;
  solid->AddEdge(*field);
  solid->AddFace(*field);
  field->pixelsInParts = true;
  // Comes after edge and face, so that each shape has an offset for every corner. With a y scale
  // of 0.1, a corner at y 50 gets -45.
  for (const Vector3 scale : solid->blendScales) {
    std::vector<Vector3>& shape = field->blendShapes.emplace_back();
    for (const Corner& corner : field->corners) shape.push_back(corner.position * scale - corner.position);
  }
}

void MeshRenderer::Describe(ClassTable& table) {
  Renderer::Describe(table);
  table.Fields<&MeshRenderer::mesh, &MeshRenderer::texture, &MeshRenderer::blendWeights>();
}

std::shared_ptr<Mesh> MeshRenderer::OwnMesh() {
  // Any mesh but `own` is copied, even if nobody else holds it; without one, an empty mesh begins.
  if (!mesh || mesh != own) own = mesh = mesh ? std::make_shared<Mesh>(*mesh) : std::make_shared<Mesh>();
  return mesh;
}

Bounds MeshRenderer::LocalBounds() { return mesh ? mesh->Box() : Bounds(); }

const Mesh& MeshRenderer::Blended() {
  const std::size_t count = std::min(blendWeights.size(), mesh->blendShapes.size());
  if (count == 0) return *mesh;
  // Starts from the unmixed corners each time, or the weights would add up from call to call. A
  // weight of 50 adds half of each offset.
  blended = *mesh;
  for (std::size_t i = 0; i < count; ++i) {
    const std::vector<Vector3>& shape = mesh->blendShapes[i];
    for (std::size_t c = 0; c < std::min(shape.size(), blended.corners.size()); ++c) {
      blended.corners[c].position += shape[c] * (blendWeights[i] / 100);
    }
  }
  return blended;
}

void MeshRenderer::AddTo(DrawQueue& queue, DrawItem item) {
  if (!mesh) return;
  item.mesh = &Blended();
  if (!item.texture) item.texture = texture.get();
  queue.Add(item);
}

}  // namespace Velmora
