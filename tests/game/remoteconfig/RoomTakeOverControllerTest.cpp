/*
 * Loads a list of room take-overs into the controller and checks which entry dresses a room, first
 * as the clock stands and then three hours later. The manifest of existing bundles is in place
 * before the list is read. Where no take-over supplies a value, the getters give back the room's
 * own name or the colour passed in.
 */
#include <gmock/gmock.h>

#include "game/assets/AssetBundleManager.h"
#include "game/framework/published/PublishedFile.h"
#include "game/framework/published/RoomBundles.h"
#include "game/framework/time/ServerTime.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/RoomInformation.h"
#include "game/remoteconfig/RoomTakeOverController.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using RoomTakeOverControllerTest = TestWorld;

TEST_F(RoomTakeOverControllerTest, TheFirstThatHoldsJustNowDressesItsRoomAndABadOneHarmsNoOther) {
  The<ServerTime>().SetServerTime(UtcNow());
  PlayerProgressManager::GetInstance()->currentLevel = 1;
  AssetManifest manifest;
  for (const char* name : {"next", "later", "now", "deckless"}) {
    for (const std::string& bundle : RoomBundles{name}.All({"freebet"})) manifest.bundles[bundle] = {};
  }
  // Now "deckless" is in the manifest only in part, while "nowhere" was never put in.
  manifest.bundles.erase("_cards/_deckless/_backs/freebet");
  The<RoomInformation>().SetRoomId("FreeBet", "Corvel", 1);
  AssetBundleManager::GetInstance()->UpdateAssetManifestFromCdn(manifest);
  const auto takeOvers = RoomTakeOverController::GetInstance();
  // The first four entries each fail differently: a colour with two parts, no bundle, an unknown
  // bundle and an incomplete one.
  takeOvers->processConfigData(ReadPublished("RoomTakeOverConfig", R"({"RoomTakeOver": [
      {"RoomId": "corvel", "Bundle": "broken", "FeltColor": "1,2", "TableFontColor": "0,0,0"},
      {"RoomId": "corvel", "FeltColor": "0,0,0", "TableFontColor": "0,0,0"},
      {"RoomId": "corvel", "Bundle": "nowhere", "FeltColor": "0,0,0", "TableFontColor": "0,0,0"},
      {"RoomId": "corvel", "Bundle": "deckless", "FeltColor": "0,0,0", "TableFontColor": "0,0,0"},
      {"RoomId": "corvel", "Bundle": "next", "FeltColor": "0,0,0", "TableFontColor": "0,0,0",
       "StartDate": "2026-01-01T13:00:00Z", "OnlyGoActiveFromScheduleAfterNewSession": true},
      {"RoomId": "corvel", "Bundle": "later", "FeltColor": "0,0,0", "TableFontColor": "0,0,0",
       "StartDate": "2026-01-01T14:00:00Z", "SideBetFontColor": "0,0,0,51"},
      {"RoomId": "corvel", "Bundle": "now", "FeltColor": " 255, 0, 0, 9", "TableFontColor": "0,0,0"}]})"));
  const Color usual{0, 0, 1, 1};
  EXPECT_THAT(log, testing::SizeIs(5));
  EXPECT_EQ(takeOvers->GetBundleNameOfRoomTakeOverIfExists("tarnhold"), "tarnhold");
  EXPECT_EQ(takeOvers->GetBundleNameOfRoomTakeOverIfExists("corvel"), "now");
  // 255 becomes 1, and the fourth number, 9, is not used as alpha.
  EXPECT_EQ(takeOvers->GetFeltColorForRoomTakeOverIfExists("corvel", usual), (Color{1, 0, 0, 1}));
  EXPECT_EQ(takeOvers->GetSideBetFeltColorForRoomTakeOverIfExists("corvel", usual), usual);

  world.clock.skippedTime += 3 * 3600;
  // "next" has started too, but it was read before its start and waits for a new session. "later"
  // precedes "now" in the list, so it wins while both hold.
  EXPECT_EQ(takeOvers->GetBundleNameOfRoomTakeOverIfExists("corvel"), "later");
  // Here the fourth number is the alpha: 51 / 255 = 0.2.
  EXPECT_EQ(takeOvers->GetSideBetFeltColorForRoomTakeOverIfExists("corvel", usual), (Color{0, 0, 0, 0.2f}));
}

}  // namespace
}  // namespace Velmora
