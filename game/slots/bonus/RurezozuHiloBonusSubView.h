#pragma once
#include "engine/tasks/TaskHandle.h"
#include "game/net/models/games/BonusGames.h"
#include "game/slots/bonus/BonusSubView.h"

namespace Velmora {

class CardController;
class RichText;
class RurezozuHiLoTargetController;

/// "Hi Lo Shootout": six cards in a row. For each after the first the player shoots "higher" or "lower",
/// until he is wrong or through. It goes on from where the machine's data say it stands.
class RurezozuHiloBonusSubView : public BonusSubView {
 public:
  static void Describe(ClassTable& table);

  /// From the left.
  std::vector<Ref<CardController>> cards;

  /// "high" or "low".
  void HiLoPick(const std::string& choice);

  std::string GameName() const override;
  FrameTask PrepareView() override;
  FrameTask PlayOpeningAnimation() override;

 protected:
  void Exit() override;

 private:
  using GameOver = RurezozuHiLoBonusModels::GameOver;

  FrameTask BuildGameView();
  void InitializeHiLoGame(const HiLoGameInProgress& game);
  FrameTask coGuess(bool isHigh);
  void AwaitNextGuess();
  FrameTask IncrementWinnings(int oldTotal);
  FrameTask ExecuteGameOverState(GameOver gameOver);
  FrameTask BurnCards();

  Ref<SceneObject> BG;
  Ref<RichText> winningsNumber;
  std::vector<Ref<RurezozuHiLoTargetController>> hiloTargets;
  /// How many guesses are answered, and so the place of the last card that lies face up.
  int state = 0;
  int totalWinnings = 0;
  bool awaitsGuess = false;
  TaskHandle counting;
};

}  // namespace Velmora
