/*
 * Two components that move their object from code, frame by frame. ObjectControlMovementLinear
 * runs one task from OnEnable that awaits a tween for each leg and then a pause, and OnDisable
 * ends both task and tween. Coas splits its work: Update moves the object along `carrot`, a
 * velocity in the object's own axes, while tasks decide the heading and rewrite `carrot`. A push
 * takes over from the turning task and hands back to it at its end.
 */
#include "game/fx/motion/Movers.h"

#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/fx/Rhythms.h"

namespace Velmora {

void ObjectControlMovementLinear::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = ObjectControlMovementLinear;
  table.Fields<&This::startDelay, &This::targetLocation1, &This::targetLocation2, &This::targetLocation3,
               &This::targetLocation4, &This::targetLocation5, &This::movementDuration1,
               &This::movementDuration2, &This::movementDuration3, &This::movementDuration4,
               &This::movementDuration5, &This::timeBetweenMovement1, &This::timeBetweenMovement2,
               &This::timeBetweenMovement3, &This::timeBetweenMovement4, &This::timeBetweenLoops, &This::loop,
               &This::resetLocationOnDisable, &This::ignorePause>();
}

void ObjectControlMovementLinear::Awake() {
  Component::Awake();
  startLocationHolder = Object()->LocalPosition();
}

void ObjectControlMovementLinear::OnEnable() {
  Component::OnEnable();
  StartTask(coMove());
}

void ObjectControlMovementLinear::OnDisable() {
  Component::OnDisable();
  // The task goes first, so that it can't begin another leg; the tween is held separately and has
  // to be stopped before the position is put back.
  StopAllTasks();
  move.Stop();
  if (resetLocationOnDisable) Object()->SetWorldPosition(startLocationHolder);
}

FrameTask ObjectControlMovementLinear::coMove() {
  // The legs are copied when the task's body begins, so a changed target or duration counts from
  // the next enabling, while `loop` and `ignorePause` are read afresh as it runs.
  const std::tuple<Vector3, float, float> legs[] = {
      {targetLocation1, movementDuration1, timeBetweenMovement1},
      {targetLocation2, movementDuration2, timeBetweenMovement2},
      {targetLocation3, movementDuration3, timeBetweenMovement3},
      {targetLocation4, movementDuration4, timeBetweenMovement4},
      {targetLocation5, movementDuration5, timeBetweenLoops},
  };
  co_await RealSeconds(startDelay);
  Object()->SetWorldPosition(startLocationHolder);
  do {
    for (const auto& [target, seconds, pauseSeconds] : legs) {
      move = MoveWorldTo(Object(), target, seconds, Ease::Linear);
      co_await (ignorePause ? move.OnRealTime() : move);
      // The fifth leg's pause is `timeBetweenLoops`, which is waited for even when no further
      // round follows. A new round heads from the fifth place straight to the first, not back to
      // the start.
      co_await SecondsOf(Object(), pauseSeconds);
    }
  } while (loop);
}

void Coas::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = Coas;
  table.Fields<&This::speed, &This::backingUpSpeed, &This::minRotation, &This::maxRotation,
               &This::minRotationDuration, &This::maxRotationDuration, &This::bumperWaitTime,
               &This::backingUpTime, &This::BounceLeftOrRightOnCollision>();
  table.Operations<&This::PushDirection>();
}

void Coas::OnEnable() {
  Component::OnEnable();
  // A push left over from before would go on to overwrite `carrot`, so it ends before the forward
  // speed is set.
  pushed.Stop();
  carrot = {0, speed};
  ReplaceTask(turning, coTurn());
}

void Coas::Update() {
  // The step is capped at one second, so a long hitch can't throw the object far: at speed 10, a
  // step of 0.02 moves it 0.2 units and one of 3 seconds only 10.
  Object()->SetWorldPosition(Object()->ToWorld(carrot * std::min(1.f, World::Get().clock.realStep)));
}

void Coas::PushDirection() { ReplaceTask(pushed, coBePushed()); }

FrameTask Coas::coTurn() {
  for (;;) {
    const float seconds = The<Random>().Float(minRotationDuration, maxRotationDuration);
    const Rotation from = Object()->WorldRotation(),
                   to = Rotation::FromAngles(AnyBetween(minRotation, maxRotation));
    for (float time = 0; time < seconds; time += World::Get().clock.realStep) {
      // Time runs on while the component is inactive; only the turning is left out.
      if (IsActive()) Object()->SetWorldRotation(Nlerp(from, to, SmoothStep(time / seconds)));
      co_await NextFrame();
    }
    // Without this wait, a duration of 0 would skip the inner loop and spin here forever within
    // one frame.
    co_await NextFrame();
  }
}

FrameTask Coas::coBePushed() {
  const auto eitherSide = [] { return The<Random>().Chance(0.5f) ? 1.f : -1.f; };
  // The heading is held through the swerve and the wait. At speed 10 the swerve is (±15, 10) for
  // one frame; backing up at 10 is then (±5, -10), with its side drawn anew.
  turning.Stop();
  carrot = {1.5f * speed * eitherSide(), speed};
  co_await NextFrame();
  carrot = {};
  co_await RealSeconds(bumperWaitTime);
  ReplaceTask(turning, coTurn());
  carrot = {BounceLeftOrRightOnCollision ? backingUpSpeed / 2 * eitherSide() : 0, -backingUpSpeed};
  co_await SecondsOf(Object(), backingUpTime);
  carrot = {0, speed};
  ReplaceTask(turning, coTurn());
}

}  // namespace Velmora
