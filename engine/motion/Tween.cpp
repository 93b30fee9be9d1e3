/*
 * Moves values of objects over time. Functions such as MoveTo describe one Step, which StartStep
 * wraps in a TweenRecord and hands to Tweens, which moves its running records once a frame. A
 * Tween is a handle on a shared record, so After, Then or Pause change the tween itself and not a
 * copy. Join moves the steps and callbacks of several records into a new one and ends the old. A
 * step that begins takes its property away from tweens already under way; callbacks follow once
 * the values are written.
 */
#include "engine/motion/Tween.h"

#include "engine/draw/Renderer.h"
#include "engine/motion/Path.h"
#include "engine/world/Log.h"
#include "engine/world/World.h"

namespace Velmora {

namespace {

// One property on its way to one value. `start` counts from the beginning of the whole tween, so
// the steps of a sequence differ in it.
struct Step {
  TweenProperty property;
  TweenNumbers end;
  TweenWay way;
  Ease ease;
  double start, duration;
  /// Where the value is at a part of its way; straight from `from` to `end` when empty.
  std::function<TweenNumbers(float)> curve;
  TweenNumbers from = {};
  bool begun = false, over = false;

  // Reads the value only when the step's time has come, so that a step in a sequence sets out from
  // where the one before left it.
  void Begin() {
    begun = true;
    from = property.read();
    if (way == TweenWay::To) return;
    // From here on `end` is the goal itself: from 10 by 5 gives 15. A second call would add the
    // start again, hence `begun`.
    for (std::size_t i = 0; i < end.size(); ++i) end[i] += from[i];
  }
  void MoveTo(double time) {
    over = time + Clock::SLACK_SECONDS >= start + duration;
    // Writes the exact end rather than an eased value. As it comes before the division, a duration
    // of 0 goes straight to the end.
    if (over) return property.write(end);
    // Within the slack the time may still lie just before `start`; Eased answers 0 then.
    const float part = Eased(ease, float((time - start) / duration));
    if (curve) return property.write(curve(part));
    TweenNumbers now;
    for (std::size_t i = 0; i < now.size(); ++i) now[i] = Lerp(from[i], end[i], part);
    property.write(now);
  }
  // Whether all it moves lies inside what the other moves. 4 bytes at 100 are covered by 16 bytes
  // at 88, which end at 104, but not the other way round.
  bool IsCoveredBy(const TweenProperty& other) const {
    return property.target == other.target && property.place >= other.place &&
           property.place + property.size <= other.place + other.size;
  }
};

struct Mark {
  double at;
  std::function<void()> call;
};

}  // namespace

// What handles and Tweens share of one tween: its steps, its callbacks and how far it has come.
// Once it has left Running it never returns there.
struct TweenRecord {
  enum class State { Running, Complete, Stopped };

  std::vector<Step> steps;
  /// Callbacks in the order of their time.
  std::vector<Mark> marks;
  double elapsed = 0, duration = 0;
  /// The frame in which it was made; it moves from the next on.
  std::int64_t made = 0;
  State state = State::Running;
  bool realTime = false, paused = false;
  WaitList waiters;

  // Only the first end counts. The state is set before the waiters wake, so that they find it
  // final.
  void End(State how) {
    if (state != State::Running) return;
    state = how;
    waiters.Wake();
  }

  // One step on an object that runs on real time puts the whole tween on it.
  bool IsOnRealTime() const {
    return realTime || std::any_of(steps.begin(), steps.end(), [](const Step& step) {
             return step.property.object && step.property.object->IsOnRealTime();
           });
  }
  /// Whether something of it is still to come.
  bool HasWork() const {
    return std::any_of(steps.begin(), steps.end(),
                       [](const Step& step) { return !step.over && Lives::IsAlive(step.property.target); });
  }
  void AddMark(double at, std::function<void()> call) {
    // Behind those of the same time, so that callbacks for one moment run in the order they were
    // added.
    const auto place = std::upper_bound(marks.begin(), marks.end(), at,
                                        [](double time, const Mark& mark) { return time < mark.at; });
    marks.insert(place, {at, std::move(call)});
  }
  // Moves everything it has, callbacks included, so these keep their distance from the steps.
  void Delay(double seconds) {
    for (Step& step : steps) step.start += seconds;
    for (Mark& mark : marks) mark.at += seconds;
    duration += seconds;
  }
  // Takes over all of the other, shifted by `offset`. A part of 3 s at offset 2 ends at 5, and the
  // whole lasts at least that long. The other is left empty and stopped, so its handles no longer
  // move anything.
  void Absorb(TweenRecord& other, double offset) {
    other.Delay(offset);
    for (Step& step : other.steps) steps.push_back(std::move(step));
    for (Mark& mark : other.marks) AddMark(mark.at, std::move(mark.call));
    duration = std::max(duration, other.duration);
    realTime |= other.realTime;
    other.steps.clear();
    other.marks.clear();
    other.End(State::Stopped);
  }
  /// Another tween took over what this one moves.
  void LoseTo(const TweenRecord& later, const TweenProperty& property) {
    // A tween that has not begun loses nothing, as it will take the value itself when its turn
    // comes. One under way loses its later steps on that property too. Within the same tween only
    // begun steps give way, or the first step of a sequence would wipe out those after it.
    const bool underWay = !steps.empty() && steps.front().begun;
    for (Step& step : steps) {
      if (step.IsCoveredBy(property) && (&later == this ? step.begun : underWay)) step.over = true;
    }
  }
};

namespace {

/// Moves all tweens of the World, in the order of their making.
class Tweens {
 public:
  Tweens() {
    World::Get().At(Phase::Tweens, [this] { MoveAll(); });
  }

