#include <random>

#include "engine/input/Touches.h"
#include "game/ui/GuiWidgetBase.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

/// Thumbs on a phone: they land with a spread of 1.5 mm about what they aim at.
class ThumbsTest : public TableTest {
 protected:
  /// How many of a hundred that aim at `aim` press `target`.
  int Press(std::string_view target, std::string_view aim) {
    std::mt19937 dice(7);
    std::normal_distribution<float> spread(0, 1.5f * Touches::Millimetre());
    const Ref<GuiWidgetBase> widget = Find<GuiWidgetBase>(target);
    const Vector2 middle = PointOf(Find(aim));
    int pressed = 0;
    for (int i = 0; i < 1000; ++i) {
      pressed += widget->IsTouchedAt(middle + Vector2(spread(dice), spread(dice)));
    }
    return pressed / 10;
  }
};

TEST_F(ThumbsTest, HitWhatTheyAimAtAndNotWhatCostsChipsBesideIt) {
  SitDown();
  Bet(100);
  Seconds(2);
  for (const char* button : {"ClearBetButton", "BackButton", "SettingsButton", "TOPNAV_BTN_Buy"})
    EXPECT_GE(Press(button, button), 90) << button;
  EXPECT_EQ(Press("ClearBetButton", "BetCircleMiddle"), 0);
  EXPECT_LE(Press("Deal", "UIBet/Clear"), 1);

  Tap("TOPNAV_XPMeter");
  Seconds(2);
  EXPECT_GE(Press("CloseButton", "CloseButton"), 90);
  EXPECT_GE(Press("Never", "Never/Label"), 90);
  EXPECT_LE(Press("Never", "OKButton"), 1);
}

TEST_F(ThumbsTest, TapAlsoWhileTheHandThatHoldsThePhoneTouchesItsEdge) {
  Start({.level = 3});
  Seconds(3);
  The<Touches>().Press({4, 300}, 1);
  The<Touches>().Move({4, 300 + 2 * Touches::Millimetre()}, 1);
  Seconds(1);
  Tap("NavSlots");
  UntilGone("HomeView");
}

/// Who goes home with a gesture has his thumb on the screen, and nobody tells when it leaves.
TEST_F(ThumbsTest, AreForgottenWhileTheGameIsAway) {
  Start({.level = 30});
  Until([this] { return CanTap("NavSlots"); });
  for (int time = 0; time < 3; ++time) {
    The<Touches>().Press(PointOf(Tappable("NavSlots")), 5);
    Frames(10);
    Leave(5);
    Seconds(1);
    EXPECT_TRUE(CanTap("NavSlots"));
  }
  Tap("NavRewards");
  UntilGone("HomeView");
}

TEST_F(ThumbsTest, SlipOnACardByTwoMillimetresInAnyDirection) {
  for (const Vector2 way : {Vector2(0, 2), {-2, 0}}) {
    Start({.level = 30});
    Seconds(3);
    Drag("BlackjackMenu", way * Touches::Millimetre(), 0.1f);
    UntilGone("HomeView");
  }
}

}  // namespace
}  // namespace Velmora
