/*
 * Drives the challenge dialog around the page that draws it: it fills the page, labels and wires
 * the three buttons, and turns presses into closing, collecting or a change of the active
 * challenge. FillPage sets `page`, which collecting and the tutorial methods use without a check,
 * so it has to run before them. The collect button and Android's back button share one guarded way
 * to collect.
 */
#include "game/challenges/dialog/StripChallengeDialogV2Container.h"

#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/challenges/ChallengeTutorial.h"
#include "game/challenges/MenuCardDialogs.h"
#include "game/challenges/dialog/StripChallengeDialogV2.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/localization/Language.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/ViewManager.h"

namespace Velmora {

void StripChallengeDialogV2Container::FillPage() {
  const int id = GetCurrentChallengeMeta()->challengeId;
  page = dialogUiRoot->Get<StripChallengeDialogV2>();
  page->CreateChallenge(*GetCurrentChallengeMeta(), occasion);
  const bool isActive = id == PlayerProgressManager::GetInstance()->currentChallengeId;
  // Being over a game decides first, so there the label leads to the strip even when this
  // challenge is already the active one.
  page->stripButton->SetButtonText(Localized(occasion.treatForGameView ? "DIALOG_STRIP_GO_TO_STRIP"
                                             : isActive                ? "DIALOG_STRIP_PLAY_NOW"
                                                                       : "DIALOG_STRIP_START"));
  // The id is captured by value, so the press acts on the challenge that this page was filled
  // with.
  page->stripButton->ButtonPressedEvent.Subscribe(*this, [this, id] { ActionPressed(id); });
  page->collectButton->ButtonPressedEvent.Subscribe(*this, [this] { Collect(); });
  page->closeScalingButton->ButtonPressedEvent.Subscribe(*this, [this] { CloseDialog(); });
  if (occasion.newChallenge) EventManager::OnNewChallengeSeen(GetCurrentChallengeMeta());
}

void StripChallengeDialogV2Container::Log(TrackingCommon event) const {
  UniversalAnalyticsManager::LogEvent(event,
                                      {{"st2", ViewManager::GetInstance()->GetTopViewName()},
                                       {"st3", std::to_string(GetCurrentChallengeMeta()->challengeId)}});
}

// The first challenge of a new zone is tested first, so its button only closes, even over a game.
// Raising the event leaves the dialog open here.
void StripChallengeDialogV2Container::ActionPressed(int challengeId) {
  if (challengeId == firstChallengeId) return CloseDialog();
  if (occasion.treatForGameView) {
    // Set before the dismissal starts, so that it is in place when the dialog goes.
    dismissedCallback = DownloadStripDialog::GoToStrip;
    return GetManager()->DismissAllDialogs();
  }
  PlayMainSound(SoundList::SFX_playgame_select, 0.5f);
  EventManager::OnChangeActiveChallenge(challengeId);
}

void StripChallengeDialogV2Container::SetUpButtonsForFirstChallengeInNewZone(
    const std::string& gameToReturnTo) {
  // Does nothing before the page is filled or without a game to return to; the button then keeps
  // its usual action.
  if (gameToReturnTo.empty() || !page) return;
  firstChallengeId = GetCurrentChallengeMeta()->challengeId;
  cancelCallback = [gameToReturnTo](Ref<Dialog>) {
    EventManager::OnTransitionToGame(gameToReturnTo, {}, ViewTransitionType::GAME, true);
  };
}

void StripChallengeDialogV2Container::Collect() {
  // The exchange sets the flag and answers its old value, so a second press or the back button
  // during the animation starts no second collection.
  if (!std::exchange(isCollected, true)) GetManager()->StartTask(coCollect());
}

FrameTask StripChallengeDialogV2Container::coCollect() {
  const AwardIcons icons = page->GetAwardIcons();
  CollectAwards(*GetCurrentChallengeMeta(), icons);
  page->collectButton->SetButtonEnabled(false);
  co_await RealSeconds(0.75f);
  icons.chips->SetActive(false);
  co_await RealSeconds(0.15f);
  icons.loyalty->SetActive(false);
  co_await RealSeconds(0.05f);
  CloseDialog();
}

bool StripChallengeDialogV2Container::OnAndroidBackButtonPressed() {
  // After a completion, back collects rather than just closing, so that the awards aren't passed
  // over. The press counts as handled either way.
  occasion.justCompleted ? Collect() : CloseDialog();
  return true;
}

void StripChallengeDialogV2Container::ShowTutorial(bool show) {
  ShowArrows(!show);
  // When the tutorial ends, the page decides again from its own flags whether the action button
  // returns.
  page->SetActionButtons(show);
}

std::vector<Ref<SceneObject>> StripChallengeDialogV2Container::GetTutorialTargets() const {
  return page->GetTutorialTargets();
}

void StripChallengeDialogV2Container::OnDeactivated(bool animateOut) {
  // However the dialog goes away, its deactivation also completes the tutorial.
  ChallengeTutorial::GetInstance()->CompleteChallengeTutorial();
  ChallengePager::OnDeactivated(animateOut);
}

}  // namespace Velmora
