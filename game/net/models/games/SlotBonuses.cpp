/*
 * Reads the free spins and bonus games that a slot machine's spin brings and carries them into the
 * game's MetaData. It goes in two steps: FromDictionary fills a result from the spin event, then
 * ApplyTo changes the game from what was filled, so the order matters. Free spins go to slotsState
 * as packages, sometimes by way of a count of collected symbols. A bonus game is looked up by its
 * keys, stored by a Start overload and named in gameToLaunch.
 */
#include "game/net/models/games/SlotBonuses.h"

#include <fmt/format.h>
#include <numeric>

#include "game/framework/KQLog.h"
#include "game/net/models/ListRows.h"
#include "game/net/models/games/Slots.h"

namespace Velmora {
namespace {

using GameTypes = CommonConfig::CommonGameTypes;

// One row serves both kinds of component: the template's TYPE selects the rows, and IN_PROGRESS
// selects which of the two keys is looked for.
struct BonusKeyRow {
  GameTypes type;
  std::string_view triggered, inProgress;
};
/// Of a game with two keys the first one that is there counts.
constexpr BonusKeyRow BONUS_KEYS[] = {
    {GameTypes::PickBonus, "PickGameTriggered", "PickGameInProgress"},
    {GameTypes::PickBonus, "PickBonusTriggered", "PickBonusInProgress"},
    {GameTypes::HiLoBonus, "HiLoGameTriggered", "HiLoGameInProgress"},
    {GameTypes::WheelBonus, "WheelBonusTriggered", "WheelBonusInProgress"},
    {GameTypes::RingBonus, "RingBonusTriggered", "RingBonusInProgress"},
    {GameTypes::DiceBonus, "DiceGameTriggered", "DiceGameInPlay"},
};

// BonusGameComponent::ApplyTo checks at compile time whether a Start overload takes its state. A
// further game becomes launchable by an overload here, which has to stand above that template.
void Start(GameModels::MetaData& game, const RurezozuPickBonusModels::State& state) {
  game.pickBonusState = state;
}
void Start(GameModels::MetaData& game, const HiLoGameInProgress& state) { game.hiloBonusState = state; }

}  // namespace

std::int64_t FreeSpinPackage::ParsedWagers() const {
  std::int64_t sum = 0;
  // Only the entries at positions 1, 3, 5 and so on are added: {5, 100, 3, 200} gives 300. An
  // empty list or a single entry gives 0.
  for (std::size_t i = 1; i < sampleCompliantFreeSpinWagers.size(); i += 2)
    sum += sampleCompliantFreeSpinWagers[i];
  return sum;
}

// The second number of each row is its count of spins, so {{0, 5}, {3, 10}} passes 5 and then 10
// to AddFreeSpins. A row with fewer than two numbers adds nothing but stays in the stored list.
void FreeSpinPackage::AddFreeSpinsOfPaylines(const std::vector<std::vector<int>>& paylines) {
  payLineIndexToNumFreeSpins = paylines;
  for (const auto& payline : paylines)
    if (payline.size() > 1) AddFreeSpins(payline[1]);
}

void FreeSpinPackage::Describe(ModelTable& table) {
  table.Set("NumFreeSpins", this, &FreeSpinPackage::AddFreeSpins);
  table.Set("PaylineIndexToNumFreeSpins", this, &FreeSpinPackage::AddFreeSpinsOfPaylines);
  MODEL_LOCAL(table, numFreeSpins, payLineIndexToNumFreeSpins);
  MODEL_FIELDS(table, requiredWager, sampleCompliantFreeSpinWagers);
}

std::int64_t FreeSpinState::ParsedWagers() const {
  // The 64-bit zero sets the type of the running sum; a plain 0 would make it an int.
  return std::accumulate(sampleCompliantFreeSpinWagers.begin(), sampleCompliantFreeSpinWagers.end(),
                         std::int64_t(0));
}

// Spins add up, while the wager rules are replaced by those of the new package. With 3 spins left,
// a package of 10 leaves 13 and puts 10 at the front of originalTotalFreeSpins, so the newest
// package comes first there. The sum is made as a Decimal and only then turned back into an int.
void FreeSpinState::ApplyFreeSpinPackage(const FreeSpinPackage& package) {
  originalTotalFreeSpins.insert(originalTotalFreeSpins.begin(), package.numFreeSpins);
  numRemainingFreeSpins = (Decimal(numRemainingFreeSpins) + package.numFreeSpins).ToInt();
  requiredWager = package.requiredWager;
  sampleCompliantFreeSpinWagers = package.sampleCompliantFreeSpinWagers;
}

// The last entry counts, and an empty list keeps the selection that was there.
void FreeSpinState::SetSelection(const std::vector<std::string>& selections) {
  if (!selections.empty()) selection = selections.back();
}

void FreeSpinState::Describe(ModelTable& table) {
  MODEL_FIELDS(table, amountWonInBatchSoFar, numRemainingFreeSpins, originalTotalFreeSpins, requiredWager,
               sampleCompliantFreeSpinWagers);
  table.Set("Selection", this, &FreeSpinState::SetSelection);
  MODEL_LOCAL(table, selection);
}

void FreeSpinChoice::Describe(ModelTable& table) { MODEL_FIELDS(table, selection, multiplier, spinCount); }

void SelectFreespins::Describe(ModelTable& table) { MODEL_FIELDS(table, selection); }

// Tells three cases apart: no first pick yet gives an empty string, a pick that is there but empty
// means the wild one, and otherwise its first entry is the id.
std::string RurezozuPickBonusModels::State::FirstPickId() const {
  if (!firstPick) return "";
  return firstPick->empty() ? PickGameAResponse::WILD : firstPick->front();
}

void RurezozuPickBonusModels::State::Describe(ModelTable& table) {
  MODEL_FIELDS(table, type, chipFactor, chipPrizeSeriesIndex, progressThroughChipPrizeSeries);
  table.Field("FirstPick", First(firstPick));
  table.Field("FirstPickIndex", First(firstPickIndex));
}

void PickRequest::Describe(ModelTable& table) { MODEL_FIELDS(table, index); }

void PickGameAResponse::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  table.Field("Flipped", First(flippedValue));
}

