#pragma once
#include <functional>

#include "game/framework/storage/PersistentLocalPrefsManager.h"
#include "game/table/BJSubviewNetworkHandler.h"

namespace Velmora {

/// The middle layer of a table's page: how the table stands, and how long everything on it takes.
class BJSubviewConfig : public BJSubviewNetworkHandler {
 public:
  NAMED_MEMBER_ENUM(PlaySpeed, Fast, Turbo, Casual);
  static inline const std::string_view PLAY_SPEED_KEY = PersistentLocalPrefsManager::Keep("PlaySpeed", 1);
  /// Turbo when there is none, or none that is known.
  static PlaySpeed StoredPlaySpeed();
  static std::string GetSidebetRulesBundleName(std::string_view gameName, std::string_view roomName);

  static constexpr int COLLECTIBLE_BONUS_ID = 2, BLACKJACK_BONUS_ID = 3;
  virtual int BlackjackBonusId() const { return BLACKJACK_BONUS_ID; }

  bool IsMainViewHUDItemVisible(HUDElementType type) const override;
  void AddViewObjects(Ref<SceneObject> object) { viewObjects.push_back(object); }

  // How the table stands
  /// The room's, in whole chips.
  std::int64_t minBetLimit = 0, maxBetLimit = 0, minSideBetLimit = 0, maxSideBetLimit = 0;
  PlaySpeed playSpeed = PlaySpeed::Fast;
  /// 1 while every swing is followed by the next, else 0.
  int AutoBetCount = 0;
  /// The seat that has the turn; -1 between swings, during the deal and while the dealer plays.
  int activeIndex = -1;
  /// Chips may be put on the felt.
  bool isBetMode = false;
  /// No swing is in play.
  bool isGameEnded = true;
  /// What the player has left on the table is being laid out again: quickly, and without a word.
  bool isRecovering = false;
  /// A seat's blackjack is offered even money in place of insurance.
  bool shouldShowEvenMoney = false;
  /// From the end of the way in to the beginning of the way out.
  bool inputEnabled = false;
  /// The name of a sign on the hands' markers; every deal empties it.
  std::string nextBonusGame;
  /// How far the table's camera moves between play mode and bet mode.
  float BET_MODE_CAMERA_OFFSET = 250;

  // Pauses, while something is shown to the player. A swing goes on; only a delayed action waits.
  bool IsGamePaused() const { return gamePaused; }
  void PauseGame();
  /// After so many real seconds. Without any it leaves the pause to a delay that is running.
  void UnpauseGame(float delaySeconds = 0);
  /// It starts a moment after the next pause has ended.
  void DelayGameAction(std::function<FrameTask()> action);

  // Seconds of play. While recovering, all are a tenth of what stands here.
  static constexpr float BET_MODE_CAMERA_TRANSITION_INTERVAL = 0.3f;
  float GetAnimateInterval(float seconds, bool ignorePlaySpeed = false) const;

