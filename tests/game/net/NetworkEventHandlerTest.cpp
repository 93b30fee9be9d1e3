/*
 * Checks what the player is shown while requests are slow, get lost or end the session. The
 * fixture replaces the ports that open and close alerts and dialogs with lambdas that write to the
 * diary, so a test moves time on and compares the order of entries. It plays the player by calling
 * a stored callback, such as a prompt's ok or retry, and then Close. Diary() empties what it
 * reads, so each expectation covers only what came since the last one.
 */
#include <gmock/gmock.h>

#include "engine/text/RichText.h"
#include "game/events/DialogOpener.h"
#include "game/events/EventManager.h"
#include "game/localization/Language.h"
#include "game/net/ActivityIndicator.h"
#include "game/net/NetworkEventHandler.h"
#include "game/net/SessionPorts.h"
#include "tests/game/net/NetworkTest.h"

namespace Velmora {
namespace {

/// The alerts on a screen of which only the diary is seen. Dialogs are objects of their titles.
struct NetworkEventHandlerTest : NetworkTest {
  Ref<NetworkEventHandler> handler = NetworkEventHandler::GetInstance();
  std::map<std::string, PromptDialog> prompts;
  Callback<> retry, synced;

  NetworkEventHandlerTest() {
    // Whatever was written while the base and the members were set up doesn't belong to a test.
    diary.clear();
    The<DialogOpener>().openPrompt = [this](const PromptDialog& prompt) {
      prompts[prompt.title] = prompt;
      return Open(prompt.title);
    };
    NetworkAlertPorts& ports = The<NetworkAlertPorts>();
    ports.openWaitingAlert = [this](const WaitingAlertLook& look, const auto&) {
      diary.push_back(look.message);
      return Named("Alert");
    };
    ports.changeWaitingAlert = [this](const auto&, const WaitingAlertLook& look) {
      diary.push_back("then " + look.message);
    };
    ports.dismissWaitingAlert = [this](const auto&) {
      diary.emplace_back("alert goes");
      // The alert outlives its dismissal by 0.4 seconds, so that a test can tell being told to go
      // from being gone.
      DestroyAfter(The<Scene>().Root("Alert"), 0.4f);
    };
    ports.openConnectionError = [this](const Callback<>& given) {
      retry = given;
      return Open("Connection error");
    };
    ports.closeAtOnce = [this](const auto&) { diary.emplace_back("closed at once"); };
    ports.clearPageStack = [this] { diary.emplace_back("no pages"); };
    The<SessionPorts>().accountSync = [this](const Callback<>& complete) {
      diary.emplace_back("reconnects");
      // Kept and not called: a restart stays unfinished until the test calls synced or drops it.
      synced = complete;
    };
    EventManager::TransitionToHome.Subscribe(player, [this] { diary.emplace_back("home"); });
    NetworkManager::OnRestartSession.Subscribe(player, [this] { diary.emplace_back("session restarted"); });
  }

