/*
 * Points the controllers of areas and games at the paths in the server's index, and restores the
 * session after a failed move. Both recoveries rest on NetworkManager's refresh; the blackjack one
 * then also fetches the strip's state and hands it to SessionPorts.
 */
#include "game/net/RadezidarIdeDodAvazadIreror.h"

#include "game/framework/KQLog.h"
#include "game/net/NetworkManager.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Challenges.h"
#include "game/net/models/Index.h"

namespace Velmora {

void Server::InitializeDynamicEndpointControllers(const Index& index) {
  if (!index.paths.Size()) {
    KQLog::LogError("api/index failed to return endpoints.");
    return;
  }
  // The pairs hold references, so the loops below change the members themselves. A key is the
  // index's name and may differ from the member's: "LowFundFlow" sets washStateFreeChips.
  const std::pair<std::string_view, ApiController&> areas[] = {
      {"Balances", balances},
      {"Bonus", bonus},
      {"BonusGames", bonusGames},
      {"Challenges", challenges},
      {"Collectibles", collectibles},
      {"Coupon", coupon},
      {"Credentials", credentials},
      {"DailyBonus", dailyBonus},
      {"Friends", friends},
      {"HourlyBonusWheel", hourlyWheelBonus},
      {"LoyaltyTimer", loyaltyTimer},
      {"LowFundFlow", washStateFreeChips},
      {"Purchase", purchase},
      {"Rewards", rewards},
      {"SlotsProgressives", progressives},
      {"TermsOfService", termsOfService},
  };
  const std::pair<std::string_view, ApiController&> games[] = {
      {"DrelmJackBlackjack", drelmJackBlackjack},
      {"FreeBetBlackjack", freeBetBlackjack},
      {"ProgressiveBlackjack", progressiveBlackjack},
      {"RizazedSlots", rizazed},
      {"RurezozuSlots", rurezozu},
      {"SingleDeckBlackjack", singleDeckBlackjack},
  };
  for (const auto& [name, area] : areas) area.SetBasePath(index.GetPath(name));
  // A game that the index lacks gets an empty path, which replaces one from an earlier connection.
  for (const auto& [name, game] : games) game.SetBasePath(index.GetGamesPath(name));
}

Task<bool> Server::RecoverForBlackjack() {
  const bool isRefreshed = co_await NetworkManager::GetInstance()->AppRefresh();
  if (!isRefreshed) co_return false;
  const ServerAnswer<Challenges::State> strip = co_await Strip_GetState(true);
  // False here doesn't undo the refresh: the session is renewed, but the ports get no new strip
  // state.
  if (!strip) co_return false;
  The<SessionPorts>().processNewStripState(strip);
  co_return true;
}

Task<bool> Server::RecoverForSlotGameAction() {
  co_return co_await NetworkManager::GetInstance()->AppRefresh();
}

}  // namespace Velmora
