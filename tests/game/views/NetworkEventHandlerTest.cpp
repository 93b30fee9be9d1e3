/*
 * Checks what the player is shown when the server is slow, out of reach or refuses to go on, and
 * how a restart runs. The fixture looks at alerts and dialogs in the input phase and writes each
 * change into the diary, together with the events of a restart. A test scripts http.answer or
 * raises an event, lets time pass and compares Diary(), which starts empty again after each
 * reading. Account sync is replaced by a port that only keeps its callback in `synced`, so a
 * restart waits there until the test calls it.
 */
#include <gmock/gmock.h>

#include "engine/assets/Bundle.h"
#include "engine/text/RichText.h"
#include "game/ShippedContent.h"
#include "game/dialogs/AlertManager.h"
#include "game/events/EventManager.h"
#include "game/localization/Language.h"
#include "game/net/SessionPorts.h"
#include "game/ui/ActivityIndicator.h"
#include "game/views/NetworkEventHandler.h"
#include "tests/game/net/NetworkTest.h"

namespace Velmora {
namespace {

/// The diary tells what comes and goes on the screen: dialogs by their titles, alerts by their messages.
struct NetworkEventHandlerTest : NetworkTest {
  Ref<NetworkEventHandler> handler = NetworkEventHandler::GetInstance();
  Callback<> synced;
  std::string alertShown;
  Ref<Dialog> dialogShown;

  NetworkEventHandlerTest() {
    OpenShippedContent();
    // Whatever opening the content has noted is dropped, so a test reads only its own entries.
    diary.clear();
    world.At(Phase::Input, [this] { Watch(); });
    NetworkEventHandler::OnClearPageStack.Subscribe(player, [this] { diary.emplace_back("no pages"); });
    The<SessionPorts>().accountSync = [this](const Callback<>& complete) {
      diary.emplace_back("reconnects");
      synced = complete;
    };
    EventManager::TransitionToHome.Subscribe(player, [this] { diary.emplace_back("home"); });
    NetworkManager::OnRestartSession.Subscribe(player, [this] { diary.emplace_back("session restarted"); });
  }

