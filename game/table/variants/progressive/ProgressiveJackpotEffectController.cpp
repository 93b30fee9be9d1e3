/*
 * Plays the full-screen jackpot effect in two halves. Initialize sounds the fanfare and sends up a
 * text that rolls to the amount; EndEffect takes the lights, the text and the sound away again.
 * They share winText, which stays empty if its template can't be loaded.
 */
#include "game/table/variants/progressive/ProgressiveJackpotEffectController.h"

#include "engine/motion/Animator.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/ui/text/RollUpRichTextField.h"

namespace Velmora {
namespace {

constexpr std::string_view BUNDLE = BlackJackConfig::BUNDLE_GAME_BLACKJACK_PROGRESSIVE;
constexpr std::string_view FANFARE = "audio/bj_audio_SFX_progressive_jackpot";
constexpr Vector3 TEXT_HIDDEN{0, -900, 0}, TEXT_SHOWN{0, -120, 0};
constexpr float TEXT_DELAY_SECONDS = 2, TEXT_RISE_SECONDS = 1.2f, TEXT_ANIM_TIME = 0.6f;

}  // namespace

FrameTask ProgressiveJackpotEffectController::Initialize(std::int64_t amount) {
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(
      std::string(BUNDLE), "prefabs/Effects/JackpotWinText");
  // Without the text's template there is no fanfare either.
  if (!source) co_return;
  SoundManager::GetInstance()->playSoundEffect(BUNDLE, FANFARE);
  co_await GameSeconds(TEXT_DELAY_SECONDS);

  winText = Copy(source, {.parent = Object(), .position = TEXT_HIDDEN});
  winText->Add<RollUpTextField>()->SetRollUpTarget(amount, false);
  MoveTo(winText, TEXT_SHOWN, TEXT_RISE_SECONDS, Ease::BackOut);
  // Only half of the 1.2-second rise is awaited, so the caller goes on while the text still moves.
  co_await GameSeconds(TEXT_ANIM_TIME);
}

FrameTask ProgressiveJackpotEffectController::EndEffect() {
  co_await NextFrame();
  for (const char* lights : {"BolsterLights", "Gobos"}) Destroy(Object()->Find(lights));
  // Only the emission stops; particles already out live on.
  for (const Ref<ParticleSystem>& particles : Object()->AllBelow<ParticleSystem>())
    particles->emission = false;
  Object()->Find<Animator>("FullScreenFade")->Play("ProgressiveScreenFadeOut");
  if (winText) MoveTo(winText, TEXT_HIDDEN, TEXT_ANIM_TIME, Ease::BackIn);
  // The fanfare is cut off only once the text has had time to sink.
  co_await GameSeconds(TEXT_ANIM_TIME);
  SoundManager::GetInstance()->StopSoundEffect(FANFARE);
}

}  // namespace Velmora
