#pragma once
#include <map>

#include "engine/value/Random.h"
#include "tests/game/restless/WatchedPlayer.h"

namespace Velmora {

/// Plays from a seed: he taps whatever can be tapped, drags, presses back and waits, and now and then his
/// game is killed. For each spell he has a wish, so that he gets everywhere.
class RestlessChild : public WatchedPlayer {
 protected:
  explicit RestlessChild(int seed) : random(seed) {}

  void PlayASpell(int level, double seconds);
  using WatchedPlayer::OpensAPage;
  /// Any of them.
  bool OpensAPage(double withinSeconds);
  /// Ends early when he is doomed, with a new start of the game.
  void Wait(double seconds) override;
  bool Answers() override;

  static std::string PageName();
  virtual void AfterWaiting() {}

  Random random;
  /// The game is killed before its next frame.
  bool isDoomed = false;
  /// What he has done and met, and how much of it.
  std::map<std::string, double> counts;

 private:
  enum class Mood { Curious, Homesick };

  bool IsAstray() const;
  void Fidget();
  void SeekTheWay();
  void TapSomething(Mood mood);
  void PlaysOn() override { TapSomething(Mood::Homesick); }
  float LureOf(Ref<SceneObject> thing, const std::string& path, Mood mood);
  Vector2 SomePlace();

  const struct Wish* wish = nullptr;
  std::map<std::string, int> taps;
  /// Up to which the game's time has been counted.
  std::optional<DateTime> counted;
};

}  // namespace Velmora
