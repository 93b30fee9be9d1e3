/*
 * Walks through the real pages from the home page to tables and slot machines and back, and checks
 * that each arrives even when downloads are late, refused or out of date. Reaches is the step
 * between pages: it waits for the page, for the end of the transition and for three seconds of
 * rest. Open downloads a card's content if needed before the tap. Failures are set on the server
 * before the step that asks for the file. The last test shows the transition's clouds alone,
 * without a page behind them.
 */
#include <gmock/gmock.h>

#include "engine/assets/Bundle.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/lobby/GamesView.h"
#include "game/lobby/HomeView.h"
#include "game/lobby/RoomsView.h"
#include "game/table/BlackjackSubView.h"
#include "game/views/MainController.h"
#include "game/views/ViewManager.h"
#include "game/views/loading/GameTransition.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

/// The real pages, one after the other.
class MainRoadTest : public TableTest {
 protected:
  template <class Page>
  void Reaches(Place place = Place::current()) {
    Find<Page>({}, place);
    Until([] { return !ViewManager::GetInstance()->GetMainController()->IsTransitioning(); }, place);
    Seconds(3);
  }
  /// Its content is downloaded first.
  void Open(const char* card) {
    // On a second visit the card already says that it is ready, and the download is skipped.
    if (!Contains(TextOf(card), "READY TO PLAY")) Download(card);
    Tap(card);
  }
  static std::size_t ObjectsInViewport() {
    // A lambda can't name itself, so it gets itself as its first argument. An object counts itself
    // and all below it: a root with two bare children gives 3.
    const auto count = [](const auto& self, Ref<SceneObject> object) -> std::size_t {
      std::size_t sum = 1;
      for (const Ref<SceneObject>& child : object->Children()) sum += self(self, child);
      return sum;
    };
    return count(count, The<Scene>().Root("Viewport"));
  }
};

TEST_F(MainRoadTest, TapsLeadToATableAndBothWaysBackLeaveNothingBehind) {
  Start(Regular());
  Reaches<HomeView>();
  Picture("road_home");
  Open("BlackjackMenu");
  std::vector<std::size_t> objects;
  // The first way back is the button on the page, the second the key.
  for (const bool byKey : {false, true}) {
    Reaches<RoomsView>();
    Open("corvel");
    Find("GameLogoForeground");
    Seconds(0.6);
    Picture("road_clouds");
    Reaches<BlackjackSubView>();
    Picture("road_table");
    EXPECT_TRUE(Shows("5,000") && !CanTap("NavSlots"));
    byKey ? Back() : Tap("BackButton");
    Reaches<RoomsView>();
    Picture("road_rooms");
    // Both counts are taken at the same point, back on RoomsView, so a table or loader left over
    // from the second visit would make them differ.
    objects.push_back(ObjectsInViewport());
  }
  EXPECT_EQ(objects[0], objects[1]);
  Back();
  Reaches<HomeView>();
  EXPECT_FALSE(CanTap("BackButton"));
}

TEST_F(MainRoadTest, ATableWhoseBundleNeverComesLeadsBackAfterAMinute) {
  Start(Regular());
  Reaches<HomeView>();
  ExpectError("");  // the bundle's, the page's and those of all that waited behind it
  server.Fail({.path = "_games/freebet.bundle", .delaySeconds = 600});
  EventManager::OnTransitionToGame("FreeBet", {}, ViewTransitionType::GAME, false);
  // After 50 seconds the loader must still be there. With the 20 seconds of patience set below,
  // the way home has to come before about 70, long before the file would arrive at 600.
  Seconds(50);
  Sees("Opening the doors");
  patienceSeconds = 20;
  Reaches<HomeView>();
  EXPECT_TRUE(CanTap("NavSlots") && !Has("GameLoader"));
}

TEST_F(MainRoadTest, OneThatComesSlowlyIsWaitedForAlsoWhenOthersFail) {
  ExpectError("");
  // A thousand refusals outlast the repeated attempts, so these files stay missing for the whole
  // test.
  for (const char* accessory : {"_help/rules.bundle", "/ballcup.bundle"})
    server.Fail({.path = accessory, .refusal = 404, .times = 1000});
  Start(Regular());
  Reaches<HomeView>();
  // Ninety seconds is longer than the minute after which the silent bundle above is given up, but
  // this one is marked as slow, so the table must still open.
  server.Fail({.path = "_backs/freebet.bundle", .delaySeconds = 90, .isSlow = true});
  EventManager::OnTransitionToGame("FreeBet", {}, ViewTransitionType::GAME, false);
  patienceSeconds = 100;
  Until([this] { return CanTap("BetMax"); });
}

