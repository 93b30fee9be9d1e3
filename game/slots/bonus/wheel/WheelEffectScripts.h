#pragma once
#include <cstdint>

#include "engine/tasks/FrameTask.h"
#include "game/fx/EffectsControllerScriptBase.h"

namespace Velmora {

class RichText;

/// Rises from the lower edge with the wedges that were won, and counts their sum.
class WheelCalculationWindowScript : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> NumberText, TotalText;
  /// Places for wedges, taken in this order.
  std::vector<Ref<SceneObject>> Wedges;
  Ref<SceneObject> MovingRoot;
  float XOffset = 0;

  /// None when all are taken.
  Ref<SceneObject> TakeSlot();
  /// Shown two seconds later. A wedge that bears no plain number adds nothing.
  FrameTask coTryAddToTotal(Ref<SceneObject> wedge);
  /// The same for a sum that takes the place of the one so far.
  FrameTask coSetTotal(std::int64_t total);
  /// The whole sum, at once.
  void CutOffRollUp();
  /// The caption stays in the window when the number leaves it.
  void ReAttachTotalText();

  void Start() override;
  void Update() override;

 private:
  void Show(std::int64_t value);

  std::int64_t totalWinning = 0, currentValue = 0, rollUpStep = 1;
  bool isRollingUp = false;
  std::size_t NumOfWedgesHaveBeenShown = 0;
};

/// On the copy of a wedge that was won: it leaps from the wheel into its place in the window.
class WedgeEffectScript : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  FrameTask coFly(Ref<SceneObject> destinationWedge, bool instant);
  /// It stays unseen from now on.
  void Clear();

 private:
  FrameTask playPostLandingAnimation();

  bool HasBeenCleared = false;
};

/// A hint that bounces up from below.
class HintTextScript : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void StartAnimation(float y, bool goAway);

 private:
  FrameTask coAnimate(float y, bool goAway);
  TaskHandle animation;
};

/// Lets a wedge flicker in blue. No template uses it yet.
class WedgeShiningEffectScript : public EffectsControllerScriptBase {
 public:
  static void Describe(ClassTable& table);
  Ref<SceneObject> WedgeMesh;

 protected:
  void controllerUpdate() override;
};

/// Stops its particles coming after `TimeDelay` and `EmitTime`, unless that is 0. No template uses it yet.
class PaylineSparcleControllerScript : public EffectsControllerScriptBase {
 public:
  static void Describe(ClassTable& table);
  float TimeDelay = 0, EmitTime = 1;

 protected:
  void controllerUpdate() override;
};

/// A light that drifts over a pick game: round and round to the right, and to and fro in height.
/// No template uses it yet.
class PortennaPickerHighLightScript : public Component {
 public:
  static void Describe(ClassTable& table);
  /// From the middle.
  float width = 2400, height = 400;
  float velocityX = 600, velocityY = 200;

  void Update() override;
};

}  // namespace Velmora
