/*
 * Checks how an animator goes through the states of an animation machine by flags, triggers and
 * the ends of clips, writing values and calling operations on the way. A test hands Use a machine
 * as JSON text, which the library turns into an asset for the animator on the box, and then runs
 * frames of a tenth of a second with Play. The outcome is read from the box, its child Lid, the
 * chest component beside the animator and the logged lines. Use has to come before whatever needs
 * a state, since the animator has no machine until then.
 */
#include <gmock/gmock.h>

#include "engine/EngineClasses.h"
#include "engine/motion/Animator.h"
#include "engine/scene/ClassList.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TemplateLibrary.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// Has what an animation can change, and hears what it calls.
struct Chest : Component {
  // The base is described first, which brings in its enabled field; a track below writes it as
  // Chest.enabled. Tracks and events find members by the names given here.
  static void Describe(ClassTable& table) {
    Component::Describe(table);
    table.Fields<&Chest::glow, &Chest::coins, &Chest::color, &Chest::locked, &Chest::sprite>();
    table.Operations<&Chest::AnimationDone, &Chest::Say>();
  }
  float glow = 0;
  int coins = 0;
  Color color;
  bool locked = false;
  // heard is not described; it records the calls in their order, with a space after each.
  std::string sprite, heard;
  void AnimationDone() { heard += "done "; }
  void Say(std::string what) { heard += what + " "; }
};

// Answers with the same text whatever name is asked for, so a test sets its JSON by changing one
// string.
struct OneFile : AssetSource {
  std::string text;
  std::optional<std::string> Text(std::string_view) override { return text; }
  std::shared_ptr<void> Asset(const std::type_info&, std::string_view) override { return {}; }
};

struct AnimatorTest : testing::Test {
  // The order of these members matters: the world comes before the scene and its objects, file
  // before the library built on it, and box before the lid and the components that are added to
  // it.
  World world;
  LoggedLines lines;
  Scene& scene = The<Scene>();
  OneFile file;
  TemplateLibrary library{file};
  Ref<SceneObject> box = NewObject("Box"), lid = NewObject("Lid", box);
  Ref<Chest> chest = box->Add<Chest>();
  Ref<Animator> animator = box->Add<Animator>();

  // Switching the box off and on makes the animator start with the machine it was just given.
  // Unless the machine waits, the first state is entered here and its values at time 0 are written
  // without a frame. A failed ASSERT leaves this method but not the test that called it.
  void Use(std::string machine) {
    file.text = std::move(machine);
    animator->machine = library.Asset<AnimationMachine>("machine");
    ASSERT_TRUE(animator->machine);
    box->SetActive(false);
    box->SetActive(true);
  }
  // Half a frame of margin keeps rounding from adding or losing a frame: Play(0.5f) runs five
  // frames although the sum of the tenths is not exact.
  void Play(float seconds) {
    for (float played = 0; played < seconds - 0.05f; played += 0.1f) world.Frame(0.1f);
  }
};

// Up gives no seconds and lasts until its last key at 0.4; its transition has no condition and is
// taken when the clip ends. The transition beside the states belongs to no single state, and below
// it is taken from UpIdle.
constexpr const char* WIDGET = R"({
  "states": [
    {"name": "Down", "transitions": [{"to": "Up", "when": "In"}]},
    {"name": "Up", "tracks": [{"object": "Lid", "value": "position", "keys": [[0, [0, -300]], [0.4, [0, 0], "Linear"]]}],
     "transitions": [{"to": "UpIdle"}]},
    {"name": "UpIdle", "transitions": [{"to": "Out", "unless": "In"}]},
    {"name": "Out", "seconds": 0.2},
    {"name": "Open", "seconds": 0.2, "transitions": [{"to": "UpIdle", "trigger": "Shut", "atEnd": true}]}
  ],
  "transitions": [{"to": "Open", "trigger": "Open"}]
})";

TEST_F(AnimatorTest, TellsOfEachStepOfAState) {
  Use(WIDGET);
  std::string told;
  The<AnimationNotices>().updated.Subscribe(*chest.operator->(),
                                            [&](Ref<Animator>, std::string state) { told += state + " "; });
  animator->SetFlag("In", true);
  for (int i = 0; i < 3; ++i) Play(0.1f);
  // A notice names the state that the frame was stepped in, before a transition is followed: the
  // first frame tells of Down although it ends in Up.
  EXPECT_EQ(told, "Down Up Up ");
}

