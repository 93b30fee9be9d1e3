#pragma once
#include "engine/tasks/Callback.h"
#include "game/challenges/dialog/ChallengeWidgets.h"

namespace Velmora {

struct Goal;
class ScalingButton;
class Sprite;

/// One goal as a row, of a table or of a slot machine.
class ChallengeOptionController : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<Sprite> optionPic;
  Ref<RichText> optionDescription, symbolCount;
  Ref<SceneObject> betMaxIcon;
  Ref<ChallengeProgressController> progressController;

  /// The check mark of a goal that was just completed springs up once: the goal loses that mark.
  void BuildOptionControllerWithInfo(Goal& goalInfo);

 private:
  /// The symbol as that machine's reels have it.
  FrameTask SetOptionPicWithAction(std::string machine, std::string symbol);
};

/// The upper part of a first-generation page: a row for each goal.
class CurrentChallengeDialogSection : public Component {
 public:
  static void Describe(ClassTable& table);
  float ROW_HEIGHT = 156;
  Ref<ChallengeOptionController> rowTemplate;
  /// Between the rows, each with an "NP-orText".
  std::vector<Ref<SceneObject>> separators;
  Ref<Sprite> background;

  /// `tapped` is told a row's game, unless the challenge has all its stars.
  void BuildChallengeOptionsWithInfo(Challenge& challengeMeta, Callback<std::string> tapped);
  float GetSectionHeight() const { return sectionHeight; }

 private:
  float sectionHeight = 0;
};

/// The lower part: the awards, and up to three buttons.
class AwardsDialogSection : public Component {
 public:
  static void Describe(ClassTable& table);
  float sectionHeight = 390;
  Ref<RichText> titleText, completeText, chipAwardText, loyaltyAwardText;
  Ref<SceneObject> chipsIcon, loyaltyIcon, awardEffects;
  Ref<ScalingButton> actionButton, closeButton, skipButton;
  Callback<> skipButtonCallback;

  void SetAwards(int chipAward, int loyaltyAward);
  void RemoveAwards();
  /// Names the star that the awards are for, from 0 for bronze.
  void SetTitleText(int starWorkingTowards);
  void SetChallengeComplete(bool isComplete);
  /// Without `close` the action stands alone in the middle.
  void SetButtons(const std::string& actionKey, Callback<> action, Callback<> close = {});
  /// As a third beside those two.
  void SetUpInProgressSkippableReelsView(const std::string& text);
  /// The section is shorter without them.
  void RemoveButtons();
  void turnFxOn() { awardEffects->SetActive(true); }
  float GetSectionHeight() const { return sectionHeight; }

  void Awake() override;

 private:
  Callback<> actionButtonCallback, closeButtonCallback;
};

}  // namespace Velmora
