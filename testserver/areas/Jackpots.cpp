/*
 * Keeps jackpots that others seem to win and lists them for the game, on request and in the
 * start-up answer. The entries come from hooks of the single games; here they are gathered,
 * filtered by game and wrapped with the common settings.
 */
#include "testserver/areas/Jackpots.h"

namespace Velmora::ServerSide {
namespace {

/// They win in turn; the first two are the player's friends.
constexpr std::int64_t WINNERS[] = {201, 202, 301, 302};
constexpr std::size_t WINS_KEPT = 8;

}  // namespace

Pot Pot::StartingAt(Decimal start) {
  Pot pot{.start = start};
  // Each round starts from `start` again, so growth doesn't add up: 15,000 gives past wins of
  // 18,000, 15,750, 20,250 and 16,500.
  for (const Decimal grown : {1.2_dec, 1.05_dec, 1.35_dec, 1.1_dec}) {
    pot.balance = (start * grown).Floor();
    pot.GoesToSomebodyElse();
  }
  return pot;
}

void Pot::GoesToSomebodyElse() {
  // Without any wins `last` is the first of WINNERS, so 202 begins, followed by 301, 302 and 201.
  const auto last = wins.empty() ? WINNERS : std::ranges::find(WINNERS, wins[0].facebookAppScopedId);
  // Must come before `Reset`, which overwrites the balance that was won.
  wins.insert(wins.begin(), {WINNERS[(last - WINNERS + 1) % std::size(WINNERS)], balance});
  if (wins.size() > WINS_KEPT) wins.pop_back();
  Reset();
}

Json Pot::Entry(std::string_view game) const {
  return Json::Object({{"GameId", game}, {"Balance", ToJson(balance)}, {"WinEvents", ToJson(wins)}});
}

Json Jackpots(Call& call, std::string_view game) {
  Json all = Json::List(), wanted = Json::List();
  call.casino.The<JackpotGames>().Tell(call, all);
  for (const Json& entry : all.Items()) {
    if (game.empty() || entry["GameId"].Text() == game) wanted.Add(entry);
  }
  return Json::Object({{"IsDisabled", false},
                       {"BoundLowPercent", ToJson(0.8_dec)},
                       {"BoundHighPercent", ToJson(1.05_dec)},
                       {"ClientChangeRate", ToJson(0.27_dec)},
                       {"GameJackpots", std::move(wanted)}});
}

void AddJackpots(Casino& casino) {
  casino.Route("GET", "slotsprogressives/State",
               [](Call& call) { return Jackpots(call, call.Query("gameId")); });
  casino.startUp.Add([](Call& call, Json& startUp) { startUp.Set("Jackpots", Jackpots(call)); });
}

}  // namespace Velmora::ServerSide
