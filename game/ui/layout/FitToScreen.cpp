/*
 * Fits objects to what their camera sees. FitToScreen combines the visible rectangle, the object's
 * distance from the camera's centre and the reach of its pictures into a local scale, once in
 * Awake and again in LateUpdate, so it follows changes of screen and place. FitBoxColliderToScreen
 * sets a collider's size and centre instead and leaves the scale alone.
 * ReactBasedOnScreenCondition switches its object on or off by the screen's size, shape and safe
 * area.
 */
#include "game/ui/layout/FitToScreen.h"

#include "engine/device/DeviceFacts.h"
#include "engine/draw/Camera.h"
#include "engine/draw/ScreenSize.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/input/BoxCollider.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {
namespace {

/// A picture is so much wider and higher than the screen.
constexpr float MARGIN = 10;

}  // namespace

void FitToScreen::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&FitToScreen::fitTexture, &FitToScreen::keepRatio, &FitToScreen::fitX, &FitToScreen::fitY,
               &FitToScreen::scaleFactor, &FitToScreen::useOverrideBounds, &FitToScreen::overrideWidth,
               &FitToScreen::overrideHeight, &FitToScreen::fixedScaleByHeight, &FitToScreen::neverShrinks>();
}

// At once, too, so that its first frame is right.
void FitToScreen::Awake() {
  Component::Awake();
  Fit();
}

void FitToScreen::LateUpdate() { Fit(); }

void FitToScreen::Readjust() {
  // Reach returns the stored value as long as there is one, so changed pictures count only after
  // this.
  measured.reset();
  Fit();
}

/// From the object's place to the nearer edges of its pictures, at scale 1; none when there is nothing to
/// measure.
std::optional<Vector2> FitToScreen::Reach() {
  if (!fitTexture) return Vector2::One();
  if (useOverrideBounds) {
    return Vector2(overrideWidth > 0 ? overrideWidth : 1, overrideHeight > 0 ? overrideHeight : 1);
  }
  // Measuring once is enough while the pictures stay the same, since the object's own scale is
  // divided out.
  if (measured) return measured;
  const Ref<Renderer> own = Object()->Get<Renderer>();
  const std::optional<Bounds> shown = own ? own->WorldBounds() : WorldBoundsBelow(Object());
  const Vector3 scale = Object()->WorldScale();
  // Nothing is stored here, so the next Fit measures again. The check also keeps the divisions
  // below from dividing by zero.
  if (!shown || scale.x == 0 || scale.y == 0) return {};
  const Vector3 aside = shown->center - Object()->WorldPosition();
  // For a picture 8 wide whose centre lies 1 beside the object, at scale 2, this gives (4 - 1) / 2
  // = 1.5.
  const Vector2 reach{(shown->size.x / 2 - std::abs(aside.x)) / std::abs(scale.x),
                      (shown->size.y / 2 - std::abs(aside.y)) / std::abs(scale.y)};
  // The object's place lies on or outside the edge of its pictures, so no scale would make them
  // cover both sides.
  if (reach.x <= 0 || reach.y <= 0) return {};
  return measured = reach;
}

void FitToScreen::Fit() {
  const Ref<Camera> camera = RaycastManager::GetInstance()->CameraOf(Object());
  const std::optional<Vector2> reach = Reach();
  const Vector3 parent = Object()->Parent() ? Object()->Parent()->WorldScale() : Vector3::One();
  if (!camera || !reach || parent.x == 0 || parent.y == 0) return;

  const Rect seen = camera->ScreenExtents();
  const Vector3 aside = Object()->WorldPosition() - camera->Object()->WorldPosition();
  const float least = neverShrinks ? 1 : 0;
  const auto fitting = [&](float screen, float off, float own, float around) {
    // Half the screen with its margin, plus the offset, is how far the picture must reach. With a
    // screen of 20, an offset of 2, a reach of 1, a parent scale of 2 and a factor of 1 that is
    // (15 + 2) / 1 / 2 = 8.5. `own` is above zero whichever way Reach found it.
    return std::max(least, ((screen + MARGIN) / 2 + std::abs(off)) * scaleFactor / own / std::abs(around));
  };
  const float x = fitting(seen.width, aside.x, reach->x, parent.x);
  const float y = fitting(seen.height, aside.y, reach->y, parent.y);

  const bool isOneAxis = fitX != fitY;
  // Starts from the present scale, so z and an axis that isn't fitted keep their values.
  Vector3 scale = Object()->LocalScale();
  if (keepRatio || (fixedScaleByHeight && !isOneAxis)) {
    // With both axes fitted, 3 and 2 give 3 for both, as the smaller would leave a gap. With
    // `keepRatio` and only `fitY`, both become 2.
    scale.x = scale.y = !isOneAxis ? std::max(x, y) : fitX ? x : y;
  } else {
    if (fitX) scale.x = x;
    if (fitY) scale.y = y;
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
  // The size is in the object's own units: a view 20 wide at scale 2 needs 10. At scale 0 the old
  // size stays.
  if (fitX && scale.x != 0) collider->size.x = seen.width / std::abs(scale.x);
  if (fitY && scale.y != 0) collider->size.y = seen.height / std::abs(scale.y);
  // The middle of the view is turned into the object's own space, so the collider stays centred on
  // the screen wherever the object stands. Its depth is kept.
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

void ReactBasedOnScreenCondition::Awake() {
  Component::Awake();
  The<ScreenSize>().Changed.Subscribe(*this, &ReactBasedOnScreenCondition::React);
}

void ReactBasedOnScreenCondition::OnEnable() {
  Component::OnEnable();
  React();
}

void ReactBasedOnScreenCondition::React() {
  // With only Action_SetInactive, a met condition gives true == false and hides the object, and an
  // unmet one shows it. With both or neither set, nothing is changed.
  if (Action_SetActive != Action_SetInactive) Object()->SetActive(IsMet() == Action_SetActive);
}

bool ReactBasedOnScreenCondition::IsMet() const {
  const Vector2 screen = The<Gpu>().Size();
  const SafeArea& hidden = The<DeviceFacts>().safeArea;
  const float ratio = screen.x / screen.y, most = Condition_ScreenRatio_Less_Equal_Than;
  // Lower limits of -1 hold by themselves, since sizes and ratios aren't negative. An upper limit
  // of -1 would fail for each screen, so it needs its own test.
  return (!Condition_SafeArea_Smaller_Then_Device ||
          hidden.left + hidden.right + hidden.top + hidden.bottom > 0) &&
         ratio >= Condition_ScreenRatio_Greater_Equal_Than && (most < 0 || ratio <= most) &&
         screen.x >= float(Condition_Screen_Width_Greater_Equal_Than) &&
         screen.y >= float(Condition_Screen_Height_Greater_Equal_Than);
}

}  // namespace Velmora
