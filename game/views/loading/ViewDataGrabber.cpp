/*
 * Fetches the server's data for a page before the page is made. For a machine it stores the
 * metadata, refreshes the strip state on the way and answers the name of the page to open. Without
 * metadata there is no page name, while a failed strip state doesn't stop the page.
 */
#include "game/views/loading/ViewDataGrabber.h"

#include <fmt/format.h>

#include "engine/world/World.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/net/GameServer.h"
#include "game/net/models/Challenges.h"
#include "game/net/models/games/Slots.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {
namespace {

/// The name becomes part of a template's path, so only one of the machine's own pages will do.
std::string KnownPage(const std::string& gameName, const std::string& gameToLaunch) {
  using enum CommonConfig::CommonGameTypes;
  // This bonus page is compared by its full name, apart from the names that GetGameName builds
  // below.
  if (gameName == CommonConfig::GAME_RIZAZED && gameToLaunch == "Rizazed_TwoBonus") return gameToLaunch;
  for (const auto bonus : {WheelBonus, PickBonus, RingBonus, HiLoBonus, HogBonus, DiceBonus}) {
    if (gameToLaunch == CommonConfig::GetGameName(gameName, bonus)) return gameToLaunch;
  }
  // Whatever else the server names is dropped in favour of the machine's main page.
  return gameName;
}

}  // namespace

bool ViewDataGrabber::NeedsGameData(std::string_view gameName) {
  return gameName == CommonConfig::GAME_RIZAZED || gameName == CommonConfig::GAME_RUREZOZU;
}

Task<std::optional<std::string>> ViewDataGrabber::coGetGameData(std::string gameName) {
  const auto metaData = co_await GameServer::GetInstance()->Game_GetMetaData(gameName, true);
  if (!metaData) {
    KQLog::LogError(fmt::format("Error getting game state for gameName[{}]", gameName));
    co_return std::nullopt;
  }
  The<CurrentMachine>().metaData = metaData;
  // For the challenge beside the reels; the machine can be played without.
  co_await coGetStripData();
  co_return KnownPage(gameName, metaData->GameToLaunch());
}

Task<bool> ViewDataGrabber::coGetStripData() {
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  const bool isOutdated = BlackJackConfig::STRIPSTATE_REFETCH_ENABLED || The<StripStateNotice>().isNeeded;
  // A state that is there is kept unless the setting asks for a fetch each time or a notice has
  // marked it outdated.
  if (player->currentStripState && !isOutdated) co_return true;
  const auto state = co_await GameServer::GetInstance()->Strip_GetState(true);
  if (!state) {
    KQLog::LogError("Failure getting strip state");
    co_return false;
  }
  // Cleared only once a state has come: after a failure the notice stands, and the next call asks
  // again.
  The<StripStateNotice>().isNeeded = false;
  player->ProcessNewStripState(state);
  co_return true;
}

}  // namespace Velmora
