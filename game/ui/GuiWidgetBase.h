#pragma once
#include <memory>

#include "engine/input/BoxCollider.h"

namespace Velmora {

class Camera;
struct SoundClip;
struct Touch;

/// Whatever a finger can press: buttons, checkboxes, text fields. `GuiWidgetManager` drives them.
class GuiWidgetBase : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Through which it is touched; none: the camera that shows it.
  Ref<Camera> viewCamera;
  /// Whose depth orders it among the widgets; none: its own object.
  Ref<SceneObject> WidgetTransform;
  /// After a press it takes no other for so many seconds.
  float pressedWaitTime = 0;

  /// Takes a collider around all that it shows, unless the template has one.
  void Awake() override;

  /// Its step of the frame; true while a press on it is going on, which keeps the widgets behind it from
  /// being touched.
  virtual bool UpdateWidget();
  /// Instead of its step, when a nearer widget is being pressed; and when a touch begins beside it.
  virtual void NotBeingPressed() {}

  bool IsAcceptingInput() const { return isAcceptingInput; }
  void SetAcceptingInput(bool accepts);
  void PressCanceled() { isTrackingPress = false; }
  float Depth() const;
  std::optional<RayHit> ColliderHit(Vector2 point);
  /// A finger there reaches it: nothing lies before it.
  bool IsTouchedAt(Vector2 point);
  /// Nothing lies before its middle, be that on the screen or still beyond its edge.
  bool IsInReach();
  /// To be called when what it shows has changed its size.
  void UpdateColliderBounds();

 protected:
  /// What the finger that began the press does now. It is inside as long as it is over the widget, or near
  /// where it began: a thumb slips, and a button shrinks below it. One that drags the slider on which the
  /// widget lies isn't.
  struct Finger {
    bool isHeld, isInside;
  };
  /// One that is gone, or whose touch the device has taken back, counts as lifted beside the widget; so does
  /// one over which something has opened meanwhile.
  Finger TrackedFinger();
  /// Each frame of a press, from the frame after it began; true when it is over.
  virtual bool HandlePress() { return true; }
  void ResetPressWaitTimer() { secondsToWait = pressedWaitTime; }
  /// To its end, also when the press takes the widget away.
  static void PlaySound(const std::shared_ptr<SoundClip>& clip);

 private:
  Vector2 OnScreen(Vector3 point) const;
  bool IsBeingPressed();
  bool HasOnlySlipped(const Touch& touch);

  Ref<BoxCollider> collider;
  /// In the widget's own space.
  Vector3 pressedSpot;
  int fingerId = 0;
  bool isTrackingPress = false;
  bool isAcceptingInput = true;
  float secondsToWait = 0;
};

}  // namespace Velmora
