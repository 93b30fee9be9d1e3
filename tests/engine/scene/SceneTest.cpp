/*
 * Checks in which order a scene calls its components, and what becomes of objects that are made,
 * switched or destroyed in the middle of those calls. Objects carry a Diarist that writes a line
 * per callback; a test acts, sometimes through a deed that fires on such a line, and compares the
 * text collected since it was last taken. Some callbacks come at once, others wait for a frame, so
 * tests read the diary both before and after running one. Lookup by path and tag, delayed
 * destruction, pausing, shutdown and scene loading are covered as well.
 */
#include <gmock/gmock.h>

#include "engine/scene/Scene.h"
#include "tests/engine/scene/Diarist.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

class SceneTest : public testing::Test {
 protected:
  /// An object that writes its diary.
  static Ref<SceneObject> New(std::string_view name, Ref<SceneObject> parent = {}) {
    const Ref<SceneObject> object = NewObject(name, parent);
    object->Add<Diarist>();
    return object;
  }
  static std::string Took() { return The<Diary>().Take(); }
  static void On(const char* line, std::function<void()> deed) { The<Diary>().On(line, std::move(deed)); }
  // Lines left from before the frame come first in the result, so tests take them beforehand where
  // they don't matter.
  std::string Frame() {
    world.Frame(0.1f);
    return Took();
  }

  // Declared first because the references below are taken from the running World and must not
  // outlive it.
  World world;
  Diary& diary = The<Diary>();
  Scene& scene = The<Scene>();
  LoggedLines logged;
};

TEST_F(SceneTest, ATreeIsBuiltThenWakesThenIsEnabledAndStartsInTheNextFrame) {
  const Ref<SceneObject> source = New("A");
  New("B", New("C", source));
  New("D", source)->SetActive(false);
  EXPECT_EQ(Took(),
            "A.Awake A.OnEnable C.Awake C.OnEnable B.Awake B.OnEnable D.Awake D.OnEnable D.OnDisable");
  source->SetActive(false);
  Took();

  // A copy of a switched-off object stays asleep. Switched on, the tree wakes as a whole before
  // any of it is enabled, parents first. D is off itself, so it has no line until both it and its
  // parents are on.
  const Ref<SceneObject> copy = Copy(source);
  EXPECT_FALSE(copy->IsActive());
  EXPECT_EQ(Took(), "");
  copy->name = "A";
  copy->SetActive(true);
  EXPECT_EQ(Took(), "A.Awake C.Awake B.Awake A.OnEnable C.OnEnable B.OnEnable");
  EXPECT_EQ(Frame(), "A.Start C.Start B.Start");
  copy->SetActive(false);
  copy->Find("D")->SetActive(true);
  EXPECT_EQ(Took(), "A.OnDisable C.OnDisable B.OnDisable");
  copy->SetActive(true);
  EXPECT_EQ(Took(), "D.Awake A.OnEnable C.OnEnable B.OnEnable D.OnEnable");
  EXPECT_EQ(Frame(), "D.Start");
  Destroy(copy);
  EXPECT_EQ(Took(), "A.OnDisable C.OnDisable B.OnDisable D.OnDisable");
  EXPECT_EQ(Frame(), "A.OnDestroy C.OnDestroy B.OnDestroy D.OnDestroy");
}

TEST_F(SceneTest, StartComesBeforeTheFirstStepAlsoForWhatAnothersStartMakes) {
  New("A")->Get<Diarist>()->alsoSteps = true;
  On("A.Start", [] { New("B")->Get<Diarist>()->alsoSteps = true; });
  On("B.Update", [] { New("C")->Get<Diarist>()->alsoSteps = true; });
  Took();
  // What A's Start makes still starts and steps in this frame. C comes out of an Update, too late
  // for this frame's starts, so its Start and first steps wait for the next.
  EXPECT_EQ(
      Frame(),
      "A.Start B.Awake B.OnEnable B.Start A.Update B.Update C.Awake C.OnEnable A.LateUpdate B.LateUpdate");
  EXPECT_EQ(Frame(), "C.Start A.Update B.Update C.Update A.LateUpdate B.LateUpdate C.LateUpdate");
}

