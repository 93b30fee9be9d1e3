#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class Renderer;
class RichText;

/// The window of a bonus win, whose amount counts up and grows.
class WinCelebrationWindowController : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> TitleText, NumberText, ShadowNumberText;
  /// Is tinted cyan, if there is one.
  Ref<Renderer> NumberTextObj;
  // To be set before it starts. `NPTitle` is for a child "NP-titleText", `Unit` follows the amount.
  std::int64_t TotalWin = 1'000'000'000;
  std::string Title, NPTitle, Unit;

  float totalAddingTime = 3, deltaTimeBetweenAdding = 0.05f;
  /// How much larger the amount is at the end.
  float scaleFactor = 1.7f;
  int startNumberPercentage = 20;

  void Start() override;

 private:
  FrameTask coCountUp();
  void ShowNumber(double progress, Vector3 originalScale) const;
};

}  // namespace Velmora
