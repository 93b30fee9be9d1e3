// The challenge meter beside the table, and the way from there to the strip.
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/challenges/ChallengeAccumulator.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/BlackjackGameManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/controllers/BJUIController.h"
#include "game/tutorial/BlackjackTutorialManager.h"

namespace Velmora {

// Makes the button only once: while stripButton is held, a further call finishes without adding
// anything, so PresentStrip can queue it every time.
FrameTask BJUIController::coCreateStripButton() {
  if (!stripButton) {
    stripButton = co_await ChallengeAccumulator::coAddTo(
        rightSideBarController, std::string(BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC),
        "challengeAccumulator");
  }
}

FrameTask BJUIController::coNudgeToStrip() {
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  // Asked at the head of the loop and again after the wait, because the button or the tutorial's
  // state may have changed in between.
  const auto isDue = [&] { return stripButton && tutorials->IsTutorialPending(TutorialStep::Strip); };
  while (isDue()) {
    const bool isIdle = co_await tutorials->coWaitThenNudge();
    // A moment that doesn't suit leads back to the loop's condition and another wait. The nudge
    // needs an ended game, no bet mode and no automatic bets left.
    if (!isIdle || !isDue() || table->isBetMode || !table->isGameEnded || table->AutoBetCount > 0) continue;
    // Marked before the shrouding is awaited, so the mark doesn't depend on how that ends.
    tutorials->SetTutorialStepState(TutorialStep::Strip, TutorialStepState::COMPLETE);
    co_await tutorials->coActivateShrouding(
        {.target = stripButton->Find("core"), .scale = 2.4f, .effect = "TutorialBackEffect"});
  }
}

void BJUIController::StripUnlocked() {
  UniversalAnalyticsManager::LogEvent(
      TrackingCommon::StripUnlock, {{"st2", BlackjackGameManager::GetInstance()->GetLocationForAnalytics()}});
  // This has to come before PresentStrip, which does nothing unless the tutorial is in progress.
  BlackjackTutorialManager::GetInstance()->StartTutorial(TutorialStep::Strip);
  PresentStrip();
}

// Returns whether the way to the strip was queued. The terms run in order: button, meter, dialog,
// then the transition. The tutorial is completed only in the last one, so a sequence that never
// got there can be presented again.
bool BJUIController::PresentStrip() {
  if (!BlackjackTutorialManager::GetInstance()->IsTutorialInProgress(TutorialStep::Strip)) return false;
  table->AutoBetCount = 0;
  // It leaves the table, so it comes after the swing and all its other news.
  const auto arrival = ChoreographyManager::GetInstance()->AddSequence(
      coCreateStripButton(), {.priority = PriorityConfig::META_TUTORIAL});
  arrival->AppendTermViaAction({*this, [this] { ShowAccumulators(!table->isBetMode); }});
  arrival->AppendDialogTerm("main", "prefabs/Dialogs/PreStripTransitionDialog");
  arrival->AppendTermViaAction([] {
    EventManager::OnTransitionToStrip();
    BlackjackTutorialManager::GetInstance()->CompleteTutorial(TutorialStep::Strip);
  });
  return true;
}

}  // namespace Velmora
