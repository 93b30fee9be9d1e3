#include "engine/value/DateTime.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/store/FreeChipDialog.h"
#include "tests/support/GameTest.h"
#include "testserver/Player.h"
#include "testserver/areas/account/Terms.h"

namespace Velmora {
namespace {

/// A session that ends while the game runs, and the next one.
struct SessionTest : GameTest {};

TEST_F(SessionTest, NewTermsOpenAboveADialogThatWaitsForTheServer) {
  Start({.level = 3, .chips = 0});
  ShowFreeChipDialog();
  Find("FreeChipDialog");
  server.WithPlayer([](ServerSide::Player& player) { player.State<ServerSide::Terms>().arePending = true; });
  ExpectError("grant");
  server.Fail({.path = "grant", .refusal = 401});
  Tap("COLLECT");
  Find("GDPRDialog");
  Seconds(1);
  Picture("terms_in_play");
  Tap("GDPRDialog/OKButton");
  Until([] { return PlayerProgressManager::GetInstance()->CreditsBalance() == 1000; });
}

TEST_F(SessionTest, WhoComesBackAfterItsEndGetsTheConfigurationAnew) {
  Start({.level = 3});
  Seconds(3);
  for (const char* request : {"heartbeat", "claimloyaltyversion2"}) {
    AllowError(request);
    server.Fail({.path = request, .refusal = 401});
  }
  Leave(2 * 3600);
  Until([&] { return Sent("version.txt").size() == 2; });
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
    Leave(60);
    Until([&] { return Sent(file).size() == 2; });
  }
}

}  // namespace
}  // namespace Velmora
