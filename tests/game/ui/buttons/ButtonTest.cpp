/*
 * Checks which button a touch belongs to and which events it sets off, in what order. Buttons made
 * by NewButton write into one common list, under a prefix where there are several, so a test can
 * compare the whole course of a touch. Depth decides between things under one finger: the camera
 * stands at a z of -400, so the smaller z is nearer. A tap soon after another may count as the
 * second half of a double tap, and some tests wait between taps for that reason.
 */
#include <gmock/gmock.h>

#include "engine/scene/ClassTable.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/time/TimeManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/RaycastManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "tests/game/ui/UiTest.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// Buttons, and what they told in its order: "down", "up", "pressed".
class ButtonTest : public UiTest {
 protected:
  std::vector<std::string> told;

  // The name is also the prefix of the button's entries and so carries its own space: "near "
  // gives "near down". Without a name the entries are the bare words.
  Ref<ScalingButton> NewButton(Vector3 position = {}, const std::string& name = "") {
    const Ref<ScalingButton> button = NewWidget<ScalingButton>(position, name.empty() ? "Button" : name);
    Hear(button->ButtonDownEvent, name + "down");
    Hear(button->ButtonUpEvent, name + "up");
    Hear(button->ButtonPressedEvent, name + "pressed");
    return button;
  }
  void Hear(BaseButton::ButtonEvent& event, const std::string& what) {
    // The handler outlives this call and therefore keeps its own copy of the text.
    event.Subscribe(*camera.operator->(), [this, what] { told.push_back(what); });
  }
};

TEST_F(ButtonTest, TellsWhatTheFingerDoesInItsOrder) {
  // The button is 200 wide, so its rim is at 100 and OFF lies well outside.
  constexpr Vector2 ON{0, 0}, OFF{300, 0};
  // Each case plays on the same button. "pressed" comes before "up", and an "up" without it means
  // that the touch came to nothing. Sliding off tells "up" at once, so coming back and letting go
  // gives a second "up" without a second "down". A finger that slips from 99 to 170 is 70 beyond
  // the rim and still presses.
  const struct {
    const char* name;
    std::function<void()> play;
    std::vector<std::string> told;
  } cases[] = {
      {"a tap shorter than a frame", [&] { Tap(ON); }, {"down", "pressed", "up"}},
      {"slides off and lets go",
       [&] { Press(ON), Frames(2), Move(OFF), Frames(), touches.Release(); },
       {"down", "up"}},
      {"slides off and back",
       [&] { Press(ON), Frames(2), Move(OFF), Frames(), Move(ON), Frames(), touches.Release(); },
       {"down", "up", "pressed", "up"}},
      {"slips by 3 mm from its rim, which shrinks",
       [&] { Press({99, 0}), Seconds(0.2), Move({170, 0}), Frames(), touches.Release(); },
       {"down", "pressed", "up"}},
      {"begins beside it", [&] { Press(OFF), Frames(2), Move(ON), Frames(2), touches.Release(); }, {}},
      {"a second finger during the press",
       [&] { Press(ON), Frames(2), Press(OFF, 1), Frames(2), touches.Release(), touches.Release(1); },
       {"down", "pressed", "up"}},
      {"a second finger first",
       [&] { Press(OFF, 1), Frames(), Press(ON), Frames(2), touches.Release(); },
       {}},
      {"the device takes the touch back", [&] { Press(ON), Frames(2), touches.Cancel(); }, {"down", "up"}},
      {"a tap that is taken back", [&] { Press(ON), touches.Cancel(); }, {}},
  };
  NewButton();
  Frames();
  for (const auto& test : cases) {
    told.clear();
    test.play();
    Frames(3);
    EXPECT_EQ(told, test.told) << test.name;
    // A case may leave a finger down, as the one with the second finger first does; it would spoil
    // the next case.
    for (const int finger : {0, 1}) touches.Cancel(finger);
    Frames(2);
  }
}

