/*
 * Puts on the show beside a bonus wheel: a copy of a won wedge flies into a slot of a sum window,
 * while hints and glints come and go. The first wedge makes the window, and the calls that set or
 * animate the sum test for it, so before that wedge they do nothing. What is made here goes on the
 * controller's clear list; the flights and the counting run as tasks on the scripts of the window
 * and the wedge.
 */
#include "game/slots/bonus/wheel/WheelGameEffectsController.h"

#include "engine/motion/Tween.h"
#include "engine/text/RichText.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/slots/bonus/wheel/WheelEffectScripts.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

// WINDOW_PLACE is where the window is made, but WINDOW_HIDDEN is a local place of its MovingRoot,
// which rises from there to a local zero.
constexpr Vector3 WINDOW_PLACE{0, -590, 300}, WINDOW_HIDDEN{0, -450, 0}, HINT_PLACE{0, -660, 280};
constexpr Vector3 BEFORE_THE_WEDGE{0, 0, -10};
constexpr float WINDOW_MOVING_SECONDS = 1, WINDOW_WAITING_SECONDS = 3.5f, GLINT_SECONDS = 1.1f;
constexpr float SUM_DEPTH = 325, SUM_FLIGHT_SECONDS = 0.4f;

Ref<SceneObject> Template(std::string_view name) {
  return AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle(
      "main", "prefabs/wheelbonus/" + std::string(name));
}

}  // namespace

Ref<WheelGameEffectsController> WheelGameEffectsController::Get() {
  return EffectsManager::GetInstance()->Controller<WheelGameEffectsController>();
}

Ref<SceneObject> WheelGameEffectsController::Make(std::string_view name, Vector3 position) {
  return AddObjToClearList(Copy(Template(name), {.position = position}));
}

// The flags work apart from each other. With instant and shouldAdd set but shouldShowAnimation
// off, the wedge gets no lights and no flight is started, yet it takes a slot and is counted.
void WheelGameEffectsController::CreateWedgeEffect(Ref<SceneObject> wedge, std::string_view gameName,
                                                   WedgeShow how) {
  PlayMainSound(SoundList::SFX_portenna_bonuswhee_slice_flyout, 0.5f);
  // A missing wedge still has its sound, but makes no window.
  if (!wedge) return;
  if (!window) {
    window =
        Make(gameName == "Portenna" ? "WheelCalculationPortenna" : "WheelCalculationWindow", WINDOW_PLACE)
            ->Get<WheelCalculationWindowScript>();
    if (window->MovingRoot) window->MovingRoot->SetLocalPosition(WINDOW_HIDDEN);
  }
  // The wheel keeps its own wedge; what flies and is counted is this copy.
  const Ref<SceneObject> copy = AddObjToClearList(Copy(wedge, {.parent = wedge->Parent()}));
  copy->SetWorldPosition(wedge->WorldPosition() + BEFORE_THE_WEDGE);
  copy->SetLayerBelow(CommonConfig::LAYER_INDEX_TRANSPARENT);
  flyingWedge = copy->Add<WedgeEffectScript>();
  if (!how.instant) {
    for (const char* light : {"Winning_Wedge_01", "WedgeEffect"})
      AddObjToClearList(SpawnPassedEffectOnPassedWedge(wedge, Template(light)));
  }
  // Taken whether the wedge flies or not. If none is returned, the flight is left out, but the
  // value can still be added.
  const Ref<SceneObject> slot = window->TakeSlot();
  if (slot && how.shouldShowAnimation) flyingWedge->StartTask(flyingWedge->coFly(slot, how.instant));
  // A further wedge replaces the running task, so the window's waiting time starts anew.
  if (window->MovingRoot) ReplaceTask(showingWindow, coShowWindow(how.shouldShowAnimation));
  if (how.shouldAdd) window->StartTask(window->coTryAddToTotal(copy));
}

Ref<SceneObject> WheelGameEffectsController::SpawnPassedEffectOnPassedWedge(Ref<SceneObject> wedge,
                                                                            Ref<SceneObject> effect) {
  const Ref<SceneObject> copy = Copy(effect, {.position = wedge->WorldPosition() + BEFORE_THE_WEDGE});
  if (!copy) return {};
  copy->SetWorldRotation(wedge->WorldRotation());
  // Under the page and not under the wedge, so that a turn of the wheel does not carry it along.
  copy->SetParent(ScreenUtils::GetSubview());
  return copy;
}

void WheelGameEffectsController::SetTextValue(std::int64_t value) {
  if (window) window->StartTask(window->coSetTotal(value));
}

void WheelGameEffectsController::PlayTextAnimation() {
  if (!window) return;
  window->CutOffRollUp();
  window->ReAttachTotalText();
  // The number itself flies, not a copy; on the clear list it goes with the other effects.
  const Ref<SceneObject> number = AddObjToClearList(window->NumberText->Object());
  number->SetLayerBelow(CommonConfig::LAYER_INDEX_EFFECTS);
  MoveWorldTo(number, {ScreenUtils::ScreenCenterPosition().XY(), SUM_DEPTH}, SUM_FLIGHT_SECONDS,
              Ease::Linear);
}

FrameTask WheelGameEffectsController::coShowWindow(bool rises) {
  const Ref<SceneObject> moving = window->MovingRoot;
  if (rises) {
    moving->SetLayerBelow(CommonConfig::LAYER_INDEX_MAIN);
    MoveTo(moving, {}, WINDOW_MOVING_SECONDS, Ease::BounceOut);
  }
  // The rise is not awaited, so its second is part of the 3.5 and the window stands still for 2.5.
  // Without a rise the wait is 3.5 + 1 = 4.5 seconds.
  co_await GameSeconds(WINDOW_WAITING_SECONDS + (rises ? 0 : WINDOW_MOVING_SECONDS));
  MoveTo(moving, WINDOW_HIDDEN, WINDOW_MOVING_SECONDS / 2, Ease::BackIn);
}

void WheelGameEffectsController::DisplayHintText(std::string text, bool goAway, float width, float offset) {
  if (!hint) hint = Make("HintText", HINT_PLACE)->Get<HintTextScript>();
  const Ref<RichText> label = hint->Object()->Get<RichText>();
  label->text = std::move(text);
  label->width = width;
  // The offset is added to the usual height: 40 gives -660 + 40 = -620.
  hint->StartAnimation(HINT_PLACE.y + offset, goAway);
}

void WheelGameEffectsController::PlayGlintAnimation(Vector3 offset) {
  DestroyAfter(Make("AmbientWheelIdleEffect", ScreenUtils::ScreenCenterPosition() + offset), GLINT_SECONDS);
}

void WheelGameEffectsController::ClearWheelEffects() {
  if (hint) Destroy(hint->Object());
  if (flyingWedge) flyingWedge->Clear();
  if (!window || !window->MovingRoot) return;
  // The next coShowWindow that rises puts the window back on the main layer.
  window->MovingRoot->SetLayerBelow(CommonConfig::LAYER_INDEX_TRANSPARENT);
  window->CutOffRollUp();
}

}  // namespace Velmora
