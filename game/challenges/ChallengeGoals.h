#pragma once
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/value/Decimal.h"
#include "game/net/models/Challenges.h"

namespace Velmora {

class Sprite;

/// Bronze, silver and gold.
constexpr int CHALLENGE_STARS = 3;
/// In place of a goal's game. What is asked of hands counts at the tables only.
constexpr std::string_view ANY_GAME = "None";

inline bool HasAllStars(const Challenge& challenge) { return challenge.completedStars == CHALLENGE_STARS; }
inline bool NeedsAllGoals(const Challenge& challenge) { return challenge.goalRelationship == "AND"; }
bool CountsInGame(const Goal& goal, std::string_view game);
/// One of its goals at least. A finished one asks for no other game.
bool CountsInGame(const Challenge& challenge, std::string_view game);
/// Where the player can go on with it.
std::vector<std::string> GamesOf(const Challenge& challenge);

/// Towards the next star, from 0 to 1, where it stays after the last: the mean of the goals when all are
/// needed, else the best one's. With a game, the best of those that count there.
Decimal ProgressOf(const Challenge& challenge, std::optional<std::string_view> game = {});
/// Of a star's clipped sprite.
void FillFromBottom(Ref<Sprite> star, Decimal part);

/// How a goal is shown.
struct GoalLook {
  std::string description, quantity, icon;
  /// The name of the only one that counts, if there is such.
  std::string game;
  /// The icon of a hand's total; empty for goals that have none.
  std::string hitNumberIcon;
  bool hasIconCircle = false;
  /// It is one of the tables' kinds of goal.
  bool isKnown = false;
};
GoalLook LookOf(const Goal& goal);

/// What the walk-through says. Empty for a step or a kind of goal that there isn't.
struct BlackjackChallengeHelpData {
  static std::string GetTutorialHelpString(const Challenge& challenge, int index);
  static std::string GetChallengeTypeHelpString(const Goal& goal);
};

}  // namespace Velmora
