/*
 * Moves a fixed pool of particles along a route that is read from the positions of the object's
 * children. OnEnable measures the route, turns the system's own emission off and fills the pool;
 * LateUpdate then ages each tracker, restarts ended ones when a revival is due, and writes the
 * living ones anew into the system's list. A place follows from the remaining lifetime and the
 * offset drawn at revival, so no error adds up from frame to frame. Children that move later are
 * not noticed until the next OnEnable.
 */
#include "game/fx/particles/ParticlePathFlow.h"

#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"

namespace Velmora {

void ParticlePathFlow::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ParticlePathFlow::emissionRate, &ParticlePathFlow::startPathWidth,
               &ParticlePathFlow::endPathWidth, &ParticlePathFlow::zPathWidthMultiplier,
               &ParticlePathFlow::minStartLifeTime, &ParticlePathFlow::maxStartLifeTime,
               &ParticlePathFlow::minStartRotation, &ParticlePathFlow::maxStartRotation,
               &ParticlePathFlow::smoothRoute>();
}

void ParticlePathFlow::OnEnable() {
  Component::OnEnable();
  points.clear();
  distances.clear();
  for (const Ref<SceneObject>& child : Object()->Children()) {
    // `points` still ends with the child before this one, so the order of the two pushes matters.
    // Children at x 0, 3 and 7 give the distances 0, 3 and 7.
    distances.push_back(
        points.empty() ? 0 : distances.back() + (child->LocalPosition() - points.back()).Length());
    points.push_back(child->LocalPosition());
  }
  // With fewer than two points the system stays empty, which also stops LateUpdate, so
  // RoutePosition is not asked about a route without length.
  system = points.size() < 2 ? nullptr : Object()->Get<ParticleSystem>();
  if (!system) return;
  smooth = Path::Smooth(points);
  system->emission = false;
  untilRevival = 1 / emissionRate;
  // The first round is not seen; it spreads them over the way.
  trackers.assign(std::size_t(std::max(system->maxCount, 0)), {});
  for (PathParticleTracker& tracker : trackers) {
    Revive(tracker);
    tracker.particle.size = 0;
  }
}

void ParticlePathFlow::LateUpdate() {
  if (!system) return;
  // Decided once for the whole frame: a revival restarts all that have ended, not one of them. At
  // a rate of 500 and steps of 0.016 seconds the countdown goes from 0.002 to -0.014, and each
  // later frame revives.
  const bool revives = untilRevival <= 0;
  const float seconds = Object()->StepSeconds();
  untilRevival += (revives ? 1 / emissionRate : 0) - seconds;
  system->particles.clear();
  for (PathParticleTracker& tracker : trackers) {
    if (revives && tracker.particle.remainingLifetime <= 0) Revive(tracker);
    tracker.particle.remainingLifetime -= seconds;
    // An ended tracker stays in the pool, but its particle is left out of the list until it is
    // revived.
    if (tracker.particle.remainingLifetime <= 0) continue;
    Place(tracker);
    system->particles.push_back(tracker.particle);
  }
}

void ParticlePathFlow::Revive(PathParticleTracker& tracker) const {
  Random& random = The<Random>();
  Particle& particle = tracker.particle;
  particle.startLifetime = particle.remainingLifetime = random.Float(minStartLifeTime, maxStartLifeTime);
  particle.rotation = random.Float(minStartRotation, maxStartRotation);
  particle.color = system->startColor.high;
  particle.size = system->startSize.high;
  tracker.distance = random.Float();
  tracker.rotation = random.Float(0, 360);
}

void ParticlePathFlow::Place(PathParticleTracker& tracker) const {
  Particle& particle = tracker.particle;
  // With 3 of 4 seconds left the progress is 0.25, which is 25 units along a route of 100.
  const float progress = 1 - particle.remainingLifetime / particle.startLifetime;
  const Vector3 onWay = RoutePosition(distances.back() * progress);
  // The direction comes from a second look 0.1 units further on. The velocity is given that
  // direction with length 1, not the real speed.
  const Vector3 ahead = particle.velocity =
      (RoutePosition(distances.back() * progress + 0.1f) - onWay).Normalized();
  // For a route along x this vector is (0, -1, 0) before the turn; the tracker's own angle then
  // spreads the particles all round the route.
  const Vector3 aside = Rotation::About(ahead, tracker.rotation) * Vector3(ahead.y, -ahead.x, ahead.z);
  particle.position = onWay + aside * (tracker.distance * Lerp(startPathWidth, endPathWidth, progress));
  particle.position.z *= zPathWidthMultiplier;
}

Vector3 ParticlePathFlow::RoutePosition(float distance) const {
  if (distance <= 0) return points.front();
  if (distance >= distances.back()) return points.back();
  // The two checks above keep `next` from 1 to the last index. The distance before it is truly
  // smaller, so the division below holds even where two children share a place. For distances 0, 3
  // and 7, a distance of 4 gives `next` 2 and `t` 0.25.
  const auto next =
      std::size_t(std::lower_bound(distances.begin(), distances.end(), distance) - distances.begin());
  const float t = (distance - distances[next - 1]) / (distances[next] - distances[next - 1]);
  if (!smoothRoute) return Lerp(points[next - 1], points[next], t);
  // The smooth path is asked by share of points, not by length: `next` 2 and `t` 0.25 among three
  // points give 1.25 / 2 = 0.625.
  return smooth->At((float(next - 1) + t) / float(points.size() - 1));
}

}  // namespace Velmora
