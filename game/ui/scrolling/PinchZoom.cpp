/*
 * Moves and scales a picture by wheel, pinch and drag, all worked out in world coordinates. Start
 * notes where the edges and the picture are; later moves are held to those edges. Each Update
 * takes the wheel, the pinch and the pan in turn, and both kinds of zoom end in `Pan`, which puts
 * the edges right again.
 */
#include "game/ui/scrolling/PinchZoom.h"

#include "engine/draw/Camera.h"
#include "engine/input/Touches.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {
namespace {

constexpr float RESET_SECONDS = 1;
constexpr float ZOOM_BY_WHEEL = 0.1f;
/// For each pixel that the fingers part.
constexpr float ZOOM_BY_PINCH = 0.25f / FRAMES_PER_SECOND;

}  // namespace

void PinchZoom::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PinchZoom::zoomFloor, &PinchZoom::zoomCeiling, &PinchZoom::zoomMod>();
  table.Operations<&PinchZoom::ResetAll, &PinchZoom::PauseControls>();
}

void PinchZoom::Start() {
  Component::Start();
  StartingPos = Object()->WorldPosition();
  originalScale = Object()->LocalScale();
  Top = Object()->Find("BlockerTop"), Bottom = Object()->Find("BlockerBottom");
  Left = Object()->Find("BlockerLeft"), Right = Object()->Find("BlockerRight");
  // An edge without its marker has no limit.
  if (Top) topBorder = Top->WorldPosition().y;
  if (Bottom) bottomBorder = Bottom->WorldPosition().y;
  if (Left) leftBorder = Left->WorldPosition().x;
  if (Right) rightBorder = Right->WorldPosition().x;
}

void PinchZoom::ResetAll() {
  // The factor is back at once, while the picture takes its second to follow.
  zoom = 1;
  MoveWorldTo(Object(), StartingPos, RESET_SECONDS);
  ScaleTo(Object(), originalScale, RESET_SECONDS);
}

void PinchZoom::Update() {
  if (paused) return;
  HandleWheel();
  HandlePinch();
  HandlePan();
}

void PinchZoom::HandleWheel() {
  const Touches& touches = The<Touches>();
  if (touches.Wheel() == 0) return;
  const float change = touches.Wheel() > 0 ? ZOOM_BY_WHEEL : -ZOOM_BY_WHEEL;
  ZoomBy(change * zoomMod, ToWorld(touches.Primary().position));
}

void PinchZoom::HandlePinch() {
  const std::vector<Touch>& touches = The<Touches>().All();
  // Forgets the distance, so that the next pinch starts from its own and doesn't jump.
  if (touches.size() < 2) return lastPinchDistance.reset();
  The<Touches>().FollowAll();
  const Vector2 one = touches[0].position, other = touches[1].position;
  const float distance = (one - other).Length();
  if (lastPinchDistance) {
    const float parted = distance - *lastPinchDistance;
    // The point between the fingers is what stays in place.
    ZoomBy(parted * ZOOM_BY_PINCH * zoomMod, ToWorld((one + other) / 2));
  }
  lastPinchDistance = distance;
}

void PinchZoom::HandlePan() {
  const std::vector<Touch>& touches = The<Touches>().All();
  if (touches.empty()) return lastTouchPos.reset();
  // When the first finger lifts, another takes its place in the list. Measuring from the old
  // finger's point would make the picture jump.
  if (std::exchange(panningFinger, touches[0].finger) != touches[0].finger) lastTouchPos.reset();
  const Vector2 point = ToWorld(touches[0].position);
  if (lastTouchPos) Pan(point - *lastTouchPos);
  lastTouchPos = point;
}

void PinchZoom::ZoomBy(float change, Vector2 point) {
  // At the default ceiling of 3, a change of 0.1 from 2.95 gives 3. At a limit nothing changes,
  // and the picture isn't moved either.
  const float before = std::exchange(zoom, std::clamp(zoom + change, zoomFloor, zoomCeiling));
  if (zoom == before) return;
  const Vector3 here = Object()->WorldPosition();
  // Stretches the way from the point to the picture's origin: with the point at 2 and the origin
  // at 5, going from 1 to 1.5 puts the origin at 6.5.
  const Vector2 there = point + (here.XY() - point) * (zoom / before);
  Object()->SetWorldPosition({there.x, there.y, here.z});
  // Taken from the first scale, not the present one, so that rounding doesn't add up.
  Object()->SetLocalScale(originalScale * Vector3(zoom, zoom, 1));
  // No move of its own, but zooming out may have brought an edge too far in.
  Pan({});
}

void PinchZoom::Pan(Vector2 way) {
  const Vector3 here = Object()->WorldPosition();
  // With the upper edge at 12 and its border at 10, a pull of -5 is cut to -2. Where two opposite
  // edges can't both hold, the later line wins: bottom over top, left over right.
  if (Top) way.y = std::max(way.y, topBorder - Top->WorldPosition().y);
  if (Bottom) way.y = std::min(way.y, bottomBorder - Bottom->WorldPosition().y);
  if (Right) way.x = std::max(way.x, rightBorder - Right->WorldPosition().x);
  if (Left) way.x = std::min(way.x, leftBorder - Left->WorldPosition().x);
  Object()->SetWorldPosition(here + Vector3(way));
}

Vector2 PinchZoom::ToWorld(Vector2 screenPoint) const {
  const Ref<Camera> camera = RaycastManager::GetInstance()->CameraOf(Object());
  return camera ? camera->ScreenToWorld(screenPoint).XY() : Vector2();
}

}  // namespace Velmora
