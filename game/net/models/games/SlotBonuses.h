#pragma once
#include <any>
#include <optional>
#include <string>
#include <vector>

#include "engine/value/json/Json.h"
#include "game/framework/config/CommonConfig.h"
#include "game/net/models/games/BonusGames.h"

namespace Velmora {

namespace GameModels {
struct MetaData;
}

/// Free spins come in packages; those that are being played are one batch.
struct FreeSpinPackage {
  /// With those that single paylines have won.
  int numFreeSpins = 0;
  /// For each line.
  int requiredWager = 0;
  std::vector<int> sampleCompliantFreeSpinWagers;
  /// Pairs: a payline and the number that it has won.
  std::vector<std::vector<int>> payLineIndexToNumFreeSpins;

  /// The sum of every second sample wager.
  std::int64_t ParsedWagers() const;
  void AddFreeSpins(int number) { numFreeSpins = (Decimal(numFreeSpins) + number).ToInt(); }
  void AddFreeSpinsOfPaylines(const std::vector<std::vector<int>>& paylines);
  void Describe(ModelTable& table);
};

/// The batch of free spins that is being played.
struct FreeSpinState {
  int numRemainingFreeSpins = 0;
  int requiredWager = 0;
  std::int64_t amountWonInBatchSoFar = 0;
  /// The sizes of the packages that it is made of, the newest first.
  std::vector<int> originalTotalFreeSpins;
  std::vector<int> sampleCompliantFreeSpinWagers;
  /// What the player has chosen, where there was a choice.
  std::string selection;

  /// The sum of the sample wagers.
  std::int64_t ParsedWagers() const;
  void ApplyFreeSpinPackage(const FreeSpinPackage& package);
  /// Of several the last one holds.
  void SetSelection(const std::vector<std::string>& selections);
  void Describe(ModelTable& table);
};

/// Fewer free spins that pay more, or more that pay less.
struct FreeSpinChoice {
  std::string selection;
  int multiplier = 0, spinCount = 0;
  void Describe(ModelTable& table);
};
/// The player's choice among packages of free spins. The game doesn't use it yet.
struct SelectFreespins {
  std::string selection;
  void Describe(ModelTable& table);
};
/// The answer to that choice. The game doesn't use it yet.
struct FreeSpinSelectResult {
  FreeSpinPackage package;
  void Describe(ModelTable& table) { package.Describe(table); }
};

/// The match-two game: the player opens one door, then another, until two show the same.
namespace RurezozuPickBonusModels {

/// A match-two game that is being played.
struct State {
  /// The bonus game's name.
  std::string type;
  int chipFactor = 0, chipPrizeSeriesIndex = 0;
  /// Above 1 when the player comes back to it.
  int progressThroughChipPrizeSeries = 0;
  /// The door that stands open, and what is behind it.
  std::optional<int> firstPickIndex;
  std::optional<std::vector<std::string>> firstPick;

  /// Empty while no door is open.
  std::string FirstPickId() const;
  void Describe(ModelTable& table);
};

}  // namespace RurezozuPickBonusModels

/// The door.
struct PickRequest {
  int index = 0;
  void Describe(ModelTable& table);
};

/// What is behind the first door of a pair.
struct PickGameAResponse : ModelWithCommon {
  static constexpr const char* WILD = "Wild";
  std::string flippedValue = WILD;
  void Describe(ModelTable& table);
};

/// What is behind the second, and what the pair pays.
struct PickGameBResponse : PickGameAResponse {
  /// None when the two are different.
  std::optional<int> chipsAwarded;
  void Describe(ModelTable& table);
};

/// The bonus game that an event has triggered, for a machine that reads it in a way of its own.
/// The game doesn't use it yet.
template <class TState>
struct BonusEvent {
  template <class Check>
  BonusEvent(const Json& tree, const Check& check) : bonusTrigger(check("Triggered", tree)) {}
  std::optional<TState> bonusTrigger;
};

/// What a spin can win besides chips. Each machine's answer has the components that the machine knows.
class SlotsBonusComponent {
 public:
  virtual ~SlotsBonusComponent() = default;

  /// The spin has won it.
  virtual bool HasTriggered() const = 0;
  /// Of a bonus game that is also the name of its page.
  virtual std::string GetName() const = 0;
  /// What the bonus game's page begins with.
  virtual std::any GetData() const { return {}; }

