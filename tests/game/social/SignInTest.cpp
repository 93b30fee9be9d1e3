/*
 * Plays whole sign-ins, sign-outs and their failures for Facebook and Apple and checks whose
 * account the player ends up with. A guest with known chips signs in as one of three people: Mara
 * has no account yet and gets the guest's, Odo has one that is further on, and Pia has one that is
 * behind, so she must choose. The server is told beforehand which request to refuse, delay or
 * lose, and most outcomes are checked again after a restart, since what was stored matters as much
 * as what is shown. Further tests end the game in the middle of a sign-in and follow the reminder
 * to log in over several days.
 */
#include <gmock/gmock.h>

#include "engine/device/FacebookSdk.h"
#include "engine/device/SignInWithApple.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/value/Text.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/KQLog.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/rewards/BuyerDetails.h"
#include "game/rewards/RewardsManager.h"
#include "game/social/AuthManager.h"
#include "game/social/ProfilePicController.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/facebook/FacebookManager.h"
#include "tests/support/SignIn.h"

namespace Velmora {
namespace {

using testing::HasSubstr;
using testing::Not;

// The amounts differ so that a balance tells which account is being played: 777 is the guest's,
// 777 + 2500 = 3277 is his after the bonus, and 11 belongs to a newcomer.
constexpr int OWN_CHIPS = 777, BONUS = 2500, NEWCOMER_CHIPS = 11;

/// A guest of level 7. Whoever registers after him is told from him by his chips.
class SignInTest : public GameTest, public testing::WithParamInterface<std::string> {
 protected:
  void SetUp() override {
    Start({.level = 7, .chips = OWN_CHIPS, .loyalty = 1234});
    // Comes after Start, so it applies to the next guest to register and not to the one just made.
    server.Welcome({.chips = NEWCOMER_CHIPS});
    Seconds(2);
  }

  void SignInAs(const std::string& person) {
    AskToLogIn("");
    Tap("Sign in with " + service);
    Tap("StandInSheet/" + person);
  }
  // Hides the function of the base class to put the service in front, so the two runs of a test
  // don't share their pictures.
  void Look(const std::string& name) { GameTest::Look(service + "-" + name, 1); }
  // Waits first, so that a late sync or dialog can still spoil the result, then compares the
  // player, the meter on the screen and the log-in. The mask must be gone too, or the player
  // couldn't tap anything.
  void ExpectToPlay(int level, int chips, bool isLoggedIn) {
    Seconds(3);
    EXPECT_EQ(Player()->currentLevel, level);
    Until([&] { return TextOf("TOPNAV_XPMeter").ends_with("% | " + std::to_string(level)); });
    EXPECT_EQ(Player()->CreditsBalance(), chips);
    EXPECT_EQ(IsIn(), isLoggedIn);
    EXPECT_FALSE(Has("AlphaMask"));
  }
  // The second check sees what was stored, where the first might pass on what is merely in memory.
  void ExpectToPlayForGood(int level, int chips, bool isLoggedIn) {
    ExpectToPlay(level, chips, isLoggedIn);
    Restart();
    ExpectToPlay(level, chips, isLoggedIn);
  }
  void ConfirmFailure() {
    Sees("SIGN-IN FAILED");
    Look("failed");
    Tap("OK");
  }

  // Fetched anew at each call, because a test restarts the game between its checks.
  static Ref<PlayerProgressManager> Player() { return PlayerProgressManager::GetInstance(); }
  static bool IsIn() { return AuthManager::GetInstance()->IsAnyAuthLoggedIn(); }
  // The password is what lets this device back into its guest account. It goes once that account
  // is linked and stays when the player merely switches to another.
  static bool HasPassword() { return !The<ProtectedStore>().Get("user_password").empty(); }

