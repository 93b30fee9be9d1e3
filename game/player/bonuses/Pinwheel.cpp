/*
 * A pinwheel builds its rays as it awakes, shrinks to nothing and grows to its size by a tween
 * that Start sets going. Update then turns it: velocity changes the speed, a spring pulls the
 * speed towards its target, and drag slows the velocity. Spin sets a new target and may leave a
 * callback for the arrival. LegacyPinwheel replaces just the building of the rays.
 */
#include "game/player/bonuses/Pinwheel.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/fx/meshes/GradientController.h"

namespace Velmora {
namespace {

constexpr float ENTRY_DELAY_SECONDS = 0.25f, ENTRY_SECONDS = 1, SPEED_THRESHOLD = 0.1f;

Ref<SceneObject> Attach(std::string_view path, Ref<SceneObject> wheel) {
  return EffectsManager::GetInstance()->CreateAndAttachEffects(path, wheel);
}

}  // namespace

void Pinwheel::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Pinwheel::speed, &Pinwheel::targetSpeed, &Pinwheel::minSpeed, &Pinwheel::maxSpeed,
               &Pinwheel::velocity, &Pinwheel::drag, &Pinwheel::springK>();
}

void Pinwheel::Awake() {
  Component::Awake();
  // Build is virtual and is called from here, not from a constructor, so a derived class gets its
  // own rays.
  Build();
  Object()->SetLayerBelow(Object()->layer);
  Object()->SetLocalPosition({0, 0, Object()->LocalPosition().z});
  // The full size has to be read before SetEntry(0) shrinks the object, or the target would be
  // zero.
  entryTargetScale = Object()->LocalScale();
  SetEntry(0);
}

void Pinwheel::SetEntry(float part) {
  entry = part;
  Object()->SetLocalScale({entryTargetScale.XY() * SmoothStep(part), entryTargetScale.z});
}

void Pinwheel::Build() { Attach("Prefabs/Widgets/Starburst", Object()); }

void Pinwheel::Start() {
  Component::Start();
  TweenTo(Ref<Pinwheel>(this), &Pinwheel::Entry, &Pinwheel::SetEntry, 1, ENTRY_SECONDS, Ease::Linear)
      .After(ENTRY_DELAY_SECONDS);
}

// The current speed is kept, so the change starts from there. A callback still waiting from an
// earlier Spin is replaced without being called.
void Pinwheel::Spin(float target, float startVelocity, float newDrag, Callback<> speedReached) {
  targetSpeed = target;
  velocity = startVelocity;
  drag = newDrag;
  speedReachedCallback = std::move(speedReached);
}

void Pinwheel::Update() {
  const float step = Object()->StepSeconds();
  speed += velocity * step;
  // The pull grows with the distance to the target. The drag then keeps a part of the velocity:
  // with a drag of 10 and a step of 0.02 seconds, 0.8 of it is left.
  velocity += (targetSpeed - speed) * springK * step;
  // In a long frame the drag would throw it back, and ever further.
  velocity *= std::max(1 - drag * step, 0.f);
  speed = std::clamp(speed, minSpeed, maxSpeed);
  Object()->TurnOnOwnAxes({0, 0, speed * step});

  // The target is clamped as the speed is; otherwise a target of 200 with a maximum of 80 would
  // never be reached. The callback is taken out before it is scheduled, so it runs once, in the
  // next frame, and may itself call Spin with a new one.
  if (speedReachedCallback &&
      std::abs(speed - std::clamp(targetSpeed, minSpeed, maxSpeed)) <= SPEED_THRESHOLD)
    StartTask(After(NextFrame(), std::exchange(speedReachedCallback, {})));
}

void LegacyPinwheel::Describe(ClassTable& table) {
  Pinwheel::Describe(table);
  table.Fields<&LegacyPinwheel::starburstStartColor, &LegacyPinwheel::starburstEndColor,
               &LegacyPinwheel::starBurstSize, &LegacyPinwheel::numStarbursts>();
}

void LegacyPinwheel::Build() {
  for (int i = 0; i < numStarbursts; ++i) {
    const Ref<SceneObject> ray = Attach("Prefabs/Transitions/Menu/StarburstSingle", Object());
    if (!ray) return;
    // The rays are spread evenly: 8 of them stand 45 degrees apart, the fourth at 135. With a
    // count of 0 the loop isn't entered, so nothing is divided by it.
    ray->SetLocalAngles({0, 0, float(i * (360 / numStarbursts))});
    ray->SetLocalScale({starBurstSize.x, starBurstSize.y, 1});
    if (const Ref<GradientController> gradient = ray->Get<GradientController>())
      gradient->SetGradient(GradientController::Direction::TopToBottom, starburstStartColor,
                            starburstEndColor);
  }
}

}  // namespace Velmora
