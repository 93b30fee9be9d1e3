#pragma once
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

namespace Velmora {

class DateTime;

/// What drawing aims at.
constexpr int FRAMES_PER_SECOND = 60;

/// The clocks of a running game. They move once, at the start of a frame, and only forward.
struct Clock {
  /// Lengths of frames never add up exactly: what is due within so short a time is due, or 0.3 s would end a
  /// frame late.
  static constexpr double SLACK_SECONDS = 0.0005;

  /// Which frame it is; 0 before the first.
  std::int64_t frame = 0;
  /// Seconds of play; they stand still while `scale` is 0.
  double gameTime = 0;
  float gameStep = 0;
  float scale = 1;
  /// Seconds since the start that pass whatever the game does.
  double realTime = 0;
  float realStep = 0;
  /// Seconds that passed without being played: the device slept, or a frame took too long.
  double skippedTime = 0;
  /// Runs with the clocks outside, whatever the player does to the device's.
  double SteadyTime() const { return realTime + skippedTime; }
  /// What `UtcNow` tells, in steps of 100 ns since the start of year 1.
  std::int64_t deviceTicks = 0;
};

/// The parts of a frame, in their order.
enum class Phase {
  Input,       ///< touches, keys and answers from outside are taken in
  Start,       ///< components new since the last frame start
  Update,      ///< components' own step
  Tweens,      ///< values on their way move
  Tasks,       ///< frame tasks go on, in the order in which they were started
  LateUpdate,  ///< components' step after everybody else's
  Draw,
  EndOfFrame,  ///< frame tasks that wait for the end of the frame
  Cleanup,     ///< what was destroyed in this frame is taken down
  Ending,      ///< only once: the World ends, and everything in it is still there
};

/// What a World makes when it is first asked for its T; some classes need to be made in another form.
template <class T>
struct MadeAs {
  using Type = T;
};

/// One running game. Everything of which a game has exactly one lives in it and ends with it, so that tests
/// don't see each other: `The<Scene>()`, `The<Touches>()`, `The<KeyValueStore>()`.
class World {
 public:
  World();
  ~World();
  World(const World&) = delete;
  World& operator=(const World&) = delete;

  /// The running one; the youngest, if there are several.
  static World& Get();
  static bool Exists() { return current != nullptr; }

  Clock clock;
  /// Where `clock.deviceTicks` comes from; the system's clock unless set.
  std::function<std::int64_t()> deviceClock;
  /// Plays one frame that lasts so many real seconds.
  void Frame(float seconds);
  /// Asks whoever plays the frames to play no more and end the World.
  void Quit() { quits = true; }
  bool Quits() const { return quits; }
  /// Takes down what plays in it, once; its end does that, too. For owners whose handlers need what ends
  /// before the World does.
  void Close();
  /// Called in every frame from now on, after what was added to the phase before.
  void At(Phase phase, std::function<void()> work);

  /// This World's own T, made at the first call. A T made by another constructor, or a subclass, is put in
  /// first by `Provide`. They end in the opposite order of their making.
  template <class T>
  T& The();
  template <class T>
  T& Provide(std::unique_ptr<T> value);
  template <class T>
  bool Has() const;

 private:
  struct Slot {
    void* value = nullptr;
    std::function<void()> end;
  };
  template <class T>
  static std::size_t IndexOf();
  static std::size_t NextIndex();
  void* Find(std::size_t index) const { return index < slots.size() ? slots[index].value : nullptr; }
  void Put(std::size_t index, void* value, std::function<void()> end);
  void Run(Phase phase);

  static World* current;
  World* const outer;
  bool quits = false;
  bool closed = false;
  bool ended = false;
  std::vector<Slot> slots;
  std::vector<std::size_t> order;
  std::vector<std::deque<std::function<void()>>> phases;
};

/// The running World's own T.
template <class T>
T& The() {
  return World::Get().The<T>();
}

// Short for the running World's clocks.
inline double GameTime() { return World::Get().clock.gameTime; }
inline double RealTime() { return World::Get().clock.realTime; }

/// The device's date and time in UTC, by the running World's clock. May jump when the player sets it.
DateTime UtcNow();

template <class T>
std::size_t World::IndexOf() {
  static const std::size_t index = NextIndex();
  return index;
}

template <class T>
T& World::The() {
  const std::size_t index = IndexOf<T>();
  if (void* found = Find(index)) return *static_cast<T*>(found);
  using Made = typename MadeAs<T>::Type;
  if constexpr (std::is_default_constructible_v<Made>) {
    return Provide<T>(std::make_unique<Made>());
  } else {
    throw std::logic_error(std::string("The World was given no such thing: ") + __PRETTY_FUNCTION__);
  }
}

template <class T>
T& World::Provide(std::unique_ptr<T> value) {
  T* held = value.get();
  Put(IndexOf<T>(), held, [value = std::shared_ptr<T>(std::move(value))]() mutable { value.reset(); });
  return *held;
}

template <class T>
bool World::Has() const {
  return Find(IndexOf<T>()) != nullptr;
}

}  // namespace Velmora
