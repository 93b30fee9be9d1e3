/*
 * Drives the interface's widgets with fingers, typing, the mouse wheel and passing time, and
 * compares what they show with what their events tell. Most widgets are copies of shipped
 * templates, which is why the fixture opens that content before New can look one up; others are
 * put together from bare objects. Event handlers write into one list of strings, so a test can
 * check the order and number of events across several handlers. Input takes effect when frames
 * pass, hence the waits between a touch and its check.
 */
#include <gmock/gmock.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/tasks/FrameTask.h"
#include "engine/text/RichText.h"
#include "game/ShippedContent.h"
#include "game/framework/scene/Sprite2DUtils.h"
#include "game/framework/time/TimeManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/ProgressBarController.h"
#include "game/ui/buttons/CheckboxBase.h"
#include "game/ui/buttons/ToggleButton.h"
#include "game/ui/layout/FitToScreen.h"
#include "game/ui/layout/NinePointAnchor.h"
#include "game/ui/scrolling/MultiTouchGroup.h"
#include "game/ui/scrolling/PinchZoom.h"
#include "game/ui/text/InputTextfield.h"
#include "game/ui/text/Tooltip.h"
#include "tests/game/ui/UiTest.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// The widgets as the game's own templates have them.
class WidgetsTest : public UiTest {
 protected:
  // What the handlers heard, oldest first; a test that runs several cases clears it between them.
  std::vector<std::string> told;
  /// Of the test's subscriptions.
  Camera& ear = *camera.operator->();

  WidgetsTest() { OpenShippedContent(); }
  // Copies a template and lets a frame pass before it looks up the widget, so a test gets it after
  // its first frame. The path must name a template whose root carries the wanted component.
  template <class Widget>
  Ref<Widget> New(std::string_view path, Vector3 position = {}, Ref<SceneObject> parent = {}) {
    const Ref<SceneObject> object =
        Copy(The<TemplateLibrary>().Template(path), {.parent = parent, .position = position});
    Frames();
    return object->Get<Widget>();
  }
  // Asks for the state within the scene, so a part counts as hidden when a parent is switched off.
  // The path must exist below the widget, since the result is used unchecked.
  static bool Shows(Ref<Component> widget, std::string_view path) {
    return widget->Object()->Find(path)->IsActiveInScene();
  }
};

TEST_F(WidgetsTest, EachClassDescribesWhatItsBasesDo) { EXPECT_THAT(The<ClassList>().Faults(), IsEmpty()); }

TEST_F(WidgetsTest, AButtonTurnsGreyWhileItIsSwitchedOff) {
  const Ref<ScalingButton> button = New<ScalingButton>("ui/GreenButton");
  const Ref<Sprite> base = button->Object()->Find<Sprite>("Base");
  // The second round would catch a button that had taken grey for its normal sprite when it was
  // first switched off.
  for (int i = 0; i < 2; ++i) {
    button->SetButtonEnabled(false);
    EXPECT_EQ(base->sprite, "button_grey");
    button->SetButtonEnabled(true);
    EXPECT_EQ(base->sprite, "button_green");
  }
}

// Two taps give "on", "pressed", "off", "pressed": a handler of the press already finds the new
// state. Switching the button off in between changes the picture within the active side but not
// the side itself.
TEST_F(WidgetsTest, AToggleTurnsOverWithEachTapBeforeItsPressIsTold) {
  const Ref<ToggleButton> toggle = New<ToggleButton>("ui/Toggle");
  toggle->ButtonToggledEvent.Subscribe(
      ear, [&](Ref<ToggleButton> turned) { told.push_back(turned->isButtonActive ? "on" : "off"); });
  toggle->ButtonPressedEvent.Subscribe(ear, [&] { told.push_back("pressed"); });
  Tap({});
  EXPECT_TRUE(Shows(toggle, "active/up"));
  EXPECT_FALSE(Shows(toggle, "inactive"));
  toggle->SetButtonEnabled(false);
  EXPECT_TRUE(Shows(toggle, "active/disabled"));
  EXPECT_FALSE(Shows(toggle, "active/up"));
  toggle->SetButtonEnabled(true);
  Tap({});
  EXPECT_TRUE(Shows(toggle, "inactive/up"));
  EXPECT_THAT(told, ElementsAre("on", "pressed", "off", "pressed"));
}

