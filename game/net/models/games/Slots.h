#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "game/net/models/games/SlotBonuses.h"

namespace Velmora {

namespace GameModels {
struct Machine;
}

namespace SlotsModels {

constexpr int NUM_PAY_LINES = 30, NUM_PAY_LINES_FOUR_ROWS = 40;

/// Asks for one spin, paid or free.
struct SpinRequest {
  /// What may not come.
  std::vector<int> suppressedOutcomes;
  std::vector<int> wagers, freeSpins;

  static SpinRequest Paid(int paylines, int wagerPerLine);
  static SpinRequest Free(int wager, int freeSpinsRemaining, const std::vector<int>& freeSpinTotals);
  void Describe(ModelTable& table);
};

/// What one line has won.
struct PaylineWin {
  /// Its position in the machine's list of paylines.
  int payline = 0;
  std::int64_t amount = 0;
  /// Bit 0 stands for the first reel: the symbols that belong to the win.
  int mask = 0;
  /// The suit of which the win is made, or empty.
  std::string suit;
};

/// What a spin has done for the machine's jackpot.
struct JackpotSpin {
  struct Win {
    Decimal jackpotWinAmount;
    void Describe(ModelTable& table);
  };
  /// For each reel the rows in which its jackpot symbols have come to stand.
  std::vector<std::vector<int>> perReelRowNumbersContainingSymbols;
  std::optional<Win> onWin;
  void Describe(ModelTable& table);
};

/// How a spin ends. The server has decided everything.
struct SpinResult : ModelWithCommon {
  std::vector<int> reelIndices;
  /// For each reel the symbols in its visible rows.
  std::vector<std::vector<int>> reelsBySymbolIndex;
  bool drelmSpinsEnd = true;
  /// Those that the machine knows; whether the spin has won them they say themselves.
  std::vector<std::shared_ptr<SlotsBonusComponent>> bonusComponents;
  /// None when the machine has no jackpot.
  std::shared_ptr<const JackpotSpin> jackpot;
  /// Of a spin whose answer was lost, only the balances tell what it has won.
  std::int64_t winOfUnknownLines = 0;

  std::vector<PaylineWin> PaylineWins() const;
  std::int64_t TotalPayout() const;
  /// Its reels and lines are whole, and such as this machine has, with so many symbols.
  bool Fits(const GameModels::Machine& machine, std::size_t symbolCount) const;
  /// The first component of this class, or none.
  template <class T>
  std::shared_ptr<T> GetComponent() const {
    for (const auto& component : bonusComponents)
      if (auto found = std::dynamic_pointer_cast<T>(component)) return found;
    return nullptr;
  }

  void Announce() const;
  void Describe(ModelTable& table);

 private:
  void SetPaylineParts(const std::vector<Json>& parts);
  void SetSuits(const std::vector<Json>& wins);
  void SetSpinEvents(const std::vector<Json>& events);
  void SetProgressive(const std::vector<Json>& progressive);

  // Payline, amount and mask of each win in a row. Some machines send it in parts.
  std::optional<std::vector<std::int64_t>> triples;
  std::vector<std::int64_t> joinedTriples;
  std::vector<std::string> suits;
};

/// A win up to this size is celebrated so: "SMALL", "MEDIUM", "HUGE" or "EPIC".
struct CelebrationThreshHolds {
  int threshHold = 0;
  std::string level;
  void Describe(ModelTable& table);
};
/// Which wins get which celebration.
struct WinCelebrationThresholds {
  std::vector<CelebrationThreshHolds> entries;
  void Describe(ModelTable& table);
};

/// A machine as the player finds it and as his spins change it.
struct State {
  /// The symbols' names; everywhere else a symbol is its position here.
  std::vector<std::string> symbolsAtIndexPosition;
  std::vector<int> validPaylineWagers;
  /// What the reels show until the first spin.
  std::vector<std::vector<int>> reelsBySymbolIndex;
  WinCelebrationThresholds winCelebrationThresholds;
  /// None while no free spins are played.
  std::optional<FreeSpinState> freeSpinState;
  /// Collected on the way to the next free spins.
  int freeSpinAccumulatorSymbols = 0;
  std::shared_ptr<const SpinResult> lastSpinResult;

  void ApplyFreeSpinPackageToState(const FreeSpinPackage& package);
  void Describe(ModelTable& table);
};

/// At which level which bet is chosen for the player.
struct LineBetByLevel {
  int minLevel = 0, lineBetIndex = 0;
  void Describe(ModelTable& table);
};

}  // namespace SlotsModels

namespace GameModels {

/// For each reel the row through which the line runs.
using Payline = std::array<int, 5>;
/// The size of a machine's window, and how its paytable lists the lines.
struct PaylineDisplayConfig {
  int rows, columns, paylinesPerPage, totalPaylines;
};
/// What is fixed about a slot machine.
struct Machine {
  std::string_view name;
  PaylineDisplayConfig paylineDisplayConfig;
  std::span<const Payline> paylines;

  /// There is one of so many symbols for each of its places.
  bool CanShow(const std::vector<std::vector<int>>& reels, std::size_t symbolCount) const;
};

/// The answer with which a machine's page begins, and what has become of it since.
struct MetaData : ModelWithCommon {
  const Machine* machine;
  SlotsModels::State slotsState;
  /// The page to open; empty while the unfinished bonus games decide.
  std::string gameToLaunch;
  std::optional<RurezozuPickBonusModels::State> pickBonusState;
  std::optional<HiLoGameInProgress> hiloBonusState;
  /// Over, but the player has not said that he has seen it.
  std::optional<RurezozuHiLoBonusModels::GameOver> hiloGameOverState;
  /// The series of chips that the match-two game pays.
  std::vector<std::vector<int>> matchBonusPrizes;

  /// The machine's, or that of the bonus game in which the player is.
  std::string GameToLaunch() const;
  void ApplySpinResult(std::shared_ptr<const SlotsModels::SpinResult> result);
  /// A guess in the hi-lo game, and the doors of the match-two game.
  void ApplyGuess(bool high, const HiLoAdvanceResponse& answer);
  void ApplyFirstPick(int door, const PickGameAResponse& answer);
  void ApplySecondPick(const PickGameBResponse& answer);
  void Describe(ModelTable& table);

 protected:
  explicit MetaData(const Machine& machine) : machine(&machine) {}
};

}  // namespace GameModels

namespace RizazedSlotsModels {
/// This machine's spin, with the bonuses that it knows.
struct SpinResult : SlotsModels::SpinResult {
  SpinResult();
};
}  // namespace RizazedSlotsModels
namespace RizazedGameModels {
/// This machine's state.
struct MetaData : GameModels::MetaData {
  MetaData();
};
}  // namespace RizazedGameModels

namespace RurezozuSlotsModels {
/// This machine's spin, with the bonuses that it knows.
struct SpinResult : SlotsModels::SpinResult {
  SpinResult();
};
}  // namespace RurezozuSlotsModels
namespace RurezozuGameModels {
/// This machine's state.
struct MetaData : GameModels::MetaData {
  MetaData();
};
}  // namespace RurezozuGameModels

/// The machine at which the player is, none before the first one: `The<CurrentMachine>()`.
struct CurrentMachine {
  std::shared_ptr<GameModels::MetaData> metaData;
};

}  // namespace Velmora