  // At the casual speed; shorter at the others.
  float RESUME_GAME_ACTION_DELAY_INTERVAL() const { return Scaled(1); }
  float BLACKJACK_CELEBRATION_INTERVAL() const { return Scaled(0.6f); }
  float DEAL_ANIMATE_INTERVAL() const { return Scaled(0.3f); }
  float HAND_ANIMATE_INTERVAL() const { return Scaled(0.3f); }
  float END_GAME_PAUSE_ANIMATE_INTERVAL() const { return Scaled(0.25f); }
  float END_GAME_CHIP_COLLECT_ANIMATE_INTERVAL() const { return Scaled(0.3f); }
  float END_GAME_CELEBRATE_ANIMATE_INTERVAL() const { return Scaled(5); }
  float BET_CHIP_POP_ANIMATE_INTERVAL() const { return Scaled(0.1f); }
  float BET_CHIP_FADE_ANIMATE_INTERVAL() const { return Scaled(0.3f); }
  float BET_CHIP_BET_ANIMATE_INTERVAL() const { return Scaled(0.03f); }
  float BET_CHIP_SPLIT_ANIMATE_INTERVAL() const { return Scaled(0.3f); }
  float BET_CHIP_PAUSE_ANIMATE_INTERVAL() const { return Scaled(0.2f); }
  float BET_EFFECT_ANIMATE_INTERVAL() const { return Scaled(1); }
  float HAND_MARKER_UPDATE_ANIMATE_INTERVAL() const { return Scaled(0.3f); }
  float HAND_MARKER_BANNER_ANIMATE_INTERVAL() const { return Scaled(0.4f); }
  float HAND_MARKER_BANNER_PAUSE_INTERVAL() const { return Scaled(2); }
  float HAND_MARKER_POP_ANIMATE_INTERVAL() const { return Scaled(0.15f); }
  float HAND_MARKER_UNPOP_ANIMATE_INTERVAL() const { return Scaled(0.1f); }
  float INSURANCE_CHECK_ANIMATE_INTERVAL() const { return Scaled(1); }
  float INSURANCE_RESOLVE_ANIMATE_INTERVAL() const { return Scaled(1.3f); }
  float BONUS_GAME_TRANSITION_ANIMATE_INTERVAL() const { return Scaled(0.25f); }
  float COLLECTIBLE_PRESENT_ANIMATE_INTERVAL() const { return Scaled(0.25f); }
  float COLLECTIBLE_PRESENT_PAUSE_INTERVAL() const { return Scaled(0.25f); }
  float COLLECTIBLE_WIN_ANIMATE_INTERVAL() const { return Scaled(0.25f); }
  float COLLECTIBLE_WIN_PAUSE_INTERVAL() const { return Scaled(1); }
  float COLLECTIBLE_EXIT_ANIMATE_INTERVAL() const { return Scaled(0.5f); }

  // The same at every speed.
  float DEALER_DEAL_ANIMATE_INTERVAL() const { return Fixed(0.3f); }
  float DEALER_REVEAL_ANIMATE_INTERVAL() const { return Fixed(0.3f); }
  float UI_ANIMATE_INTERVAL() const { return Fixed(0.3f); }
  float FB_POP_INTERVAL() const { return Fixed(0.3f); }
  float FB_STAY_INTERVAL() const { return Fixed(1); }
  float BET_CIRCLE_LOCKED_EFFECT_REVERSE_INTERVAL() const { return Fixed(3); }
  float BET_CIRCLE_EFFECT_WORD_FADE_INTERVAL() const { return Fixed(0.25f); }
  float BET_CIRCLE_UNLOCK_EFFECT_INTERVAL() const { return Fixed(3); }
  float BET_CIRCLE_DRAG_TO_BET_DELAY_INTERVAL() const { return Fixed(1); }
  float BET_COUNTER_AUTO_HIDE_TIMEOUT() const { return Fixed(2); }
  float BET_PROMPT_DELAY_INTERVAL() const { return Fixed(15); }
  float BET_PROMPT_CHIP_BOUNCE_DELAY_INTERVAL() const { return Fixed(0.1f); }
  float BET_PROMPT_CHIP_BOUNCE_ANIMATE_INTERVAL() const { return Fixed(0.05f); }
  float BOLD_PLAY_TUTORIAL_DELAY_INTERVAL() const { return Fixed(1); }
  float COLLECTIBLES_TUTORIAL_DELAY_INTERVAL() const { return Fixed(1); }
  float STRIP_TUTORIAL_DELAY_INTERVAL() const { return Fixed(1); }

 private:
  float Scaled(float seconds) const { return GetAnimateInterval(seconds, false); }
  float Fixed(float seconds) const { return GetAnimateInterval(seconds, true); }
  void ResumeGameAction();

  bool gamePaused = false;
  TaskHandle gameUnpauseTimer;
  double gameUnpauseTimerStartTime = 0;
  std::function<FrameTask()> delayedGameAction;
};

}  // namespace Velmora
