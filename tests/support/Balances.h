#pragma once
#include "engine/world/World.h"
#include "game/events/EventManager.h"
#include "game/net/Ledger.h"

namespace Velmora {

/// The server tells these balances; those that aren't named it leaves out.
inline void Tell(const Balances& balances) {
  The<Ledger>().Take(balances, {});
  EventManager::OnBalancesUpdate(std::make_shared<Balances>(balances));
}

/// So much more is there, and no meter hears of it.
inline void Grant(Decimal chips, Decimal points = 0) {
  const Balances& now = The<Ledger>().Told();
  The<Ledger>().Take({.credits = now.credits + chips, .loyalty = now.loyalty + points}, {});
}

}  // namespace Velmora
