#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/value/Color.h"

namespace Velmora {

/// The values of a lightning's material as fields, for animations to move.
class LightningSettings : public Component {
 public:
  static void Describe(ClassTable& table);

  Color color;
  float minBrightness = 0, maxBrightness = 0, sharpness = 0, motionRate = 0, frequency = 0, scale = 0;

  void Start() override;
  void Update() override;
};

/// Turns and sizes a bolt, which leads 1440 units to the right, so that it reaches the chip meter's icon.
class BoldMeterLightningRotateAndScale : public Component {
 public:
  static void Describe(ClassTable& table);

  float startingScale = 1;

  void Start() override;

 protected:
  virtual std::string_view TargetName() const { return "ChipIcon"; }
  void TurnToTarget();

  Ref<SceneObject> targetObject;
};

/// The same towards the table's bold-play meter, to which it keeps pointing.
class BoldMoveRotateAndScale : public BoldMeterLightningRotateAndScale {
 public:
  static void Describe(ClassTable& table) { BoldMeterLightningRotateAndScale::Describe(table); }
  void Update() override { TurnToTarget(); }

 protected:
  std::string_view TargetName() const override { return "BoldPlayMeter(Clone)"; }
};

}  // namespace Velmora
