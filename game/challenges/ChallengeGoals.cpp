/*
 * Works out in which games a challenge's goals count, how far they have come, and how a goal is
 * worded and drawn. A goal's targetImage picks its row in KINDS, which supplies the texts, the
 * icon and whether a goal for any game is limited to TABLES. A goal without a row still counts,
 * but gets a plain look and no help text. The functions keep nothing between calls, so each answer
 * rests on the challenge or goal passed in.
 */
#include "game/challenges/ChallengeGoals.h"

#include <algorithm>

#include "engine/draw/sprites/Sprite.h"
#include "engine/value/Format.h"
#include "engine/value/Text.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"

namespace Velmora {
namespace {

/// In the texts {0} is how often or how much, and {1} the goal's parameter: a bet, a percentage or a total.
struct GoalKind {
  std::string_view targetImage, icon, description, help;
  bool hasIconCircle = false;
  /// Any other is asked of hands.
  bool isEarnedAnywhere = false;
};
// The flags at the end are false where they are left out. "Chips" sets only the first, so it has
// the circle but is still limited to the tables.
constexpr GoalKind KINDS[] = {
    {"Wins", "win", "Win {0} Hands, Betting {1} or Higher", "Win {0} hands, betting\nat least {1} chips."},
    {"WinDoubles", "doubledown", "Win {0} Doubled Hands, Betting {1} or Higher",
     "Win {0} doubled hands, with first bets\nof at least {1} chips."},
    {"WinSplits", "split", "Win {0} Split Hands, Betting {1} or Higher",
     "Win {0} split hands, betting\nat least {1} chips on each."},
    {"Blackjacks", "blackjack", "Get Dealt {0} Blackjacks", "Get dealt {0} blackjacks."},
    {"HitX", "hit", "Hit On A Hand Equal To {1}, {0} Times", "Hit on any hand of {1}, {0} times."},
    {"BetChipAmt", "chipbalance", "Bet {1}+ Chips Per Hand {0} Times",
     "Bet at least {1} chips {0} times:\non a hand, or for a split or double down."},
    {"PercentageBet", "percentbalance", "Bet {1}% of your balance {0} Times",
     "Bet at least {1}% of your chips {0} times:\non a hand, or for a split or double down."},
    {"XP", "xp", "Earn {0} Experience", "Earn {0} XP\nby betting in any game.", true, true},
    {"Chips", "vbuck", "Win {0} Chips", "Win {0} chips with your hands.\nA push brings nothing.", true},
    {"Loyalty", "loyalty", "Earn {0} Loyalty", "Earn {0} loyalty points,\nin any game or from the timer.",
     true, true},
};
// What "any game" stands for when a goal is asked of hands.
constexpr std::string_view TABLES[] = {
    BlackJackConfig::GAME_BLACKJACK_SINGLE_DECK, BlackJackConfig::GAME_BLACKJACK_FREEBET,
    BlackJackConfig::GAME_BLACKJACK_PROGRESSIVE, BlackJackConfig::GAME_BLACKJACK_DRELMJACK};
/// What those texts count; one of them loses its "s".
constexpr std::string_view COUNTED[] = {"Hands", "hands", "Blackjacks", "blackjacks",
                                        "Times", "times", "points"};
/// The icons of the totals are numbered from 1, which is 12.
constexpr int TOTAL_BEFORE_FIRST_ICON = 11;

// Points into KINDS, so the result stays valid. It is null for a kind that has no row, and callers
// must check for that.
const GoalKind* KindOf(const Goal& goal) {
  const GoalKind* kind = std::ranges::find(KINDS, goal.targetImage, &GoalKind::targetImage);
  return kind == std::end(KINDS) ? nullptr : kind;
}

std::string CountOf(const Goal& goal) {
  return ConcatNumbers::formatNumberShort(goal.targetNum, 10'000, 1'000'000, true);
}

std::string Filled(std::string_view text, const Goal& goal) {
  std::string filled = Format(
      text, CountOf(goal), ConcatNumbers::formatNumberShort(goal.targetImageCount, 1'000, 1'000'000, true));
  if (goal.targetNum != 1) return filled;
  // Runs on the filled text, so "Get Dealt 1 Blackjacks" becomes "Get Dealt 1 Blackjack". The
  // words are replaced wherever they stand, so a new text shouldn't use them for the number in
  // {1}.
  for (const std::string_view plural : COUNTED)
    filled = Replace(filled, plural, plural.substr(0, plural.size() - 1));
  return filled;
}

std::string NameOfItsGame(const Goal& goal) {
  // The name is left empty for a goal that isn't bound to a single game.
  const bool isTied = !goal.actionId.empty() && goal.actionId != ANY_GAME;
  return isTied ? Localized("GAME_NAME_" + goal.actionId) : "";
}

std::string GoalsHelp(const Challenge& challenge) {
  const bool hasTwo = challenge.goals.size() == 2;
  if (hasTwo && challenge.goalRelationship == "OR") return "Reach ONE of these goals\nto win the star.";
  if (hasTwo && NeedsAllGoals(challenge)) return "Reach BOTH of these goals\nto win the star.";
  return "Reach this goal to win the star.";
}

}  // namespace

bool CountsInGame(const Goal& goal, std::string_view game) {
  // A goal bound to a game counts there and nowhere else, whatever its kind.
  if (goal.actionId != ANY_GAME) return goal.actionId == game;
  const GoalKind* kind = KindOf(goal);
  // For any game, an "XP" goal counts also outside TABLES, while a "Wins" goal counts only at
  // those tables. An unknown kind is taken to count everywhere.
  return !kind || kind->isEarnedAnywhere || std::ranges::count(TABLES, game);
}

bool CountsInGame(const Challenge& challenge, std::string_view game) {
  return HasAllStars(challenge) ||
         std::ranges::any_of(challenge.goals, [&](const Goal& goal) { return CountsInGame(goal, game); });
}

// Each game is listed once, in the order in which the goals first bring it. A goal for any game
// adds just the tables, even if its kind can be earned elsewhere.
std::vector<std::string> GamesOf(const Challenge& challenge) {
  std::vector<std::string> games;
  const auto add = [&](std::string_view game) {
    if (!std::ranges::count(games, game)) games.emplace_back(game);
  };
  for (const Goal& goal : challenge.goals) {
    if (goal.actionId == ANY_GAME) {
      std::ranges::for_each(TABLES, add);
    } else {
      add(goal.actionId);
    }
  }
  return games;
}

// If all goals are needed, the result is their mean and `game` makes no difference: 1 and 0.4 give
// 0.7. Otherwise it is the best goal that counts in `game`, or the best of all when no game is
// given.
Decimal ProgressOf(const Challenge& challenge, std::optional<std::string_view> game) {
  if (HasAllStars(challenge)) return 1;
  Decimal sum, best;
  for (const Goal& goal : challenge.goals) {
    sum += goal.percentComplete;
    if (!game || CountsInGame(goal, *game)) best = std::max(best, goal.percentComplete);
  }
  // The check for an empty list prevents a division by zero; without goals the result is `best` as
  // it began.
  return NeedsAllGoals(challenge) && !challenge.goals.empty() ? sum / int(challenge.goals.size()) : best;
}

void FillFromBottom(Ref<Sprite> star, Decimal part) {
  // The clamp keeps the clip within the sprite, whatever part is passed in.
  star->clip = {0, 0, 1, std::clamp(float(part), 0.f, 1.f)};
}

GoalLook LookOf(const Goal& goal) {
  // These values are what an unknown kind keeps: its own targetImage as the icon, and a bare "Win"
  // with the count.
  GoalLook look{.description = "Win",
                .quantity = "x" + CountOf(goal),
                .icon = goal.targetImage,
                .game = NameOfItsGame(goal)};
  const GoalKind* kind = KindOf(goal);
  if (!kind) return look;
  look.isKnown = true;
  look.description = Filled(kind->description, goal);
  look.icon = "bj_challengeIcon_" + std::string(kind->icon);
  look.hasIconCircle = kind->hasIconCircle;
  // A hand of 16 takes the icon numbered 5, as 16 - 11 = 5.
  if (goal.targetImage == "HitX")
    look.hitNumberIcon = Format("bj_challengeIconHIT_{0}", goal.targetImageCount - TOTAL_BEFORE_FIRST_ICON);
  return look;
}

std::string BlackjackChallengeHelpData::GetTutorialHelpString(const Challenge& challenge, int index) {
  if (HasAllStars(challenge)) return "You have successfully completed\nall 3 stars of this Challenge!";
  // An index from 0 to 3 picks one of these, and 4 and 5 the help for the first two goals. With a
  // single goal, 5 is past the end and gives an empty text, as does a negative index.
  std::vector<std::string> steps = {GoalsHelp(challenge), "This meter will show your progress.",
                                    "These are your rewards for completing the challenge.",
                                    "Unlock the silver and gold\nstars for tougher challenges."};
  for (std::size_t i = 0; i < 2 && i < challenge.goals.size(); ++i)
    steps.push_back(GetChallengeTypeHelpString(challenge.goals[i]));
  return index >= 0 && index < std::ssize(steps) ? steps[index] : "";
}

// The result is empty for a kind without a row, yet GetTutorialHelpString still keeps a step for
// it, so the indices don't shift.
std::string BlackjackChallengeHelpData::GetChallengeTypeHelpString(const Goal& goal) {
  const GoalKind* kind = KindOf(goal);
  return kind ? Filled(kind->help, goal) : "";
}

}  // namespace Velmora