  static Ref<Dialog> Shown() { return DialogManager::GetInstance()->ActiveDialog(); }
  void Watch() {
    const Ref<Dialog> alert = AlertManager::GetInstance()->ActiveDialog();
    const std::string message = alert ? alert->GetMessage() : "";
    // An empty message stands for no alert. If "Dealing" turns into "Waiting For Network..."
    // without the alert leaving, the entry reads "then Waiting For Network...", which tells a
    // changed text from a new alert.
    if (const std::string before = std::exchange(alertShown, message); before != message) {
      diary.push_back(!alert ? "alert goes" : before.empty() ? message : "then " + message);
    }
    // Only the arrival of a dialog is noted. One that closes leaves no entry, so tests ask Shown()
    // for that.
    if (std::exchange(dialogShown, Shown()) != Shown() && Shown()) diary.push_back(Shown()->titleText->text);
  }
  // Half a second passes after the press, which the tests that count seconds have to add.
  void PressOk() {
    ASSERT_TRUE(Shown());
    Shown()->OnOk();
    Seconds(0.5);
  }
  /// The server takes so long for its next answer.
  void AnswerAfter(double seconds) {
    // The time is fixed when AnswerAfter is called, not when a request arrives. Until then there
    // is no answer; afterwards any request succeeds at once.
    http.answer = [this, at = world.clock.realTime + seconds](const HttpRequest&) {
      return world.clock.realTime >= at ? std::optional(ScriptedHttp::Success("{}")) : std::nullopt;
    };
    GetScore().Send();
  }
};

TEST_F(NetworkEventHandlerTest, TheLongerARequestTakesTheMoreThePlayerIsTold) {
  // An answer after 9.9 seconds comes unnoticed, one after 12 finds the waiting alert, and by 25
  // the alert has given way to the dialog.
  const std::pair<double, const char*> cases[] = {
      {9.9, "announced 0"},
      {12, "Waiting For Network..., announced 0, alert goes"},
      {25, "Waiting For Network..., alert goes, NETWORK DELAY, announced 0"},
  };
  for (const auto& [seconds, told] : cases) {
    AnswerAfter(seconds);
    Seconds(30);
    EXPECT_EQ(Diary(), told) << seconds;
    // The late answer also takes the delay dialog away, without a press by the player.
    EXPECT_FALSE(Shown());
  }
}

TEST_F(NetworkEventHandlerTest, AnAlertThatWasUpBeforeStays) {
  EventManager::OnShowWaitingAlert(true, "Dealing", {});
  AnswerAfter(12);
  Seconds(15);
  // The alert changes its text but isn't closed by the answer, as it belongs to whoever showed it
  // first. Had the request opened it, "alert goes" would follow.
  EXPECT_EQ(Diary(), "Dealing, then Waiting For Network..., announced 0");
  bool isGone = false;
  // The callback has to wait until the alert has really left: not yet after 0.1 seconds, but
  // within 0.6.
  EventManager::OnHideWaitingAlert([&] { isGone = true; });
  Seconds(0.1);
  EXPECT_FALSE(isGone);
  Seconds(0.5);
  EXPECT_TRUE(isGone);
  EXPECT_EQ(Diary(), "alert goes");
}

TEST_F(NetworkEventHandlerTest, WhoWaitsOnIsAskedAgain) {
  AnswerAfter(100);
  Seconds(22);
  PressOk();
  EXPECT_EQ(Diary(), "Waiting For Network..., alert goes, NETWORK DELAY, restored");
  // The wait counts anew from the press. Half a second in PressOk and 9.5 here make ten quiet
  // seconds, after which the alert and the dialog come a second time.
  Seconds(9.5);
  EXPECT_EQ(Diary(), "");
  Seconds(11);
  EXPECT_EQ(Diary(), "Waiting For Network..., alert goes, NETWORK DELAY");
}

TEST_F(NetworkEventHandlerTest, RestartForgetsTheRequestAndEndsOnTheHomePage) {
  AnswerAfter(100);
  Seconds(22);
  Diary();
  Shown()->OnCancel();
  Frames(2);
  // The server is answering again, yet no "announced" follows in the diary: the answer to the
  // cancelled request is not waited for any more.
  http.answer = [](const HttpRequest&) { return ScriptedHttp::Success("{}"); };
  Seconds(0.5);
  EXPECT_EQ(Diary(), "restored, reconnects, Restarting...");
  EXPECT_TRUE(handler->WasNetworkRequestCancelled());
  // As long as the sync is open the restart stays where it is, and even a long wait brings no
  // further alert or dialog over "Restarting...".
  Seconds(30);
  EXPECT_EQ(Diary(), "");
  synced();
  Frames(3);
  // The pages are cleared before the way home is taken, so no old page is left to go back to, and
  // the alert leaves only after both.
  EXPECT_EQ(Diary(), "no pages, home, alert goes");
  Seconds(2);
  EXPECT_EQ(Diary(), "session restarted");
}

TEST_F(NetworkEventHandlerTest, ARestartThatAnotherTakesOverLeavesNoAlertBehind) {
  handler->RestartSession(true, [this] { diary.emplace_back("finished"); });
  Frames();
  // The callback is dropped without a call, so this sync never reports back. The restart must
  // still finish, and no alert may appear in the diary.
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
    Seconds(1);
    event.Raise();
    // Raised twice on purpose: a second dialog would show up as a second title after the press.
    event.Raise();
    Seconds(1);
    EXPECT_THAT(Diary(), testing::EndsWith(", alert goes, " + std::string(title)));
    PressOk();
    EXPECT_EQ(Diary(), "reconnects");
    // Gives up the open sync, so that the next reason meets no restart still under way.
    synced = nullptr;
  }
  EventManager::OnAssetBundleError("_games/chips", "Chip", "", true);
  Seconds(1);
  EXPECT_THAT(Shown()->GetMessage(), testing::HasSubstr("Bundle: _games/chips\nAsset: Chip\n"));
  PressOk();
  EXPECT_EQ(Diary(), "ASSET ERROR, reconnects");

