/*
 * Tests the small components that scenes and dialogs are built from: tab sets, switches driven by
 * facts, animation triggers, material overrides, screen anchors, scaling, text copies and lock
 * displays. Most tests build a few bare objects, set a component's fields directly, and let frames
 * pass where it acts on start or update. What is switched on is read back as a string of object
 * numbers, so "0124" means that the objects 0, 1, 2 and 4 are active. The fixtures build on one
 * another, adding tabs or a camera with nine anchors.
 */
#include <gmock/gmock.h>

#include "engine/draw/Camera.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/text/RichText.h"
#include "game/ShippedContent.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/EventComponents.h"
#include "game/events/EventManager.h"
#include "game/framework/scene/AnimationTriggerController.h"
#include "game/framework/scene/CameraManager.h"
#include "game/framework/scene/InterfaceComponents.h"
#include "game/framework/scene/MaterialOverrideController.h"
#include "game/framework/scene/ScreenFitting.h"
#include "game/framework/scene/TabSetController.h"
#include "game/framework/text/RichTextHelper.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

// The list holds objects named after their own index, which is what lets Shown() report them as
// digits.
struct InterfaceComponentsTest : TestWorld {
  std::vector<Ref<SceneObject>> objects;

  // Numbering begins at 0 in each call, so a second call in the same test would repeat names.
  void NewObjects(int count) {
    for (int i = 0; i < count; ++i) objects.push_back(NewObject(std::to_string(i)));
  }
  /// The numbers of those that are switched on.
  std::string Shown() const {
    std::string shown;
    for (const Ref<SceneObject>& object : objects) {
      // The names are joined without a separator, which stays readable only up to ten objects.
      if (object->IsActive()) shown += object->name;
    }
    return shown;
  }
  static Ref<Sprite> NewSprite(Ref<SceneObject> parent = {}) {
    return NewObject("Sprite", parent)->Add<Sprite>();
  }
};

/// Three tabs, the objects 0 to 2, with frames 3 to 5.
struct TabSetTest : InterfaceComponentsTest {
  Ref<TabSetController> tabs = NewObject("Tabs")->Add<TabSetController>();

  TabSetTest() {
    NewObjects(6);
    // Tab i is paired with frame i + 3, so choosing tab 1 shows object 4. The pairs are in place
    // before the first frame passes.
    for (std::size_t i = 0; i < 3; ++i) tabs->tabSet.push_back({objects[i], objects[i + 3]});
  }
};

TEST_F(TabSetTest, ATabShowsItsFrame) {
  tabs->transitionType = TabSetController::TabFrameTransitionType::Sprite_Color_Transition;
  tabs->initialStartingTab = 1;
  const Ref<Sprite> first = objects[0]->Add<Sprite>(), second = objects[1]->Add<Sprite>();
  Frames();
  // The frame of the initial tab, object 4, is on and the other two frames are off. The tab
  // buttons stay on and differ only in colour.
  EXPECT_EQ(Shown(), "0124");
  EXPECT_EQ(first->color, Color::Clear());
  EXPECT_EQ(second->color, Color::White());

  tabs->TabButtonPressed(objects[2]);
  EXPECT_EQ(Shown(), "0125");
  // Numbers just outside the three tabs, a frame passed as a button, and an empty object are all
  // ignored, and tab 2 stays open.
  for (const int index : {-1, 3}) tabs->ShowTabFrameByTabIndex(index);
  tabs->TabButtonPressed(objects[3]);
  tabs->TabButtonPressed({});
  EXPECT_EQ(Shown(), "0125");
}

