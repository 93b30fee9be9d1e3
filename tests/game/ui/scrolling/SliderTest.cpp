/*
 * Plays a finger on a horizontally moving slider and checks where its content stands, during the
 * touch and after it. The fixture builds slider and collider, Drag leaves the finger down, and
 * GlideAfter measures the way the content still goes after a release. The tests share the slider's
 * place, so those that need a known start set it with SetUIPos first.
 */
#include <gmock/gmock.h>

#include "game/ui/buttons/ScalingButton.h"
#include "game/ui/scrolling/Slider.h"
#include "tests/game/ui/UiTest.h"

namespace Velmora {
namespace {

/// Content that may rest with its x from -1000 to 0, under a finger anywhere on the screen.
class SliderTest : public UiTest {
 protected:
  Ref<Slider> slider;

  SliderTest() {
    // The object stays off until direction and bounds are set. The collider hangs beside the
    // anchor and ui branch and reaches 1024 to either side, so a finger at 950 still meets it.
    const Ref<SceneObject> object = NewObject("Slider");
    object->SetActive(false);
    NewObject("ui", NewObject("anchor", object));
    NewObject("collider", object)->Add<BoxCollider>()->size = {2048, 1536, 0};
    slider = object->Add<Slider>();
    slider->verticalEnabled = false;
    slider->SetUIBounds(0, 0, 1000, 0);
    object->SetActive(true);
    Frames();
  }
  /// From there on, without letting go.
  void Drag(Vector2 from, Vector2 way) {
    Press(from);
    Frames(2);
    Move(from + way);
    Frames(2);
  }
  float Place() const { return slider->GetUIPos().x; }
  // Starts at -900 to leave room to the right, moves the finger 10 a frame up to 50, then lets the
  // given frames pass before the release. The result leaves out the way made under the finger.
  float GlideAfter(int framesWithoutNews) {
    slider->SetUIPos({-900, 0, 0});
    Press({0, 0});
    Frames(2);
    for (int i = 1; i <= 5; ++i) Move({float(i) * 10, 0}), Frames();
    Frames(framesWithoutNews);
    touches.Release();
    Frames();
    const float letGo = Place();
    Seconds(3);
    return Place() - letGo;
  }
};

TEST_F(SliderTest, FollowsTheFingerAndGivesWayOverItsEnds) {
  // Inside the bounds the content follows one to one. Beyond them it takes 0.33 of the way, at
  // most 200: 300 gives 99, 900 would give 297 and stops at 200, and -1300 gives -1000 - 99.
  constexpr struct {
    float way, place;
  } cases[] = {{-400, -400}, {300, 99}, {900, 200}, {-1300, -1099}, {-1900, -1200}};
  for (const auto& [way, place] : cases) {
    slider->SetUIPos({});
    // The finger starts at the side it moves away from, so even 1900 ends on the screen, at -950.
    // The 50 upwards must change nothing, as vertical movement is off.
    Drag({way > 0 ? -950.0f : 950.0f, 0}, {way, 50});
    EXPECT_NEAR(Place(), place, 0.01f) << way;
    EXPECT_EQ(slider->GetUIPos().y, 0);
    touches.Release();
    Seconds(3);
  }
}

TEST_F(SliderTest, SpringsBackIntoItsBoundsAndRests) {
  Drag({-500, 0}, {300, 0});
  touches.Release();
  Frames(2);
  const float pulled = Place();
  EXPECT_GT(pulled, 50);
  Seconds(0.1);
  EXPECT_LT(Place(), pulled / 2);
  Seconds(1);
  EXPECT_NEAR(Place(), 0, 0.1f);
}

TEST_F(SliderTest, GoesOnWhenItIsLetGoInTheMiddleOfAMoveAlsoIfItsLastFrameHadNoNewsOfTheFinger) {
  const float usual = GlideAfter(0);
  EXPECT_GT(usual, 100);
  const float rest = Place();
  Seconds(3);
  EXPECT_NEAR(Place(), rest, 1);
  EXPECT_GT(GlideAfter(1), usual / 2);
  // After five frames without movement the finger counts as resting, and nothing is left to glide
  // with.
  EXPECT_NEAR(GlideAfter(5), 0, 1);
}

TEST_F(SliderTest, AButtonOnItIsPressedOrDragsItButNotBoth) {
  const Ref<ScalingButton> button = NewWidget<ScalingButton>();
  button->Object()->SetParent(slider->GetUITransform());
  int presses = 0;
  button->ButtonPressedEvent.Subscribe(*camera.operator->(), [&] { ++presses; });
  // Thirty sideways is still a tap, and 40 upwards too, as the slider doesn't move that way; 90
  // sideways is a drag and takes the press from the button.
  const struct {
    Vector2 way;
    int presses;
  } cases[] = {{{-30, 0}, 1}, {{0, 40}, 1}, {{-90, 0}, 0}};
  for (const auto& test : cases) {
    presses = 0;
    slider->SetUIPos({});
    Drag({0, 0}, test.way);
    touches.Release();
    Seconds(2);
    EXPECT_EQ(presses, test.presses) << test.way.x << ' ' << test.way.y;
  }
  Drag({0, 0}, {-90, 0});
  Move({0, 0});
  Frames();
  touches.Release();
  Frames(2);
  EXPECT_EQ(presses, 0) << "there and back";
}

TEST_F(SliderTest, ADragEndsWithItsFingerWhateverBecomesOfIt) {
  std::vector<float> ends;
  slider->endDragEvent.Subscribe(*camera.operator->(), [&](Ref<Slider> ended, Vector2 way) {
    // The event comes while the drag still counts as running, so a listener can ask the slider
    // about it.
    EXPECT_TRUE(ended->IsDragging());
    ends.push_back(way.x);
  });
  for (const auto phase : {&Touches::Release, &Touches::Cancel}) {
    Drag({0, 0}, {-120, 0});
    (touches.*phase)(0);
    Frames(2);
    EXPECT_FALSE(slider->IsDragging());
    EXPECT_TRUE(slider->IsSliding());
  }
  Drag({0, 0}, {-5, 0});
  slider->ForceEndDrag();
  EXPECT_FALSE(slider->IsSliding());  // it was a tap
  EXPECT_THAT(ends, testing::ElementsAre(-120, -120, -5));
}

TEST_F(SliderTest, TwoFingersDragNothing) {
  Press({0, 0});
  // The second finger has the id 1; the Move below is the first one's.
  Press({100, 0}, 1);
  Frames(2);
  Move({-200, 0});
  Frames(2);
  EXPECT_EQ(Place(), 0);
}

TEST_F(SliderTest, ScrollsByItselfToItsEndOrUntilItIsTouched) {
  // Waits half a second, then goes 500 a second: after 1.5 seconds it has moved for one, to about
  // -500.
  slider->autoScroll({-500, 0}, 0.5f, true);
  Seconds(0.4);
  EXPECT_EQ(Place(), 0);
  Seconds(1.1);
  EXPECT_NEAR(Place(), -500, 20);
  Press({0, 0});
  Frames(2);
  touches.Release();
  Frames(2);
  const float stopped = Place();
  Seconds(1);
  EXPECT_NEAR(Place(), stopped, 1);

  slider->autoScroll({-500, 0}, 0, false);
  Seconds(3);
  EXPECT_NEAR(Place(), -1000, 1);
}

}  // namespace
}  // namespace Velmora
