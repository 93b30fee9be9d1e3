// How the page prepares itself, opens and closes.
#include "game/strip/StripSubView.h"

#include <set>

#include "engine/assets/Bundle.h"
#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/challenges/StripEventHandler.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/scene/CameraManager.h"
#include "game/journeys/JourneyManager.h"
#include "game/journeys/StripData.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/strip/map/MapPieces.h"
#include "game/strip/map/StripMovementController.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/ui/buttons/TapEffect.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using Location = NinePointAnchor::Location;

const std::string STRIP_BUNDLE(BlackJackConfig::BUNDLE_STRIP);
// Added to the z of the dialog anchor: with the anchor at 10, a button lies at -25.
constexpr float DEPTH_OVER_DIALOGS = -35;

/// The map has a camera of its own, and effects of its own for taps.
void SwitchToMap(bool on) {
  // Camera and tap effects change together. PrepareView switches to the map, and DestroyView must
  // switch back, or the other pages would be left without tap effects.
  CameraManager::GetInstance()->stripCamera->Object()->SetActive(on);
  TapEffect::GetInstance()->tapEffectEnabled = !on;
}

}  // namespace

void StripSubView::Describe(ClassTable& table) {
  SubViewController::Describe(table);
  using Self = StripSubView;
  // WireButton names its handler by a string, so an operation renamed here must be renamed there
  // too.
  table.Operations<&Self::ChallengeTapped, &Self::BackToMeTapped, &Self::HelpButtonTapped,
                   &Self::LeftRoundelButtonTapped, &Self::OnChallengeDialogSkipChallengeButtonPressed>();
}

std::vector<std::string> StripSubView::GetBundleDependencies() const {
  return {std::string(BlackJackConfig::BUNDLE_MAIN), STRIP_BUNDLE};
}

Task<Ref<SceneObject>> StripSubView::GetStripTemplate(std::string path) {
  return AssetBundleManager::GetInstance()->GetTemplate(STRIP_BUNDLE, std::move(path));
}

int StripSubView::CurrentChallengeId() { return PlayerProgressManager::GetInstance()->currentChallengeId; }

// Each journey has its own mark. With an empty currentJourney the key is just "seen".
std::string StripSubView::SeenKey() { return "seen" + JourneyController::GetInstance()->currentJourney; }

std::optional<int> StripSubView::ZoneFromChallengeId(int challengeId) {
  const auto challenge = PlayerProgressManager::GetInstance()->GetMetaForChallengeId(challengeId);
  // The group is text. Nothing is returned if the challenge is unknown or its group isn't a whole
  // number.
  return challenge ? ParseWhole(challenge->challengeGroup) : std::nullopt;
}

Ref<SceneObject> StripSubView::GetChallengeDotWithId(std::string_view nodeKey) const {
  const auto found = dots.find(nodeKey);
  return found == dots.end() ? nullptr : found->second;
}

FrameTask StripSubView::PrepareView() {
  Listen();
  SwitchToMap(true);
  const bool hasParts = co_await coPrepareParts();
  // Nothing further can work without the movement controller and the pin, so the preparation ends
  // here.
  if (!hasParts) throw std::runtime_error("The strip's bundle is not complete");

  // This also sets sData, which the lines below consult, so it has to come first.
  const std::shared_ptr<TextAsset> map = co_await coGetMapText();
  // A journey's own templates take precedence, and the strip's bundle supplies those it lacks.
  tilePool.tileTemplate = sData ? sData->tileTemplate : nullptr;
  if (!tilePool.tileTemplate) tilePool.tileTemplate = co_await GetStripTemplate("prefabs/sprites/stripTile");
  dotTemplate = sData ? sData->dotTemplate : nullptr;
  if (!dotTemplate) dotTemplate = co_await GetStripTemplate("prefabs/sprites/dot");
  if (sData && sData->leftRoundel)
    AddButtonOverDialogs(sData->leftRoundel, Location::UpperLeft, {135, -365}, "LeftRoundelButtonTapped");
  if (map) co_await coLoadLevel(map->text);
  SetActive(Object()->Find("NoMap"), !mapOffsetAnchor);

  // The level must have been loaded by now, because this switches on dots that it has created.
  MakeActiveChallengesVisible();
  showingFriends = StartTask(coShowFriends());
  // The clouds part over a finished picture of the player's own place.
  if (const Ref<SceneObject> dot = DotOf(CurrentChallengeId()))
    stripMovementController->SetUIPos(stripMovementController->PositionThatCenters(dot));
  // Update does nothing until this is set, and only Update renews areTilesMissing, so the wait
  // below depends on it. The camera has been placed before, so the tiles waited for are those
  // around the player's dot.
  LevelLoaded = true;
  co_await Until([this] { return !areTilesMissing; });
  co_await SubViewController::PrepareView();
}

