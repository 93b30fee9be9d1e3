/*
 * Simulates particles and builds the mesh that shows them. Update hands the time of a frame to
 * Step, which moves what flies, drops what has died, asks CountDue how many are to come and lets
 * EmitDuring spread their births over the step. For drawing, AddTo lays out the pictures and
 * queues one mesh for the whole system; FaceCamera then fills that mesh for a camera and relies on
 * what AddTo prepared. Each system keeps its own state, clock and random numbers, while Play,
 * Pause, Stop and Clear reach those below it too.
 */
#include "engine/motion/ParticleSystem.h"

#include "engine/draw/Camera.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"

namespace Velmora {

namespace {

/// Running ahead takes steps as short as frames.
constexpr float LONGEST_STEP = 1.0f / 30;
/// In loops without a duration, and bursts in them.
constexpr float SHORTEST_DURATION = 0.01f;

/// Counts the systems that began to play, so that each gets other particles and a test always the same.
struct ParticleSeeds {
  std::uint32_t last = 0;
};

/// The value of a curve whose points are evenly spread over the life.
template <class T>
T OverLife(const std::vector<T>& points, T none, float part) {
  if (points.empty()) return none;
  // With three points and part 0.75 the place is 1.5: halfway between the second and the third.
  const float place = std::clamp(part, 0.0f, 1.0f) * float(points.size() - 1);
  const auto index = static_cast<std::size_t>(place);
  // At the end of the life, or with a single point, there is no next point to blend with.
  if (index + 1 >= points.size()) return points.back();
  return Lerp(points[index], points[index + 1], place - float(index));
}

}  // namespace

void ParticleSystem::Describe(ClassTable& table) {
  Renderer::Describe(table);
  table.Fields<&ParticleSystem::collection, &ParticleSystem::sprite, &ParticleSystem::duration,
               &ParticleSystem::loop, &ParticleSystem::playOnAwake, &ParticleSystem::startDelay,
               &ParticleSystem::emissionRate, &ParticleSystem::bursts, &ParticleSystem::emission,
               &ParticleSystem::maxCount, &ParticleSystem::startLifetime, &ParticleSystem::startSize,
               &ParticleSystem::startSpeed, &ParticleSystem::startRotation, &ParticleSystem::turning,
               &ParticleSystem::startColor, &ParticleSystem::area, &ParticleSystem::direction,
               &ParticleSystem::spread, &ParticleSystem::gravity, &ParticleSystem::drag,
               &ParticleSystem::sizeOverLife, &ParticleSystem::colorOverLife, &ParticleSystem::inWorld,
               &ParticleSystem::onRealTime, &ParticleSystem::seed, &ParticleSystem::sprites,
               &ParticleSystem::picturesPerSecond, &ParticleSystem::stretch, &ParticleSystem::radius>();
  table.Operations<&ParticleSystem::Play, &ParticleSystem::Stop, &ParticleSystem::Clear,
                   &ParticleSystem::Emit>();
}

void ParticleBurst::Describe(ClassTable& table) {
  table.Fields<&ParticleBurst::time, &ParticleBurst::count>();
}

std::vector<Ref<ParticleSystem>> ParticleSystem::WithBelow() const {
  return Object()->AllBelow<ParticleSystem>(Inactive::Include);
}

void ParticleSystem::Play() {
  if (IsPlaying()) return;  // or what already ended below it would begin again
  for (const auto& system : WithBelow()) system->Begin();
}
void ParticleSystem::Pause() {
  for (const auto& system : WithBelow()) {
    if (system->IsPlaying()) system->state = State::Paused;
  }
}
void ParticleSystem::Stop() {
  for (const auto& system : WithBelow()) system->state = State::Stopped;
}
void ParticleSystem::Clear() {
  for (const auto& system : WithBelow()) system->particles.clear();
}

void ParticleSystem::Simulate(float seconds) {
  Play();
  for (const auto& system : WithBelow()) {
    // Gravity and drag are applied once a step, so one long step would lead elsewhere than frames
    // do. 0.05 s becomes steps of 0.033 and 0.017.
    for (float left = seconds; left > 0; left -= LONGEST_STEP) system->Step(std::min(left, LONGEST_STEP));
  }
}

// Over 0 seconds the new ones have not aged or flown yet. The state is not asked, so a stopped
// system can send out too, but `maxCount` still holds.
void ParticleSystem::Emit(int count) { EmitDuring(count, 0); }

void ParticleSystem::Begin() {
  // A paused system keeps its time, its fraction due and its random numbers, and simply goes on.
  if (state == State::Stopped) {
    // The product drives neighbouring seeds far apart, and the last bit keeps the number from
    // being 0, at which Random would stay for good. It is set before the first Pick, so that the
    // delay follows from the seed as well.
    random = (seed ? seed : ++The<ParticleSeeds>().last) * 2654435761u | 1;
    // A delay of 2 starts the clock at -2; nothing is due until it passes 0.
    time = -Pick(startDelay);
    due = 0;
    // Otherwise the first particles in the world would be strewn along the way from where it last
    // sent out.
    before = Object()->WorldPosition();
  }
  state = State::Playing;
}

void ParticleSystem::OnEnable() {
  if (playOnAwake) Begin();
}

void ParticleSystem::OnDisable() {
  state = State::Stopped;
  particles.clear();
}

void ParticleSystem::Update() {
  const Clock& clock = World::Get().clock;
  // A stopped system steps on as well, so that what still flies can finish; only a pause freezes
  // it.
  if (state != State::Paused) Step(onRealTime ? clock.realStep : Object()->StepSeconds());
}

void ParticleSystem::Step(float seconds) {
  if (seconds <= 0) return;
  // The old ones move before new ones come, as EmitDuring gives each new one its own share of this
  // step.
  for (Particle& particle : particles) Move(particle, seconds);
  std::erase_if(particles, [](const Particle& particle) { return particle.remainingLifetime <= 0; });
  if (state != State::Playing) return;
  const int count = CountDue(seconds);
  // Called with 0 too: it also notes where the object is now, so that switching emission on again
  // leaves no trail from the old place.
  EmitDuring(emission ? count : 0, seconds);
  // Without a loop it counts as playing until its last particle is gone.
  if (!loop && time >= duration && particles.empty()) state = State::Stopped;
}

/// Moves the system's own time on, and answers how many particles fall into the step.
int ParticleSystem::CountDue(float seconds) {
  int count = 0;
  const float from = time, length = std::max(duration, SHORTEST_DURATION);
  time += seconds;
  // The part of the step after the delay and, without a loop, before the end. From -0.02 to 0.03
  // only 0.03 s count.
  const float active = std::min(time, loop ? time : duration) - std::max(from, 0.0f);
  // Fractions are carried from step to step: at 10 a second and 60 frames a second, one comes
  // about every sixth frame.
  if (active > 0) due += Pick(emissionRate) * active;
  // A burst at 0 belongs to the step that leaves 0 behind.
  const auto countBursts = [&](float first, float end) {
    for (const ParticleBurst& burst : bursts) {
      if (burst.time >= first && burst.time < end) count += burst.count;
    }
  };
  countBursts(from, time);
  // A step across the end wraps round: with a duration of 5, 5.02 becomes 0.02 and the bursts
  // before 0.02 count again. `length` is never 0, or this would not end.
  while (loop && time >= length) {
    time -= length;
    countBursts(0, time);
  }
  const int whole = static_cast<int>(due);
  due -= float(whole);
  return count + whole;
}

/// Particles that came during the last so many seconds have flown a part of them, from where the object was
/// then.
void ParticleSystem::EmitDuring(int count, float seconds) {
  // Below 0 when others have put in more than `maxCount`; then the loop below does not run.
  count = std::min(count, maxCount - static_cast<int>(particles.size()));
  const Placement& place = Object()->World();
  // Points from where the object is now back to where it last sent out, and notes the new place
  // for the next time.
  const Vector3 wayBack = std::exchange(before, place.origin) - place.origin;
  for (int i = 0; i < count; ++i) {
    // The part of the step it has already lived: 0, 0.25, 0.5 and 0.75 for four particles.
    const float age = float(i) / float(count);
    Particle particle;
    // Each draw moves the random numbers on, so a change in the order of these picks changes what
    // a given seed looks like.
    particle.startLifetime = particle.remainingLifetime = Pick(startLifetime);
    particle.size = Pick(startSize);
    particle.color = Pick(startColor);
    particle.rotation = Pick(startRotation);
    particle.turning = Pick(turning);
    // A width of 0 draws no random number. Otherwise the result lies up to half the width to
    // either side.
    const auto aside = [this](float width) { return width ? (Random() - 0.5f) * width : 0; };
    particle.position = {aside(area.x), aside(area.y), aside(area.z)};
    const float angle = (direction + aside(spread)) * RADIANS, speed = Pick(startSpeed);
    const Vector3 outward(std::cos(angle), std::sin(angle));
    particle.velocity = outward * speed;
    particle.position += outward * Pick(radius);
    if (!sprites.empty()) particle.picture = int(Random() * float(sprites.size()));
    // Placed in the world once, here, with the object's scale in its size; from then on the object
    // no longer carries it.
    if (inWorld) {
      particle.position = place.Point(particle.position) + wayBack * age;
      particle.velocity = place.Direction(particle.velocity);
      particle.size *= place.right.Length();
    }
    Move(particle, seconds * age);
    particles.push_back(particle);
  }
}

// Speed changes before the place does. `y` is that of the space the particle lives in: the
// world's, or the object's own.
void ParticleSystem::Move(Particle& particle, float seconds) const {
  particle.remainingLifetime -= seconds;
  particle.velocity.y -= gravity * seconds;
  if (drag > 0) particle.velocity *= std::max(0.0f, 1 - drag * seconds);
  particle.position += particle.velocity * seconds;
  particle.rotation += particle.turning * seconds;
}

Bounds ParticleSystem::LocalBounds() {
  if (particles.empty()) return {};
  const Placement& place = Object()->World();
  // Inside out at first, so that the first particle sets both corners.
  Vector3 low(1e30f, 1e30f, 1e30f), high = -low;
  for (const Particle& particle : particles) {
    const Vector3 at = inWorld ? place.LocalPoint(particle.position) : particle.position;
    low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
  }
  return Bounds::Between(low, high);
}

/// Answers the sheet that they lie on; those on another than the first are left out.
Texture* ParticleSystem::LayOutPictures() {
  // A material's own texture goes before the names: if a collection is found for it, its first
  // sprite serves for all pictures.
  const auto own = material && material->texture ? CollectionOf(material->texture) : nullptr;
  Texture* sheet = nullptr;
  // One picture at least, for FaceCamera divides by their number.
  pictures.resize(std::max<std::size_t>(sprites.size(), 1));
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    pictures[i].Clear();
    const SpriteShape* shape = collection ? collection->Find(sprites.empty() ? sprite : sprites[i]) : nullptr;
    if (own) shape = &own->sprites[0];
    // One mesh is drawn with one texture, so a picture from another sheet stays empty and its
    // particles show nothing.
    if (!shape || (sheet && sheet != shape->sheet.get())) continue;
    sheet = shape->sheet.get();
    // Divided by its width, so that a particle's size is its width in units: 64 by 32 becomes 1 by
    // 0.5.
    AddSprite(pictures[i], *shape, {.scale = Vector2(1, 1) / shape->size.x});
  }
  return sheet;
}

