#pragma once
#include <cstdint>
#include <string>

#include "game/net/models/Balances.h"

namespace Velmora {

class Json;

/// The news that somebody has won a jackpot.
struct GameJackpotWinEvent {
  /// The winner, if he is known there.
  std::optional<std::int64_t> facebookAppScopedId;
  Decimal amountWon;

  /// Also sent as a text, which may be empty.
  void SetFacebookAppScopedId(const Json& id);
  void Describe(ModelTable& table);
};

/// One jackpot as the server tells it.
struct GameJackpot {
  std::string gameId;
  /// Empty for a jackpot of the whole game.
  std::string roomId;
  Decimal balance;
  bool disabled = false;
  /// The smallest bet that plays for it.
  Decimal minLineBet;
  /// Since the last answer.
  std::vector<GameJackpotWinEvent> winEvents;
  void Describe(ModelTable& table);
};

/// All jackpots that the player can see, and how their counters run after the real pots.
struct JackpotInfo {
  /// A counter stays between these parts of its pot.
  Decimal boundLowPercent, boundHighPercent;
  Decimal clientChangeRate;
  bool isDisabled = false;
  std::vector<GameJackpot> gameJackpots;
  void Describe(ModelTable& table);
};

/// What a hand's side bet has won.
struct JackpotHandPayout {
  Decimal amount;
  HandAddress handAddress;
  /// Not only the side bet: the jackpot itself.
  bool isJackpot = false;
  void Describe(ModelTable& table);
};

/// What a table's jackpot holds.
struct JackpotBalance {
  Decimal actual;
  void Describe(ModelTable& table);
};

/// The jackpot of a table after a move, and what it has paid.
struct JackpotState {
  JackpotBalance balance;
  bool disabled = false;
  std::vector<JackpotHandPayout> payouts;
  std::optional<Decimal> totalPayout;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