TEST_F(TabSetTest, ATabThatIsNotEnabledOpensOnlyByItsFrame) {
  Frames();
  tabs->transitionType = TabSetController::TabFrameTransitionType::Sprite_Color_Transition;
  // Switches the frames on as well, so that it shows later which of them the tab set turns off.
  for (const Ref<SceneObject>& tab : objects) tab->SetActive(true);
  tabs->ShowTabButtonForFrame(false, objects[4]);
  // Button 1 has just been hidden, so pressing it must leave all frames as they are.
  tabs->TabButtonPressed(objects[1]);
  EXPECT_EQ(Shown(), "02345");
  tabs->ShowTabFromFrameSceneObjRef(objects[4]);
  // Opening tab 1 by its frame closes the frames 3 and 5, but doesn't bring its button back.
  EXPECT_EQ(Shown(), "024");
  tabs->EnableAllTabButtons(false);
  tabs->TabButtonPressed(objects[0]);
  EXPECT_EQ(Shown(), "024");

  EXPECT_TRUE(log.empty());
  // A button isn't one of the frames; unlike a wrong press, this is logged.
  tabs->ShowTabFromFrameSceneObjRef(objects[0]);
  EXPECT_EQ(log.size(), 1u);
}

TEST_F(TabSetTest, InactiveTabsStandOnEachOther) {
  tabs->transitionType = TabSetController::TabFrameTransitionType::Movement_InactiveStack;
  tabs->stack_ActiveItemPosition = {0, -50};
  tabs->stack_InactiveBasePosition = {0, 100};
  // The picture is 30 high, and that height is the step from one inactive tab to the next.
  const auto art = CollectionOf(std::make_shared<Texture>(), 1, Rect{0, 0, 80, 30});
  for (std::size_t i = 0; i < 3; ++i) {
    const Ref<Sprite> sprite = objects[i]->Add<Sprite>();
    sprite->collection = art;
    sprite->sprite = art->sprites[0].name;
  }
  const auto heights = [this] {
    return std::vector{objects[0]->LocalPosition().y, objects[1]->LocalPosition().y,
                       objects[2]->LocalPosition().y};
  };
  Frames();
  // Tab 0 is active at -50; the others begin at the base of 100, and the second of them stands at
  // 100 + 30.
  EXPECT_THAT(heights(), ElementsAre(-50, 100, 130));
  tabs->TabButtonPressed(objects[2]);
  // With tab 2 active, tab 1 remains at the base and tab 0 now stands 30 above it.
  EXPECT_THAT(heights(), ElementsAre(130, 100, -50));
}

struct Fact : SolvantaBoolDataSource {
  bool holds = false;
  // Unequal means exactly one of the two is true, so invertValue turns the answer round.
  bool GetValue() override { return holds != invertValue; }
};

TEST_F(InterfaceComponentsTest, FactsDecideWhatShows) {
  NewObjects(6);
  const Ref<SceneObject> panel = NewObject("Panel");
  const Ref<Fact> a = panel->Add<Fact>(), b = panel->Add<Fact>();
  const auto one = panel->Add<SceneObject1to2Multiplexor>();
  one->boolSourceA = a;
  one->sceneObjectsForAFalse = {objects[0]};
  one->sceneObjectsForATrue = {objects[1]};
  const auto two = panel->Add<SceneObject2to4Multiplexor>();
  two->boolSourceA = a, two->boolSourceB = b;
  two->sceneObjectsForAFalseBFalse = {objects[2]};
  // Object 4 is in this list and the next, so it must stay on whenever the chosen list has it,
  // even if the other list is switched off. No list is set for A true and B false.
  two->sceneObjectsForAFalseBTrue = {objects[3], objects[4]};
  two->sceneObjectsForATrueBTrue = {objects[4], objects[5]};

  const struct {
    bool a, b;
    // Both components add to it: for false and true, 0 comes from the first and 3 and 4 from the
    // second.
    const char* shown;
  } cases[] = {{false, false, "02"}, {false, true, "034"}, {true, false, "1"}, {true, true, "145"}};
  for (const auto& [aHolds, bHolds, shown] : cases) {
    a->holds = aHolds, b->holds = bHolds;
    // The facts themselves announce no change; switching the panel off and on makes both
    // components read them again.
    panel->SetActive(false);
    panel->SetActive(true);
    EXPECT_EQ(Shown(), shown);
  }
  a->invertValue = true;
  one->CheckSources();
  // A now reads false, but only the first component was asked to check. It goes from 1 to 0, while
  // the second still shows 4 and 5.
  EXPECT_EQ(Shown(), "045");
  EXPECT_TRUE(panel->Add<SolvantaBoolDataSource>()->GetValue());
}