Task<bool> StripSubView::coPrepareParts() {
  const Ref<SceneObject> anchor = co_await GetStripTemplate("prefabs/sprites/stripanchor");
  const Ref<SceneObject> pin = co_await GetStripTemplate("prefabs/sprites/mePin");
  for (const char* effect : {"prefabs/effects/DotIdleEffect", "prefabs/effects/DotMovementEffect"}) {
    const Ref<SceneObject> found = co_await GetStripTemplate(effect);
    selectedChallengeEffectsTemplates.push_back(found);
  }
  const Ref<SceneObject> backToMe = co_await GetStripTemplate("prefabs/sprites/backToMeButton");
  const Ref<SceneObject> help = co_await GetStripTemplate("prefabs/sprites/StripHelpButton");
  // Nothing is instantiated until the four required templates are there, so an incomplete bundle
  // leaves no half-built page. The two effects are not among them.
  if (!anchor || !pin || !backToMe || !help) co_return false;

  stripMovementController =
      InstantiateAndAnchorTemplate(anchor, Location::MiddleCenter)->Get<StripMovementController>();
  stripMovementController->parentViewController = this;
  mePin = Copy(pin, {.parent = Object()})->Get<MePinController>();
  mePin->Object()->SetActive(false);
  // The id is read at the tap and not now, so the pin follows the player's progress. For challenge
  // 12 it sends "c12", as the key of a dot.
  mePin->ButtonPressedCallback = [this] { ChallengeTapped("c" + std::to_string(CurrentChallengeId())); };
  jumpToMeButton = InstantiateAndAnchorTemplate(backToMe, Location::LowerRight, {-125, 125, -1});
  jumpToMeButton->SetActive(false);
  WireButton(jumpToMeButton, "BackToMeTapped");
  helpButtonObject = AddButtonOverDialogs(help, Location::UpperRight, {-75, -215}, "HelpButtonTapped");
  helpButtonObject->SetActive(false);
  co_return true;
}

Task<std::shared_ptr<TextAsset>> StripSubView::coGetMapText() {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const Ref<JourneyController> journeys = JourneyController::GetInstance();
  // Without a journey the main map is used and sData is left unset, which PrepareView takes as a
  // sign to use the common templates.
  if (!journeys->isActive() || journeys->currentJourney.empty())
    co_return co_await bundles->GetAssetFromBundle<TextAsset>(STRIP_BUNDLE, "tiled/Strip_main.xml");
  sData = co_await bundles->GetAssetFromBundle<StripData>(journeys->currentJourney, "journeydata",
                                                          {.forceBundleLoad = true});
  if (!sData) KQLog::LogError("Journey data not found at: journeys/stripquest/journeydata");
  // Without journey data the map is null as well. PrepareView then skips loading the level.
  co_return sData ? sData->tmxFile : nullptr;
}

Ref<SceneObject> StripSubView::AddButtonOverDialogs(Ref<SceneObject> source, Location corner, Vector2 offset,
                                                    const std::string& message) {
  // It hangs from the corner, so that it follows a window that changes its size.
  const Ref<SceneObject> button = InstantiateAndAnchorTemplate(source, corner, offset);
  // Only the depth is replaced. The place on the screen stays the one that the anchoring has
  // given.
  button->SetWorldZ(ViewManager::GetInstance()->dialogAnchor->WorldPosition().z + DEPTH_OVER_DIALOGS);
  WireButton(button, message);
  return button;
}

void StripSubView::WireButton(Ref<SceneObject> object, const std::string& message, const std::string& text) {
  const Ref<BaseButton> button = object->Get<BaseButton>();
  // An object without a button is left unwired, without any message.
  if (!button) return;
  button->targetObject = Object();
  button->messageName = message;
  button->messageString = text;
}

void StripSubView::MakeActiveChallengesVisible(std::optional<int> dontIncludeZone) {
  const auto state = PlayerProgressManager::GetInstance()->currentStripState;
  // Without a strip state the dots are left as they are.
  if (!state) return;
  std::set<std::string> zones;
  for (const auto& challenge : state->challenges) {
    // Ids below 1 get no dot, and their group doesn't count as a zone the player has reached.
    if (challenge->challengeId < 1) continue;
    // The zone is noted before the dot is looked up, so a challenge without a dot still opens its
    // zone.
    zones.insert(challenge->challengeGroup);
    const Ref<SceneObject> dot = DotOf(challenge->challengeId);
    if (!dot) continue;
    dot->SetActive(true);
    if (const auto controller = dot->Get<ChallengeDotController>())
      controller->SetStarCount(challenge->completedStars);
  }
  for (const std::string& zone : zones) {
    for (const Ref<SceneObject>& dot : dotsByZone[zone]) {
      // In a zone that has been reached, the dots still locked are those not started by the loop
      // above. They are shown as locked, while zones not in the state remain untouched.
      if (const auto controller = dot->Get<ChallengeDotController>(); controller && controller->IsLocked())
        controller->SetLocked();
      // This comes last, so it also hides dots that were switched on above. The zones are compared
      // as text: 1 matches "1" but not "01".
      if (dontIncludeZone && zone == std::to_string(*dontIncludeZone)) dot->SetActive(false);
    }
  }
}

