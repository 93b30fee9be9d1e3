#pragma once
#include "game/challenges/dialog/ChallengePager.h"

namespace Velmora {

class StripChallengeDialogV2;

/// The challenge dialog, on the strip and over a game:
///
///     StripChallengeDialogV2Container::Open(challengeId, {.treatForGameView = true});
///
/// It never calls the server. Its button raises `ChangeActiveChallenge`, and the strip's page does the rest.
class StripChallengeDialogV2Container : public ChallengePager {
 public:
  static constexpr const char* PATH = "prefabs/Dialogs/Challenges/StripChallengeDialogV2";
  static void Describe(ClassTable& table) { ChallengePager::Describe(table); }
  static bool Open(int challengeId, ChallengeOccasion how = {}) {
    return ChallengePager::Open(PATH, challengeId, std::move(how));
  }

  /// This page's button, and closing, lead back to that game. Nothing for an empty name.
  void SetUpButtonsForFirstChallengeInNewZone(const std::string& gameToReturnTo);

  /// Without arrows and button.
  void ShowTutorial(bool show);
  std::vector<Ref<SceneObject>> GetTutorialTargets() const;

  bool OnAndroidBackButtonPressed() override;
  void OnDeactivated(bool animateOut) override;

 private:
  void FillPage() override;
  void Log(TrackingCommon event) const override;
  void ActionPressed(int challengeId);
  void Collect();
  FrameTask coCollect();

  Ref<StripChallengeDialogV2> page;
  /// The challenge whose button only closes.
  std::optional<int> firstChallengeId;
  bool isCollected = false;
};

}  // namespace Velmora
