/*
 * Spawners that send out copies of template objects for as long as they are enabled. The base
 * class starts the virtual `coSpawn` in OnEnable; each version first awaits `coDelay` and then
 * calls `Spawn`, which copies, moves, fades and times one object. ObjectSpawner spreads its copies
 * by a rate, ObjectSpawnerBurst sends them in groups through tasks of their own. `timeIncrement`
 * is shared by the delay and the steady spawner, and keeps its remainder between them.
 */
#include "game/fx/motion/ObjectSpawners.h"

#include "engine/draw/meshes/Trail.h"
#include "engine/motion/Body.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/fx/Rhythms.h"
#include "game/fx/colour/Tint.h"
#include "game/fx/motion/MotionScripts.h"

namespace Velmora {

namespace {

/// For what its particles and trails still have on their way.
constexpr float AFTERLIFE_SECONDS = 0.5f;
// Holds for each burst by itself, not for a whole round.
constexpr int MOST_IN_A_BURST = 1000;

}  // namespace

void ObjectSpawnerBase::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = ObjectSpawnerBase;
  table.Fields<&This::objectsToSpawn, &This::particleSystemsAttachedToObjects, &This::spawnDelay,
               &This::systemDuration, &This::loop, &This::shape, &This::minSize, &This::maxSize,
               &This::minLifeTime, &This::maxLifeTime, &This::fadeInTime, &This::fadeOutTime,
               &This::minStartRotation, &This::maxStartRotation, &This::minDirectionVelocity,
               &This::maxDirectionVelocity, &This::minRotationVelocity, &This::maxRotationVelocity,
               &This::minDragAmount, &This::maxDragAmount, &This::useGravity>();
}

void ObjectSpawnerBase::OnEnable() {
  Component::OnEnable();
  StartTask(coSpawn());
}

void ObjectSpawnerBase::OnDisable() {
  Component::OnDisable();
  // This ends the spawning task together with bursts still waiting for their moment.
  // `timeIncrement` isn't reset, so what it holds counts towards the delay after the next
  // enabling.
  StopAllTasks();
}

FrameTask ObjectSpawnerBase::coDelay() {
  while ((timeIncrement += World::Get().clock.realStep) < spawnDelay) co_await NextFrame();
  // Only the delay is taken off, so the overshoot isn't lost: with a delay of 1 and a sum of 1.02,
  // 0.02 goes towards the first interval.
  timeIncrement -= spawnDelay;
}

// Size and lifetime are drawn once and used throughout: the size for scale and trails, the
// lifetime for the fade-out and the timer.
void ObjectSpawnerBase::Spawn() {
  if (objectsToSpawn.empty()) return;
  Random& random = The<Random>();
  const Ref<SceneObject> spawned =
      Copy(objectsToSpawn[random.Whole(int(objectsToSpawn.size()))],
           {.parent = Object(),
            .position = AnyBetween(-shape, shape),
            .rotation = Rotation::FromAngles(AnyBetween(minStartRotation, maxStartRotation))});
  if (!spawned) return;
  const float size = random.Float(minSize, maxSize), lifeSeconds = random.Float(minLifeTime, maxLifeTime);
  spawned->SetLocalScale(size);
  spawned->SetActive(true);
  // These copies are hung below the new object before its trails and renderers are gathered, so
  // they are widened and faded along with it.
  for (const Ref<SceneObject>& particles : particleSystemsAttachedToObjects) {
    if (particles) Copy(particles, {.parent = spawned, .position = Vector3()})->SetActive(true);
  }

  const Ref<Body> body = spawned->GetOrAdd<Body>();
  body->velocity = AnyBetween(minDirectionVelocity, maxDirectionVelocity);
  body->angularVelocity = AnyBetween(minRotationVelocity, maxRotationVelocity);
  body->drag = random.Float(minDragAmount, maxDragAmount);
  body->useGravity = useGravity;

  // Trail widths are multiplied separately from the object's scale: at size 2, a start width of
  // 0.1 becomes 0.2.
  for (const Ref<Trail>& trail : spawned->AllBelow<Trail>())
    trail->startWidth *= size, trail->endWidth *= size;
  for (const Ref<Renderer>& renderer : spawned->AllBelow<Renderer>()) {
    if (fadeInTime > 0) {
      // The full colour has to be read before the renderer is cleared, as it is the goal of the
      // fade-in.
      const Color full = Tint::Of(renderer);
      Tint::Set(renderer, Color::Clear());
      Tint::To(renderer, full, fadeInTime).OnRealTime();
    }
    // The fade-out is set to end with the lifetime: for 3 seconds of life and 1 of fading it
    // begins after 2. When fading takes longer than the life, it begins at once.
    if (fadeOutTime > 0)
      Tint::To(renderer, Color::Clear(), fadeOutTime).After(std::max(0.f, lifeSeconds - fadeOutTime));
  }
  // A lifetime of 3 gives a timer of 3.5 seconds; a negative one counts as 0.
  spawned->GetOrAdd<ObjectDestroyTimer>()->LifeTime = std::max(0.f, lifeSeconds) + AFTERLIFE_SECONDS;
}

