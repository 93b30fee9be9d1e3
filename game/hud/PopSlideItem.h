#pragma once
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"
#include "engine/value/NamedEnum.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {

class BaseButton;
class Slider;

/// A drawer: a drag pulls it open or pushes it shut, and so does code; a touch beside it closes it. A
/// subclass gives it its motion.
class PopSlideItem : public Component {
 public:
  NAMED_MEMBER_ENUM(State, CLOSED, OPENING, OPEN, CLOSING);
  static void Describe(ClassTable& table);

  /// None: that of the child "Slider".
  Ref<Slider> slider;
  /// A drag so far, in the direction of its sign, opens it; the opposite one closes it.
  float popThreshold = 100;
  /// From this way of a drag on, its buttons take no tap.
  float buttonMoveThreshold = 2;

  State GetState() const { return state; }
  bool IsLocked() const { return isLocked; }

  /// Both only when it rests and isn't locked.
  void PopOpen();
  void PopClose();
  /// Closes it without a sound, also while it opens.
  virtual void Reset();
  /// The same, and it stays shut.
  virtual void Lock();
  virtual void Unlock();

  void Awake() override;
  void Update() override;
  void OnDisable() override;

 protected:
  /// While the player drags it, nothing behind this depth of the world is touched.
  void LimitTouchesWhileDragged(float depth);
  virtual FrameTask OnOpen();
  virtual FrameTask OnClose();

 private:
  void OnSliderDragging(Vector2 dragOffset);
  void SetButtonsActive(bool active);
  bool IsTouchedOutside() const;
  void Move(State motion);
  FrameTask coMove();

  State state = State::CLOSED;
  bool isLocked = false, buttonsActive = true;
  std::vector<Ref<BaseButton>> childButtons;
  RayLimit dragLimit;
  TaskHandle moving;
};

}  // namespace Velmora
