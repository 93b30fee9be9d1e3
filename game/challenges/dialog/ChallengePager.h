#pragma once
#include <memory>

#include "engine/motion/Ease.h"
#include "game/analytics/TrackingIds.h"
#include "game/audio/SoundList.h"
#include "game/dialogs/Dialog.h"

namespace Velmora {

struct Challenge;

/// Why a challenge is shown.
struct ChallengeOccasion {
  /// Over a game: there is no paging, and the button leads to the strip.
  bool treatForGameView = false;
  /// It has just become the active one; it has just earned a star.
  bool newChallenge = false, justCompleted = false;
  /// When the first page is built.
  Callback<Ref<Dialog>> callback;
  /// Instead, when the dialog can't be had.
  Callback<> failed;
};

/// A dialog with a page for each challenge, and arrows that slide from one to the next. Every page is a new
/// copy of "Body/Center".
class ChallengePager : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }

  /// None, and logged, when the player's state lacks it.
  static std::shared_ptr<Challenge> KnownChallenge(int challengeId);
  /// For a challenge that the player's state lacks, the dialog closes.
  void ShowChallengeDialogWithChallengeId(int challengeId, ChallengeOccasion how = {});
  void ShowChallengeDialogWithChallengeMeta(std::shared_ptr<Challenge> challenge, ChallengeOccasion how = {});
  /// That of the page in the middle.
  const std::shared_ptr<Challenge>& GetCurrentChallengeMeta() const { return currentChallengeMeta; }
  /// It has opened, and no page slides.
  bool IsAtRest() const { return hasOpened && !sliding.IsRunning(); }

  /// Closes this dialog alone, and runs the cancel callback; once.
  void CloseDialog();
  bool OnAndroidBackButtonPressed() override;

  void Awake() override;

 protected:
  /// Answers false, and opens nothing, for a challenge that the player's state lacks.
  static bool Open(std::string path, int challengeId, ChallengeOccasion how);

  virtual void FillPage() = 0;
  /// With the challenge in the middle.
  virtual void Log(TrackingCommon event) const = 0;
  void OnAnimateInComplete() override;
  virtual void ShowArrows(bool show);

  /// How the pages slide: so far that they leave the widest screen.
  float pageDistance = 2500;
  Ease slideEase = Ease::BackOut;
  /// The analysts hear of each page; otherwise of the dialog only.
  bool logsEachPage = true;

  ChallengeOccasion occasion;
  /// The page in the middle.
  Ref<SceneObject> dialogUiRoot;
  Ref<SceneObject> leftButton, rightButton;

 private:
  /// None where the strip ends, or the player hasn't come yet.
  std::shared_ptr<Challenge> Neighbour(int direction) const;
  void ShowPage(std::shared_ptr<Challenge> challenge);
  void TurnBy(int direction);
  FrameTask coSlide(int direction);

  std::shared_ptr<Challenge> currentChallengeMeta;
  Ref<SceneObject> blankPage;
  TaskHandle sliding;
  bool hasOpened = false, isClosed = false;
};

}  // namespace Velmora
