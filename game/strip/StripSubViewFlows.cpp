// What happens on the map: taps, the pin's moves, a zone that opens.
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/challenges/ChallengeGoals.h"
#include "game/challenges/dialog/StripChallengeDialogController.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/journeys/JourneyManager.h"
#include "game/journeys/StripData.h"
#include "game/net/GameServer.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/strip/FriendPinController.h"
#include "game/strip/StripSubView.h"
#include "game/strip/map/MapPieces.h"
#include "game/strip/map/StripMovementController.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

// Also the time that MovePins waits for the camera before the player's pin pops up at its new dot.
constexpr float PAN_SECONDS = 0.5f;
/// From one dot of a new zone to the next.
constexpr float POP_IN_SECONDS = 0.35f;
// How long a copied effect stays on its dot before it is destroyed; none of the tasks here waits
// for that.
constexpr float EFFECT_SECONDS = 3;

// Every sound of these flows goes through here, so all of them play at half volume.
void Play(std::string_view bundle, SoundList sound) {
  SoundManager::GetInstance()->playSoundEffect(bundle, sound, {.volume = 0.5f});
}

}  // namespace

// Ties the flows to the game's events. Handlers that take time run as tasks, so the sender is not
// held up. The pop-in goes into the `poppingIn` handle because IsShowingChange reads it to block
// taps while a zone opens.
void StripSubView::Listen() {
  using Hub = EventManager;
  Hub::ChangeActiveChallenge.Subscribe(*this, &StripSubView::ActivateChallenge);
  Hub::ChangeActiveChallengeMultiChoice.Subscribe(
      *this, [this](int id, const std::string&) { ActivateChallenge(id); });
  Hub::ShowFirstChallenge.Subscribe(*this,
                                    [this](const std::string& game) { StartTask(WelcomeHelper(game)); });
  Hub::ShowActiveChallengeDialog.Subscribe(*this, [this] { ShowChallenge(CurrentChallengeId()); });
  Hub::PrepareNodesForZoneUnlock.Subscribe(*this, &StripSubView::PrepareForZoneUnlock);
  Hub::AnimateChallengeNodesIn.Subscribe(
      *this, [this](int zone, bool) { ReplaceTask(poppingIn, NodePopInHelper(zone)); });
  Hub::ChallengeSkipped.Subscribe(*this, &StripSubView::HandleChallengeSkip);
  // TakesTaps reads this flag, so the map stops answering taps at once; DialogClosed clears it
  // again.
  Hub::TransitionToMenu.Subscribe(*this, [this] { uiDisabled = true; });
  Hub::DialogOpened.Subscribe(*this, &StripSubView::DialogOpened);
  Hub::DialogClosed.Subscribe(*this, &StripSubView::DialogClosed);
  Hub::FacebookLoginChange.Subscribe(*this, [this] { LoginChanged(); });
  Hub::AppleLoginChange.Subscribe(*this, [this] { LoginChanged(); });
}

/// The strip state is gone with the account that this map shows; one that he keeps may have friends now.
void StripSubView::LoginChanged() {
  // Without a strip state there is nothing left to show, so the friends are not asked for either.
  if (!PlayerProgressManager::GetInstance()->currentStripState) return EventManager::OnTransitionToHome();
  // The list fills only once coShowFriends has waited for the opening, so a login change before
  // that starts the fetch anew. Pins that are already placed are kept.
  if (friendPins.GetKeyList().empty()) ReplaceTask(showingFriends, coShowFriends());
}

// Gets the number from the digits of the key: "c12" leaves "12" and so challenge 12. A key without
// a readable number becomes -1 and is looked up like any other; an unknown challenge ends the tap
// without sound or dialog.
void StripSubView::ChallengeTapped(const std::string& nodeKey) {
  if (!TakesTaps()) return;
  std::string digits = nodeKey;
  std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
  const auto challenge = ChallengePager::KnownChallenge(ParseWhole(digits).value_or(-1));
  if (!challenge) return;
  UniversalAnalyticsManager::LogEvent(TrackingCommon::StripNodeClick,
                                      {{"st1", JourneyController::GetInstance()->currentJourney},
                                       {"st2", challenge->challengeGroup},
                                       {"v", std::to_string(challenge->challengeId)}});
  Play(Config::BUNDLE_STRIP, SoundList::SFX_strip_dot_select);
  // Runs beside the dialog, which does not wait for the effect's template to load.
  if (const Ref<SceneObject> dot = GetChallengeDotWithId(nodeKey)) StartTask(coShowPressedEffect(dot));
  ShowChallenge(challenge->challengeId);
}

