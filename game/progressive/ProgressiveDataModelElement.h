#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/value/Decimal.h"

namespace Velmora {

struct GameJackpot;
struct GameJackpotWinEvent;

/// Who has won a jackpot, and how much.
struct ProgressiveWinEventModel {
  /// None for a guest.
  std::optional<std::int64_t> facebookId;
  std::int64_t amountWon = 0;
  bool hasBeenDisplayedToUser = false;

  static ProgressiveWinEventModel Of(const GameJackpotWinEvent& sent);
  bool IsSameWin(const ProgressiveWinEventModel& other) const {
    return facebookId == other.facebookId && amountWon == other.amountWon;
  }
};

/// How a counter runs after its pot.
struct JackpotPace {
  /// It stays between these parts of the pot, and begins at the lower.
  Decimal lower = 0.8_dec, higher = 1.05_dec;
  /// The part of the way to the pot that it covers in a second.
  Decimal changeRate = 0.027_dec;
};

/// One jackpot: what is in it, and what its counter shows.
struct ProgressiveDataModelElement {
  /// Its key: "Rurezozu", or "Progressive_2" for that of one room.
  std::string gameId;
  std::string roomId;
  std::int64_t balance = 0;
  Decimal displayedBalance;
  bool disabled = false;
  Decimal minLineBet;
  /// The newest first.
  std::vector<ProgressiveWinEventModel> winEvents;

  static std::string KeyOf(const GameJackpot& jackpot);
  /// The counter goes on from where it is, unless it is new or the pot has fallen below it.
  void setBalance(const GameJackpot& jackpot, Decimal startPercentage, bool shouldClearWinEvents);
  /// The counter begins anew.
  void resetBalance(const GameJackpot& jackpot, Decimal startPercentage);
  void Count(float seconds, const JackpotPace& pace);

 private:
  bool isCounting = false;
};

}  // namespace Velmora
