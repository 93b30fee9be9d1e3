/*
 * Turns a level-up event into what the player gets to see. The event leads to ShowLevelUpDialog,
 * which logs the gains and then either queues the celebration dialog in the choreography or goes
 * the quiet way without one. The quiet way claims the chips at the main view and raises the unlock
 * events itself through AnnounceUnlocks. That function is static and public, and its flag tells
 * whether a dialog came first, which decides by which test the table's unlocks are raised.
 */
#include "game/player/levelup/LevelUpFlow.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/tasks/Answer.h"
#include "engine/value/Text.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/KQLog.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/levelup/LevelUpDialogs.h"
#include "game/rating/RatingManager.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using Hub = BlackjackEventManager;
using Games = BlackjackGameManager;

/// A dialog is followed by all that is open and not yet taught; without one, only some tell of their level.
constexpr struct {
  const WorldEvent<>& event;
  TutorialStep step;
  bool (Games::*isUnlocked)() const;
  // Null for what stays silent on a level without a dialog: here the right seat and auto bet.
  bool (Games::*isToldQuietlyAt)(int level) const;
} TABLE_UNLOCKS[] = {
    {Hub::SeatRightUnlocked, TutorialStep::SeatRight, &Games::IsSeatRightUnlocked, nullptr},
    {Hub::SeatLeftUnlocked, TutorialStep::SeatLeft, &Games::IsSeatLeftUnlocked,
     &Games::IsSeatLeftUnlockedAtLevel},
    {Hub::CollectiblesUnlocked, TutorialStep::Collectibles, &Games::AreCollectiblesUnlocked,
     &Games::AreCollectiblesUnlockedAtLevel},
    {Hub::BoldPlayUnlocked, TutorialStep::BoldPlay, &Games::IsBoldPlayUnlocked,
     &Games::IsBoldPlayUnlockedAtLevel},
    {Hub::AutoBetUnlocked, TutorialStep::AutoBet, &Games::IsAutoBetUnlocked, nullptr},
};

constexpr std::pair<int, TrackingCommon> MILESTONES[] = {
    {5, TrackingCommon::LevelUp5},     {8, TrackingCommon::LevelUp8},   {12, TrackingCommon::LevelUp12},
    {18, TrackingCommon::LevelUp18},   {25, TrackingCommon::LevelUp25}, {40, TrackingCommon::LevelUp40},
    {50, TrackingCommon::LevelUp50},   {75, TrackingCommon::LevelUp75}, {100, TrackingCommon::LevelUp100},
    {125, TrackingCommon::LevelUp125},
};

void LogLevelUpEvent(int level, std::int64_t chips, Decimal loyalty) {
  // Sends the level that was left, so reaching 8 reports 7; the milestones below compare with the
  // new level, so the same call also sends LevelUp8.
  UniversalAnalyticsManager::LogEvent(TrackingCommon::LevelupView, {{"v", std::to_string(level - 1)}});
  UniversalAnalyticsManager::LogEvent(TrackingCommon::LevelupChipsAward, {{"v", std::to_string(chips)}});
  UniversalAnalyticsManager::LogEvent(TrackingCommon::LevelupLoyaltyAward, {{"v", loyalty.Text()}});
  for (const auto& [milestone, event] : MILESTONES) {
    if (level == milestone) UniversalAnalyticsManager::LogEvent(event);
  }
}

// The switch and the list of levels win over everything, even over chips. Past them, a level needs
// a reason for its dialog: with 500 chips, or with 0 chips and an unlock, it shows; with 0 chips
// and nothing unlocked it doesn't.
bool SupressDialogForLevel(int level, std::int64_t chips) {
  if (!LEVEL_UP_DIALOGS.IsOn() || std::ranges::count(CommonConfig::SUPPRESS_DIALOG_FOR_LEVELS, level))
    return true;
  const Ref<Games> games = Games::GetInstance();
  return chips == 0 && !games->IsAnyUnlockAtLevel(level) && !games->IsStripUnlockedAtLevel(level);
}

// Makes a term for the sequence out of the answer. It takes its own copy, since the caller has
// returned before the task ends, and it ends whether the chips flew or the callback was dropped.
FrameTask coUntilAnswered(Answer<> answer) { co_await answer; }

}  // namespace

