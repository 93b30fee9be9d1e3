#pragma once
#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"

namespace Velmora {

class StripChallengeDialogV2Container;
class Tooltip;

/// The walk-through of the challenge dialog: one part after the other lies in a spot of light and is
/// explained, round and round, until the dialog closes or help is pressed again.
class ChallengeTutorial : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<ChallengeTutorial> GetInstance() { return Manager::GetInstance<ChallengeTutorial>(); }

  void HelpButtonTapped();
  /// In the challenge dialog that is open, or else in that of the active challenge; not over another dialog.
  void StartChallengeTutorial();
  void CompleteChallengeTutorial();
  bool IsChallengeTutorialInProgress() const { return walking.IsRunning(); }

 private:
  void Begin(Ref<StripChallengeDialogV2Container> opened);
  FrameTask coWalk();
  FrameTask coExplain(Ref<SceneObject> target, std::string text);

  TaskHandle walking;
  Ref<StripChallengeDialogV2Container> dialog;
  Ref<Tooltip> tooltip;
};

}  // namespace Velmora