  // The pointer is null and only the life is that of a real object. The result can tell whether
  // the dialog still exists, but must not be dereferenced.
  static Ref<Dialog> Named(const std::string& name) { return {nullptr, NewObject(name)->life}; }
  Ref<Dialog> Open(const std::string& title) {
    diary.push_back(title);
    return Named(title);
  }
  // Destroying the object is how the handler learns that a dialog was closed; the two frames give
  // it time to notice.
  void Close(const std::string& title) {
    prompts.erase(title);
    Destroy(The<Scene>().Root(title));
    Frames(2);
  }
  /// The server takes so long for its next answer.
  void AnswerAfter(double seconds) {
    // The moment is fixed here, when the script is made. Until then nullopt means that there is no
    // answer yet, which is not the same as a lost connection.
    http.answer = [this, at = world.clock.realTime + seconds](const HttpRequest&) {
      return world.clock.realTime >= at ? std::optional(ScriptedHttp::Success("{}")) : std::nullopt;
    };
    GetScore().Send();
  }
};

TEST_F(NetworkEventHandlerTest, TheLongerARequestTakesTheMoreThePlayerIsTold) {
  // An answer after 9.9 seconds comes before any alert, one after 12 finds the waiting alert, and
  // one after 25 finds the delay dialog, which is closed before the score is announced.
  const std::pair<double, const char*> cases[] = {
      {9.9, "announced 0"},
      {12, "Waiting For Network..., announced 0, alert goes"},
      {25, "Waiting For Network..., alert goes, NETWORK DELAY, closed at once, announced 0"},
  };
  for (const auto& [seconds, told] : cases) {
    AnswerAfter(seconds);
    Seconds(30);
    EXPECT_EQ(Diary(), told) << seconds;
    // The closeAtOnce port only writes to the diary, so the dialog's object is still there and has
    // to go before the next case.
    if (seconds > 20) Close("NETWORK DELAY");
  }
}

TEST_F(NetworkEventHandlerTest, AnAlertThatWasUpBeforeStays) {
  EventManager::OnShowWaitingAlert(true, "Dealing", {});
  AnswerAfter(12);
  Seconds(15);
  // The alert of the game gets a new text instead of a second alert on top, and the answer doesn't
  // take it down.
  EXPECT_EQ(Diary(), "Dealing, then Waiting For Network..., announced 0");
  bool isGone = false;
  EventManager::OnHideWaitingAlert([&] { isGone = true; });
  // The callback waits for the alert's real end, 0.4 seconds after the dismissal: at 0.3 it hasn't
  // come, at 0.6 it has.
  Seconds(0.3);
  EXPECT_FALSE(isGone);
  Seconds(0.3);
  EXPECT_TRUE(isGone);
  EXPECT_EQ(Diary(), "alert goes");
}

TEST_F(NetworkEventHandlerTest, WhoWaitsOnIsAskedAgain) {
  AnswerAfter(100);
  Seconds(22);
  prompts["NETWORK DELAY"].ok({});
  Close("NETWORK DELAY");
  EXPECT_EQ(Diary(), "Waiting For Network..., alert goes, NETWORK DELAY, restored");
  // Waiting on starts the count anew: after 9.8 seconds nothing shows, and after 20.8 both the
  // alert and the dialog have come again.
  Seconds(9.8);
  EXPECT_EQ(Diary(), "");
  Seconds(11);
  EXPECT_EQ(Diary(), "Waiting For Network..., alert goes, NETWORK DELAY");
}

TEST_F(NetworkEventHandlerTest, RestartForgetsTheRequestAndEndsOnTheHomePage) {
  AnswerAfter(100);
  Seconds(22);
  Diary();
  prompts["NETWORK DELAY"].cancel({});
  Frames(2);
  // From here on the server answers at once, so a request that survived the restart would show as
  // "announced 0".
  http.answer = [](const HttpRequest&) { return ScriptedHttp::Success("{}"); };
  Close("NETWORK DELAY");
  EXPECT_EQ(Diary(), "restored, Restarting..., reconnects");
  // However long the account sync takes, neither the waiting alert nor the delay dialog may come
  // up during a restart.
  Seconds(30);
  EXPECT_EQ(Diary(), "");
  synced();
  Frames(3);
  EXPECT_EQ(Diary(), "no pages, home, alert goes");
  Seconds(2);
  EXPECT_EQ(Diary(), "session restarted");
}

TEST_F(NetworkEventHandlerTest, ARestartThatAnotherTakesOverLeavesNoAlertBehind) {
  handler->RestartSession(true, [this] { diary.emplace_back("finished"); });
  Frames();
  // Dropping the callback uncalled stands for the other restart. The caller must still hear
  // "finished", while the pages are left alone.
  synced = nullptr;
  Seconds(5);
  EXPECT_EQ(Diary(), "reconnects, finished");
}

TEST_F(NetworkEventHandlerTest, EachReasonToStopHasOneDialogWithAWayOn) {
  const std::pair<const WorldEvent<>&, const char*> cases[] = {
      {NetworkManager::OnFatalFailure, "CONNECTION ERROR"},
      {NetworkManager::OnMultipleDeviceActivity, "NEW SESSION"},
  };
  for (const auto& [event, title] : cases) {
    EventManager::OnShowWaitingAlert(true, "Dealing", {});
    event.Raise();
    event.Raise();
    Seconds(1);
    // Raised twice, the event must open one dialog: a second one would put the title twice at the
    // end. The start of the diary is left open because the base fixture notes these events too.
    EXPECT_THAT(Diary(), testing::EndsWith(", alert goes, " + std::string(title)));
    Close(title);
    EXPECT_EQ(Diary(), "reconnects");
    // Lets go of the restart that closing the dialog began, before the next case.
    synced = nullptr;
  }
  EventManager::OnAssetBundleError("_games/chips", "Chip", "", true);
  Seconds(1);
  EXPECT_THAT(prompts["ASSET ERROR"].message, testing::HasSubstr("Bundle: _games/chips\nAsset: Chip\n"));
  Close("ASSET ERROR");
  EXPECT_EQ(Diary(), "ASSET ERROR, reconnects");

  NetworkManager::OnUpgradeRequired.Raise();
  Seconds(1);
  Close("NEW VERSION");
  EXPECT_THAT(static_cast<NoBrowser&>(world.The<Browser>()).opened, testing::SizeIs(1));
  EXPECT_TRUE(world.Quits());
}

TEST_F(NetworkEventHandlerTest, ALostConnectionIsRetriedFromItsDialog) {
  Answer({ScriptedHttp::NoAnswer(), ScriptedHttp::NoAnswer(), ScriptedHttp::Success("{}")});
  GetScore().Send();
  Seconds(1);
  EXPECT_EQ(Diary(), "Connection error");
  retry();
  Seconds(1);
  // The second failure adds no entry, since the first dialog is still up, and its retry is used
  // again.
  EXPECT_EQ(Diary(), "");
  retry();
  Seconds(1);
  EXPECT_EQ(Diary(), "restored, announced 0");
}

TEST_F(NetworkEventHandlerTest, AMissingResetDialogLeavesTheOtherWayOn) {
  // No port for a reset dialog is set up here, so the handler has to fall back on the general one.
  NetworkManager::OnAccountReset.Raise();
  Seconds(1);
  EXPECT_EQ(Diary(), "new account, CONNECTION ERROR");
}

TEST_F(NetworkEventHandlerTest, TheActivityTextAsksForMoreAndMorePatience) {
  const Ref<RichText> text = NewObject("Text")->Add<RichText>();
  const auto indicator = NewObject("Indicator")->Add<ActivityIndicator>();
  indicator->activityMesh = text;
  for (const char number : {'1', '2', '3', '4'}) {
    // Each text is just its own number, so the last letter on the mesh tells which one is shown.
    The<Language>().Set(std::string("COMMUNITY_NETWORK_ACTIVITY_") + number, {&number, 1});
  }
  std::string told;
  Seconds(0.5);
  for (int second = 0; second < 52; ++second) {
    told += text->text.empty() ? '-' : text->text.back();
    Seconds(1);
  }
  // One letter a second, taken at 0.5, 1.5 and so on, with '-' for no text. Text 4 is there at
  // 4.5, 3 at 10.5, 2 at 20.5 and 1 at 30.5; at 40.5 it starts over with 4, which now gives way to
  // 3 after five letters.
  EXPECT_EQ(told, "----444444333333333322222222221111111111444443333333");
}

}  // namespace
}  // namespace Velmora
