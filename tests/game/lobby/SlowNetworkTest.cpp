/*
 * Checks that play goes on while bundles are still loading. Chosen bundles get long delays on the
 * server, and the limit on waiting is set below those delays, so anything that waited for them
 * would fail its test. HasCome then tells whether a bundle has reached the cache, which shows both
 * that the wanted content came and that the slow content had no part in it.
 */
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

/// A first start far from the server: pictures that the player may look at later are still on their way.
class SlowNetworkTest : public GameTest {
 protected:
  // Well under the 25 seconds by which StartWithout holds bundles back, so waiting for one of them
  // can't pass unnoticed.
  SlowNetworkTest() { patienceSeconds = 8; }
  void StartWithout(std::initializer_list<const char*> bundles) {
    // Scripted before Launch, because the start itself already asks for such bundles.
    for (const char* bundle : bundles) server.Fail({.path = bundle, .delaySeconds = 25});
    Launch({.level = 13, .chips = 5000});
    Until([this] { return CanTap("NavSlots"); });
    Seconds(2);
  }
  /// Its pictures take so long.
  void TapForTheTour(float seconds) {
    Start({.level = 13, .chips = 5000});
    server.Fail({.path = "_menus/promos.bundle", .delaySeconds = seconds, .isSlow = true});
    Tap("NavMoreGames");
    Tap("Tour");
    Sees("Loading! Please Wait...");
  }
  static bool HasCome(std::string_view bundle) {
    return AssetBundleManager::GetInstance()->IsBundleCached(bundle);
  }
};

TEST_F(SlowNetworkTest, TheLobbyTheStoreAndATableOpenBeforeWhatMayBeSeenLater) {
  hasPopups = true;
  StartWithout({"_menus/promos.bundle", "_menus/_games/freebet.bundle"});
  Tap("TOPNAV_BTN_Buy");
  Sees("$4.99");
  Tap("MerchDialog/CloseButton");
  Tap("BlackjackMenu");
  Tap("corvel");
  Until([this] { return CanTap("BetMax"); });
  EXPECT_FALSE(HasCome("_menus/promos"));
}

TEST_F(SlowNetworkTest, NoTipCoversAPageWhileItsPicturesAreOnTheirWay) {
  hasPopups = true;
  StartWithout({"_menus/_games/freebet.bundle"});
  Tap("NavSlots");
  Seconds(3);
  // Looks 50 times at steps of 0.1 seconds, thus for five seconds, since a tip that flashes up
  // briefly would escape a single look.
  for (int i = 0; i < 50; ++i, Seconds(0.1)) ASSERT_FALSE(Shows("Loading! Please Wait...")) << i;
}

TEST_F(SlowNetworkTest, ThePicturesOfThePageInFrontDontWaitForThoseOfThePageThatWasLeft) {
  StartWithout({"_menus/_games/freebet.bundle"});
  Until([] { return HasCome("_menus/_games/singledeck"); });
  Tap("NavSlots");
  Until([] { return HasCome("_menus/_games/rurezozu") && HasCome("_menus/_games/rizazed"); });
  EXPECT_FALSE(HasCome("_menus/_games/freebet"));
}

TEST_F(SlowNetworkTest, NorDoTheyWaitForAMachineThatIsOnItsWay) {
  patienceSeconds = 12;
  Start({.level = 13, .chips = 5000});
  // Forty seconds against a patience of 12: the other cards' pictures must overtake the machine.
  server.Fail({.path = "assetbundles/_games/rurezozu.bundle", .delaySeconds = 40});
  Tap("NavSlots");
  Tap("Rurezozu");
  Until([] { return HasCome("_menus/_games/rizazed") && HasCome("_menus/_games/videopoker"); });
  Tap("NavBlackjack");
  Tap("BlackjackMenu");
  Until([] { return HasCome("_menus/_rooms/corvel"); });
}

TEST_F(SlowNetworkTest, APopupThatWasTappedForOpensAlsoWhenItTakesLong) {
  TapForTheTour(25);
  // Raised above the delay of 25 seconds, as here the popup is meant to be waited for.
  patienceSeconds = 30;
  Find("TourWords");
}

TEST_F(SlowNetworkTest, WhoDoesntWaitForAPopupGoesOnAtOnce) {
  TapForTheTour(100);
  Seconds(3);
  Back();
  Tap("NavSlots");
  Until([] { return HasCome("_menus/_games/rizazed"); });
}

TEST_F(SlowNetworkTest, AMachineThatIsReadyHasAllItNeedsAndTheOthersAreOnlyFetchedWhenAsked) {
  patienceSeconds = 30;
  Start({.level = 13, .chips = 5000});
  Tap("NavSlots");
  // Delays the shared bundle while the machine's own arrives, so READY TO PLAY may only show once
  // both are there.
  server.Fail({.path = "slotsgeneric.bundle", .delaySeconds = 15});
  Tap("Rurezozu");
  Until([] { return HasCome("_games/rurezozu"); });
  Tap("NavBlackjack");
  Tap("NavSlots");
  Until([this] { return Contains(TextOf("Rurezozu"), "READY TO PLAY"); });
  EXPECT_FALSE(HasCome("_games/rizazed") || HasCome("_games/videopoker"));
  // Lowered again: a machine that calls itself ready must open without another long fetch.
  patienceSeconds = 6;
  Tap("Rurezozu");
  Until([this] { return CanTap("SpinButton"); });
}

}  // namespace
}  // namespace Velmora
