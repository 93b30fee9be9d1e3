/*
 * Fits pieces of the interface to screens of differing shapes. The nine-point anchor reads the
 * screen's size in pixels and the shared Screen state; asking for an anchor first refreshes its
 * offset and its bounds flag, and only then hands out its object as the parent for what is placed
 * there. The two update methods refresh offsets and flags separately for the whole set. The other
 * components work without the anchors: two set a scale at their start, one follows a width each
 * frame, and one moves an object once per assignment.
 */
#include "game/framework/scene/ScreenFitting.h"

#include <cmath>
#include <stdexcept>

#include "engine/draw/Camera.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/world/World.h"
#include "game/framework/scene/SceneObjectUtils.h"

namespace Velmora {
namespace {

using NinePoints = Sprite2DCameraNinePointAnchor;

/// By location.
constexpr Ref<CameraAnchor> NinePoints::* ANCHORS[] = {
    &NinePoints::upperLeft,  &NinePoints::upperCenter,  &NinePoints::upperRight,
    &NinePoints::middleLeft, &NinePoints::middleCenter, &NinePoints::middleRight,
    &NinePoints::lowerLeft,  &NinePoints::lowerCenter,  &NinePoints::lowerRight,
};
// Locations are numbered row by row, three to a row, so one number marks the middle column and the
// middle row: location 6, the lower left, is in column 0 and row 2.
constexpr int MIDDLE = 1;
int ColumnOf(int location) { return location % 3; }
int RowOf(int location) { return location / 3; }

/// How far from the rounded ends of a long screen things stay, in its pixels.
constexpr float END_OFFSET = 120;
// 2340 by 1080 gives 2.17 and is wide, 1080 by 2340 gives 0.46 and is tall; a screen between the
// two limits is neither.
constexpr float WIDE_FROM = 2, TALL_UP_TO = 0.5f;

/// Width by height, to two places.
float ScreenRatio() {
  const Vector2 size = The<Gpu>().Size();
  // The rounding widens both limits a little: 1.996 becomes 2 and counts as wide, 0.504 becomes
  // 0.5 and counts as tall.
  return std::nearbyint(size.x / size.y * 100) / 100;
}
bool IsWide() { return ScreenRatio() >= WIDE_FROM; }
bool IsTall() { return ScreenRatio() <= TALL_UP_TO; }

Vector2 OffsetAt(int location, const NinePoints::Screen& screen) {
  // Points towards the centre: the upper left gets (120, -120), the lower right (-120, 120), and a
  // middle column or row gets 0 on its axis.
  const Vector2 inward{float(MIDDLE - ColumnOf(location)) * END_OFFSET,
                       float(RowOf(location) - MIDDLE) * END_OFFSET};
  const float x = IsWide() ? inward.x : 0;
  // In a frame both vertical parts drop out, the portrait offset as well as the one for tall
  // screens.
  if (screen.isScreenBoxed) return {x, 0};
  return {x, screen.portraitCamerasOffsetY + (IsTall() ? inward.y : 0)};
}

/// What a screen of 16:9 shows of the world when it shows 1364 units from bottom to top.
constexpr float BASE_SCREEN_WIDTH = 1364.0f * 16 / 9;
/// Less than this part isn't worth shrinking.
constexpr float SCALE_TOLERANCE = 0.05f;

}  // namespace

void Sprite2DCameraNinePointAnchor::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&NinePoints::upperLeft, &NinePoints::upperCenter, &NinePoints::upperRight,
               &NinePoints::middleLeft, &NinePoints::middleCenter, &NinePoints::middleRight,
               &NinePoints::lowerLeft, &NinePoints::lowerCenter, &NinePoints::lowerRight>();
  table.Operations<&NinePoints::UpdateAnchorOffset, &NinePoints::UpdateAnchorNativeBound>();
}

// Works on the anchors that are set and skips empty slots. In a frame no anchor is left out: a
// portrait page resets them to zero, any other takes the offset for its location.
void Sprite2DCameraNinePointAnchor::UpdateAnchorOffset() {
  const Screen& screen = The<Screen>();
  const bool wide = IsWide();
  for (int location = 0; location < int(std::size(ANCHORS)); ++location) {
    const Ref<CameraAnchor> anchor = this->*ANCHORS[location];
    // Only what is at the screen's ends moves; the rest keeps the offset that it was given.
    const bool stays = !screen.isScreenBoxed && (wide ? ColumnOf(location) : RowOf(location)) == MIDDLE;
    // Without a frame, a wide screen leaves the middle column alone and any other screen the
    // middle row, even one that is not tall; its upper and lower rows then get the portrait offset
    // alone.
    if (!anchor || stays) continue;
    anchor->offset = screen.isScreenBoxed && screen.isPortrait ? Vector2() : OffsetAt(location, screen);
  }
}

