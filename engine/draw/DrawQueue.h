#pragma once
#include <functional>
#include <span>

#include "engine/draw/Mesh.h"
#include "engine/draw/View.h"

namespace Velmora {

/// What is in front of what, within a camera: sorting layer, then order, then the material's queue; then the
/// nearer; then the later added.
struct DrawOrder {
  std::int16_t order = 0, queue = 0;
  std::int8_t layer = 0;
  /// From `DrawQueue::AddGroup`; 0: none.
  std::uint16_t group = 0;
};

/// Something that wants to be seen in this frame. Mesh, placement and picture stay where they are until the
/// frame is drawn.
struct DrawItem {
  const Mesh* mesh;
  const Placement* place;
  Texture* texture;
  Shading shading = Shading::Plain;
  Ink ink;
  std::uint8_t cutoff = 255;
  std::uint8_t layer = 0;
  DrawOrder order;
};

/// Whoever is visible adds itself, each frame anew; nothing registers. `Draw` sorts for each camera and sends
/// as few batches as the order allows.
class DrawQueue {
 public:
  void Clear();
  void Add(const DrawItem& item) { items.push_back(item); }
  /// A group is sorted among others as one thing that stands at `position`; its own things only among each
  /// other.
  std::uint16_t AddGroup(DrawOrder order, Vector3 position);
  /// Puts what the views see on the screen, by their depth. `beforeView` may still change meshes for the view
  /// of that index.
  void Draw(Gpu& gpu, std::span<const View> views, const std::function<void(std::size_t)>& beforeView = {});
  std::size_t Count() const { return items.size(); }

 private:
  struct Entry {
    std::uint64_t key;
    std::uint32_t item;
  };
  struct Group {
    DrawOrder order;
    Vector3 position;
    std::vector<std::uint32_t> inside;
  };
  /// Where an item's corners stand in the frame, and the item behind it in its batch.
  struct Piece {
    const Mesh* mesh;
    std::uint32_t firstCorner, next;
  };
  struct OpenBatch {
    Texture* texture;
    Shading shading;
    std::uint32_t first, last, indexCount;
    float left, bottom, right, top;
  };

  void DrawSeen(const View& view);
  void Sort();
  void Place(const View& view, std::uint32_t entry);
  void PutInBatch(const View& view, const DrawItem& item, std::uint32_t firstCorner);
  void CloseBatches();

  std::vector<DrawItem> items;
  std::vector<Group> groups;
  std::vector<Entry> entries, sorted;
  std::vector<Piece> pieces;
  std::vector<OpenBatch> open;
  bool mixed = false;
  DrawnFrame frame;
};

}  // namespace Velmora
