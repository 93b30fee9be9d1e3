#pragma once
#include <memory>
#include <string>
#include <utility>

#include "engine/tasks/CountedLock.h"
#include "game/net/models/Balances.h"

namespace Velmora {

class Stake;

/// What the player has: as the server told it last, less the chips that he has put down and the server hasn't
/// been asked for. Nothing else changes a balance: what is won shows in the next answer, and what flies to a
/// meter is a claim on that meter.
class Ledger {
 public:
  Decimal Credits() const;
  Decimal Loyalty() const { return Told().loyalty; }
  Decimal Experience() const { return Told().experience; }
  /// As the server told it last.
  const Balances& Told() const { return felt->doubts.IsLocked() ? beforeDoubt : told; }
  /// Changes whenever chips come back from the felt.
  int ChipsCameBack() const { return felt->returns; }

  // For who takes in the server's answers
  /// The stake is what the request played for: the server has counted it, even if it doesn't say so.
  void Take(const Balances& answer, Stake stake);
  /// Under another account than before no stake is left on the felt. Answers whether it is another.
  bool PlayFor(const std::string& accountId);
  /// While nobody knows whether the server has counted a stake, what it tells waits.
  [[nodiscard]] CountedLock Doubt();

 private:
  friend class Stake;
  struct Felt {
    Decimal chips;
    int returns = 0;
    LockCount doubts;
  };
  std::shared_ptr<Felt> felt = std::make_shared<Felt>();
  Balances told{.credits = 0, .experience = 0, .loyalty = 0}, beforeDoubt;
  std::string account;
};

/// Chips that lie on the felt, or travel with the request that plays for them. They are off the balance, and
/// back when this ends, for whatever reason it does:
///
///     Stake stake;
///     if (!player->SpendCredits(100, stake)) co_return;
///     co_await server->Deal(...).Paying(std::move(stake));
class Stake {
 public:
  Stake() = default;
  Stake(Stake&& other) noexcept { std::swap(felt, other.felt), std::swap(chips, other.chips); }
  Stake& operator=(Stake other) noexcept {
    std::swap(felt, other.felt);
    std::swap(chips, other.chips);
    return *this;
  }
  ~Stake() { GiveBack(chips); }

  void Add(Decimal more);
  /// Never more than there is.
  void GiveBack(Decimal part);
  Decimal Chips() const { return chips; }

 private:
  friend class Ledger;
  std::shared_ptr<Ledger::Felt> felt;
  Decimal chips;
};

}  // namespace Velmora
