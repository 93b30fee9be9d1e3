#pragma once
#include <string>
#include <vector>

#include "engine/motion/Tween.h"
#include "engine/tasks/CountedLock.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class RichText;
class Sprite;
class WheelWedge;

/// A meter of the side bar: a roundel with a gauge at its edge, and a tray that slides out from behind it at
/// a press and for every step. Its template has the tray open. `Initialize` comes first.
class BaseAccumulator : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  int AccumulationTotal = 10, CurrentAccumulation = 0;

  /// Either may be none.
  virtual void Initialize(Ref<SceneObject> accumIconTemplate, Ref<SceneObject> meterEffect);
  /// Moves the icon on from where it is.
  void SetOffset(Vector3 by);
  virtual void SetIconScale(Vector2 scale);
  void SetDescriptionText(std::string text);
  void SetColor(Color color) { SetColor(color, color); }
  void SetColor(Color barColor, Color wedgeColor);

  void SetAccumulationTotal(int total) { AccumulationTotal = total; }
  /// Shown at once.
  virtual void SetAccumulation(int count);
  /// One more, after the step that is being shown.
  FrameTask Accumulate();
  /// All that are missing, in one step.
  FrameTask AccumulateAll();
  /// Runs down, after the step that is being shown.
  void ResetAccumulation();
  bool IsAccumulationAnimationRunning() const { return steps.IsLocked(); }

  void CloseTray() { CloseTrayAfter(0); }
  /// Closes the tray; a locked one doesn't open again.
  void DisableInteraction(bool locked);
  bool IsTrayOpen() const { return barIsOpen; }
  /// As it is drawn.
  float MeterFill() const { return currentMeterFill; }

  void OnDisable() override;

 protected:
  static constexpr float TRANSITION_SECONDS = 0.25f, FADE_SECONDS = 0.15f;
  /// For a fill from empty to full.
  static constexpr float SWEEP_SECONDS = 2;
  /// How far what lies on the tray slides with it.
  static constexpr float CONTENT_TRAVEL = 370;

  struct Style {
    float meterTravel = 498, iconDepth = -10;
    /// The ends of the gauge are hidden: a fill other than 0 is drawn between these.
    float leastFill = 0.08f, mostFill = 0.93f;
    bool isHeard = true;
  } style;

  /// The tray has begun to move.
  virtual void TrayMoves(bool opening) {}
  /// The tray has opened for a step of so many.
  virtual void ShowStep(int count) {}
  virtual void ShowReset() {}

  /// It goes with the tray from now on, and stands where it does when that is open.
  void SlideWithTray(Ref<SceneObject> object, float travel = CONTENT_TRAVEL,
                     float closingSeconds = TRANSITION_SECONDS);
  /// Both are refused while the tray moves.
  TaskHandle OpenTray();
  TaskHandle CloseTrayAfter(float seconds);
  void SetMeterFill(float fill);
  Tween MeterFillTo(float fill);
  void SpawnMeterEffect();

  Ref<SceneObject> bar, accumIconInstance;
  bool barLocked = false;

 private:
  struct Sliding {
    Ref<SceneObject> object;
    Vector3 open, closed;
    float closingSeconds;
  };
  struct Stretching {
    Ref<Sprite> sprite;
    Vector2 open;
  };

  float Fraction() const;
  float Drawable(float fill) const;
  void MoveTray(bool opening);
  FrameTask coOpen();
  FrameTask coClose(float delay);
  FrameTask coStep(int count);
  FrameTask coReset();

  Ref<SceneObject> meter, meterEffectTemplate;
  Ref<Sprite> barFill;
  Ref<WheelWedge> meterWedge;
  Ref<RichText> descriptionText;
  std::vector<Sliding> sliding;
  std::vector<Stretching> stretching;
  Vector3 offset;
  bool barIsOpen = false;
  float currentMeterFill = 0;
  Tween meterMove;
  TaskHandle transition;
  LockCount steps;
};

}  // namespace Velmora
