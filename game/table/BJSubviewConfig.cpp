#include "game/table/BJSubviewConfig.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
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

}  // namespace Velmora
