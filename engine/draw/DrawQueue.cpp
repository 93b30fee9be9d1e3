/*
 * Turns the items and groups of a frame into one DrawnFrame. For each view, taken by depth, the
 * items on its layers and the groups get a sortable 64-bit key; in that order corners are written
 * in world coordinates and items join open batches, whose indices follow once their sizes are
 * known. Entries, pieces and open batches are scratch that is refilled for each view, while
 * corners, indices and batches pile up in the frame until all views are done.
 */
#include "engine/draw/DrawQueue.h"

#include <limits>

namespace Velmora {
namespace {

// Marks an entry as a group; the other 31 bits are its place in `groups`, or in `items` when the
// mark is absent.
constexpr std::uint32_t GROUP = 1u << 31;
// Ends the chain of pieces in a batch.
constexpr std::uint32_t NONE = ~0u;
/// Things nearer to each other than this, in parts of a unit, count as equally far away: adding up the places
/// of parents leaves tiny differences.
constexpr float STEPS_A_UNIT = 128;
/// So many batches back a thing may join one of its kind, when nothing between lies over it.
constexpr std::size_t LOOK_BACK = 12;

// From the top: 8 bits of layer, 16 of order, 16 of queue, 24 of nearness. The offsets make signed
// numbers sort as unsigned ones. Nearer things get greater keys and are drawn later: distance 10
// gives 8388608 - 1280 = 8387328, distance 5 gives 8387968.
std::uint64_t KeyOf(DrawOrder order, float distance) {
  // Keeps nearness between 388608 and 16388608, which fits its 24 bits; more would spill into the
  // queue's bits.
  const float steps = std::clamp(distance * STEPS_A_UNIT, -8e6f, 8e6f);
  const std::uint64_t nearness = std::uint64_t(8'388'608 - std::lround(steps));
  return std::uint64_t(order.layer + 128) << 56 | std::uint64_t(order.order + 32768) << 40 |
         std::uint64_t(order.queue + 32768) << 24 | nearness;
}

void WriteCorners(const DrawItem& item, Corner* to) {
  const Placement& place = *item.place;
  // A placement that neither turns nor scales needs just an addition for each corner.
  const bool flat =
      place.right == Vector3::Right() && place.up == Vector3::Up() && place.forward == Vector3::Forward();
  for (const Corner& corner : item.mesh->corners) {
    *to = corner;
    to->position = flat ? place.origin + corner.position : place.Point(corner.position);
    ++to;
  }
  Corner* const from = to - item.mesh->corners.size();
  if (item.ink != Ink()) {
    for (Corner* corner = from; corner != to; ++corner) corner->ink = corner->ink * item.ink;
  }
  if (item.shading == Shading::Cutoff) {
    for (Corner* corner = from; corner != to; ++corner) corner->cutoff = item.cutoff;
  }
}

}  // namespace

void DrawQueue::Clear() {
  items.clear();
  groups.clear();
}

// Numbers start at 1, so that 0 can mean no group; whoever looks one up subtracts 1. Sixteen bits
// allow for 65535 groups between two clears.
std::uint16_t DrawQueue::AddGroup(DrawOrder order, Vector3 position) {
  groups.push_back({order, position, {}});
  return std::uint16_t(groups.size());
}

void DrawQueue::Draw(Gpu& gpu, std::span<const View> views,
                     const std::function<void(std::size_t)>& beforeView) {
  frame.Clear();
  std::vector<const View*> byDepth;
  for (const View& view : views) byDepth.push_back(&view);
  // The views lie in one array, so comparing addresses keeps the caller's order at equal depth.
  std::sort(byDepth.begin(), byDepth.end(),
            [](const View* a, const View* b) { return std::pair(a->depth, a) < std::pair(b->depth, b); });
  for (const View* view : byDepth) {
    // Must come before DrawSeen, which reads the items that the callback may change. The index is
    // the place in `views`, not the place by depth.
    if (beforeView) beforeView(std::size_t(view - views.data()));
    DrawSeen(*view);
  }
  gpu.Draw(frame);
}

void DrawQueue::DrawSeen(const View& view) {
  entries.clear();
  pieces.clear();
  mixed = false;
  const DrawItem* first = nullptr;
  const auto distanceOf = [&](Vector3 position) {
    return Dot(position - view.place.origin, view.place.forward);
  };
  for (std::uint32_t i = 0; i < items.size(); ++i) {
    const DrawItem& item = items[i];
    if (!(view.layers >> item.layer & 1)) continue;
    if (!first) first = &item;
    // While everything seen shares one texture and shading, each item joins the same batch, and
    // PutInBatch can skip measuring.
    mixed |= item.texture != first->texture || item.shading != first->shading;
    entries.push_back({KeyOf(item.order, distanceOf(item.place->origin)), i});
  }
  for (std::uint32_t i = 0; i < groups.size(); ++i) {
    groups[i].inside.clear();
    entries.push_back({KeyOf(groups[i].order, distanceOf(groups[i].position)), i | GROUP});
  }
  Sort();

  DrawnFrame::View& seen = frame.views.emplace_back();
  view.Matrix(seen.matrix);
  seen.area = view.clip.value_or(Rect{0, 0, view.screen.x, view.screen.y});
  seen.background = view.background;
  seen.firstBatch = frame.batches.size();
  if (!groups.empty()) {
    // The entries are sorted already, so each group receives its members in drawing order and
    // needs no sort of its own.
    for (const Entry& entry : entries) {
      const bool isGroup = entry.item & GROUP;
      const DrawOrder& order = isGroup ? groups[entry.item & ~GROUP].order : items[entry.item].order;
      if (order.group) groups[order.group - 1].inside.push_back(entry.item);
    }
  }
  // Members of groups are passed over here; Place reaches them through their group.
  for (const Entry& entry : entries) {
    const bool isGroup = entry.item & GROUP;
    if (!(isGroup ? groups[entry.item & ~GROUP].order : items[entry.item].order).group)
      Place(view, entry.item);
  }
  CloseBatches();
  seen.batchCount = frame.batches.size() - seen.firstBatch;
}

// A radix sort, byte by byte from the lowest. Each pass keeps the order of equal bytes, so equal
// keys stay as they were added, with groups after items.
void DrawQueue::Sort() {
  std::uint64_t all = 0, common = ~0ull;
  for (const Entry& entry : entries) all |= entry.key, common &= entry.key;
  sorted.resize(entries.size());
  for (int shift = 0; shift < 64; shift += 8) {
    if (((all ^ common) >> shift & 255) == 0) continue;  // the same everywhere
    std::array<std::uint32_t, 256> places{};
    for (const Entry& entry : entries) ++places[entry.key >> shift & 255];
    std::uint32_t next = 0;
    // Turns counts into starting places: 2, 0, 3 becomes 0, 2, 2.
    for (std::uint32_t& place : places) next += std::exchange(place, next);
    for (const Entry& entry : entries) sorted[places[entry.key >> shift & 255]++] = entry;
    entries.swap(sorted);
  }
}

// A group is drawn whole at its own turn, with groups inside it by recursion, so nothing from
// outside gets between its members.
void DrawQueue::Place(const View& view, std::uint32_t entry) {
  if (entry & GROUP) {
    for (std::uint32_t inside : groups[entry & ~GROUP].inside) Place(view, inside);
    return;
  }
  const DrawItem& item = items[entry];
  if (item.mesh->corners.empty()) return;
  const std::size_t firstCorner = frame.corners.size();
  frame.corners.resize(firstCorner + item.mesh->corners.size());
  WriteCorners(item, frame.corners.data() + firstCorner);
  PutInBatch(view, item, std::uint32_t(firstCorner));
}

// Finds the item's box as the view sees it, then looks backwards for a batch of its kind. Joining
// an earlier batch means being drawn before the batches after it, which is allowed only if the
// item overlaps none of them.
void DrawQueue::PutInBatch(const View& view, const DrawItem& item, std::uint32_t firstCorner) {
  constexpr float FAR = std::numeric_limits<float>::max();
  float left = FAR, bottom = FAR, right = -FAR, top = -FAR;
  if (mixed) {
    for (std::size_t i = firstCorner; i < frame.corners.size(); ++i) {
      const Vector3 seen = frame.corners[i].position - view.place.origin;
      float x = Dot(seen, view.place.right), y = Dot(seen, view.place.up);
      if (!view.orthographic) {
        const float distance = Dot(seen, view.place.forward);
        if (distance < view.nearest) {
          // Dividing by such a distance gives no usable box, so the item counts as covering
          // everything: it passes no other batch, and later items of another kind can't pass it.
          left = bottom = -FAR, right = top = FAR;
          break;
        }
        x /= distance, y /= distance;
      }
      left = std::min(left, x), right = std::max(right, x);
      bottom = std::min(bottom, y), top = std::max(top, y);
    }
  }

  OpenBatch* mine = nullptr;
  for (std::size_t back = 1; back <= std::min(open.size(), LOOK_BACK); ++back) {
    OpenBatch& batch = open[open.size() - back];
    // Tested before the overlap, because an item may lie over its own batch: it is added at the
    // end and still drawn last there.
    if (batch.texture == item.texture && batch.shading == item.shading) {
      mine = &batch;
      break;
    }
    if (left < batch.right && right > batch.left && bottom < batch.top && top > batch.bottom) break;
  }
  const std::uint32_t piece = std::uint32_t(pieces.size());
  pieces.push_back({item.mesh, firstCorner, NONE});
  if (mine) {
    pieces[mine->last].next = piece;
  } else {
    open.push_back({item.texture, item.shading, piece, piece, 0, FAR, FAR, -FAR, -FAR});
    mine = &open.back();
  }
  mine->last = piece;
  mine->left = std::min(mine->left, left), mine->right = std::max(mine->right, right);
  mine->bottom = std::min(mine->bottom, bottom), mine->top = std::max(mine->top, top);
  const std::size_t triangles = item.mesh->triangles.size();
  // Must match what CloseBatches writes. Without triangles, four corners make a quad of six
  // indices: 8 corners count 12, and 6 corners count 6, with two left over.
  mine->indexCount += std::uint32_t(triangles ? triangles : item.mesh->corners.size() / 4 * 6);
}

void DrawQueue::CloseBatches() {
  for (const OpenBatch& batch : open) {
    const std::size_t firstIndex = frame.indices.size();
    frame.indices.resize(firstIndex + batch.indexCount);
    std::uint32_t* to = frame.indices.data() + firstIndex;
    for (std::uint32_t piece = batch.first; piece != NONE; piece = pieces[piece].next) {
      const std::uint32_t start = pieces[piece].firstCorner;
      const Mesh& mesh = *pieces[piece].mesh;
      for (std::uint32_t corner : mesh.triangles) *to++ = start + corner;
      if (!mesh.triangles.empty()) continue;
      for (std::uint32_t quad = start; quad + 3 < start + mesh.corners.size(); quad += 4) {
        // Two triangles that share the edge between corners 1 and 2.
        for (std::uint32_t corner : {0, 1, 2, 2, 1, 3}) *to++ = quad + corner;
      }
    }
    frame.batches.push_back({batch.texture, batch.shading, std::uint32_t(firstIndex), batch.indexCount});
  }
  // The next view must open batches of its own, since each view draws one unbroken range of them.
  open.clear();
}

}  // namespace Velmora