TEST_F(WidgetsTest, ATogglesFillHasTheColourOfItsSideAndIsGreyWhileItIsSwitchedOff) {
  const Ref<ScalingToggleButton> toggle = NewWidget<ScalingToggleButton>();
  const Ref<SceneObject> object = toggle->Object();
  const Ref<Sprite> fill = NewObject("Fill", NewObject("Base", object))->Add<Sprite>();
  fill->gradient = ColorGradient{.start = Color::Hex(0x00ff00), .end = Color::Hex(0x003300)};
  toggle->defaultColorUseEnum =
      ScalingToggleButton::ScalingToggleButtonDefaultColorEnum::ActiveIsDefaultColors;
  // The component was added before the fill existed and before its colour side was chosen. The
  // copy has both from its beginning; the first object then goes, so that the tap can't land on
  // it.
  const Ref<SceneObject> copy = Copy(object);
  Destroy(object);
  Frames();

  const Ref<ScalingToggleButton> button = copy->Get<ScalingToggleButton>();
  const auto color = [&] { return copy->Find<Sprite>("Base/Fill")->gradient->start; };
  const Color active = Color::Hex(0x00ff00), inactive = Color::Black(), grey = Color::Hex(0x767676);
  // The toggle starts on its inactive side, so the green it was given, as the colour of the active
  // side, must not show yet.
  EXPECT_EQ(color(), inactive);
  Tap({});
  EXPECT_EQ(color(), active);
  for (int i = 0; i < 2; ++i) {
    button->SetButtonEnabled(false);
    EXPECT_EQ(color(), grey);
    button->SetButtonEnabled(true);
    EXPECT_EQ(color(), active);
  }
}

TEST_F(WidgetsTest, OfAGroupsTabsExactlyOneIsActive) {
  const Ref<SceneObject> group = NewObject("Tabs");
  std::vector<Ref<TabButton>> tabs;
  for (const float x : {-400.0f, 0.0f, 400.0f}) {
    tabs.push_back(New<TabButton>("ui/Tab", {x, 0, 0}, group));
    // Named from 1 on, as the size is read after the tab was added; SelectButton finds a tab by
    // this name.
    tabs.back()->Object()->name = "Tab" + std::to_string(tabs.size());
  }
  // One mark for each tab, as in "-x-" for the second. A tab counts as active only if its state
  // and its picture agree.
  const auto active = [&] {
    std::string all;
    for (const auto& tab : tabs) all += tab->isButtonActive && Shows(tab, "active/up") ? "x" : "-";
    return all;
  };
  const Ref<TabButtonGroup> buttons = group->Add<TabButtonGroup>();
  buttons->selectedButton = tabs[0];
  Frames();
  EXPECT_EQ(active(), "x--");
  Tap({400, 0});
  EXPECT_EQ(active(), "--x");
  Tap({400, 0});  // it can't be pressed again
  EXPECT_EQ(active(), "--x");
  buttons->SelectButton("Tab2", false);
  EXPECT_EQ(active(), "-x-");
  Tap({-400, 0});
  EXPECT_EQ(active(), "x--");
}