FrameTask StripSubView::coShowPressedEffect(Ref<SceneObject> dot) {
  const Ref<SceneObject> effect = co_await GetStripTemplate("Prefabs/effects/DotPressEffect");
  DestroyAfter(Copy(effect, {.parent = dot, .position = Vector3()}), EFFECT_SECONDS);
}

// Goes by the challenge in the player's progress, not by where the pin stands at the moment. The
// pan is not awaited.
void StripSubView::BackToMeTapped() {
  if (const Ref<SceneObject> dot = DotOf(CurrentChallengeId())) PanTo(dot);
}

// Returns the running tween, so that MovePins can wait for its end while BackToMeTapped lets it go
// on alone.
Tween StripSubView::PanTo(Ref<SceneObject> dot) const {
  return stripMovementController->TweenUIPositionTo(
      PAN_SECONDS, stripMovementController->PositionThatCenters(dot), Ease::CubicOut);
}

void StripSubView::LeftRoundelButtonTapped() {
  // Checks IsShowingChange rather than IsUiDisabled, so `uiDisabled` alone does not stop this
  // button. `sData` may still be empty.
  if (sData && sData->leftRoundelDialog && !IsShowingChange())
    DialogManager::GetInstance()->ShowDialog(sData->leftRoundelDialog);
}

// Only records the press and where a visit to the store would come from. The map itself changes
// later, when ChallengeSkipped reaches HandleChallengeSkip.
void StripSubView::OnChallengeDialogSkipChallengeButtonPressed() {
  The<AnalyticsConfig>().LastStoreViewSource = "Challenge_Skip";
  UniversalAnalyticsManager::LogEvent(TrackingCommon::ChallengeSkip,
                                      {{"st1", JourneyController::GetInstance()->currentJourney},
                                       {"st2", ViewManager::GetInstance()->GetTopViewName()},
                                       {"v", std::to_string(CurrentChallengeId())}});
}

// An unknown challenge returns before anything is touched, so a dialog that is open then stays.
void StripSubView::ShowChallenge(int challengeId, std::string gameToReturnTo) {
  if (!ChallengePager::KnownChallenge(challengeId)) return;
  stripMovementController->ForceEndDrag();
  // Comes before the flag is set, because DialogClosed clears `isShowingChallenge`; the other way
  // round, the close of the old dialog could wipe the mark of the new one.
  DialogManager::GetInstance()->DismissDialog();
  isShowingChallenge = true;
  // A dialog that never opens sends no close either, so the failure callback has to clear the
  // flag, or the map would go on refusing taps.
  ShowChallengeDialog(challengeId, std::move(gameToReturnTo),
                      {*this, [this] { isShowingChallenge = false; }});
  Play(Config::BUNDLE_STRIP, SoundList::SFX_strip_dot_select);
}

void StripSubView::ShowChallengeDialog(int challengeId, std::string gameToReturnTo, Callback<> failed) {
  OpenDialog<StripChallengeDialogController>(challengeId, std::move(gameToReturnTo), std::move(failed));
}

void StripSubView::DialogClosed(Ref<Dialog>) { uiDisabled = isShowingChallenge = false; }

// Locks the view, changes the player's progress, then lets the request to the server and the pin's
// journey run side by side. The matching unlock is at the end of coShowActivation.
void StripSubView::ActivateChallenge(int challengeId) {
  EventManager::OnLockView();
  DialogManager::GetInstance()->DismissDialog();
  PlayerProgressManager::GetInstance()->ActivateNewChallenge(challengeId);
  StartTask(coSendActivation(challengeId));
  // Kept in `activating`, which makes IsShowingChange true and so holds back taps until the pin
  // has arrived.
  ReplaceTask(activating, coShowActivation(challengeId));
}

// Nothing on the map waits for this answer; a failure is only logged.
FrameTask StripSubView::coSendActivation(int challengeId) {
  const auto answer = co_await GameServer::GetInstance()->Strip_ActivateChallenge(challengeId);
  if (!answer) co_return KQLog::LogError("Failure activating challenge");
  KQLog::LogWithFilter(KQLog::LogFilter::PLAYER, "Changed challenge to id:" + std::to_string(challengeId));
}

// The unlock sits outside the virtual helper, so an override needs to care only for what is shown.
FrameTask StripSubView::coShowActivation(int challengeId) {
  co_await NewChallengeActivationHelper(challengeId);
  EventManager::OnUnlockView();
}

