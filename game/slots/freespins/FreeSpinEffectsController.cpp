/*
 * Sets the mood of free spins on the page and shows their titles. Switching it on dims the
 * backdrop, loops a sound, loads the machine's effect in a task and puts a ring on the spin
 * button; switching it off clears these and brings the brightness back. The titles are on the same
 * clear list, so ClearEffects takes them away as well.
 */
#include "game/slots/freespins/FreeSpinEffectsController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Scene.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

constexpr SoundList SPARKLE = SoundList::SFX_freespin_sparkle_loop;
// Marks what is dimmed and also the places beside which the machine's effect is put.
constexpr const char* BACKDROP_TAG = "SlotsBG";
constexpr float DIMMED = 0.5f, DIM_SECONDS = 0.5f;
constexpr float EFFECT_DEPTH = 340, TITLE_DEPTH = 300;
constexpr float TITLE_SECONDS = 3, TITLE_LIFETIME = 3.5f, TITLE_GAP = 160;

Vector3 Middle(float depth) { return {ScreenUtils::ScreenCenterPosition().XY(), depth}; }

// The brightness is set and not multiplied, so dimming twice still ends at 0.5, and 1 brings the
// full colour back. The alpha of a sprite stays.
void DimBackground(float brightness) {
  for (const Ref<SceneObject>& tagged : The<Scene>().FindTagged(BACKDROP_TAG)) {
    // Hidden sprites are included, so that they match the others if they appear later.
    for (const Ref<Sprite>& sprite : tagged->AllBelow<Sprite>(Inactive::Include))
      ColorTo(sprite, {brightness, brightness, brightness, sprite->color.a}, DIM_SECONDS, Ease::Linear);
  }
}

/// And out again at the end of its life.
void ScaleBounceIn(Ref<SceneObject> title, float scale) {
  // In 0.4 + 0.3 seconds the title grows past its size and settles, rests for 3 - 0.9 = 2.1 and
  // shrinks in 0.3. That is 3.1 in all, within TITLE_LIFETIME. At a scale of 0.7 the peak is 0.91.
  title->SetLocalScale(0);
  InSequence({ScaleTo(title, 1.3f * scale, 0.4f, Ease::CubicIn), ScaleTo(title, scale, 0.3f, Ease::BackOut),
              ScaleTo(title, 0, 0.3f, Ease::BackIn).After(TITLE_SECONDS - 0.9f)});
}

}  // namespace

void FreeSpinEffectsController::TriggerFreeSpinEffects(Ref<SceneObject> spinButton,
                                                       const std::string& gameName, bool enabled) {
  // In both cases, so that switching on twice does not leave two rings or two effects.
  ClearEffects();
  DimBackground(enabled ? DIMMED : 1);
  if (!enabled) return SoundManager::GetInstance()->stopLoopingSoundEffect(SPARKLE);
  SoundManager::GetInstance()->playSoundEffect(BlackJackConfig::BUNDLE_GAME_BLACKJACK_SLOTS_GENERIC, SPARKLE,
                                               {.volume = 0.5f, .loop = true});
  // The handle lets ClearEffects stop the loading when free spins end before it is done.
  loading = StartTask(coAddScreenEffect(gameName));
  const Ref<SceneObject> ring = AddObjToClearList(
      NewEffect("prefabs/widgets/FreeSpinButtonEffect", spinButton->WorldPosition() + Vector3(0, 0, -5)));
  if (ring) ring->SetParent(spinButton);
}

FrameTask FreeSpinEffectsController::coAddScreenEffect(std::string gameName) {
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(
      BlackJackConfig::GetBundleForGame(gameName), "prefabs/Slots/MPF/FreeSpinEffect" + gameName);
  // Beside the backdrop, so that it fits a cabinet that has made room for the sidebars.
  for (const Ref<SceneObject>& backdrop : The<Scene>().FindTagged(BACKDROP_TAG)) {
    const Ref<SceneObject> cabinet = backdrop->Parent();
    const Ref<SceneObject> effect =
        AddObjToClearList(Copy(source, {.parent = cabinet, .position = Vector3(0, 0, EFFECT_DEPTH)}));
    if (effect) effect->SetParent(cabinet);
  }
}

Ref<SceneObject> FreeSpinEffectsController::NewTitle(std::string_view path, const std::string& text) {
  const Ref<SceneObject> title = AddObjToClearList(NewEffect(path, Middle(TITLE_DEPTH)));
  if (title) title->FirstBelow<RichText>()->text = text;
  DestroyAfter(title, TITLE_LIFETIME);
  return title;
}

FrameTask FreeSpinEffectsController::coCreateFreeSpinText(std::string topText, std::string bottomText,
                                                          float topScale, float bottomScale,
                                                          std::string topTemplate,
                                                          std::string bottomTemplate) {
  const Ref<SceneObject> top = NewTitle(topTemplate, topText), bottom = NewTitle(bottomTemplate, bottomText);
  // Each title moves by half of the other's scaled height and the gap. With heights of 100 and 200
  // the top one goes up by (200 + 160) / 2 = 180 and the bottom one down by (100 + 160) / 2 = 130.
  // Measured from their centres, the pair then reaches from 230 to -230 with 160 between them.
  if (top && bottom) {
    // Together they stand in the middle.
    top->MoveOnOwnAxes({0, (bottom->FirstBelow<RichText>()->Size().y * bottomScale + TITLE_GAP) / 2});
    bottom->MoveOnOwnAxes({0, -(top->FirstBelow<RichText>()->Size().y * topScale + TITLE_GAP) / 2});
    ScaleBounceIn(top, topScale);
    ScaleBounceIn(bottom, bottomScale);
  }
  // This time passes even if a template was missing, so the caller's sequence keeps its pace.
  co_await GameSeconds(TITLE_SECONDS);
}

void FreeSpinEffectsController::ClearEffects() {
  // Stopped first; otherwise coAddScreenEffect could go on after the clearing and add its effect
  // to the emptied list.
  loading.Stop();
  EffectsControllerBase::ClearEffects();
}

}  // namespace Velmora
