#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Color.h"

namespace Velmora {

/// A prize wheel that speeds up, turns, and comes to rest with the wedge that is asked for at its top. A
/// game's own wheel says what the wedges look like. Angles are degrees against the clock; wedges count with
/// it.
class WheelBonusCore : public Component {
 public:
  static void Describe(ClassTable& table);

  int wheelSections = 10;
  float rampUpTime = 1, rampUpTargetAngle = 180;
  /// So far before its rest it begins to slow down.
  float wheelStopAnglePad = 180;
  float excessVelocityScale = 1;
  float DefaultAngle = 0, wheelStartOffsetAngle = 4.5f;
  /// Texts run along the rim, not letter under letter.
  bool horizontalDisplay = false;
  /// How far it settles in the end, as its flap wants it.
  std::function<float()> requestRotateBackValue;

  FrameTask BuildWheel();
  /// None for one that wasn't built.
  Ref<SceneObject> GetWedge(int index) const;
  FrameTask updateDisplayValues(std::vector<std::string> values, bool shouldShowEffects);
  /// Only its text; nothing for a wedge that wasn't built.
  void updateDisplayValue(std::string value, int index);
  /// That wedge is white from its next text on.
  void SetMaxWedgeColor(int largestIndex);

  void Spin();
  /// Not before it has sped up.
  FrameTask StopSpinAtWedgeIndex(int index);
  /// From `Spin` to `SetStatusStopped`.
  bool IsSpinning() const { return isSpinning; }
  void SetStatusStopped() { isSpinning = false; }
  /// How far it has turned in this spin.
  float CurrentAngle() const { return currentAngle; }

 protected:
  virtual void setWedgeIndexColors() = 0;
  virtual void updateWedgeColor(int index) = 0;
  virtual Vector3 getGlintOffset() const = 0;
  /// A `WheelWedge`, with its text below it.
  virtual Task<Ref<SceneObject>> GetWedgeTemplate(int index) = 0;
  virtual FrameTask ApplyTreatmentToWedgeAtIndex(Ref<SceneObject> wedge, int index) { co_return; }
  virtual FrameTask BuildDecor() { co_return; }

  std::vector<Color> wedgeIndexColors;

 private:
  void SetCurrentAngle(float angle);
  void TurnOn();
  FrameTask SpinHelper();
  FrameTask IdlePass();

  std::vector<Ref<SceneObject>> wheelPiecesReference;
  /// The second is where this spin began.
  float currentAngle = 0, offsetAngle = 0;
  float rotationalVelocity = 0;
  int lastLargestSlice = 0;
  bool isSpinning = false;
  TaskHandle spinning;
};

/// The flap at a wheel's top, which its pegs push aside.
class WheelBonusFlipper : public Component {
 public:
  static void Describe(ClassTable& table);

  float degreesBetweenNotches = 9, flippeMaxAngle = -32;

  /// It follows the wheel; the second also pulls it back to the last peg when it settles.
  void setWheelInfo(Ref<WheelBonusCore> wheel) { wheelInfo = wheel; }
  void setTargetWheel(Ref<WheelBonusCore> wheel);

  /// The same angle, from 0 to 360.
  static float sanitizeAngle(float angle);

  void LateUpdate() override;

 private:
  Ref<WheelBonusCore> wheelInfo;
  /// How far it is from one peg to the next, 0 to 1.
  float flipperRatio = 0;
  int currentNotch = 0;
  float sinceClick = 0;
  bool shouldPlaySFX = false;
};

}  // namespace Velmora