  // Its first step of time comes in the next frame; until then MoveAll only lets it begin, with 0
  // seconds.
  Tween Start(std::shared_ptr<TweenRecord> tween) {
    tween->made = World::Get().clock.frame;
    running.push_back(tween);
    return Tween(std::move(tween));
  }

  // Moves one tween on, whether by the frame or by its handle. Steps that are due begin if they
  // must and write their value; then the tween ends if nothing is left, and callbacks that are due
  // run.
  void Advance(TweenRecord& tween, double seconds) {
    if (tween.state != TweenRecord::State::Running) return;
    tween.elapsed += seconds;
    bool arrived = false;
    for (Step& step : tween.steps) {
      if (step.over || tween.elapsed + Clock::SLACK_SECONDS < step.start ||
          !Lives::IsAlive(step.property.target))
        continue;
      if (!step.begun) {
        // Must come before Begin: this tween is among the running ones, and a step already begun
        // would be covered by its own property and end at once.
        for (const auto& other : running) other->LoseTo(tween, step.property);
        step.Begin();
      }
      step.MoveTo(tween.elapsed);
      // Whoever took the value may have ended the tween, or made it a part of another.
      if (tween.state != TweenRecord::State::Running) return;
      arrived |= step.over;
    }
    const bool done = !tween.HasWork();
    // Complete only if a step reached its end in this call. If the rest was taken over or its
    // targets died, the tween counts as stopped, and its callbacks are not called.
    if (done) tween.End(arrived ? TweenRecord::State::Complete : TweenRecord::State::Stopped);
    if (arrived || !done) CallMarks(tween);
  }

 private:
  void MoveAll() {
    const Clock& clock = World::Get().clock;
    // The copy also keeps each record alive while its callbacks run.
    const auto all = running;  // callbacks may start more
    // First the new ones take over their values, then all move: of two made in one frame, the later starts
    // where the value stood.
    for (const auto& tween : all) {
      if (tween->elapsed == 0) MoveOne(*tween, 0);
    }
    for (const auto& tween : all) {
      // The time of this frame passed before the tween was made, so it is not charged for it.
      if (tween->made != clock.frame)
        MoveOne(*tween, tween->IsOnRealTime() ? clock.realStep : clock.gameStep);
    }
    // Also ends those whose last steps were lost or whose targets died. Paused tweens stay as long
    // as they have work.
    std::erase_if(running, [](const auto& tween) {
      if (!tween->HasWork()) tween->End(TweenRecord::State::Stopped);
      return tween->state != TweenRecord::State::Running;
    });
  }

  void MoveOne(TweenRecord& tween, double seconds) {
    if (tween.paused) return;
    // An error in one tween or its callback ends that tween alone, and the others move on.
    try {
      Advance(tween, seconds);
    } catch (...) {
      LogCaught("A tween broke off");
      tween.End(TweenRecord::State::Stopped);
    }
  }

  static void CallMarks(TweenRecord& tween) {
    // Asked anew each round: a callback that stops the tween keeps those after it from running,
    // while a complete tween still calls all that are due.
    while (tween.state != TweenRecord::State::Stopped && !tween.marks.empty() &&
           tween.marks.front().at <= tween.elapsed + Clock::SLACK_SECONDS) {
      // Taken out before the call, since the callback may add others to this list; so each runs
      // once.
      const std::function<void()> call = std::move(tween.marks.front().call);
      tween.marks.erase(tween.marks.begin());
      call();
    }
  }

