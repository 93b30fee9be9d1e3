/*
 * Mirrors what the server says of the player and guards his spending. `Awake` first puts empty
 * objects in place and then subscribes to the events that replace them piece by piece, while
 * `SetState` takes over a whole start-up answer. Other code reads the public fields directly, so
 * the order in which a field is written and an event raised decides what listeners see.
 * `SpendCredits` checks the ledger's balance, adds to the stake, or leads to the low-funds offer.
 */
#include "game/player/BlackjackPlayerProgressManager.h"

#include <algorithm>

#include "engine/storage/KeyValueStore.h"
#include "engine/value/Format.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/Dialog.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/storage/PersistentLocalPrefsManager.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Balances.h"
#include "game/net/models/Levels.h"
#include "game/net/models/Loyalty.h"
#include "game/player/TimedBonusManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr std::string_view SUPPORT_CODE_KEY = "ACCOUNT_SUPPORT_CODE";
// The same tag marks the queued dialog and finds it again, which is how `ShowLowFundsDialogFlow`
// avoids a second one.
constexpr const char* OFFER_OF_CHIPS = "LowFunds";

// Raises the event only when the flag falls from true to false, so repeated "not available"
// updates stay silent. The flag is written afterwards: a listener that reads it still finds true.
void SetLoyaltyAvailable(bool& isAvailable, bool now) {
  if (isAvailable && !now) EventManager::OnLoyaltyAllotmentUsedUp();
  isAvailable = now;
}

}  // namespace

void PlayerProgressManager::Awake() {
  Manager::Awake();
  // Must come before anything reads `levelInfo` or `unlocks`, which are null until this call fills
  // them.
  ResetGameProgress();
  accountSupportCode = The<KeyValueStore>().GetText(SUPPORT_CODE_KEY);

  EventManager::AccountChange.Subscribe(*this, &PlayerProgressManager::ResetGameProgress);
  EventManager::BalancesUpdate.Subscribe(*this, [this](const std::shared_ptr<const Balances>& balances) {
    // A negative experience makes the whole update be ignored, as does a missing one.
    if (!balances || balances->experience < 0) return;
    // Replaces the earlier amount, it doesn't add to it. If the ledger holds 1200 and 200 of that
    // came from a challenge, `ExperienceBalance` shows 1000 until `CollectExperience` is called.
    uncollectedExperience = balances->GetDeltaTotal(DeltaCurrencyType::Experience, DeltaReason::Challenge);
    EventManager::OnUpdateXPDisplay();
  });
  EventManager::PendingPurchaseValidated.Subscribe(*this, &PlayerProgressManager::PurchaseValidationSeen);
  EventManager::LevelInfoUpdate.Subscribe(*this, [this](const std::shared_ptr<const LevelInfo>& info) {
    // Stores the info without touching `currentLevel`, which follows through `UpdateUserLevel` or
    // `UpdatePlayerLevel`. Ignoring null keeps the pointer valid for both.
    if (info) levelInfo = info;
  });
  EventManager::UpdatedUserLevel.Subscribe(*this, &PlayerProgressManager::UpdateUserLevel);
  EventManager::UnlocksUpdate.Subscribe(*this, [this](const std::shared_ptr<const Unlocks>& now) {
    if (now) unlocks = now;
  });
  EventManager::UnlockedGames.Subscribe(*this, &PlayerProgressManager::UpdateUnlockedGames);
  EventManager::LoyaltyAccumulator.Subscribe(
      *this, [this](const std::shared_ptr<const LoyaltyAccumulator>& accumulator, bool isAvailable) {
        // Runs before the new balance is stored, so a listener of the used-up event still sees the
        // previous accumulator.
        SetLoyaltyAvailable(loyaltyIsAvailable, isAvailable);
        loyaltyAccumulatorBalance = accumulator;
      });
  EventManager::LoyaltyTimerUpdate.Subscribe(*this, [this](DateTime next, bool isAvailable) {
    SetLoyaltyAvailable(loyaltyTimerIsAvailable, isAvailable);
    nextLoyalyTimerAvailable = next;
  });
  EventManager::LoyaltyTimerClaim.Subscribe(*this,
                                            [this](const std::shared_ptr<const LoyaltyTimerModel>& claim) {
                                              loyaltyTimerAmount = claim->amount.ToInt();
                                            });
  EventManager::ChallengeProgress.Subscribe(*this, &PlayerProgressManager::UpdateStripState);
  EventManager::ChallengeCompleted.Subscribe(*this, &PlayerProgressManager::UpdateStripStateWithCompletion);

  // These are plain functions and not subscriptions tied to this object, so they ask for the
  // instance at each call.
  The<SessionPorts>().hasStripState = [] { return GetInstance()->currentStripState != nullptr; };
  The<SessionPorts>().processNewStripState = [](const auto& state) {
    GetInstance()->ProcessNewStripState(state);
  };
}

