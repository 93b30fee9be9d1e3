/*
 * Sets up the video poker page and gives its parts their shared services: events, play state,
 * prefabs and sounds. Preparation goes from the play field to the widgets, then the controllers,
 * and last to recovering an undrawn hand. That order matters, as later steps use objects and
 * subscriptions made by earlier ones. Closing waits for a draw that is still under way.
 */
#include "game/videopoker/VideoPokerSubView.h"

#include <stdexcept>

#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/videopoker/PokerPlayingCard.h"
#include "game/videopoker/VPGamePlayController.h"
#include "game/videopoker/VPPaytableEvaluator.h"
#include "game/videopoker/VPSpeedController.h"
#include "game/videopoker/VPThemeController.h"
#include "game/videopoker/widgets/VPWidgetLayout.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

}  // namespace

std::vector<std::string> VideoPokerSubView::GetBundleDependencies() const {
  std::vector<std::string> bundles = Config::GetBundlesToPlay(Config::GAME_VIDEO_POKER);
  bundles.emplace_back(Config::BUNDLE_MAIN);
  return bundles;
}

FrameTask VideoPokerSubView::PrepareView() {
  // The hand belongs to the account.
  EventManager::FacebookLoginChange.Subscribe(*this, [] { EventManager::OnTransitionToHome(); });
  EventManager::AppleLoginChange.Subscribe(*this, [] { EventManager::OnTransitionToHome(); });
  co_await coLoadMPF();
  widgetLayout = Object()->Add<MultiHandVPLayout>();
  // The paytable belongs to a temporary evaluator, which lives until this whole co_await has
  // ended.
  co_await widgetLayout->Initialize(this, VPPaytableEvaluator().GetPaytable());
  co_await coInitializeControllers();
  // Without an answer from the server the base class's preparation is left out.
  if (co_await gameplayController->Recover()) co_await SubViewController::PrepareView();
}

FrameTask VideoPokerSubView::coLoadMPF() {
  mpf = co_await coPlace("MPF/VPMPF", Object());
  mpf->name = "VPMPF";
  viewAnchors = mpf->Find<NinePointAnchor>("UIViewAnchors");
}

// The card factory has to be stored and ready before the gameplay controller starts, because hands
// take their cards from it. The speed controller comes after the widgets, so they hear the speed
// that its Init raises.
FrameTask VideoPokerSubView::coInitializeControllers() {
  speedController = Object()->GetOrAdd<VPSpeedController>();
  speedController->Init(this);
  cardFactory = Object()->GetOrAdd<VPCardFactory>();
  co_await cardFactory->coInit();
  co_await Object()->GetOrAdd<VPThemeController>()->coInit(this);
  gameplayController = Object()->GetOrAdd<VPGamePlayController>();
  co_await gameplayController->coInit(this);
}

FrameTask VideoPokerSubView::PlayOpeningAnimation() {
  ChoreographyManager::GetInstance()->ReleaseChoreographyByPriority();
  return SubViewController::PlayOpeningAnimation();
}

// The controller may be missing if the page closes before its preparation got that far.
FrameTask VideoPokerSubView::PlayClosingAnimation() {
  // The next page sets the chip meter from the balance, which must have the win in it by then.
  if (gameplayController) co_await gameplayController->drawRequest;
  co_await SubViewController::PlayClosingAnimation();
}

bool VideoPokerSubView::IsMainViewHUDItemVisible(HUDElementType type) const {
  return IsShownBesideAGame(type);
}

// The state is stored before the event goes out, so a listener that reads currentPlayState finds
// the new one.
void VideoPokerSubView::ChangePlayState(VideoPokerPlayState state) {
  currentPlayState = state;
  PlayStateChanged.Raise(state);
}

// Takes the path by value, since it is needed again after the wait, for the error.
// "Widgets/BettingUI" is looked up as "Prefabs/Widgets/BettingUI".
Task<Ref<SceneObject>> VideoPokerSubView::coLoadTemplate(std::string path) {
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(
      std::string(Config::BUNDLE_GAME_VIDEO_POKER), "Prefabs/" + path);
  if (!source) throw std::runtime_error("Video poker can't be played without " + path);
  co_return source;
}

Task<Ref<SceneObject>> VideoPokerSubView::coPlace(std::string path, Ref<SceneObject> parent) {
  const Ref<SceneObject> source = co_await coLoadTemplate(path);
  // The zero position puts the copy at its parent's origin.
  co_return Copy(source, {.parent = parent, .position = Vector3()});
}

void VideoPokerSubView::PlaySound(std::string_view name) {
  SoundManager::GetInstance()->playSoundEffect(Config::BUNDLE_GAME_VIDEO_POKER, "Audio/" + std::string(name));
}

}  // namespace Velmora
