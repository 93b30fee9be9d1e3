#pragma once
#include <string>

#include "engine/tasks/Callback.h"
#include "game/hud/PopSlideItem.h"

namespace Velmora {

class Renderer;
class RichText;
class SlotsSubView;
class Sprite;

/// How a button of the bet panel looks: its child "Base" has a colour for each state.
class PopsicleButton : public Component {
 public:
  enum class State { Unlocked, Locked, Active };
  static void Describe(ClassTable& table);

  /// Seen while it is locked.
  Ref<SceneObject> lockObject;
  /// Below this level it only looks locked.
  int unlockLevel = 0;

  void Show(State newState);
  bool IsLocked() const { return state == State::Locked; }

 private:
  State state = State::Unlocked;
  std::string unlockedSprite;
};

/// The bet panel: a drawer at the lower edge, of which a line of text is always seen. It has the bet for each
/// line, which is a rung of `BlackJackConfig::SlotsLineBets`, and the buttons for Bet Max, auto-spin and the
/// paytable.
class Popsicle : public PopSlideItem {
 public:
  static constexpr const char* LASTBETKEY = "LastBet";
  static void Describe(ClassTable& table);

  Ref<RichText> message, betLineText;
  Ref<Sprite> gripSprite;
  /// The arrow on the grip.
  Ref<SceneObject> slideSymbol;
  Ref<PopsicleButton> AutoSpinButton, plusBetButton, minusBetButton, betMaxButton;
  /// They are grey while it is locked.
  std::vector<Ref<Renderer>> LockFill;
  /// May be missing.
  Ref<SceneObject> HelpButtonObject;
  /// What is below the screen while it is closed.
  Ref<SceneObject> BetUIObject;

  Ref<SlotsSubView> parentView;
  /// So many tokens fly; Bet Max is refused meanwhile.
  int waitForSpin = 0;
  /// The offer of chips that waits for the panel to close.
  Callback<bool> OnCloseCallback;

  // The bet
  int GetWagerPerLine() const;
  static int GetMinimumBet();
  int BetLineIndex() const { return betLineIndex; }
  bool AtMinBet() const { return betLineIndex == 0; }
  /// That of the player's last visit, or else of his level.
  void RestoreBetline();
  void SetBetline(int index);
  /// As far as need be for the player to pay for a spin.
  void ReduceBet(int numPaylines);

  // What it shows
  bool IsOpen() const { return GetState() == State::OPEN; }
  void SetMessage(std::string text);
  void StopAutospin(bool preserveAutoSpins);
  void ResumeAutoSpins();
  void Lock() override;
  void Unlock() override;

  // Its buttons
  void OnPopPopsicle();
  void OnBetLinePlus() { Step(1); }
  void OnBetLineMinus() { Step(-1); }
  void OnBetMax();
  void OnAutoSpin();
  void OnPays();

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  FrameTask OnOpen() override;
  FrameTask OnClose() override;

 private:
  void Step(int rungs);
  void ShowAutoSpinLock(bool willLevelUp);
  void ShowHelpButton(bool show);
  void ShowLock(bool isLocked);
  void Slide(bool open);

  int betLineIndex = 1;
  /// The player sees the auto-spin button light up before it goes.
  bool delayClose = false;
  /// The buttons' place in the open panel, and how much lower they must be to be out of sight.
  float betAreaY = 0, betAreaAdjustment = 0;
};

}  // namespace Velmora
