/*
 * Ends the player's session on the server while the game is away or running and checks that he can
 * go on where he was. The game learns of the end from a 401 to one of its requests, begins a new
 * session and repeats what was refused. The cases cover a bonus game, terms, a dialog, a hand in
 * play and the configuration, also when single answers are late or fail.
 */
#include "engine/value/DateTime.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/store/FreeChipDialog.h"
#include "game/table/bonus/CoverGames.h"
#include "tests/game/table/TableBonusTest.h"
#include "testserver/Player.h"
#include "testserver/areas/account/Loyalty.h"
#include "testserver/areas/account/Terms.h"

namespace Velmora {
namespace {

/// A session that ends while the game runs, and the next one.
struct SessionTest : TableBonusTest {
  /// To what he left; his next tap finds that the server has forgotten him.
  void ComeBackAfterHours() {
    // The session has to end before the game is left, so that the first request after the return
    // already meets the refusal.
    server.Rig([](ServerSide::Casino& casino) {
      casino.accounts.EndSession(PlayerProgressManager::GetInstance()->accountId);
    });
    Leave(3 * 3600);
    Seconds(3);
  }
};

TEST_F(SessionTest, AnOfferedGameOutlivesIt) {
  SitDown({.level = 30, .chips = 5000, .collects = true});
  AllowError("errorCode[401]");
  SetSwings(OFFER_IS_NEXT);
  Bet(10);
  Play("TS TH KD QC", "Stand");
  // With all of the day's points the game asks for nothing by itself.
  server.WithPlayer([](ServerSide::Player& player) { player.State<ServerSide::Loyalty>().earned = 300; });
  // The points are set before this wait, so no request of the game's own finds the end of the
  // session before the player's tap does.
  Seconds(66);
  Rig({Chips, Nothing});
  ComeBackAfterHours();
  Tap("Bonusbtn");
  const Ref<CoverGame> game = Find<CoverGame>();
  Until([&] { return game->IsWaitingForPick(); });
  ComeBackAfterHours();
  TapOnTable(game->covers[RIGHT]);
  Sees("You found it!");
  // The hand is a draw, ten and king against ten and queen, so the bet of 10 comes back. The 200
  // above the 5000 he sat down with are what the bonus game paid.
  EXPECT_EQ(ChipsAtRest(), 5200);
  EXPECT_TRUE(TextOf("Bonusbtn").starts_with("PLAY FOR | 300"));
}

TEST_F(SessionTest, TermsThatWaitedForHoursAreAcceptedAtOnce) {
  AllowError("errorCode[401]");
  Launch({.hasTermsToAccept = true});
  Find("GDPRDialog");
  Seconds(2);
  ComeBackAfterHours();
  Tap("GDPRDialog/OKButton");
  Find("HomeView");
  // The first one meets the ended session and the second is sent in the new one, all from a single
  // tap.
  EXPECT_EQ(Sent("termsofservice/accept").size(), 2u);
}

TEST_F(SessionTest, NewTermsOpenAboveADialogThatWaitsForTheServer) {
  Start({.level = 3, .chips = 0});
  ShowFreeChipDialog();
  Find("FreeChipDialog");
  server.WithPlayer([](ServerSide::Player& player) { player.State<ServerSide::Terms>().arePending = true; });
  ExpectError("grant");
  // Refusing the grant makes the game begin a new session while the free chip dialog still waits
  // for its answer. That session brings the pending terms.
  server.Fail({.path = "grant", .refusal = 401});
  Tap("COLLECT");
  Find("GDPRDialog");
  Seconds(1);
  Picture("terms_in_play");
  Tap("GDPRDialog/OKButton");
  // He started with no chips, and COLLECT isn't tapped again. The 1000 can come only from the
  // refused request being repeated once the terms are accepted.
  Until([] { return PlayerProgressManager::GetInstance()->CreditsBalance() == 1000; });
}

TEST_F(SessionTest, WhoComesBackToHisHandPlaysOnHoweverSlowTheNetworkIs) {
  SitDown();
  AllowError("errorCode[401]");
  Bet(100);
  const struct {
    const char* what;
    int pointsToday;
    const char* path;
    float delaySeconds;
  } cases[] = {
      {"his tap waits behind the request that learns of the end", 0, "claimloyaltyversion2", 5},
      {"his tap learns of it, and the list of content is late", 300, "AssetManifest-Android.json", 40},
      {"or the configuration", 300, "version.txt", 10},
  };
  // The three cases are played one after another at the same table, so each has to finish its hand
  // and let the chips settle before the next one deals.
  for (const auto& [what, pointsToday, path, delaySeconds] : cases) {
    SCOPED_TRACE(what);
    Deal("5S 9H 5D 8C 2D 3D TD");
    UntilAsked();
    server.WithPlayer(
        [=](ServerSide::Player& player) { player.State<ServerSide::Loyalty>().earned = pointsToday; });
    Seconds(66);
    server.Fail({.path = path, .delaySeconds = delaySeconds});
    ComeBackAfterHours();
    Tap("Hit");
    // Six seconds cover the 5 of the first case. In the other two the file takes 40 or 10 seconds,
    // so the hit has to be answered while it is still on its way.
    Seconds(6);
    // The cards go to player, dealer, player, dealer: 5, 9, 5 and the hidden 8. The 2 is the card
    // he asked for, so the hit was carried out exactly once.
    EXPECT_EQ(CardsOnTable(), "5 5 2, 9 ?");
    Tap("Stand");
    ChipsAtRest();
  }
}

TEST_F(SessionTest, NoCardIsMissingWhileTheConfigurationComesAnew) {
  SitDown();
  AllowError("errorCode[401]");
  Seconds(66);
  server.Fail({.path = "version.txt", .delaySeconds = 10});
  ComeBackAfterHours();
  Tap("BackButton");
  Tap("NavMoreGames");
  Find("Tour");
  Find("Video");
  // The first request belongs to the start and the second to the return. Its answer is held back
  // for 10 seconds, so the cards were found with the configuration from before.
  EXPECT_EQ(Sent("version.txt").size(), 2u) << "it is on its way";
}

TEST_F(SessionTest, WhoComesBackAfterItsEndGetsTheConfigurationAnew) {
  Start({.level = 3});
  Seconds(3);
  for (const char* request : {"heartbeat", "claimloyaltyversion2"}) {
    AllowError(request);
    server.Fail({.path = request, .refusal = 401});
  }
  Leave(2 * 3600);
  // Each file was fetched once at the start, so a count of two means that the new session asked
  // again.
  for (const char* file : {"version.txt", "EN_Dynamic_Sheet.xml"})
    Until([&] { return Sent(file).size() == 2; });
}

TEST_F(SessionTest, ConfigurationThatDidNotComeComesWithTheNext) {
  for (const char* file : {"version.txt", "VideoAdConfig.json"}) {
    SCOPED_TRACE(file);
    AllowError("");
    server.Fail({.path = file, .noRequest = true});
    Start({.level = 3});
    Seconds(3);
    server.Fail({.path = "balances", .refusal = 401});
    server.Fail({.path = "claimloyaltyversion2", .refusal = 401});
    // The absence is only a minute long. It is the two refusals that bring the new session, and
    // with it another attempt at the file that failed.
    Leave(60);
    Until([&] { return Sent(file).size() == 2; });
  }
}

}  // namespace
}  // namespace Velmora