void LevelUpFlow::Awake() {
  Manager::Awake();
  Hub::LevelUpStart.Subscribe(*this, &LevelUpFlow::ShowLevelUpDialog);
}

void LevelUpFlow::ShowLevelUpDialog(int newLevel, Decimal chipAmount, Decimal loyaltyAmount,
                                    bool causedByCollectibles) {
  const std::int64_t chips = chipAmount.ToInt64();
  const bool suppress = SupressDialogForLevel(newLevel, chips);
  KQLog::LogWithFilter(
      KQLog::LogFilter::PLAYER,
      fmt::format("LevelUp Pause Game Level: {} , suppressLevelUpDialog: {}", newLevel, FlagText(suppress)));
  LogLevelUpEvent(newLevel, chips, loyaltyAmount);
  if (suppress) return LevelUpQuietly(newLevel, chips);

  const Ref<ChoreographyManager> choreography = ChoreographyManager::GetInstance();
  // Only the dialog holds the callback, so one that is closed without its chips isn't waited for.
  Answer<> chipsFlown;
  // Runs when the dialog opens, which may be well after the level-up, so it carries copies of the
  // amounts; the teaser is looked up only then, and used just when there are no chips to show.
  const auto fill = [=](Ref<Dialog> opened) mutable {
    const auto dialog = opened.As<BlackjackLevelUpDialog>();
    dialog->SetLevel(newLevel);
    dialog->SetChipAwardAmountText(chips);
    dialog->SetLoyaltyAwardAmountText(loyaltyAmount.ToInt64());
    dialog->chipsFlown = chipsFlown.Callback();
    const auto& teaser = PlayerProgressManager::GetInstance()->levelInfo->levelUpTeaser;
    if (chips == 0 && teaser) dialog->SetNextTeaserAward(*teaser);
  };
  const int priority =
      causedByCollectibles ? PriorityConfig::LEVEL_UP_FROM_ROOM_UNLOCK : PriorityConfig::LEVEL_UP_DIALOG;
  choreography
      ->AddDialogSequence("main", "prefabs/Dialogs/LevelUpDialog", fill,
                          {.priority = priority, .tag = "level", .viewIndependent = true})
      ->AppendTerm(coUntilAnswered(chipsFlown));

  // Reached only when a dialog was queued, as the quiet way has returned above.
  if (RatingManager::ShouldWeShowRatingsForLevel(newLevel))
    RatingManager::GetInstance()->Check2ShowRatingDialog(RatingManager::WinningEnum::LevelUpAndProgressive);
}

void LevelUpFlow::LevelUpQuietly(int newLevel, std::int64_t chips) {
  StartTask(After(GameSeconds(1), [newLevel] { Hub::OnLevelIconEffectForLevelUp(newLevel); }));
  if (const Ref<MainView> view = ViewManager::GetInstance()->GetMainView(); view && chips > 0)
    Hub::OnClaimChips(view->AddChipClaim(chips), true);
  Hub::OnUpdateLoyaltyDisplay();
  AnnounceUnlocks(newLevel, false);
}

void LevelUpFlow::AnnounceUnlocks(int level, bool afterDialog) {
  const Ref<Games> games = Games::GetInstance();
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  if (level == games->unlockables.strip) Hub::OnStripUnlocked();
  // After a dialog, each unlocked feature whose tutorial is still open is raised, whatever level
  // opened it, so one missed earlier is caught up. Quietly, the level must match exactly: if the
  // left seat opens at 6, level 7 raises it only after a dialog, and only while untaught.
  for (const auto& [event, step, isUnlocked, isToldQuietlyAt] : TABLE_UNLOCKS) {
    if (afterDialog ? std::invoke(isUnlocked, games.operator->()) && !tutorials->IsTutorialComplete(step)
                    : isToldQuietlyAt && std::invoke(isToldQuietlyAt, games.operator->(), level))
      event.Raise();
  }
  if (games->IsGameUnlockedAtLevel(level)) Hub::OnGameUnlocked(games->GetGameUnlockedAtLevel(level));
  if (afterDialog && games->IsBetMaxUnlockedAtLevel(level))
    UniversalAnalyticsManager::LogEvent(TrackingBlackjack::BetMaxUnlock);
}

}  // namespace Velmora
