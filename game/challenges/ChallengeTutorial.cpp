#include "game/challenges/ChallengeTutorial.h"

#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/challenges/ChallengeGoals.h"
#include "game/challenges/dialog/StripChallengeDialogV2Container.h"
#include "game/dialogs/DialogManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/tutorial/TutorialShroud.h"
#include "game/ui/text/Tooltip.h"

namespace Velmora {
namespace {

constexpr float SHROUD_SCALE = 4, HOLD_SECONDS = 5;
constexpr Vector3 TOOLTIP_OFFSET{0, -290, -101};
constexpr float TOOLTIP_TEXT_WIDTH = 860;

}  // namespace

void ChallengeTutorial::HelpButtonTapped() {
  IsChallengeTutorialInProgress() ? CompleteChallengeTutorial() : StartChallengeTutorial();
}

void ChallengeTutorial::StartChallengeTutorial() {
  using Container = StripChallengeDialogV2Container;
  if (const Ref<Dialog> open = DialogManager::GetInstance()->ActiveDialog()) return Begin(open.As<Container>());
  Container::Open(PlayerProgressManager::GetInstance()->currentChallengeId,
                  {.callback = {*this, [this](Ref<Dialog> opened) { Begin(opened.As<Container>()); }}});
}

void ChallengeTutorial::Begin(Ref<StripChallengeDialogV2Container> opened) {
  if (!opened || IsChallengeTutorialInProgress()) return;
  UniversalAnalyticsManager::LogEvent(TrackingCommon::HelpDialogView, {{"st3", "Strip"}, {"v", "1"}});
  dialog = opened;
  dialog->ShowTutorial(true);
  walking = StartTask(coWalk());
}

void ChallengeTutorial::CompleteChallengeTutorial() {
  if (!IsChallengeTutorialInProgress()) return;
  walking.Stop();
  if (shroud) shroud->DeactivateShroud();
  if (tooltip) tooltip->Hide(false);
  if (dialog) dialog->ShowTutorial(false);
}

FrameTask ChallengeTutorial::coWalk() {
  co_await Until([this] { return !dialog || dialog->IsAtRest(); });
  for (int step = 0; dialog; ++step) {
    const std::vector<Ref<SceneObject>> targets = dialog->GetTutorialTargets();
    const int index = step % int(targets.size());
    co_await coExplain(targets[index], BlackjackChallengeHelpData::GetTutorialHelpString(
                                           *dialog->GetCurrentChallengeMeta(), index));
  }
}

FrameTask ChallengeTutorial::coExplain(Ref<SceneObject> target, std::string text) {
  if (text.empty()) co_return;
  // On the dialog's body, whatever the target's own size is.
  const Ref<SceneObject> body = dialog->bodyTransform;
  const Ref<SceneObject> bubble =
      Copy(The<TemplateLibrary>().Template("Prefabs/Widgets/Tooltip"),
           {.parent = body, .position = body->ToLocal(target->WorldPosition()) + TOOLTIP_OFFSET});
  bubble->SetLayerBelow(body->layer);
  shroud = TutorialShroud::Around(target, SHROUD_SCALE, body);
  tooltip = bubble->Get<Tooltip>();
  tooltip->DestroyOnHide = true;
  tooltip->text->width = TOOLTIP_TEXT_WIDTH;
  tooltip->SetUpArrow(true);
  const auto moveOn = [spot = shroud] {
    if (spot) spot->DeactivateShroud();
  };
  tooltip->Show(std::move(text), 0, HOLD_SECONDS, moveOn, true);
  co_await Until([this] { return !shroud; });
  if (tooltip) tooltip->Hide(false);
}

}  // namespace Velmora
