#pragma once
#include <cstdint>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/CountedLock.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/TaskHandle.h"

namespace Velmora {

class Animator;
class RichText;
class ScalingButton;
class Sprite;

/// The player has won a jackpot: the screen darkens, a banner drops in with the amount, and waits to be
/// collected. It stands at the middle of the screen's upper edge.
class ProgressiveWinCelebration : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> effect;
  /// The banner.
  Ref<SceneObject> BaseObject;
  Ref<Sprite> BaseSprite, alphaMask;
  Ref<RichText> numberText;
  Ref<Animator> JackpotLetters;
  Ref<ScalingButton> CollectButton;

  /// Once for each showing, when the banner has left.
  Event<> Closed;

  /// Puts it out of sight.
  void initilize();
  /// With `rollUpWin`, collecting lets the chip meter catch up with the balance.
  void showWinCelebration(std::int64_t amount, bool rollUpWin);
  /// Collects for the player, if he hasn't. After `LEAVING_SECONDS` the last coin has fallen.
  void hideWinCelebration();
  static constexpr float LEAVING_SECONDS = 4.1f;

 private:
  enum class Stage { Hidden, Showing, Hiding };

  FrameTask coTakeLevelArt();
  FrameTask coShowWinCelebration();
  void processWin();
  FrameTask coCountDown();
  FrameTask coHideWinCelebration();

  Stage stage = Stage::Hidden;
  CountedLock cover;
  TaskHandle showingOrHiding, countDown;
  Vector3 shownPosition;
  float startingAlpha = 1;
  std::int64_t Amount = 0;
  bool rollupValueOnWin = false, collectPressed = false;
};

}  // namespace Velmora
