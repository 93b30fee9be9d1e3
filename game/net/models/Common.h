#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"
#include "engine/value/NamedEnum.h"
#include "engine/value/json/Json.h"

namespace Velmora {

class ModelTable;
struct Balances;
struct BonusGamePlayResponse;
struct Challenge;
struct DailyBonusProgress;
struct JackpotInfo;
struct LevelInfo;
struct LoyaltyAccumulator;
struct PlayerCollectiblesResponse;
struct Unlocks;

NAMED_ENUM(BoldPlayResult, BoldPlay, Payout, BalanceInquiry, Unknown);
/// Where the bold-play meter stands after a move, and why.
struct BoldPlayResponse {
  float boldMeterLevel = 0;
  BoldPlayResult result = BoldPlayResult::BoldPlay;
  void Describe(ModelTable& table);
};

/// The news that a challenge is done.
struct ChallengeCompletedEvent {
  /// The completed one.
  std::shared_ptr<Challenge> challengeProgress;
  void Describe(ModelTable& table);
};

/// What a request has changed besides its own matter. Most answers carry it. What isn't there has not
/// changed.
struct Common {
  std::shared_ptr<Balances> balances;
  std::shared_ptr<Unlocks> unlocks;
  /// The player has reached this level.
  std::shared_ptr<LevelInfo> levelUpEvent;
  std::shared_ptr<DailyBonusProgress> dbProgress;
  /// A date and time; the end of the double experience.
  std::string xpBonusUntil;
  std::shared_ptr<LoyaltyAccumulator> loyaltyAccumulator;
  bool isLoyaltyAvailable = false;
  bool isLoyaltyCapBalanceAvailable = false;
  DateTime nextLoyaltyTimerCollect;
  /// The one that the player has now.
  std::shared_ptr<Challenge> challengeProgress;
  std::optional<ChallengeCompletedEvent> challengeCompletedEvent;
  std::shared_ptr<PlayerCollectiblesResponse> collectibleEvent;
  std::shared_ptr<JackpotInfo> jackpots;
  /// As the server has sent them.
  Json allNodesCompleteEvent, enteringNewZoneEvent, branchCompleteEvent;

  // Only for the table.
  bool isEvenMoneyActive = false;
  std::optional<BoldPlayResponse> boldPlayEvent;
  /// The moves that are bold now are its values: "Split", "DoubleDown".
  std::map<std::string, std::string> boldMoves;
  /// The table bonus game on offer, and its price.
  std::optional<int> bonusGameEvent;
  std::optional<Decimal> bonusGameCost;
  /// The unfinished table bonus game.
  std::shared_ptr<BonusGamePlayResponse> bonusRecoveryState;

  /// Tells everybody whom it concerns, always in the same order. For who has read an answer, once and before
  /// anybody else has it.
  void Announce() const;
  void Describe(ModelTable& table);
};

/// Base of the answers that carry the block.
struct ModelWithCommon {
  std::shared_ptr<Common> commonValue;

  void Announce() const {
    if (commonValue) commonValue->Announce();
  }
  void Describe(ModelTable& table);
};

}  // namespace Velmora
