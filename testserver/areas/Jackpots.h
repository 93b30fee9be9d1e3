#pragma once
#include <string>
#include <vector>

#include "testserver/Casino.h"

namespace Velmora::ServerSide {

/// One jackpot. Each player has his own.
struct Pot {
  struct Win {
    std::int64_t facebookAppScopedId = 0;
    Decimal amountWon;
    void Describe(ModelTable& table) { MODEL_FIELDS(table, facebookAppScopedId, amountWon); }
  };
  Decimal start, balance;
  /// Of others, the newest first. The game announces a new first one as a stranger's, so his own are not
  /// here.
  std::vector<Win> wins;

  /// With some winners in its past.
  static Pot StartingAt(Decimal start);
  void Reset() { balance = start; }
  void GoesToSomebodyElse();
  /// Its entry in `GameJackpots`.
  Json Entry(std::string_view game) const;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, start, balance, wins); }
};

/// Each game with jackpots adds their entries to the list: `casino.The<JackpotGames>().Add(...)`.
struct JackpotGames : Hook<Json&> {};

/// All jackpots as the game reads them, or only those of one game.
Json Jackpots(Call& call, std::string_view game = {});

}  // namespace Velmora::ServerSide