TEST_F(WidgetsTest, ACheckboxTellsOnlyOfTheFingersChanges) {
  const Ref<SceneObjectCheckbox> box = New<SceneObjectCheckbox>("ui/Checkbox");
  box->OnCheckboxModifiedEvent.Subscribe(ear, [&](Ref<CheckboxBase> changed) {
    told.push_back(changed->IsChecked() ? "checked" : "unchecked");
  });
  // Set by code, the check shows at once but tells nothing, so the first entry in the list is the
  // "unchecked" of the tap that follows.
  box->SetIsChecked(true);
  EXPECT_TRUE(Shows(box, "checked"));
  Tap({});
  EXPECT_TRUE(Shows(box, "unchecked"));
  Press({});
  Frames(2);
  // The finger leaves the box before it lets go, so this press must change nothing; the next tap
  // therefore still finds the box unchecked.
  Move({300, 0});
  touches.Release();
  Frames(2);
  Tap({});
  EXPECT_THAT(told, ElementsAre("unchecked", "checked"));

  box->SetCheckboxEnabled(false);
  Tap({});
  EXPECT_TRUE(Shows(box, "disabled"));
  box->SetCheckboxEnabled(true);
  // The box was checked before it was switched off, yet it comes back unchecked, and without an
  // event.
  EXPECT_FALSE(box->IsChecked());
  EXPECT_EQ(told.size(), 2u);

  // The second argument decides whether the change is told: this call adds a third entry, the one
  // below it none.
  box->CheckCheckbox(false, true);
  box->UncheckCheckbox(false, false);
  // Once removed from the manager, the box no longer answers to a tap.
  GuiWidgetManager::GetInstance()->RemoveGuiWidget(box);
  Tap({});
  EXPECT_FALSE(box->IsChecked());
  EXPECT_THAT(told, ElementsAre("unchecked", "checked", "checked"));
}

TEST_F(WidgetsTest, ATextFieldTakesWhatIsTypedWhileItHasTheFocus) {
  const Ref<InputTextfield> field = New<InputTextfield>("ui/Textfield");
  const Ref<RichText> shown = field->Object()->Find<RichText>("text");
  field->TextfieldTextModifiedEvent.Subscribe(ear, [&] { told.push_back(field->Text()); });
  // Typed before the field has the focus, so it must not turn up later, when a tap gives it the
  // focus.
  touches.Type("lost");
  Frames();
  Tap({});
  // The tap alone empties the shown text, which gives way to what will be typed.
  EXPECT_EQ(shown->text, "");
  touches.Type("Ab");
  Frames();
  touches.Type("\b");
  Frames();
  Tap({0, 500});
  touches.Type("c");
  Frames();
  EXPECT_FALSE(field->HasFocus());
  EXPECT_EQ(shown->text, "A");
  // One event for each frame's typing: "Ab" arrives whole, then the backspace leaves "A". The "c"
  // came after the tap elsewhere and is not told.
  EXPECT_THAT(told, ElementsAre("Ab", "A"));

  field->isTextHidden = true;
  Tap({});
  // The two bytes after the tag are one letter in UTF-8, so the text has four characters and four
  // stars, not five. The line break ends the input and is not kept, and the earlier "A" is gone
  // because the new tap begins afresh.
  touches.Type("<b>\xC3\xA9\n");
  Frames(2);
  EXPECT_EQ(field->Text(), "<b>\xC3\xA9");
  EXPECT_EQ(shown->text, "****");
  EXPECT_FALSE(field->HasFocus());
  field->SetText("");
  // The placeholder stays readable although the field hides its text.
  EXPECT_EQ(shown->text, "Your name");

  field->CheckAndOpenKeyboard("");
  EXPECT_TRUE(field->IsKeyboardActive());
  field->CloseKeyboard();
  EXPECT_FALSE(field->IsKeyboardActive());
}

TEST_F(WidgetsTest, ATooltipShowsTheNewestTextAndTellsWhenThatIsGone) {
  const Ref<Tooltip> tooltip = New<Tooltip>("Prefabs/Widgets/Tooltip");
  EXPECT_FALSE(tooltip->Object()->IsActive());
  const auto show = [&](const char* text, float seconds) {
    // The handler runs long after this call has returned, so it needs its own copy of the pointer;
    // the literals it points to outlive it.
    tooltip->Show(text, 0, seconds, [&, text] { told.push_back(text); });
  };
  // With the game's time stopped, the tooltip must still open and run out.
  TimeManager::PauseGameTime(true);
  show("first", 2);
  Seconds(0.5);
  EXPECT_EQ(tooltip->text->text, "first");
  EXPECT_FLOAT_EQ(tooltip->Object()->LocalScale().x, 1);
  show("second", 1);
  // Replaces the two before it, whose handlers are then never called. Its own second counts from
  // here: still there after 0.5 seconds, gone and told after 1.5.
  show("third", 1);
  Seconds(0.5);
  EXPECT_EQ(tooltip->text->text, "third");
  EXPECT_THAT(told, IsEmpty());
  Seconds(1);
  EXPECT_THAT(told, ElementsAre("third"));
  EXPECT_FALSE(tooltip->Object()->IsActive());

  show("fourth", 60);
  Seconds(0.5);
  // Taken away long before its 60 seconds are over, it doesn't call its handler.
  tooltip->Hide(false);
  Seconds(0.5);
  EXPECT_FALSE(tooltip->Object()->IsActive());
  EXPECT_EQ(told.size(), 1u);
}

