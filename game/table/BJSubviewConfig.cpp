#include "game/table/BJSubviewConfig.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"

namespace Velmora {
namespace {

/// In the order of `PlaySpeed`.
constexpr float PLAY_SPEED_ANIMATION_FACTORS[] = {0.75f, 0.5f, 1};
constexpr float RECOVERY_ANIMATE_INTERVAL_FACTOR = 0.1f;

}  // namespace

BJSubviewConfig::PlaySpeed BJSubviewConfig::StoredPlaySpeed() {
  const int stored = The<KeyValueStore>().GetInteger(PLAY_SPEED_KEY, int(PlaySpeed::Turbo));
  return stored >= 0 && stored < std::ssize(PLAY_SPEED_ANIMATION_FACTORS) ? PlaySpeed(stored)
                                                                          : PlaySpeed::Turbo;
}

std::string BJSubviewConfig::GetSidebetRulesBundleName(std::string_view gameName, std::string_view roomName) {
  return fmt::format("{}/_{}/{}", BlackJackConfig::BUNDLE_HELP_SIDEBETS, gameName, roomName);
}

bool BJSubviewConfig::IsMainViewHUDItemVisible(HUDElementType type) const { return IsShownBesideAGame(type); }

float BJSubviewConfig::GetAnimateInterval(float seconds, bool ignorePlaySpeed) const {
  if (isRecovering) return seconds * RECOVERY_ANIMATE_INTERVAL_FACTOR;
  return ignorePlaySpeed ? seconds : seconds * PLAY_SPEED_ANIMATION_FACTORS[int(playSpeed)];
}

void BJSubviewConfig::PauseGame() {
  gamePaused = true;
  gameUnpauseTimer.Stop();
}

void BJSubviewConfig::UnpauseGame(float delaySeconds) {
  const double now = RealTime();
  if (gameUnpauseTimer.IsRunning() && now - gameUnpauseTimerStartTime >= delaySeconds) return;
  if (delaySeconds <= 0) return ResumeGameAction();
  gameUnpauseTimerStartTime = now;
  ReplaceTask(gameUnpauseTimer, After(RealSeconds(delaySeconds), [this] { ResumeGameAction(); }));
}

void BJSubviewConfig::DelayGameAction(std::function<FrameTask()> action) {
  if (std::exchange(delayedGameAction, std::move(action)))
    KQLog::LogError("Previously delayed game action being overwritten! This shouldn't be possible.");
}

void BJSubviewConfig::ResumeGameAction() {
  gamePaused = false;
  if (!delayedGameAction) return;
  StartTask(After(GameSeconds(RESUME_GAME_ACTION_DELAY_INTERVAL()), [this] {
    if (const auto action = std::exchange(delayedGameAction, {})) StartTask(action());
  }));
}

}  // namespace Velmora
