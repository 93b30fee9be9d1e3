/*
 * Plays the short effects around meters, reels and buttons, each as a task that makes an object,
 * waits and then calls back or cleans up. Effects for the meters wait in real time, so they go on
 * while the game is paused, whereas the glow of a button waits in game time. Objects handed in can
 * vanish during a wait, which is why they are checked again afterwards.
 */
#include "game/fx/celebrations/SmallEffectsController.h"

#include <fmt/format.h>

#include "engine/motion/Tween.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/fx/celebrations/flights/ParticleFlow.h"
#include "game/fx/celebrations/flights/XpIconsFly.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

constexpr float FLIGHT_SECONDS = 3.25f;
constexpr Vector3 FLIGHT_OFFSET{0, -10, 0};
constexpr float ANTICIPATION_SECONDS = 2.5f, ANTICIPATION_DEPTH = 430;
constexpr float SECONDS_BEFORE_GLOW = 4;
constexpr Vector3 GLOW_OFFSET{-10, 4, -15};

}  // namespace

FrameTask SmallEffectsController::coCreateLoyaltyChips(Vector3 position, int claimId, Callback<> complete) {
  FlyToMeter(position, DooberHitTarget::Loyalty, MeterClaim::Loyalty(claimId));
  // The wait does not watch the flight: `complete` is called after this time even if nothing could
  // fly.
  co_await RealSeconds(FLIGHT_SECONDS);
  complete();
}

FrameTask SmallEffectsController::coCreateXpIcons(Vector3 position, int claimId, Callback<> complete) {
  const Ref<SceneObject> stars =
      NewEffect("prefabs/widgets/Xp_Return", position + FLIGHT_OFFSET, ScreenUtils::GetSubview());
  // Stars under an inactive parent would not be seen to fly, so the claim is then settled at once,
  // as it is when the template is missing.
  if (stars && stars->IsActiveInScene()) {
    stars->GetOrAdd<XpIconsFly>()->Fly(MeterClaim::Experience(claimId));
  } else {
    MeterClaim::Experience(claimId).Settle();
  }
  co_await RealSeconds(FLIGHT_SECONDS);
  complete();
}

FrameTask SmallEffectsController::coCreateXPMeterLevelUpEffect(Ref<SceneObject> icon) {
  co_await RealSeconds(1);
  // Five full turns, 1800 degrees, within the one second that is waited for next.
  const Tween spin = TurnBy(icon, {0, 5 * 360, 0}, 1, Ease::Linear).OnRealTime();
  co_await RealSeconds(1);
  // The spin has to end before the angles are reset below, or it could turn the icon again. The
  // level is updated before the icon is checked, so it changes even if the icon is gone.
  spin.Stop();
  PlayerProgressManager::GetInstance()->UpdatePlayerLevel();
  if (!icon) co_return;
  icon->SetLocalAngles({});
  const Ref<SceneObject> burst =
      NewEffect("prefabs/widgets/Level_Up_Effect", icon->WorldPosition(), icon->Parent());
  co_await RealSeconds(2);
  Destroy(burst);
}

// `gameName` is a string of its own, since the task can outlive the text that the caller's view
// points to.
FrameTask SmallEffectsController::coCreateAnticipation(bool isWin, std::string gameName, Vector3 position,
                                                       float scale) {
  const std::string bundle(BlackJackConfig::BUNDLE_GAME_BLACKJACK_SLOTS_GENERIC);
  SoundManager::GetInstance()->playSoundEffect(bundle, SoundList::SFX_reels_anticipation, {.volume = 0.5f});
  // A win in "Tarnhold" gives "prefabs/reels/AnticipationWinEffect Orange"; a loss in another game
  // gives "prefabs/reels/AnticipationLoseEffect White".
  const std::string path = fmt::format("prefabs/reels/Anticipation{}Effect {}", isWin ? "Win" : "Lose",
                                       EqualIgnoringCase(gameName, "tarnhold") ? "Orange" : "White");
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(bundle, path);
  // Only x and y of the place count: (10, 20, 5) becomes (10, 20, 430).
  const Ref<SceneObject> effect = Copy(source, {.position = Vector3(position.XY(), ANTICIPATION_DEPTH)});
  if (!effect) co_return;
  effect->SetLocalScale(scale);
  effect->SetParent(ScreenUtils::GetSubview());
  DestroyAfter(effect, ANTICIPATION_SECONDS);
}

FrameTask SmallEffectsController::coAddGlowEffect(Ref<SceneObject> button, std::string bundle,
                                                  std::string path, Callback<Ref<SceneObject>> attached) {
  co_await GameSeconds(SECONDS_BEFORE_GLOW);
  if (!button) co_return;
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(bundle, path);
  // Loading takes time as well, so the button is checked a second time before the copy is hung on
  // it.
  if (source && button) attached(Copy(source, {.parent = button, .position = GLOW_OFFSET}));
}

}  // namespace Velmora
