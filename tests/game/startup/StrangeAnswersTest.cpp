/*
 * Starts the game against a server that has one piece of text swapped in a published file or an
 * answer, and checks that the player still gets to the lobby or a table, or is told why he can't.
 * Publish swaps the text in a file from the build folder, while Answer hooks beforeRequest and
 * swaps it in what the server itself would reply. Both have to be called before the request they
 * are meant for, so the tests call them ahead of Start or Deal.
 */
#include "engine/value/Text.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/lobby/HomeView.h"
#include "packer/Files.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/SourceFolder.h"

namespace Velmora {
namespace {

/// A slip of a publisher's pen, or a newer server.
struct Change {
  /// How the address ends.
  const char* path;
  const char *from, *to;
  const char* error;
};

class StrangeAnswersTest : public TableTest {
 protected:
  void Publish(const Change& change) {
    const std::string text = ReadWhole(BuildFolder() / "content/network" / change.path);
    // Without this check a file whose wording has changed would go out unaltered and prove
    // nothing. A failed ASSERT leaves only Publish, so the test itself runs on.
    ASSERT_TRUE(Contains(text, change.from)) << change.path;
    server.Fail({.path = change.path, .body = Replace(text, change.from, change.to)});
    ExpectError(change.error);
  }
  /// In all answers of an operation.
  void Answer(const Change& change) {
    // The hook keeps a copy of the Change, but that holds bare pointers: the texts must live until
    // the last matching request. A second call replaces the hook of the first.
    beforeRequest = [this, change](const HttpRequest& request) {
      if (!request.url.ends_with(change.path)) return;
      const HttpAnswer answer = server.Answer(request).answer;
      server.Fail({.refusal = answer.status, .body = Replace(answer.body, change.from, change.to)});
    };
    ExpectError(change.error);
  }
  static bool IsTold() {
    return AlertManager::GetInstance()->IsAlertVisible() || DialogManager::GetInstance()->IsDialogVisible();
  }
};

TEST_F(StrangeAnswersTest, AMistakeInAPublishedFileEmptiesNoPage) {
  const Change changes[] = {
      {"liteconfig/1/BlackjackMenuConfig.json", "\"MenuOrder\"", "\"Order\"", "MenuOrder: is missing"},
      {"liteconfig/1/RoomTakeOverConfig.json", "\"RoomTakeOver\":", "\"RoomTakeOver\"",
       "RoomTakeOverConfig, line 1: Missing a colon"},
      {"AssetManifest-Android.json", "\"main\":{\"Type\":\"resource\"", "\"main\":{\"Type\":\"resources\"",
       "Bundles.main: expected one of resource, included, exported"},
      {"AssetManifest-Android.json", "\"main\":{\"Type\":\"resource\"",
       "\"main\":{\"Type\":\"exported\",\"File\":\"main.bundle\"", ""},
      {"AssetManifest-Android.json", "\"File\":\"singledeck", "\"Name\":\"singledeck",
       "Bundles._games/singledeck.File: is missing"},
  };
  for (const Change& change : changes) {
    SCOPED_TRACE(change.to);
    Publish(change);
    Start();
    Seconds(2);
    EXPECT_GT(Find<HomeView>()->Cards().size(), 0u);
    // Only the last change touches a game's own bundle, so only there is the menu fetched as well.
    if (!Contains(change.to, "singledeck")) continue;
    Download("BlackjackMenu");
  }
}

TEST_F(StrangeAnswersTest, ANewerVersionOfATableThatCannotBeHadLocksNobodyOut) {
  for (const Fault& broken : {Fault{.refusal = 404}, Fault{.refusal = 200, .body = "half a bundle"}}) {
    SCOPED_TRACE(broken.refusal);
    Publish({"AssetManifest-Android.json", ".bundle\",\"Crc\":\"", ".bundle\",\"Crc\":\"0",
             "Error loading bundle"});
    beforeRequest = [&](const HttpRequest& request) {
      // Runs before each request, so a retry for one of these two bundles fails like the first
      // try.
      for (const char* shipped : {"assetbundles/_rooms/corvel.bundle", "_games/chips.bundle"}) {
        if (request.url.ends_with(shipped)) server.Fail(broken);
      }
    };
    Start({.level = 3});
    WalkIn("BlackjackMenu", "corvel");
    Bet(100);
    Play("TS 9H KD 7C TD", "Stand");
    ChipsAtRest();
  }
}

TEST_F(StrangeAnswersTest, ANewKindOfThingKeepsNobodyOut) {
  for (const char* kind : {"GameType", "AwardType"}) {
    // The closing quote stays off, so a value X reaches the game as NewX, and the expected error
    // needs only the prefix.
    const std::string known = std::string(kind) + "\":\"", newer = known + "New";
    Answer({"/startup", known.c_str(), newer.c_str(), "that is unknown here: New"});
    Start({.level = 30});
  }
}

TEST_F(StrangeAnswersTest, ANewReasonForAPaymentInterruptsNoHand) {
  SitDown();
  Answer(
      {"/Deal", "\"BlackjackGamePlay\"", "\"TableWager\"", "DeltaReason that is unknown here: TableWager"});
  Bet(100);
  Deal("TS 9H KD 7C");
  UntilAsked();
}

TEST_F(StrangeAnswersTest, WhoNeedsWhatTheServerHasNotIsTold) {
  AllowError("");
  Answer({"/index", R"("Users":)", R"("Withdrawn":)", "has no path"});
  Launch();
  Until(&IsTold);
  // Takes the place of the first hook, so "Users" is back, the start succeeds, and the gap shows
  // only when he taps the table.
  Answer({"/index", R"("SingleDeckBlackjack":)", R"("Withdrawn":)", "has no path"});
  Start({.level = 3});
  Tap("BlackjackMenu");
  Tap("corvel");
  Until(&IsTold);
}

}  // namespace
}  // namespace Velmora
