/*
 * Works out the areas in which a renderer may show, from the mask above it and the number in its
 * overrides.
 */
#include "engine/draw/sprites/SpriteMask.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {
namespace {

/// Beyond all screens.
constexpr float FAR = 20000;

}  // namespace

void SpriteMask::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SpriteMask::area>();
}

std::vector<ClipArea> SpriteMask::WindowsOf(const Renderer& renderer) {
  const Color* const asked = renderer.overrides.Find(INTERACTION);
  const Ref<SpriteMask> mask = asked && asked->r > 0 ? renderer.Object()->Above<SpriteMask>() : nullptr;
  // An empty list means uncut, so switching the mask off shows the whole renderer.
  if (!mask || !mask->IsActive()) return {};
  const Placement& place = mask->Object()->World();
  const Rect hole = mask->area;
  if (asked->r == float(MaskInteraction::VisibleInsideMask)) return {{place, hole}};
  // Four strips around the hole that do not overlap: left and right at full height, then below and
  // above at its width. For a hole from 0 to 100 the left strip runs from -20000 to 0.
  return {{place, {hole.x - FAR, hole.y - FAR, FAR, hole.height + 2 * FAR}},
          {place, {hole.Right(), hole.y - FAR, FAR, hole.height + 2 * FAR}},
          {place, {hole.x, hole.y - FAR, hole.width, FAR}},
          {place, {hole.x, hole.Top(), hole.width, FAR}}};
}

}  // namespace Velmora
