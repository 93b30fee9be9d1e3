#pragma once
#include <string>
#include <vector>

#include "engine/motion/Ease.h"
#include "engine/motion/Tween.h"
#include "engine/scene/FieldType.h"

namespace Velmora {

/// Where a value stands at a time; in texts `[0.2, 30]` or `[0.2, [10, 30], "BackOut"]`. The ease leads to it
/// from the key before.
struct AnimationKey {
  float time = 0;
  TweenNumbers value{};
  /// How many numbers the value has; one is meant for all parts of a scale.
  int parts = 1;
  std::string text;
  Ease ease = Ease::SineInOut;
};
template <>
struct FieldType<AnimationKey> : PlainField<AnimationKey> {
  static void Read(AnimationKey& key, const Json& json, FieldContext& context);
};

/// One value of the animated object, or of one below it.
struct AnimationTrack {
  static void Describe(ClassTable& table);
  /// The path to the object; empty for the animator's own.
  std::string object;
  /// "position", "scale", "angles" (all local) or "active"; or a described field of a component,
  /// "Sprite.color", or a part of one, "Sprite.color.a"; or a value of its material,
  /// "Sprite.overrides._Cutoff".
  std::string value;
  std::vector<AnimationKey> keys;

  // Only with keys.
  TweenNumbers At(float time) const;
  const std::string& TextAt(float time) const;

 private:
  std::vector<AnimationKey>::const_iterator After(float time) const;
};

/// Calls an operation by its name: a component's own, or "Play" of a `SoundSource`.
struct AnimationEvent {
  static void Describe(ClassTable& table);
  float time = 0;
  std::string operation, argument;
  std::string object;
};

/// The ways out of a state. Without a condition it is taken at the end of the clip.
struct AnimationTransition {
  static void Describe(ClassTable& table);
  std::string to;
  /// Taken when it is set; that uses it up.
  std::string trigger;
  /// Flags that must be on, or off.
  std::string when, unless;
  bool atEnd = false;
};

/// One state of a machine: what moves in it, what it tells, and where it may lead.
struct AnimationState {
  static void Describe(ClassTable& table);
  std::string name;
  /// The length; 0 goes to the last key or event.
  float seconds = 0;
  bool loop = false;
  std::vector<AnimationTrack> tracks;
  std::vector<AnimationEvent> events;
  std::vector<AnimationTransition> transitions;

  float Length() const;
};

/// What an `Animator` plays, a data asset:
///
///     {"states": [
///       {"name": "Down", "transitions": [{"to": "Up", "when": "In"}]},
///       {"name": "Up",
///        "tracks": [{"object": "Panel", "value": "position",
///                    "keys": [[0, [0, -300]], [0.4, [0, 0], "BackOut"]]}],
///        "events": [{"time": 0.1, "operation": "Play", "object": "Swoosh"}],
///        "transitions": [{"to": "Down", "unless": "In"}]}
///     ]}
struct AnimationMachine {
  static void Describe(ClassTable& table);
  /// The first is played from the start.
  std::vector<AnimationState> states;
  /// Out of any state.
  std::vector<AnimationTransition> transitions;
  /// Nothing plays until a state is asked for by name.
  bool waits = false;

  const AnimationState* Find(std::string_view name) const;
};

}  // namespace Velmora
