#pragma once
#include "game/challenges/dialog/ChallengePager.h"

namespace Velmora {

class AwardsDialogSection;

/// The first generation of the challenge dialog, whose goals are rows: a tap on one starts the challenge with
/// that goal's game. Only a strip page that brings no dialog of its own opens it.
class StripChallengeDialogController : public ChallengePager {
 public:
  static constexpr const char* PATH = "prefabs/Dialogs/Challenges/StripChallengeDialogContainer";
  static void Describe(ClassTable& table);
  StripChallengeDialogController();
  static bool Open(int challengeId, ChallengeOccasion how = {}) {
    return ChallengePager::Open(PATH, challengeId, std::move(how));
  }

  /// Over a game, a challenge that the store sells a way past has a button for that.
  bool skipEnable = true;
  /// What the frame needs beside its two sections.
  float PADDING = 100;

  /// The button of every page leads to that game.
  void SetUpButtonsForFirstChallengeInNewZone(const std::string& gameToReturnTo);
  /// Choosing this game only closes the dialog.
  void DisableSlotGame(std::string gameName) { lockedSlotGame = std::move(gameName); }
  /// Closes the dialog for an unlocked game, which is fetched first if need be.
  void transitionToGame(const std::string& gameName);

 private:
  void FillPage() override;
  void Log(TrackingCommon event) const override;
  void ShowArrows(bool show) override;
  void SetUpForStrip(const Challenge& challenge);
  void SetUpForGame(const Challenge& challenge);
  void Activate(const std::string& actionName);
  FrameTask coCollect();

  Ref<AwardsDialogSection> awardsSectionController;
  std::string lockedSlotGame, firstGame;
};

}  // namespace Velmora
