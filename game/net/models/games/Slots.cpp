/*
 * Reads the server's answers about slot machines and keeps what a machine's page knows in step
 * with them. Describe fills a SpinResult, partly through setters, one of which hands the first
 * spin event to the bonus components; these must be there before reading, so each machine's
 * constructor adds them. Fits, PaylineWins and TotalPayout work on one flat list of payline,
 * amount and mask. MetaData::ApplySpinResult then lets the components change the state and counts
 * free spins down, while the guess and pick methods carry the bonus games on.
 */
#include "game/net/models/games/Slots.h"

#include "game/events/EventManager.h"
#include "game/net/models/ListRows.h"

namespace Velmora {
namespace {

using GameModels::Machine;
using GameModels::Payline;

// clang-format off
constexpr Payline RIZAZED_PAYLINES[] = {
    {1, 1, 1, 1, 1}, {0, 0, 0, 0, 0}, {2, 2, 2, 2, 2}, {3, 3, 3, 3, 3}, {0, 0, 1, 2, 3},
    {3, 3, 2, 1, 0}, {2, 1, 0, 1, 2}, {1, 2, 3, 2, 1}, {0, 1, 2, 3, 2}, {3, 2, 1, 0, 1},
    {1, 0, 1, 0, 1}, {3, 2, 3, 2, 3}, {0, 1, 0, 1, 0}, {2, 3, 2, 3, 2}, {1, 2, 1, 2, 1},
    {2, 1, 2, 1, 2}, {0, 3, 0, 3, 0}, {3, 0, 3, 0, 3}, {1, 3, 1, 3, 1}, {2, 0, 2, 0, 2},
    {0, 2, 0, 2, 0}, {3, 1, 3, 1, 3}, {0, 1, 2, 1, 0}, {3, 2, 1, 2, 3}, {0, 2, 1, 2, 0},
    {3, 1, 2, 1, 3}, {0, 3, 2, 3, 0}, {3, 0, 1, 0, 3}, {1, 3, 2, 3, 1}, {2, 0, 1, 0, 2},
    {1, 0, 0, 0, 1}, {2, 3, 3, 3, 2}, {1, 2, 0, 2, 1}, {2, 1, 3, 1, 2}, {2, 0, 0, 0, 2},
    {1, 3, 3, 3, 1}, {0, 2, 3, 2, 0}, {3, 1, 0, 1, 3}, {1, 0, 3, 0, 1}, {2, 3, 0, 3, 2},
};
constexpr Payline RUREZOZU_PAYLINES[] = {
    {1, 1, 1, 1, 1}, {0, 0, 0, 0, 0}, {2, 2, 2, 2, 2}, {0, 1, 2, 1, 0}, {2, 1, 0, 1, 2},
    {0, 0, 1, 2, 2}, {2, 2, 1, 0, 0}, {1, 0, 1, 2, 1}, {1, 2, 1, 0, 1}, {0, 1, 1, 1, 2},
    {2, 1, 1, 1, 0}, {1, 0, 0, 1, 2}, {1, 2, 2, 1, 0}, {1, 1, 0, 1, 2}, {1, 1, 2, 1, 0},
    {0, 0, 1, 2, 1}, {2, 2, 1, 0, 1}, {0, 1, 0, 1, 2}, {2, 1, 2, 1, 0}, {0, 0, 2, 0, 0},
    {2, 2, 0, 2, 2}, {0, 2, 0, 2, 0}, {2, 0, 2, 0, 2}, {0, 2, 2, 2, 0}, {2, 0, 0, 0, 2},
    {1, 0, 2, 0, 1}, {1, 2, 0, 2, 1}, {0, 2, 1, 2, 0}, {2, 0, 1, 0, 2}, {1, 0, 0, 0, 1},
};
// clang-format on

constexpr Machine RIZAZED{
    CommonConfig::GAME_RIZAZED, {4, 5, 30, SlotsModels::NUM_PAY_LINES_FOUR_ROWS}, RIZAZED_PAYLINES};
constexpr Machine RUREZOZU{
    CommonConfig::GAME_RUREZOZU, {3, 5, 30, SlotsModels::NUM_PAY_LINES}, RUREZOZU_PAYLINES};

/// Free spins ask the server to leave out this outcome.
constexpr int SUPPRESSED_IN_FREE_SPINS = 2;

}  // namespace

namespace SlotsModels {

// The total goes first: 30 lines at 5 each give {150, 30, 5}. The other two lists stay empty.
SpinRequest SpinRequest::Paid(int paylines, int wagerPerLine) {
  return {.wagers = {paylines * wagerPerLine, paylines, wagerPerLine}};
}

// The spins that remain come before the totals: 7 left with totals of 10 and 5 give {7, 10, 5}.
// The wager stands alone, unlike in Paid.
SpinRequest SpinRequest::Free(int wager, int freeSpinsRemaining, const std::vector<int>& freeSpinTotals) {
  SpinRequest request{{SUPPRESSED_IN_FREE_SPINS}, {wager}, {freeSpinsRemaining}};
  request.freeSpins.insert(request.freeSpins.end(), freeSpinTotals.begin(), freeSpinTotals.end());
  return request;
}

void SpinRequest::Describe(ModelTable& table) {
  table.Field("SO", suppressedOutcomes);
  table.Field("CLP", wagers);
  table.Field("FSRT", freeSpins);
}

void JackpotSpin::Win::Describe(ModelTable& table) { MODEL_FIELDS(table, jackpotWinAmount); }

void JackpotSpin::Describe(ModelTable& table) {
  MODEL_FIELDS(table, perReelRowNumbersContainingSymbols);
  table.Field("OnWin", First(onWin));
}

void SpinResult::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  table.Field("ReelIndex", reelIndices);
  MODEL_FIELDS(table, reelsBySymbolIndex);
  table.Field("SpinsEnd", drelmSpinsEnd);
  table.Field("PLW", triples);
  table.Set("PLWA", this, &SpinResult::SetPaylineParts);
  table.Set("PaylineWins", this, &SpinResult::SetSuits);
  table.Set("ReelSpinEvents", this, &SpinResult::SetSpinEvents);
  table.Set("Progressive", this, &SpinResult::SetProgressive);
  MODEL_LOCAL(table, joinedTriples, suits, bonusComponents, jackpot, winOfUnknownLines);
}

// Appends the parts in their order, so {3, 250, 7} and {5, 40, 15} become one list of six numbers.
// It is read only when no whole list has come.
void SpinResult::SetPaylineParts(const std::vector<Json>& parts) {
  for (const Json& part : parts) {
    const auto more = As<std::vector<std::int64_t>>(part.AnyCase("PLW"));
    joinedTriples.insert(joinedTriples.end(), more.begin(), more.end());
  }
}

// PaylineWins matches suits to wins by position, so each entry must add one, or later suits would
// move to the wrong win.
void SpinResult::SetSuits(const std::vector<Json>& wins) {
  for (const Json& win : wins) suits.push_back(As<std::string>(win.AnyCase("S")[0].AnyCase("Suit")[0]));
}

void SpinResult::SetSpinEvents(const std::vector<Json>& events) {
  if (events.empty()) return;
  for (const auto& component : bonusComponents) component->FromDictionary(events.front());
}

void SpinResult::SetProgressive(const std::vector<Json>& progressive) {
  if (!progressive.empty())
    jackpot = std::make_shared<JackpotSpin>(As<JackpotSpin>(progressive[0].AnyCase("Active")[0]));
}

std::vector<PaylineWin> SpinResult::PaylineWins() const {
  const auto& numbers = triples ? *triples : joinedTriples;
  std::vector<PaylineWin> wins;
  for (std::size_t i = 0; i + 2 < numbers.size(); i += 3) {
    const std::string suit = wins.size() < suits.size() ? suits[wins.size()] : "";
    wins.push_back({int(numbers[i]), numbers[i + 1], int(numbers[i + 2]), suit});
  }
  return wins;
}

std::int64_t SpinResult::TotalPayout() const {
  const auto& numbers = triples ? *triples : joinedTriples;
  Decimal total = winOfUnknownLines;
  // Amounts stand at positions 1, 4, 7 and so on: {3, 250, 7, 5, 40, 15} adds 290.
  for (std::size_t i = 1; i < numbers.size(); i += 3) total += numbers[i];
  return total.ToInt64();
}

bool SpinResult::Fits(const Machine& machine, std::size_t symbolCount) const {
  const auto isWhole = [&](const PaylineWin& win) {
    // A negative payline turns into a huge unsigned number and fails. With five reels mask 31
    // shifts to 0 and passes, while 32 leaves 1 and fails, as does a negative mask.
    return std::size_t(win.payline) < machine.paylines.size() && win.amount >= 0 &&
           win.mask >> machine.paylineDisplayConfig.columns == 0;
  };
  // The remainder is checked here because PaylineWins silently drops an unfinished triple.
  return machine.CanShow(reelsBySymbolIndex, symbolCount) &&
         (triples ? *triples : joinedTriples).size() % 3 == 0 && std::ranges::all_of(PaylineWins(), isWhole);
}

void SpinResult::Announce() const {
  ModelWithCommon::Announce();
  if (jackpot) EventManager::OnJackpotSpin(jackpot);
}

void CelebrationThreshHolds::Describe(ModelTable& table) {
  table.Field("Max", threshHold);
  MODEL_FIELDS(table, level);
}

void WinCelebrationThresholds::Describe(ModelTable& table) { MODEL_FIELDS(table, entries); }

void State::Describe(ModelTable& table) {
  MODEL_FIELDS(table, symbolsAtIndexPosition, validPaylineWagers, reelsBySymbolIndex,
               winCelebrationThresholds, freeSpinAccumulatorSymbols);
  table.Field("FreeSpinState", First(freeSpinState));
  MODEL_LOCAL(table, lastSpinResult);
}

void State::ApplyFreeSpinPackageToState(const FreeSpinPackage& package) {
  if (!freeSpinState) freeSpinState.emplace();
  freeSpinState->ApplyFreeSpinPackage(package);
}

void LineBetByLevel::Describe(ModelTable& table) { MODEL_FIELDS(table, minLevel, lineBetIndex); }

}  // namespace SlotsModels

