/*
 * Tests tasks that belong to a component: they run while its object is active and end when it is
 * switched off or destroyed. Dialog supplies the tasks, which write into a shared Story, and the
 * fixture's Frame moves the world on and returns what was told. The story is passed by shared
 * pointer, so each task holds its own share of it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "tests/engine/tasks/Stage.h"

namespace Velmora {
namespace {

struct Dialog : Component {
  static void Describe(ClassTable& table) { Component::Describe(table); }
  static std::function<void(Dialog&)> whenWoken;
  void Awake() override {
    if (whenWoken) whenWoken(*this);
  }

  FrameTask coTell(std::shared_ptr<Story> story, std::string name) {
    // Writes the name with a dash when the task ends. The loop below has no end, so that happens
    // only when the task is cut off from outside.
    const Scope scope(*story, name + "-");
    while (true) {
      (*story)(name);
      co_await NextFrame();
    }
  }
  FrameTask coClose(std::shared_ptr<Story> story) {
    const Tween fade = ScaleTo(Object(), 0, 0.3f);
    // Waits as long as the tween runs, to show that the tween is already complete when the task
    // goes on in that frame.
    co_await GameSeconds(0.3f);
    (*story)(fade.IsComplete() ? "faded" : "fading");
    const bool again = co_await ScaleTo(Object(), 1, 0.1f);
    (*story)(again ? "back" : "stuck");
    // Takes effect on references at once, but the running task keeps going until it next has to
    // wait. Awaiting coSayBye doesn't stop it, as that never waits, so NextFrame is where it ends.
    Destroy(Object());
    (*story)(Ref<Dialog>(this) ? "there" : "gone");
    co_await coSayBye(story);
    co_await NextFrame();
    (*story)("never");
  }
  FrameTask coSayBye(std::shared_ptr<Story> story) {
    (*story)("bye" + Object()->name);
    co_return;
  }
};
std::function<void(Dialog&)> Dialog::whenWoken;

struct ComponentTasks : testing::Test {
  World world;
  std::shared_ptr<Story> story = std::make_shared<Story>();
  Ref<SceneObject> object = NewObject("Dialog");
  // The hook is static and may hold a pointer to this fixture, so it must not reach the next test.
  ~ComponentTasks() { Dialog::whenWoken = nullptr; }
  std::string Frame(float seconds = 1 / 60.f) {
    world.Frame(seconds);
    return story->Told();
  }
};

TEST_F(ComponentTasks, RunWhileTheObjectIsActiveWhetherOrNotTheComponentIsEnabled) {
  Dialog::whenWoken = [this](Dialog& dialog) { dialog.StartTask(dialog.coTell(story, "a")); };
  const Ref<Dialog> dialog = object->Add<Dialog>();
  EXPECT_EQ(story->Told(), "a");
  // Disabling the component doesn't stop the task; only deactivating the object does.
  dialog->SetEnabled(false);
  EXPECT_EQ(Frame(), "a");
  object->SetActive(false);
  EXPECT_EQ(story->Told(), "a-");
  object->SetActive(true);
  // The task was ended and not suspended, so it doesn't come back with the object.
  EXPECT_EQ(Frame(), "");
  dialog->StartTask(dialog->coTell(story, "b"));
  Destroy(object);
  EXPECT_EQ(story->Told(), "b b-");
}

TEST_F(ComponentTasks, FindATweenOfTheSameLengthFinishedAndMayDestroyTheirOwnObject) {
  const Ref<Dialog> dialog = object->Add<Dialog>();
  dialog->StartTask(dialog->coClose(story));
  // Nine frames of 0.03 make 0.27 seconds; the tenth reaches the 0.3 that both the tween and the
  // wait take.
  for (int frame = 1; frame < 10; ++frame) EXPECT_EQ(Frame(0.03f), "");
  EXPECT_EQ(Frame(0.03f), "faded");
  EXPECT_EQ(Frame(0.1f), "back gone byeDialog");
  EXPECT_EQ(Frame(), "");
  EXPECT_EQ(The<Tasks>().Count(), 0u);
}

FrameTask coWatch(std::shared_ptr<Story> story, Ref<Dialog> dialog) {
  while (dialog) co_await NextFrame();
  (*story)("closed");
}

TEST_F(ComponentTasks, MayHoldAReferenceThatOutlivesItsTarget) {
  const Ref<Dialog> dialog = object->Add<Dialog>(), watcher = NewObject("Watcher")->Add<Dialog>();
  // The task belongs to the watcher, so it survives the other object and sees the reference turn
  // empty.
  watcher->StartTask(coWatch(story, dialog));
  EXPECT_EQ(Frame(), "");
  Destroy(object);
  EXPECT_EQ(Frame(), "closed");
}

}  // namespace
}  // namespace Velmora
