#pragma once
#include <map>

#include "engine/value/Random.h"
#include "tests/support/GameTest.h"

namespace Velmora {

class SubViewController;

/// Plays from a seed: he taps whatever can be tapped, drags, presses back and waits, and now and then his
/// game is killed. For each spell he has a wish, so that he gets everywhere.
class RestlessChild : public GameTest {
 public:
  /// From outside, for those who want to see him play for longer.
  static int Setting(const char* name, int usual);

 protected:
  explicit RestlessChild(int seed) : random(seed) {}

  void PlayASpell(int level, double seconds);
  /// One step towards being rid of a dialog or a question. Answers whether there was any.
  bool Answers();
  /// By the back key and by whatever a dialog or a game in progress asks for.
  bool GoesHome(double withinSeconds);
  /// From there by the lower bar.
  bool OpensAPage(double withinSeconds);
  /// Ends early when he is doomed, with a new start of the game.
  void Wait(double seconds);

  static DateTime In(double seconds);
  static Ref<SubViewController> Page();
  static std::string PageName();
  bool SeesTheMeters() const { return Page() && CanTap("TOPNAV_BTN_Buy"); }

  /// Into the log, when there is one.
  static void Tell(std::string_view what);
  virtual void AfterWaiting() {}

  Random random;
  /// The game is killed before its next frame.
  bool isDoomed = false;
  /// What he has done and met, and how much of it.
  std::map<std::string, double> counts;

 private:
  enum class Mood { Curious, Homesick };

  bool IsAskedSomething() const;
  bool IsAtHome() const;
  bool IsAstray() const;
  void Fidget();
  void SeekTheWay();
  void TapSomething(Mood mood);
  float LureOf(Ref<SceneObject> thing, const std::string& path, Mood mood);
  bool TapIfHeCan(std::string_view name);
  Vector2 SomePlace();

  const struct Wish* wish = nullptr;
  std::map<std::string, int> taps;
  /// Up to which the game's time has been counted.
  std::optional<DateTime> counted;
};

}  // namespace Velmora
