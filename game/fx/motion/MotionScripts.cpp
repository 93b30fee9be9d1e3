/*
 * Animates objects by their scale, place and rotation. `PopIn` and `AutoSlideToZero` set up tweens
 * once and are done, while the pulsing, twinkling and ring scripts set their objects anew in each
 * `Update`. The star draws its delay and hiding time by chance in `Start`, and its `Update` relies
 * on both.
 */
#include "game/fx/motion/MotionScripts.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/fx/Rhythms.h"

namespace Velmora {

void PopIn::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PopIn::additionalScale, &PopIn::timeMult>();
}

void PopIn::Awake() {
  Component::Awake();
  // Keeps the object's size as it is, and the divisions below from a zero.
  if (timeMult <= 0) return;
  // Must be read before the scale is set to zero, or the size to grow to would be lost.
  const Vector3 full = Object()->LocalScale();
  Object()->SetLocalScale(0);
  // With the defaults it grows to 1.2 times its size in about 0.36 seconds and settles in 0.07.
  InSequence({ScaleTo(Object(), full * (1 + additionalScale), 1 / timeMult, Ease::Linear),
              ScaleTo(Object(), full, additionalScale / timeMult, Ease::Linear)});
}

void PingPongSize::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = PingPongSize;
  table.Fields<&This::period, &This::size, &This::minSize, &This::timeIndependent>();
}

void PingPongSize::Update() {
  time += timeIndependent ? UnscaledStep(Object()) : Object()->StepSeconds();
  // With size 0.4 and period 3 the scale climbs from 0.5 to 0.9 in 1.2 seconds, and takes as long
  // back.
  const float scale = minSize + (period > 0 ? PingPong(time / period, size) : 0);
  Object()->SetLocalScale({scale, scale, 1});
}

void AutoSlideToZero::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&AutoSlideToZero::TimeToSlide, &AutoSlideToZero::Delay, &AutoSlideToZero::EaseMode>();
}

void AutoSlideToZero::Start() {
  Component::Start();
  MoveTo(Object(), {}, TimeToSlide, EaseMode).After(Delay);
}

void StarShiningScript::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = StarShiningScript;
  table.Fields<&This::FadeTime, &This::ShowingTime, &This::HidingTime, &This::DelayTime, &This::RotateSpeed,
               &This::SizeShrinkSpeed, &This::LifeTime, &This::LowestScale>();
}

void StarShiningScript::Start() {
  Component::Start();
  delay = The<Random>().Float(0, DelayTime);
  hiding = HidingTime * The<Random>().Float(1, 2);
}

void StarShiningScript::Update() {
  const float step = World::Get().clock.realStep;
  age += step;
  const float shone = age - delay;
  if (shone <= 0) return Object()->SetLocalScale(0);
  if (const ShineCycle cycle{FadeTime, ShowingTime, hiding}; cycle.Length() > 0) {
    // The floor comes before the shrinking, so the scale can still sink below `LowestScale`: a
    // shrink speed of 0.1 halves it after 5 seconds.
    Object()->SetLocalScale((1 - shone * SizeShrinkSpeed) * std::max(cycle.At(shone), LowestScale));
  }
  Object()->TurnOnOwnAxes({0, 0, -RotateSpeed * step});
  // The age includes the delay: a life of 5 seconds with a delay of 2 leaves 3 to shine.
  if (LifeTime > 0 && age > LifeTime) Destroy(Object());
}

void RingTest::Update() {
  float degrees = 0;
  for (const Ref<SceneObject>& child : Object()->Children()) {
    // The first child stands at 18 degrees, and twenty close the circle.
    const Rotation turn = Rotation::About(Vector3::Up(), degrees += 18);
    child->SetWorldPosition(turn * Vector3::Back() * 600);
    child->SetWorldRotation(turn);
  }
  Object()->SetLocalPosition({2537, 7192, 55});
}

}  // namespace Velmora
