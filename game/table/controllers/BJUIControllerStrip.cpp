// The challenge meter beside the table, and the way from there to the strip.
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/challenges/ChallengeAccumulator.h"
#include "game/challenges/dialog/StripChallengeDialogV2Container.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/hud/Sidebars.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/TableTemplates.h"
#include "game/table/controllers/BJUIController.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/views/loading/ViewDataGrabber.h"

namespace Velmora {
namespace {

constexpr int STRIP_BUTTON_INDEX = 0;
/// The answer comes before its cards are seen.
constexpr float WAIT_TO_SHOW_PROGRESS = 1.75f;

void LogAtTable(TrackingCommon event) {
  UniversalAnalyticsManager::LogEvent(
      event, {{"st2", BlackjackGameManager::GetInstance()->GetLocationForAnalytics()}});
}

}  // namespace

FrameTask BJUIController::coCreateStripButton() {
  co_await ViewDataGrabber::coGetStripData();
  if (stripButton || !BlackjackGameManager::GetInstance()->IsStripUnlocked()) co_return;
  const Ref<SceneObject> source = co_await coLoadTableTemplate("Prefabs/Accumulator/StripButton");
  stripButton = rightSideBarController->AddSideItemToIndex(source, STRIP_BUTTON_INDEX, "challengeAccumulator",
                                                           {*this, [this] { OnStripButtonPressed(); }});
  if (!stripButton) co_return;
  const Ref<ChallengeAccumulator> meter = stripButton->Get<ChallengeAccumulator>();
  meter->Initialize(PlayerProgressManager::GetInstance()->GetMetaForCurrentChallenge(),
                    BlackjackGameManager::GetInstance()->gameID);
  meter->WaitToShowProgress = WAIT_TO_SHOW_PROGRESS;
}

void BJUIController::OnStripButtonPressed() {
  const int challengeId = PlayerProgressManager::GetInstance()->currentChallengeId;
  if (challengeId <= 0) return;
  LogAtTable(TrackingCommon::ChallengeRoundelClick);
  StripChallengeDialogV2Container::Open(challengeId, {.treatForGameView = true});
}

FrameTask BJUIController::coNudgeToStrip() {
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  const auto isDue = [&] { return stripButton && tutorials->IsTutorialPending(TutorialStep::Strip); };
  while (isDue()) {
    const bool isIdle = co_await tutorials->coWaitThenNudge();
    if (!isIdle || !isDue() || table->isBetMode || !table->isGameEnded || table->AutoBetCount > 0) continue;
    tutorials->SetTutorialStepState(TutorialStep::Strip, TutorialStepState::COMPLETE);
    co_await tutorials->coActivateShrouding(
        {.target = stripButton->Find("core"), .scale = 2.4f, .effect = "TutorialBackEffect"});
  }
}

void BJUIController::StripUnlocked() {
  LogAtTable(TrackingCommon::StripUnlock);
  BlackjackTutorialManager::GetInstance()->StartTutorial(TutorialStep::Strip);
  PresentStrip();
}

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
