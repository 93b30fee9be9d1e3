/*
 * Pins down how handlers registered under a name are called, dropped and numbered. Names are
 * matched with their letter case, so triggering "Win" finds nothing and is logged.
 */
#include <gmock/gmock.h>

#include "game/events/EventController.h"
#include "tests/engine/tasks/Stage.h"

namespace Velmora {
namespace {

struct EventControllerTest : testing::Test, Stage {
  EventController& events = The<EventController>();
};

TEST_F(EventControllerTest, CallsTheLatestFirstAndDropsWhoAnswersNo) {
  events.OnEvent("win", [this] { story("a"); });
  events.OnEvent("win", [this](int chips, const std::string& room) {
    story("b" + std::to_string(chips) + room);
    // For "five" chips arrives as 0, so the answer is false: the handler still tells "b0" but is
    // gone by the next trigger.
    return chips > 0;
  });
  events.TriggerEvent("win", 5, "Gold");
  EXPECT_EQ(story.Told(), "b5Gold a");
  events.TriggerEvent("win", "five");
  EXPECT_EQ(story.Told(), "b0 a") << "An argument of another type, and one that is missing";
  events.TriggerEvent("win", 5);
  EXPECT_EQ(story.Told(), "a");
  events.TriggerEvent("Win");
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr(
                       "Can't execute event with name: Win as it's not currently registered.")));
}

TEST_F(EventControllerTest, NeverGivesOutANumberThatIsHeld) {
  EXPECT_EQ(events.OnEvent("a", [] {}), 1);
  EXPECT_EQ(events.OnEvent("b", [] {}), 2);
  events.RemoveEvent("a");
  // Number 1 isn't reused while "b" holds 2, so this is 3; with nothing left registered, counting
  // starts again at 1.
  EXPECT_EQ(events.OnEvent("a", [] {}), 3);
  events.RemoveAllEvents();
  EXPECT_EQ(events.OnEvent("a", [] {}), 1);
}

}  // namespace
}  // namespace Velmora