TEST_F(ButtonTest, SwitchedOffDuringAPressItTellsNothingMoreAndRests) {
  const Ref<ScalingButton> button = NewButton();
  button->Object()->SetLocalScale(2);
  button->SetDefaultScale({2, 2, 2});
  Press({});
  Seconds(0.1);
  // A press shrinks the button to nine tenths of its default scale, here from 2 to 1.8.
  EXPECT_FLOAT_EQ(button->Object()->LocalScale().x, 1.8f);
  button->SetButtonEnabled(false);
  // Without a frame in between: switching off puts the scale back at once.
  EXPECT_FLOAT_EQ(button->Object()->LocalScale().x, 2);
  touches.Release();
  Frames(2);
  Tap({});
  EXPECT_THAT(told, ElementsAre("down"));

  button->SetButtonEnabled(true);
  // Switching on again must not bring up the release or the tap that was missed meanwhile.
  EXPECT_THAT(told, ElementsAre("down"));
  Tap({});
  EXPECT_THAT(told, ElementsAre("down", "down", "pressed", "up"));
}

TEST_F(ButtonTest, OfTwoUnderOneFingerOnlyTheNearerIsPressed) {
  NewButton({0, 0, 5}, "far ");
  // Reaches from -50 to 150, so both buttons lie under the middle.
  const Ref<ScalingButton> near = NewButton({50, 0, 0}, "near ");
  Tap({});
  EXPECT_THAT(told, ElementsAre("near down", "near pressed", "near up"));
  told.clear();

  // Now behind the other one, which stands at 5.
  near->Object()->SetLocalZ(10);
  // Keeps the next tap from counting as the second half of a double tap, which would not reach
  // another button.
  Seconds(0.5);
  Tap({});
  EXPECT_THAT(told, ElementsAre("far down", "far pressed", "far up"));
  told.clear();

  // A collider without any widget takes the tap as well, so neither button behind it hears of it.
  const Ref<BoxCollider> mask = NewObject("Mask")->Add<BoxCollider>();
  mask->size = {2000, 2000, 0};
  mask->Object()->SetLocalZ(-1);
  Tap({});
  EXPECT_THAT(told, IsEmpty());
}

TEST_F(ButtonTest, TheSecondHalfOfADoubleTapIsNotForWhatTheFirstHasBrought) {
  // The first point is 5 inside the button's rim, the second 10 inside its neighbour, which begins
  // at 105. They are 20 apart, which still counts as one spot, while the 200 of a later case does
  // not.
  constexpr Vector2 RIM{95, 0}, BESIDE_IT{115, 0};
  const struct {
    const char* name;
    double pause;
    Vector2 first, second;
    bool opens;
    const char* pressed;
  } cases[] = {
      {"the same button", 0.2, {}, {}, false, "pressed"},
      {"its neighbour, by an inexact thumb", 0.2, RIM, BESIDE_IT, false, "neighbour pressed"},
      {"what has opened over it", 0.2, {}, {}, true, "nothing"},
      {"what has opened over it, where a thumb has slipped", 0.2, RIM, BESIDE_IT, true, "nothing"},
      {"another spot of that", 0.2, {}, {0, 200}, true, "dialog pressed"},
      {"no double tap", 0.35, {}, {}, true, "dialog pressed"},
  };
  NewButton();
  NewButton({205, 0, 0}, "neighbour ");
  for (const auto& test : cases) {
    Tap(test.first);
    Ref<ScalingButton> dialog;
    if (test.opens) {
      dialog = NewButton({0, 0, -1}, "dialog ");
      // Large enough to cover both buttons and also the other spot, 200 above the middle.
      dialog->Object()->Get<BoxCollider>()->size = {600, 600, 0};
    }
    Seconds(test.pause);
    told.clear();
    Tap(test.second);
    // In a full tap the second entry is the press, and its prefix names the button that got it.
    EXPECT_EQ(told.empty() ? "nothing" : told.at(1), test.pressed) << test.name;
    if (dialog) Destroy(dialog->Object());
    // Long enough that the next case's first tap is not paired with this one's second.
    Seconds(1);
  }
  // A finger that slid off has pressed nothing.
  Press({}), Frames(2), Move({0, 300}), Frames(2), touches.Release(), Frames(2);
  NewButton({0, 0, -1}, "dialog ");
  told.clear();
  Tap({});
  EXPECT_FALSE(told.empty());
}

