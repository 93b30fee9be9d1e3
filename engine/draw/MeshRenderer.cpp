/*
 * Queues a mesh that renderers may share, and makes a private copy for code that wants to change
 * it.
 */
#include "engine/draw/MeshRenderer.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {

void MeshRenderer::Describe(ClassTable& table) {
  Renderer::Describe(table);
  table.Fields<&MeshRenderer::mesh, &MeshRenderer::texture>();
}

std::shared_ptr<Mesh> MeshRenderer::OwnMesh() {
  // Copies again only if another mesh was assigned since the last copy.
  if (!mesh || mesh != own) own = mesh = mesh ? std::make_shared<Mesh>(*mesh) : std::make_shared<Mesh>();
  return mesh;
}

Bounds MeshRenderer::LocalBounds() { return mesh ? mesh->Box() : Bounds(); }

void MeshRenderer::AddTo(DrawQueue& queue, DrawItem item) {
  if (!mesh) return;
  item.mesh = mesh.get();
  // A texture from the material is already in the item and goes first.
  if (!item.texture) item.texture = texture.get();
  queue.Add(item);
}

}  // namespace Velmora
