#pragma once
#include <optional>

#include "game/dialogs/SliderDialog.h"
#include "game/progressive/ProgressiveDataModelElement.h"

namespace Velmora {

class SlotsProgressiveSubsymbol;
class Sprite;

/// Shows again and again how a machine's jackpot is won, over a strip of those who have won it lately.
class SlotsProgressiveHelpDialog : public SliderDialog {
 public:
  static void Describe(ClassTable& table);

  /// The lesson of the bet, and that of the marks.
  Ref<SceneObject> helpSection1GO, helpSection2GO;
  /// The plus button, with its effects while the bet is too low and when it is high enough.
  Ref<SceneObject> step1GO, step1ButtonEffectActive, step1ButtonEffectIdle;
  /// The bet for each line, the whole bet, and the sentence that says what it takes.
  Ref<RichText> step1Text, step2ButtonText, leastBetText;
  Ref<Sprite> step2ButtonFill;
  Ref<SceneObject> step2ButtonEffectActive;
  Ref<SlotsProgressiveSubsymbol> step3Symbol;

  void SetupDialog(const std::optional<ProgressiveDataModelElement>& jackpot);
  void Start() override;

 private:
  void OnAnimateInComplete() override;
  void OnSliderEndDrag(Vector2 dragOffset) override;
  void FitSlider();
  int LastCardIndex() const;

  FrameTask coTeach();
  FrameTask coPressPlus();
  FrameTask coChangeSection(Ref<SceneObject> leaving, Ref<SceneObject> coming);
  void ShowBet(int level);
  void ShowQualified(bool isQualified);

  TaskHandle lesson;
};

}  // namespace Velmora