TEST_F(InterfaceComponentsTest, AnimationsPlayWhenSwitchedOnOrByNumber) {
  const Ref<SceneObject> panel = NewObject("Panel");
  // Kept off until the triggers are set, because switching it on is what starts the flagged ones.
  panel->SetActive(false);
  const auto machine = std::make_shared<AnimationMachine>();
  for (const char* name : {"Idle", "Intro", "Small", "Big"}) machine->states.emplace_back().name = name;
  const Ref<Animator> chips = NewObject("Chips")->Add<Animator>(),
                      title = NewObject("Title")->Add<Animator>();
  chips->machine = title->machine = machine;
  const auto controller = panel->Add<AnimationTriggerController>();
  // The flag marks a trigger that runs when the object is switched on. The last one is flagged but
  // has no animator, and must be passed over.
  controller->triggers = {
      {"Small", chips, false}, {"Intro", title, true}, {"Big", chips, false}, {"Big", {}, true}};

  panel->SetActive(true);
  EXPECT_EQ(title->StateName(), "Intro");
  EXPECT_NE(chips->StateName(), "Small");
  // Only 2 is usable: -1 and 4 are out of range and 3 has no animator. "Big" must survive the
  // three that follow it.
  for (const int index : {2, -1, 3, 4}) controller->RunTrigger(index);
  EXPECT_EQ(chips->StateName(), "Big");
}

TEST_F(InterfaceComponentsTest, MaterialOverridesVanishWhenDisabled) {
  const Ref<Sprite> sprite = NewSprite(), child = NewSprite(sprite->Object());
  child->material = std::make_shared<Material>();
  // Of the two sprites only the child has a material that knows "_Glow", so only there may that
  // override arrive.
  child->material->values.values = {{"_Glow", {}}};
  const auto controller = sprite->Object()->Add<MaterialOverrideController>();
  controller->properties.resize(2);
  controller->properties[0].name = "_Color";
  controller->properties[0].colorValue = {1, 0, 0, 1};
  controller->properties[1].name = "_Glow";
  controller->properties[1].type = MaterialOverrideProperty::PropType::Float;
  controller->properties[1].floatValue = 3;
  Frames();
  EXPECT_EQ(sprite->MaterialColor("_Color"), Color(1, 0, 0, 1));
  EXPECT_EQ(sprite->overrides.values.size(), 1u) << "Its material has no glow";
  EXPECT_EQ(child->MaterialNumber("_Glow"), 3);

  controller->SetAlpha(0.5f);
  EXPECT_EQ(controller->GetAlpha(), 0.5f);
  // The alpha belongs to the controller's colour property, which changes at once; the sprites get
  // it at the next refresh.
  EXPECT_EQ(controller->GetColor(), Color(1, 0, 0, 0.5f));
  Frames(2);
  EXPECT_EQ(sprite->MaterialColor("_Color"), Color(1, 0, 0, 1)) << "Nobody asked for an update";
  controller->refreshMode = MaterialOverrideRefreshMode::EveryFrame;
  Frames();
  EXPECT_EQ(sprite->MaterialColor("_Color"), Color(1, 0, 0, 0.5f));

  controller->refreshMode = MaterialOverrideRefreshMode::OnStart;
  const Ref<Sprite> later = NewSprite(sprite->Object());
  Frames(2);
  // A sprite added below the controller later gets the overrides too, even though the mode isn't
  // EveryFrame.
  EXPECT_EQ(later->MaterialColor("_Color"), Color(1, 0, 0, 0.5f));
  controller->SetEnabled(false);
  // Disabling clears the overrides of all three, including the sprite that joined late.
  for (const Ref<Sprite>& shown : {sprite, child, later}) EXPECT_EQ(shown->overrides, MaterialValues());
}

