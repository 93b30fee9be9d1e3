#pragma once
#include "game/strip/StripSubView.h"

namespace Velmora {

/// The game's own strip: its lights and its music, and the way from a chosen challenge to the tables.
class BlackjackStripSubView : public StripSubView {
 public:
  static void Describe(ClassTable& table) { StripSubView::Describe(table); }

  FrameTask PrepareView() override;
  FrameTask PlayOpeningAnimation() override;
  void HelpButtonTapped() override;
  /// Greets the player, brings the first dots in, and leads him to his first challenge.
  void SetupStripTutorialChoreography();

 protected:
  void StartMusic() override;
  FrameTask coLoadLevel(std::string mapText) override;
  float GetPathZOffset() const override { return 5; }
  void SetMapBounds() override;
  FrameTask BuildEffectWithNameOnPosition(std::string name, std::string zone, Vector3 position,
                                          Ref<SceneObject> parent) override;

  void DialogOpened(Ref<Dialog> dialog) override;
  void DialogClosed(Ref<Dialog> dialog) override;
  void ShowChallengeDialog(int challengeId, std::string gameToReturnTo, Callback<> failed) override;
  FrameTask NewChallengeActivationHelper(int challengeId) override;
  void PrepareForZoneUnlock(int zone) override;
  void PositionCameraToFirstWaypointForZone(int zone) override;

 private:
  FrameTask coLeadToFirstChallenge();

  bool greets = false;
};

}  // namespace Velmora