TEST_F(MainRoadTest, PagesOpenWithoutWhatTheyCanDoWithout) {
  ExpectError("");
  for (const char* accessory : {"/dailybonus", "_help/rules", "_strip/common", "/ballcup",
                                "_backgrounds/corvel", "_collectibles/_singledeck/corvel"})
    server.Fail({.path = accessory + std::string(".bundle"), .refusal = 404, .times = 1000});
  Start({.level = 13});
  Reaches<HomeView>();
  Tap("NavSlots");
  Reaches<SlotsView>();
  Open("Rizazed");
  Find("SpinButton");
  Seconds(3);
  Tap("SpinButton");
  // The spin has to end before Back is pressed, also on a machine without its accessories.
  Seconds(10);
  Picture("road_bare_machine");
  Back();
  Reaches<SlotsView>();
  Back();
  Reaches<HomeView>();
  Open("BlackjackMenu");
  Reaches<RoomsView>();
  Open("corvel");
  Reaches<BlackjackSubView>();
  Picture("road_bare_table");
}

TEST_F(MainRoadTest, APageDoesntWaitForTheNewVersionOfWhatIsLoaded) {
  Start(Regular());
  Reaches<HomeView>();
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  AssetManifest release = AssetManifest::Read(*The<Resources>().Text("Bundles/AssetManifest-Android"));
  // A different checksum makes the loaded bundle out of date, so the call below starts a download,
  // which then hangs for 600 seconds.
  release.bundles["_games/dailybonus"].crc = "2";
  bundles->UpdateAssetManifestFromCdn(release);
  server.Fail({.path = "/dailybonus.bundle", .delaySeconds = 600});
  bundles->StartBundleDownloadIfRequired("_games/dailybonus", {.loadAfterDownload = false});
  Tap("NavSlots");
  Reaches<SlotsView>();
  // The download is still running, which shows that SlotsView opened without waiting for it.
  EXPECT_TRUE(bundles->IsBundleDownloading("_games/dailybonus"));
}

TEST_F(MainRoadTest, ASessionThatIsLostAtTheTableEndsOnTheHomePage) {
  SitDown();
  Bet(100);
  ExpectError("errorCode[403]");
  server.Fail({.path = "Deal", .refusal = 403});
  Tap("Deal");
  Sees("CONNECTION ERROR");
  Tap("OKButton");
  Reaches<HomeView>();
  // The bet of 100 was refused with the deal, so the full 5,000 shows again.
  EXPECT_TRUE(Shows("5,000") && CanTap("NavSlots") && !Has("GameLoader"));
}

using PlainTransitionTest = GameTest;

// The alias gives these tests a name of their own, with the plain GameTest instead of the table's
// fixture.
TEST_F(PlainTransitionTest, ItShowsABuiltInLogoAndDoesWithoutAMissingOne) {
  Start();
  ExpectError("Error loading gameName[Nowhere]");
  for (const std::string game : {"SingleDeck", "Nowhere"}) {
    const Ref<SceneObject> loader = NewObject("Loader");
    const auto source = The<TemplateLibrary>().Template("Prefabs/Transitions/Game/PlainGameTransition");
    const auto clouds = Copy(source, {.parent = loader})->Get<GameTransition>();
    clouds->gameName = game;
    clouds->StartTransition({});
    Seconds(1.5);
    EXPECT_EQ(Has("Logo_SingleDeck"), game == "SingleDeck");
    if (game == "SingleDeck") Picture("clouds_plain");
    // A smaller z is nearer to the viewer, so the logo moves in front of the text.
    EXPECT_LT(Find("GameLogo")->WorldPosition().z, Find("LoadingText")->WorldPosition().z)
        << "it passes them";
    clouds->EndTransition();
    // The reference turns empty when the loader is destroyed, so this waits until the transition
    // has cleared itself away, also after the missing logo.
    Until([&] { return !loader; });
  }
}

}  // namespace
}  // namespace Velmora