FrameTask StripSubView::NewChallengeActivationHelper(int challengeId) {
  // Must be read before MovePins, which stores the new location and would make IsPinOn true. The
  // extra second is spent only when the pin was elsewhere, as its pop-up is not awaited.
  const bool travels = !IsPinOn(challengeId);
  co_await MovePins(challengeId);
  if (travels) co_await GameSeconds(1);
}

// The stored number alone is not enough: coShowFriends also sets it, possibly before the pin has
// been shown.
bool StripSubView::IsPinOn(int challengeId) const {
  return mePin->Object()->IsActive() && mePinChallengeNodeLocation == challengeId;
}

// Takes the pin from its old dot to the given one: pop down, pan, pop up. A missing dot is logged
// and leaves everything as it was.
FrameTask StripSubView::MovePins(int challengeId) {
  const Ref<SceneObject> dot = DotOf(challengeId), pin = mePin->Object();
  if (!dot)
    co_return KQLog::LogError("THERE WAS AN ERROR LOCATING ACTIVE CHALLENGE ID [c" +
                              std::to_string(challengeId) + "]");
  // The pin becomes a sibling of the dot, so the dot's local position can be used for it unchanged
  // below.
  pin->SetParent(dot->Parent());
  const Ref<JourneyController> journeys = JourneyController::GetInstance();
  // While the active journey is not the server's current one, the pin is neither shown nor moved.
  if (journeys->isActive() && journeys->getActiveJourney() != journeys->getCurrentServerJourney()) co_return;

  // The pin is already there, so only the camera moves; effects and friends' pins stay as they
  // are.
  if (IsPinOn(challengeId)) {
    co_await PanTo(dot);
    co_return;
  }

  Destroy(currentlySelectedDotEffects);
  if (pin->IsActive()) {
    // No friend's pin shows where the player stands, so those at the target make room before he
    // arrives.
    for (const Ref<FriendPinController>& other : friendPins.GetValueList(challengeId))
      other->PopDownFriendPin();
    co_await GameSeconds(0.75f);
    co_await mePin->PopdownMePin();
  }
  // Active but without size, so the pin can't be seen at its new place while the camera is still
  // on its way.
  pin->SetLocalScale(0);
  pin->SetLocalPosition({dot->LocalPosition().XY(), PIN_DEPTH});
  pin->SetActive(true);
  co_await PanTo(dot);

  // Stores the new place and keeps the old one. For a move from 4 to 5, `left` is 4 and the best
  // friend at 4 may show again; those at 5 went down before. When both are equal, nobody pops up
  // under the player.
  const int left = std::exchange(mePinChallengeNodeLocation, challengeId);
  if (left != challengeId) PopUpBestFriend(left);
  ShowDotEffects(dot);
  Play(Config::BUNDLE_MAIN, SoundList::SFX_ui_rewards_button_click);
  mePin->PopupMePin();
}

void StripSubView::ShowDotEffects(Ref<SceneObject> dot) {
  Destroy(currentlySelectedDotEffects);
  // One parent holds all the copies, so a single Destroy clears them when the pin moves on.
  currentlySelectedDotEffects = NewObject("DotEffects", dot);
  for (const Ref<SceneObject>& effect : selectedChallengeEffectsTemplates)
    Copy(effect, {.parent = currentlySelectedDotEffects, .position = Vector3()});
}

void StripSubView::HandleChallengeSkip() {
  // The pin moves only after the dialog has been dismissed, when the map is in view again.
  const Callback<> dismissed(*this, [this] { StartTask(SkipChallengeFlow()); });
  DialogManager::GetInstance()->ShowDialogInAssetBundle(
      std::string(Config::BUNDLE_MAIN), "prefabs/Dialogs/Challenges/ChallengeSkippedDialog",
      [dismissed](Ref<Dialog> dialog) { dialog->dismissedCallback = dismissed; });
}

// Dots are shown first, so that the pin does not travel to a hidden one. The challenge is read
// again after the move, since it may have changed during the wait.
FrameTask StripSubView::SkipChallengeFlow() {
  MakeActiveChallengesVisible();
  co_await MovePins(CurrentChallengeId());
  ShowChallenge(CurrentChallengeId());
}

void StripSubView::PrepareForZoneUnlock(int zone) {
  isPreparingForZoneUnlock = true;
  MakeActiveChallengesVisible(zone);
  // The camera waits at the zone before: for zone 3 it runs along the waypoints of zone 2. Zone 1
  // has none before it, so the lower limit keeps it at 1.
  StartTask(CameraWayPointHelper(std::max(zone - 1, 1), 0.1f));
}

