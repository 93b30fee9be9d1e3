#pragma once
#include "game/challenges/dialog/ChallengePager.h"
#include "game/challenges/dialog/ChallengeWidgets.h"

namespace Velmora {

struct Goal;
class Sprite;

/// One goal on a page.
class ChallengeDialogV2Pane : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<ChallengeProgressController> Progress;
  Ref<RichText> descriptionText, quantityText;
  /// Names the only game that counts, in its "Name".
  Ref<SceneObject> gameBadge;
  Ref<Sprite> gameIcon, hitNumberIcon;
  Ref<SceneObject> gameIconCircle;
  /// Lies over a goal that wasn't met.
  Ref<SceneObject> topFrame;

  void SetupChallengePane(const Goal& goal);
  void SetPaneInactive() { topFrame->SetActive(true); }
};

/// One page of the challenge dialog: title, stars, goals and awards. What its buttons do is the dialog's
/// matter.
class StripChallengeDialogV2 : public Component {
 public:
  static void Describe(ClassTable& table);
  /// For one of two goals, and for a single one.
  Ref<ChallengeDialogV2Pane> paneTemplate, widePaneTemplate;
  Ref<ScalingButton> stripButton, collectButton, closeScalingButton;

  void CreateChallenge(const Challenge& challenge, const ChallengeOccasion& occasion);
  /// The page is shorter when it has no button.
  void SetActionButtons(bool tutorialMode);
  AwardIcons GetAwardIcons() const;
  /// Chips and loyalty swell and shrink until `startDoobering` is set.
  FrameTask coPulseRewards();
  bool startDoobering = false;
  /// In the order of the help's texts.
  std::vector<Ref<SceneObject>> GetTutorialTargets() const;

 private:
  void ShowTitle(const Challenge& challenge, bool isNew);
  void ShowGoals(const Challenge& challenge);
  void ShowAwards(const Challenge& challenge);
  Ref<SceneObject> Part(std::string_view path) const { return Object()->Find(path); }
  void Write(std::string_view path, std::string text) const;

  std::vector<Ref<ChallengeDialogV2Pane>> challengePanes;
  bool hasAllStars = false, completionMode = false;
};

}  // namespace Velmora
