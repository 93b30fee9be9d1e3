/*
 * Grows the logo from nothing while its bright picture fades in over the faded one, and does the
 * reverse when the new page is ready. The stages are run by the base class: preparing empties the
 * bar and shrinks the object, loading shows it, ending fills the bar and hides it. Progress
 * reports go straight to the bar.
 */
#include "game/views/loading/MenuTransition.h"

#include "engine/draw/Renderer.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/config/CommonConfig.h"
#include "game/views/loading/LoadingBar.h"

namespace Velmora {
namespace {

constexpr float LOGO_SCALE_TIME = 1;
constexpr float LOGO_FADE_TIME = 1.5f;

}  // namespace

// The alphas of the bright logo, the faded one and the shadow, in this order; 60 of 255 is about
// 0.24.
constexpr MenuTransition::LogoLook MenuTransition::BRILLIANT{1, 0, 60 / 255.f};
constexpr MenuTransition::LogoLook MenuTransition::FADED{0, 100 / 255.f, 40 / 255.f};

void MenuTransition::Describe(ClassTable& table) {
  ViewTransition::Describe(table);
  table.Fields<&MenuTransition::brilliantLogo, &MenuTransition::fadedLogo, &MenuTransition::logoShadow,
               &MenuTransition::loadingText, &MenuTransition::loadingBar>();
}

void MenuTransition::Awake() {
  ViewTransition::Awake();
  FollowNetwork(loadingText->Find("Text"));
  Object()->SetWorldZ(CommonConfig::ZPOS_OFFSET_MENU_TRANSITION);
}

void MenuTransition::OnLoadingProgress(float progress) { loadingBar->RollUpProgress(Decimal(progress)); }

FrameTask MenuTransition::PrepareToLoad() {
  loadingBar->Reset();
  Object()->SetLocalScale(0);
  co_await ViewTransition::PrepareToLoad();
}

FrameTask MenuTransition::OnLoading() {
  // The scaling runs beside the crossfade; only the crossfade holds up the stage.
  ScaleTo(Object(), 1, LOGO_SCALE_TIME, Ease::BackOut).OnRealTime();
  co_await coCrossfadeLogo(BRILLIANT);
}

FrameTask MenuTransition::OnEnding() {
  loadingBar->RollUpProgress(100);
  ScaleTo(Object(), 0, LOGO_SCALE_TIME, Ease::BackIn).OnRealTime();
  co_await coCrossfadeLogo(FADED);
}

FrameTask MenuTransition::coCrossfadeLogo(LogoLook look) {
  // The bright logo's alpha stands for the whole look: when it is there already, no fade is
  // started and the stage ends at once.
  if (brilliantLogo->color.a == look.brilliant) co_return;
  constexpr float SECONDS = CommonConfig::MasterAnimationTuner(LOGO_FADE_TIME);
  FadeTo(fadedLogo, look.faded, SECONDS, Ease::Linear).OnRealTime();
  FadeTo(logoShadow, look.shadow, SECONDS, Ease::Linear).OnRealTime();
  // The bar and its text are there with the bright logo only.
  for (const Ref<SceneObject>& below : {loadingBar->Object(), loadingText})
    FadeAllTo(below, look.brilliant, SECONDS, Ease::Linear, Inactive::Include).OnRealTime();
  // All fades start together and last equally long, so waiting for this one is enough.
  co_await FadeTo(brilliantLogo, look.brilliant, SECONDS, Ease::Linear).OnRealTime();
}

void MenuTransition::OnDisable() {
  ViewTransition::OnDisable();
  // Switched on again, it stays out of sight until it loads.
  ScaleTo(Object(), 0, 0);
}

}  // namespace Velmora
