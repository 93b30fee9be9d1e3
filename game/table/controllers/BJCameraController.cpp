/*
 * Fits the table's cameras to the screen, turns table positions into interface positions, and
 * zooms cards between the perspective view and a nearly flat one. Init finds the cameras and fits
 * them, and Update fits them again when the screen changes; playPosition and the field of view set
 * there are the base for the rest. For the zooms, a card's layer says which of the three card
 * cameras has it. The tasks put it on a layer, run that camera's zoom through SetZoom, and then
 * hand the card on.
 */
#include "game/table/controllers/BJCameraController.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/scene/CameraManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/hands/BlackjackHand.h"

namespace Velmora {
namespace {

constexpr float CAM_ZOOM_OUT_DISTANCE = 30000;
constexpr float ZOOM_DEGREES_A_SECOND = 400;
constexpr int SHAKES = 7;
constexpr float SHAKE_DISTANCE = 30, SHAKE_SECONDS = 0.01f;
/// Height to width of the screen that the table is laid out for.
constexpr float FOV_ASPECT_DEFAULT = 48 / 71.f;
constexpr float FOV_SCALING_FACTOR = 5 / 6.f;
/// Meters and buttons take more of a tablet, so there the camera steps back. Widths are in heights.
constexpr float PHONE_WIDTH = 1.7f, TABLET_WIDTH = 1.48f;
constexpr Vector3 TABLET_STEP{0, -80, -225};
/// What is put over the table keeps so far from the screen's sides and from the meters at its top, in units
/// of the interface.
constexpr float SIDE_MARGIN = 80, TOP_MARGIN = 170;
/// The same from the right side in the upper half, where the meters are.
constexpr float SIDEBAR_MARGIN = 305;

constexpr int ON_FELT = BlackJackConfig::LAYER_INDEX_3D_WORLD,
              ACTIVE = BlackJackConfig::LAYER_INDEX_CARD_ACTIVE,
              RETURNING = BlackJackConfig::LAYER_INDEX_CARD_INACTIVE,
              DRAWN = BlackJackConfig::LAYER_INDEX_CARDS_DRAW;

/// Unless another camera has taken it over meanwhile.
void HandOver(Ref<SceneObject> card, int from, int to) {
  if (card && card->layer == from) card->SetLayerBelow(to);
}

Vector3 OverTheTable(const View& view, Vector3 position, float zOffset) {
  const View ui = CameraManager::GetInstance()->mainCamera->Look();
  // Margins are in interface units, the clamping is in pixels. With 1500 pixels for a height of
  // 750 units, a unit is 2 pixels, so the side margin is 160 and the top one 340.
  const float pixelsAUnit = ui.screen.y / ui.height, side = SIDE_MARGIN * pixelsAUnit;
  const Vector3 seen = view.ToScreen(position);
  const float right = seen.y > ui.screen.y / 2 ? SIDEBAR_MARGIN * pixelsAUnit : side;
  // The left margin is applied last, so it wins if the screen is too narrow for both.
  const float x = std::max(side, std::min(seen.x, ui.screen.x - right));
  const float y = std::min(seen.y, ui.screen.y - TOP_MARGIN * pixelsAUnit);
  return ui.ToWorld({x, y, position.z}) + Vector3::Forward() * zOffset;
}

}  // namespace

void BJCameraController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&BJCameraController::cameraHorizontalFOV>();
}

void BJCameraController::Init(Ref<BlackjackSubView> page) {
  table = page;
  camFP = table->mpf->Find("CamFP");
  const Ref<SceneObject> rig = table->mpf->Find("SceneCamera");
  sceneCamera = rig->Get<Camera>();
  // Read before FitToScreen, which moves the rig away from this place.
  phonePosition = rig->LocalPosition();
  sceneCameraBG = rig->Find<Camera>("SceneCameraBG");
  activeCamera = rig->Find<Camera>("CardCamera");
  returningCamera = rig->Find<Camera>("CardCamera1");
  drawingCamera = rig->Find<Camera>("CardCamera2");
  FitToScreen();
}

void BJCameraController::Update() {
  Component::Update();
  if (sceneCamera && sceneCamera->Look().screen != fittedScreen) FitToScreen();
}

void BJCameraController::FitToScreen() {
  fittedScreen = sceneCamera->Look().screen;
  sceneCamera->fieldOfView = sceneCameraBG->fieldOfView = FieldOfViewFor(fittedScreen);

  // 0 at a width of 1.7 heights and 1 at 1.48; 1.59 gives 0.5 and so half the step. Clamping keeps
  // screens beyond either end at the full phone or tablet place.
  const float tablet = (PHONE_WIDTH - fittedScreen.x / fittedScreen.y) / (PHONE_WIDTH - TABLET_WIDTH);
  playPosition = phonePosition + TABLET_STEP * std::clamp(tablet, 0.f, 1.f);
  // loweredBy is included, so a camera that is lowered stays so when the screen changes.
  MoveTo(sceneCamera->Object(), playPosition - Vector3::Up() * loweredBy, 0).Complete();
  // After the field of view and playPosition, since the zoomed angle is derived from both.
  for (const auto& camera : {activeCamera, returningCamera, drawingCamera})
    SetZoom(camera, ZoomedFieldOfView());
  OnFitted.Raise();
}

float BJCameraController::FieldOfViewFor(Vector2 screen) const {
  const float aspect = screen.y / screen.x;
  // Turns the horizontal angle into a vertical one. For 90 degrees and an aspect of 0.5 that is
  // about 53; the wide screen's factor of 1.35 makes it 72, and the scaling 60.
  const float vertical = 2 * std::atan(std::tan(cameraHorizontalFOV * RADIANS / 2) * aspect) / RADIANS;
  // A wider screen shows more at the sides, and no less of the table's height.
  return vertical * std::max(1.f, FOV_ASPECT_DEFAULT / aspect) * FOV_SCALING_FACTOR;
}

