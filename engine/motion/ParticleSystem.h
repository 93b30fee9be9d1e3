#pragma once
#include <vector>

#include "engine/draw/Renderer.h"
#include "engine/motion/Between.h"

namespace Velmora {

/// One of many small pictures on their way.
struct Particle {
  /// In the world, or in the system's own space.
  Vector3 position, velocity;
  /// In seconds; at 0 it is gone.
  float remainingLifetime = 1, startLifetime = 1;
  /// Width in units, before `sizeOverLife`.
  float size = 10;
  /// In degrees, and degrees a second.
  float rotation = 0, turning = 0;
  Color color;
  /// Which of the system's `sprites` it starts with.
  int picture = 0;
};

/// So many particles at once, so many seconds after their system has begun.
struct ParticleBurst {
  static void Describe(ClassTable& table);
  float time = 0;
  int count = 10;
};

/// Sends out particles: sparks, coins, confetti. Playing, stopping, clearing and running ahead include the
/// systems below it, for an effect is often made of several.
class ParticleSystem : public Renderer {
 public:
  ParticleSystem() { facesCameras = true; }
  static void Describe(ClassTable& table);

  /// What a particle looks like.
  std::shared_ptr<SpriteCollection> collection;
  std::string sprite;
  /// Instead: each takes one of these by chance, and runs on through them at `picturesPerSecond`.
  std::vector<std::string> sprites;
  float picturesPerSecond = 0;
  /// Above 0 it points where it flies, longer by its way of so many seconds: streaks.
  float stretch = 0;

  // How long it sends out, and how much.
  float duration = 5;
  bool loop = true;
  bool playOnAwake = true;
  Between<float> startDelay;
  /// Particles a second.
  Between<float> emissionRate = 10;
  std::vector<ParticleBurst> bursts;
  /// Switched off, no more come; those on their way live on.
  bool emission = true;
  int maxCount = 1000;

  // How a particle starts.
  Between<float> startLifetime = 1, startSize = 10, startSpeed = 100, startRotation, turning;
  Between<Color> startColor = Color();
  /// They appear anywhere in a box of this size around the object.
  Vector3 area;
  /// In degrees in the object's own plane: 0 is right, 90 up. `spread` is the whole angle around it.
  float direction = 90, spread = 360;
  /// They appear so far out in their direction: on a ring. With a speed below 0 they fly inwards.
  Between<float> radius;

  // What becomes of it.
  /// Units a second that they fall faster every second.
  float gravity = 0;
  /// The part of its speed that a particle loses in a second.
  float drag = 0;
  /// Evenly spread over the life, from its start to its end; multiplied with what it started with.
  std::vector<float> sizeOverLife;
  std::vector<Color> colorOverLife;

  /// Particles stay where they are when the object moves on.
  bool inWorld = false;
  /// Goes on while the game is paused.
  bool onRealTime = false;
  /// The same number gives the same particles each time it plays; 0 gives others each time.
  std::uint32_t seed = 0;

  /// What flies now. Others may read and change it; what is written here is what flies.
  std::vector<Particle> particles;

  /// From the start, or on from where it was paused.
  void Play();
  void Pause();
  /// No more come; those on their way live on.
  void Stop();
  /// Takes away what flies.
  void Clear();
  /// Lets so much time pass at once; starts it if need be.
  void Simulate(float seconds);
  /// Only from this one system.
  void Emit(int count);

  bool IsPlaying() const { return state == State::Playing; }
  bool IsPaused() const { return state == State::Paused; }
  bool IsStopped() const { return state == State::Stopped; }
  /// Seconds since it began to play; starts anew with each loop.
  float PlaybackTime() const { return std::max(time, 0.0f); }

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;
  Bounds LocalBounds() override;

 protected:
  void AddTo(DrawQueue& queue, DrawItem item) override;
  void FaceCamera(Ref<Camera> camera) override;

 private:
  enum class State { Stopped, Playing, Paused };

  void Begin();
  void Step(float seconds);
  int CountDue(float seconds);
  void EmitDuring(int count, float seconds);
  void Move(Particle& particle, float seconds) const;
  Texture* LayOutPictures();
  float Random();
  template <class T>
  T Pick(const Between<T>& range) {
    return range.low == range.high ? range.low : Lerp(range.low, range.high, Random());
  }
  std::vector<Ref<ParticleSystem>> WithBelow() const;

  State state = State::Stopped;
  /// Below 0 while it waits for its delay.
  float time = 0;
  float due = 0;
  /// Where the object was when it last sent out.
  Vector3 before;
  std::uint32_t random = 1;

  /// Each picture with a width of 1, and all particles as they are drawn around `middle`.
  std::vector<Mesh> pictures;
  Mesh all;
  Placement middle;
};

}  // namespace Velmora
