/*
 * Builds the star and ray effects round a stack of chips and later sends the chips off one by one.
 * `Create` puts everything under one object on real time, which takes the stack over from its
 * dialog. `FlyChipsOff` then moves the chips out of that object, waits for the flights, and has
 * the object destroyed. The sparkle's path is computed separately, from real time alone.
 */
#include "game/fx/celebrations/ChipPurchaseEffect.h"

#include "engine/scene/ClassTable.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/fx/celebrations/flights/ChipFlyOff.h"

namespace Velmora {
namespace {

constexpr float FLYOFF_PAUSE_DELAY = 0.5f, FLYOFF_CHIP_DELAY_BASE = 0.9f, FLYOFF_CHIP_DELAY_FACTOR = 0.3f;
constexpr float CLOSING_SECONDS = 0.25f;
constexpr Vector3 STARS[] = {{120, 140, -15}, {-140, 10, -15}, {80, -110, -15}};

}  // namespace

void ChipPurchaseEffectControllerScript::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ChipPurchaseEffectControllerScript::ChipStack>();
}

Ref<ChipPurchaseEffectControllerScript> ChipPurchaseEffectControllerScript::Create(Vector3 position,
                                                                                   Ref<SceneObject> chipStack,
                                                                                   float raysDepth) {
  const Ref<SceneObject> object = NewObject("ChipEffect");
  object->SetWorldPosition(position);
  object->onRealTime = true;
  const Ref<EffectsManager> effects = EffectsManager::GetInstance();
  effects->CreateAndAttachEffects("Prefabs/Widgets/StarBurst", object, {0, 0, raysDepth});
  for (const Vector3 star : STARS)
    effects->CreateAndAttachEffects("Prefabs/Widgets/ShiningStar", object, star);
  effects->CreateAndAttachEffects("Prefabs/Widgets/ChipPurchaseEffect", object);
  // From here on the stack belongs to the effect, so closing the dialog doesn't take the chips
  // with it.
  if (chipStack) chipStack->SetParent(object);
  const auto effect = object->Add<ChipPurchaseEffectControllerScript>();
  effect->ChipStack = chipStack;
  return effect;
}

/// On real time: a closing dialog waits for it, and the next one may have paused the game already.
FrameTask ChipPurchaseEffectControllerScript::FlyChipsOff(bool sendChipsToHUD, Callback<> complete) {
  co_await NextFrame();
  if (ChipStack) co_await RealSeconds(FLYOFF_PAUSE_DELAY);
  // Asked again, because the stack may have gone during the pause.
  if (ChipStack && sendChipsToHUD) {
    float delay = FLYOFF_CHIP_DELAY_BASE;
    for (const Ref<SceneObject>& chip : ChipStack->Children()) {
      // Out of the effect and beside it, so that a chip neither moves nor ends with the effect's
      // object.
      chip->SetParent(Object()->Parent());
      // Set on the chip itself, as it has just left the object that was on real time.
      chip->onRealTime = true;
      ChipStackFly::Launch(chip, delay);
      // Later children leave sooner: four chips get delays of 0.9, 0.6, 0.3 and about 0, so the
      // first child goes last.
      delay -= FLYOFF_CHIP_DELAY_FACTOR;
    }
  }
  // The longest delay, that of the first chip, and its flight. The same time is waited when no
  // chips are sent.
  co_await RealSeconds(FLYOFF_CHIP_DELAY_BASE + ChipStackFly::FLY_TIME);
  // Only arranged here: `complete` is called first, and the object goes a quarter of a second
  // later.
  DestroyAfter(Object(), CLOSING_SECONDS);
  complete();
}

void ChipPurchaseEffectScript::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ChipPurchaseEffectScript::emitter>();
}

void ChipPurchaseEffectScript::Update() {
  if (!emitter) return;
  // Four radians a second make one round in about 1.57 seconds.
  const double t = 4 * RealTime();
  // The small shifts of 0.1 open the diagonal line into a narrow loop. Depth changes where the
  // cosine changes sign, near the ends of the loop: the way towards positive x and y runs at -7,
  // before the chips, and the way back at 7, behind them.
  emitter->SetLocalPosition(
      {float(300 * std::sin(t + 0.1)), float(200 * std::sin(t - 0.1)), std::cos(t) > 0 ? -7.f : 7.f});
}

}  // namespace Velmora
