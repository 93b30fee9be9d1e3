/*
 * Swings a group of icons along a shared curve to the experience meter, then settles the claim,
 * refreshes the display and lets the icons fade. One coroutine drives it all frame by frame, on
 * real time, with a burst at the start and two at the landing. The claim is moved into that
 * coroutine and so stays alive until the icons have landed.
 */
#include "game/fx/celebrations/flights/XpIconsFly.h"

#include <array>

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Text.h"
#include "game/events/EventManager.h"
#include "game/fx/celebrations/EffectsControllerBase.h"
#include "game/fx/motion/BezierCurve.h"
#include "game/fx/particles/ParticleEmitControllerScript.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

/// From the start. The first and last are the ends.
using Curve = std::array<Vector2, 6>;

/// Each icon is ahead of the one before it by so much of the flight's clock.
constexpr float LEAD = 0.45f;
constexpr float DEGREES_PER_SECOND = 1080, SECONDS_AFTER_LANDING = 0.2f, FADE_SECONDS = 2.5f,
                BURST_SECONDS = 5;

// The points are offsets from the start. A way of more than 200 to the right scales the whole
// shape with it; otherwise the sideways swing has fixed widths, so that a meter straight above or
// to the left still gets a wide curve.
Curve CurveFor(Vector2 way) {
  if (way.x > 200) {
    return {{{},
             way * Vector2(0.21875f, 0.7625f),
             way * Vector2(0.5f, 0.55f),
             way * Vector2(0.78125f, 0.1625f),
             way * Vector2(1.4125f, 0.3125f),
             way}};
  }
  return {{{},
           {900, 0.1625f * way.y},
           {900, 0.3125f * way.y},
           {-1000, 0.55f * way.y},
           {-700, 0.7625f * way.y},
           way}};
}

}  // namespace

void XpIconsFly::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&XpIconsFly::lifeTime, &XpIconsFly::flyTime, &XpIconsFly::EmitTime>();
}

FrameTask XpIconsFly::coFly(MeterClaim claim) {
  Object()->onRealTime = true;
  Object()->GetOrAdd<EffectsControllerScriptBase>()->LifeTime = lifeTime;
  std::vector<Ref<SceneObject>> icons = Object()->Children();
  std::erase_if(icons, [](Ref<SceneObject> child) { return !Contains(child->name, "xp_icon"); });
  const Ref<SceneObject> meter = MeterIcon(DooberHitTarget::Exp);
  // Without a meter the way is zero: the icons swing out sideways and come back to where they
  // began.
  const Vector3 start = Object()->WorldPosition(), end = meter ? meter->WorldPosition() : start;
  const Curve curve = CurveFor((end - start).XY());

  Burst("prefabs/widgets/Loyalty_Doober_Starting_Burst", start);
  for (float time = 0; time <= flyTime + SECONDS_AFTER_LANDING; time += Object()->StepSeconds()) {
    for (std::size_t i = 0; i < icons.size(); ++i) {
      // With three icons and a `flyTime` of 1.65 the divisor is 4.95, so the first lands at 1.65
      // s, the second at 1.5 s and the third at 1.35 s. The cap holds those that have landed at
      // the end of the curve.
      const float gone = std::min((LEAD * float(i) + time * float(icons.size())) / (3 * flyTime), 1.f);
      // Up to a tenth of its clock an icon spins in its own place. The power makes it set off
      // slowly: half the clock is about 0.44 of the curve.
      if (gone > 0.1f) icons[i]->SetWorldPosition(start + BezierCurve::At(curve, std::pow(gone, 1.2f)));
      icons[i]->SetLocalAngles({0, time * DEGREES_PER_SECOND, 0});
    }
    co_await NextFrame();
  }

  // Settled before the event goes out, so that whoever answers it finds the claim already settled.
  claim.Settle();
  EventManager::OnUpdateXPDisplay();
  Burst("prefabs/widgets/Loyalty_Doober_Hit", end);
  Burst("prefabs/widgets/LoyaltyMeterEffect", end);
  for (const Ref<SceneObject>& icon : icons) {
    icon->SetLocalAngles({});
    // The icons now lie on top of each other, so one slow fade is enough and the others vanish at
    // once. By default 1.85 s of flight and 2.5 s of fading fit into the 4.5 s of `lifeTime`.
    FadeTo(icon->Get<Sprite>(), 0, icon == icons.front() ? FADE_SECONDS : 0, Ease::Linear);
  }
}

void XpIconsFly::Burst(std::string_view path, Vector3 position) const {
  const Ref<SceneObject> burst = NewEffect(path, position, ScreenUtils::GetSubview());
  if (!burst) return;
  if (const auto emitter = burst->Get<ParticleEmitControllerScript>()) emitter->EmitTime = EmitTime;
  burst->GetOrAdd<EffectsControllerScriptBase>()->LifeTime = BURST_SECONDS;
}

}  // namespace Velmora