TEST_F(WidgetsTest, AMeterIsAsLongAsItsProgressAndBlinks) {
  const Ref<ProgressBarController> meter = New<ProgressBarController>("ui/ProgressBar");
  const Ref<Sprite> fill = meter->Object()->Find<Sprite>("ProgressFill");
  // Pairs of progress and length. The full length is 600, so 0.01 gives 6; what lies below 0 or
  // above 1 is held at the ends.
  constexpr std::pair<float, float> cases[] = {{-1, 0}, {0, 0}, {0.01f, 6}, {0.5f, 300}, {1, 600}, {2, 600}};
  for (const auto& [progress, length] : cases) {
    meter->SetProgressMeter(progress);
    EXPECT_FLOAT_EQ(fill->Size().x, length) << progress;
  }
  meter->SetProgressMeter(0);
  meter->StartTask(meter->TweenMeterProgress(1, 1));
  Seconds(0.5);
  EXPECT_NEAR(meter->PercentProgress(), 0.5f, 0.03f);
  // 1.1 seconds in all, just past the tween's end, where the value must be exactly 1 and not
  // merely near it.
  Seconds(0.6);
  EXPECT_EQ(meter->PercentProgress(), 1);

  meter->FlashMeter(2, 0.8f);
  std::string seen;
  // Looks at 0.1, 0.3, 0.5, 0.7 and 0.9 seconds. Two blinks in 0.8 seconds are 0.2 on and 0.2 off
  // each, so the looks fall in the middle of on, off, on, off, and the last one after the end.
  for (int i = 0; i < 5; ++i) Seconds(i ? 0.2 : 0.1), seen += Shows(meter, "ProgressFlash") ? "x" : "-";
  EXPECT_EQ(seen, "x-x--");
}

TEST_F(WidgetsTest, AStepwiseFadeEndsAtItsTargetHoweverManyStepsItHas) {
  const Ref<Sprite> sprite = NewObject("Veil")->Add<Sprite>();
  // With 0 there is no step to divide the time by; with 1000 a step would last 0.2 milliseconds,
  // far less than a frame. Either way the target must be met exactly and the end told once.
  for (const int steps : {0, 50, 1000}) {
    for (const float target : {0.0f, 1.0f}) {
      told.clear();
      sprite->StartTask(Sprite2DUtils::Fade(sprite, target, 0.2f, steps, [&] { told.push_back("done"); }));
      Seconds(6);
      EXPECT_EQ(sprite->color.a, target) << steps;
      EXPECT_THAT(told, ElementsAre("done")) << steps;
    }
  }
}