TEST_F(ButtonTest, WhatOpensOverAHeldFingerTakesThePress) {
  NewButton();
  Press({});
  Frames(2);
  const Ref<BoxCollider> dialog = NewObject("Dialog")->Add<BoxCollider>();
  dialog->size = {2000, 2000, 0};
  dialog->Object()->SetLocalZ(-1);
  // The button loses the finger in these frames, while it is still held, so the release only finds
  // the dialog.
  Frames(2);
  touches.Release();
  Frames(2);
  EXPECT_THAT(told, ElementsAre("down", "up"));
}

TEST_F(ButtonTest, TheRayLimitOfAnOpenDialogHidesWhatLiesBehind) {
  NewButton({0, 0, 100}, "page ");
  NewButton({0, 200, 5}, "dialog ");
  // The page's button at 100 lies behind both limits, the dialog's at 5 in front of both. They are
  // released in the order they were made, so the one at 50 must go on hiding the page by itself.
  RayLimit dialog(10), drawer(50);
  Tap({0, 0});
  Tap({0, 200});
  EXPECT_THAT(told, ElementsAre("dialog down", "dialog pressed", "dialog up"));
  told.clear();

  dialog.Release();
  Tap({0, 0});
  EXPECT_THAT(told, IsEmpty()) << "The drawer's limit holds, though it was the later one";
  drawer.Release();
  Tap({0, 0});
  EXPECT_THAT(told, ElementsAre("page down", "page pressed", "page up"));
}

TEST_F(ButtonTest, WhatStandsOnTheTableLiesBehindTheInterface) {
  const int layer = BlackJackConfig::LAYER_INDEX_3D_WORLD;
  const Ref<Camera> tableCamera = NewObject("TableCamera")->Add<Camera>();
  tableCamera->Object()->SetLocalZ(-2000);
  tableCamera->orthographic = false;
  tableCamera->cullingMask = 1u << layer;
  // The two cameras share no layer: the chip is seen by the table's camera alone. Although its z
  // is smaller than the button's, it must not take the button's tap.
  camera->cullingMask = ~tableCamera->cullingMask;
  const Ref<BoxCollider> chip = NewObject("Chip")->Add<BoxCollider>();
  chip->size = {400, 400, 20};
  chip->Object()->SetLocalZ(-100);
  chip->Object()->layer = layer;
  NewButton();

  const Ref<RaycastManager> rays = RaycastManager::GetInstance();
  // Hides the fixture's member of the same name within this test; Tap still uses that one.
  const auto touches = [&](Vector2 point, bool blockedByUI) {
    return rays->Raycast3D(chip, ScreenPoint(point), tableCamera, blockedByUI);
  };
  EXPECT_TRUE(touches({0, 0}, false));
  EXPECT_FALSE(touches({0, 0}, true));
  // The button ends 50 above the middle, so at 80 nothing of the interface covers the chip.
  EXPECT_TRUE(touches({0, 80}, true));
  Tap({0, 0});
  EXPECT_THAT(told, ElementsAre("down", "pressed", "up"));
}