Vector3 BJCameraController::GetUIPosFromWorldPos(Vector3 position, float zOffset) const {
  return OverTheTable(sceneCamera->Look(), position, zOffset);
}

Vector3 BJCameraController::GetUIPosFromActivePos(Vector3 position, float zOffset) const {
  View zoomed = sceneCamera->Look();
  // The same place and angle that SetZoom gives a fully zoomed card camera, so the result fits
  // cards seen through that one.
  zoomed.place.origin -= zoomed.place.forward * CAM_ZOOM_OUT_DISTANCE;
  zoomed.fieldOfView = ZoomedFieldOfView();
  return OverTheTable(zoomed, position, zOffset);
}

void BJCameraController::LowerBy(float offset, float seconds) {
  // Kept for FitToScreen, which would otherwise undo the lowering.
  loweredBy = offset;
  MoveTo(sceneCamera->Object(), playPosition - Vector3::Up() * offset, seconds);
}

FrameTask BJCameraController::coShakeCamera() {
  const auto any = [] { return The<Random>().Float(-1, 1); };
  for (int i = 0; i < SHAKES; ++i)
    co_await MoveTo(sceneCamera->Object(),
                    playPosition + Vector3{any(), any(), any()}.Normalized() * SHAKE_DISTANCE, SHAKE_SECONDS);
  MoveTo(sceneCamera->Object(), playPosition, SHAKE_SECONDS);
}

float BJCameraController::Distance() const { return (playPosition - camFP->LocalPosition()).Length(); }

float BJCameraController::ZoomedFieldOfView() const {
  // Narrows the angle in proportion to the longer distance: 42 degrees at a distance of 1500
  // become 1500 * 42 / 31500 = 2.
  return Distance() * sceneCamera->fieldOfView / (Distance() + CAM_ZOOM_OUT_DISTANCE);
}

void BJCameraController::SetZoom(Ref<Camera> camera, float fieldOfView) const {
  camera->fieldOfView = fieldOfView;
  // The narrower the angle, the further back the camera goes, so things at Distance() keep about
  // their size while the perspective flattens. From 42 to 2 degrees at 1500 it is 1500 * (21 - 1)
  // = 30000 back; at the scene camera's own angle it is 0. The angle must not be 0.
  camera->Object()->SetLocalPosition(Vector3::Back() *
                                     (Distance() * (sceneCamera->fieldOfView / fieldOfView - 1)));
}

FrameTask BJCameraController::coZoom(Ref<Camera> camera, float from, float to, float seconds) {
  const Clock& clock = World::Get().clock;
  for (const double start = clock.gameTime; clock.gameTime - start < seconds;) {
    SetZoom(camera, Lerp(from, to, float(clock.gameTime - start) / seconds));
    co_await NextFrame();
  }
  // The loop ends short of the goal, so the exact value is set here. With 0 seconds the loop is
  // skipped, division included, and the zoom jumps.
  SetZoom(camera, to);
}

FrameTask BJCameraController::coZoomQuickly(Ref<Camera> camera, float from, float to) {
  // The time grows with the angle: 40 degrees take 0.1 seconds.
  return coZoom(camera, from, to, std::abs(to - from) / ZOOM_DEGREES_A_SECOND);
}

FrameTask BJCameraController::coSwitchToOrthographicMode() {
  // Only the camera is zoomed; no card changes its layer here.
  return coZoomQuickly(activeCamera, sceneCamera->fieldOfView, ZoomedFieldOfView());
}

FrameTask BJCameraController::coSwitchToOrthographicModeWhenDrawing(Ref<SceneObject> card,
                                                                    bool isCollectible) {
  if (card) card->SetLayerBelow(DRAWN);
  co_await coZoomQuickly(drawingCamera, sceneCamera->fieldOfView, ZoomedFieldOfView());
  // A collectible stays with the drawing camera; other cards go to the active one, unless their
  // layer changed during the zoom.
  if (!isCollectible) HandOver(card, DRAWN, ACTIVE);
}

FrameTask BJCameraController::coSwitchToPerspectiveModeWhenDrawing(Ref<SceneObject> card) {
  if (card) card->SetLayerBelow(DRAWN);
  co_await coZoomQuickly(drawingCamera, ZoomedFieldOfView(), sceneCamera->fieldOfView);
  HandOver(card, DRAWN, ON_FELT);
}

FrameTask BJCameraController::coSwitchToPerspectiveModeNew(Ref<BlackjackHand> player) {
  // Collected before any layer changes, for afterwards the lifted cards couldn't be told by their
  // layer.
  std::vector<Ref<SceneObject>> lifted;
  for (const auto& card : player->AllCards()) {
    if (card->Object()->layer == ACTIVE || card->Object()->layer == DRAWN) lifted.push_back(card->Object());
  }
  // With nothing lifted the task ends at once, without the wait for the zoom.
  if (lifted.empty()) co_return;
  for (const auto& card : lifted) card->SetLayerBelow(RETURNING);
  co_await coZoom(returningCamera, ZoomedFieldOfView(), sceneCamera->fieldOfView,
                  table->HAND_ANIMATE_INTERVAL());
  // A card that got another layer during the zoom keeps it.
  for (const auto& card : lifted) HandOver(card, RETURNING, ON_FELT);
}

}  // namespace Velmora
