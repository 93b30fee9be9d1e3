/*
 * Turns a few measures into triangles and draws them with sprites from a collection. `Outline`
 * walks once round the shape; `AddFace` fills that walk at the top and `AddEdge` raises a wall
 * along it, while a band has only a face. Both append to a mesh and leave `Corner::pixel` in parts
 * of the picture. `SolidSprite` keeps one mesh for each side, turns those parts into places on the
 * sprite's sheet, and builds again only when its solid, collection or a sprite name changes.
 */
#include "engine/draw/meshes/Solid.h"

#include <numbers>

#include "engine/scene/ClassTable.h"
#include "engine/world/Log.h"

namespace Velmora {
namespace {

constexpr int MIN_SEGMENTS = 4, MAX_SEGMENTS = 1024;
constexpr Vector3 TO_LIGHT{-0.94f, 0.34f};

Vector2 OnCircle(float turns) {
  const float angle = turns * 2 * std::numbers::pi_v<float>;
  return {std::cos(angle), std::sin(angle)};
}

/// Lower left, lower right, upper left, upper right.
void AddQuad(Mesh& mesh, std::initializer_list<Corner> corners) {
  // The indices count from the corners already there, so they must be added before the new corners
  // are.
  for (const std::uint32_t corner : {0, 1, 2, 2, 1, 3})
    mesh.triangles.push_back(std::uint32_t(mesh.corners.size()) + corner);
  mesh.corners.insert(mesh.corners.end(), corners);
}

}  // namespace

void Solid::Describe(ClassTable& table) {
  table.Fields<&Solid::kind, &Solid::size, &Solid::cornerRadius, &Solid::bandWidth, &Solid::segments,
               &Solid::edgeRepeats, &Solid::shade, &Solid::blendScales>();
}

std::vector<Vector2> Solid::Outline() const {
  const Vector2 half = size.XY() / 2;
  // Pieces for each quarter, rounded down: 30 segments give 7, so 28 in all. A quad needs just its
  // four corners.
  const int steps = kind == Kind::Quad ? 0 : std::clamp(segments, MIN_SEGMENTS, MAX_SEGMENTS) / 4;
  // A radius over half the width or depth would make the round corners overlap.
  const float corner = kind == Kind::Slab ? std::min({cornerRadius, half.x, half.y}) : 0;
  const Vector2 radius = kind == Kind::Cylinder ? half : Vector2(corner, corner);
  // Begins in the middle of the right side, which is where the edge's picture begins too.
  std::vector<Vector2> outline{{half.x, 0}};
  const auto goTo = [&](Vector2 point) {
    // Leaves out points that fall together, as at a slab's corners without a radius; `AddEdge`
    // divides by the length of each piece.
    if ((point - outline.back()).Length() > 1e-3f) outline.push_back(point);
  };
  constexpr Vector2 QUARTERS[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
  for (int quarter = 0; quarter < 4; ++quarter) {
    for (int step = 0; step <= steps; ++step) {
      const float turns = (quarter + float(step) / std::max(steps, 1)) / 4;
      // The first part is the centre of this quarter's rounding. It is the origin for a cylinder
      // and the corner itself for a quad.
      goTo((half - radius) * QUARTERS[quarter] + OnCircle(turns) * radius);
    }
  }
  goTo(outline.front());
  return outline;
}

void Solid::AddFace(Mesh& mesh) const {
  if (size.x <= 0 || size.y <= 0) return;
  if (kind == Kind::Band) return AddBand(mesh);
  const std::vector<Vector2> outline = Outline();
  const auto first = std::uint32_t(mesh.corners.size());
  // Stops before the last point, which only closes the walk.
  for (std::uint32_t i = 0; i + 1 < outline.size(); ++i) {
    const Vector2 point = outline[i];
    mesh.corners.push_back({{point, -size.z}, {point.x / size.x + 0.5f, point.y / size.y + 0.5f}});
    // A fan from the first point, which fills the shape because the outline is convex. A quad has
    // five points here and so three triangles.
    if (i >= 2) mesh.triangles.insert(mesh.triangles.end(), {first, first + i - 1, first + i});
  }
}

void Solid::AddBand(Mesh& mesh) const {
  // Half of the circle's pieces, from the left (half a turn) through the bottom to the right (a
  // full turn).
  const int steps = std::clamp(segments, MIN_SEGMENTS, MAX_SEGMENTS) / 2;
  const Vector2 outer = size.XY() / 2, inner = outer - Vector2(bandWidth, bandWidth);
  for (int step = 0; step < steps; ++step) {
    const Vector2 left = OnCircle(0.5f + 0.5f * step / steps),
                  right = OnCircle(0.5f + 0.5f * (step + 1) / steps);
    // Every piece shows the middle column of the picture, so colours change only from the outer to
    // the inner side.
    AddQuad(mesh, {{left * outer, {0.5f, 0}},
                   {right * outer, {0.5f, 0}},
                   {left * inner, {0.5f, 1}},
                   {right * inner, {0.5f, 1}}});
  }
}

void Solid::AddEdge(Mesh& mesh) const {
  if (size.z <= 0 || kind == Kind::Band) return;
  const std::vector<Vector2> outline = Outline();
  // How often the picture has been laid round up to each point.
  std::vector<float> laid{0};
  for (std::size_t i = 1; i < outline.size(); ++i)
    laid.push_back(laid.back() + (outline[i] - outline[i - 1]).Length());
  const float around = laid.back();
  // From units to pictures. A 100 by 100 quad with 2 repeats has 400 units around, so its points
  // lie at 0, 0.25, 0.75, 1.25, 1.75 and 2. The side from 0.75 to 1.25 is then cut at 1.
  for (float& length : laid) length *= std::clamp(edgeRepeats, 1, MAX_SEGMENTS) / around;

  for (std::size_t i = 1; i < outline.size(); ++i) {
    // A piece is cut where the picture begins again.
    for (float from = laid[i - 1]; from < laid[i] - 1e-3f;) {
      // The small addition makes a `from` of 0.9999 count as the start of picture 1; otherwise a
      // sliver of picture 0 would be cut off first.
      const float picture = std::floor(from + 1e-3f), to = std::min(laid[i], picture + 1);
      const auto corner = [&](float at, float up) {
        const Vector2 point = Lerp(outline[i - 1], outline[i], (at - laid[i - 1]) / (laid[i] - laid[i - 1]));
        // The direction from the origin stands in for the wall's own. Facing the light gives 1,
        // facing away gives 1 - `shade`, which is 0.55 for a shade of 0.45.
        const float light = 1 - shade * (1 - Dot(Vector3(point).Normalized(), TO_LIGHT)) / 2;
        return Corner{{point, -size.z * up}, {at - picture, up}, Ink::Of({light, light, light})};
      };
      AddQuad(mesh, {corner(from, 0), corner(to, 0), corner(from, 1), corner(to, 1)});
      from = to;
    }
  }
}

void SolidSprite::Describe(ClassTable& table) {
  Renderer::Describe(table);
  table.Fields<&SolidSprite::solid, &SolidSprite::collection, &SolidSprite::face, &SolidSprite::edge>();
}

Bounds SolidSprite::LocalBounds() {
  // The solid reaches from z 0 to -`size.z`, so its middle is at half of that.
  return solid ? Bounds{{0, 0, -solid->size.z / 2}, solid->size} : Bounds();
}

void SolidSprite::Build(Side& side, const std::string& sprite, void (Solid::*add)(Mesh&) const) {
  // Notes the name even if the rest fails, so that a missing sprite is logged once and not at
  // every draw. Mesh and sheet are emptied with it.
  side = {sprite};
  if (!solid || sprite.empty()) return;
  const SpriteShape* shape = collection ? collection->Find(sprite) : nullptr;
  if (!shape) return LogError(Object()->Path() + ": there is no sprite \"" + sprite + "\"");
  side.sheet = shape->sheet.get();
  ((*solid).*add)(side.mesh);
  // Half a pixel inside what has colour, so that nothing of the sprite's neighbours on the sheet shows.
  const Rect& seen = shape->visible;
  // Visible units for each pixel of the source, halved: 50 units over 100 pixels give 0.25.
  const float rim = seen.width / shape->source.width / 2;
  for (Corner& corner : side.mesh.corners) {
    const Vector2 at = corner.pixel * shape->size;
    corner.pixel = PixelAt(*shape, {std::clamp(at.x, seen.x + rim, seen.Right() - rim) / shape->size.x,
                                    std::clamp(at.y, seen.y + rim, seen.Top() - rim) / shape->size.y});
  }
}

void SolidSprite::AddTo(DrawQueue& queue, DrawItem item) {
  // Compares the pointer to the solid, not its fields.
  if (solid != builtSolid || collection != builtFrom || face != builtFace.sprite ||
      edge != builtEdge.sprite) {
    builtSolid = solid, builtFrom = collection;
    Build(builtFace, face, &Solid::AddFace);
    Build(builtEdge, edge, &Solid::AddEdge);
  }
  for (const Side* side : {&builtEdge, &builtFace}) {
    // A side without a name, sprite or edge has no corners and is left out.
    if (side->mesh.corners.empty()) continue;
    item.mesh = &side->mesh;
    item.texture = side->sheet;
    queue.Add(item);
  }
}

}  // namespace Velmora