// The flag is set just when the page and its camera disagree about portrait, so this has to run
// again after either of the two changes.
void Sprite2DCameraNinePointAnchor::UpdateAnchorNativeBound() {
  const Screen& screen = The<Screen>();
  for (const auto anchor : ANCHORS) {
    if (this->*anchor) (this->*anchor)->nativeBounds = screen.isPortrait != screen.isPortraitCamera;
  }
}

Ref<SceneObject> Sprite2DCameraNinePointAnchor::GetAnchorPosition(AnchorLocation location) {
  const int number = int(location);
  // An enum can hold a number that has no name, and such a number would read past the table.
  if (number < 0 || number >= int(std::size(ANCHORS))) throw std::out_of_range("anchorLocation");
  const Ref<CameraAnchor> anchor = this->*ANCHORS[number];
  if (!anchor) return {};
  const Screen& screen = The<Screen>();
  anchor->nativeBounds = screen.isPortrait != screen.isPortraitCamera;
  // In a frame with a portrait camera the anchor keeps the offset that it has.
  if (!screen.isScreenBoxed || !screen.isPortraitCamera) anchor->offset = OffsetAt(number, screen);
  return anchor->Object();
}

void Sprite2DCameraNinePointAnchor::AnchorSceneObject(Ref<SceneObject> object, AnchorLocation location,
                                                      Vector3 offset) {
  const Ref<SceneObject> anchor = GetAnchorPosition(location);
  if (!object || !anchor) return;
  // A local position counts from the parent, so the parent has to be set first.
  object->SetParent(anchor);
  object->SetLocalPosition(offset);
}

Ref<SceneObject> Sprite2DCameraNinePointAnchor::AnchorTemplate(Ref<SceneObject> source,
                                                               AnchorLocation location, Vector3 offset) {
  return Copy(source, {.parent = GetAnchorPosition(location), .position = offset, .rotation = Rotation()});
}

Ref<SceneObject> Sprite2DCameraNinePointAnchor::AnchorTemplate(std::string_view path, AnchorLocation location,
                                                               Vector3 offset) {
  return AnchorTemplate(The<TemplateLibrary>().Template(path), location, offset);
}

void AutoScale::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&AutoScale::offsetToPivot, &AutoScale::postOffset, &AutoScale::needScalePosition>();
  table.Operations<&AutoScale::UpdateScale>();
}

void AutoScale::Start() {
  Component::Start();
  UpdateScale();
}

// The base width is about 2425 units. A page that sees 1819 of them has a ratio of 0.75 and
// shrinks to that; one that sees 2330 has 0.96, within the tolerance, and stays at 1, as does a
// wider one.
void AutoScale::UpdateScale() {
  const float ratio = CameraUtils::GetScaledResolution().x / BASE_SCREEN_WIDTH;
  const float fitting = ratio < 1 - SCALE_TOLERANCE ? ratio : 1;
  const Vector3 scale(fitting, fitting, 1);
  Object()->SetLocalScale(scale);
  // Computed from the fields and not from the current position, so repeated calls don't add up.
  // Only offsetToPivot shrinks; postOffset is added at full size.
  if (needScalePosition) Object()->SetLocalPosition(offsetToPivot * scale + postOffset);
}

void RetainScale::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&RetainScale::scale>();
}

void RetainScale::Start() {
  Component::Start();
  // The world scale holds the parents' part. With a local scale of 1 under a parent of 2 the world
  // scale is 2, so a wanted 1 gives 1 * 1 / 2 = 0.5. An axis at 0 keeps its own scale, as there is
  // nothing to divide by.
  const Vector3 now = Object()->WorldScale(), local = Object()->LocalScale();
  const auto fitting = [](float own, float wanted, float current) {
    return current == 0 ? own : own * wanted / current;
  };
  Object()->SetLocalScale(
      {fitting(local.x, scale.x, now.x), fitting(local.y, scale.y, now.y), fitting(local.z, scale.z, now.z)});
}

void ParticleSizeMirrorRectT::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ParticleSizeMirrorRectT::particles>();
}

void ParticleSizeMirrorRectT::OnEnable() {
  Component::OnEnable();
  CopySize();
}

void ParticleSizeMirrorRectT::Update() { CopySize(); }

void ParticleSizeMirrorRectT::CopySize() {
  const Ref<Renderer> shown = Object()->Get<Renderer>();
  // Leaves copiedWidth as it was, so the copy is tried again on the next frame.
  if (!shown || !particles) return;
  const float width = shown->LocalBounds().size.x;
  // The initial -1 lets the first width through, even 0. After that startSize is written only when
  // the width changes.
  if (width == copiedWidth) return;
  copiedWidth = width;
  particles->startSize = width;
}

void PositionSetter::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PositionSetter::sceneObjectToSet>();
}

void PositionSetter::Update() {
  if (sceneObjectToSet) sceneObjectToSet->SetWorldPosition(Object()->WorldPosition());
  // Emptying the reference makes the move happen once; the object is free to move afterwards,
  // until it is assigned again.
  sceneObjectToSet = {};
}

}  // namespace Velmora
