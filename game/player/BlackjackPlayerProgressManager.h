#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/tasks/Callback.h"
#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"
#include "game/framework/Manager.h"
#include "game/framework/WorldEvent.h"
#include "game/net/Ledger.h"
#include "game/net/models/StartUpInfo.h"

namespace Velmora {

struct Challenge;
struct LevelInfo;
struct LoyaltyAccumulator;
struct Unlocks;
namespace Challenges {
struct State;
}

/// What `SpendCredits` shows, and when.
struct SpendOptions {
  /// How the chip meter follows.
  bool rollupDisplay = true, playRollUpSound = true;
  bool showInsufficientFunds = true;
  /// With it nothing is staked and nothing is shown. After a shortfall it holds what the caller must call
  /// when the moment is right, with whether the low-funds dialog is still wanted.
  Callback<bool>* dialogDisplayCallback = nullptr;
};

/// Who plays and what he has, as the server last told it: everybody reads it, and the hub's events keep it up
/// to date. It is also the gate for spending: a stake leaves the balance before its request is sent.
class PlayerProgressManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<PlayerProgressManager> GetInstance() { return Manager::GetInstance<PlayerProgressManager>(); }
  void Awake() override;

  // The account
  /// After every start-up answer.
  static inline const WorldEvent<> OnProfileLoaded;

  std::string accountId, sessionId;
  /// Remembered from the last run until the server tells it.
  std::string accountSupportCode;
  int economyVersion = 0;
  std::vector<Promo> promos;
  /// Whether free chips are offered to who falls below the value.
  bool freeChipFlow = false;
  int freeChipValue = 0;
  /// In dollars.
  Decimal lifeTimeSpend;
  std::optional<DateTime> lastPurchaseDate;

  void SetState(const StartUpInfo& info);
  /// Forgets all that this device knows of the account, but for the player's settings.
  void ResetAccount();
  void ResetGameProgress();
  /// The id in any letter case; without a group, in whichever.
  bool IsInPromoGroup(std::string_view promoID, std::string_view promoGroup = {}) const;
  /// Names and values for a support ticket. Nothing in it authenticates.
  std::vector<std::pair<std::string, std::string>> ExtractSupportMetaData() const;

  // Level and unlocks
  int currentLevel = 0, finalLevel = 0;
  /// The first one seen in this run.
  int startingLevel = 0;
  /// Never none: empty until the server has told them.
  std::shared_ptr<const LevelInfo> levelInfo;
  std::shared_ptr<const Unlocks> unlocks;
  std::vector<std::string> unlockedGames;

  void UpdateUserLevel(int level);
  /// Takes the level of `levelInfo` and tells the meter.
  void UpdatePlayerLevel();
  void UpdateUnlockedGames(const std::vector<std::string>& games);
  void UpdateLockedGameLevels(const std::vector<std::pair<std::string, int>>& gameLevelPairs);
  // Names count in any letter case.
  bool HasPlayerUnlockedGame(std::string_view gameName) const;
  std::optional<int> GetLevelRequiredForGame(std::string_view gameName) const;

  // Balances: see `Ledger`. Only experience tells its meter; chips and points are shown by whoever claims
  // them.
  static Decimal CreditsBalance() { return The<Ledger>().Credits(); }
  static Decimal LoyaltyBalance() { return The<Ledger>().Loyalty(); }
  /// Without what a challenge has just paid, until the player collects it.
  Decimal ExperienceBalance() const { return The<Ledger>().Experience() - uncollectedExperience; }
  void CollectExperience();

  static bool HasEnoughCredits(Decimal creditsNeeded) { return creditsNeeded <= CreditsBalance(); }
  /// Adds the chips to the stake and tells the meter, or offers more and answers false.
  bool SpendCredits(Decimal creditsNeeded, Stake& stake, const SpendOptions& options = {});
  /// Offers chips, unless an offer is open or queued. Closed by its cross, the dialog is followed by the
  /// trigger location "LowFundsDialog".
  void ShowLowFundsDialogFlow();
  /// How often it has done so in this run.
  int offersOfChips = 0;
  /// A caller holds the low-funds dialog back; no shortfall leads to another meanwhile.
  bool WillShowInsufficientFunds() const { return !heldBackLowFunds.expired(); }

  // Loyalty
  std::shared_ptr<const LoyaltyAccumulator> loyaltyAccumulatorBalance;
  /// Whether play, and whether time, still earn points today.
  bool loyaltyIsAvailable = false, loyaltyTimerIsAvailable = false;
  DateTime nextLoyalyTimerAvailable;
  /// What the timer paid last; none until it has paid in this run.
  std::optional<int> loyaltyTimerAmount;

  // The strip
  bool stripIsUnlocked = false;
  /// None until it has been fetched.
  std::shared_ptr<Challenges::State> currentStripState;
  int currentChallengeId = 0;

  /// So many challenges have at least one, two and three stars.
  struct Stars {
    int bronze = 0, silver = 0, gold = 0;
  };

  void ProcessNewStripState(const std::shared_ptr<Challenges::State>& stripState);
  void ActivateNewChallenge(int challengeId) { currentChallengeId = challengeId; }
  // None where the strip state has none.
  std::shared_ptr<Challenge> GetMetaForChallengeId(int challengeId) const;
  std::shared_ptr<Challenge> GetMetaForCurrentChallenge() const;
  std::shared_ptr<Challenge> GetHighestChallenge() const;
  Stars GetStarsCompleted() const;
  /// When it first became the active one by the completion of another, by this device's clock in UTC.
  static std::optional<DateTime> GetChallengeStartTime(int challengeId);

 private:
  void PurchaseValidationSeen(int bundleType, Decimal dollars, Decimal loyaltyPurchased);
  void UpdateStripState(const std::shared_ptr<Challenge>& progress);
  void UpdateStripStateWithCompletion(const std::shared_ptr<Challenge>& complete,
                                      const std::shared_ptr<Challenge>& progress);

  Decimal uncollectedExperience;
  std::map<std::string, int> lockedGames;
  /// Lives in the callback that a caller was handed, so that one which is dropped holds nothing back.
  std::weak_ptr<void> heldBackLowFunds;
};

/// The same under its long name, which is its file's.
using BlackjackPlayerProgressManager = PlayerProgressManager;

}  // namespace Velmora
