/*
 * Darkens the surroundings of a target until a tap, and waits for a player who has gone idle. Both
 * run as frame tasks that remember a rising counter and compare it later: Update raises the one
 * for taps, the page-load event the other. As no task resets a counter, several can wait at once
 * and a single tap reaches them all.
 */
#include "game/tutorial/TutorialManager.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/Touches.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ScopedObject.h"
#include "engine/scene/TemplateLibrary.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/text/Tooltip.h"
#include "game/views/SubViewController.h"

namespace Velmora {
namespace {

constexpr float SHROUD_ALPHA = 0.4f, FADE_SECONDS = 0.4f;
constexpr Vector3 BEFORE_THE_TARGET{0, 0, -25}, TIP_PLACE{-130, 200, -60};

/// Beside or on the target, so that it leaves with its page, but drawn over all pages.
ScopedObject Put(Ref<SceneObject> source, Ref<SceneObject> parent, Vector3 position) {
  const Ref<SceneObject> object = SceneObjectUtils::AddAndPosition(source, parent);
  if (!object) return {};
  object->SetWorldPosition(position);
  // The layer is the dialogs' or the parent's, whichever is higher, so a target above the dialogs
  // isn't drawn over its own shroud.
  object->SetLayerBelow(std::max(CommonConfig::LAYER_INDEX_DIALOG, parent->layer));
  return ScopedObject(object);
}

Ref<SceneObject> Load(const std::string& name) {
  return AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle("main", "prefabs/tutorial/" + name);
}

// Both sprites fade side by side in real time, and the wait lasts just as long, so the caller goes
// on when the fade is done, even if the game's time stands still.
FrameTask coFade(Ref<SceneObject> shroud, float alpha) {
  if (!shroud) co_return;
  for (const char* part : {"background", "circle"})
    FadeTo(shroud->Find<Sprite>(part), alpha, FADE_SECONDS, Ease::Linear).OnRealTime();
  co_await RealSeconds(FADE_SECONDS);
}

}  // namespace

void TutorialManager::Awake() {
  Manager::Awake();
  EventManager::SubViewLoad.Subscribe(*this, [this] { ++pageLoads; });
}

void TutorialManager::Update() {
  const Touches::Pointer& finger = The<Touches>().Primary();
  if (finger.wentDown) touchDownPosition = finger.position;
  const Vector2 moved = finger.position - touchDownPosition;
  // Only the straight distance between touching and lifting counts: 120 across and 160 down make
  // exactly 200, which is no tap.
  if (finger.wentUp && std::hypot(moved.x, moved.y) < MOVE_THRESHOLD) ++taps;
}

FrameTask TutorialManager::coActivateShrouding(ShroudData data) {
  const Ref<SceneObject> target = data.target;
  const auto isCovered = [&] { return !data.onTopOfDialogs && SubViewController::IsCovered(); };
  if (!target || isCovered()) co_return;
  const Vector3 middle = target->WorldPosition();
  // The scoped objects live in the task's frame, so the shroud, effect and tip need no removal at
  // its several exits.
  const ScopedObject scenery = Put(Load("TutorialShroud"), target->Parent(), middle + BEFORE_THE_TARGET);
  const Ref<SceneObject> shroud = scenery.Get();
  if (!shroud) co_return;
  shroud->SetLocalScale(shroud->LocalScale() * data.scale);
  PlayMainSound(SoundList::SFX_tutorial_star_flourish, 0.5f);
  ScopedObject effect, tip;
  if (!data.effect.empty()) {
    // With no offset of its own the effect lies 75 before the target, thus before the tip at 60
    // and the shroud at 25.
    effect = Put(Load(data.effect), target, middle + data.effectPosition + BEFORE_THE_TARGET * 3);
    if (effect.Get()) effect.Get()->SetWorldRotation(Rotation::FromAngles(data.effectRotation));
  }
  if (!data.tip.empty()) {
    tip = Put(The<TemplateLibrary>().Template("Prefabs/Widgets/TooltipRight"), target->Parent(),
              middle + TIP_PLACE);
    if (tip.Get()) tip.Get()->Get<TooltipBGAutoSize>()->Show(data.tip);
  }

  // Noted before the fade, so that a tap during it isn't lost: the shroud then fades out as soon
  // as it has faded in.
  const int tapsBefore = taps;
  co_await coFade(shroud, SHROUD_ALPHA);
  co_await Until([&] { return taps != tapsBefore || !target || !target->IsActiveInScene() || isCovered(); });
  co_await coFade(shroud, 0);
}

bool TutorialManager::CanShroud() const { return PlayerProgressManager::GetInstance()->startingLevel < 2; }

Ref<Tooltip> TutorialManager::GetTutorialHelpTextWindow() {
  const Ref<SceneObject> bubble =
      Copy(The<TemplateLibrary>().Template("Prefabs/Widgets/Tooltip"), {.position = Vector3(0, 0, -10)});
  return bubble ? bubble->Get<Tooltip>() : nullptr;
}

Task<bool> TutorialManager::coWaitThenNudge() {
  const int page = pageLoads;
  int seenTaps = taps;
  for (float idleSeconds = 0; idleSeconds < WAIT_BEFORE_NUDGE_TIME_OUT && page == pageLoads;) {
    co_await NextFrame();
    // The exchange stands first because it must run each frame; behind the dialog check, a tap
    // made under a dialog would be noticed only later.
    const bool isBusy =
        std::exchange(seenTaps, taps) != taps || DialogManager::GetInstance()->IsDialogVisible();
    // A tap after 3 seconds starts the full 3.5 again. Game time is added, so a halted game brings
    // no nudge nearer.
    idleSeconds = isBusy ? 0 : idleSeconds + World::Get().clock.gameStep;
  }
  co_return page == pageLoads;
}

void TutorialManager::SetTutorialInProgress(bool inProgress) {
  // The new value is stored before the event goes out, so listeners already see it. Only a change
  // from true to false sends it; a second false is silent.
  if (std::exchange(tutorialInProgress, inProgress) && !inProgress) EventManager::OnTutorialComplete();
}

}  // namespace Velmora
