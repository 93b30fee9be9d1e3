#pragma once
#include "game/hud/accumulators/BaseAccumulator.h"

namespace Velmora {

/// One place in a row: an empty picture, on which a filled one pops up when it is earned.
class CountIcon : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// The burst may be none.
  void Initialize(Ref<SceneObject> filledTemplate, Ref<SceneObject> emptyTemplate,
                  Ref<SceneObject> sparkleBurst);
  bool IsFilled() const { return isFilled; }
  void SetIcon(bool fill);
  void FillIcon();
  void SetVisible(bool isVisible);
  void Fade(bool fadeIn, float fadeTime, float delay = 0);

 private:
  Ref<SceneObject> filledIcon, emptyIcon, iconSparkleBurstTemplate;
  bool isFilled = false, visible = true;
};

/// Counts a machine's free-spin symbols on a row of five icons.
class TextIconAccumulator : public BaseAccumulator {
 public:
  static constexpr int ICON_COUNT = 5;
  TextIconAccumulator() { style.meterTravel = 608; }
  static void Describe(ClassTable& table);

  /// With a `CountIcon`.
  Ref<SceneObject> CountIconTemplate;

  void Initialize(Ref<SceneObject> accumIconTemplate, Ref<SceneObject> meterEffect) override;
  /// Builds the row.
  void SetCountIcon(Ref<SceneObject> filledTemplate, Ref<SceneObject> emptyTemplate,
                    Ref<SceneObject> sparkleBurst);
  /// Icons beyond the count stay as they are.
  void SetAccumulation(int count) override;

 protected:
  void TrayMoves(bool opening) override;
  void ShowStep(int count) override;
  void ShowReset() override;

  /// Of the first icon on the open tray.
  Vector3 rowPlace{192, 20, 0};

 private:
  std::vector<Ref<CountIcon>> countIcons;
};

/// The same without a text or a sound, and with a gauge that shows the exact fraction.
class AccumulatorIcon : public TextIconAccumulator {
 public:
  AccumulatorIcon();
  static void Describe(ClassTable& table) { TextIconAccumulator::Describe(table); }
};

}  // namespace Velmora
