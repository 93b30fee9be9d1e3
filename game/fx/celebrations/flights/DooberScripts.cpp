/*
 * Holds two ways for a doober to travel: one reckons the measures of a whirl that ends at the chip
 * meter, the other moves its object along a spline. `InitParams` turns parts of the screen into
 * world sizes from where the object stands, so the object has to be placed first. The spline
 * flight reads its path only after the delay, and so begins where the object is by then.
 */
#include "game/fx/celebrations/flights/DooberScripts.h"

#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "game/events/EventManager.h"
#include "game/fx/celebrations/flights/MeterClaim.h"
#include "game/fx/motion/SplineCurveCatmullRom.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {

void DooberFlyAnimationScript::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = DooberFlyAnimationScript;
  table.Fields<&This::TournadoWidth, &This::TournadoHeight, &This::ShrinkFactor, &This::EmitTime,
               &This::TournadoTime, &This::TotalLifeTimeForSingleParticle>();
  table.Operations<&This::InitParams, &This::SetNumberOfParticles>();
}

void DooberFlyAnimationScript::InitParams() {
  const Ref<SceneObject> meter = MeterIcon(DooberHitTarget::Chip);
  Destination = (meter ? meter->WorldPosition() : Vector3()) + Vector3::Back() * 50;
  startPos = Object()->WorldPosition();
  tournadoInWorld = {ScreenUtils::WorldWidth() * TournadoWidth, ScreenUtils::WorldHeight() * TournadoHeight};
  // High up it has less room; and it leans away from the side where it begins.
  if (startPos.y > 300) tournadoInWorld.y *= 0.35f;
  // Uses the width before it is widened below. With a width of 200, a start 100 left of the centre
  // gives 220 - 20 = 200, and the width becomes 500; a start 800 to the right gives -1780, which
  // is then halved to -890.
  xOffsetOnTournadoEnd =
      (startPos.x - ScreenUtils::ScreenCenterPosition().x) * -2.2f - 0.1f * tournadoInWorld.x;
  if (xOffsetOnTournadoEnd > 0) tournadoInWorld.x *= 2.5f;
  if (xOffsetOnTournadoEnd < -1500) xOffsetOnTournadoEnd /= 2, ShrinkFactor = 1.2f;
  // By default 1.39 - 1.1 = 0.29 seconds; the lower limit keeps the time above zero when the whirl
  // takes up the whole life.
  flyToDestinationTime = std::max(TotalLifeTimeForSingleParticle - TournadoTime, 0.01f);
}

void DooberFlyAnimationScript::SetNumberOfParticles(float number) {
  const Ref<ParticleSystem> system = Object()->Get<ParticleSystem>();
  // If 10 particles fly now, a number of 30 makes `EmitTime` 3. With none flying it stays as it
  // is.
  if (system && !system->particles.empty()) EmitTime = number / float(system->particles.size());
}

void DooberFlyAnimationScript::OnDestroy() {
  // Tied to destruction, so it is raised as well when the doober is removed early.
  EventManager::OnDooberFlyComplete();
  Component::OnDestroy();
}

void GenericDooberContainer::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&GenericDooberContainer::DooberCatMullRomPath, &GenericDooberContainer::EndPathTarget,
               &GenericDooberContainer::PathEasing, &GenericDooberContainer::FlightTime,
               &GenericDooberContainer::DelayStart>();
}

FrameTask GenericDooberContainer::coDooberReward(Callback<> finished, Callback<> started) {
  co_await GameSeconds(DelayStart);
  started();
  co_await MoveWorldAlong(Object(), PathPoints(), FlightTime, PathEasing);
  finished();
}

std::vector<Vector3> GenericDooberContainer::PathPoints() const {
  const Ref<SceneObject> path = Copy(DooberCatMullRomPath, {.parent = EndPathTarget, .position = Vector3()});
  const Ref<SplineCurveCatmullRom> spline = path ? path->Get<SplineCurveCatmullRom>() : nullptr;
  // Only the copy is changed, so the template keeps its own first point. This has to happen before
  // the points are read.
  if (spline && !spline->controlPoints.empty()) spline->controlPoints.front() = Object();
  std::vector<Vector3> points = spline ? spline->GetSplinePointList() : std::vector<Vector3>();
  Destroy(path);
  return points;
}

}  // namespace Velmora
