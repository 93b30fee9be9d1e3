/*
 * Reads animation keys from JSON, describes the fields of the machine's types to the class table,
 * and works out what a track is worth at a given time. `At` and `TextAt` share one binary search
 * for the first key after that time, so the keys of a track must stand in ascending order;
 * `Length` relies on this too when it takes the last key's time.
 */
#include "engine/motion/AnimationMachine.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {

void FieldType<AnimationKey>::Read(AnimationKey& key, const Json& json, FieldContext&) {
  if (json.Size() < 2 || json.Size() > 3)
    throw JsonError(json.Line(), "expected [time, value] or [time, value, ease]");
  key.time = As<float>(json[0]);
  const Json& value = json[1];
  if (value.Is(Json::Kind::List)) {
    if (value.Size() == 0 || value.Size() > key.value.size()) {
      throw JsonError(value.Line(), "expected a value of one to four numbers");
    }
    // [10, 30] makes two parts; the other numbers stay as they were in the key.
    key.parts = static_cast<int>(value.Size());
    for (std::size_t i = 0; i < value.Size(); ++i) key.value[i] = As<float>(value[i]);
  } else if (value.Is(Json::Kind::Text) && !value.Text().starts_with('#')) {
    // A text fills only `text`; the numbers and the part count stay untouched.
    key.text = value.Text();
  } else if (value.Is(Json::Kind::Text)) {
    // A leading # always means a colour, so no text to be shown can begin with it.
    key.parts = 4;
    key.value = ToNumbers(As<Color>(value));
  } else {
    key.parts = 1;
    // A flag becomes 1 or 0.
    key.value[0] = value.Is(Json::Kind::Flag) ? float(As<bool>(value)) : As<float>(value);
  }
  if (json.Size() == 3) key.ease = As<Ease>(json[2]);
}

void AnimationTrack::Describe(ClassTable& table) {
  table.Fields<&AnimationTrack::object, &AnimationTrack::value, &AnimationTrack::keys>();
}
void AnimationEvent::Describe(ClassTable& table) {
  table.Fields<&AnimationEvent::time, &AnimationEvent::operation, &AnimationEvent::argument,
               &AnimationEvent::object>();
}
void AnimationTransition::Describe(ClassTable& table) {
  table.Fields<&AnimationTransition::to, &AnimationTransition::trigger, &AnimationTransition::when,
               &AnimationTransition::unless, &AnimationTransition::atEnd>();
}
void AnimationState::Describe(ClassTable& table) {
  table.Fields<&AnimationState::name, &AnimationState::seconds, &AnimationState::loop,
               &AnimationState::tracks, &AnimationState::events, &AnimationState::transitions>();
}
void AnimationMachine::Describe(ClassTable& table) {
  table.Fields<&AnimationMachine::states, &AnimationMachine::transitions, &AnimationMachine::waits>();
}

std::vector<AnimationKey>::const_iterator AnimationTrack::After(float time) const {
  // A key exactly at the time counts as reached. With keys at 0, 0.2 and 0.4, the time 0.2 gives
  // the one at 0.4.
  return std::upper_bound(keys.begin(), keys.end(), time,
                          [](float wanted, const AnimationKey& key) { return wanted < key.time; });
}

TweenNumbers AnimationTrack::At(float time) const {
  const auto next = After(time);
  if (next == keys.begin()) return next->value;
  const AnimationKey& last = *(next - 1);
  if (next == keys.end()) return last.value;
  // Between keys at 0.2 and 0.6, the time 0.3 is a quarter of the way before easing. The divisor
  // isn't zero: the last key is at or before the time, the next one after it.
  const float part = Eased(next->ease, (time - last.time) / (next->time - last.time));
  TweenNumbers now;
  for (std::size_t i = 0; i < now.size(); ++i) now[i] = Lerp(last.value[i], next->value[i], part);
  return now;
}

const std::string& AnimationTrack::TextAt(float time) const {
  const auto next = After(time);
  // Texts aren't blended; each stands until the next key's time, and the first also before its
  // own.
  return next == keys.begin() ? next->text : (next - 1)->text;
}

float AnimationState::Length() const {
  if (seconds > 0) return seconds;
  float last = 0;
  for (const AnimationTrack& track : tracks) {
    if (!track.keys.empty()) last = std::max(last, track.keys.back().time);
  }
  for (const AnimationEvent& event : events) last = std::max(last, event.time);
  return last;
}

// The pointer leads into `states`, so it holds only while the machine lives and that list isn't
// changed.
const AnimationState* AnimationMachine::Find(std::string_view name) const {
  const auto found = std::find_if(states.begin(), states.end(),
                                  [name](const AnimationState& state) { return state.name == name; });
  return found == states.end() ? nullptr : &*found;
}

}  // namespace Velmora
