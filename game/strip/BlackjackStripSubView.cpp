/*
 * Gives the base strip page its own effects, music, map limits and help button, and greets a
 * player on his first visit. PrepareView settles once whether to greet and hides the first zone's
 * dots. PlayOpeningAnimation reads that decision later and queues the welcome dialog, followed by
 * coLeadToFirstChallenge, which brings the dots in and opens the current challenge. PrepareView,
 * PlayOpeningAnimation and coLoadLevel each await the base class before adding to the page it has
 * set up.
 */
#include "game/strip/BlackjackStripSubView.h"

#include "engine/storage/KeyValueStore.h"
#include "game/audio/SoundManager.h"
#include "game/challenges/ChallengeTutorial.h"
#include "game/challenges/dialog/StripChallengeDialogV2Container.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/UntilRaised.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/journeys/JourneyManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/strip/map/StripMovementController.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/views/MainController.h"
#include "game/views/ViewManager.h"

namespace Velmora {

using Config = BlackJackConfig;

namespace {

constexpr int FIRST_ZONE = 1;

// Without a strip state the answer is no, so a player whose progress is unknown is not taken for a
// new one.
bool HasNoStarYet() {
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  return player->currentStripState && player->GetStarsCompleted().bronze == 0;
}

/// That from which the player has come, if any.
std::string TableBehind() {
  // The last page of the stack is skipped and the one before it is read: of three pages, index 1.
  // With fewer than two the name stays empty.
  const auto& pages = ViewManager::GetInstance()->GetMainController()->GetSubViewStack();
  const std::string game = pages.size() > 1 ? pages[pages.size() - 2].gameName : "";
  return Config::GetGameTypeForGameName(game) == Config::GameType::Table ? game : "";
}

}  // namespace

FrameTask BlackjackStripSubView::PrepareView() {
  SoundManager::GetInstance()->fadeMusic(0, 1);
  SoundManager::GetInstance()->clearMusicName();
  co_await StripSubView::PrepareView();
  // All three must hold: no active journey, no bronze star and a seen mark of 0. It is settled
  // here because the dots have to be hidden before the page opens.
  greets = !JourneyController::GetInstance()->isActive() && HasNoStarYet() &&
           The<KeyValueStore>().GetInteger(SeenKey()) == 0;
  // The base class has just switched these dots on. This second pass switches zone 1 off again, so
  // that its dots can pop in after the welcome.
  if (greets) MakeActiveChallengesVisible(FIRST_ZONE);
}

FrameTask BlackjackStripSubView::PlayOpeningAnimation() {
  co_await StripSubView::PlayOpeningAnimation();
  if (greets) SetupStripTutorialChoreography();
}

void BlackjackStripSubView::StartMusic() {
  SoundManager::GetInstance()->switchMusic(Config::BUNDLE_MAIN, "Audio/LobbyTheme",
                                           {.volume = 0.18f, .delay = 3, .fadeIn = 2});
}

FrameTask BlackjackStripSubView::coLoadLevel(std::string mapText) {
  co_await StripSubView::coLoadLevel(std::move(mapText));
  // Without the anchor no map has been built, and the lights would have nothing to hang from.
  if (mapOffsetAnchor) co_await BuildEffectWithNameOnPosition("AllLights", "", {}, mapOffsetAnchor);
}

void BlackjackStripSubView::SetMapBounds() {
  stripMovementController->SetUIBounds(2500, -7100, 13600, 7400);
  stripMovementController->upperMapConstraintFudgeNumber = 2900;
  stripMovementController->RegisterMapWidthConstraint(100, 0);
}

/// The parts of these effects have their places on the map in their templates.
FrameTask BlackjackStripSubView::BuildEffectWithNameOnPosition(std::string name, std::string zone, Vector3,
                                                               Ref<SceneObject> parent) {
  return coBuildEffect(std::string(Config::BUNDLE_STRIP), std::move(name), std::move(zone),
                       {.parent = parent});
}

void BlackjackStripSubView::PrepareForZoneUnlock(int zone) {
  // The flag makes the opening animation place the camera and hide the player's pin instead of
  // moving the pins. The zone passed below is the one whose dots stay hidden.
  isPreparingForZoneUnlock = true;
  MakeActiveChallengesVisible(zone);
}

void BlackjackStripSubView::PositionCameraToFirstWaypointForZone(int) {
  // The zone is not used: the camera goes to the dot of challenge 1, and stays where it is if the
  // map has none.
  if (const Ref<SceneObject> first = DotOf(1))
    stripMovementController->SetUIPos(stripMovementController->PositionThatCenters(first, {100, 0}));
}

void BlackjackStripSubView::DialogOpened(Ref<Dialog> dialog) {
  StripSubView::DialogOpened(dialog);
  // The button lies in front of the dialogs, so it would cover part of one. Only the challenge
  // dialog keeps it.
  if (helpButtonObject && !dialog.As<StripChallengeDialogV2Container>()) helpButtonObject->SetActive(false);
}

void BlackjackStripSubView::DialogClosed(Ref<Dialog> dialog) {
  // It may have been a notice above the store, which stays.
  const Ref<Dialog> open = DialogManager::GetInstance()->ActiveDialog();
  const bool hasHelp = !open || open.As<StripChallengeDialogV2Container>();
  // A page that isn't active leaves the button alone, since dialogs also close while another page
  // is showing.
  if (helpButtonObject && isViewActive && hasHelp) helpButtonObject->SetActive(true);
  StripSubView::DialogClosed(dialog);
}

void BlackjackStripSubView::ShowChallengeDialog(int challengeId, std::string gameToReturnTo,
                                                Callback<> failed) {
  OpenDialog<StripChallengeDialogV2Container>(challengeId, std::move(gameToReturnTo), std::move(failed));
}

FrameTask BlackjackStripSubView::NewChallengeActivationHelper(int challengeId) {
  co_await StripSubView::NewChallengeActivationHelper(challengeId);
  EventManager::OnTransitionToMenu(std::string(Config::VIEW_GAMES), false);
}

void BlackjackStripSubView::HelpButtonTapped() {
  // A tap is dropped while the page is showing a change.
  if (!IsShowingChange()) ChallengeTutorial::GetInstance()->HelpButtonTapped();
}

void BlackjackStripSubView::SetupStripTutorialChoreography() {
  ChoreographyManager::GetInstance()
      ->AddDialogSequence(std::string(Config::BUNDLE_MAIN), "prefabs/Dialogs/Strip/StripWelcomeDialog",
                          [](Ref<Dialog> dialog) { dialog->shouldPauseGame = false; },
                          {.tag = std::string(PriorityConfig::STRIP_TUTORIAL)})
      ->AppendTerm(coLeadToFirstChallenge());
}

FrameTask BlackjackStripSubView::coLeadToFirstChallenge() {
  // The dots of zone 1, hidden since PrepareView, come in now.
  EventManager::OnAnimateChallengeNodesIn(FIRST_ZONE, true);
  // The view stays locked until the challenge has been asked for. An early return added before
  // OnUnlockView would leave it locked.
  EventManager::OnLockView();
  co_await UntilRaised(EventManager::StripNodePopInComplete);
  BackToMeTapped();
  co_await GameSeconds(1);
  // The name is empty if the player didn't come from a table, and the dialog then has no game to
  // return to.
  ShowChallenge(CurrentChallengeId(), TableBehind());
  EventManager::OnUnlockView();
  BlackjackTutorialManager::GetInstance()->CompleteTutorial(TutorialStep::Strip);
  ChallengeTutorial::GetInstance()->CompleteChallengeTutorial();
}

}  // namespace Velmora
