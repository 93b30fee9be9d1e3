/*
 * Plays a short particle effect at a point and reuses the objects that carry it. CreateTapEffect
 * works out the point from the pointer and the main camera, and CreateTapEffectAtPosition takes an
 * idle sparkle or copies the template. When a run completes, its callback switches the object off,
 * and being off is what marks it as idle.
 */
#include "game/ui/buttons/TapEffect.h"

#include "engine/input/Touches.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/scene/CameraManager.h"
#include "game/fx/EffectsControllerScriptBase.h"

namespace Velmora {
namespace {

constexpr int DUST = 20;
constexpr float DISTANCE_FROM_CAMERA = 1;

}  // namespace

void TapEffect::Describe(ClassTable& table) {
  Manager::Describe(table);
  table.Fields<&TapEffect::sparkleTemplate>();
}

void TapEffect::CreateTapEffect() {
  if (!tapEffectEnabled || !sparkleTemplate) return;
  const Touches& touches = The<Touches>();
  const Ref<Camera> camera = CameraManager::GetInstance()->mainCamera;
  if (!camera || touches.FingersTouching() > 1) return;
  CreateTapEffectAtPosition(camera->ScreenToWorld({touches.Primary().position, DISTANCE_FROM_CAMERA}),
                            CommonConfig::LAYER_INDEX_TOPUI);
}

void TapEffect::CreateTapEffectAtPosition(Vector3 position, int layer) {
  const auto idle = std::find_if(sparkles.begin(), sparkles.end(),
                                 [](Ref<SceneObject> one) { return one && !one->IsActive(); });
  // The list grows only when no idle one is found: three overlapping taps make three sparkles, and
  // later taps share them.
  const Ref<SceneObject> sparkle = idle == sparkles.end() ? NewSparkle(position) : *idle;
  if (!sparkle) return;
  sparkle->SetWorldPosition(position);
  sparkle->SetLayerBelow(layer);
  sparkle->SetActive(true);
  if (const auto flash = sparkle->Get<ParticleSystem>()) flash->Emit(1);
  if (const auto dust = sparkle->ChildCount() ? sparkle->Child(0)->Get<ParticleSystem>() : nullptr)
    dust->Emit(DUST);

  const auto life = sparkle->GetOrAdd<EffectsControllerScriptBase>();
  // A reused sparkle still has the component from its last run, so its clock starts anew. It must
  // not be destroyed at the end, or there would be nothing to reuse.
  life->ResetStartTime();
  life->DestroyOnCompletion = false;
  life->OnCompleteCallback = [sparkle] { sparkle->SetActive(false); };
}

Ref<SceneObject> TapEffect::NewSparkle(Vector3 position) {
  const Ref<SceneObject> sparkle = Copy(sparkleTemplate, {.parent = Object(), .position = position});
  if (sparkle) sparkles.push_back(sparkle);
  return sparkle;
}

}  // namespace Velmora
