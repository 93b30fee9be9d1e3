#pragma once
#include <map>
#include <set>

#include "engine/motion/AnimatedValue.h"
#include "engine/motion/AnimationMachine.h"
#include "engine/tasks/Event.h"

namespace Velmora {

/// Plays the states of an animation machine on its object and what is below it. A machine whose states have
/// no ways out simply plays clips by name. Triggers and flags that the machine doesn't know are ignored.
class Animator : public Component {
 public:
  static void Describe(ClassTable& table);

  std::shared_ptr<AnimationMachine> machine;
  /// Goes on while the game is paused.
  bool onRealTime = false;
  float speed = 1;

  /// From its start, whatever plays now; also while the object is switched off, for when it is switched on.
  void Play(const std::string& stateName);
  void Restart();
  /// Stays set until a transition uses it, or the object is switched off.
  void SetTrigger(std::string trigger);
  void ResetTrigger(const std::string& trigger) { triggers.erase(trigger); }
  void SetFlag(const std::string& flag, bool on);
  bool HasFlag(const std::string& flag) const { return flags.contains(flag); }

  /// The state's name; empty before the first.
  std::string StateName() const { return state ? state->name : std::string(); }
  /// Its clip has not come to its end.
  bool IsPlaying() const { return state && !ended; }
  int PlayingClips() const { return state ? 1 : 0; }

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;

 private:
  void Enter(const std::shared_ptr<const AnimationMachine>& from, const AnimationState& next);
  void Bind();
  /// These answer false when what they set off put an end to this state.
  bool Apply();
  bool CallEvents(float from, float to);
  const AnimationTransition* Due() const;
  bool IsDue(const AnimationTransition& way) const;

  /// The machine that has the state; `machine` may be exchanged meanwhile.
  std::shared_ptr<const AnimationMachine> played;
  const AnimationState* state = nullptr;
  /// Counts the states entered.
  int turn = 0;
  std::vector<AnimatedValue> values;
  float time = 0;
  bool ended = false;
  std::set<std::string> triggers, flags;
};

/// Told by every animator of the World, with the state's name.
struct AnimationNotices {
  Event<Ref<Animator>, std::string> entered, updated, left;
};

}  // namespace Velmora