TEST_F(AnimatorTest, GoesFromStateToStateByFlagsTriggersAndTheEndsOfClips) {
  Use(WIDGET);
  std::string left;
  The<AnimationNotices>().left.Subscribe(*chest.operator->(),
                                         [&](Ref<Animator>, std::string state) { left += state + " "; });
  Play(1);
  EXPECT_EQ(animator->StateName(), "Down");
  animator->SetFlag("In", true);
  Play(0.1f);
  EXPECT_EQ(animator->StateName(), "Up");
  // The frame that enters a state also writes its time 0, so the lid already stands at the first
  // key.
  EXPECT_EQ(lid->LocalPosition(), Vector3(0, -300));
  Play(0.2f);
  // 0.2 of 0.4 seconds is half the way from -300 to 0.
  EXPECT_NEAR(lid->LocalPosition().y, -150, 0.1f);
  Play(0.2f);
  // The frame that reaches 0.4 writes the last key and goes on to UpIdle as well.
  EXPECT_EQ(lid->LocalPosition(), Vector3(0, 0));
  EXPECT_EQ(animator->StateName(), "UpIdle");
  // A trigger that no transition names has no effect and logs nothing, as the last check confirms.
  animator->SetTrigger("Nonsense");
  animator->SetTrigger("Shut");  // stays set until it is used
  animator->SetTrigger("Open");
  Play(0.1f);
  EXPECT_EQ(animator->StateName(), "Open");
  Play(0.1f);
  EXPECT_EQ(animator->StateName(), "Open");
  // Open reaches its end at 0.2 and the waiting Shut leads to UpIdle. With In off, UpIdle leads on
  // to Out, but one frame doesn't follow both transitions, so UpIdle can still be seen.
  animator->SetFlag("In", false);
  Play(0.1f);
  EXPECT_EQ(animator->StateName(), "UpIdle");
  Play(1);
  EXPECT_EQ(animator->StateName(), "Out");
  EXPECT_EQ(left, "Down Up UpIdle Open UpIdle ");
  EXPECT_THAT(lines, ElementsAre());
}

TEST_F(AnimatorTest, StartsAnewWithItsObjectUnlessAStateWasAskedFor) {
  Use(WIDGET);
  animator->Play("Open");
  Play(0.1f);
  // Restart stays with the current state, while switching the object off and on goes back to the
  // first one.
  animator->Restart();
  EXPECT_EQ(animator->StateName(), "Open");
  box->SetActive(false);
  box->SetActive(true);
  EXPECT_EQ(animator->StateName(), "Down");
  box->SetActive(false);
  // A state asked for while the box is off outlasts the activation, which would otherwise enter
  // Down.
  animator->Play("UpIdle");
  box->SetActive(true);
  EXPECT_EQ(animator->StateName(), "UpIdle");
  animator->Play("Nowhere");
  EXPECT_EQ(animator->StateName(), "UpIdle");
  EXPECT_THAT(lines, ElementsAre(HasSubstr("Nowhere")));
}

TEST_F(AnimatorTest, MovesEveryKindOfValueAndCallsOperations) {
  // With "waits" no state is entered until Play names one, so the state's name stays empty. Keys
  // without "Linear" jump at their time: the sprite is "ajar" from 0.45 up to 0.9. A single number
  // turns the box about z.
  Use(R"({"waits": true, "states": [{"name": "Win", "seconds": 1, "tracks": [
    {"value": "Chest.glow", "keys": [[0, 0], [1, 10, "Linear"]]},
    {"value": "Chest.coins", "keys": [[0, 0], [1, 100, "Linear"]]},
    {"value": "Chest.locked", "keys": [[0, true], [0.4, false]]},
    {"value": "Chest.enabled", "keys": [[0, true], [0.4, false]]},
    {"value": "Chest.color.a", "keys": [[0, 0], [1, 1, "Linear"]]},
    {"value": "Chest.sprite", "keys": [[0, "shut"], [0.45, "ajar"], [0.9, "open"]]},
    {"value": "angles", "keys": [[0, 0], [1, 180, "Linear"]]},
    {"value": "scale", "keys": [[0, 1], [1, 3, "Linear"]]},
    {"object": "Lid", "value": "active", "keys": [[0, true], [0.2, false, "Linear"]]}
  ], "events": [
    {"time": 0, "operation": "Say", "argument": "start"},
    {"time": 1, "operation": "AnimationDone"}
  ]}]})");
  Play(1);
  EXPECT_EQ(animator->StateName(), "");
  animator->Play("Win");
  // Play writes the values of time 0 at once, before the next frame.
  EXPECT_TRUE(animator->IsPlaying() && chest->locked);
  Play(0.5f);
  EXPECT_FLOAT_EQ(chest->glow, 5);
  EXPECT_EQ(chest->coins, 50);
  EXPECT_EQ(chest->sprite, "ajar");
  // The keys at 0.4 have cleared locked and enabled, and a component that isn't enabled isn't
  // active; the lid went off at 0.2.
  EXPECT_FALSE(chest->locked || lid->IsActive() || chest->IsActive());
  EXPECT_FLOAT_EQ(chest->color.a, 0.5f);
  EXPECT_EQ(chest->color.r, 1);
  EXPECT_NEAR(box->LocalAngles().z, 90, 0.01f);
  EXPECT_NEAR(box->LocalScale().y, 2, 1e-4f);
  EXPECT_EQ(chest->heard, "start ");
  Play(2);
  EXPECT_FALSE(animator->IsPlaying());
  // The chest has been disabled since 0.4, yet the event at 1 reaches it, and just once.
  EXPECT_EQ(chest->heard, "start done ");
  EXPECT_EQ(animator->StateName(), "Win");
}