void PickGameBResponse::Describe(ModelTable& table) {
  PickGameAResponse::Describe(table);
  table.Field("ChipsAwardedIfWin", First(chipsAwarded));
}

void InstantFreeSpinsSpinResult::Describe(ModelTable& table) {
  table.Field("FreeSpinsTriggeredInstant", Only(freeSpinsTriggerInstant));
}

void AccumulatedFreeSpinsSpinResult::Describe(ModelTable& table) {
  table.Field("AccumulatedSymbols", Only(accumulatedSymbols));
  table.Field("FreeSpinsTriggeredFromAccumulated", Only(freeSpinsTriggerFromAccumulated));
  table.Field("FreeSpinsTriggeredInstant", Only(freeSpinsTriggerInstant));
}

void ChoiceBasedAccumFreeSpinResult::Offer::Describe(ModelTable& table) { MODEL_FIELDS(table, choices); }

void ChoiceBasedAccumFreeSpinResult::Describe(ModelTable& table) {
  table.Field("AccumulatedSymbols", Only(accumulatedSymbols));
  table.Field("FreeSpinsTriggeredInstant", Only(freeSpinsTriggerInstant));
  table.Field("FreeSpinChoiceTriggered", First(freeSpinChoiceTriggered));
}

void InstantFreeSpinsSpinResult::FromDictionary(const Json& spinEvent) { ReadJson(spinEvent, *this); }
void AccumulatedFreeSpinsSpinResult::FromDictionary(const Json& spinEvent) { ReadJson(spinEvent, *this); }
void ChoiceBasedAccumFreeSpinResult::FromDictionary(const Json& spinEvent) { ReadJson(spinEvent, *this); }

void InstantFreeSpinsSpinResult::ApplyTo(GameModels::MetaData& game) const {
  if (freeSpinsTriggerInstant) game.slotsState.ApplyFreeSpinPackageToState(*freeSpinsTriggerInstant);
}