  /// Takes its part out of what the server says has happened.
  virtual void FromDictionary(const Json& spinEvent) = 0;
  /// Changes what is known of the machine.
  virtual void ApplyTo(GameModels::MetaData& game) const = 0;
};

/// Wins a package at once.
struct InstantFreeSpinsSpinResult : SlotsBonusComponent {
  std::optional<FreeSpinPackage> freeSpinsTriggerInstant;

  bool HasTriggered() const override { return freeSpinsTriggerInstant.has_value(); }
  std::string GetName() const override { return "InstantFreeSpins"; }
  void FromDictionary(const Json& spinEvent) override;
  void ApplyTo(GameModels::MetaData& game) const override;
  void Describe(ModelTable& table);
};

/// Collects symbols, and wins a package when there are enough, or at once.
struct AccumulatedFreeSpinsSpinResult : SlotsBonusComponent {
  /// None when the server doesn't say.
  std::optional<int> accumulatedSymbols;
  std::optional<FreeSpinPackage> freeSpinsTriggerFromAccumulated, freeSpinsTriggerInstant;

  bool HasTriggered() const override { return freeSpinsTriggerFromAccumulated || freeSpinsTriggerInstant; }
  std::string GetName() const override { return "AccumulatedSymbols"; }
  void FromDictionary(const Json& spinEvent) override;
  void ApplyTo(GameModels::MetaData& game) const override;
  void Describe(ModelTable& table);
};

/// Collects symbols, and lets the player choose when there are enough. The game doesn't use it yet.
struct ChoiceBasedAccumFreeSpinResult : SlotsBonusComponent {
  struct Offer {
    std::vector<FreeSpinChoice> choices;
    void Describe(ModelTable& table);
  };
  std::optional<int> accumulatedSymbols;
  std::optional<FreeSpinPackage> freeSpinsTriggerInstant;
  Offer freeSpinChoiceTriggered;

  bool HasTriggered() const override { return false; }
  std::string GetName() const override { return "AccumulatedSymbols"; }
  void FromDictionary(const Json& spinEvent) override;
  void ApplyTo(GameModels::MetaData& game) const override;
  void Describe(ModelTable& table);
};

/// A bonus game that a spin has won, or that is IN_PROGRESS in a machine's state; TState is how it stands.
template <CommonConfig::CommonGameTypes TYPE, class TState = Json, bool IN_PROGRESS = false>
struct BonusGameComponent : SlotsBonusComponent {
  using InProgress = BonusGameComponent<TYPE, TState, true>;
  explicit BonusGameComponent(std::string_view gameName) : gameName(gameName) {}

  std::string gameName;
  std::optional<TState> bonusState;

  bool HasTriggered() const override { return bonusState.has_value(); }
  std::string GetName() const override { return CommonConfig::GetGameName(gameName, TYPE); }
  std::any GetData() const override { return bonusState ? std::any(*bonusState) : std::any(); }
  void FromDictionary(const Json& tree) override;
  void ApplyTo(GameModels::MetaData& game) const override;
};
using PickBonusTriggeredComponent =
    BonusGameComponent<CommonConfig::CommonGameTypes::PickBonus, RurezozuPickBonusModels::State>;
using HiLoBonusTriggeredComponent =
    BonusGameComponent<CommonConfig::CommonGameTypes::HiLoBonus, HiLoGameInProgress>;
// No machine has these yet.
using WheelBonusTriggeredComponent = BonusGameComponent<CommonConfig::CommonGameTypes::WheelBonus>;
using RingBonusTriggeredComponent = BonusGameComponent<CommonConfig::CommonGameTypes::RingBonus>;
using DiceBonusTriggeredComponent = BonusGameComponent<CommonConfig::CommonGameTypes::DiceBonus>;

using PickBonusInProgressComponent = PickBonusTriggeredComponent::InProgress;
using HiLoBonusInProgressComponent = HiLoBonusTriggeredComponent::InProgress;
using WheelBonusInProgressComponent = WheelBonusTriggeredComponent::InProgress;
using RingBonusInProgressComponent = RingBonusTriggeredComponent::InProgress;
using DiceBonusInProgressComponent = DiceBonusTriggeredComponent::InProgress;

}  // namespace Velmora