TEST_F(WidgetsTest, ATextWithoutRoomIsCutDownToNothing) {
  const Ref<RichText> text = NewObject("Name")->Add<RichText>();
  Sprite2DTextMeshUtils::SetTextInBounds(text, "Christopher", 10'000, 1000);
  EXPECT_EQ(text->text, "Christopher");
  // Room for seven letters holds "Chris...", as the dots need room too.
  Sprite2DTextMeshUtils::SetTextInBounds(text, "Christopher", text->SizeOf("Christo").x, 1000);
  EXPECT_EQ(text->text, "Chris...");
  // The dots stay even where they don't fit, so the text never becomes empty.
  Sprite2DTextMeshUtils::SetTextInBounds(text, "Christopher", 0, 0);
  EXPECT_EQ(text->text, "...");
}

TEST_F(WidgetsTest, APictureCoversTheScreenAlsoAfterItHasChanged) {
  const Ref<SceneObject> backdrop = NewObject("Backdrop");
  const Ref<Sprite> sprite = backdrop->Add<Sprite>();
  sprite->collection = The<TemplateLibrary>().Asset<SpriteCollection>("art/ui");
  sprite->sprite = "white";
  backdrop->Add<FitToScreen>()->fitTexture = true;
  const Ref<BoxCollider> mask = NewObject("Mask")->Add<BoxCollider>();
  // The collider must allow for the scale of its own object, or it would come out twice as wide as
  // the screen.
  mask->Object()->SetLocalScale(2);
  mask->Object()->Add<FitBoxColliderToScreen>();
  // Wider, then back again. The picture may reach beyond the screen and so has only a lower limit,
  // but the collider must also shrink with it.
  for (const Vector2 screen : {Vector2(2048, 1536), Vector2(2731, 1536), Vector2(2048, 1536)}) {
    The<Gpu>().Resize(int(screen.x), int(screen.y));
    Frames(2);
    const Vector3 covered = sprite->WorldBounds().size, touched = mask->WorldBounds().size;
    EXPECT_GE(covered.x, screen.x - 0.1f);
    EXPECT_GE(covered.y, screen.y - 0.1f);
    EXPECT_NEAR(touched.x, screen.x, 0.1f);
  }
}

TEST_F(WidgetsTest, SomeThingsShowOnSomeScreensOnly) {
  // A ratio of about 2.17, so "at least 2" holds and "at most 2" does not; the height of 1080 also
  // misses the 1200 asked for below.
  The<Gpu>().Resize(2340, 1080);
  using Condition = ReactBasedOnScreenCondition;
  const struct {
    std::function<void(Condition&)> set;
    bool shows;
  } cases[] = {
      {[](Condition& c) { c.Condition_ScreenRatio_Greater_Equal_Than = 2; }, true},
      {[](Condition& c) { c.Condition_ScreenRatio_Less_Equal_Than = 2; }, false},
      {[](Condition& c) { c.Condition_Screen_Height_Greater_Equal_Than = 1200; }, false},
      {[](Condition& c) { c.Condition_SafeArea_Smaller_Then_Device = true; }, false},
      {[](Condition& c) { c.Action_SetInactive = true, c.Condition_Screen_Width_Greater_Equal_Than = 9999; },
       true},
  };
  for (const auto& [set, shows] : cases) {
    const Ref<SceneObject> object = NewObject("Notch");
    // Switched off while the component is added and set up, so that its conditions are complete
    // when the object wakes.
    object->SetActive(false);
    const Ref<Condition> condition = object->Add<Condition>();
    // With this alone, a condition that fails hides the object. The last case sets
    // Action_SetInactive too, which turns the outcome round: its width of 9999 is not reached, so
    // the object shows.
    condition->Action_SetActive = true;
    set(*condition.operator->());
    object->SetActive(true);
    EXPECT_EQ(object->IsActive(), shows) << &shows - &cases[0].shows;
  }
}

TEST_F(WidgetsTest, AViewHangsItsPartsFromTheScreensEdges) {
  const Ref<NinePointAnchor> anchors = New<NinePointAnchor>("Prefabs/Views/NinePointAnchor");
  using enum NinePointAnchor::Location;
  // The offset of 20, -30 is added in the same direction at each place: the upper left corner at
  // -1024, 768 gives -1004, 738, while at the lower right the part ends up outside the screen, at
  // 1044, -798.
  const std::pair<NinePointAnchor::Location, Vector3> cases[] = {
      {UpperLeft, {-1004, 738, 0}}, {MiddleCenter, {20, -30, 0}}, {LowerRight, {1044, -798, 0}}};
  for (const auto& [location, place] : cases) {
    const Ref<SceneObject> part =
        anchors->InstantiateAndAnchorTemplate("ui/RoundButton", location, {20, -30, 0});
    EXPECT_LT((part->WorldPosition() - place).Length(), 0.01f);
  }
}

// Counts its calls. Hold is entered in the class table because the touch group is given it by
// name, as "Hold".
class Hearer : public Component {
 public:
  static void Describe(ClassTable& table) {
    Component::Describe(table);
    table.Operations<&Hearer::Hold>();
  }
  void Hold() { ++holds; }
  int holds = 0;
};

TEST_F(WidgetsTest, SeveralFingersTapSeveralThingsOfAGroupAtOnce) {
  const Ref<MultiTouchGroup> group = NewObject("Group")->Add<MultiTouchGroup>();
  std::vector<Ref<Hearer>> cards;
  for (const float x : {-300.0f, 0.0f, 300.0f}) {
    cards.push_back(NewWidget<Hearer>({x, 0, 0}));
    group->AddTouchObject(cards.back()->Object()->Get<BoxCollider>(), cards.back()->Object(), "Hold");
  }
  Frames();
  Press({-300, 0}, 0);
  Press({300, 0}, 1);
  // A second finger on the third card, whose box reaches from 200 to 400; the card must still be
  // called just once.
  Press({310, 0}, 2);
  Frames(3);
  EXPECT_THAT((std::vector{cards[0]->holds, cards[1]->holds, cards[2]->holds}), ElementsAre(1, 0, 1));
}

TEST_F(WidgetsTest, APictureZoomsAroundTheWheelAndKeepsItsEdgesOut) {
  const Ref<PinchZoom> map = NewObject("Map")->Add<PinchZoom>();
  const Ref<SceneObject> left = NewObject("BlockerLeft", map->Object());
  // Marks the picture's left edge, which starts exactly at that of the screen.
  left->SetLocalX(-1024);
  Frames();
  Press({0, 0});
  Frames(2);
  Move({200, 0});
  Frames(2);
  // Following the finger would pull the edge 200 into the screen, so the picture stays where it
  // is.
  EXPECT_NEAR(left->WorldPosition().x, -1024, 0.01f);
  Move({-100, 0});
  Frames(2);
  touches.Release();
  // Counted from the finger's last place and not from where it was pressed: from 200 to -100 is a
  // way of -300.
  EXPECT_NEAR(map->Object()->WorldPosition().x, -300, 0.01f);

  // The wheel turns at the picture's middle, so zooming around that point must leave its position
  // at -300. Fifty turns are enough to reach the ceiling.
  touches.Move(ScreenPoint({-300, 0}));
  for (int i = 0; i < 50; ++i) touches.TurnWheel(1), Frames();
  EXPECT_NEAR(map->Object()->LocalScale().x, map->zoomCeiling, 0.01f);
  EXPECT_NEAR(map->Object()->WorldPosition().x, -300, 0.01f);
  map->ResetAll();
  Seconds(1.1);
  EXPECT_NEAR(map->Object()->WorldPosition().x, 0, 0.01f);
  EXPECT_NEAR(map->Object()->LocalScale().x, 1, 0.01f);
}

TEST_F(WidgetsTest, APictureZoomsOnWhenOneOfTwoFingersHasPaused) {
  const Ref<PinchZoom> map = NewObject("Map")->Add<PinchZoom>();
  Press({-300, 0}, 0);
  Press({300, 0}, 1);
  Frames(2);
  Move({-400, 0}, 0);
  Move({400, 0}, 1);
  Frames(2);
  // The other finger stays down at -400. When this one returns, the zoom must go on from the scale
  // reached, with a distance of 800 that then grows to 900.
  touches.Release(1);
  Seconds(1);
  const float before = map->Object()->LocalScale().x;
  EXPECT_GT(before, 1);
  Press({400, 0}, 1);
  Frames(2);
  Move({500, 0}, 1);
  Frames(2);
  EXPECT_GT(map->Object()->LocalScale().x, before);
}

}  // namespace
}  // namespace Velmora