TEST_F(SceneTest, WhatIsSwitchedOffBeforeItStartsStartsWhenItIsFirstOn) {
  // A tooltip that hides itself when it wakes.
  On("Tip.Awake", [this] { scene.Root("Tip")->SetActive(false); });
  const Ref<SceneObject> tip = New("Tip");
  EXPECT_EQ(Took() + Frame(), "Tip.Awake");
  tip->SetActive(true);
  EXPECT_EQ(Took() + " " + Frame(), "Tip.OnEnable Tip.Start");

  const Ref<Diarist> off = New("Off")->Get<Diarist>();
  off->SetEnabled(false);
  EXPECT_EQ(Took() + Frame(), "Off.Awake Off.OnEnable Off.OnDisable");
  off->alsoSteps = true;
  off->SetEnabled(true);
  EXPECT_EQ(Took() + " " + Frame(), "Off.OnEnable Off.Start Off.Update Off.LateUpdate");
  off->SetEnabled(false);
  EXPECT_EQ(Frame(), "Off.OnDisable");
}

TEST_F(SceneTest, CallbacksMayChangeTheTreeThatIsOnItsWay) {
  const Ref<SceneObject> top = NewObject("Top");
  top->SetActive(false);
  for (const char* name : {"A", "B", "C", "D"}) New(name, top);
  // A takes B away before it wakes, C switches the whole tree off and on again.
  On("A.Awake", [=] { Destroy(top->Find("B")); });
  // D is not enabled yet when the tree goes off, so it gets no OnDisable, and the outer pass must
  // not enable it a second time. The second C.OnEnable sets off nothing, because Diary takes a
  // deed out before running it; otherwise this would not end.
  On("C.OnEnable", [=] {
    top->SetActive(false);
    top->SetActive(true);
  });
  top->SetActive(true);
  EXPECT_EQ(Took(),
            "A.Awake C.Awake D.Awake A.OnEnable C.OnEnable A.OnDisable C.OnDisable A.OnEnable C.OnEnable "
            "D.OnEnable");
  EXPECT_EQ(Frame(), "A.Start C.Start D.Start");
}

TEST_F(SceneTest, DestroyedIsGoneAtOnceForOthersAndUsableUntilTheFrameEnds) {
  const Ref<SceneObject> table = New("Table"), seat = New("Seat", table);
  const Ref<Diarist> diarist = seat->Get<Diarist>();
  // A destroyed object tests false at once, but calls through its references work until the frame
  // ends. Destroying it again here adds no lines.
  On("Seat.OnDisable", [=] {
    EXPECT_FALSE(table);
    EXPECT_FALSE(seat->Parent());
    EXPECT_EQ(seat->Path(), "/Table/Seat");
    EXPECT_EQ(seat->Get<Diarist>()->Object(), seat);
    Destroy(table);
    Destroy(seat);
  });
  Destroy(table);
  EXPECT_FALSE(seat);
  EXPECT_FALSE(diarist);
  EXPECT_FALSE(diarist->IsActive());
  EXPECT_FALSE(scene.Root("Table"));

  // A new one of the same name in the same step.
  const Ref<SceneObject> again = New("Table");
  EXPECT_EQ(scene.Find("Table"), again);
  EXPECT_EQ(Took(),
            "Table.Awake Table.OnEnable Seat.Awake Seat.OnEnable Table.OnDisable Seat.OnDisable "
            "Table.Awake Table.OnEnable");
  EXPECT_EQ(Frame(), "Table.Start Table.OnDestroy Seat.OnDestroy");
  // Now the object is gone: using the reference throws, while comparing or destroying it does not.
  EXPECT_THROW(seat->Path(), std::logic_error);
  EXPECT_THROW(diarist->IsActive(), std::logic_error);
  EXPECT_NE(seat, again);
  Destroy(seat);
}

