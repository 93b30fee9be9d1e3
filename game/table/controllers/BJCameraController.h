#pragma once
#include "engine/draw/Camera.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BlackjackHand;
class BlackjackSubView;

/// The table's cameras. Cards that are played are seen by cameras of their own, which back far away while
/// they narrow their angle: the cards keep their size and lose their perspective.
class BJCameraController : public Component {
 public:
  static void Describe(ClassTable& table);
  void Init(Ref<BlackjackSubView> page);
  void Update() override;

  /// In degrees, what the table is laid out for.
  float cameraHorizontalFOV = 60;
  /// The one that sees the table, and the one that fills the screen behind it.
  Ref<Camera> sceneCamera, sceneCameraBG;
  /// They have been set for another screen.
  Event<> OnFitted;

  /// From bottom to top, in degrees, for a screen of that size.
  float FieldOfViewFor(Vector2 screen) const;
  /// The place of the interface that lies over a point of the table, or over a point of a card in play.
  Vector3 GetUIPosFromWorldPos(Vector3 position, float zOffset) const;
  Vector3 GetUIPosFromActivePos(Vector3 position, float zOffset) const;

  /// The camera goes to so far below where it stands for play; there the player's chips are seen.
  void LowerBy(float offset, float seconds);
  /// In play mode, for a blow on the table.
  FrameTask coShakeCamera();

  /// For the hand whose turn has come.
  FrameTask coSwitchToOrthographicMode();
  /// For one card on its way to that hand; a collectible stays before its own camera.
  FrameTask coSwitchToOrthographicModeWhenDrawing(Ref<SceneObject> card, bool isCollectible);
  FrameTask coSwitchToPerspectiveModeWhenDrawing(Ref<SceneObject> card);
  /// For a hand that goes back to the felt.
  FrameTask coSwitchToPerspectiveModeNew(Ref<BlackjackHand> player);

 private:
  void FitToScreen();
  float Distance() const;
  float ZoomedFieldOfView() const;
  void SetZoom(Ref<Camera> camera, float fieldOfView) const;
  FrameTask coZoom(Ref<Camera> camera, float from, float to, float seconds);
  FrameTask coZoomQuickly(Ref<Camera> camera, float from, float to);

  Ref<BlackjackSubView> table;
  /// What the cameras look at.
  Ref<SceneObject> camFP;
  Vector2 fittedScreen;
  Vector3 phonePosition, playPosition;
  float loweredBy = 0;
  Ref<Camera> activeCamera, returningCamera, drawingCamera;
};

}  // namespace Velmora
