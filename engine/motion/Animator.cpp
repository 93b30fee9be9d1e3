/*
 * Plays one state at a time and tells others when it is entered, updated and left. `Enter` binds
 * the state's tracks to the scene and writes their values at time 0. `Update` then moves the time
 * on, calls events, writes the values and looks for a way out. Events, notices and written values
 * can lead back into this class and enter another state or switch it off, so after them `turn` or
 * `state` is checked before work on the old state goes on.
 */
#include "engine/motion/Animator.h"

#include "engine/scene/ClassTable.h"
#include "engine/scene/Message.h"
#include "engine/world/Log.h"
#include "engine/world/World.h"

namespace Velmora {

namespace {

constexpr float ANY_TIME = std::numeric_limits<float>::infinity();

}  // namespace

void Animator::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Animator::machine, &Animator::onRealTime, &Animator::speed>();
  table.Operations<&Animator::Play, &Animator::SetTrigger>();
}

void Animator::OnEnable() {
  // A state chosen by `Play` while the object was off is kept.
  if (!state && machine && !machine->waits && !machine->states.empty())
    Enter(machine, machine->states.front());
}

void Animator::OnDisable() {
  // Flags stay set, unlike triggers.
  state = nullptr;
  triggers.clear();
}

void Animator::Play(const std::string& stateName) {
  const AnimationState* next = machine ? machine->Find(stateName) : nullptr;
  if (next) return Enter(machine, *next);
  if (machine) LogWarning(Object()->Path() + " has no animation state \"" + stateName + "\"");
}

void Animator::Restart() {
  // From `played`, since the state belongs to that machine even if `machine` was exchanged.
  if (state) Enter(played, *state);
}

void Animator::SetTrigger(std::string trigger) { triggers.insert(std::move(trigger)); }

void Animator::SetFlag(const std::string& flag, bool on) {
  if (on) {
    flags.insert(flag);
  } else {
    flags.erase(flag);
  }
}

void Animator::Enter(const std::shared_ptr<const AnimationMachine>& from, const AnimationState& next) {
  // A copy, because the old machine may be freed when `played` changes.
  const std::string left = StateName();
  const int now = ++turn;
  played = from;
  state = &next;
  time = 0;
  ended = false;
  Bind();
  const bool stays = Apply();
  if (!left.empty()) The<AnimationNotices>().left.Raise(this, left);
  if (stays && turn == now) The<AnimationNotices>().entered.Raise(this, next.name);
}

void Animator::Bind() {
  values.clear();
  for (const AnimationTrack& track : state->tracks) {
    try {
      values.emplace_back(Object(), track);
    } catch (const std::runtime_error& error) {
      LogWarning(Object()->Path() + ", animation state \"" + state->name + "\": " + error.what());
      // An empty value keeps the list in step with the tracks, which `Apply` pairs by index.
      values.emplace_back();
    }
  }
}

bool Animator::Apply() {
  const int now = turn;
  for (std::size_t i = 0; i < values.size(); ++i) {
    values[i].Write(state->tracks[i], time);
    // A new state has rebuilt `values`, so the loop must not go on.
    if (turn != now || !state) return false;
  }
  return true;
}

void Animator::Update() {
  if (!state) return;
  const auto held = played;  // an event may exchange the machine
  const Clock& clock = World::Get().clock;
  const float before = time, length = state->Length();
  time += (onRealTime ? clock.realStep : Object()->StepSeconds()) * speed;
  if (!ended) {
    const bool atEnd = time + Clock::SLACK_SECONDS >= length;
    // At the end there is no upper limit, or an event exactly on the end would be missed.
    if (!CallEvents(before, atEnd ? ANY_TIME : time)) return;
    if (atEnd && state->loop && length > 0) {
      // With a length of 2, a time of 2.2 becomes 0.2, and the events before 0.2 are called for
      // the new round.
      time = std::fmod(std::max(time, length), length);  // its end may come a hair early
      if (!CallEvents(0, time)) return;
    } else {
      ended = atEnd;
    }
    if (!Apply()) return;
  }
  The<AnimationNotices>().updated.Raise(this, state->name);
  if (!state) return;  // whoever was told has switched it off
  if (const AnimationTransition* way = Due()) {
    // Used up before the new state is entered. `Play` looks the name up in `machine`, so an
    // exchanged one takes over here.
    triggers.erase(way->trigger);
    Play(way->to);
  }
}

bool Animator::CallEvents(float from, float to) {
  const int now = turn;
  for (const AnimationEvent& event : state->events) {
    // The start counts and the end doesn't, so an event on the border of two frames is called
    // once.
    if (event.time < from || event.time >= to) continue;
    const Ref<SceneObject> target = event.object.empty() ? Object() : Object()->Find(event.object);
    Send(target, event.operation, event.argument.empty() ? Argument() : Argument(event.argument));
    if (turn != now || !state) return false;
  }
  return true;
}

const AnimationTransition* Animator::Due() const {
  // The machine's own ways go before those of the state, and in each list the first that is due
  // wins.
  for (const AnimationTransition& way : played->transitions) {
    // A flag that is on doesn't start the same state again and again.
    if ((way.to != state->name || !way.trigger.empty()) && IsDue(way)) return &way;
  }
  for (const AnimationTransition& way : state->transitions) {
    if (IsDue(way)) return &way;
  }
  return nullptr;
}

bool Animator::IsDue(const AnimationTransition& way) const {
  const bool hasCondition = !way.trigger.empty() || !way.when.empty() || !way.unless.empty();
  // A looping state with a length never ends, so ways that wait for the end aren't taken from it.
  if ((way.atEnd || !hasCondition) && !ended) return false;
  return (way.trigger.empty() || triggers.contains(way.trigger)) && (way.when.empty() || HasFlag(way.when)) &&
         (way.unless.empty() || !HasFlag(way.unless));
}

}  // namespace Velmora
