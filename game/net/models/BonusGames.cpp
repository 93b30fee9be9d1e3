/*
 * Describes the answers of the bonus games, above all of the high-low game, and reshapes what the
 * server packs into lists. Where the shape sent differs from the one kept, the table calls a
 * setter, which fills the plain members that MODEL_LOCAL lists.
 */
#include "game/net/models/BonusGames.h"

#include <numeric>

#include "engine/value/ModelTable.h"
#include "game/net/models/Collectibles.h"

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

// Turns one row per guess into four parallel lists, in which the same index means the same guess.
// The history is cleared first, so a second call replaces the rows instead of adding to them;
// members of a derived struct stay as they are.
void HiLoHistory::SetPastShownActualHighPaid(const std::vector<std::vector<int>>& guesses) {
  *this = {};
  for (std::vector<int> guess : guesses) {
    // Makes the four reads below valid for a row of any length: {7, 9} becomes {7, 9, 0, 0}, and a
    // fifth number is cut off. The loop copies the row so that it can be resized.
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
  table.Set("PossibleGameOverPrize", this, &GameOver::SetPossibleGameOverPrize);
  MODEL_LOCAL(table, possibleGameOverPrize);
}

void GameOver::SetPossibleGameOverPrize(const std::vector<int>& prizes) {
  // The prize comes as a list; an empty one means no prize, and of several the first counts.
  possibleGameOverPrize = prizes.empty() ? 0 : prizes.front();
}

int GameOver::TotalWon() const {
  // The sum starts from the prize: pays of 10 and 20 with a prize of 50 give 80.
  return std::accumulate(pastPays.begin(), pastPays.end(), possibleGameOverPrize);
}

}  // namespace RurezozuHiLoBonusModels

void HiLoAdvanceResponse::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  MODEL_FIELDS(table, actualValueFlipped);
  table.Set("GameOver", this, &HiLoAdvanceResponse::SetGameOver);
  table.Set("AwardedForSuccessfulFlip", this, &HiLoAdvanceResponse::SetAwardForSuccessfulFlip);
  MODEL_LOCAL(table, gameOver, awardForSuccessfulFlip);
}

void HiLoAdvanceResponse::SetGameOver(const std::vector<RurezozuHiLoBonusModels::GameOver>& ends) {
  // An empty list leaves gameOver as it was.
  if (!ends.empty()) gameOver = ends.front();
}

void HiLoAdvanceResponse::SetAwardForSuccessfulFlip(const std::vector<int>& awards) {
  if (!awards.empty()) awardForSuccessfulFlip = awards.front();
}

}  // namespace Velmora
