/*
 * Gives the server's areas their paths from the index, finds a game's controller by name, and puts
 * the session in order after a failed move. Both recoveries refresh the session through
 * NetworkManager first and only then ask for state, because what was known before the failure may
 * no longer hold. Their answer tells the request that failed whether it can go on.
 */
#include "game/net/GameServer.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "game/framework/KQLog.h"
#include "game/net/NetworkManager.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Challenges.h"
#include "game/net/models/Index.h"
#include "game/net/models/games/Slots.h"

namespace Velmora {

const ApiController* GamesControllers::ByGameName(std::string_view gameName) const {
  // The pairs refer to the members themselves, so the pointer handed out lasts as long as this
  // object, though the table ends with the call.
  const std::pair<std::string_view, const ApiController&> named[] = {
      {"Rizazed", rizazed},         {"Rurezozu", rurezozu},   {"FreeBet", freeBet},
      {"Progressive", progressive}, {"DrelmJack", drelmJack}, {"SingleDeck", singleDeck},
  };
  for (const auto& [name, game] : named) {
    if (EqualIgnoringCase(name, gameName)) return &game;
  }
  return nullptr;
}

const ApiController& GamesControllers::Find(std::string_view gameName) const {
  if (const ApiController* game = ByGameName(gameName)) return *game;
  // An empty name gives "Game name () may not be empty and must match CommonConfig.GAME_*."; any
  // other unknown name leaves the middle part out.
  throw std::invalid_argument(fmt::format("Game name ({}) {}must match CommonConfig.GAME_*.", gameName,
                                          gameName.empty() ? "may not be empty and " : ""));
}

void GameServer::InitializeDynamicEndpointControllers(const Index& index) {
  if (!index.paths.Size()) {
    KQLog::LogError("api/index failed to return endpoints.");
    return;
  }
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
  // These are the index's names and not those of ByGameName: what is "FreeBet" there is
  // "FreeBetBlackjack" here.
  const std::pair<std::string_view, ApiController&> gameAreas[] = {
      {"DrelmJackBlackjack", games.drelmJack},
      {"FreeBetBlackjack", games.freeBet},
      {"ProgressiveBlackjack", games.progressive},
      {"RizazedSlots", games.rizazed},
      {"RurezozuSlots", games.rurezozu},
      {"SingleDeckBlackjack", games.singleDeck},
      {"VideoPoker", videoPoker},
  };
  for (const auto& [name, area] : areas) area.SetBasePath(index.GetPath(name));
  for (const auto& [name, game] : gameAreas) game.SetBasePath(index.GetGamesPath(name));
}

Task<bool> GameServer::RecoverForBlackjack() {
  const bool isRefreshed = co_await NetworkManager::GetInstance()->AppRefresh();
  if (!isRefreshed) co_return false;
  co_return co_await coRefreshStrip(true);
}

Task<bool> GameServer::coRefreshStrip(bool allowRecovery) {
  const ServerAnswer<Challenges::State> strip = co_await Strip_GetState(allowRecovery);
  // The new state is processed before this task ends, so whoever waits for it finds the session up
  // to date.
  if (strip) The<SessionPorts>().processNewStripState(strip);
  co_return bool(strip);
}

Task<bool> GameServer::RecoverForSlotGameAction() {
  const auto machine = The<CurrentMachine>().metaData;
  if (!machine) {
    KQLog::LogError("Error during slot game action recovery: GameManager.GetInstance().GetMetaData was NULL");
    NetworkManager::FatalFailure();
    co_return false;
  }
  // Copied before the first wait: the check below needs the page that was open when the move
  // failed, whatever the refresh does to the machine.
  const std::string currentGame = machine->GameToLaunch();
  KQLog::LogWithFilter(KQLog::LogFilter::NETWORKING,
                       "Slots Game Recovery in progress: currentGameName[" + currentGame + "]");
  const bool isRefreshed = co_await NetworkManager::GetInstance()->AppRefresh();
  if (!isRefreshed) {
    KQLog::LogError("Error during slot game action recovery: Startup failed");
    co_return false;
  }
  // The bonus games are pages of their machine: "Rurezozu_HiLoBonus".
  const std::string parentGame = currentGame.substr(0, currentGame.find('_'));
  // A name without an underscore is kept whole, since find then gives npos. No recovery is allowed
  // for this call, as it is itself part of one.
  const ServerAnswer<GameModels::MetaData> now = co_await Game_GetMetaData(parentGame, false);
  if (!now) {
    KQLog::LogError("Error during slot game action recovery: Game_GetMetaData failed");
    co_return false;
  }
  // If "Rurezozu_HiLoBonus" was open and the server now answers "Rurezozu", the failed move no
  // longer belongs to the page, so the session ends instead of repeating it.
  if (now->GameToLaunch() != currentGame) {
    KQLog::LogError("Error during slot game action recovery: new gameToLaunch[" + now->GameToLaunch() +
                    "] does not match currentGame[" + currentGame + "]");
    NetworkManager::FatalFailure();
    co_return false;
  }
  // Unlike at a table, a strip state that is already there will do.
  if (The<SessionPorts>().hasStripState()) co_return true;
  co_return co_await coRefreshStrip(false);
}

}  // namespace Velmora