  NetworkManager::OnUpgradeRequired.Raise();
  Seconds(1);
  PressOk();
  EXPECT_THAT(static_cast<NoBrowser&>(world.The<Browser>()).opened, testing::SizeIs(1));
  EXPECT_TRUE(world.Quits());
}

TEST_F(NetworkEventHandlerTest, ALostConnectionIsRetriedFromItsDialog) {
  Answer({ScriptedHttp::NoAnswer(), ScriptedHttp::NoAnswer(), ScriptedHttp::Success("{}")});
  GetScore().Send();
  Seconds(1);
  EXPECT_EQ(Diary(), "NO CONNECTION");
  PressOk();
  Seconds(1);
  // The second failure adds no entry, though the next PressOk still finds a dialog. Watch notes
  // only a change from one dialog to another.
  EXPECT_EQ(Diary(), "");
  PressOk();
  Seconds(1);
  EXPECT_EQ(Diary(), "restored, announced 0");
}

TEST_F(NetworkEventHandlerTest, AnAccountThatIsNotKnownOpensTheResetDialog) {
  NetworkManager::OnAccountReset.Raise();
  Seconds(1);
  EXPECT_EQ(Diary(), "new account, ACCOUNT ISSUE");
}

TEST_F(NetworkEventHandlerTest, WithoutTheResetDialogThePlayerCanStillTryAgain) {
  // What has been shown once stays; nothing else can be read any more.
  NetworkManager::OnFatalFailure.Raise();
  Seconds(1);
  PressOk();
  // Ends the first restart, so that the "reconnects" at the end can come only from the second one.
  synced();
  Diary();
  const auto lost = std::move(The<Resources>().bundle);

  NetworkManager::OnAccountReset.Raise();
  Seconds(1);
  PressOk();
  // The reset dialog can't be loaded, so the connection error takes its place and its button still
  // leads to a reconnect.
  EXPECT_THAT(Diary(), AllOf(testing::HasSubstr("CONNECTION ERROR"), testing::EndsWith("reconnects")));
  EXPECT_THAT(log, testing::Contains(testing::HasSubstr("AccountResetDialog] not found")));
}

TEST_F(NetworkEventHandlerTest, TheActivityTextAsksForMoreAndMorePatience) {
  const Ref<RichText> text = NewObject("Text")->Add<RichText>();
  const auto indicator = NewObject("Indicator")->Add<ActivityIndicator>();
  indicator->activityMesh = text;
  for (const char number : {'1', '2', '3', '4'}) {
    // A single char has no terminator, so the text is built from its address and the length 1.
    The<Language>().Set(std::string("COMMUNITY_NETWORK_ACTIVITY_") + number, {&number, 1});
  }
  std::string told;
  Seconds(0.5);
  for (int second = 0; second < 52; ++second) {
    told += text->text.empty() ? '-' : text->text.back();
    Seconds(1);
  }
  // One sign for each second, "-" for no text. The text starts with number 4 and changes to 3, 2
  // and 1 at about 10, 20 and 30 seconds; from 40 it goes round again.
  EXPECT_EQ(told, "----444444333333333322222222221111111111444443333333");
}

TEST_F(NetworkEventHandlerTest, WhoWaitsForTheServerIsAskedForAsMuchPatienceAsHeHasHad) {
  const auto patience = [] {
    return AlertManager::GetInstance()
        ->ActiveDialog()
        ->Object()
        ->FirstBelow<ActivityIndicator>()
        ->activityMesh->text;
  };
  AnswerAfter(60);
  Seconds(12);
  EXPECT_EQ(patience(), "Still on our way...");
  Seconds(10);
  ASSERT_TRUE(Shown());
  Shown()->OnOk();
  Seconds(12);
  // By now 12 + 10 + 12 seconds and more have passed since the request. The new alert goes on from
  // there and doesn't begin again with the first text.
  EXPECT_EQ(patience(), "Thanks for your patience. We're still trying...");
}

TEST_F(NetworkEventHandlerTest, AnAssetErrorWithoutADialogLeavesNoWarningBehind) {
  AnswerAfter(14);
  Seconds(12);
  // With false as the last argument no dialog comes up. The waiting alert must then still leave
  // when the answer arrives after 14 seconds.
  EventManager::OnAssetBundleError("main", "Sparkle", "", false);
  Seconds(5);
  EXPECT_EQ(Diary(), "Waiting For Network..., announced 0, alert goes");
}

TEST_F(NetworkEventHandlerTest, AnAlertThatWentDuringASlowRequestLeavesNoOtherBehind) {
  EventManager::OnShowWaitingAlert(true, "Dealing", {});
  Seconds(1);
  AnswerAfter(12);
  // "Dealing" is hidden after the request was sent but before its alert is due. When the answer
  // comes, the old text must not be brought back.
  EventManager::OnHideWaitingAlert({});
  Seconds(15);
  EXPECT_EQ(Diary(), "Dealing, alert goes, Waiting For Network..., announced 0, alert goes");
}

}  // namespace
}  // namespace Velmora