TEST_F(InterfaceComponentsTest, OverridingManyMaterialsInEveryFrameIsWarnedOf) {
  // Ten active sprites are still accepted, eleven are not.
  for (const int count : {10, 11}) {
    const Ref<SceneObject> group = NewObject("Group");
    for (int i = 0; i < count; ++i) NewSprite(group);
    NewSprite(group)->Object()->SetActive(false);  // doesn't count
    group->Add<MaterialOverrideController>()->refreshMode = MaterialOverrideRefreshMode::EveryFrame;
    Frames(3);
    // Gives 0 and then 1. Over three frames there is only one warning, and the first group, still
    // in the scene, adds none.
    EXPECT_EQ(std::ssize(log), count - 10);
  }
}

struct ScreenFittingTest : InterfaceComponentsTest {
  Ref<SceneObject> viewport = NewObject("Viewport");
  Ref<Camera> camera = NewObject("MainCamera", viewport)->Add<Camera>();
  Ref<Sprite2DCameraNinePointAnchor> anchors = NewObject("Anchors")->Add<Sprite2DCameraNinePointAnchor>();
  std::vector<Ref<CameraAnchor>> all;

  ScreenFittingTest() {
    using A = Sprite2DCameraNinePointAnchor;
    // The order, row by row from the upper left, is the one the tests count on: all[0] is the
    // upper left and all[8] the lower right.
    for (const auto anchor :
         {&A::upperLeft, &A::upperCenter, &A::upperRight, &A::middleLeft, &A::middleCenter, &A::middleRight,
          &A::lowerLeft, &A::lowerCenter, &A::lowerRight}) {
      all.push_back(NewObject("Anchor", anchors->Object())->Add<CameraAnchor>());
      // The operator is called by name to get the plain pointer that ->* needs to reach the chosen
      // field.
      anchors.operator->()->*anchor = all.back();
    }
  }
  std::vector<Vector2> PresentOffsets() const {
    std::vector<Vector2> offsets;
    for (const Ref<CameraAnchor>& anchor : all) offsets.push_back(anchor->offset);
    return offsets;
  }
};

TEST_F(ScreenFittingTest, AnchorsKeepClearOfTheEndsOfLongScreens) {
  // Written into each anchor before every case. Where it is still there afterwards, the anchor
  // wasn't touched, which differs from being set to zero.
  constexpr Vector2 KEPT{7, 7};
  using Offsets = std::vector<Vector2>;
  const struct {
    const char* what;
    int width, height;
    Sprite2DCameraNinePointAnchor::Screen screen;
    // Long screens keep 120 units clear at both ends: for the tall one that is 5 - 120 = -115
    // above and 5 + 120 = 125 below. At 1990 by 1000, a ratio of 1.99, nothing is kept clear yet;
    // at 2340 by 1080, about 2.17, it is.
    Offsets offsets;
  } cases[] = {
      {"16:9",
       1280,
       720,
       {.portraitCamerasOffsetY = 5},
       {{0, 5}, {0, 5}, {0, 5}, KEPT, KEPT, KEPT, {0, 5}, {0, 5}, {0, 5}}},
      {"wide",
       2340,
       1080,
       {},
       {{120, 0}, KEPT, {-120, 0}, {120, 0}, KEPT, {-120, 0}, {120, 0}, KEPT, {-120, 0}}},
      {"tall",
       1080,
       2340,
       {.portraitCamerasOffsetY = 5},
       {{0, -115}, {0, -115}, {0, -115}, KEPT, KEPT, KEPT, {0, 125}, {0, 125}, {0, 125}}},
      {"wide and boxed",
       2340,
       1080,
       {.portraitCamerasOffsetY = 5, .isScreenBoxed = true},
       {{120, 0}, {}, {-120, 0}, {120, 0}, {}, {-120, 0}, {120, 0}, {}, {-120, 0}}},
      {"boxed in portrait", 2340, 1080, {.isPortrait = true, .isScreenBoxed = true}, Offsets(9)},
      {"just not wide", 1990, 1000, {}, {{}, {}, {}, KEPT, KEPT, KEPT, {}, {}, {}}},
  };
  for (const auto& [what, width, height, screen, offsets] : cases) {
    world.The<Gpu>().Resize(width, height);
    // Replaces the whole shared setting, so no flag of the previous case is carried over.
    The<Sprite2DCameraNinePointAnchor::Screen>() = screen;
    for (const Ref<CameraAnchor>& anchor : all) anchor->offset = KEPT;
    anchors->UpdateAnchorOffset();
    EXPECT_EQ(PresentOffsets(), offsets) << what;
  }
}

