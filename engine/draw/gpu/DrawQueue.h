#pragma once
#include <functional>
#include <span>

#include "engine/draw/View.h"
#include "engine/draw/gpu/ClipArea.h"
#include "engine/draw/meshes/Mesh.h"

namespace Velmora {

/// What is in front of what, within a camera: sorting layer, then order, then the material's queue; then the
/// nearer; then the later added.
struct DrawOrder {
  std::int16_t order = 0, queue = 0;
  std::int8_t layer = 0;
  /// From `DrawQueue::AddGroup`; 0: none.
  std::uint16_t group = 0;
};

/// Something that wants to be seen in this frame.
struct DrawItem {
  const Mesh* mesh;
  const Placement* place;
  Texture* texture;
  Shading shading = Shading::Plain;
  Ink ink;
  std::uint8_t cutoff = 255;
  std::uint8_t layer = 0;
  DrawOrder order;
  const ColorGradient* gradient = nullptr;
  /// Only the triangles whose corners a camera sees against the clock.
  bool oneSided = false;
  /// Blurs it so many of its own units up and down, as if it rushed by.
  float smear = 0;
};

/// Whoever is visible adds itself, each frame anew; nothing registers. `Draw` sorts for each camera and sends
/// as few batches as the order allows.
class DrawQueue {
 public:
  void Clear();
  /// The item is copied as it is now; only its texture must live until the frame is drawn.
  void Add(const DrawItem& item);
  /// What is added from now on takes the places of things added before, from this number on, for the cameras
  /// that are still to draw.
  void Replace(std::size_t number) { replaced = number; }
  /// A group is sorted among others as one thing that stands at `position`; its own things only among each
  /// other. They show only within `clip`, if there is one.
  std::uint16_t AddGroup(DrawOrder order, Vector3 position, std::optional<ClipArea> clip = {});
  /// Puts what the views see on the screen, by their depth. `beforeView` gets the view's index and may still
  /// replace things for it.
  void Draw(Gpu& gpu, std::span<const View> views, const std::function<void(std::size_t)>& beforeView = {});
  std::size_t Count() const { return things.size(); }

 private:
  /// Room that is kept from frame to frame.
  template <class T>
  struct Pile {
    std::vector<T> room;
    std::uint32_t used = 0;
    T* Add(std::size_t count) {
      if (used + count > room.size()) room.resize(std::max(2 * room.size(), used + count));
      used += std::uint32_t(count);
      return room.data() + used - count;
    }
    std::span<const T> All() const { return {room.data(), used}; }
  };
  struct Thing {
    Texture* texture;
    std::uint64_t rank;  ///< what it is sorted by, without its distance
    Vector3 position;
    std::uint16_t group;
    Shading shading;
    std::uint8_t layer;
    std::int8_t side;  ///< 0: both are seen; -1: the other one, because it is mirrored
    std::uint32_t firstCorner, endCorner, firstIndex, indexCount;
    std::uint32_t next;  ///< the one behind it in its batch
  };
  struct Group {
    std::uint64_t rank;
    std::uint16_t group;
    Vector3 position;
    std::optional<ClipArea> clip;
    std::vector<std::uint32_t> inside;
  };
  /// A thing, or a group, marked by the highest bit.
  struct Entry {
    std::uint64_t key;
    std::uint32_t what;
  };
  struct Box {
    float left, bottom, right, top;
    bool Overlaps(const Box& o) const {
      return left < o.right && right > o.left && bottom < o.top && top > o.bottom;
    }
  };
  struct OpenBatch {
    Texture* texture;
    Shading shading;
    std::uint32_t first, last, indexCount;
    Box box;
  };

  void Clip(Thing& thing, const ClipArea& clip);
  void Smear(Thing& thing, Vector3 reach);
  void DrawSeen(const View& view);
  void Sort();
  void PutInBatch(const View& view, std::uint32_t what);
  Box BoxOf(const View& view, const Thing& thing) const;
  void CloseBatches(const View& view);
  std::uint32_t* CopyFronts(const View& view, const Thing& thing, std::uint32_t* to) const;

  std::vector<Thing> things;
  Pile<Corner> corners;
  Pile<std::uint32_t> triangles;  // of all things
  Pile<std::uint32_t> indices;    // of what the cameras see, in its order
  std::vector<Group> groups;
  std::vector<Entry> entries, sorted;
  std::vector<OpenBatch> open;
  std::size_t replaced = SIZE_MAX;
  bool mixed = false;
  DrawnFrame frame;
};

}  // namespace Velmora
