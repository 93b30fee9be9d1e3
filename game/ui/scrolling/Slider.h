#pragma once
#include <array>
#include <functional>

#include "engine/input/BoxCollider.h"
#include "engine/motion/Tween.h"
#include "engine/tasks/Event.h"
#include "game/ui/scrolling/FlingSpeed.h"

namespace Velmora {

struct Touch;
template <class T>
class Task;
using FrameTask = Task<void>;

/// A part of the screen whose content follows the finger. It can be pulled a little over its ends, goes on by
/// itself when it is let go, and springs back. Below its object: "anchor/ui" is the content, "collider" the
/// place to touch.
class Slider : public Component {
 public:
  enum class State { NOT_DRAGGING, DRAGGING, ZOOMING };
  static void Describe(ClassTable& table);

  bool horizontalEnabled = true, verticalEnabled = true;
  /// How fast it comes to rest, and back over its ends.
  float damping = 3, springK = 12;
  /// A finger that moved less has not dragged but tapped: 3 mm on a phone.
  float dragThreshold = 72;
  /// How far the content may be pulled over its ends.
  float maxStretchX = 200, maxStretchY = 200;
  /// For owners that stop the sliding of what fits.
  bool canSlideIfFullyVisible = true;
  /// Two fingers zoom; how is the subclass's business.
  bool canZoom = false;
  /// A button that stands out from the collider, by which it is dragged, too.
  Ref<SceneObject> handle;

  Event<Ref<Slider>> startDragEvent, notDraggingEvent;
  /// With the way of the finger since the drag began, as far as the content can follow it. At its end
  /// `IsDragging` still holds.
  Event<Ref<Slider>, Vector2> draggingEvent, endDragEvent;
  /// Where the content goes to, and where it was.
  Event<Vector3, Vector3> OnSliderMovingEvent;

  void SetSlideable(bool slideable);
  bool IsSlideable() const { return canSlide; }
  /// Off, no drag can begin; what moves goes on.
  void SetInteractionEnabled(bool enabled) { interactionEnabled = enabled; }
  bool IsInteractionEnabled() const { return interactionEnabled; }
  bool IsZoomable() const { return canSlide && canZoom; }
  bool IsDragging() const { return state == State::DRAGGING; }
  /// The last drag was more than a tap, also if the finger came back.
  bool IsSliding() const { return isSliding; }
  /// More than tapped; also in the frame in which that touch ends.
  bool IsDraggedBy(const Touch& touch) const;
  void ForceEndDrag();

  /// Where the content may rest: `x` is its right end, `y` its lower.
  void SetUIBounds(float x, float y, float width, float height) { uiBounds = {x - width, y, width, height}; }
  void SetStretchLimits(float x, float y) { maxStretchX = x, maxStretchY = y; }
  /// On an axis asked for, the content can be pulled no further.
  bool AtBounds(bool checkX, bool checkY) const;
  Vector3 GetUIPos() const { return uiTransform->LocalPosition(); }
  void SetUIPos(Vector3 position) { uiTransform->SetLocalPosition(position); }
  void ResetUIPosToStart();
  Tween TweenUIPositionTo(float duration, Vector3 target, Ease ease, std::function<void()> completion = {},
                          bool realTime = false);
  /// So many units a second, until it can be pulled no further.
  void autoScroll(Vector2 rate, float waitTime, bool stopOnInput);
  void stopAutoScroll();

  Ref<SceneObject> GetUITransform() const { return uiTransform; }
  Ref<SceneObject> GetUIAnchor() const { return uiAnchor; }
  Ref<BoxCollider> SliderCollider();
  Vector3 GetVelocity() const { return velocity; }

  void Awake() override;
  void Update() override;

 protected:
  /// Where the content really goes when it is to go there.
  virtual Vector3 ConstrainDestination(Vector3 destination) const;
  State state = State::NOT_DRAGGING;

 private:
  void Rest();
  void StartZoom();
  void Zoom();
  void StartDrag(const Touch& touch);
  void Drag();
  void EndDrag();
  void Glide();
  void MoveContent(Vector2 to);
  /// How far a place of the content lies beyond where it may rest.
  Vector2 Excess(Vector2 place) const;
  /// Where the dragging finger is, or was last, in the world.
  Vector2 GetCursorPos() const;
  Vector2 WayTo(Vector2 cursor) const;
  Vector2 AnchorScale() const;
  FrameTask coAutoScroll(Vector2 rate, float waitTime, bool stopOnInput);

  bool canSlide = true, interactionEnabled = true, isSliding = false;
  Ref<SceneObject> uiAnchor, uiTransform;
  Ref<BoxCollider> sliderCollider;
  Rect uiBounds;
  /// The touch that has dragged last. Its finger's number comes again with later ones.
  int fingerId = 0;
  double touchStartTime = 0;
  Vector2 cursorStartPos, cursorLastPos, uiStartPos, velocity;
  FlingSpeed fling;
  Vector3 lastSliderPos;
  /// Whoever zooms may lift a finger for a moment; one that only taps beside another doesn't zoom.
  bool isPinching = false;
  std::array<Vector2, 2> fingersBeforeZoom;
  int idleCounter = 0;
};

}  // namespace Velmora
