/*
 * Places a dimming shroud before a target and lets it run its own course. Enabling the component
 * starts the task that fades in, waits, fades out and destroys the object; Update, or a caller of
 * DeactivateShroud, clears the flag on which that task waits.
 */
#include "game/tutorial/TutorialShroud.h"

#include "engine/draw/Sprite.h"
#include "engine/input/Touches.h"
#include "engine/motion/Tween.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"

namespace Velmora {
namespace {

constexpr float ALPHA = 0.4f, FADE_SECONDS = 0.4f, BEFORE_THE_TARGET = 25;
/// In pixels; a longer drag is no tap.
constexpr float MOVE_THRESHOLD = 200;

}  // namespace

// Target and parent must exist, since both are used unchecked.
Ref<TutorialShroud> TutorialShroud::Around(Ref<SceneObject> target, float scale, Ref<SceneObject> parent) {
  SoundManager::GetInstance()->playSoundEffect("main", SoundList::SFX_tutorial_star_flourish, {.volume = 0.5f});
  const Ref<SceneObject> shroud = Copy(
      AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle("main", "prefabs/tutorial/TutorialShroud"),
      {.parent = parent});
  shroud->SetLayerBelow(parent->layer);
  shroud->SetLocalScale(scale);
  shroud->SetWorldPosition(target->WorldPosition() - Vector3(0, 0, BEFORE_THE_TARGET));
  return shroud->Get<TutorialShroud>();
}

void TutorialShroud::Update() {
  const Touches::Pointer& pointer = The<Touches>().Primary();
  if (pointer.wentDown) touchDownPosition = pointer.position;
  // A finger that was already down when the shroud came has no noted start, so lifting it ends
  // nothing.
  if (pointer.wentUp && touchDownPosition && (pointer.position - *touchDownPosition).Length() < MOVE_THRESHOLD)
    DeactivateShroud();
}

FrameTask TutorialShroud::coShroud() {
  co_await AlphaShroudTween(ALPHA);
  // A tap during the fade-in has already cleared the flag, and this wait then ends at once.
  co_await Until([this] { return !shroudActive; });
  co_await AlphaShroudTween(0);
  Destroy(Object());
}

FrameTask TutorialShroud::AlphaShroudTween(float alpha) {
  for (const Ref<Sprite>& sprite : Object()->AllBelow<Sprite>())
    FadeTo(sprite, alpha, FADE_SECONDS, Ease::Linear).OnRealTime();
  co_await RealSeconds(FADE_SECONDS);
}

}  // namespace Velmora
