/*
 * Draws particles to a point and uses the first arrival to settle a meter's claim. In each late
 * update a flow speeds its particles up towards the target and ends those that reach it; the first
 * one raises `OnHit`. `CarryToMeter` aims the flows of a doober at a meter and starts a task on it
 * that holds the claim until one of them reports. The other flight functions only choose the
 * doober and its starting place, and then go through `CarryToMeter`.
 */
#include "game/fx/celebrations/flights/ParticleFlow.h"

#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/Answer.h"
#include "engine/tasks/FrameTask.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/fx/EffectsControllerScriptBase.h"
#include "game/fx/celebrations/EffectsControllerBase.h"

namespace Velmora {
namespace {

constexpr float PULLS_PER_SECOND = 60;
constexpr std::string_view CHIP_DOOBER = "UIRefresh/System/VFX/MT_VFX_ChipDoober",
                           LOYALTY_DOOBER = "UIRefresh/System/VFX/MT_VFX_LoyaltyDoober";

/// How near it came on its last stretch; a fast particle is past its target between two frames.
float Nearest(Vector3 toTarget, Vector3 stretch) {
  // Finds how far back along the last stretch the closest point lies, from 0 for now to 1 for its
  // beginning. A particle that moved 100 to the right and is now 40 past the target gives 0.4 and
  // a distance of 0. For one that stands still, the small divisor leaves the plain distance.
  const float back = std::clamp(-Dot(toTarget, stretch) / std::max(Dot(stretch, stretch), 1e-6f), 0.f, 1.f);
  return (toTarget + stretch * back).Length();
}

FrameTask coSettleOnArrival(Answer<> arrival, MeterClaim claim, Callback<> arrived) {
  // If the task is dropped while it waits, the claim settles through its destructor, but `arrived`
  // is not called.
  co_await arrival;
  claim.Settle();
  arrived();
}

}  // namespace

void ParticleFlowManual::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ParticleFlowManual::system, &ParticleFlowManual::drift, &ParticleFlowManual::rampSeconds,
               &ParticleFlowManual::targetTransform, &ParticleFlowManual::useLocalPosition,
               &ParticleFlowManual::targetPosition, &ParticleFlowManual::targetRadius>();
}

bool ParticleFlowManual::Pull() {
  if (!system) system = Object()->Get<ParticleSystem>();
  if (!system) return false;
  if (targetTransform)
    targetPosition = useLocalPosition ? targetTransform->LocalPosition() : targetTransform->WorldPosition();
  const float seconds = Object()->StepSeconds();
  bool arrived = false;
  for (Particle& particle : system->particles) {
    // Depth only says what lies on what.
    const Vector3 toTarget = (targetPosition - particle.position).XY();
    if (Nearest(toTarget, particle.velocity * seconds) < targetRadius) {
      particle.position += toTarget;
      particle.remainingLifetime = 0;
      arrived = true;
    }
    const float age = particle.startLifetime - particle.remainingLifetime;
    // The pull grows with the square of the age: halfway through the ramp it is a quarter. A ramp
    // of 0 gives the full pull at once and is never divided by.
    const float felt = age < rampSeconds ? age / rampSeconds : 1;
    // Scaled by the step's length, so that the gain in speed over a second does not depend on the
    // frame rate.
    particle.velocity += toTarget.Normalized() * (drift * felt * felt * PULLS_PER_SECOND * seconds);
  }
  return arrived;
}

void ParticleFlow::Describe(ClassTable& table) {
  ParticleFlowManual::Describe(table);
  table.Fields<&ParticleFlow::target, &ParticleFlow::targetObject, &ParticleFlow::messageName,
               &ParticleFlow::messageString, &ParticleFlow::sendSourceObject>();
}

void ParticleFlow::OnEnable() {
  ParticleFlowManual::OnEnable();
  isHit = false;
}

void ParticleFlow::LateUpdate() {
  if (!targetTransform && target != DooberHitTarget::None) targetTransform = MeterIcon(target);
  // `Pull` comes first because the particles have to keep moving after the hit was reported.
  // `isHit` is set only on an arrival, and enabling the flow clears it.
  if (!Pull() || std::exchange(isHit, true)) return;
  if (targetObject)
    Send(targetObject, messageName, sendSourceObject ? Argument(Object()) : Argument(messageString));
  OnHit.Raise();
}

void CarryToMeter(Ref<SceneObject> doober, DooberHitTarget meter, MeterClaim claim, Callback<> arrived) {
  if (!doober || !doober->IsActiveInScene()) {
    claim.Settle();
    return arrived();
  }
  // Chips ring when they arrive.
  if (meter == DooberHitTarget::Loyalty) PlayMainSound(SoundList::SFX_generic_coin_count_loop_V2);
  Answer<> arrival;
  // All flows answer the same wait, so whichever has the first arrival settles the claim.
  for (const Ref<ParticleFlow>& flow : doober->AllBelow<ParticleFlow>()) {
    flow->target = meter;
    flow->OnHit.Subscribe(*flow.operator->(), [tell = arrival.Callback()] { tell(); });
  }
  doober->GetOrAdd<EffectsControllerScriptBase>()->StartTask(
      coSettleOnArrival(arrival, std::move(claim), std::move(arrived)));
}

void FlyToMeter(Vector3 from, DooberHitTarget meter, MeterClaim claim, Callback<> arrived) {
  CarryToMeter(NewEffect(meter == DooberHitTarget::Chip ? CHIP_DOOBER : LOYALTY_DOOBER, from), meter,
               std::move(claim), std::move(arrived));
}

Vector3 PlaceOfIcon(Ref<RichText> text, std::string_view icon) {
  const std::vector<Vector3> icons = text->SpritePositions(icon);
  return icons.empty() ? text->Object()->WorldPosition() : icons.front();
}

void FlyFromIcon(Ref<RichText> text, std::string_view icon, DooberHitTarget meter, MeterClaim claim,
                 Callback<> arrived) {
  // The claim is still settled here, as the parameter is destroyed on return, but `arrived` is not
  // called.
  if (!text || !text->Object()->IsActiveInScene()) return;
  FlyToMeter(PlaceOfIcon(text, icon), meter, std::move(claim), std::move(arrived));
}

}  // namespace Velmora
