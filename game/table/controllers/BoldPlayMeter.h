#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// The gauge that rises with every bold split and double. The server never says that it is full: its fall to
/// 0 does, and then it discharges into the chip meter.
class BoldPlayMeter : public Component {
 public:
  static void Describe(ClassTable& table);
  static float PercentageToDegrees(float percentage);

  Ref<SceneObject> Needle;

  /// From 0 to 100; `bonus` is what a discharge pays. It is shown after all that was told before.
  /// Sparks fly from the `marker` of the hand that was played, unless that is none.
  void PercentageTo(float percentage, bool isRecovering, Ref<SceneObject> marker, std::int64_t bonus);

  void Awake() override;
  void OnDestroy() override;

 private:
  void ShowHelp();
  FrameTask coAfter(TaskHandle earlier, Ref<SceneObject> marker, FrameTask next);
  FrameTask coRise(float percentage);
  FrameTask coDischarge(std::int64_t bonus, int claimId);
  FrameTask coJumpToChips();
  FrameTask coTurnTo(float percentage);

  float lastPercentage = 0;
  TaskHandle showing;
  /// On the chip meter.
  Ref<SceneObject> meterEffect;
};

/// Lets its object glow as the meter does at rest.
class BoldIdleEffect : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Start() override;
};

}  // namespace Velmora