  // Must stand before link, which is computed from it: members are initialised in the order of
  // their declaration.
  const std::string service = GetParam();
  const std::string link = service == "Apple" ? "credentials/apple" : "credentials/facebook";
};

INSTANTIATE_TEST_SUITE_P(, SignInTest, testing::Values("Facebook", "Apple"),
                         [](auto& info) { return info.param; });

TEST_P(SignInTest, ANewIdentityGetsTheAccountAndItsBonusOnce) {
  std::string log;
  KQLog::ActivateFilter(KQLog::LogFilter::AUTHENTICATION);
  KQLog::ActivateFilter(KQLog::LogFilter::NETWORKING);
  // Collects what the two filters let through, for the checks on order and on secrets further
  // down.
  KQLog::Broadcaster.Subscribe(Listener(), [&](std::string_view, std::string_view line) { log += line; });
  AskToLogIn("");
  Look("benefits");
  Tap("Sign in with " + service);
  Look("sheet");
  Tap("Mara Quill");
  Sees("All Synced!");
  Look("synced");
  // The link is made but the bonus hasn't been collected, so the meter still shows the old amount.
  EXPECT_EQ(TextOf("TOPNAV_ChipMeter"), "777");
  EXPECT_FALSE(HasPassword());
  Tap("OK");
  Sees("2,500 CHIPS!");
  Look("bonus");
  Tap("COLLECT");
  Look("flight");
  Sees("3,277");
  UntilGone("SocialSignInBonusChipDialog");
  Look("home");
  // Apple supplies no portrait, so only a Facebook player gets one.
  EXPECT_EQ(Find<ProfilePicController>("SettingsButton")->HasProfileImage(), service == "Facebook");
  // Strategy 0 goes with an identity that has no account yet; overwriting an existing one sends 1.
  EXPECT_EQ(Sent(link).back()["MigrationStrategy"].Text(), "0");
  EXPECT_THAT(
      log, testing::ContainsRegex("associating account.*Account is not associated.*CreditsAwarded = 2500"));
  // Neither the log nor the plain settings may hold a token, the name or the e-mail. The plain
  // record is included because it is rewritten at each log-in.
  const std::string plain = log + The<KeyValueStore>().GetText("AuthData");
  for (const char* secret : {"test-101", "apple-101", "eyJ", "Mara", "example.com"})
    EXPECT_THAT(plain, Not(HasSubstr(secret)));
  // The handler writes to a local string, so it is removed once that has been checked.
  KQLog::Broadcaster.Clear();
  ExpectToPlayForGood(7, OWN_CHIPS + BONUS, true);

  SignOut(*this, service);
  EXPECT_FALSE(Player()->HasPlayerUnlockedGame("FreeBet"));
  EXPECT_FALSE(Find<ProfilePicController>("SettingsButton")->HasProfileImage());
  // The guest account now belongs to the identity, so signing out leads to a new guest and not
  // back to the 777 chips.
  ExpectToPlayForGood(1, NEWCOMER_CHIPS, false);

  SignInAs("Mara Quill");
  // Mara has an account by now and is asked like any returning player. Her balance stays at 3277,
  // so the bonus isn't paid twice.
  Tap("YES, PLAY");
  ExpectToPlayForGood(7, OWN_CHIPS + BONUS, true);
}

TEST_P(SignInTest, AnIdentityThatPlaysAlreadyIsOfferedWithItsFigures) {
  SignInAs("Odo Fenwick");
  Sees("Level: 20");
  Look("playing");
  EXPECT_THAT(TextOf("Account"), HasSubstr("250,000 | 80,000"));
  EXPECT_EQ(Shows("Odo Fenwick"), service == "Facebook");
  EXPECT_EQ(Find<ProfilePicController>("Portrait")->HasProfileImage(), service == "Facebook");
  // Going back must not answer the question: the offer is still there to be declined.
  Back();
  Tap("No, thanks");
  ExpectToPlayForGood(7, OWN_CHIPS, false);

  SignInAs("Odo Fenwick");
  Tap("YES, PLAY");
  Sees("250,000");
  ExpectToPlayForGood(20, 250'000, true);
  // Switching to an existing account links nothing, which is why the guest and his 777 chips are
  // there again after the sign-out.
  EXPECT_TRUE(Sent(link).empty());
  SignOut(*this, service);
  ExpectToPlayForGood(7, OWN_CHIPS, false);
}

TEST_P(SignInTest, NothingIsPlayedDuringALogOutButTheNewGuestCanAcceptHisTerms) {
  SignIn(*this, service);
  server.Welcome({.chips = NEWCOMER_CHIPS, .hasTermsToAccept = true});
  // Holds up the new guest's session for two seconds. The check at 1.5 falls within that time,
  // when the game must not accept taps on its menu.
  server.Fail({.path = "index", .delaySeconds = 2});
  AskToLogIn("");
  Tap("Disconnect " + service);
  Seconds(1.5);
  EXPECT_FALSE(CanTap("NavSlots"));
  Tap("GDPRDialog/OKButton");
  ExpectToPlayForGood(1, NEWCOMER_CHIPS, false);
}

TEST_P(SignInTest, WhoSignsOutInTheWalletLeavesItsVouchersBehind) {
  SignIn(*this, service);
  RewardsManager::GetInstance()->OpenWallet();
  Find("RewardsWalletView");
  Seconds(2);
  SignOut(*this, service);
  // The wallet shows the vouchers of the player who left, so it has to give way to the home view.
  Find("HomeView");
}

// While a question about another account is open, the guest's session is made to break. The new
// session must again be the guest's, and each way of leaving the question must log the service
// out.
TEST_P(SignInTest, NothingButHisWordMakesThePlayerAnother) {
  ExpectError("claimloyaltyversion2");
  // Four rounds with their long waits take more time than a test is usually given.
  patienceSeconds = 200;
  const auto expectTheGuest = [this] {
    Seconds(8);
    EXPECT_EQ(Player()->CreditsBalance(), OWN_CHIPS);
    EXPECT_FALSE(IsIn());
  };
  const auto offer = [this] {
    SignInAs("Odo Fenwick");
    Sees("Level: 20");
  };
  const auto choice = [this] {
    SignInAs("Pia Lanner");
    Tap("YES, PLAY");
    Sees("On this device");
  };
  // Pairs of how a question comes up and how it is left. The last one closes the dialogs from the
  // code, without any button, and has to count as a refusal too.
  const std::pair<std::function<void()>, std::function<void()>> WAYS[] = {
      {offer, [&] { Tap("No, thanks"); }},
      {choice, [&] { Tap("BackButton"); }},
      {choice, [&] { Back(); }},
      {choice, [] { DialogManager::GetInstance()->DismissAllDialogs(); }},
  };
  for (const auto& [ask, end] : WAYS) {
    ask();
    // Counted while the question is open, so the wait below ends with a start-up caused by the 401
    // and not with an earlier one.
    const std::size_t sessions = Sent("startup").size();
    server.Fail({.path = "claimloyaltyversion2", .refusal = 401});
    Until([&] { return Sent("startup").size() > sessions; });
    expectTheGuest();
    end();
    // Asks both services, so it serves either run; the one not in use is logged out anyway.
    Until([] {
      return !FacebookManager::GetInstance()->IsLoggedIn() &&
             !SignInWithAppleManager::GetInstance()->currentAppleUser;
    });
    UntilGone("AlphaMask");
  }
  Restart();
  expectTheGuest();
}

TEST_P(SignInTest, OneThatIsBehindCanBeLeftKeptOrOverwritten) {
  ExpectError(link);
  // Leads up to the choice and compares the two columns on the way: level 1 with 5,000 chips on
  // the server against level 7 with 777 here. Each caller picks the button and checks the result.
  const auto choose = [&](const char* button) {
    SignInAs("Pia Lanner");
    Tap("YES, PLAY");
    Sees("On this device");
    Look("manage");
    EXPECT_THAT(TextOf("ServerAccount"), HasSubstr("Level | 1 | Chips | 5,000 | Loyalty | 0"));
    EXPECT_THAT(TextOf("DeviceAccount"), HasSubstr("Level | 7 | Chips | 777 | Loyalty | 1,234"));
    Tap(service + "ManageDataDialog/" + button);
  };
  choose("BackButton");
  ExpectToPlayForGood(7, OWN_CHIPS, false);

  choose("KeepButton");
  ExpectToPlayForGood(1, 5000, true);
  // Keeping the server's account leaves the guest's password on the device, so this sign-out
  // brings the guest back for the rounds below.
  SignOut(*this, service);

  // A refusal and a request that never arrives must end alike: the guest plays on with his own
  // account, logged out.
  for (const Fault& fault : {Fault{.path = link, .refusal = 400}, Fault{.path = link, .noRequest = true}}) {
    server.Fail(fault);
    choose("OverwriteButton");
    ConfirmFailure();
    ExpectToPlayForGood(7, OWN_CHIPS, false);
  }

  choose("OverwriteButton");
  // An overwrite pays no bonus, so the chips stay at 777.
  ExpectToPlayForGood(7, OWN_CHIPS, true);
  // Apple hands over a name, which is kept for purchases; nothing is filled in for Facebook.
  EXPECT_EQ(BuyerDetails::Stored().firstName, service == "Apple" ? "Pia" : "");
  EXPECT_EQ(Sent(link).back()["MigrationStrategy"].Text(), "1");
  EXPECT_FALSE(HasPassword());
}

TEST_P(SignInTest, AfterACancelOrAnErrorTheButtonWorksAgain) {
  if (service == "Facebook") ExpectError("Error in SDK auth response");
  SignInAs("Cancel");
  Tap("Sign in with " + service);
  Tap("StandInSheet/Error");
  Sees("Error button pressed");
  Look("error");
  Tap("OK");
  // Both the cancel and the error must have released the button, or this third attempt would hang.
  Tap("Sign in with " + service);
  Tap("Mara Quill");
  Sees("All Synced!");
}

TEST_P(SignInTest, ALinkThatWasNotMadeLeavesTheGuestHisAccount) {
  ExpectError(link);
  ExpectError("Failed to associate " + ToLower(service) + " account");
  // In both cases no link exists on the server, so the guest's password has to be kept and work
  // after the restart.
  for (const Fault& fault : {Fault{.path = link, .refusal = 409}, Fault{.path = link, .noRequest = true}}) {
    server.Fail(fault);
    SignInAs("Mara Quill");
    ConfirmFailure();
    ExpectToPlayForGood(7, OWN_CHIPS, false);
  }
}

// The server has made the link, but the game doesn't know. The next start-up under the guest's
// password is answered with 401, which tells it that the account has changed hands, and the
// sign-in goes on as if the answer had come.
TEST_P(SignInTest, ALinkWhoseAnswerIsLostIsFoundOut) {
  ExpectError(link);
  ExpectError("GET startup\nerrorCode[401]");
  ExpectError("Failed to associate " + ToLower(service) + " account");
  server.Fail({.path = link, .noAnswer = true});
  SignInAs("Mara Quill");
  Tap("AuthLoginDeviceSyncedDialog/OKButton");
  ExpectToPlayForGood(7, OWN_CHIPS + BONUS, true);
}

TEST_P(SignInTest, ALinkThatNeverArrivedIsMadeWhenThePlayerSignsInAgain) {
  ExpectError("startup");
  // The three seconds keep the request open, so the relaunch comes before the game learns that it
  // was lost.
  server.Fail({.path = link, .noRequest = true, .delaySeconds = 3});
  SignInAs("Mara Quill");
  Until([&] { return !Sent(link).empty(); });
  // Two refusals, because a start in the middle of linking tries the guest's password and then the
  // new identity. With both turned away, the player is asked to sign in again, and the link can be
  // made after all.
  server.Fail({.path = "startup", .refusal = 401, .times = 2});
  Relaunch();
  Tap("SignInAgainDialog/SignInButton");
  Tap("Mara Quill");
  Tap("AuthLoginDeviceSyncedDialog/OKButton");
  Tap("COLLECT");
  UntilGone("SocialSignInBonusChipDialog");
  ExpectToPlayForGood(7, OWN_CHIPS + BONUS, true);
}

TEST_P(SignInTest, ARefusedPreviewIsToldAndALogInThatIsLeftIsCancelled) {
  ExpectError("preview");
  AllowError("Nobody is logged in");
  const bool isApple = service == "Apple";
  int cancelled = 0;
  // Subscribes to the manager of the service under test, so the counter sees its cancellations
  // alone.
  AuthManager::LoginOf(isApple ? SocialService::Apple : SocialService::Facebook)
      ->OnLoginCancelled.Subscribe(Listener(), [&] { ++cancelled; });
  for (const bool endsMeanwhile : {false, true}) {
    const int before = cancelled;
    // The half second leaves room for the SDK to log out while the preview is still on its way.
    server.Fail(
        {.path = isApple ? "preview/apple" : "preview/facebook", .refusal = 400, .delaySeconds = 0.5f});
    SignInAs("Mara Quill");
    if (endsMeanwhile) The<FacebookSdk>().LogOut();
    ConfirmFailure();
    Sees("CONNECTION ERROR");
    Tap("OK");
    // Each round counts one cancellation except the second for Facebook: its own log-out has
    // already ended that log-in. For Apple the same call changes nothing, so it counts one in both
    // rounds.
    EXPECT_EQ(cancelled - before, isApple || !endsMeanwhile);
  }
  ExpectToPlayForGood(7, OWN_CHIPS, false);
}

TEST_P(SignInTest, TheLogInGoesOnWhenASyncSucceedsAtLast) {
  ExpectError("startup");
  const std::pair<int, const char*> refusals[] = {{400, "OK"}, {401, "TRY AGAIN"}};
  // Queued in this order, so the first start-up meets the 400 and the next one the 401. Each has
  // its own button to go on with.
  for (const auto& [status, button] : refusals) server.Fail({.path = "startup", .refusal = status});
  SignInAs("Mara Quill");
  for (const auto& [status, button] : refusals) {
    Tap(button);
    // The link was made before the sync failed, so the password is gone already and the log-in has
    // to be carried through.
    EXPECT_FALSE(HasPassword());
  }
  Tap("AuthLoginDeviceSyncedDialog/OKButton");
  Tap("COLLECT");
  UntilGone("SocialSignInBonusChipDialog");
  ExpectToPlayForGood(7, OWN_CHIPS + BONUS, true);
}

TEST_P(SignInTest, WhoseIdentityIsRefusedIsAskedHowToGoOn) {
  ExpectError("startup");
  SignIn(*this, service);
  // Leaves the game at the question about the refused identity. Going back must not close it, as
  // the steps that follow tap its buttons.
  const auto refuse = [&](int status) {
    server.Fail({.path = "startup", .refusal = status});
    Relaunch();
    Sees("Your game is safe");
    Back();
  };
  // A 403 may pass, so trying again with the same identity is enough here.
  refuse(403);
  Look("again");
  Tap("TRY AGAIN");
  ExpectToPlay(7, OWN_CHIPS + BONUS, true);

  refuse(401);
  // The first two ways lead back to the question: a cancel changes nothing, and Odo's identity
  // belongs to another account and is turned down. Mara's is the right one.
  for (const char* way : {"Cancel", "Odo Fenwick", "Mara Quill"}) {
    Tap("SignInAgainDialog/SignInButton");
    Tap(way);
    // The conversion to a string makes this compare the letters; two plain pointers would be
    // compared by address.
    if (way != std::string("Odo Fenwick")) continue;
    Sees("Your game belongs to another " + service + " account");
    Look("another");
    Tap("OK");
  }
  ExpectToPlayForGood(7, OWN_CHIPS + BONUS, true);

  refuse(401);
  // Still the one guest from the beginning; a new one is registered when the player asks for it
  // below.
  EXPECT_EQ(Sent("users/device").size(), 1u);
  Tap("PLAY AS GUEST");
  ExpectToPlayForGood(1, NEWCOMER_CHIPS, false);
}

// One moment at which the game is ended, with the account that must be found afterwards.
struct Kill {
  const char* name;
  const char* person;
  // Tapped in order after the person has been chosen.
  std::vector<const char*> taps;
  /// The game ends as soon as it has sent one more request with this at its end; "link" is the linking one.
  std::string request;
  // Makes the link request get lost on its way, so the server keeps both accounts as they were.
  bool isRequestLost;
  int level, chips;
  bool isLoggedIn;
};

constexpr int LINKED = OWN_CHIPS + BONUS;
// What decides is whether the link reached the server. Lost, the guest is back with 777 chips;
// arrived, he is logged in with 3277, even if the game ended before it saw the answer. Offers and
// choices not yet confirmed change nothing, and a confirmed switch to Odo holds.
const Kill KILLS[] = {
    {"the log-in", "Mara Quill", {}, "", false, 7, OWN_CHIPS, false},
    {"the preview", "Mara Quill", {}, "preview", false, 7, OWN_CHIPS, false},
    {"a link that doesn't arrive", "Mara Quill", {}, "link", true, 7, OWN_CHIPS, false},
    {"a link that arrives", "Mara Quill", {}, "link", false, 7, LINKED, true},
    {"the sync's index", "Mara Quill", {}, "index", false, 7, LINKED, true},
    {"the sync's start-up", "Mara Quill", {}, "startup", false, 7, LINKED, true},
    {"the bonus", "Mara Quill", {"OK"}, "", false, 7, LINKED, true},
    {"an offer", "Odo Fenwick", {}, "", false, 7, OWN_CHIPS, false},
    {"a switch", "Odo Fenwick", {"YES, PLAY"}, "startup", false, 20, 250'000, true},
    {"a choice", "Pia Lanner", {"YES, PLAY"}, "", false, 7, OWN_CHIPS, false},
    {"an overwrite that arrives",
     "Pia Lanner",
     {"YES, PLAY", "Use this game"},
     "",
     false,
     7,
     OWN_CHIPS,
     true},
    {"an overwrite that doesn't",
     "Pia Lanner",
     {"YES, PLAY", "Use this game"},
     "",
     true,
     7,
     OWN_CHIPS,
     false},
};

class KilledSignInTest : public GameTest, public testing::WithParamInterface<std::tuple<std::string, int>> {};

// Numbers the rows instead of passing them, which gives 24 tests from two services and twelve
// moments.
INSTANTIATE_TEST_SUITE_P(, KilledSignInTest,
                         testing::Combine(testing::Values("Facebook", "Apple"),
                                          testing::Range(0, int(std::size(KILLS)))));

TEST_P(KilledSignInTest, ThePlayerStillHasOneOfTheTwoAccounts) {
  const auto [service, row] = GetParam();
  const Kill& kill = KILLS[row];
  SCOPED_TRACE(kill.name);
  const std::string area = service == "Apple" ? "apple" : "facebook", link = "credentials/" + area;
  // The table is shared by both services, so its short words are turned into the paths of the one
  // being tested.
  const std::string request = kill.request == "link"      ? link
                              : kill.request == "preview" ? "preview/" + area
                                                          : kill.request;
  Start({.level = 7, .chips = OWN_CHIPS});
  server.Welcome({.chips = NEWCOMER_CHIPS});
  // The delay keeps the doomed request open until the game has been ended.
  if (kill.isRequestLost) server.Fail({.path = link, .noRequest = true, .delaySeconds = 3});
  // Allowed and not expected, because it comes up just in those rows where the guest's password
  // has stopped working.
  AllowError("GET startup\nerrorCode[401]");
  // Starting the game has already sent some of these requests, so the wait needs a count to start
  // from.
  const std::size_t before = Sent(request).size();
  AskToLogIn("");
  Tap("Sign in with " + service);
  Tap(kill.person);
  for (const char* button : kill.taps) Tap(button);
  if (!request.empty()) Until([&] { return Sent(request).size() > before; });

  // The first run may still have to repair a half-made link. The second shows that the repaired
  // state was stored.
  for (int run = 0; run < 2; ++run) {
    Restart();
    Seconds(1);
    EXPECT_EQ(PlayerProgressManager::GetInstance()->currentLevel, kill.level);
    EXPECT_EQ(PlayerProgressManager::GetInstance()->CreditsBalance(), kill.chips);
    EXPECT_EQ(AuthManager::GetInstance()->IsAnyAuthLoggedIn(), kill.isLoggedIn);
    // The password is gone exactly when the guest's own account, level 7, has been linked. After
    // the switch to Odo at level 20 it is still there, to return to the guest.
    EXPECT_EQ(The<ProtectedStore>().Get("user_password").empty(), kill.isLoggedIn && kill.level == 7);
  }
}

using LoginReminderTest = GameTest;

// A dialog that shows up is closed and its day noted. The pauses between the days found are 1, 2,
// 3 and 5.
TEST_F(LoginReminderTest, ItComesAfterEverLongerPausesAndFiveTimesAtMost) {
  hasLoginReminder = true;
  Start();
  std::vector<int> days;
  for (int day = 0; day < 14; ++day) {
    // Gives the reminder time to appear before the day is counted as one without it.
    Seconds(4);
    if (Has("LoginBenefitsDialog")) {
      days.push_back(day);
      Tap("LoginBenefitsDialog/CloseButton");
    }
    Leave(24 * 3600);
    Restart();
  }
  EXPECT_EQ(days, std::vector({0, 1, 3, 6, 11}));
}

TEST_F(LoginReminderTest, ItLeadsToALogInAndThenComesNoMore) {
  hasLoginReminder = true;
  Start();
  Tap("Sign in with Facebook");
  Tap("Odo Fenwick");
  Tap("YES, PLAY");
  Sees("250,000");
  Tap("NavSlots");
  // Two days are longer than the first pause of one day, so the reminder would be due if the
  // log-in hadn't ended it.
  Leave(2 * 24 * 3600);
  Restart();
  Seconds(4);
  EXPECT_FALSE(Has("LoginBenefitsDialog"));
}

TEST_F(LoginReminderTest, WithoutTheServicesOnlyFacebookIsOfferedAndSaysSo) {
  ExpectError("Facebook is unavailable");
  hasLoginReminder = true;
  beforeFirstScene = [] {
    The<FacebookSdk>();
    The<ISignInWithApple>();
  };
  Start();
  Tap("Sign in with Facebook");
  EXPECT_FALSE(Has("AppleLoginButton"));
  Sees("Facebook is unavailable");
  Tap("OK");
  Tap("LoginBenefitsDialog/CloseButton");
  // Goes on to the account page of the settings, which must offer the same as the reminder did.
  for (const char* step : {"SettingsElement/SettingsButton", "Buttons/SettingsButton", "AccountTab"})
    Tap(step);
  EXPECT_TRUE(CanTap("Sign in with Facebook"));
  EXPECT_FALSE(Has("AppleLoginButton"));
  Picture("settings-without-apple");
}

}  // namespace
}  // namespace Velmora
