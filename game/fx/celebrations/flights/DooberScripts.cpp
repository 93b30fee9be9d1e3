#include "game/fx/celebrations/flights/DooberScripts.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "game/events/EventManager.h"
#include "game/fx/motion/SplineCurveCatmullRom.h"

namespace Velmora {

void DooberFlyAnimationScript::OnDestroy() {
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
  if (spline && !spline->controlPoints.empty()) spline->controlPoints.front() = Object();
  std::vector<Vector3> points = spline ? spline->GetSplinePointList() : std::vector<Vector3>();
  Destroy(path);
  return points;
}

}  // namespace Velmora
