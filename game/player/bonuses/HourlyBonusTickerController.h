#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BaseButton;
class TimerDisplayButtonController;

/// The button of the hourly bonus: it counts down on the server's clock, shines when the bonus is due, and
/// collects it.
class HourlyBonusTickerController : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<BaseButton> collectButton;
  Ref<TimerDisplayButtonController> timerCtrl;
  /// Where the pinwheel turns.
  Ref<SceneObject> effectAnchor;

  bool CanAwardBonus() const { return canAward; }
  bool IsRewardInProgress() const { return collecting.IsRunning(); }
  void OnCollect();

  void Start() override;
  void Update() override;

 private:
  void EnableCollect(bool enable);
  void SetViewLocked(bool isLocked);
  FrameTask coOnCollect();
  FrameTask coCollect();

  bool canAward = false, viewLocked = false;
  Ref<SceneObject> pinwheelEffect;
  TaskHandle collecting;
};

}  // namespace Velmora
