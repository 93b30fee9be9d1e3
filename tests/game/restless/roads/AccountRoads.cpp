/*
 * Lists the roads that concern the player's account: starting up, choosing a challenge, signing in
 * and signing out. An entry gives the newcomer who sets out, the buttons to press, and the
 * balances or the test for its end. What buttons can't do is left to prepare and act.
 */
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/social/LoginButtons.h"
#include "tests/game/restless/Walker.h"
#include "tests/support/SignIn.h"

namespace Velmora {
namespace {

bool IsHome(Walker& walker) { return walker.IsAtHome(); }

bool HasChosenAChallenge(Walker&) { return PlayerProgressManager::GetInstance()->currentChallengeId == 1; }

// Five roads open the login with it, so their buttons begin where the login is already shown.
const auto ASKS_TO_LOG_IN = WhenAtHome([] { AskToLogIn(""); });

}  // namespace

// Buttons stand in order of preference, so a list reads backwards: the sign-in button comes last,
// and what it brings up comes before it. Where the balance to reach is also the one at the start,
// as with the 4000 chips of Overwritten, isDone must ask for the request itself.
std::vector<Road> AccountRoads() {
  return {
      {.name = "StartUp",
       .buttons = "GDPRDialog/OKButton",
       .player = {.hasTermsToAccept = true},
       .isDone =
           [](Walker& walker) { return walker.IsAtHome() && !walker.Sent("termsofservice/accept").empty(); },
       .isStart = true},
      {.name = "SignedInStart",
       .chips = 7500,
       .player = {.level = 7},
       .prepare = [](Walker& walker) { SignIn(walker), walker.Relaunch(); },
       .isDone = IsHome},
      {.name = "GreetedStart",
       .player = {.level = 8},
       .prepare =
           [](Walker& walker) {
             // Set before Relaunch, as the new run is the one to meet them.
             walker.hasPopups = walker.hasStoreBlocker = walker.hasLoginReminder = true;
             walker.Relaunch();
           },
       .isDone = IsHome},

      {.name = "ChallengeChosen",
       .buttons = "stripQuestButton|challenge-c1|StripQuest",
       .player = {.level = 30, .stars = {1, 0}},
       .isDone = HasChosenAChallenge},
      {.name = "StripFriends",
       .buttons = "stripQuestButton|challenge-c1|StripQuest",
       .chips = 7500,
       .player = {.level = 30, .stars = {1, 0}},
       .prepare = [](Walker& walker) { SignIn(walker); },
       .isDone = HasChosenAChallenge},

      {.name = "SignInFacebook",
       .buttons = "SocialSignInBonusChipDialog/OKButton|AuthLoginDeviceSyncedDialog/OKButton|"
                  "StandInSheet/Mara Quill|Sign in with Facebook",
       .chips = 7500,
       .player = {.level = 7},
       .act = ASKS_TO_LOG_IN},
      {.name = "SignInApple",
       .buttons = "SocialSignInBonusChipDialog/OKButton|AuthLoginDeviceSyncedDialog/OKButton|"
                  "StandInSheet/Mara Quill|Sign in with Apple",
       .chips = 7500,
       .player = {.level = 7},
       .act = ASKS_TO_LOG_IN},
      {.name = "OtherAccount",
       .buttons = "YES, PLAY|StandInSheet/Odo Fenwick|Sign in with Facebook",
       .chips = 250000,
       .points = 80000,
       .player = {.level = 7},
       .act = ASKS_TO_LOG_IN},
      {.name = "Overwritten",
       .buttons = "OverwriteButton|YES, PLAY|StandInSheet/Pia Lanner|Sign in with Facebook",
       .chips = 4000,
       .player = {.level = 7, .chips = 4000},
       .act = ASKS_TO_LOG_IN,
       .isDone = [](Walker& walker) { return !walker.Sent("credentials/facebook").empty(); }},
      {.name = "SignOut",
       .buttons = "Disconnect Facebook",
       .chips = 11,
       .player = {.level = 7},
       .prepare =
           [](Walker& walker) {
             SignIn(walker);
             walker.Seconds(3);
             // Comes after the sign-in has had its 3 seconds. Eleven is also the road's end, and
             // far from the 7500 of the signed-in roads, so the old balance can't pass for the new
             // one.
             walker.server.Welcome({.chips = 11});
           },
       .act = ASKS_TO_LOG_IN},
  };
}

}  // namespace Velmora
