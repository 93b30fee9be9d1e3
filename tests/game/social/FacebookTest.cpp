#include "engine/draw/meshes/Solid.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/TemplateLibrary.h"
#include "game/dialogs/DialogManager.h"
#include "game/net/models/Challenges.h"
#include "game/social/AuthManager.h"
#include "game/social/LoginBinders.h"
#include "game/social/ProfilePicController.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/social/signin/Panhandling.h"
#include "game/standins/SocialStandIns.h"
#include "tests/support/ScriptedFacebook.h"
#include "tests/support/SignIn.h"

namespace Velmora {
namespace {

struct FacebookTest : GameTest {
  static Ref<SceneObject> Place(std::string_view path, Vector3 position) {
    return Copy(The<TemplateLibrary>().Template(path), {.position = position});
  }
  // Gives the picture an id and a level but no image, so an image it shows later has been loaded
  // for that id. The x keeps several pictures apart on the screen.
  static Ref<ProfilePicController> PictureOf(std::int64_t id, int level, float x = 0) {
    const auto picture = Place("social/ProfilePicture", {x, 480, -50})->Get<ProfilePicController>();
    picture->SetStripFriendInfo({.facebookId = id, .level = level});
    return picture;
  }
};

TEST_F(FacebookTest, PicturesWaitForTheLogInAndOneThatFailsKeepsItsLevel) {
  ExpectError("portraits/103.png");
  ExpectError("Error loading user profile image");
  Start({.level = 9});
  const auto odo = PictureOf(102, 20, -450), pia = PictureOf(103, 3, -150), stranger = PictureOf(55, 0, 150);
  // Fails the first load of 103 only; the later requests in this test get through.
  server.Fail({.path = "103.png", .refusal = 404});
  Seconds(1);
  // A second has passed without a log-in, so even 102, whose image will load, must still be blank.
  EXPECT_FALSE(odo->HasProfileImage());
  SignIn(*this);
  EXPECT_TRUE(odo->HasProfileImage());
  // 103 was refused and 55 has no portrait. The level of 55 is 0, which is hidden, while 103 keeps
  // the 3 it was given.
  EXPECT_FALSE(pia->HasProfileImage() || stranger->HasProfileImage() || stranger->IsUserLevelVisible());
  EXPECT_EQ(pia->PlayerLevel(), 3);

  // Holds the answer back for a second without refusing it, so that three pictures are waiting for
  // 103 when two of them drop out at half a second: one is destroyed, the other goes back to the
  // default image. The answer must reach pia alone and must not touch the destroyed one.
  server.Fail({.path = "103.png", .delaySeconds = 1});
  const auto gone = PictureOf(103, 1);
  stranger->GetProfileImage(103);
  pia->GetProfileImage(103);
  Seconds(0.5);
  Destroy(gone->Object());
  stranger->ShowDefaultUserImage();
  Until([&] { return pia->HasProfileImage(); });
  EXPECT_FALSE(stranger->HasProfileImage());

  // With no loaded image there is nothing to apply, and the picture stays as it was. Once a sheet
  // is borrowed from odo, the same call succeeds.
  stranger->applyImage();
  EXPECT_FALSE(stranger->HasProfileImage());
  stranger->loadedImage = odo->Object()->Find<SolidSprite>("ImagePlane")->collection->sprites.at(0).sheet;
  stranger->applyImage();
  EXPECT_TRUE(stranger->HasProfileImage());
  EXPECT_TRUE(stranger->isImageLoaded());

  // A clone takes the level along, so pia goes from 3 to 20. After odo has fallen back to the
  // default image, cloning it gives level 1 instead.
  pia->Clone(odo);
  EXPECT_EQ(pia->PlayerLevel(), 20);
  odo->ShowDefaultUserImage();
  pia->Clone(odo);
  EXPECT_EQ(pia->PlayerLevel(), 1);
}

TEST_F(FacebookTest, FriendsNamesComeInOneRequest) {
  Start();
  SignIn(*this);
  const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
  const auto names = facebook->StartTask(facebook->GetFacebookFriends({"103", "55", "102"}, {"id", "name"}));
  Frames(3);
  std::vector<FacebookManager::Fields> people = names.Value().value();
  ASSERT_EQ(people.size(), 3u);
  // The answers keep the order of the ids asked for. 55 has no name but still holds its place, so
  // the sum is "Pia Lanner", nothing, and "102".
  EXPECT_EQ(people[0]["name"] + people[1]["name"] + people[2]["id"], "Pia Lanner102");
  EXPECT_TRUE(facebook->CurrentUser()->permissions.HasGrantedAllPermissions({"email", "public_profile"}));
}

TEST_F(FacebookTest, NothingIsLinkedWhenFacebookWontTellWhoThePlayerIs) {
  // One error for each row of CASES, in the same order.
  for (const char* step : {"obtaining", "deserializing", "parsing"})
    ExpectError(fmt::format("Error {} user info", step));
  ScriptedFacebook* sdk = nullptr;
  // The pointer is kept because the answers are changed while the game runs. Without its token the
  // SDK starts logged out, so each row has to log in.
  beforeFirstScene = [&] { (sdk = &ScriptedFacebook::Provide())->token.reset(); };
  Start();
  const char* CASES[][3] = {{"/me", R"({"error": {"message": "<color=red>Expired"}})", "<color=red>Expired"},
                            {"/me", "<html>", "Response deserialization failure"},
                            {"/me/friends", R"({"data": [{"id": "x"}]})", "Parsing Error"}};
  for (const auto& [path, answer, told] : CASES) {
    // The good answer is put back at the end of the round, so each row breaks one step of the
    // log-in and the others work.
    const std::string good = std::exchange(sdk->answers[path], answer);
    AskToLogIn("");
    Tap("Sign in with Facebook");
    Sees(told);
    Tap("OK");
    Tap("LoginBenefitsDialog/CloseButton");
    UntilGone("AlphaMask");
    // A log-in that fails after the SDK has accepted it must be undone there too, or the token
    // would outlive it.
    EXPECT_FALSE(sdk->token);
    sdk->answers[path] = good;
  }
  // Covers the preview as well as the link, since both requests end in this word.
  EXPECT_TRUE(Sent("facebook").empty());
}

/// Its log-in works, but it tells nothing about people.
struct SilentFacebook : FacebookStandIn {
  // Answers at once and with an error, whatever is asked.
  void Graph(const GraphRequest&, Done done) override { done({.error = "Please retry later"}); }
};

// The first half restarts with a stored identity and a valid token; the second takes the token
// away and signs in again. Neither may depend on the user info, which fails here.
TEST_F(FacebookTest, WhoIsSignedInNeedsNoWordFromFacebookButHisToken) {
  ExpectError("Error obtaining user info");
  Start();
  SignIn(*this);
  beforeFirstScene = [] { World::Get().Provide<FacebookSdk>(std::make_unique<SilentFacebook>()); };
  Restart();
  EXPECT_TRUE(AuthManager::GetInstance()->IsFacebookLoggedIn());
  The<FacebookSdk>().LogOut();
  Relaunch();
  Tap("SignInAgainDialog/SignInButton");
  Tap("Mara Quill");
  Tap("NavSlots");
  EXPECT_TRUE(AuthManager::GetInstance()->IsFacebookLoggedIn());
  // The one registration is that of the first guest. A second would mean that the player had been
  // given a new account.
  EXPECT_EQ(Sent("users/device").size(), 1u);
}

/// As on a network that keeps Facebook out.
struct AbsentFacebook : FacebookStandIn {
  // Drops the callback, so the game is never told that the SDK has started.
  void Init(std::function<void()>) override {}
};

TEST_F(FacebookTest, BeforeFacebookHasStartedALogInIsAnsweredAndNobodyLosesHisAccount) {
  ExpectError("Facebook SDK has not been initialized");
  beforeFirstScene = [] { World::Get().Provide<FacebookSdk>(std::make_unique<AbsentFacebook>()); };
  Start();
  AskToLogIn("");
  // The second round shows that the button still works after the first failure.
  for (int i = 0; i < 2; ++i) {
    Tap("Sign in with Facebook");
    Sees("Facebook can't be reached");
    Tap("OK");
  }

  beforeFirstScene = {};
  Restart();
  SignIn(*this);
  beforeFirstScene = [] { World::Get().Provide<FacebookSdk>(std::make_unique<AbsentFacebook>()); };
  Relaunch();
  Tap("SignInAgainDialog/SignInButton");
  Sees("Facebook can't be reached");
  Tap("OK");
  // The dialog must survive the failure, as the player has no other way on from here.
  Find("SignInAgainDialog");
  EXPECT_EQ(Sent("users/device").size(), 1u);
  beforeFirstScene = {};
  Restart();
  EXPECT_TRUE(AuthManager::GetInstance()->IsFacebookLoggedIn());
}

TEST_F(FacebookTest, TemplatesFollowTheLogIn) {
  Start();
  const auto binder = NewObject("Binder")->Add<AuthEventListenerInvoker>();
  std::string told;
  binder->AppleLoginStartResponse.Subscribe(Listener(), [&] { told += "start "; });
  binder->AppleLoggedInResponse.Subscribe(Listener(), [&] { told += "in "; });
  binder->FacebookLoggedInResponse.Subscribe(Listener(), [&] { told += "other "; });
  const auto source = binder->Object()->Add<AuthBoolDataSource>();
  EXPECT_FALSE(source->GetValue());
  SignIn(*this, "Apple");
  // The exact text proves the order of the two Apple events and that the Facebook one, "other ",
  // stayed out.
  Until([&] { return told == "start in "; });
  EXPECT_TRUE(source->GetValue());

  const Ref<SceneObject> button = NewObject("SignIn");
  button->SetLocalZ(-50);
  button->Add<BoxCollider>()->size = {200, 200, 0};
  button->Add<SignInButton>();
  Tap("SignIn");
  Until([&] { return CanTap("Disconnect Apple"); });
  EXPECT_FALSE(CanTap("Sign in with Facebook"));
}

TEST_F(FacebookTest, TheDialogForAskingFriendsBeginsTheLogIn) {
  Start();
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main", "prefabs/Dialogs/PanhandlingLoginDialog", {});
  Seconds(1);
  Picture("ask-friends");
  for (const char* button : {"FacebookImage1", "FacebookImage2", "CONNECT"}) {
    // Cleared each time, or the value left by the button before would let a dead one pass.
    FacebookManager::GetInstance()->lastFacebookConnectSource = "";
    Tap(button);
    Tap("StandInSheet/Cancel");
    EXPECT_EQ(FacebookManager::GetInstance()->lastFacebookConnectSource, "PH_Blocker") << button;
  }
}

TEST_F(FacebookTest, WhoIsSignedInWithAppleMustSignOutFirst) {
  Start();
  SignIn(*this, "Apple");
  LogInWithFacebook();
  Until([this] { return CanTap("Disconnect Apple"); });
  // The log-in is turned away before the SDK is asked, so its sheet doesn't open.
  EXPECT_FALSE(Has("StandInSheet"));
}

TEST_F(FacebookTest, AskingFriendsClearsTheScreenOfDialogs) {
  Start();
  AskToLogIn("");
  Copy(The<TemplateLibrary>().Template("social/AskFriendsPanel"),
       {.parent = Find("LoginBenefitsDialog/Body")})
      ->SetLocalPosition({0, -330, -5});
  Find("LoginBenefitsDialog/Buttons")->SetActive(false);
  Look("ask-friends-panel", 1);
  Tap("NP-AskFriends");
  UntilGone("LoginBenefitsDialog");
}

TEST_F(FacebookTest, APlayerWhoTakesHisAppleIdentityAwayIsAskedHowToGoOn) {
  for (const char* error : {"errorCode", "Internet may not be reachable", "recovery failure"})
    ExpectError(error);
  Start();
  SignIn(*this, "Apple");
  // Counted before the trouble starts, so that the check at the end sees just the sessions begun
  // after it.
  const std::size_t sessions = Sent("startup").size();
  // Just as he is asked about his connection, which is back when the session has ended.
  isOffline = true;
  Leave(60);
  Sees("NO CONNECTION");
  AuthManager::GetInstance()->AppleCredentialsRevoked();
  Seconds(2);
  isOffline = false;
  // Names no path, so the refusal isn't tied to a particular request. It meets the game as it
  // comes back online with its Apple identity already revoked.
  server.Fail({.refusal = 401});
  Tap("OK");
  Tap("PLAY AS GUEST");
  Seconds(5);
  EXPECT_FALSE(AuthManager::GetInstance()->IsAnyAuthLoggedIn());
  // One start-up for the new guest and no extra one from the interrupted session; the second
  // device registration is his too.
  EXPECT_EQ(Sent("startup").size(), sessions + 1);
  EXPECT_EQ(Sent("users/device").size(), 2u);
  Tap("BlackjackMenu");
}

}  // namespace
}  // namespace Velmora