TEST_F(ScreenFittingTest, WhatIsAnchoredHangsFromAnAnchorMadeForTheScreen) {
  world.The<Gpu>().Resize(2340, 1080);
  The<Sprite2DCameraNinePointAnchor::Screen>().isPortrait = true;
  NewObjects(1);
  anchors->AnchorSceneObject(objects[0], AnchorLocation::LowerRight, {1, 2, 3});
  EXPECT_EQ(objects[0]->Parent(), all[8]->Object());
  EXPECT_EQ(objects[0]->LocalPosition(), Vector3(1, 2, 3));
  // No update was asked for: hanging an object from an anchor brings that anchor's offset and
  // native bounds up to date, and leaves the native bounds of the upper left one alone.
  EXPECT_EQ(all[8]->offset, Vector2(-120, 0));
  EXPECT_TRUE(all[8]->nativeBounds);
  EXPECT_FALSE(all[0]->nativeBounds);
  anchors->UpdateAnchorNativeBound();
  EXPECT_TRUE(all[0]->nativeBounds);
  EXPECT_EQ(anchors->AnchorTemplate(objects[0], AnchorLocation::UpperLeft)->Parent(), all[0]->Object());
  // The nine places are numbered 0 to 8, so 9 is the first without an anchor.
  EXPECT_THROW(anchors->GetAnchorPosition(AnchorLocation(9)), std::out_of_range);
}

TEST_F(ScreenFittingTest, LayoutsOnlyShrinkAndNotForALittle) {
  const Ref<AutoScale> layout = NewObject("Layout")->Add<AutoScale>();
  layout->offsetToPivot = {100, 0, 0};
  layout->postOffset = {1, 2, 3};
  // At width 2300 the scale of 0.9485 implies a full width of about 2425. 2350 would need about
  // 0.97, which is too little to bother with, and 3000 isn't enlarged. Going from the first case
  // to the second also shows that the scale is set afresh and doesn't build up.
  const std::pair<int, float> cases[] = {{2300, 0.9485f}, {2350, 1}, {3000, 1}};
  for (const auto& [width, scale] : cases) {
    world.The<Gpu>().Resize(width, 1536);
    layout->UpdateScale();
    EXPECT_NEAR(layout->Object()->LocalScale().x, scale, 1e-4);
    EXPECT_EQ(layout->Object()->LocalScale().z, 1);
    // The pivot's offset shrinks with the layout and postOffset doesn't: 94.85 + 1 for the first
    // width, 100 + 1 for the others.
    EXPECT_NEAR(layout->Object()->LocalPosition().x, 100 * scale + 1, 0.01);
  }
}

TEST_F(ScreenFittingTest, SizesAndPlacesAreTakenOver) {
  NewObjects(2);
  objects[0]->SetLocalScale({2, -2, 0});
  const Ref<SceneObject> retained = NewObject("Retained", objects[0]);
  retained->Add<RetainScale>();
  const Ref<PositionSetter> setter = NewObject("Setter")->Add<PositionSetter>();
  setter->Object()->SetLocalPosition({5, 6, 7});
  setter->sceneObjectToSet = objects[1];
  const auto art = CollectionOf(std::make_shared<Texture>(), 1, Rect{0, 0, 80, 30});
  const Ref<Sprite> bar = NewSprite();
  bar->collection = art;
  bar->sprite = art->sprites[0].name;
  const auto mirror = bar->Object()->Add<ParticleSizeMirrorRectT>();
  mirror->particles = NewObject("Sparks")->Add<ParticleSystem>();

  Frames();
  // The inverse of the parent's scale, axis by axis and with its sign: 1 / 2 and 1 / -2. Zero has
  // no inverse, so that axis gets 1.
  EXPECT_EQ(retained->LocalScale(), Vector3(0.5f, -0.5f, 1));
  EXPECT_EQ(objects[1]->WorldPosition(), Vector3(5, 6, 7));
  // The width of the picture, not its height of 30.
  EXPECT_EQ(mirror->particles->startSize.high, 80);
  objects[1]->SetLocalPosition({});
  Frames();
  // The place was taken over once at the start; an object moved afterwards is left where it is.
  EXPECT_EQ(objects[1]->WorldPosition(), Vector3());
}