void StripSubView::PositionCameraToFirstWaypointForZone(int zone) {
  const std::vector<Ref<SceneObject>>& waypoints = waypointsByZone[std::to_string(zone)];
  if (waypoints.empty())
    return KQLog::LogError("You dod not define any waypoints for zone [" + std::to_string(zone) + "]");
  // Jumps without a tween. AddWaypoint keeps the list in order, so the front is where the zone's
  // path begins.
  stripMovementController->SetUIPos(stripMovementController->PositionThatCenters(waypoints.front()));
}

FrameTask StripSubView::CameraWayPointHelper(int zone, float totalSeconds) {
  const Ref<StripMovementController> slider = stripMovementController;
  // A copy, because the loop is suspended at each waypoint and the map of lists could change
  // meanwhile.
  const std::vector<Ref<SceneObject>> waypoints = waypointsByZone[std::to_string(zone)];
  for (const Ref<SceneObject>& waypoint : waypoints) {
    // Each leg gets an equal share whatever its length: four waypoints in 1 second take 0.25 each.
    // With no waypoints the loop never runs, so nothing is divided by zero.
    const float seconds = totalSeconds / float(waypoints.size());
    co_await slider->TweenUIPositionTo(seconds, slider->PositionThatCenters(waypoint), Ease::Linear);
  }
}

// Opens a zone before the player's eyes: the camera follows its waypoints and zooms out, then the
// dots appear one by one. Touch stays off until the end, so that a finger does not pull against
// the tweens.
FrameTask StripSubView::NodePopInHelper(int zone) {
  stripMovementController->SetInteractionEnabled(false);
  jumpToMeButton->SetActive(false);
  // Fetched before the camera sets off, so the first dot need not wait for it.
  const Ref<SceneObject> effect = co_await GetStripTemplate("Prefabs/effects/DotUnlockEffect");
  co_await CameraWayPointHelper(zone, 1);
  co_await stripMovementController->zoomOutToMax();

  const std::vector<Ref<SceneObject>> zoneDots = dotsByZone[std::to_string(zone)];
  for (const Ref<SceneObject>& dot : zoneDots) {
    if (const auto controller = dot->Get<ChallengeDotController>()) {
      dot->SetActive(true);
      if (controller->IsLocked()) controller->SetLocked();
      Play(Config::BUNDLE_MAIN, SoundList::SFX_ui_clickping_05);
      DestroyAfter(Copy(effect, {.parent = dot, .position = Vector3(0, 0, -10)}), EFFECT_SECONDS);
    }
    // Sets the rhythm: ten dots take 3.5 seconds, and the pause after the loop adds another 0.35
    // before touch returns.
    co_await GameSeconds(POP_IN_SECONDS);
  }
  co_await GameSeconds(POP_IN_SECONDS);
  stripMovementController->SetInteractionEnabled(true);
  AfterFirstPopIn();
  EventManager::OnStripNodePopInComplete();
}

void StripSubView::AfterFirstPopIn() {
  const Ref<JourneyController> journeys = JourneyController::GetInstance();
  const std::string seen = SeenKey();
  // The number is stored at the end, so the welcome and the unlock below happen once for each key;
  // later calls stop here.
  if (The<KeyValueStore>().GetInteger(seen) != 0) return;
  const auto challenge = PlayerProgressManager::GetInstance()->GetMetaForCurrentChallenge();
  // The welcome needs a journey whose name matches the active one, whatever the case, and a
  // challenge with at least one goal, as front() must not be called on an empty list. The event
  // leads back to WelcomeHelper through Listen.
  if (journeys->isActive() &&
      EqualIgnoringCase(journeys->getCurrentJourneyName(), journeys->getActiveJourney()) && challenge &&
      !challenge->goals.empty())
    EventManager::OnShowFirstChallenge(challenge->goals.front().actionId);
  EventManager::OnUnlockView();
  The<KeyValueStore>().SetInteger(seen, 1);
}

FrameTask StripSubView::WelcomeHelper(std::string gameToReturnTo) {
  co_await MovePins(CurrentChallengeId());
  co_await GameSeconds(1.5f);
  // ANY_GAME names no single game, so it becomes an empty text, and OpenDialog then leaves the
  // dialog's buttons as they are.
  ShowChallenge(CurrentChallengeId(), gameToReturnTo == ANY_GAME ? "" : gameToReturnTo);
}

}  // namespace Velmora
