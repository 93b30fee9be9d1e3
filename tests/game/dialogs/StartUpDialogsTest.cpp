/*
 * Covers the dialogs a player can meet before the game runs: the terms, whose Ok is sent to the
 * server, and the connection error with its retry. It also covers the links used in such texts.
 * The HTTP answers are scripted, so a request stays open until a test supplies one, and the
 * browser only notes the addresses it is asked to open.
 */
#include "engine/device/Browser.h"
#include "engine/value/Text.h"
#include "game/dialogs/ConnectionErrorDialog.h"
#include "game/dialogs/GDPRDialog.h"
#include "game/net/GameServer.h"
#include "game/net/NetworkManager.h"
#include "game/net/models/Index.h"
#include "game/net/requests/AuthenticationProvider.h"
#include "game/ui/text/HyperLinkRichText.h"
#include "tests/game/dialogs/DialogTest.h"

namespace Velmora {
namespace {

class StartUpDialogsTest : public DialogTest {
 protected:
  std::vector<std::string>& opened = static_cast<NoBrowser&>(The<Browser>()).opened;
  Ref<NetworkManager> network = NetworkManager::GetInstance();

  // Sending the yes needs a root address, a session and the "TermsOfService" path, so they are in
  // place before any dialog opens.
  StartUpDialogsTest() {
    network->SetRootUrl("https://play.example/api/");
    network->SetAuthenticationProvider(std::make_shared<TokenAuthenticationProvider>("session"));
    Index index;
    index.paths.Set("TermsOfService", "terms");
    GameServer::GetInstance()->InitializeDynamicEndpointControllers(index);
  }

  // The callback fills a local variable, so it has to run within Settle, before the function
  // returns.
  Ref<GDPRDialog> OpenTerms() {
    Ref<GDPRDialog> terms;
    dialogs->ShowDialogInAssetBundle<GDPRDialog>(
        "main", "prefabs/Dialogs/GDPRDialog", [&](const Ref<GDPRDialog>& dialog) {
          terms = dialog;
          dialog->SetupGDPRDialog("https://play.example/terms", "https://play.example/privacy",
                                  [this] { told.emplace_back("accepted"); });
        });
    Settle();
    return terms;
  }
  void TapOnObject(Ref<SceneObject> object) {
    const Vector3 place = object->WorldPosition();
    Tap({place.x, place.y});
  }
};

TEST_F(StartUpDialogsTest, TheTermsCloseOnlyWhenTheServerHasTheYes) {
  const Ref<GDPRDialog> terms = OpenTerms();
  ASSERT_TRUE(terms);
  TapOnObject(terms->tancUrl->Object());
  TapOnObject(terms->privacyUrl->Object());
  EXPECT_THAT(opened, testing::ElementsAre("https://play.example/terms", "https://play.example/privacy"));
  // The key is taken, but the terms stay open, as the check for a visible dialog further down
  // shows.
  EXPECT_TRUE(terms->OnAndroidBackButtonPressed());

  TapOn(terms->okButton);
  // No answer has been set yet, so the first request is still open and the second tap must not
  // send another.
  TapOn(terms->okButton);
  EXPECT_EQ(http.sent.size(), 1) << "One yes at a time";
  http.answer = [](const HttpRequest&) { return ScriptedHttp::Status(500); };
  Frames(3);
  EXPECT_TRUE(terms->errorMsg->Object()->IsActive());
  // The error message goes away by itself after about two seconds, and the terms wait for another
  // try.
  Seconds(2.1);
  EXPECT_FALSE(terms->errorMsg->Object()->IsActive());
  EXPECT_TRUE(dialogs->IsDialogVisible());
  EXPECT_EQ(Told(), "");

  http.answer = [](const HttpRequest&) { return ScriptedHttp::Success("{}"); };
  TapOn(terms->okButton);
  Settle();
  EXPECT_EQ(Told(), "accepted");
  EXPECT_FALSE(dialogs->IsDialogVisible());
}

// The terms are hidden when the answer arrives. They must still report "accepted", and A must stay
// in front undisturbed.
TEST_F(StartUpDialogsTest, AYesThatIsUnderWayOutlivesADialogAboveTheTerms) {
  const Ref<GDPRDialog> terms = OpenTerms();
  TapOn(terms->okButton);
  Open("A");
  Settle();
  http.answer = [](const HttpRequest&) { return ScriptedHttp::Success("{}"); };
  Settle();
  EXPECT_EQ(Told(), "A ready, accepted");
  EXPECT_EQ(TitleOf(dialogs->ActiveDialog()), "A");
}

TEST_F(StartUpDialogsTest, TheConnectionDialogOffersARetryUntilTheServerIsBack) {
  const auto dialog =
      dialogs->ShowDialog<ConnectionErrorDialog>(PromptDialog{.useKeys = true,
                                                              .title = "ALERT_CONNECTIONERROR_TITLE",
                                                              .message = "ALERT_CONNECTIONERROR_MESSAGE",
                                                              .hideCloseButton = true,
                                                              .type = DialogType::Information});
  dialog->retryAction = [this] { told.emplace_back("retry"); };
  Seconds(0.5);
  const std::string message = dialog->GetMessage();
  TapOn(dialog->okButton);
  // A check is already running, so this tap must not start a second retry.
  TapOn(dialog->okButton);
  EXPECT_EQ(Told(), "retry");
  // The failure comes right after the tap, yet the checking text stays for at least 0.8 seconds.
  // Within a second the old message is back.
  NetworkManager::OnNetworkError.Raise({});
  Seconds(0.8);
  EXPECT_EQ(dialog->GetMessage(), "Checking connection...") << "Long enough to be read";
  Seconds(0.2);
  EXPECT_EQ(dialog->GetMessage(), message);

  // After a failed check the button works again.
  TapOn(dialog->okButton);
  EXPECT_EQ(Told(), "retry");
  Open("A");
  NetworkManager::RestoreNetwork();
  Settle();
  EXPECT_FALSE(dialog);
  EXPECT_EQ(TitleOf(dialogs->ActiveDialog()), "A") << "It closes itself, not whatever lies above";
  EXPECT_FALSE(dialog);
}

TEST_F(StartUpDialogsTest, ALinkOpensItsPageOrCallsWhenTheFingerLeavesItThere) {
  const Ref<SceneObject> object = NewObject("Link");
  object->Add<BoxCollider>();
  // The link is added before the text it writes to. "More" is set while there is no text yet and
  // has to be there after the next frames.
  const Ref<HyperLinkRichText> link = object->Add<HyperLinkRichText>();
  link->SetLinkText("More");
  const Ref<RichText> text = object->Add<RichText>();
  Frames();
  EXPECT_EQ(text->text, "More");
  Tap({});
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("No url or callback link set")));

  link->SetHyperLink("Much, much more", "https://play.example/more");
  Tap({150, 0});
  // A callback takes the place of the address, so this tap calls and opens nothing. SetLink below
  // replaces the callback in turn.
  link->SetLinkCallback([this] { told.emplace_back("called"); });
  Tap({150, 0});
  link->SetLink("https://play.example/again");
  Tap({});
  // The finger goes down on the link but is lifted far away from it. That must neither open a page
  // nor call, so the list keeps its two addresses.
  Press({}), Frames(2), Move({900, 0}), Frames(), touches.Release(), Frames(2);
  EXPECT_THAT(opened, testing::ElementsAre("https://play.example/more", "https://play.example/again"));
  EXPECT_EQ(Told(), "called");
}

}  // namespace
}  // namespace Velmora
