#pragma once
#include <gtest/gtest.h>
#include <string>

#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "engine/tasks/Tasks.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {

/// What happened in a test, in its order: "a b c".
class Story {
 public:
  void operator()(std::string_view event) { (told += told.empty() ? "" : " ") += event; }
  /// And forgets it.
  std::string Told() { return std::exchange(told, {}); }

 private:
  std::string told;
};

/// Tells when it ends, as a lock or a subscription does.
struct Scope {
  Story& story;
  const std::string end;
  Scope(Story& story, std::string end) : story(story), end(std::move(end)) {}
  ~Scope() { story(end); }
  Scope(const Scope&) = delete;
  Scope& operator=(const Scope&) = delete;
};

/// Does what the scene does with its components.
struct Actor : Owner {
  explicit Actor(Story& story) : story(story) {}
  Story& story;
  void SwitchOn(bool on) { SetRunsTasks(on); }
  void Destroy() { EndTasksForGood(); }

  /// "a1 a2 a3", one a frame.
  FrameTask coTell(std::string name, int frames) {
    const Scope scope(story, name + "-");
    for (int frame = 1; frame <= frames; ++frame) {
      story(name + std::to_string(frame));
      co_await NextFrame();
    }
  }
  FrameTask coTellEndOf(std::string name, TaskHandle task) {
    const bool finished = co_await task;
    story(name + (finished ? ":finished" : task.WasStopped() ? ":stopped" : ":failed"));
  }
};

/// A World with two actors.
struct Stage {
  World world;
  LoggedLines log;
  Story story;
  Owned<Actor> one = MakeOwned<Actor>(story), two = MakeOwned<Actor>(story);

  std::string Frame(float seconds = 1 / 60.f) {
    world.Frame(seconds);
    return story.Told();
  }
};

/// The fixture of the tests of frame tasks.
struct FrameTasks : testing::Test, Stage {};

}  // namespace Velmora
