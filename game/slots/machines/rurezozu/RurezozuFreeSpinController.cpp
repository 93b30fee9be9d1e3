/*
 * Stages the rocket that flies when free spin symbols are collected. DisplayFreeSpinDoober
 * launches one token from the first symbol, sets a start effect on it and holds the caller for a
 * fixed time, while the fly script moves its object along a curve to the landing point.
 */
#include "game/slots/machines/rurezozu/RurezozuFreeSpinController.h"

#include <array>
#include <cmath>

#include "engine/scene/ClassTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/fx/EffectsUtils.h"
#include "game/fx/motion/BezierCurve.h"
#include "game/slots/SlotsSubView.h"

namespace Velmora {
namespace {

constexpr float ROCKET_SECONDS = 2.5f, FLIGHT_SECONDS = 0.6f;

}  // namespace

FrameTask RurezozuFreeSpinController::DisplayFreeSpinDoober() {
  SubView->PlaySound(SoundList::SFX_rurezozu_freeSpin_accumulator_sequence);
  // However many symbols there are, only the first sends a rocket. With none, the sound and the
  // wait still run.
  if (const auto symbols = SubView->getAccumulatorSymbolObj(); !symbols.empty()) {
    LaunchTokens({symbols.front()});
    const Ref<SceneObject> start = co_await AssetBundleManager::GetInstance()->GetTemplate(
        SubView->Bundle(), "prefabs/Slots/Accumulators/DooberFsRurezozuStart");
    // The effect is placed under this object, so the symbol's world position has to be turned into
    // local terms.
    Copy(start, {.parent = Object(), .position = Object()->ToLocal(symbols.front()->WorldPosition())});
  }
  co_await GameSeconds(ROCKET_SECONDS);
}

void RurezozuFreeSpinDooberFlyScript::Describe(ClassTable& table) {
  DooberFlyScript::Describe(table);
  table.Fields<&RurezozuFreeSpinDooberFlyScript::orientDoober>();
}

FrameTask RurezozuFreeSpinDooberFlyScript::MoveToPosition(Vector3 landing) {
  const Vector3 start = Object()->WorldPosition();
  // The curve starts at the first point and ends at the last; those between only pull it, first up
  // and round to the left, then towards the landing from below.
  const std::array curve{start,
                         start + Vector3(200, 50),
                         start + Vector3(0, 500),
                         start + Vector3(-150, 350),
                         start + Vector3(-150, 0),
                         landing + Vector3(100, -250),
                         landing + Vector3(50, -100),
                         landing};
  EffectsUtils::EnableEmissionOnAllChildEffects(Object());
  for (float progress = 0; progress < 1; progress += Object()->StepSeconds() / FLIGHT_SECONDS) {
    const Vector3 place = BezierCurve::Bezier8(curve, progress);
    // The heading comes from a point slightly further along the curve. The drawing points right,
    // which is angle 0, so the angle of this step can be used as it is.
    const Vector3 way = BezierCurve::Bezier8(curve, progress + 0.02f) - place;
    Object()->SetWorldPosition(place);
    if (orientDoober) Object()->SetLocalAngles({0, 0, std::atan2(way.y, way.x) / RADIANS});
    co_await NextFrame();
  }
}

}  // namespace Velmora
