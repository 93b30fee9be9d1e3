/*
 * Changes the account or the session under a running game and checks what the player then sees.
 * State is prepared on the test server, the client gets to know it by signing in, restarting or
 * being turned away, and the screen must then fit the player who is there now.
 */
#include "game/dialogs/DialogManager.h"
#include "game/hud/MeterBuff.h"
#include "game/lobby/GamesView.h"
#include "game/menus/GameLaunch.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "tests/game/strip/StripTest.h"
#include "tests/support/SignIn.h"
#include "testserver/Casino.h"
#include "testserver/areas/account/DoubleExperience.h"

namespace Velmora {
namespace {

/// What belongs to an account ends with it, and a new session knows what has happened elsewhere.
using AnotherSessionTest = StripTest;

TEST_F(AnotherSessionTest, DoubleExperienceStaysWithItsPlayer) {
  Start();
  SignIn(*this);
  server.WithPlayer([](ServerSide::Player& player) {
    // The end lies a day ahead, so the buff can't run out by itself during the test, and its
    // disappearance must come from signing out.
    player.State<ServerSide::DoubleExperience>().until = UtcNow() + TimeSpan::FromDays(1);
  });
  Restart();
  Until([] { return BlackjackXPMeterBuffController::Find()->IsBuffShowing(); });
  SignOut(*this);
  EXPECT_FALSE(BlackjackXPMeterBuffController::Find()->IsBuffShowing());
}

TEST_F(AnotherSessionTest, NoCardLeadsBackToWhereOnlyTheLastPlayerMayGo) {
  Start({.level = 13, .rooms = 3});
  server.Welcome({.level = 1});
  SignIn(*this);
  ASSERT_TRUE(GameLaunch::ChooseRoom("Progressive", "tarnhold"));
  Restart();
  Find("PlayLastGame");
  SignOut(*this);
  Find("SlotsMenu");
  // Absence proves something only after a wait: the menu is there first, and a card that came late
  // would still be caught.
  Seconds(2);
  EXPECT_FALSE(Has("PlayLastGame"));
}

TEST_F(AnotherSessionTest, PopupsAreThoseOfWhoPlays) {
  hasPopups = true;
  Start({.level = 3});
  Seconds(3);
  for (const char* button : {"TOPNAV_BTN_Buy", "$1.99", "StandInSheet/Buy"}) Tap(button);
  Find("SuccessfulChipPurchaseEffect");
  // The purchase has to be over before the restart, so that what shows up later can't be the end
  // of its own effect.
  UntilGone("SuccessfulChipPurchaseEffect");
  Restart();
  AskToLogIn("");
  for (const char* button : {"Sign in with Facebook", "StandInSheet/Odo Fenwick", "YES, PLAY"}) Tap(button);
  Sees("250,000");
  Seconds(5);
  Tap("TOPNAV_BTN_Buy");
  Tap("MerchDialog/CloseButton");
  Sees("GET IT FOR $4.99");
  // The purchase was made by the player before, so the one who has signed in since sees an offer
  // and no thanks.
  EXPECT_FALSE(Shows("Thank You!"));
}

TEST_F(AnotherSessionTest, WhoComesBackFromAnotherDeviceStandsWhereHeHasGoneThere) {
  ExpectError("errorCode[401]");
  Start({.level = 30, .stars = {1, 0}, .playsChallenges = true});
  OpenStrip();
  EXPECT_EQ(PlayerProgressManager::GetInstance()->currentChallengeId, 2);
  std::string token;
  // This begins a second session for the same account, as another device would. The running game
  // isn't told and keeps its old token.
  server.Rig([&](ServerSide::Casino& casino) {
    token = casino.accounts.BeginSession(PlayerProgressManager::GetInstance()->accountId);
  });
  // Sent with the new session's token, this moves the account from challenge 2 to 1 without the
  // game's knowledge. The pin can stand on 1 at the end only if the game has taken the server's
  // state over.
  server.Answer({.method = "POST",
                 .url = server.Address() + "/blackjack/api/challenges/activechallenge/Blackjack",
                 .headers = {{"Authorization", "Token " + token}},
                 .body = R"({"NewChallengeId": 1})"});
  Back();
  Tap("NavSlots");
  Sees("NEW SESSION");
  Tap("Play");
  Find("HomeView");
  Seconds(3);
  OpenStrip();
  EXPECT_TRUE(StandsOn(Find("mePin"), 1));
}

}  // namespace
}  // namespace Velmora
