/*
 * Covers the way into a game with two pairs of clouds, the game's logo and, for blackjack, a help
 * tip. PrepareToLoad brings the clouds in and starts the logo as a task on the side, since its
 * pictures may have to be loaded first; DrawBack stops whatever is still coming, fades the rest
 * and sends the clouds away. `gameName` steers it: when it is empty, neither logo nor tip nor
 * loading text appears. The blackjack version replaces how the logo is made and remembers the
 * bundles it used, to unload them once the logo has faded.
 */
#include "game/views/loading/GameTransition.h"

#include <fmt/format.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/Markup.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/DynamicSpriteManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/fx/motion/TweenEffects.h"
#include "game/player/BlackjackGameManager.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/progressive/ProgressiveArt.h"
#include "game/views/loading/HelpTipsDataController.h"

namespace Velmora {
namespace {

constexpr auto Tuned = CommonConfig::MasterAnimationTuner;

constexpr float CLOUD_INTRO_DELAY = Tuned(0.27f), CLOUD_INTRO_SECONDS = Tuned(0.5f);
/// Without a game the clouds stand for a moment, or they would only flash by.
constexpr float PLAIN_INTRO_SECONDS = 1;
constexpr float FRONT_OUT_SECONDS = Tuned(2.5f), BACK_OUT_SECONDS = Tuned(4);
constexpr float BACK_GROW_SECONDS = Tuned(0.5f);
constexpr Vector3 BACK_GROWN{1.25f, 1.25f, 1};

// The logo starts far below its place and rises to it, with a bounce of 30 at the end.
constexpr Vector3 LOGO_START{0, -1000, GameTransition::LOGO_DEPTH}, LOGO_BOUNCE{0, 30, 0};
constexpr float LOGO_RISE_SECONDS = Tuned(1), LOGO_SHAKE_SECONDS = Tuned(0.25f);
constexpr float TIP_DELAY = Tuned(0.25f), TIP_IN_SECONDS = Tuned(0.5f), TIP_OUT_SECONDS = Tuned(0.25f);

void AddPicture(Ref<SceneObject> logo, std::string name, const std::shared_ptr<Texture>& texture,
                Vector3 position, Vector3 scale) {
  const Ref<Sprite> sprite = DynamicSpriteManager::CreateSpriteFromTexture(
      texture, {.name = std::move(name), .parent = logo, .position = position});
  // Without a sprite the picture is left out, and the rest of the logo is still made.
  if (sprite) sprite->Object()->SetLocalScale(scale);
}

}  // namespace

void GameTransition::Describe(ClassTable& table) {
  CloudTransition::Describe(table);
  table.Fields<&GameTransition::leftCloudLayer1, &GameTransition::leftCloudLayer2,
               &GameTransition::rightCloudLayer1, &GameTransition::rightCloudLayer2>();
}

void GameTransition::Awake() {
  CloudTransition::Awake();
  // Nothing shows until PrepareToLoad sets the scale to 1, at once or by a tween.
  Object()->SetLocalScale(0);
}

FrameTask GameTransition::PrepareToLoad() {
  PlayCloudsIn();
  co_await GameSeconds(CLOUD_INTRO_DELAY);
  // Two different ways in: without a game the whole is set to full size and its four clouds slide
  // in from the sides; with one the clouds keep their places and the whole grows from 0 to 1.
  if (gameName.empty()) {
    Object()->SetLocalScale(1);
    for (const Ref<SceneObject>& cloud : {leftCloudLayer1, leftCloudLayer2}) SlideIn(cloud, LEFT);
    for (const Ref<SceneObject>& cloud : {rightCloudLayer1, rightCloudLayer2}) SlideIn(cloud, RIGHT);
    co_await GameSeconds(PLAIN_INTRO_SECONDS);
  } else {
    co_await ScaleTo(Object(), 1, CLOUD_INTRO_SECONDS, Ease::SineIn);
    // Not awaited, so a slow logo doesn't hold up the loading. DrawBack needs the handle to stop
    // it.
    logoComing = StartTask(coShowLogo());
    ShowLoadingText();
  }
}

FrameTask GameTransition::coShowLogo() {
  gameLogo = NewObject("GameLogo", Object());
  // Hidden while its pictures load, so that it isn't seen half made or in the wrong place.
  gameLogo->SetActive(false);
  co_await coCreateGameLogo(gameLogo);
  const auto [target, scale] = GetLogoPlace();
  gameLogo->SetLayerBelow(Object()->layer);
  gameLogo->SetLocalPosition(LOGO_START);
  gameLogo->SetLocalScale({scale, scale, 1});
  gameLogo->SetActive(true);
  TweenEffects::BounceTransform(gameLogo, target, LOGO_BOUNCE, LOGO_RISE_SECONDS, LOGO_SHAKE_SECONDS,
                                Ease::QuadIn, Ease::QuadOut, Ease::QuadIn);
}

FrameTask GameTransition::coCreateGameLogo(Ref<SceneObject> logo) {
  const std::string path =
      fmt::format("Prefabs/Transitions/Game/Logo_{}", CommonConfig::GetBaseGameName(gameName));
  if (!Copy(The<TemplateLibrary>().Template(path), {.parent = logo}))
    KQLog::LogError(fmt::format("Error loading gameName[{}]: there is no {}", gameName, path));
  // Nothing is awaited here, and this line is what makes the function a coroutine, as its callers
  // and its override expect. A missing template leaves the logo empty but doesn't stop the
  // transition.
  co_return;
}

Tween GameTransition::DrawBack() {
  logoComing.Stop();  // one that is late stays away
  const Tween fading = FadeLogo(gameLogo);
  // Waits for the fade to end, because DestroyGameLogo may unload the bundles of pictures that are
  // still seen. Real time matches the fade's clock.
  StartTask(After(RealSeconds(fading.Duration()), [this] { DestroyGameLogo(); }));

  SlideOut(leftCloudLayer1, LEFT, FRONT_OUT_SECONDS, Ease::Linear);
  SlideOut(rightCloudLayer1, RIGHT, FRONT_OUT_SECONDS, Ease::Linear);
  const auto growAndLeave = [](Ref<SceneObject> cloud, Side side) {
    return InSequence({ScaleTo(cloud, BACK_GROWN, BACK_GROW_SECONDS, Ease::Linear),
                       SlideOut(cloud, side, BACK_OUT_SECONDS, Ease::SineOut)})
        .OnRealTime();
  };
  growAndLeave(leftCloudLayer2, LEFT);
  // The last to finish: the back clouds grow for 0.5 and then leave for 4, together 4.5 before
  // tuning, against 2.5 for the front ones.
  return growAndLeave(rightCloudLayer2, RIGHT);
}

void GameTransition::RaiseComplete() const { EventManager::OnGameTransitionComplete(); }

void BlackjackGameTransition::Describe(ClassTable& table) {
  GameTransition::Describe(table);
  table.Fields<&BlackjackGameTransition::HelpTipsText>();
}

void BlackjackGameTransition::Awake() {
  GameTransition::Awake();
  HelpTipsText->color.a = 0;
}

FrameTask BlackjackGameTransition::PrepareToLoad() {
  co_await GameTransition::PrepareToLoad();
  const auto tips = CachedDataManager::GetInstance()->GetController<HelpTipsDataController>();
  // The tip waits until the clouds are in, and is left out without a game or without the tips'
  // controller.
  if (gameName.empty() || !tips) co_return;
  // Escaped so that signs in a tip are shown as they are and not read as markup.
  HelpTipsText->text = EscapeMarkup(tips->GetRandomHelpTip(CommonConfig::GetBaseGameName(gameName)));
  tipComing = FadeTo(HelpTipsText, 1, TIP_IN_SECONDS, Ease::Linear).After(TIP_DELAY);
}

Tween BlackjackGameTransition::DrawBack() {
  // The tip's fade-in has a delay. If it were left running, it could begin after the fade-out and
  // bring the tip back.
  tipComing.Stop();
  FadeTo(HelpTipsText, 0, TIP_OUT_SECONDS, Ease::Linear).OnRealTime();
  return GameTransition::DrawBack();
}

FrameTask BlackjackGameTransition::coCreateGameLogo(Ref<SceneObject> logo) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  constexpr AssetLoad KEPT{.forceBundleLoad = true, .persistent = true};
  const std::string game(CommonConfig::GetBaseGameName(gameName));
  // A table game shows the room's picture as well as its own, from two bundles; other games use
  // the game card's bundle alone. The type names run crosswise: BlackjackGameLogoData carries the
  // room's picture, BlackjackRoomLogoData the game's.
  if (BlackJackConfig::GetGameTypeForGameName(game) == BlackJackConfig::GameType::Table) {
    // Noted before the load is awaited, so that DestroyGameLogo also knows of a bundle whose
    // loading DrawBack has cut short. The same order holds for the game card below.
    logoBundles.push_back(
        BlackJackConfig::GetBundleForRoomCard(BlackjackGameManager::GetInstance()->roomName));
    const auto room =
        co_await bundles->GetAssetFromBundle<BlackjackGameLogoData>(logoBundles.back(), "roomcarddata", KEPT);
    // Missing room data costs just this one picture; the game's own logo follows regardless.
    if (room)
      AddPicture(logo, "RoomLogo", room->foregroundTexture, room->foregroundPosition, room->foregroundScale);
  }
  logoBundles.push_back(BlackJackConfig::GetBundleForGameCard(game));
  const auto data =
      co_await bundles->GetAssetFromBundle<BlackjackRoomLogoData>(logoBundles.back(), "roomlogodata", KEPT);
  // A room picture added above remains when the game's data is missing.
  if (!data) co_return;
  AddPicture(logo, "GameLogoForeground", data->foregroundTexture, data->foregroundPosition,
             data->foregroundScale);
  AddPicture(logo, "GameLogoBackground", data->backgroundTexture, data->backgroundPosition,
             data->backgroundScale);
}

void BlackjackGameTransition::DestroyGameLogo() {
  // The jackpot's celebration shows the same pictures.
  if (BlackjackProgressiveController::GetInstance()->getGameHasProgressive(gameName)) return;
  // Runs over the names noted so far, so with no logo begun there is nothing to unload.
  for (const std::string& bundle : logoBundles) AssetBundleManager::GetInstance()->UnloadBundle(bundle);
}

}  // namespace Velmora
