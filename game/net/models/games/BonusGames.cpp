/*
 * Ties the models of the bonus games to keys of a ModelTable. The hi-lo models share HiLoHistory,
 * which splits the rows of past guesses into four parallel lists; a running game and an ended one
 * describe that history first and then add their own members.
 */
#include "game/net/models/games/BonusGames.h"

#include <numeric>

#include "game/net/models/Collectibles.h"
#include "game/net/models/ListRows.h"

namespace Velmora {

void BonusGamePlayResponse::Describe(ModelTable& table) {
  MODEL_FIELDS(table, bonusGamePlayed, balances, gameWasWon, payoutType, nextBonusGameId, nextBonusGameCost,
               wager, numberOfHits, collectibleEvent);
}

void HiLoAdvance::Describe(ModelTable& table) { table.Field("high", high); }

void HiLoAckGameOver::Describe(ModelTable& table) { MODEL_FIELDS(table, knownMoneyWon); }

void HiLoHistory::Describe(ModelTable& table) {
  table.Set("PastShownActualHighPaid", this, &HiLoHistory::SetPastShownActualHighPaid);
  MODEL_LOCAL(table, pastShown, pastActuals, pastDecisions, pastPays);
}

// Starts from empty lists, so reading again replaces the history instead of extending it. Only the
// HiLoHistory part is cleared, not the members of a derived game.
void HiLoHistory::SetPastShownActualHighPaid(const std::vector<std::vector<int>>& guesses) {
  *this = {};
  // Each row is copied because it is resized: missing numbers become 0, surplus ones are cut, and
  // the four lists stay equally long. {7, 9, 1, 50} means 7 shown, 9 came, "higher", 50 paid; {7,
  // 9} gives "lower" and 0.
  for (std::vector<int> guess : guesses) {
    guess.resize(4);
    pastShown.push_back(guess[0]);
    pastActuals.push_back(guess[1]);
    pastDecisions.push_back(guess[2] != 0);
    pastPays.push_back(guess[3]);
  }
}

void HiLoGameInProgress::Describe(ModelTable& table) {
  HiLoHistory::Describe(table);
  MODEL_FIELDS(table, currentShown);
}

namespace RurezozuHiLoBonusModels {

void GameOver::Describe(ModelTable& table) {
  HiLoHistory::Describe(table);
  MODEL_FIELDS(table, won);
  table.Field("PossibleGameOverPrize", First(possibleGameOverPrize));
}

// The sum starts at the prize for the end: guesses that paid 10 and 20 with a prize of 50 give 80.
int GameOver::TotalWon() const {
  return std::accumulate(pastPays.begin(), pastPays.end(), possibleGameOverPrize);
}

}  // namespace RurezozuHiLoBonusModels

void HiLoAdvanceResponse::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  MODEL_FIELDS(table, actualValueFlipped);
  table.Field("GameOver", First(gameOver));
  table.Field("AwardedForSuccessfulFlip", First(awardForSuccessfulFlip));
}

}  // namespace Velmora
