/*
 * Plays a running game up to the moments where popups are published, and checks that the popups
 * come there, can be closed and leave the pages behind them usable. The fixture makes the reply
 * for EventBlockersConfig.json out of place names, so that one word is a popup's id, its title and
 * its location, and serves to publish it, to see it and to wait until it has gone. The tests
 * publish before they start the game.
 */
#include <fmt/format.h>

#include "engine/storage/DataFolder.h"
#include "engine/value/Text.h"
#include "game/events/EventManager.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/SourceFolder.h"

namespace Velmora {
namespace {

/// Popups are published for moments of play, and the pages wait for them.
class PopupPlacesTest : public TableTest {
 protected:
  void PublishAt(const std::vector<std::string>& places) {
    std::vector<std::string> popups;
    for (const std::string& place : places) {
      popups.push_back(fmt::format(R"({{"Id": "{0}",
          "ViewSettings": [{{"ViewsPerSession": 1, "LocationConfigs": [{{"Locations": ["{0}"]}}]}}],
          "BuildDefinition": {{"TitleText": "{0}", "FrameSize": "800,600", "Decorators": []}}}})",
                                   place));
    }
    Publish(Join(popups, ","));
  }
  void Publish(std::string_view popups) {
    hasPopups = true;
    // The reply stands for 100 requests, so that a Restart within a test gets the same popups
    // again.
    server.Fail({.path = "EventBlockersConfig.json",
                 .body = fmt::format(R"({{"Experiences": [{}]}})", popups),
                 .times = 100});
  }
  void Close(std::initializer_list<std::string_view> places) {
    for (const std::string_view place : places) {
      // A title is waited for, closed and gone before the next is looked for, so the places must
      // be listed in the order in which their popups come.
      Sees(place);
      Tap("DataDrivenPopupDialog/CloseButton");
      UntilGone(place);
    }
  }
};

TEST_F(PopupPlacesTest, OneOnTheHomePageDoesNotLockTheLobbyForANewcomerWhoComesBack) {
  hasLoginReminder = hasStoreBlocker = true;
  PublishAt({"HomeMenuEntry"});
  Start();
  Tap("LoginBenefitsDialog/CloseButton");
  Close({"HomeMenuEntry"});
  Restart();
  Close({"HomeMenuEntry"});
  Tap("NavSlots");
}

TEST_F(PopupPlacesTest, ThoseOfATableLetHimPlayAndLeave) {
  PublishAt({"corvel_SingleDeckLoad", "BlackjackViewLoad", "PostHand", "corvel_SingleDeckPostHand",
             "Leaving_corvel_SingleDeck", "LeavingBlackjackView"});
  Start(Regular());
  Tap("BlackjackMenu");
  Tap("corvel");
  Close({"corvel_SingleDeckLoad", "BlackjackViewLoad"});
  table = Find<BlackjackSubView>();
  Bet(100);
  Play("TS 9H KD 7C TD", "Stand");
  Close({"PostHand", "corvel_SingleDeckPostHand"});
  Tap("BackButton");
  Close({"Leaving_corvel_SingleDeck", "LeavingBlackjackView"});
  Tap("NavSlots");
}

TEST_F(PopupPlacesTest, TheOneInTheAuthorsGuideComesOnceADayAndLeadsToTheStore) {
  const std::string guide = ReadFile(SourceFolder() / "content/README.md", 1 << 20).value();
  // The 4 skips the three backticks and the line break, so that begin stands on the opening brace;
  // the next fence after it ends the JSON. The example in the guide must keep this first line for
  // the search to find it.
  const std::size_t begin = guide.find("```\n{\"Id\": \"weekend\"") + 4;
  Publish(guide.substr(begin, guide.find("```", begin) - begin));
  Start({.level = 3});
  Sees("Weekend!");
  Look("weekend");
  Tap("TO THE STORE");
  Tap("MerchDialog/CloseButton");
  const auto comes = [&] {
    Restart();
    Seconds(4);
    return Shows("Weekend!");
  };
  // The view before the restart was less than a day ago; 25 hours later the popup is due again.
  EXPECT_FALSE(comes());
  Leave(25 * 3600);
  EXPECT_TRUE(comes());
}

}  // namespace
}  // namespace Velmora
