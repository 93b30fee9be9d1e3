/*
 * Starts the game under refusals, outages, a full store and a missing or slow network, and checks
 * the alert that the player sees and where its button leads. Most tests script the failure first,
 * launch, compare a picture of the alert and then tap the button until the lobby can be used.
 * Failures have to be set before the request they are meant for goes out.
 */
#include "engine/storage/ProtectedStore.h"
#include "engine/world/World.h"
#include "game/dialogs/AlertManager.h"
#include "game/events/EventManager.h"
#include "game/net/GameServer.h"
#include "game/net/NetworkManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

/// What holds up a start, as the player meets it: over the loading screen, where its buttons must be in
/// reach.
struct StartUpAlertsTest : GameTest {
  // Waits for the text and then a second more, so that the picture shows the alert at rest and not
  // on its way in.
  void Look(std::string_view text, std::string_view picture) {
    Sees(text);
    Seconds(1);
    Picture(picture);
  }
  // Being able to tap the game's button is more than seeing it: an alert or loading screen still
  // lying over the lobby would keep this waiting.
  void UntilPlayable() {
    Until([&] { return CanTap("Single Deck"); });
  }
};

TEST_F(StartUpAlertsTest, EachRefusalIsExplainedAndItsButtonStartsAgain) {
  const struct {
    const char *picture, *body, *title, *button;
  } refusals[] = {
      {"alert_fatal", "{}", "CONNECTION ERROR", "OK"},
      {"alert_other_device", R"({"SessionAcquiredElsewhere": true})", "NEW SESSION", "Play"},
  };
  AllowError("startup");
  // A first start without trouble comes before the loop, as each case then relaunches the same
  // game.
  Start();
  for (const auto& refusal : refusals) {
    // The relaunch uses the refusal up, so the start that the button brings gets through. A body
    // that names no reason leads to the general connection error.
    server.Fail({.path = "startup", .refusal = 400, .body = refusal.body});
    Relaunch();
    Look(refusal.title, refusal.picture);
    Tap(refusal.button);
    UntilPlayable();
  }
}

TEST_F(StartUpAlertsTest, AVersionThatIsTooOldEndsWithTheWayToTheNewOne) {
  AllowError("startup");
  server.Fail({.path = "startup", .refusal = 400, .body = R"({"UpgradeRequired": true})"});
  Launch();
  Look("NEW VERSION", "alert_upgrade");
  Tap("Update");
  Until([] { return World::Get().Quits(); });
}

TEST_F(StartUpAlertsTest, ANewPlayerIsToldFirstWhenHisAccountCannotBeKept) {
  const auto fill = [](bool isFull) {
    // The cast is unchecked and holds only as long as the test world provides a
    // MemoryProtectedStore.
    static_cast<MemoryProtectedStore&>(The<ProtectedStore>()).isFull = isFull;
  };
  // The store has to be full before the first scene runs, since that is where the game finds out
  // whether it can keep an account.
  beforeFirstScene = [fill] { fill(true); };
  Launch();
  Look("NO ROOM", "alert_no_room");
  // No account may be created on the server while there is no room to keep it, or the player would
  // lose it with the next start.
  EXPECT_TRUE(Sent("users/device").empty());
  fill(false);
  Tap("OKButton");
  UntilPlayable();
  Relaunch();
  UntilPlayable();
  // One account serves both launches, so the second has found the stored one and not asked for
  // another.
  EXPECT_EQ(Sent("users/device").size(), 1u);
}

/// Both are asked for with every session that begins, so the next one wouldn't help either.
TEST_F(StartUpAlertsTest, AnOutageOfTelemetryOrOfTheStoreKeepsNobodyFromPlaying) {
  for (const char* area : {"deviceinfo", "purchase/bundles"}) {
    AllowError(area);
    // The high count makes the failure last, so that a later attempt can't succeed and hide a
    // start that depends on it.
    server.Fail({.path = area, .refusal = 500, .times = 1000});
  }
  AllowError("Error getting purchasable products");
  Start({.level = 3});
  Seconds(10);
  EXPECT_FALSE(Shows("CONNECTION ERROR"));
  // A single startup request shows that the outage didn't send the game round again.
  EXPECT_EQ(Sent("startup").size(), 1u);
}

TEST_F(StartUpAlertsTest, ARestartLeadsHomeAlsoWhenItsTokenEndsAtOnce) {
  ExpectError("purchase/bundles");
  Start();
  Tap("NavSlots");
  Find("SlotsView");
  NetworkManager::FatalFailure();
  // Set after the fatal failure but before the tap, so that the refusal hits the session that the
  // restart begins.
  server.Fail({.path = "purchase/bundles", .refusal = 401});
  Tap("OKButton");
  Find("HomeView");
}

TEST_F(StartUpAlertsTest, AStartWithoutANetworkAndThenWithASlowOneComesThrough) {
  ExpectError("Internet may not be reachable");
  AllowError("There is no connection");
  isOffline = true;
  Launch();
  Look("NO CONNECTION", "alert_offline");
  isOffline = false;
  // The delay of 25 seconds outlasts the loading screen, the waiting notice and the warning, so
  // all three can be seen in turn before the answer comes.
  server.Fail({.path = "startup", .delaySeconds = 25});
  Tap("OKButton");
  Seconds(3);
  Picture("loading");
  Look("Waiting For Network...", "alert_waiting");
  Look("NETWORK DELAY", "alert_delay");
  Tap("Wait");
  UntilPlayable();
}

TEST_F(StartUpAlertsTest, TheSlowNetworksWarningEndsAlsoWhenAnotherAlertWentBeforeIt) {
  Start();
  EventManager::OnShowWaitingAlert(true, "Restarting...", {});
  Sees("Restarting...");
  server.Fail({.path = "balances", .delaySeconds = 15});
  GameServer::GetInstance()->GetBalances().Send();
  Seconds(1);
  // Takes away the first alert while the balances are still on their way. The warning about the
  // network must then appear all the same and go by itself when the answer arrives.
  AlertManager::GetInstance()->DismissAllDialogs();
  Sees("Waiting For Network...");
  UntilGone("WaitingAlert");
}

TEST_F(StartUpAlertsTest, AnAssetThatCannotBeLoadedIsNamedForTheSupport) {
  Start();
  EventManager::OnAssetBundleError(
      "_games/singledeck", "Assets/Bundles/_games/singledeck/prefabs/subviews/SingleDeckSubView.prefab", "",
      true);
  Look("Bundle: _games/singledeck", "alert_asset");
  Tap("Try Again");
  UntilPlayable();
}

}  // namespace
}  // namespace Velmora