void PlayerProgressManager::SetState(const StartUpInfo& info) {
  sessionId = info.sessionId;
  accountId = info.accountId;
  accountSupportCode = info.accountSupportCode;
  // Kept for the next run, where `Awake` reads it before the server has answered.
  The<KeyValueStore>().SetText(SUPPORT_CODE_KEY, accountSupportCode);
  economyVersion = info.InventoryVersion();
  promos = info.promos;
  std::string ids;
  for (const Promo& promo : promos) ids += promo.id + "\n";
  KQLog::LogWithFilter(KQLog::LogFilter::CONFIGURATION, "Promo IDs seen for player: " + ids);
  lifeTimeSpend = info.userLTS;
  lastPurchaseDate = info.lastPurchaseDate;
  freeChipFlow = info.washingtonStateFlowEnabled;
  freeChipValue = info.washingtonStateFlowValue;
  stripIsUnlocked = info.IsStripUnlocked();
  // Listeners run here with the account, promos and spend already new, but with the level fields
  // still as they were before this answer.
  OnProfileLoaded.Raise();

  // An answer without level info keeps the earlier object, so the next line has one to read.
  if (info.levelInfo) levelInfo = info.levelInfo;
  UpdateUserLevel(levelInfo->level);
  finalLevel = info.finalLevel;
}

void PlayerProgressManager::ResetAccount() {
  PersistentLocalPrefsManager::ClearNonPersistentPrefs();
  ResetGameProgress();
}

void PlayerProgressManager::ResetGameProgress() {
  // Fresh empty objects, not null, because readers dereference both without a check.
  levelInfo = std::make_shared<LevelInfo>();
  unlocks = std::make_shared<Unlocks>();
  // Zero lets the next `UpdateUserLevel` record a new starting level.
  startingLevel = 0;
  loyaltyIsAvailable = loyaltyTimerIsAvailable = false;
  unlockedGames.clear();
  currentStripState = nullptr;
  currentChallengeId = 0;
  stripIsUnlocked = false;
}

bool PlayerProgressManager::IsInPromoGroup(std::string_view promoID, std::string_view promoGroup) const {
  return std::ranges::any_of(promos, [&](const Promo& promo) {
    // The group, unlike the id, must match in letter case too.
    return EqualIgnoringCase(promo.id, promoID) && (promoGroup.empty() || promo.group == promoGroup);
  });
}

std::vector<std::pair<std::string, std::string>> PlayerProgressManager::ExtractSupportMetaData() const {
  const auto text = [](const FormatValue& value) { return value.Text({}); };
  return {{"accountId", accountId},
          {"sessionId", sessionId},
          {"accountSupportCode", accountSupportCode},
          {"economyVersion", text(economyVersion)},
          {"currentLevel", text(currentLevel)},
          {"startingLevel", text(startingLevel)},
          {"creditsBalance", text(CreditsBalance())},
          {"experienceBalance", text(ExperienceBalance())},
          {"loyaltyBalance", text(LoyaltyBalance())},
          {"loyaltyIsAvailable", text(loyaltyIsAvailable)},
          {"stripIsUnlocked", text(stripIsUnlocked)}};
}

void PlayerProgressManager::PurchaseValidationSeen(int, Decimal dollars, Decimal) {
  lastPurchaseDate = TimedBonusManager::GetInstance()->GetServerTime();
  // Added here so that the total is right before the next start-up answer overwrites it. A
  // purchase of 20 on top of 490 makes 510, which moves the player's support tag from "c_mon" to
  // "b_mon".
  lifeTimeSpend += dollars;
  EventManager::OnPurchaseHistoryUpdate(lifeTimeSpend, *lastPurchaseDate);
}

void PlayerProgressManager::UpdateUserLevel(int level) {
  currentLevel = level;
  // Zero means that no level has been seen yet: after levels 7 and 8 the starting level is still
  // 7.
  if (startingLevel == 0) startingLevel = level;
}

