#pragma once
#include <cstdint>

#include "game/views/loading/ViewTransition.h"

namespace Velmora {

class RichText;

/// Covers the way into a bonus game or free spins, and back: decorations pop up, a character slides in, and
/// its speech bubble tells what comes or what was won. It ends together with the object that it hangs on.
///
/// A machine's template starts from "slots/BonusTransition".
class BonusGameTransition : public ViewTransition {
 public:
  static void Describe(ClassTable& table);

  /// It stays after its end, until a button of its template sends `Share` or `CancelShare`.
  bool shouldShowShareButton = false;
  void Share();
  void CancelShare() { Share(); }

  void Awake() override;

 protected:
  /// In the bubble, from the top.
  struct Words {
    std::string game, bonus, message;
  };
  virtual Words WordsToSay() const;
  virtual void PlaySound() const {}
  /// Pose, words and their looks.
  virtual void Prepare();
  bool IsReturning() const { return type == ViewTransitionType::BONUSGAME_OUT; }
  void ColorMessage(bool asReturning);

  FrameTask PrepareToLoad() override;
  FrameTask PrepareToExit() override;

  Ref<SceneObject> backgroundItems, character, dialogBubble;
  Ref<RichText> dialogBubbleGameText, dialogBubbleBonusText, dialogBubbleMessageText;
  bool hasWinPose = true;

 private:
  FrameTask coShowTransition();
  FrameTask coHideTransition();
  FrameTask CoShare();

  Ref<SceneObject> blockingPanel;
  bool HasPressed = false, readyToExit = false;
};

/// What announces the pick game or the wheel of a theme whose transition has no words of its own.
/// The game doesn't use it yet.
struct BonusText {
  static std::string GetTitleText(std::string_view gameName);
  static std::string GetHintText(std::string_view gameName);
};

/// For a machine that has no words of its own.
class GenericBonusGameTransition : public BonusGameTransition {
 public:
  static void Describe(ClassTable& table) { BonusGameTransition::Describe(table); }

 protected:
  Words WordsToSay() const override;
  void PlaySound() const override;
};

/// The way into Rurezozu's bonus games, and back.
class RurezozuBonusGameTransition : public BonusGameTransition {
 public:
  static void Describe(ClassTable& table) { BonusGameTransition::Describe(table); }

 protected:
  Words WordsToSay() const override;
  void PlaySound() const override;
  void Prepare() override;
};

/// Into free spins and out of them.
class RizazedBonusGameTransition : public BonusGameTransition {
 public:
  RizazedBonusGameTransition() { hasWinPose = false; }
  static void Describe(ClassTable& table) { BonusGameTransition::Describe(table); }

  /// To be set before it starts: the first on the way in, the second on the way out.
  int numberOfFreeSpins = 0;
  std::int64_t freeSpinWinTotal = 0;

 protected:
  Words WordsToSay() const override;
  void PlaySound() const override;
  void Prepare() override;
};

}  // namespace Velmora