TEST_F(ButtonTest, WhileInputIsOffNothingIsPressedAndAFingerLiftedMeanwhileFiresNothing) {
  NewButton({-1024, -768, 0});  // over the screen's corner
  const Ref<GuiWidgetManager> widgets = GuiWidgetManager::GetInstance();
  // The button's middle is the screen's point 0, 0, so a finger whose place was read as zero would
  // also seem to be on it.
  Press({-1000, -740});
  Frames(2);
  widgets->EnableInput(false);
  touches.Release();
  Frames(2);
  Tap({-1000, -740});
  EXPECT_THAT(told, ElementsAre("down"));
  widgets->EnableInput(true);
  Frames(2);
  // The release is told late, and without a press.
  EXPECT_THAT(told, ElementsAre("down", "up"));
  told.clear();
  {
    // Two locks at once; input is back when both have ended with the block.
    const InputLock one, other;
    Tap({-1000, -740});
    EXPECT_THAT(told, IsEmpty());
  }
  Tap({-1000, -740});
  EXPECT_THAT(told, ElementsAre("down", "pressed", "up"));
}

TEST_F(ButtonTest, AfterAPressItRestsAlsoWhileTheGameIsPaused) {
  const Ref<ScalingButton> button = NewButton();
  button->pressedWaitTime = 0.5f;
  // Stops the game's time with the first press, so the rest of half a second has to run on another
  // clock.
  button->ButtonPressedEvent.Subscribe(*camera.operator->(), [] { TimeManager::PauseGameTime(true); });
  Tap({});
  Tap({});
  // Three entries make one tap: the second tap fell into the rest and left none.
  EXPECT_EQ(told.size(), 3u);
  Seconds(0.5);
  Tap({});
  EXPECT_EQ(told.size(), 6u);
}

/// Something that buttons call by name.
class Doorman : public Component {
 public:
  static void Describe(ClassTable& table) {
    Component::Describe(table);
    // The button finds these by name. One takes the button's string, the other the button's
    // object, which covers both kinds of argument.
    table.Operations<&Doorman::Open, &Doorman::Greet>();
  }
  void Open(std::string what) { heard.push_back("open " + what); }
  void Greet(Ref<SceneObject> who) { heard.push_back("greet " + who->name); }
  std::vector<std::string> heard;
};

TEST_F(ButtonTest, CallsItsTargetByNameAfterItsHandlers) {
  const Ref<Doorman> doorman = NewObject("Door")->Add<Doorman>();
  const Ref<ScalingButton> button = NewWidget<ScalingButton>({}, "Bell");
  button->targetObject = doorman->Object();
  button->messageName = "Open";
  button->messageString = "the lobby";
  Tap({});
  button->messageName = "Greet";
  // The string from before is still set, so there are two arguments to choose from: the object
  // wins, and the log says so once.
  button->SendSourceObject = true;
  button->ButtonPressedEvent.Subscribe(*doorman.operator->(), [=] { doorman->heard.push_back("handler"); });
  Tap({});
  EXPECT_THAT(doorman->heard, ElementsAre("open the lobby", "handler", "greet Bell"));
  EXPECT_THAT(log, ElementsAre(HasSubstr("pick one or the other")));
}

TEST_F(ButtonTest, AHandlerMayDestroyItsButtonAndWidgetsBesideIt) {
  const Ref<ScalingButton> button = NewButton(), other = NewButton({0, 300, 0});
  button->ButtonPressedEvent.Subscribe(*camera.operator->(), [=] {
    // The press is still being told when its button goes. The "up" must follow all the same, and
    // the other button must be gone for the next tap.
    Destroy(button->Object());
    Destroy(other->Object());
  });
  Tap({});
  Tap({0, 300});
  EXPECT_THAT(told, ElementsAre("down", "pressed", "up"));
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(ButtonTest, ItsLabelMayBeAPlaceholderAndHaveCopiesBelowIt) {
  const Ref<SceneObject> object = NewObject("Button");
  const auto label = NewObject("NP-Text", object)->Add<RichText>();
  const auto shadow = NewObject("shadow", label->Object())->Add<RichText>();
  // Reaches the label and the copy nested below it at once, before any frame has passed.
  object->Add<ScalingButton>()->SetButtonText("Deal");
  EXPECT_EQ(label->text, "Deal");
  EXPECT_EQ(shadow->text, "Deal");
}

}  // namespace
}  // namespace Velmora
