/*
 * Moves clouds over the screen, keeps a counting "loading" text before them, and draws them back
 * to uncover the new page. A subclass brings its clouds in with PrepareToLoad and out with
 * DrawBack; the way out itself is fixed in PrepareToExit, which stops the text, starts DrawBack
 * and, at the end of the tween it returned, removes the transition and raises the subclass's
 * event. Ways in run on game time, ways out on real time, so that a paused game can't leave clouds
 * standing.
 */
#include "game/views/loading/CloudTransition.h"

#include "engine/draw/Camera.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/scene/CameraManager.h"
#include "game/localization/Language.h"
#include "game/net/NetworkManager.h"

namespace Velmora {
namespace {

constexpr auto Tuned = CommonConfig::MasterAnimationTuner;

/// Where a cloud is out of sight, in widths of the screen.
constexpr float CLOUD_POSITION_OFFSET_MULTIPLIER = 1.6f;
constexpr float CLOUD_IN_SECONDS = Tuned(1), STRIP_CLOUD_OUT_SECONDS = Tuned(4);
constexpr float LOADING_TEXT_FADE_SECONDS = Tuned(0.25f), LOADING_TEXT_UPDATE_INTERVAL = 0.5f;
constexpr float LOGO_OUT_POP_SECONDS = Tuned(2.5f), LOGO_OUT_FADE_SECONDS = Tuned(2);
constexpr std::string_view ELLIPSIS = " . . .";

Vector3 AtX(Ref<SceneObject> cloud, float x) {
  return {x, cloud->LocalPosition().y, cloud->LocalPosition().z};
}

// With a screen 1000 wide this gives 1600, so a LEFT cloud starts at x -1600 and a RIGHT one at
// 1600. It is worked out at each slide from the camera active then.
float OffScreen() {
  const Ref<Camera> camera = CameraManager::GetInstance()->ActiveCamera();
  return CLOUD_POSITION_OFFSET_MULTIPLIER * camera->ScreenExtents().width;
}

}  // namespace

void CloudTransition::Describe(ClassTable& table) {
  ViewTransition::Describe(table);
  table.Fields<&CloudTransition::loadingText>();
}

void CloudTransition::Awake() {
  ViewTransition::Awake();
  FollowNetwork(loadingText->Object());
  NetworkManager::OnRestartSession.Subscribe(*this, [this] {
    // An idle transition has nothing to end when the session restarts.
    if (GetState() != State::IDLE) EndTransition(true);
  });
  loadingText->color.a = 0;
}

Tween CloudTransition::SlideIn(Ref<SceneObject> cloud, Side side) {
  cloud->SetLocalX(float(side) * OffScreen());
  return MoveTo(cloud, AtX(cloud, 0), CLOUD_IN_SECONDS, Ease::SineOut);
}

Tween CloudTransition::SlideOut(Ref<SceneObject> cloud, Side side, float seconds, Ease ease) {
  return MoveTo(cloud, AtX(cloud, float(side) * OffScreen()), seconds, ease).OnRealTime();
}

Tween CloudTransition::FadeLogo(Ref<SceneObject> logo) {
  // A missing logo gives an empty tween. Otherwise the fade is returned, which is set shorter than
  // the scaling, 2 against 2.5 before tuning: the logo is invisible before it stops changing size.
  if (!logo) return {};
  ScaleTo(logo, 1, LOGO_OUT_POP_SECONDS, Ease::Linear).OnRealTime();
  return FadeAllTo(logo, 0, LOGO_OUT_FADE_SECONDS, Ease::Linear).OnRealTime();
}

void CloudTransition::PlayCloudsIn() { PlayMainSound(SoundList::SFX_clouds_in, 0.5f); }

// The handle in `counting` is what lets PrepareToExit end the endless loop below.
void CloudTransition::ShowLoadingText() { ReplaceTask(counting, coUpdateLoadingText()); }

FrameTask CloudTransition::coUpdateLoadingText() {
  const std::string loading = Localized("VIEW_LOADER_LOADING");
  FadeTo(loadingText, 1, LOADING_TEXT_FADE_SECONDS, Ease::Linear);
  for (std::size_t step = 0;; ++step) {
    // Takes 0, 2, 4 and 6 characters in turn: step 1 shows one dot, step 3 all three, and step 4
    // begins again with none.
    loadingText->text = loading + std::string(ELLIPSIS.substr(0, 2 * (step % 4)));
    co_await GameSeconds(LOADING_TEXT_UPDATE_INTERVAL);
  }
}

FrameTask CloudTransition::PrepareToExit() {
  co_await NextFrame();
  // Stopped before the fade, so the text no longer changes while it goes.
  counting.Stop();
  FadeTo(loadingText, 0, LOADING_TEXT_FADE_SECONDS, Ease::Linear).OnRealTime();
  PlayMainSound(SoundList::SFX_clouds_out, 0.5f);
  co_await NextFrame();
  // What DrawBack returns decides when the transition is removed. A tween shorter than the others
  // would cut off clouds that are still moving.
  const Tween leaving = DrawBack().Then([this] {
    Remove();
    RaiseComplete();
  });
  // A new page is shown meanwhile. When none comes, the transition's end would take them away.
  if (isRestarting) co_await leaving;
}

void StripTransition::Describe(ClassTable& table) {
  CloudTransition::Describe(table);
  table.Fields<&StripTransition::leftCloudLayer, &StripTransition::rightCloudLayer,
               &StripTransition::stripLogo>();
}

void StripTransition::Awake() {
  CloudTransition::Awake();
  Object()->SetLocalScale(0);  // it may have to wait for its start
}

FrameTask StripTransition::PrepareToLoad() {
  PlayCloudsIn();
  Object()->SetLocalScale(1);
  if (stripLogo) {
    stripLogo->SetLocalScale(0);
    ScaleTo(stripLogo, 1, CLOUD_IN_SECONDS, Ease::BackOut);
  }
  // Both sides take equally long, so waiting for the right one covers the left one too. The
  // loading text comes when they have met.
  SlideIn(leftCloudLayer, LEFT);
  co_await SlideIn(rightCloudLayer, RIGHT);
  ShowLoadingText();
}

Tween StripTransition::DrawBack() {
  FadeLogo(stripLogo);
  SlideOut(leftCloudLayer, LEFT, STRIP_CLOUD_OUT_SECONDS, Ease::SineOut);
  // Either cloud would do as the answer: both take 4 before tuning, longer than the logo's 2.5.
  return SlideOut(rightCloudLayer, RIGHT, STRIP_CLOUD_OUT_SECONDS, Ease::SineOut);
}

void StripTransition::RaiseComplete() const { EventManager::OnStripTransitionComplete(); }

}  // namespace Velmora