// At most one package is applied, and the one from collected symbols goes before the instant one.
// Either sets the count of symbols back to 0. Without a package the new symbols are added: 4 and 3
// make 7, while a missing or negative number leaves 4.
void AccumulatedFreeSpinsSpinResult::ApplyTo(GameModels::MetaData& game) const {
  const auto& package =
      freeSpinsTriggerFromAccumulated ? freeSpinsTriggerFromAccumulated : freeSpinsTriggerInstant;
  if (package) {
    game.slotsState.ApplyFreeSpinPackageToState(*package);
    game.slotsState.freeSpinAccumulatorSymbols = 0;
  } else {
    game.slotsState.freeSpinAccumulatorSymbols += std::max(accumulatedSymbols.value_or(0), 0);
  }
}

void ChoiceBasedAccumFreeSpinResult::ApplyTo(GameModels::MetaData& game) const {
  int& symbols = game.slotsState.freeSpinAccumulatorSymbols;
  if (freeSpinsTriggerInstant) game.slotsState.ApplyFreeSpinPackageToState(*freeSpinsTriggerInstant);
  // An offered choice counts as paid out although it brings no spins here yet, so the symbols
  // start again from 0 as they do after an instant package.
  const bool isPaidOut = freeSpinsTriggerInstant || !freeSpinChoiceTriggered.choices.empty();
  symbols = isPaidOut ? 0 : symbols + std::max(accumulatedSymbols.value_or(0), 0);
}

template <GameTypes TYPE, class TState, bool IN_PROGRESS>
void BonusGameComponent<TYPE, TState, IN_PROGRESS>::FromDictionary(const Json& tree) {
  for (const auto& [type, triggered, inProgress] : BONUS_KEYS) {
    const std::string_view key = IN_PROGRESS ? inProgress : triggered;
    // A key that is absent lets the search go on to the next row of the same type, so a pick game
    // is found under "PickBonusTriggered" when "PickGameTriggered" is missing.
    if (type != TYPE || tree.AnyCase(key).Is(Json::Kind::None)) continue;
    try {
      const auto games = As<std::vector<TState>>(tree.AnyCase(key));
      // Only the first game of the list is used. An empty list leaves bonusState as it was and
      // still ends the search, since its key was there.
      if (!games.empty()) bonusState = games.front();
    } catch (const JsonError& error) {
      // Adds the key to the error, so that it tells under which one the reading failed.
      throw error.Below(key);
    }
    return;
  }
}

// Does nothing when the spin brought no such game. The state is stored together with the name in
// gameToLaunch, so a game without a Start overload is logged and never set to launch.
template <GameTypes TYPE, class TState, bool IN_PROGRESS>
void BonusGameComponent<TYPE, TState, IN_PROGRESS>::ApplyTo(GameModels::MetaData& game) const {
  if (!bonusState) return;
  // The choice falls when the template is compiled: the branch not taken is dropped, so a state
  // that no Start accepts still compiles.
  if constexpr (requires { Start(game, *bonusState); }) {
    Start(game, *bonusState);
    game.gameToLaunch = GetName();
  } else {
    KQLog::LogError(fmt::format("Unable to update bonus game state of unknown type[{}]", GetName()));
  }
}

// The template's members are defined in this source file, so other files can link only against the
// combinations listed here. A new game needs its two lines here and a row in BONUS_KEYS.
template struct BonusGameComponent<GameTypes::PickBonus, RurezozuPickBonusModels::State, false>;
template struct BonusGameComponent<GameTypes::PickBonus, RurezozuPickBonusModels::State, true>;
template struct BonusGameComponent<GameTypes::HiLoBonus, HiLoGameInProgress, false>;
template struct BonusGameComponent<GameTypes::HiLoBonus, HiLoGameInProgress, true>;
template struct BonusGameComponent<GameTypes::WheelBonus, Json, false>;
template struct BonusGameComponent<GameTypes::WheelBonus, Json, true>;
template struct BonusGameComponent<GameTypes::RingBonus, Json, false>;
template struct BonusGameComponent<GameTypes::RingBonus, Json, true>;
template struct BonusGameComponent<GameTypes::DiceBonus, Json, false>;
template struct BonusGameComponent<GameTypes::DiceBonus, Json, true>;

}  // namespace Velmora