// Reels and rows must match in number exactly. With 12 symbols 0 to 11 pass; -1 becomes a huge
// unsigned number and fails like 12.
bool Machine::CanShow(const std::vector<std::vector<int>>& reels, std::size_t symbolCount) const {
  const auto isWhole = [&](const std::vector<int>& reel) {
    return std::ssize(reel) == paylineDisplayConfig.rows &&
           std::ranges::all_of(reel, [&](int symbol) { return std::size_t(symbol) < symbolCount; });
  };
  return std::ssize(reels) == paylineDisplayConfig.columns && std::ranges::all_of(reels, isWhole);
}

void GameModels::MetaData::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  slotsState.Describe(table);
  MODEL_FIELDS(table, gameToLaunch);
  table.Field("PickGameInProgress", First(pickBonusState));
  table.Field("HiLoGameInProgress", First(hiloBonusState));
  table.Field("HiLoGameOver", First(hiloGameOverState));
  table.Field("NaturalChipWinProgressionSeries", matchBonusPrizes);
  MODEL_LOCAL(table, machine);
}

// A page that the server has named goes first, then an open match-two game, then an open hi-lo
// game. A finished hi-lo game doesn't count.
std::string GameModels::MetaData::GameToLaunch() const {
  using enum CommonConfig::CommonGameTypes;
  if (!gameToLaunch.empty()) return gameToLaunch;
  if (pickBonusState) return CommonConfig::GetGameName(machine->name, PickBonus);
  if (hiloBonusState) return CommonConfig::GetGameName(machine->name, HiLoBonus);
  return std::string(machine->name);
}