TEST_F(AnimatorTest, LoopsAndRunsOnRealTime) {
  Use(R"({"states": [{"name": "Ring", "loop": true, "seconds": 0.5, "events": [{"time": 0.3, "operation": "AnimationDone"}]}]})");
  // Rounds of 0.5 seconds bring the event at 0.3, 0.8 and 1.3, which makes three within 1.4
  // seconds.
  Play(1.4f);
  EXPECT_EQ(chest->heard, "done done done ");
  world.clock.scale = 0;
  Play(1);
  EXPECT_EQ(chest->heard, "done done done ");
  animator->onRealTime = true;
  // The place in the round was kept while the clock stood still: between 1.4 and 1.9 the event
  // falls due once, at 1.8.
  Play(0.5f);
  EXPECT_EQ(chest->heard, "done done done done ");
}

TEST_F(AnimatorTest, CallsAnEventOnceARoundAlsoWhenRoundsAreWholeFrames) {
  Use(R"({"states": [{"name": "Ring", "loop": true, "seconds": 1, "events": [{"time": 0.5, "operation": "Say", "argument": "!"}]}]})");
  // Here the event and the end of a round fall on the edges of frames, where rounding could make
  // an event come twice or not at all.
  for (int frame = 0; frame < 20 * FRAMES_PER_SECOND; ++frame) world.Frame(1.f / FRAMES_PER_SECOND);
  EXPECT_EQ(std::ranges::count(chest->heard, '!'), 20);
}

TEST_F(AnimatorTest, AnEventMayDestroyItsObjectOrGoElsewhere) {
  Use(R"({"states": [
    {"name": "One", "events": [{"time": 0.1, "operation": "Play", "argument": "Two"}, {"time": 0.1, "operation": "AnimationDone"}]},
    {"name": "Two"}]})");
  // Play is an operation of the animator too, so the first event goes to Two. The second is due at
  // the same time but belongs to the state that was left, and is dropped.
  Play(0.3f);
  EXPECT_EQ(animator->StateName(), "Two");
  EXPECT_EQ(chest->heard, "");
  The<AnimationNotices>().left.Subscribe(*chest.operator->(), [this] { Destroy(box); });
  // Leaving Two tells the subscriber, which destroys the box and with it the animator whose Play
  // is still under way.
  animator->Play("One");
  EXPECT_FALSE(animator);
  Play(0.5f);
  EXPECT_THAT(lines, ElementsAre());
}

TEST_F(AnimatorTest, WhatIsMissingIsLoggedAndTheRestPlays) {
  Use(R"({"states": [{"name": "One", "tracks": [
    {"object": "Lock", "value": "scale", "keys": [[0, 1]]},
    {"value": "Chest.weight", "keys": [[0, 1]]},
    {"value": "colour", "keys": [[0, 1]]},
    {"value": "Chest.glow", "keys": [[0, 7]]}]}]})");
  // No frame has run: entering the state wrote the 7. The three tracks without a target log one
  // line apiece, in their order, and don't hold up the fourth.
  EXPECT_EQ(chest->glow, 7);
  EXPECT_THAT(lines, ElementsAre(HasSubstr("Lock"), HasSubstr("Chest.weight"), HasSubstr("colour")));
}

TEST_F(AnimatorTest, TheClassesOfTheFolderDescribeTheirBases) {
  AddEngineClasses(The<ClassList>());
  EXPECT_THAT(The<ClassList>().Faults(), ElementsAre());
}

}  // namespace
}  // namespace Velmora
