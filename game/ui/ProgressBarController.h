#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"
#include "engine/value/Color.h"

namespace Velmora {

template <class T>
class Task;
using FrameTask = Task<void>;
class Sprite;

/// A meter that is filled from the left, with round ends at every length. Its children: "ProgressBarBG",
/// "ProgressFill", and over them "ProgressFlash", a bright copy of the fill that can blink, and
/// "ProgressHilite".
class ProgressBarController : public Component {
 public:
  static void Describe(ClassTable& table);

  /// How long the fill is when it is full, in units; 0: as the template draws it.
  float MeterPixelWidth = 0;

  /// From 0 to 1; what lies beyond is held there.
  void SetProgressMeter(float progress);
  float PercentProgress() const { return percentProgress; }
  /// In so many seconds of play.
  FrameTask TweenMeterProgress(float endProgress, float duration);
  /// Never shorter than its round ends.
  void SetMeterWidth(float width);
  void SetMeterScale(Vector2 scale) { Object()->SetLocalScale({scale.x, scale.y, 1}); }
  void SetMeterColor(Color color) { SetMeterColorGradient(color, color); }
  void SetMeterColorGradient(Color top, Color bottom);
  void SetMeterFlashColor(Color color);
  void SetProgressBarAlpha(float alpha);
  void TweenProgressBarAlpha(float alpha, float seconds);
  void FlashMeter(int flashes, float duration);

  void Awake() override;

 private:
  FrameTask coFlashMeter(int flashes, float duration);
  std::vector<Ref<Sprite>> Sprites() const;

  Ref<Sprite> background, fill, flash, highlight;
  /// What the round ends need.
  float narrowest = 0;
  /// How much longer the background is than the full fill.
  float border = 0;
  float percentProgress = 0;
  TaskHandle flashing;
};

}  // namespace Velmora
