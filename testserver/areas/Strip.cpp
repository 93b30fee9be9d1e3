// The strip as far as start-up and recovery ask for it: whether it is open, and the challenge that opens it.
#include "testserver/Casino.h"
#include "testserver/areas/Levels.h"

namespace Velmora::ServerSide {
namespace {

void TellStrip(Call& call, Json& startUp) {
  const Json strip =
      Json::Object({{"GameType", "Blackjack"}, {"StripIsUnlocked", IsUnlocked(call.player, "Strip")}});
  startUp.Set("StripsUnlocked", Json::List({strip}));
}

Json Challenges(Call& call) {
  const bool isOpen = IsUnlocked(call.player, "Strip");
  const Json goal =
      Json::Object({{"ActionId", "None"}, {"Complete", isOpen}, {"PercentComplete", int(isOpen)}});
  const Json opening = Json::Object({{"ChallengeId", 0},
                                     {"Zone", "0"},
                                     {"CompletedStars", int(isOpen)},
                                     {"GoalRelationship", "AND"},
                                     {"CurrentGoals", Json::List({goal})}});
  return Json::Object(
      {{"ActiveChallengeId", 0}, {"Challenges", Json::List({opening})}, {"ChallengeTotal", 1}});
}

}  // namespace

void AddStrip(Casino& casino) {
  casino.Route("GET", "challenges/strip/Blackjack", Challenges);
  casino.startUp.Add(TellStrip);
}

}  // namespace Velmora::ServerSide