void StripSubView::Update() {
  // Before this the movement controller may not exist yet, and the lines below use it unchecked.
  if (!LevelLoaded) return;
  SubViewController::Update();
  // The answer tells whether tiles in the window are still missing. PrepareView holds the page
  // back until none are.
  areTilesMissing = tilePool.ShowTilesIn(stripMovementController->VisibleWindow());
  CheckJumpToMePinVisibility();
  // A zoom that begins on a dot taps nothing.
  const Touches& touches = The<Touches>();
  // The flag outlasts the second finger: it is cleared only when a new first touch begins, so
  // lifting one finger after a zoom doesn't turn into a tap.
  if (touches.Primary().wentDown) isZoomingMap = false;
  isZoomingMap |= touches.FingersTouching() > 1;
}

void StripSubView::CheckJumpToMePinVisibility() {
  // While the map can't be moved by the player, the button keeps its present state and doesn't
  // flicker during camera moves.
  if (!stripMovementController->IsInteractionEnabled()) return;
  const Ref<SceneObject> pin = mePin->Object();
  // The button is needed only when there is a pin to go back to and it lies outside the window.
  jumpToMeButton->SetActive(pin->IsActive() &&
                            !stripMovementController->VisibleWindow().Contains(pin->LocalPosition()));
}

FrameTask StripSubView::PlayOpeningAnimation() {
  // This must come first, as it may set isPreparingForZoneUnlock, which decides between the two
  // branches below.
  CheckForNewJourney();
  EventManager::OnLockView();
  if (isPreparingForZoneUnlock) {
    PositionCameraToFirstWaypointForZone(1);
    mePin->Object()->SetActive(false);
  } else {
    // The opening goes on only when the pins have arrived.
    co_await MovePins(CurrentChallengeId());
  }
  // The tune is started and not awaited, so the opening doesn't last as long as the music.
  StartTask(coPlayOpeningTune());
  // A journey with a left roundel shows that button instead of the help button.
  SetActive(helpButtonObject, !sData || !sData->leftRoundel);
  co_await GameSeconds(0.5f);
  openingAnimationIsDone = true;
  co_await SubViewController::PlayOpeningAnimation();
  co_await coVisit(EventTriggerLocation::StripLoad);
  // If a challenge is being activated by now, the view stays locked here, so that no tap disturbs
  // the activation.
  if (!activating.IsRunning()) EventManager::OnUnlockView();
}

/// A journey that the player has not begun is introduced, unless it is the first he ever sees.
void StripSubView::CheckForNewJourney() {
  const Ref<JourneyController> journeys = JourneyController::GetInstance();
  if (!journeys->isActive()) return;
  // A single star of any kind means that the journey has been begun.
  if (journeys->getChallengeCompletePercent(journeys->getCurrentJourneyName()) != JourneyController::Stars{})
    return;
  KeyValueStore& store = The<KeyValueStore>();
  const std::string seen = SeenKey();
  // For the very first journey both marks are set: its own, so it isn't introduced next time, and
  // the general one, so that later journeys are.
  if (store.GetInteger("seen_first_journey") == 0) {
    store.SetInteger(seen, 1);
    store.SetInteger("seen_first_journey", 1);
  } else if (store.GetInteger(seen) == 0) {
    // The opening animation then starts at the first dot with the player's pin hidden, instead of
    // at his current challenge.
    isPreparingForZoneUnlock = true;
    StripEventHandler::ShowZoneUnlock(1);
  }
}

FrameTask StripSubView::coPlayOpeningTune() {
  const Ref<SoundManager> sounds = SoundManager::GetInstance();
  sounds->switchMusic(STRIP_BUNDLE, SoundList::SFX_strip_music, {.volume = 0.5f, .loop = false});
  // The tune doesn't loop, so this wait ends when it has played out. Only then does StartMusic
  // begin the lasting music, which a derived page can choose.
  co_await Until([=] { return !sounds->IsMusicPlaying(); });
  StartMusic();
}

FrameTask StripSubView::PlayClosingAnimation() {
  SetActive(helpButtonObject, false);
  // Whatever is due on leaving is awaited, so the page doesn't close before it is done.
  co_await coVisit(EventTriggerLocation::LeavingStrip);
  co_await NextFrame();
}

/// Also a page that was never shown has switched to the map.
void StripSubView::DestroyView() {
  SwitchToMap(false);
  SubViewController::DestroyView();
}

}  // namespace Velmora
