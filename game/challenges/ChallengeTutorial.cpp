/*
 * Runs the help walk through the challenge dialog as one coroutine, held in a task handle whose
 * running state is also the answer to whether help is on. Starting it finds or opens the dialog,
 * marks the tutorial step as in progress and launches the walk, which explains one target after
 * another until the step or the dialog ends. Completing it stops the walk from outside and tidies
 * up what the walk would have left on screen. The dialog and tooltip references are shared by both
 * paths and are tested before use where they may have gone.
 */
#include "game/challenges/ChallengeTutorial.h"

#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/challenges/ChallengeGoals.h"
#include "game/challenges/dialog/StripChallengeDialogV2Container.h"
#include "game/dialogs/DialogManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/ui/text/Tooltip.h"

namespace Velmora {
namespace {

constexpr float SHROUD_SCALE = 4, HOLD_SECONDS = 5;
constexpr Vector3 TOOLTIP_OFFSET{0, -175, -101};
constexpr float TOOLTIP_TEXT_WIDTH = 860;

Ref<BlackjackTutorialManager> Tutorials() { return BlackjackTutorialManager::GetInstance(); }

}  // namespace

void ChallengeTutorial::HelpButtonTapped() {
  IsChallengeTutorialInProgress() ? CompleteChallengeTutorial() : StartChallengeTutorial();
}

void ChallengeTutorial::StartChallengeTutorial() {
  using Container = StripChallengeDialogV2Container;
  // An open dialog of another kind turns into null in the cast, and Begin then does nothing, so
  // help never covers it with a second dialog.
  if (const Ref<Dialog> open = DialogManager::GetInstance()->ActiveDialog())
    return Begin(open.As<Container>());
  Container::Open(PlayerProgressManager::GetInstance()->currentChallengeId,
                  {.callback = {*this, [this](Ref<Dialog> opened) { Begin(opened.As<Container>()); }}});
}

void ChallengeTutorial::Begin(Ref<StripChallengeDialogV2Container> opened) {
  // The second test matters for the opening path: the callback comes later, when a walk may have
  // begun already.
  if (!opened || IsChallengeTutorialInProgress()) return;
  UniversalAnalyticsManager::LogEvent(TrackingCommon::HelpDialogView, {{"st3", "Strip"}, {"v", "1"}});
  // Unlike the other steps it can be had again and again.
  Tutorials()->SetTutorialStepState(TutorialStep::Challenges, TutorialStepState::IN_PROGRESS);
  dialog = opened;
  dialog->ShowTutorial(true);
  walking = StartTask(coWalk());
}

void ChallengeTutorial::CompleteChallengeTutorial() {
  if (!IsChallengeTutorialInProgress()) return;
  // Stopping the task cuts it off wherever it waits, so its own last lines don't run; the tooltip
  // and the dialog's tutorial look are therefore put back here.
  walking.Stop();
  Tutorials()->CompleteTutorial(TutorialStep::Challenges);
  if (tooltip) tooltip->Hide(false);
  if (dialog) dialog->ShowTutorial(false);
}

FrameTask ChallengeTutorial::coWalk() {
  // A new session resets the step.
  for (int step = 0; Tutorials()->IsTutorialInProgress(TutorialStep::Challenges); ++step) {
    // The targets' world positions are read next, so the dialog has to have stopped moving. A
    // dialog that is gone ends the wait too, or the walk would hang.
    co_await Until([this] { return !dialog || (dialog->IsActive() && dialog->IsAtRest()); });
    if (!dialog) co_return;
    const std::vector<Ref<SceneObject>> targets = dialog->GetTutorialTargets();
    // Wraps round: with 4 targets, step 5 gives index 1, the second part again.
    const int index = step % int(targets.size());
    co_await coExplain(targets[index], BlackjackChallengeHelpData::GetTutorialHelpString(
                                           *dialog->GetCurrentChallengeMeta(), index));
  }
  if (dialog) dialog->ShowTutorial(false);
}

FrameTask ChallengeTutorial::coExplain(Ref<SceneObject> target, std::string text) {
  if (text.empty()) co_return;
  const Ref<SceneObject> body = dialog->bodyTransform;
  tooltip = TutorialManager::GetTutorialHelpTextWindow();
  // On the dialog's body, whatever the target's own size is.
  tooltip->Object()->SetParent(body);
  tooltip->Object()->SetWorldPosition(target->WorldPosition() + TOOLTIP_OFFSET);
  tooltip->Object()->SetLayerBelow(body->layer);
  tooltip->DestroyOnHide = true;
  tooltip->text->width = TOOLTIP_TEXT_WIDTH;
  tooltip->SetUpArrow(true);
  // Shown before the await, which holds this coroutine until the shrouding is over.
  tooltip->Show(std::move(text), 0, HOLD_SECONDS, [] { Tutorials()->DeactivateShroud(); }, true);
  co_await Tutorials()->coActivateShrouding(
      {.target = target, .scale = SHROUD_SCALE, .onTopOfDialogs = true});
  // With DestroyOnHide the tooltip may have hidden and destroyed itself by now.
  if (tooltip) tooltip->Hide(false);
}

}  // namespace Velmora
