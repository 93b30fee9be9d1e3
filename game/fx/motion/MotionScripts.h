#pragma once
#include "engine/motion/Ease.h"
#include "engine/scene/SceneObject.h"
#include "game/fx/EffectsControllerScriptBase.h"

namespace Velmora {

/// Lets its object grow from nothing to a little more than its size, and settle.
class PopIn : public Component {
 public:
  static void Describe(ClassTable& table);

  float additionalScale = 0.2f;
  /// Growing takes 1 / `timeMult` seconds.
  float timeMult = 2.8f;

  void Awake() override;
};

/// Lets its object breathe between the scales `minSize` and `minSize + size`, by 1 in `period` seconds.
class PingPongSize : public Component {
 public:
  static void Describe(ClassTable& table);

  float period = 3, size = 0.4f, minSize = 0.5f;
  /// However fast the game runs.
  bool timeIndependent = false;

  void Update() override;

 private:
  double time = 0;
};

/// Moves its object to its parent's place.
class AutoSlideToZero : public Component {
 public:
  static void Describe(ClassTable& table);

  float TimeToSlide = 1, Delay = 0;
  Ease EaseMode = Ease::BackIn;

  void Start() override;
};

/// A star that twinkles by its size, whatever the game does. Its delay is shortened by chance, and its hiding
/// is up to twice as long.
class StarShiningScript : public Component {
 public:
  static void Describe(ClassTable& table);

  float FadeTime = 0, ShowingTime = 0, HidingTime = 0, DelayTime = 0;
  /// Degrees, and parts of its size, a second.
  float RotateSpeed = 0, SizeShrinkSpeed = 0;
  /// 0 or less: for ever.
  float LifeTime = -1;
  float LowestScale = 0;

  void Start() override;
  void Update() override;

 private:
  float age = 0, delay = 0, hiding = 0;
};

/// Destroys its object after its `LifeTime`.
class ObjectDestroyTimer : public EffectsControllerScriptBase {
 public:
  static void Describe(ClassTable& table) { EffectsControllerScriptBase::Describe(table); }
};

/// Stands its object's children in a ring, to try a layout.
class RingTest : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void Update() override;
};

}  // namespace Velmora
