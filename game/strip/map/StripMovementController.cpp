#include "game/strip/map/StripMovementController.h"

#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/scene/CameraManager.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/ViewController.h"

namespace Velmora {
namespace {

constexpr float WINDOW_MARGIN = 450;
constexpr float ZOOM_SECONDS = 0.5f;
constexpr float ZOOM_FOR_A_WHEEL_TURN = 60;
/// That the fingers part, times `zoomMod`.
constexpr float ZOOM_FOR_A_PIXEL = 0.25f / FRAMES_PER_SECOND;
/// No drag begins on it.
constexpr float MAIN_MENU_HEADER_BAR_HEIGHT = 144;

Ref<Camera> StripCamera() { return CameraManager::GetInstance()->stripCamera; }

}  // namespace

void StripMovementController::Describe(ClassTable& table) {
  Slider::Describe(table);
  using Self = StripMovementController;
  table.Fields<&Self::zoomMod, &Self::minCamOrtho, &Self::maxCamOrtho>();
}

void StripMovementController::Update() {
  Slider::Update();
  if (!StripCamera()) return;
  HandleZoom();
  FitColliderToScreen();
}

Vector3 StripMovementController::ConstrainDestination(Vector3 to) const {
  const float middle = to.x / 2;
  to.y = std::min(std::max(to.y, middle - mapConstrainWidth - upperMapConstraintFudgeNumber),
                  middle + mapConstrainWidth);
  return to;
}

float StripMovementController::GetModScale() const { return StripCamera()->size / minCamOrtho; }

MapWindow StripMovementController::VisibleWindow() const {
  if (!parentViewController || !mapTransform) return {};
  const auto corner = [this](NinePointAnchor::Location location) {
    return mapTransform->ToLocal(parentViewController->viewAnchors->At(location)->WorldPosition());
  };
  const Vector3 low = corner(NinePointAnchor::Location::LowerLeft);
  const Vector3 high = corner(NinePointAnchor::Location::UpperRight);
  const float margin = WINDOW_MARGIN / GetAnchorScale() * GetModScale();
  return {low.x - 2.5f * margin, low.y - 2 * margin, high.x + margin, high.y + margin};
}

Vector3 StripMovementController::PositionThatCenters(Ref<SceneObject> object, Vector2 offset) const {
  return {-(GetUITransform()->ToLocal(object->WorldPosition()).XY() + offset), GetUIPos().z};
}

Tween StripMovementController::ZoomTo(float size) {
  const auto zoom = [from = StripCamera()->size, size](Camera& camera, float part) {
    camera.size = std::lerp(from, size, SmoothStep(part));
  };
  return TweenTo(StripCamera(), [](Camera&) { return 0.f; }, zoom, 1, ZOOM_SECONDS, Ease::Linear);
}

void StripMovementController::HandleZoom() {
  const float step = ZoomStep();
  if (step == 0 || DialogManager::GetInstance()->IsDialogVisible() ||
      !GuiWidgetManager::GetInstance()->IsInputEnabled())
    return;
  StripCamera()->size = std::clamp(StripCamera()->size + step, minCamOrtho, maxCamOrtho);
}

float StripMovementController::ZoomStep() {
  const Touches& touches = The<Touches>();
  if (touches.FingersTouching() < 2) return -touches.Wheel() * ZOOM_FOR_A_WHEEL_TURN;
  const Touch &first = touches.All()[0], &second = touches.All()[1];
  const float distance = (first.position - second.position).Length();
  if (first.phase == TouchPhase::Began || second.phase == TouchPhase::Began) lastPinchDistance = distance;
  const float pinched = std::exchange(lastPinchDistance, distance) - distance;
  return pinched * zoomMod * ZOOM_FOR_A_PIXEL;
}

/// It is seen through the camera that zooms, so that the map stays under the finger.
void StripMovementController::FitColliderToScreen() {
  const Vector2 screen = CameraUtils::GetScaledResolution();
  const float zoom = StripCamera()->ScreenExtents().height / screen.y;
  SliderCollider()->center = {0, -MAIN_MENU_HEADER_BAR_HEIGHT / 2 * zoom};
  SliderCollider()->size = Vector2(screen.x, screen.y - MAIN_MENU_HEADER_BAR_HEIGHT) * zoom;
}

}  // namespace Velmora