  std::vector<std::shared_ptr<TweenRecord>> running;
};

/// What the position of an object is, local or in the world, is one property; so are its angles. Their values
/// mean nothing: a property is told from others by its address, and these lend theirs.
const char POSITION = 0, ANGLES = 0, SCALE = 0;
using Read = Vector3 (*)(SceneObject&);
using Write = void (*)(SceneObject&, Vector3);

TweenProperty Property(Ref<SceneObject> object, const char& place, Read read, Write write) {
  TweenProperty property = PropertyOf(object, read, write);
  // Replaces the place that PropertyOf gave, so that a local and a world tween of the same object
  // compete for one property.
  property.place = &place;
  return property;
}

TweenProperty Position(Ref<SceneObject> object) {
  return Property(
      object, POSITION, [](SceneObject& o) { return o.LocalPosition(); },
      [](SceneObject& o, Vector3 v) { o.SetLocalPosition(v); });
}
TweenProperty WorldPosition(Ref<SceneObject> object) {
  return Property(
      object, POSITION, [](SceneObject& o) { return o.WorldPosition(); },
      [](SceneObject& o, Vector3 v) { o.SetWorldPosition(v); });
}
TweenProperty Angles(Ref<SceneObject> object) {
  return Property(
      object, ANGLES, [](SceneObject& o) { return o.LocalAngles(); },
      [](SceneObject& o, Vector3 v) { o.SetLocalAngles(v); });
}
TweenProperty WorldAngles(Ref<SceneObject> object) {
  return Property(
      object, ANGLES, [](SceneObject& o) { return ShortAngles(o.WorldAngles()); },
      [](SceneObject& o, Vector3 v) { o.SetWorldAngles(v); });
}
TweenProperty Scale(Ref<SceneObject> object) {
  return Property(
      object, SCALE, [](SceneObject& o) { return o.LocalScale(); },
      [](SceneObject& o, Vector3 v) { o.SetLocalScale(v); });
}

Tween StartStep(Step step) {
  // An empty handle comes back for a target that is gone. Most calls on it simply do nothing.
  if (!Lives::IsAlive(step.property.target)) return {};
  auto record = std::make_shared<TweenRecord>();
  record->duration = step.duration;
  record->steps.push_back(std::move(step));
  return The<Tweens>().Start(std::move(record));
}

Tween StartAlong(TweenProperty property, std::vector<Vector3> points, float seconds, Ease ease) {
  // Path refuses an empty list with an exception, so none is built from one.
  if (points.empty()) return {};
  // Read before the points are moved into the path below.
  const TweenNumbers end = ToNumbers(points.back());
  auto along = [path = Path::Through(std::move(points))](float part) {
    // By length, so that the ease alone shapes the speed. It starts at the first point, wherever
    // the object stands, and an ease that swings beyond 0 or 1 is held at the ends of the path.
    return ToNumbers(path.AtLength(part));
  };
  return StartStep({std::move(property), end, TweenWay::To, ease, 0, seconds, std::move(along)});
}

}  // namespace

Tween StartTween(TweenProperty property, TweenNumbers end, TweenWay way, float seconds, Ease ease) {
  return StartStep({std::move(property), end, way, ease, 0, seconds, {}});
}

Tween MoveTo(Ref<SceneObject> object, Vector3 position, float seconds, Ease ease) {
  return StartTween(Position(object), ToNumbers(position), TweenWay::To, seconds, ease);
}
// `way` is added to the position at the moment the step begins, not when this is called.
Tween MoveBy(Ref<SceneObject> object, Vector3 way, float seconds, Ease ease) {
  return StartTween(Position(object), ToNumbers(way), TweenWay::By, seconds, ease);
}
Tween MoveWorldTo(Ref<SceneObject> object, Vector3 position, float seconds, Ease ease) {
  return StartTween(WorldPosition(object), ToNumbers(position), TweenWay::To, seconds, ease);
}
Tween MoveWorldBy(Ref<SceneObject> object, Vector3 way, float seconds, Ease ease) {
  return StartTween(WorldPosition(object), ToNumbers(way), TweenWay::By, seconds, ease);
}
Tween MoveAlong(Ref<SceneObject> object, std::vector<Vector3> points, float seconds, Ease ease) {
  return StartAlong(Position(object), std::move(points), seconds, ease);
}
Tween MoveWorldAlong(Ref<SceneObject> object, std::vector<Vector3> points, float seconds, Ease ease) {
  return StartAlong(WorldPosition(object), std::move(points), seconds, ease);
}
Tween ScaleTo(Ref<SceneObject> object, Vector3 scale, float seconds, Ease ease) {
  return StartTween(Scale(object), ToNumbers(scale), TweenWay::To, seconds, ease);
}
Tween ScaleTo(Ref<SceneObject> object, float scale, float seconds, Ease ease) {
  return ScaleTo(object, Vector3(scale, scale, scale), seconds, ease);
}
Tween ScaleBy(Ref<SceneObject> object, Vector3 change, float seconds, Ease ease) {
  return StartTween(Scale(object), ToNumbers(change), TweenWay::By, seconds, ease);
}
Tween TurnTo(Ref<SceneObject> object, Vector3 angles, float seconds, Ease ease) {
  return StartTween(Angles(object), ToNumbers(angles), TweenWay::To, seconds, ease);
}
Tween TurnBy(Ref<SceneObject> object, Vector3 angles, float seconds, Ease ease) {
  return StartTween(Angles(object), ToNumbers(angles), TweenWay::By, seconds, ease);
}
Tween TurnWorldTo(Ref<SceneObject> object, Vector3 angles, float seconds, Ease ease) {
  return StartTween(WorldAngles(object), ToNumbers(angles), TweenWay::To, seconds, ease);
}
Tween TurnWorldBy(Ref<SceneObject> object, Vector3 angles, float seconds, Ease ease) {
  return StartTween(WorldAngles(object), ToNumbers(angles), TweenWay::By, seconds, ease);
}
Tween ColorTo(Ref<Renderer> renderer, Color color, float seconds, Ease ease) {
  return TweenTo(renderer, &Renderer::color, color, seconds, ease);
}
Tween FadeTo(Ref<Renderer> renderer, float alpha, float seconds, Ease ease) {
  return TweenTo(renderer, [](Renderer& r) -> float& { return r.color.a; }, alpha, seconds, ease);
}
Tween FadeAllTo(Ref<SceneObject> object, float alpha, float seconds, Ease ease, Inactive inactive) {
  if (!object) return {};
  std::vector<Tween> fades;
  for (const Ref<Renderer>& part : object->AllBelow<Renderer>(inactive))
    fades.push_back(FadeTo(part, alpha, seconds, ease));
  // All fades become one tween with one handle; with no renderer below, the handle is empty.
  return Tween::Join(fades, false);
}

// Makes one tween of several, at once or in a row. The handles of the parts are stopped by this;
// only the one returned goes on.
Tween Tween::Join(std::span<const Tween> parts, bool oneAfterAnother) {
  auto whole = std::make_shared<TweenRecord>();
  for (const Tween& part : parts) {
    // The offset is the length so far: after a part of 2 s, one of 3 s starts at 2 and the whole
    // lasts 5.
    if (part.record) whole->Absorb(*part.record, oneAfterAnother ? whole->duration : 0);
  }
  if (whole->steps.empty()) return {};
  return The<Tweens>().Start(std::move(whole));
}
Tween InSequence(std::initializer_list<Tween> steps) { return Tween::Join(steps, true); }
Tween Together(std::initializer_list<Tween> tweens) { return Tween::Join(tweens, false); }

Tween Tween::OnRealTime() const {
  if (record) record->realTime = true;
  return *this;
}
// Also shifts callbacks added before, so After and Then may be called in either order.
Tween Tween::After(float seconds) const {
  if (record) record->Delay(seconds);
  return *this;
}
Tween Tween::Then(std::function<void()> whenDone) const {
  // Bound to the duration as it is now: 2 s after a delay of 1 s calls it at 3. Joined into a
  // sequence, it still runs at the end of its own part.
  if (record) record->AddMark(record->duration, std::move(whenDone));
  return *this;
}
Tween Tween::Pause() const {
  if (record) record->paused = true;
  return *this;
}
Tween Tween::Resume() const {
  if (record) record->paused = false;
  return *this;
}
void Tween::Advance(float seconds) const {
  const std::shared_ptr<TweenRecord> held = record;  // a callback may drop this handle
  if (held) The<Tweens>().Advance(*held, seconds);
}
void Tween::Complete() const {
  // Passes all the time left in one go: steps not yet begun start and end in their order, and
  // callbacks run before this returns. A pause does not hold it back, as only MoveOne asks for
  // that.
  if (IsRunning()) Advance(float(record->duration - record->elapsed));
}
// Leaves the value where it is and calls no more callbacks, but wakes those who wait.
void Tween::Stop() const {
  if (record) record->End(TweenRecord::State::Stopped);
}
bool Tween::IsRunning() const {
  // A paused tween still counts as running; one whose targets have all died does not, even before
  // MoveAll ends it.
  return record && record->state == TweenRecord::State::Running && record->HasWork();
}
// Only for a handle that holds a tween.
WaitList& Tween::Waiters() const { return record->waiters; }
bool Tween::IsComplete() const { return record && record->state == TweenRecord::State::Complete; }
float Tween::Elapsed() const { return record ? float(record->elapsed) : 0; }
float Tween::Duration() const { return record ? float(record->duration) : 0; }

}  // namespace Velmora