TEST_F(InterfaceComponentsTest, TextsReachTheirCopies) {
  const Ref<RichText> source = NewObject("Source")->Add<RichText>(),
                      copy = NewObject("Copy")->Add<RichText>(),
                      underlay = NewObject("Underlay", source->Object())->Add<RichText>();
  const Ref<CopyTextMesh> copier = NewObject("Copier")->Add<CopyTextMesh>();
  copier->sourceTextMesh = source;
  copier->destTextMeshes = {copy};
  RichTextHelper::SetTextWithUnderlay(source, "12 chips");
  // An empty target is simply ignored.
  RichTextHelper::SetTextWithUnderlay({}, "nobody");
  Frames();
  EXPECT_EQ(underlay->text, "12 chips");
  EXPECT_EQ(copy->text, "12 chips");

  const auto element = copy->Object()->Add<DialogLockableInformationElement>();
  NewObjects(3);
  // Object 2 is in both lists to show which one decides: "0" and "12" below mean that it follows
  // the list for unlocked.
  element->visibleObjectsWhenLocked = {objects[0], objects[2]};
  element->visibleObjectsWhenUnlocked = {objects[1], objects[2]};
  element->SetTextValue("locked");
  EXPECT_EQ(copy->text, "locked");
  element->SetLockStatus(true);
  EXPECT_EQ(Shown(), "0");
  element->SetLockStatus(false);
  EXPECT_EQ(Shown(), "12");
}

TEST_F(InterfaceComponentsTest, AnObjectEndsByItselfAndTells) {
  const Ref<SceneObject> object = NewObject("Toast");
  bool told = false;
  object->Add<OnDestroyCallAction>()->SetOnDestroyAction([&told] { told = true; });
  object->Add<DestroySelf>();
  // The object ends between 3.4 and 3.6 seconds, although no delay is set here.
  Seconds(3.4);
  EXPECT_FALSE(told);
  Seconds(0.2);
  EXPECT_TRUE(told);
  // A Ref to a destroyed object counts as empty, so it can be tested after the end.
  EXPECT_FALSE(object);
}

TEST_F(InterfaceComponentsTest, TemplatesHearOfTheViewsLockAndCloseDialogs) {
  NewObjects(1);
  const Ref<SceneObject> panel = NewObject("Panel");
  const auto locked = panel->Add<DialogLockableInformationElement>();
  locked->visibleObjectsWhenLocked = {objects[0]};
  const auto invoker = panel->Add<ViewEventListenerInvoker>();
  // A response names its target, the method as text and the argument, the way a template states
  // it, so the call is found by name at run time.
  invoker->lockedViewResponse.calls = {{locked, "SetLockStatus", true}};
  invoker->unlockedViewResponse.calls = {{locked, "SetLockStatus", false}};
  EventManager::OnUnlockView();
  // The object starts switched on, so the empty string proves that the unlock event got through.
  EXPECT_EQ(Shown(), "");
  EventManager::OnLockView();
  EXPECT_EQ(Shown(), "0");

  OpenShippedContent();
  DialogManager::GetInstance()->ShowDialog({.title = "Sorry"});
  // Ends the test if no dialog came up, since the last check would then succeed without anything
  // having been closed.
  ASSERT_TRUE(DialogManager::GetInstance()->IsDialogVisible());
  panel->Add<CloseDialogUtility>()->CloseDialog();
  EXPECT_FALSE(DialogManager::GetInstance()->IsDialogVisible());
}

}  // namespace
}  // namespace Velmora
