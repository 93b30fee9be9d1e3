/*
 * Keeps what the server told apart from the chips on the felt; the credits are the one less the
 * other. A Stake puts its chips on the shared felt, and they leave it when it gives them back or
 * when Take counts them.
 */
#include "game/net/Ledger.h"

#include <algorithm>

#include "engine/value/Format.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

Decimal Ledger::Credits() const { return std::max(Told().credits - felt->chips, Decimal()); }

void Ledger::Take(const Balances& answer, Stake stake) {
  // With 500 told and a stake of 100, an answer without credits makes it 400 told and nothing on
  // the felt: the player sees 400 before and after.
  if (answer.credits < 0) told.credits -= stake.chips;
  // Emptying the stake keeps its destructor from giving the chips back.
  if (stake.felt) stake.felt->chips -= std::exchange(stake.chips, 0);
  for (const auto balance : {&Balances::credits, &Balances::loyalty, &Balances::experience}) {
    if (answer.*balance >= 0) told.*balance = answer.*balance;
  }
  KQLog::LogWithFilter(
      KQLog::LogFilter::PLAYER,
      Format("The server tells: chips[{0}] points[{1}] experience[{2}], on the felt: chips[{3}]",
             told.credits, told.loyalty, told.experience, felt->chips));
}

bool Ledger::PlayFor(const std::string& accountId) {
  if (std::exchange(account, accountId) == accountId) return false;
  // Stakes of the old account still hold the old felt, so their return doesn't touch the new one.
  felt = std::make_shared<Felt>();
  return true;
}

CountedLock Ledger::Doubt() {
  // Only the first of several doubts takes the snapshot.
  if (!felt->doubts.IsLocked()) beforeDoubt = told;
  return CountedLock(felt->doubts);
}

void Stake::Add(Decimal more) {
  const auto& now = The<Ledger>().felt;
  // Chips from an earlier account's felt go back there first.
  if (felt != now) *this = {}, felt = now;
  felt->chips += more;
  chips += more;
}

void Stake::GiveBack(Decimal part) {
  part = std::min(part, chips);
  if (part <= 0) return;
  felt->chips -= part;
  chips -= part;
  ++felt->returns;
}

}  // namespace Velmora