void ParticleSystem::AddTo(DrawQueue& queue, DrawItem item) {
  if (particles.empty()) return;
  item.texture = LayOutPictures();
  // Only the place is taken, without turn or scale, as FaceCamera works both into the corners.
  middle.origin = Object()->WorldPosition();
  // The item only points to the mesh, which FaceCamera fills anew.
  item.mesh = &all;
  item.place = &middle;
  queue.Add(item);
}

void ParticleSystem::FaceCamera(Ref<Camera> camera) {
  const Ref<SceneObject> object = Object();
  if (!camera->Sees(object->layer) || pictures.empty()) return;
  const Placement& place = object->World();
  const View view = camera->Look();
  const float scale = inWorld ? 1 : place.right.Length();
  all.Clear();
  for (const Particle& particle : particles) {
    // One born in this step may have outlived its time already and is removed only in the next.
    // This also keeps a lifetime of 0 out of the division below.
    if (particle.remainingLifetime <= 0) continue;
    const float lived = 1 - particle.remainingLifetime / particle.startLifetime;
    const float size = particle.size * scale * OverLife(sizeOverLife, 1.0f, lived);
    const Ink ink = Ink::Of(particle.color * OverLife(colorOverLife, Color(), lived));
    // With stretch 0.1 a speed of 100 makes it 10 units longer.
    const Vector3 way = particle.velocity * (stretch * scale);
    const float angle = stretch > 0 ? std::atan2(way.y, way.x) : particle.rotation * RADIANS;
    const float along = std::cos(angle), across = std::sin(angle);
    const Vector3 right = (view.place.right * along + view.place.up * across) * (size + way.Length());
    const Vector3 up = (view.place.up * along - view.place.right * across) * size;
    const Vector3 at = (inWorld ? particle.position : place.Point(particle.position)) - middle.origin;
    // Starting with picture 1, at 10 a second, after 0.25 s it shows 1 + 2 = 3, which is picture 0
    // again when there are three.
    const int shown = particle.picture + int(lived * particle.startLifetime * picturesPerSecond);
    for (Corner corner : pictures[std::size_t(shown) % pictures.size()].corners) {
      corner.position = at + right * corner.position.x + up * corner.position.y;
      corner.ink = ink;
      all.corners.push_back(corner);
    }
  }
}

/// 0 up to 1.
float ParticleSystem::Random() {
  random ^= random << 13;
  random ^= random >> 17;
  random ^= random << 5;
  // The upper 24 bits fit a float exactly, so the result never rounds up to 1 and can pick an
  // index.
  return float(random >> 8) / float(1 << 24);
}

}  // namespace Velmora