void PlayerProgressManager::UpdatePlayerLevel() {
  currentLevel = levelInfo->level;
  EventManager::OnUpdateXPDisplay();
}

void PlayerProgressManager::UpdateUnlockedGames(const std::vector<std::string>& games) {
  const std::size_t known = unlockedGames.size();
  for (const std::string& game : games) {
    // Games are only added, in the order of arrival, and duplicates within the list are skipped
    // too. This comparison is exact, while `HasPlayerUnlockedGame` ignores letter case.
    if (std::ranges::find(unlockedGames, game) == unlockedGames.end()) unlockedGames.push_back(game);
  }
  // One event per call, however many games are new: with two known, a list of one known and one
  // new game makes three and raises it once.
  if (unlockedGames.size() > known) EventManager::OnUnlockedGame();
}

void PlayerProgressManager::UpdateLockedGameLevels(
    const std::vector<std::pair<std::string, int>>& gameLevelPairs) {
  // Keys are stored in lower case, and `GetLevelRequiredForGame` has to lower its name likewise to
  // find them. A later level for the same game replaces the earlier one.
  for (const auto& [game, level] : gameLevelPairs) lockedGames[ToLower(game)] = level;
}

bool PlayerProgressManager::HasPlayerUnlockedGame(std::string_view gameName) const {
  return std::ranges::any_of(unlockedGames,
                             [&](const std::string& game) { return EqualIgnoringCase(game, gameName); });
}

std::optional<int> PlayerProgressManager::GetLevelRequiredForGame(std::string_view gameName) const {
  const auto found = lockedGames.find(ToLower(gameName));
  return found == lockedGames.end() ? std::nullopt : std::optional(found->second);
}

void PlayerProgressManager::CollectExperience() {
  // The amount is cleared before the event, so the meter reads the full balance. A second call
  // finds zero and raises nothing.
  if (std::exchange(uncollectedExperience, 0) != 0) EventManager::OnUpdateXPDisplay();
}

bool PlayerProgressManager::SpendCredits(Decimal creditsNeeded, Stake& stake, const SpendOptions& options) {
  if (HasEnoughCredits(creditsNeeded)) {
    // With a callback requested the true means just "affordable": the caller still has to add the
    // stake himself.
    if (options.dialogDisplayCallback) return true;
    stake.Add(creditsNeeded);
    EventManager::OnUpdateChipDisplay(options.rollupDisplay, options.playRollUpSound);
    return true;
  }
  // On this way out the caller's callback isn't filled, so he must be ready to find it as he
  // passed it in.
  if (WillShowInsufficientFunds() || !options.showInsufficientFunds) return false;
  if (!options.dialogDisplayCallback) {
    ShowLowFundsDialogFlow();
    return false;
  }
  // The bool is never read; what counts is how long it lives. The callback holds the one lasting
  // reference, so `WillShowInsufficientFunds` turns false once the callback and its copies are
  // gone, even if it was never called.
  const auto pending = std::make_shared<bool>();
  heldBackLowFunds = pending;
  *options.dialogDisplayCallback = {*this, [this, pending](bool show) {
                                      if (show) ShowLowFundsDialogFlow();
                                      // Ends the hold as soon as the caller has decided, whichever
                                      // way, although the callback itself may live on.
                                      heldBackLowFunds.reset();
                                    }};
  return false;
}

void PlayerProgressManager::ShowLowFundsDialogFlow() {
  const Ref<ChoreographyManager> choreography = ChoreographyManager::GetInstance();
  // Leaves before the counter, so `offersOfChips` counts just the offers that were really queued.
  if (!choreography->GetSequencesByTag(OFFER_OF_CHIPS).empty()) return;
  ++offersOfChips;
  choreography->AddDialogSequence(
      "main", "prefabs/Dialogs/LowFundsDialogV2",
      [this](Ref<Dialog> dialog) {
        if (!dialog->closeButton) return;
        // The callback is set only when the cross is pressed, so a dialog closed in another way
        // doesn't set off the promo trigger, and the trigger itself waits for the dismissal.
        dialog->closeButton->ButtonPressedEvent.Subscribe(*this, [dialog] {
          dialog->dismissedCallback = [] {
            PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::LowFundsDialog);
          };
        });
      },
      {.tag = OFFER_OF_CHIPS});
}

}  // namespace Velmora
