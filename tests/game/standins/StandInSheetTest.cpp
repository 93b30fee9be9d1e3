/*
 * Answers sheets of choices the way a player would, by tap, drag, held press and back key, and
 * checks which callbacks ran and which sheets are left. Some sheets are put up directly with
 * StandInSheet::Show, others come up through the game's own buttons.
 */
#include "engine/input/Touches.h"
#include "game/social/LoginButtons.h"
#include "game/standins/StandInSheet.h"
#include "game/ui/GuiWidgetManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {

using StandInSheetTest = GameTest;

TEST_F(StandInSheetTest, TheNewestIsAnsweredFirstWhileTheGameIsPausedAndTakesNoInput) {
  Start();
  const InputLock lock;
  World::Get().clock.scale = 0;
  std::string told;
  const auto choice = [&](std::string label) {
    return StandInSheet::Choice{label, [&told, label] { told += label; }};
  };
  StandInSheet::Show("Store", "Buy <color=red>chips?", {choice("Buy"), choice("Cancel")});
  StandInSheet::Show("Location", "May the game know where you are?",
                     {choice("Allow"), choice("Deny"), choice("Later"), choice("Never")});
  Frames(2);
  Picture("location_sheet");
  // Buy belongs to the older sheet, which must stay out of reach until the newer one is answered.
  EXPECT_FALSE(CanTap("StandInSheet/Buy"));
  // Neither a drag that begins on Allow nor a press on it that is still held when the app is left
  // may count as an answer. Either would put "Allow" into `told`.
  Drag("Allow", {0, 200});
  The<Touches>().Press(PointOf(Find("Allow")));
  Frames(3);
  Leave(5);
  Tap("StandInSheet/Deny");
  Sees("Buy <color=red>chips?");
  Tap("StandInSheet/Buy");
  // Each answer appends its label, so the text also proves the order: Deny from the second sheet,
  // then Buy from the first.
  EXPECT_EQ(told, "DenyBuy");
  EXPECT_FALSE(Has("StandInSheet"));
}

TEST_F(StandInSheetTest, ADoubleClickAnswersNeitherTheSheetThatItBringsNorTheOneBelow) {
  Start({.level = 7});
  const auto doubleClick = [this](const char* name) {
    const Vector2 point = PointOf(Find(name));
    // The step of the loop lets 0.2 seconds pass after each tap. The point is worked out once, so
    // the second tap lands on whatever has come up there meanwhile.
    for (int clicks = 0; clicks < 2; ++clicks, Seconds(0.2)) TapAt(point);
  };
  AskToLogIn("");
  Until([&] { return CanTap("Both/FacebookLoginButton"); });
  doubleClick("Both/FacebookLoginButton");
  Tap("StandInSheet/Cancel");

  int answers = 0;
  for (int sheets = 0; sheets < 2; ++sheets) StandInSheet::Show("Store", "", {{"Buy", [&] { ++answers; }}});
  Frames(2);
  // Both sheets have Buy in the same place, so the second click falls on the sheet below and must
  // not raise the count to 2.
  doubleClick("StandInSheet/Buy");
  EXPECT_EQ(answers, 1);
}

TEST_F(StandInSheetTest, TheBackKeyClosesNothingBehindIt) {
  Start();
  for (const char* step : {"SettingsElement/SettingsButton", "Buttons/SettingsButton", "HELP", "Faq"})
    Tap(step);
  Find("StandInSheet");
  for (int i = 0; i < 3; ++i, Seconds(1)) Back();
  EXPECT_TRUE(Has("StandInSheet") && Has("HelpDialog"));
}

}  // namespace Velmora
