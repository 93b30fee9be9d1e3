/*
 * Turns the server's jackpots into the model's whole amounts and moves each displayed counter
 * towards its pot.
 */
#include "game/progressive/ProgressiveDataModelElement.h"

#include <algorithm>

#include "game/net/models/games/Jackpots.h"

namespace Velmora {

ProgressiveWinEventModel ProgressiveWinEventModel::Of(const GameJackpotWinEvent& sent) {
  return {sent.facebookAppScopedId, sent.amountWon.Round().ToInt64()};
}

std::string ProgressiveDataModelElement::KeyOf(const GameJackpot& jackpot) {
  return jackpot.roomId.empty() ? jackpot.gameId : jackpot.gameId + "_" + jackpot.roomId;
}

void ProgressiveDataModelElement::setBalance(const GameJackpot& jackpot, Decimal startPercentage,
                                             bool shouldClearWinEvents) {
  gameId = KeyOf(jackpot);
  roomId = jackpot.roomId;
  balance = jackpot.balance.Round().ToInt64();
  disabled = jackpot.disabled;
  minLineBet = jackpot.minLineBet.Round();
  // A new counter for a pot of 1000 starts at 800 with a start part of 0.8. If it shows 900 when
  // the pot falls to 700, it starts again at 560.
  if (!isCounting || balance < displayedBalance) displayedBalance = balance * startPercentage;
  displayedBalance = displayedBalance.Truncate();
  isCounting = true;
  if (!shouldClearWinEvents) return;
  winEvents.clear();
  for (const GameJackpotWinEvent& win : jackpot.winEvents)
    winEvents.push_back(ProgressiveWinEventModel::Of(win));
}

void ProgressiveDataModelElement::resetBalance(const GameJackpot& jackpot, Decimal startPercentage) {
  // Makes setBalance treat the counter as new.
  isCounting = false;
  setBalance(jackpot, startPercentage, true);
}

void ProgressiveDataModelElement::Count(float seconds, const JackpotPace& pace) {
  // From 800 towards 1000 at a rate of 0.027, one second adds 5.4. The distance counts without its
  // sign, so the counter doesn't run backwards; above the pot it climbs on to the upper limit,
  // 1050 here.
  displayedBalance += Decimal(seconds) * (balance - displayedBalance).Abs() * pace.changeRate;
  const Decimal highest = (balance * pace.higher).Truncate(), lowest = (balance * pace.lower).Truncate();
  displayedBalance = displayedBalance > highest ? highest : std::max(displayedBalance, lowest);
}

}  // namespace Velmora