TEST_F(SceneTest, ARemovedComponentIsNotFoundAnyMore) {
  const Ref<SceneObject> seat = New("Seat");
  const Ref<Diarist> old = seat->Get<Diarist>();
  Destroy(old);
  EXPECT_FALSE(seat->Get<Diarist>());
  const Ref<Diarist> next = seat->Add<Diarist>();
  EXPECT_EQ(seat->Get<Component>(), next);
  EXPECT_EQ(old->Object(), seat);
  Took();
  // Start belongs to the new component, OnDestroy to the removed one.
  EXPECT_EQ(Frame(), "Seat.Start Seat.OnDestroy");
  EXPECT_THROW(old->Object(), std::logic_error);
}

TEST_F(SceneTest, WhatIsPutIntoADyingObjectGoesWithIt) {
  const Ref<SceneObject> pile = New("Pile"), chip = New("Chip");
  Destroy(pile);
  Took();
  // The three test false without a Destroy of their own. chip was awake, so it gets OnDisable and
  // OnDestroy; made and copied did not wake and write nothing.
  chip->SetParent(pile);
  const Ref<SceneObject> made = New("New", pile), copied = Copy(made, {.parent = pile});
  for (const auto& object : {chip, made, copied}) EXPECT_FALSE(object);
  EXPECT_EQ(made->Parent(), pile);
  EXPECT_EQ(Frame(), "Chip.OnDisable Pile.OnDestroy Chip.OnDestroy");
  EXPECT_THAT(scene.Roots(), SizeIs(0));
  EXPECT_THROW(NewObject("Lost", pile), std::logic_error);
}

TEST_F(SceneTest, WhatIsMadeAndDestroyedWhileOthersEndIsTakenDownInTheSameFrame) {
  const Ref<SceneObject> page = New("Page"), spark = New("Spark");
  New("Row", page);
  // Runs while the frame is taking down what was destroyed, so more arrives during that work; the
  // late objects and spark must still go in this frame.
  On("Page.OnDestroy", [=] {
    for (int i = 0; i < 10; ++i) New("Late", page);
    Destroy(spark);
  });
  Destroy(page);
  Frame();
  EXPECT_THROW(spark->Path(), std::logic_error);
  EXPECT_THAT(scene.Roots(), SizeIs(0));
}

TEST_F(SceneTest, OneBrokenCallbackIsLoggedWithItsPlaceAndTheOthersRun) {
  New("B", New("A"));
  New("C");
  Frame();
  scene.Root("A")->Find<Diarist>("B")->alsoSteps = true;
  scene.Root("C")->Get<Diarist>()->alsoSteps = true;
  // Calling through an empty reference throws. Diary adds the line before it runs the deed, so
  // B.Update is still listed.
  On("B.Update", [] { Ref<SceneObject>()->SetActive(true); });
  // An int is no std::exception, so there is no text to log.
  On("C.OnDisable", [] { throw 5; });
  EXPECT_EQ(Frame(), "B.Update C.Update B.LateUpdate C.LateUpdate");
  Destroy(scene.Root("C"));
  EXPECT_THAT(logged, ElementsAre(HasSubstr("/A/B: Diarist.Update: A reference to Velmora::SceneObject"),
                                  "/C: Diarist.OnDisable: an exception without a text"));
}

TEST_F(SceneTest, DelayedDestructionRunsOnGameTime) {
  const Ref<SceneObject> spark = NewObject("Spark"), flame = New("Flame");
  DestroyAfter(spark, 0.3f);
  DestroyAfter(flame->Get<Diarist>(), 0.1f);
  Took();
  // At scale 0 the five frames add no game time. At scale 1 a frame adds 0.1, so the Diarist goes
  // in the first and spark, due at 0.3, in the third.
  world.clock.scale = 0;
  for (int i = 0; i < 5; ++i) Frame();
  EXPECT_TRUE(flame->Get<Diarist>());
  world.clock.scale = 1;
  EXPECT_EQ(Frame(), "Flame.OnDisable Flame.OnDestroy");
  Frame();
  EXPECT_TRUE(spark);
  Frame();
  EXPECT_FALSE(spark);
  EXPECT_TRUE(flame);
}

