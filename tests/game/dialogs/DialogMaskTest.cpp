/*
 * Slides a button under a mask on a dialog's panel and taps it, to see that content takes touches
 * within the panel's frame and not outside it.
 */
#include "engine/draw/sprites/Sprite.h"
#include "game/dialogs/DialogMask.h"
#include "tests/game/dialogs/DialogTest.h"

namespace Velmora {
namespace {

using DialogMaskTest = DialogTest;

TEST_F(DialogMaskTest, PagesShowAndAreTouchedOnlyWithinTheirFrame) {
  const Ref<Dialog> dialog = Open("A");
  const Ref<SceneObject> pages = NewObject("Pages", dialog->bodyTransform);
  const Ref<DialogMask> mask = dialog->bodyTransform->Find("Panel")->Add<DialogMask>();
  mask->content = pages;
  // Moves the left edge of the frame 100 inwards.
  mask->insetLeft = 100;
  const Ref<ScalingButton> button =
      Copy(The<TemplateLibrary>().Template("ui/Button"), {.parent = pages})->Get<ScalingButton>();
  Settle();
  const struct {
    float slid;
    Vector2 touch;
    bool isPressed;
  } cases[] = {{0, {}, true}, {-550, {-450, 0}, true}, {-550, {-550, 0}, false}, {700, {700, 0}, false}};
  // Slid to -550 the button straddles the left edge: a tap at -450 presses it, a tap on its middle
  // at -550 doesn't. At 700 it lies beyond the right edge. The counting subscription ends with
  // each round.
  for (const auto& [slid, touch, isPressed] : cases) {
    pages->SetLocalX(slid);
    Frames();
    int presses = 0;
    const ScopedSubscription counting =
        button->ButtonPressedEvent.Subscribe(*camera.operator->(), [&] { ++presses; });
    Tap(touch);
    EXPECT_EQ(presses, isPressed) << slid;
  }
}

}  // namespace
}  // namespace Velmora
