#include "game/ui/layout/FitToScreen.h"

#include "engine/device/DeviceFacts.h"
#include "engine/draw/Camera.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/input/BoxCollider.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {
namespace {

/// A new picture reaches a little over the screen's edges.
constexpr float FIRST_MARGIN = 10;

}  // namespace

void FitToScreen::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&FitToScreen::fitTexture, &FitToScreen::keepRatio, &FitToScreen::fitX, &FitToScreen::fitY,
               &FitToScreen::scaleFactor, &FitToScreen::useOverrideBounds, &FitToScreen::overrideWidth,
               &FitToScreen::overrideHeight, &FitToScreen::fixedScaleByHeight>();
}

void FitToScreen::LateUpdate() {
  if (The<Gpu>().Size() == cachedScreen) return;
  const bool isRefit = cachedScreen.x > 0;
  Fit(isRefit ? 0 : FIRST_MARGIN, isRefit);
}

void FitToScreen::Readjust() {
  measured.reset();
  Fit(FIRST_MARGIN, false);
}

/// Of the object at scale 1; none when there is nothing to measure.
std::optional<Vector2> FitToScreen::HalfSize() {
  if (!fitTexture) return Vector2::One();
  if (useOverrideBounds) {
    return Vector2(overrideWidth > 0 ? overrideWidth : 1, overrideHeight > 0 ? overrideHeight : 1);
  }
  if (measured) return measured;
  const Ref<Renderer> own = Object()->Get<Renderer>();
  const std::optional<Bounds> shown = own ? own->WorldBounds() : WorldBoundsBelow(Object());
  const Vector3 scale = Object()->LocalScale();
  if (!shown || shown->size.x * scale.x == 0 || shown->size.y * scale.y == 0) return {};
  measured = Vector2(shown->size.x / 2 / scale.x, shown->size.y / 2 / scale.y);
  return measured;
}

void FitToScreen::Fit(float margin, bool isRefit) {
  const Ref<Camera> camera = RaycastManager::GetInstance()->CameraOf(Object());
  const std::optional<Vector2> half = HalfSize();
  if (!camera || !half) return;
  cachedScreen = The<Gpu>().Size();

  // Whatever holds the device upright, the game lies on its longer side.
  const Rect seen = camera->ScreenExtents();
  const float x = (std::max(seen.width, seen.height) + margin) / 2 * scaleFactor / half->x;
  const float y = (std::min(seen.width, seen.height) + margin) / 2 * scaleFactor / half->y;
  const bool isOneAxis = fitX != fitY, isSquare = isRefit && keepRatio;
  const float larger = isOneAxis ? (fitX ? x : y) : std::max(x, y);
  Vector3 scale = Object()->LocalScale();
  if (isSquare || (fixedScaleByHeight && !isRefit && !isOneAxis)) scale.x = scale.y = larger;
  if (!(isSquare && isOneAxis)) {
    if (fitX) scale.x = fixedScaleByHeight ? larger : x;
    if (fitY) scale.y = fixedScaleByHeight ? larger : y;
  }
  Object()->SetLocalScale(scale);
}

void FitBoxColliderToScreen::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&FitBoxColliderToScreen::fitX, &FitBoxColliderToScreen::fitY>();
}

void FitBoxColliderToScreen::Awake() {
  Component::Awake();
  if (Object()->Get<BoxCollider>()) return;
  KQLog::LogWarning(
      "You have a FitBoxColliderToScreen component attached to an object WITHOUT a box collider.");
}

void FitBoxColliderToScreen::LateUpdate() {
  const Ref<BoxCollider> collider = Object()->Get<BoxCollider>();
  const Ref<Camera> camera = RaycastManager::GetInstance()->CameraOf(Object());
  if (!collider || !camera) return;
  const Rect seen = camera->ScreenExtents();
  const Vector3 scale = Object()->WorldScale();
  if (fitX && scale.x != 0) collider->size.x = seen.width / std::abs(scale.x);
  if (fitY && scale.y != 0) collider->size.y = seen.height / std::abs(scale.y);
  const Vector3 middle = Object()->World().LocalPoint(camera->ViewportToWorld({0.5f, 0.5f, 1}));
  collider->center = {middle.x, middle.y, collider->center.z};
}

void ReactBasedOnScreenCondition::Describe(ClassTable& table) {
  using This = ReactBasedOnScreenCondition;
  Component::Describe(table);
  table.Fields<&This::Action_SetActive, &This::Action_SetInactive,
               &This::Condition_SafeArea_Smaller_Then_Device, &This::Condition_ScreenRatio_Greater_Equal_Than,
               &This::Condition_ScreenRatio_Less_Equal_Than, &This::Condition_Screen_Width_Greater_Equal_Than,
               &This::Condition_Screen_Height_Greater_Equal_Than>();
}

void ReactBasedOnScreenCondition::OnEnable() {
  Component::OnEnable();
  if (Action_SetActive != Action_SetInactive) Object()->SetActive(IsMet() == Action_SetActive);
}

bool ReactBasedOnScreenCondition::IsMet() const {
  const Vector2 screen = The<Gpu>().Size();
  const SafeArea& hidden = The<DeviceFacts>().safeArea;
  const float ratio = screen.x / screen.y, most = Condition_ScreenRatio_Less_Equal_Than;
  return (!Condition_SafeArea_Smaller_Then_Device ||
          hidden.left + hidden.right + hidden.top + hidden.bottom > 0) &&
         ratio >= Condition_ScreenRatio_Greater_Equal_Than && (most < 0 || ratio <= most) &&
         screen.x >= float(Condition_Screen_Width_Greater_Equal_Than) &&
         screen.y >= float(Condition_Screen_Height_Greater_Equal_Than);
}

}  // namespace Velmora