void ObjectSpawner::Describe(ClassTable& table) {
  ObjectSpawnerBase::Describe(table);
  table.Fields<&ObjectSpawner::rate>();
}

FrameTask ObjectSpawner::coSpawn() {
  co_await coDelay();
  for (float time = 0; loop || time < systemDuration; co_await NextFrame()) {
    // Worked out in each frame, so a new rate takes effect at once.
    const float step = World::Get().clock.realStep, interval = 1 / rate;
    time += step;
    timeIncrement += step;
    // `continue` still passes through the loop's wait for the next frame. At a rate of 4 and steps
    // of 0.1, the sum reaches 0.3 in the third frame, one object is sent and 0.05 stays for the
    // next.
    if (timeIncrement < interval) continue;
    timeIncrement -= interval;
    Spawn();
  }
}

void ObjectSpawnerBurst::Describe(ClassTable& table) {
  ObjectSpawnerBase::Describe(table);
  using This = ObjectSpawnerBurst;
  table.Fields<&This::burstAmount01, &This::burstAmount02, &This::burstAmount03, &This::burstAmount04,
               &This::burstAmount05, &This::burstActivationTime01, &This::burstActivationTime02,
               &This::burstActivationTime03, &This::burstActivationTime04, &This::burstActivationTime05>();
}

FrameTask ObjectSpawnerBurst::coSpawn() {
  const std::pair<int, float> bursts[] = {{burstAmount01, burstActivationTime01},
                                          {burstAmount02, burstActivationTime02},
                                          {burstAmount03, burstActivationTime03},
                                          {burstAmount04, burstActivationTime04},
                                          {burstAmount05, burstActivationTime05}};
  // The count serves as a length from the front: amounts of 5, 0 and 3 give 2, so the first two
  // entries are taken and the 3 is never sent.
  const auto used = std::ranges::count_if(bursts, [](const auto& burst) { return burst.first > 0; });
  co_await coDelay();
  // A round without length would let the loop below start bursts over and over with no time
  // passing between.
  if (systemDuration <= 0) co_return KQLog::Log("System Duration must be greater that zero (0)");
  do {
    for (const auto& [amount, atSeconds] : std::span(bursts, used)) {
      // Each burst is timed from the start of its round, not from the burst before it. One set
      // later than the round's end is left out.
      if (atSeconds <= systemDuration) StartTask(coBurst(amount, atSeconds));
    }
    co_await SecondsOf(Object(), systemDuration);
  } while (loop);
}

FrameTask ObjectSpawnerBurst::coBurst(int amount, float afterSeconds) {
  co_await RealSeconds(afterSeconds);
  for (int i = 0; i < std::min(amount, MOST_IN_A_BURST); ++i) Spawn();
}

}  // namespace Velmora
