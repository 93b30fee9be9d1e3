/*
 * Turns the things of a frame into few batches of triangles. Add moves each mesh into the world
 * and appends its corners and indices to shared piles. Draw takes the views by depth; for each,
 * DrawSeen makes and sorts keys, PutInBatch chains things that can be drawn together, and
 * CloseBatches writes their indices in a row. Corners are shared by the views, while indices are
 * written for each view anew. A group must be added before the things in it, because Add looks up
 * its clip.
 */
#include "engine/draw/gpu/DrawQueue.h"

#include <limits>
#include <numeric>

namespace Velmora {
namespace {

constexpr std::uint32_t GROUP = 1u << 31;
// Ends the chain of things in a batch.
constexpr std::uint32_t NONE = ~0u;
constexpr float FAR = std::numeric_limits<float>::max();
/// Things nearer to each other than this, in parts of a unit, count as equally far away: adding up the places
/// of parents leaves tiny differences.
constexpr float STEPS_A_UNIT = 128;
/// So many batches back a thing may join one of its kind, when nothing between lies over it.
constexpr std::size_t LOOK_BACK = 12;

/// What is drawn later has the larger key. From the top: layer (8 bits), order (16), queue (16), nearness
/// (24).
std::uint64_t RankOf(const DrawOrder& order) {
  // Adding half the range makes negative values sort below 0: layer -1 becomes 127, layer 0
  // becomes 128. The lowest 24 bits stay 0 for Nearness.
  return std::uint64_t(order.layer + 128) << 56 | std::uint64_t(order.order + 32768) << 40 |
         std::uint64_t(order.queue + 32768) << 24;
}

// Nearer things get larger numbers and so are drawn later: distance 10 gives 8388608 - 1280 =
// 8387328, distance 12 gives 8387072. The clamp keeps the result positive and within 24 bits, or
// it would spill into the queue's bits.
std::uint64_t Nearness(float distance) {
  const float steps = std::clamp(distance * STEPS_A_UNIT, -8e6f, 8e6f);
  return std::uint64_t(std::int32_t(8'388'608.5f - steps));
}

}  // namespace

void DrawQueue::Clear() {
  things.clear();
  groups.clear();
  corners.used = triangles.used = 0;
  replaced = SIZE_MAX;
}

void DrawQueue::Add(const DrawItem& item) {
  // A replaced thing still gets new corners and indices at the end of the piles. The old ones must
  // stay, as batches of cameras that were handled before point to them.
  Thing& thing = replaced < things.size() ? things[replaced++] : things.emplace_back();
  thing.texture = item.texture;
  thing.rank = RankOf(item.order);
  thing.position = item.place->origin;
  thing.group = item.order.group;
  thing.shading = item.shading;
  thing.layer = item.layer;

  const Placement& place = *item.place;
  // In a mirrored placement right x up points against forward and the triangles turn the other way
  // round; -1 makes CopyFronts turn its test as well.
  thing.side = !item.oneSided ? 0 : Dot(Cross(place.right, place.up), place.forward) < 0 ? -1 : 1;
  const std::size_t count = item.mesh->corners.size();
  thing.firstCorner = corners.used;
  // The pile's room may move when it grows, so this pointer holds only until the next Add to the
  // same pile.
  Corner* to = corners.Add(count);
  for (const Corner& corner : item.mesh->corners) {
    *to = corner;
    to++->position = place.Point(corner.position);
  }
  thing.endCorner = corners.used;
  const std::span<Corner> placed(to - count, count);
  if (item.ink != Ink()) {
    for (Corner& corner : placed) corner.ink = corner.ink * item.ink;
  }
  if (item.mesh->pixelsInParts && item.texture) {
    for (Corner& corner : placed) corner.pixel = PixelAt(*item.texture, corner.pixel);
  }
  if (item.gradient) item.gradient->Tint(*item.mesh, placed);
  if (item.shading == Shading::Cutoff) {
    for (Corner& corner : placed) corner.cutoff = item.cutoff;
  }

  const std::vector<std::uint32_t>& own = item.mesh->triangles;
  thing.firstIndex = triangles.used;
  // A mesh without triangles of its own is read as quads of four corners: 8 corners give 2 quads
  // and 12 indices.
  thing.indexCount = std::uint32_t(own.empty() ? count / 4 * 6 : own.size());
  std::uint32_t* index = triangles.Add(thing.indexCount);
  for (const std::uint32_t corner : own) *index++ = thing.firstCorner + corner;
  for (std::uint32_t quad = thing.firstCorner; own.empty() && quad + 3 < thing.endCorner; quad += 4) {
    for (const std::uint32_t corner : {0, 1, 2, 2, 1, 3}) *index++ = quad + corner;
  }
  // Before the clipping, so that the blurred copies are cut off as well.
  if (item.smear > 0) Smear(thing, place.up * item.smear);
  // Walks outward through the enclosing groups, as a thing shows only where all their clips let
  // it.
  for (std::uint16_t group = thing.group; group; group = groups[group - 1].group) {
    if (const auto& clip = groups[group - 1].clip) Clip(thing, *clip);
  }
}

/// Several faint copies, the middle one on top: unlike a shader's, they take in no neighbours on the sheet.
void DrawQueue::Smear(Thing& thing, Vector3 reach) {
  constexpr float PLACES[] = {-1, 1, -0.75f, 0.75f, -0.5f, 0.5f, -0.25f, 0.25f, 0};
  constexpr Ink FAINT{72, 72, 72, 72};
  // A copy, since thing is rewritten below while the original's ranges are still being read.
  const Thing sharp = thing;
  thing.firstCorner = corners.used;
  thing.firstIndex = triangles.used;
  for (const float place : PLACES) {
    // Indices count from the start of the pile, so each copy's must be moved: for 4 corners at 100
    // with the pile ending at 104, the first copy adds 4, the second 8.
    const std::uint32_t shift = corners.used - sharp.firstCorner;
    Corner* corner = corners.Add(sharp.endCorner - sharp.firstCorner);
    for (std::uint32_t i = sharp.firstCorner; i < sharp.endCorner; ++i, ++corner) {
      *corner = corners.room[i];
      corner->position = corner->position + reach * place;
      corner->ink = corner->ink * FAINT;
    }
    std::uint32_t* index = triangles.Add(sharp.indexCount);
    for (std::uint32_t i = 0; i < sharp.indexCount; ++i)
      *index++ = triangles.room[sharp.firstIndex + i] + shift;
  }
  thing.endCorner = corners.used;
  thing.indexCount = triangles.used - thing.firstIndex;
}

void DrawQueue::Clip(Thing& thing, const ClipArea& clip) {
  const std::span<const Corner> own =
      corners.All().subspan(thing.firstCorner, thing.endCorner - thing.firstCorner);
  // A thing that lies wholly inside keeps its corners and its place in the piles.
  if (std::ranges::all_of(own, [&clip](const Corner& corner) { return clip.Contains(corner.position); }))
    return;
  // Cut wants three corners for each triangle, so shared ones are written out: a quad's 4 corners
  // become 6.
  std::vector<Corner> shown;
  for (const std::uint32_t corner : triangles.All().subspan(thing.firstIndex, thing.indexCount))
    shown.push_back(corners.room[corner]);
  shown = clip.Cut(shown);
  thing.firstCorner = corners.used;
  thing.firstIndex = triangles.used;
  // When nothing is left this is 0, and DrawSeen passes the thing over.
  thing.indexCount = std::uint32_t(shown.size());
  std::ranges::copy(shown, corners.Add(shown.size()));
  thing.endCorner = corners.used;
  std::uint32_t* const index = triangles.Add(shown.size());
  std::iota(index, index + shown.size(), thing.firstCorner);
}

std::uint16_t DrawQueue::AddGroup(DrawOrder order, Vector3 position, std::optional<ClipArea> clip) {
  groups.push_back({RankOf(order), order.group, position, clip, {}});
  // The index plus one, so that 0 can mean no group.
  return std::uint16_t(groups.size());
}

void DrawQueue::Draw(Gpu& gpu, std::span<const View> views,
                     const std::function<void(std::size_t)>& beforeView) {
  indices.used = 0;
  frame.batches.clear();
  frame.views.clear();
  std::vector<const View*> byDepth;
  for (const View& view : views) byDepth.push_back(&view);
  // The address breaks ties, so views of equal depth keep the order in which they were given.
  std::sort(byDepth.begin(), byDepth.end(),
            [](const View* a, const View* b) { return std::pair(a->depth, a) < std::pair(b->depth, b); });
  for (const View* view : byDepth) {
    // Runs before the view's things are gathered, so that what it replaces is already seen by this
    // view.
    if (beforeView) beforeView(std::size_t(view - views.data()));
    DrawSeen(*view);
  }
  // Taken only after the last view, because the piles may have moved while they grew.
  frame.corners = corners.All();
  frame.indices = indices.All();
  gpu.Draw(frame);
}

void DrawQueue::DrawSeen(const View& view) {
  entries.clear();
  mixed = false;
  const Thing* first = nullptr;
  const auto nearnessOf = [&](Vector3 position) {
    return Nearness(Dot(position - view.place.origin, view.place.forward));
  };
  for (std::uint32_t i = 0; i < things.size(); ++i) {
    const Thing& thing = things[i];
    if (!(view.layers >> thing.layer & 1) || thing.indexCount == 0) continue;
    if (!first) first = &thing;
    // When texture and shading are the same throughout, everything fits one batch and PutInBatch
    // needs no boxes.
    mixed |= thing.texture != first->texture || thing.shading != first->shading;
    entries.push_back({thing.rank | nearnessOf(thing.position), i});
  }
  for (std::uint32_t i = 0; i < groups.size(); ++i) {
    groups[i].inside.clear();
    entries.push_back({groups[i].rank | nearnessOf(groups[i].position), i | GROUP});
  }
  Sort();

  DrawnFrame::View& seen = frame.views.emplace_back();
  view.Matrix(seen.matrix);
  seen.area = view.clip.value_or(Rect{0, 0, view.screen.x, view.screen.y});
  seen.background = view.background;
  seen.firstBatch = frame.batches.size();
  const auto groupOf = [this](const Entry& entry) {
    return entry.what & GROUP ? groups[entry.what & ~GROUP].group : things[entry.what].group;
  };
  // The entries are sorted by now, so what is inside each group comes out in drawing order too.
  if (!groups.empty()) {
    for (const Entry& entry : entries) {
      if (const std::uint16_t group = groupOf(entry)) groups[group - 1].inside.push_back(entry.what);
    }
  }
  // Things in a group are left out here; PutInBatch reaches them through the group, at the group's
  // place in the order.
  for (const Entry& entry : entries) {
    if (groups.empty() || !groupOf(entry)) PutInBatch(view, entry.what);
  }
  // Has to happen before the next view, which chains the same things anew through Thing::next.
  CloseBatches(view);
  seen.batchCount = frame.batches.size() - seen.firstBatch;
}

// Sorts by one byte at a time, from the lowest up. Each pass keeps the order of equal bytes, so
// entries with equal keys stay as they were added, with groups after things.
void DrawQueue::Sort() {
  std::uint64_t all = 0, common = ~0ull;
  for (const Entry& entry : entries) all |= entry.key, common &= entry.key;
  sorted.resize(entries.size());
  for (int shift = 0; shift < 64; shift += 8) {
    if (((all ^ common) >> shift & 255) == 0) continue;  // the same everywhere
    std::array<std::uint32_t, 256> places{};
    for (const Entry& entry : entries) ++places[entry.key >> shift & 255];
    std::uint32_t next = 0;
    // Turns the counts into the places where each byte's entries begin: 3, 0, 2 become 0, 3, 3.
    for (std::uint32_t& place : places) next += std::exchange(place, next);
    for (const Entry& entry : entries) sorted[places[entry.key >> shift & 255]++] = entry;
    entries.swap(sorted);
  }
}

/// Only needed to tell whether things lie over each other.
DrawQueue::Box DrawQueue::BoxOf(const View& view, const Thing& thing) const {
  Box box{FAR, FAR, -FAR, -FAR};
  for (std::uint32_t i = thing.firstCorner; i < thing.endCorner; ++i) {
    const Vector3 seen = corners.room[i].position - view.place.origin;
    float x = Dot(seen, view.place.right), y = Dot(seen, view.place.up);
    if (!view.orthographic) {
      const float distance = Dot(seen, view.place.forward);
      // Dividing by so small or negative a distance would give a wrong box; one that covers
      // everything keeps the order intact.
      if (distance < view.nearest) return {-FAR, -FAR, FAR, FAR};
      x /= distance, y /= distance;
    }
    box.left = std::min(box.left, x), box.right = std::max(box.right, x);
    box.bottom = std::min(box.bottom, y), box.top = std::max(box.top, y);
  }
  return box;
}

void DrawQueue::PutInBatch(const View& view, std::uint32_t what) {
  if (what & GROUP) {
    for (std::uint32_t inside : groups[what & ~GROUP].inside) PutInBatch(view, inside);
    return;
  }
  Thing& thing = things[what];
  thing.next = NONE;
  const Box box = mixed ? BoxOf(view, thing) : Box{};
  // What waits above or below the screen costs no call.
  if (view.orthographic && (box.bottom > view.height / 2 || box.top < -view.height / 2)) return;
  OpenBatch* mine = nullptr;
  // Joining an earlier batch draws the thing before all batches behind that one, so it must
  // overlap none of them. With batches A and B open, another thing like A joins A if it is clear
  // of B; otherwise it opens a third.
  for (std::size_t back = 1; back <= std::min(open.size(), LOOK_BACK); ++back) {
    OpenBatch& batch = open[open.size() - back];
    if (batch.texture == thing.texture && batch.shading == thing.shading) {
      mine = &batch;
      break;
    }
    if (box.Overlaps(batch.box)) break;
  }
  if (!mine) {
    open.push_back({thing.texture, thing.shading, what, what, thing.indexCount, box});
    return;
  }
  things[mine->last].next = what;
  mine->last = what;
  mine->indexCount += thing.indexCount;
  Box& all = mine->box;
  all = {std::min(all.left, box.left), std::min(all.bottom, box.bottom), std::max(all.right, box.right),
         std::max(all.top, box.top)};
}

void DrawQueue::CloseBatches(const View& view) {
  for (const OpenBatch& batch : open) {
    const std::uint32_t first = indices.used;
    // Takes room for all triangles; CopyFronts may write fewer, so used is set back to the real
    // end afterwards.
    std::uint32_t* to = indices.Add(batch.indexCount);
    for (std::uint32_t what = batch.first; what != NONE; what = things[what].next) {
      const Thing& thing = things[what];
      to = thing.side ? CopyFronts(view, thing, to)
                      : std::copy_n(triangles.room.data() + thing.firstIndex, thing.indexCount, to);
    }
    indices.used = std::uint32_t(to - indices.room.data());
    // A batch whose triangles were all turned away is dropped.
    if (indices.used > first)
      frame.batches.push_back({batch.texture, batch.shading, first, indices.used - first});
  }
  open.clear();
}

std::uint32_t* DrawQueue::CopyFronts(const View& view, const Thing& thing, std::uint32_t* to) const {
  const std::uint32_t* triangle = triangles.room.data() + thing.firstIndex;
  for (const std::uint32_t* end = triangle + thing.indexCount; end - triangle >= 3; triangle += 3) {
    const auto at = [&](int corner) { return corners.room[triangle[corner]].position; };
    // Orthographic sight is the same everywhere; in perspective it depends on where the triangle
    // stands.
    const Vector3 sight = view.orthographic ? view.place.forward : at(0) - view.place.origin;
    // Corners (0, 0), (1, 0), (0, 1) have their cross product along +z, so a camera looking along
    // +z keeps them. Triangles seen exactly from the edge give 0 and are left out.
    if (Dot(Cross(at(1) - at(0), at(2) - at(0)), sight) * thing.side > 0) to = std::copy_n(triangle, 3, to);
  }
  return to;
}

}  // namespace Velmora
