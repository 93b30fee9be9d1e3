/*
 * Spreads the news that comes along with a server answer. Announce goes through the parts of a
 * Common and raises an event for what it finds, with the amounts taken from the deltas of the
 * balances. Some parts are passed on even when they are missing, others are held back. The
 * Describe methods below tell the table how these parts are read.
 */
#include "game/net/models/Common.h"

#include <fmt/format.h>

#include "engine/value/json/ModelTable.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/KQLog.h"
#include "game/net/models/Challenges.h"
#include "game/net/models/Collectibles.h"
#include "game/net/models/Levels.h"
#include "game/net/models/Loyalty.h"
#include "game/net/models/TimedBonuses.h"
#include "game/net/models/games/BonusGames.h"
#include "game/net/models/games/Jackpots.h"

namespace Velmora {
namespace {

// Takes the rewards for the new level from the deltas with the reason LevelUp. If the same answer
// also brings experience for a completed collection, the collection counts as the cause of the
// level-up.
void AnnounceLevelUp(int level, const Balances& changes) {
  using enum DeltaCurrencyType;
  KQLog::Log(fmt::format("Common: LevelUp Event seen: {}", level));
  EventManager::OnUpdatedUserLevel(level);
  const bool causedByCollectibles =
      changes.GetDeltaTotal(Experience, DeltaReason::CollectiblesCollectionComplete) > 0;
  EventManager::OnLevelUpStart(level, changes.GetDeltaTotal(Credits, DeltaReason::LevelUp),
                               changes.GetDeltaTotal(Loyalty, DeltaReason::LevelUp), causedByCollectibles);
  EventManager::OnRefreshServerProducts();
}

/// The server turns what is left of the double experience into chips, or else tells its end.
void AnnounceDoubleExperience(const std::string& until, const Balances& changes) {
  constexpr DeltaReason CONVERTED = DeltaReason::DoubleXpConversionBonus;
  // The conversion goes first: if there is such a delta, even one with an amount of 0, the end
  // time is not looked at.
  if (changes.DoesDeltaExistInBalance(CONVERTED)) {
    EventManager::OnDoubleXPBonusChipsAwarded(
        changes.GetDeltaTotal(DeltaCurrencyType::Credits, CONVERTED).ToInt());
  } else if (const auto end = DateTime::Parse(until)) {
    // Text that isn't a date, as when no end was sent, raises no event.
    EventManager::OnDoubleXPBuffUntil(*end);
  }
}

}  // namespace

// Listeners are called in this order: level info first, then balances and unlocks, and after them
// the start of the level-up, so by then the new balances have been announced.
void Common::Announce() const {
  EventManager::OnCollectibleStatsUpdate(collectibleEvent);
  if (levelUpEvent) EventManager::OnLevelInfoUpdate(levelUpEvent);

  if (!balances) KQLog::LogWarning("The server's answer brings news, but no \"Balances\"");
  // Stands in when no balances came. It has no deltas, so the lookups below find nothing and need
  // no check of their own.
  const Balances unchanged;
  const Balances& changes = balances ? *balances : unchanged;
  EventManager::OnBalancesUpdate(balances);
  if (unlocks) {
    EventManager::OnUnlocksUpdate(unlocks);
    EventManager::OnUnlockedGames(unlocks->games);
  }
  if (dbProgress) EventManager::OnDailyBonusProgressUpdate(dbProgress);
  if (levelUpEvent) AnnounceLevelUp(levelUpEvent->level, changes);
  AnnounceDoubleExperience(xpBonusUntil, changes);
  EventManager::OnLoyaltyAccumulator(loyaltyAccumulator, isLoyaltyAvailable);
  EventManager::OnLoyaltyTimerUpdate(nextLoyaltyTimerCollect.ToUtc(), isLoyaltyCapBalanceAvailable);

  const Decimal gift = changes.GetDeltaTotal(DeltaCurrencyType::Credits, DeltaReason::LadyLuckBonus);
  // Without such a bonus the total is not above 0, and the event is left out.
  if (gift > 0) BlackjackEventManager::OnLadyLuckBonus(gift);
  // Null both when there is no completed event and when the event carries no progress.
  const auto completed = challengeCompletedEvent ? challengeCompletedEvent->challengeProgress : nullptr;
  // Completion needs both the finished challenge and the current progress. If either is missing,
  // the plain progress event goes out instead, perhaps with nothing in it.
  if (challengeProgress && completed) {
    EventManager::OnChallengeCompleted(completed, challengeProgress);
  } else {
    EventManager::OnChallengeProgress(challengeProgress);
  }
  if (jackpots) EventManager::OnJackpotsUpdate(jackpots, false);
}

void Common::Describe(ModelTable& table) {
  MODEL_FIELDS(table, challengeProgress, challengeCompletedEvent, collectibleEvent, balances,
               isEvenMoneyActive, isLoyaltyAvailable, loyaltyAccumulator, isLoyaltyCapBalanceAvailable,
               nextLoyaltyTimerCollect, boldPlayEvent, boldMoves, unlocks, levelUpEvent, jackpots,
               xpBonusUntil, bonusGameEvent, bonusRecoveryState, bonusGameCost, allNodesCompleteEvent,
               enteringNewZoneEvent, branchCompleteEvent);
  // Written out because the server's key has "DB" in capitals, unlike dbProgress.
  table.Field("DBProgress", dbProgress);
}

// Answers that derive from this call it from their own Describe to have the "Common" part read as
// well.
void ModelWithCommon::Describe(ModelTable& table) { table.Field("Common", commonValue); }

void ChallengeCompletedEvent::Describe(ModelTable& table) { MODEL_FIELDS(table, challengeProgress); }

void BoldPlayResponse::Describe(ModelTable& table) { MODEL_FIELDS(table, boldMeterLevel, result); }

}  // namespace Velmora