TEST_F(SceneTest, ObjectsAreFoundByNameByPathAndByTag) {
  const Ref<SceneObject> viewport = NewObject("Viewport"), camera = NewObject("MainCamera", viewport);
  const Ref<SceneObject> hidden = NewObject("Timers", viewport),
                         body = NewObject("Body", NewObject("Dialog"));
  const Ref<SceneObject> card = NewObject("StripCard", body), timers = NewObject("Timers", card);
  hidden->SetActive(false);
  camera->tag = card->tag = hidden->tag = "Seen";
  // A leading slash ties the first name to a root; without it the path may begin anywhere, but
  // further names must be direct children. Objects that are off are skipped, so "Timers" finds the
  // one under StripCard.
  const struct {
    const char* path;
    Ref<SceneObject> object;
  } CASES[] = {
      {"Timers", timers},
      {"/Viewport/MainCamera", camera},
      {"Viewport/MainCamera", camera},
      {"Body/StripCard", card},
      {"/Body/StripCard", {}},
      {"/Viewport", viewport},
      {"Viewport/Timers", {}},
      {"timers", {}},
      {"/MainCamera", {}},
      {"Dialog/StripCard", {}},
      {"", {}},
      {"/", {}},
  };
  for (const auto& [path, object] : CASES) EXPECT_EQ(scene.Find(path), object) << path;
  EXPECT_THAT(scene.FindTagged("Seen"), ElementsAre(camera, card));
}

TEST_F(SceneTest, PauseReachesActiveObjectsAndTheEndComesYoungestFirst) {
  auto game = std::make_unique<World>();
  New("Managers");
  New("Page", New("Views"));
  New("Hidden")->SetActive(false);
  Took();
  // Just a change counts: false is the state already there and the second true repeats the first,
  // which leaves one round of Pause.
  for (const bool paused : {false, true, true}) The<Scene>().PauseApplication(paused);
  EXPECT_EQ(Took(), "Managers.Pause Views.Pause Page.Pause");
  std::string end;
  // The diary goes with its World, so its text is taken in the last expected callback. Late writes
  // nothing, as it does not wake any more.
  On("Managers.OnDestroy", [&end] {
    NewObject("Late")->Add<Diarist>();
    end = Took();
  });
  game.reset();
  EXPECT_EQ(end,
            "Managers.Quit Views.Quit Page.Quit Hidden.OnDestroy Views.OnDisable Page.OnDisable "
            "Views.OnDestroy Page.OnDestroy Managers.OnDisable Managers.OnDestroy");
}

TEST_F(SceneTest, LoadingASceneReplacesAllButWhatSurvivesAndWakesItAsOne) {
  const Ref<SceneObject> managers = New("Managers"), source = NewObject("Lobby");
  New("Old");
  managers->survivesSceneLoad = true;
  source->SetActive(false);
  const Ref<SceneObject> a = New("A", source), b = New("B", source);
  a->Get<Diarist>()->friendly = b->Get<Diarist>();
  Took();
  // The children of Lobby become roots of their own and keep their names and the reference between
  // them. managers hears nothing of the change.
  scene.Load(source);
  EXPECT_EQ(Took(), "Old.OnDisable A.Awake B.Awake A.OnEnable B.OnEnable");
  EXPECT_THAT(scene.Roots(), ElementsAre(managers, scene.Root("A"), scene.Root("B")));
  EXPECT_EQ(scene.Root("A")->Get<Diarist>()->friendly->Object(), scene.Root("B"));
}

}  // namespace
}  // namespace Velmora
