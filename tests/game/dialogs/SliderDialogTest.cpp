/*
 * Builds a dialog of sliding pages by hand and checks how the end of a drag chooses a page, which
 * arrows exist on it, and who hears the close button. Open has to be called first in each test,
 * with the number of pages. The tests then raise the slider's and the button's events themselves
 * instead of touching the screen.
 */
#include "engine/input/BoxCollider.h"
#include "engine/scene/TemplateLibrary.h"
#include "game/dialogs/SliderDialog.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/ui/scrolling/Slider.h"
#include "tests/support/GameTest.h"

namespace Velmora {

namespace {

struct SliderDialogTest : GameTest {
  Ref<SliderDialog> dialog;

  void Open(int pages) {
    Start();
    const Ref<SceneObject> object = NewObject("Pages");
    // The object stays inactive while it is put together, so that the dialog doesn't start before
    // its slider, its cards and its handler are set.
    object->SetActive(false);
    const Ref<SceneObject> body = NewObject("Body", object), slider = NewObject("Slider", body);
    const Ref<SceneObject> content = NewObject("ui", NewObject("anchor", slider));
    NewObject("collider", slider)->Add<BoxCollider>();
    Copy(The<TemplateLibrary>().Template("ui/CloseButton"), {.parent = body})->name = "CloseButton";
    dialog = object->Add<SliderDialog>();
    dialog->slider = slider->Add<Slider>();
    dialog->CARD_OFFSET = 1000;
    for (int i = 0; i < pages; ++i) dialog->cards.push_back(NewObject("Page", content));
    // Set before the dialog has started, to show that a handler may come before the button is
    // known.
    dialog->SetOnCloseButtonPressedEvent([this](Ref<BaseButton>) { ++closePresses; });
    object->SetActive(true);
    Seconds(1);
  }

  bool HasArrow(std::string_view message) const {
    return std::ranges::any_of(dialog->Object()->AllBelow<ScalingButton>(),
                               [&](auto button) { return button->messageName == message; });
  }

  int closePresses = 0;
};

// A drag has to be longer than 150 to turn a page: -150 leaves page 0 in place and -150.5 turns to
// page 1. At the ends the page stays, as with 400 on the first and -400 on the last. With pages
// 1000 apart, page 2 rests at x = -2000.
TEST_F(SliderDialogTest, APageTurnsBeyondTheThresholdAndNotBeyondTheEnds) {
  Open(3);
  const std::pair<float, int> drags[] = {{400, 0},  {-150, 0}, {-150.5f, 1}, {-3000, 2},
                                         {-400, 2}, {150, 2},  {151, 1}};
  for (const auto& [way, page] : drags) {
    // Shifts the slider a little, so that it has a way to go back even when no page turns. The
    // choice of the page follows the length given to the event, not this shift.
    dialog->slider->SetUIPos(dialog->slider->GetUIPos() + Vector3(way / 20, 0));
    dialog->slider->endDragEvent.Raise(dialog->slider, {way, 0});
    Seconds(0.5);
    EXPECT_EQ(dialog->slider->GetUIPos().x, -1000 * page) << way;
    EXPECT_EQ(HasArrow("LeftButtonPressed"), page > 0) << way;
    EXPECT_EQ(HasArrow("RightButtonPressed"), page < 2) << way;
  }
}

TEST_F(SliderDialogTest, OnePageNeitherSlidesNorHasArrows) {
  Open(1);
  EXPECT_FALSE(dialog->slider->IsSlideable());
  EXPECT_FALSE(HasArrow("RightButtonPressed"));
}

TEST_F(SliderDialogTest, ACloseHandlerThatCameBeforeTheButtonIsHeardUntilAllAreCleared) {
  Open(1);
  const Ref<ScalingButton> close = dialog->closeButton;
  close->ButtonPressedEvent.Raise(close);
  dialog->ClearAllCloseButtonPressedEvents();
  close->ButtonPressedEvent.Raise(close);
  // The first press is counted, the one after the clearing isn't.
  EXPECT_EQ(closePresses, 1);
}

}  // namespace

}  // namespace Velmora