void GameModels::MetaData::ApplySpinResult(std::shared_ptr<const SlotsModels::SpinResult> result) {
  auto& freeSpins = slotsState.freeSpinState;
  // Must be read before the components run: a paid spin that wins free spins would otherwise use
  // one of them up.
  const bool wasFree = freeSpins && freeSpins->numRemainingFreeSpins > 0;
  for (const auto& component : result->bonusComponents) component->ApplyTo(*this);
  // Counting comes after the components, so a package won by the last free spin can reach the
  // batch before it would be dropped. Without one, 3 left become 2, and 1 left ends the batch.
  if (wasFree && --freeSpins->numRemainingFreeSpins == 0) freeSpins.reset();
  slotsState.lastSpinResult = std::move(result);
}

void GameModels::MetaData::ApplyGuess(bool high, const HiLoAdvanceResponse& answer) {
  if (answer.gameOver) {
    hiloGameOverState = answer.gameOver;
    hiloBonusState.reset();
    // Otherwise GameToLaunch would keep returning a page that the server had named for the
    // finished game.
    gameToLaunch.clear();
  } else if (hiloBonusState) {
    HiLoGameInProgress& game = *hiloBonusState;
    // A negative currentShown means that the last actual value is the one shown. Showing 7 and
    // flipping 11 records 7 and sets -1; the next guess records 11. This must precede the push to
    // pastActuals, or the value just flipped would be recorded.
    game.pastShown.push_back(game.currentShown < 0 && !game.pastActuals.empty() ? game.pastActuals.back()
                                                                                : game.currentShown);
    game.pastActuals.push_back(answer.actualValueFlipped);
    game.pastDecisions.push_back(high);
    game.pastPays.push_back(answer.awardForSuccessfulFlip);
    game.currentShown = -1;
  }
}

void GameModels::MetaData::ApplyFirstPick(int door, const PickGameAResponse& answer) {
  if (!pickBonusState) return;
  pickBonusState->firstPickIndex = door;
  pickBonusState->firstPick = {answer.flippedValue};
}

void GameModels::MetaData::ApplySecondPick(const PickGameBResponse& answer) {
  if (!pickBonusState) return;
  pickBonusState->firstPickIndex.reset();
  pickBonusState->firstPick.reset();
  // Both doors are closed by now in either case, but only a prize of at least 1 ends the game;
  // none or 0 leaves it open for another pair.
  if (answer.chipsAwarded.value_or(0) < 1) return;
  pickBonusState.reset();
  gameToLaunch.clear();
}

RizazedSlotsModels::SpinResult::SpinResult() {
  bonusComponents = {std::make_shared<InstantFreeSpinsSpinResult>()};
}
RizazedGameModels::MetaData::MetaData() : GameModels::MetaData(RIZAZED) {}

RurezozuSlotsModels::SpinResult::SpinResult() {
  // Made anew for each result, since a component holds what its own spin has won. ApplySpinResult
  // applies them in this order.
  bonusComponents = {std::make_shared<AccumulatedFreeSpinsSpinResult>(),
                     std::make_shared<PickBonusTriggeredComponent>(RUREZOZU.name),
                     std::make_shared<HiLoBonusTriggeredComponent>(RUREZOZU.name)};
}
RurezozuGameModels::MetaData::MetaData() : GameModels::MetaData(RUREZOZU) {}

}  // namespace Velmora
