/*
 * Runs the game's real first scene against a test server over local HTTP, from the first
 * connection to the moment the game can be played. The fixture writes events and opened dialogs
 * into a diary, and the tests compare that text to prove which steps ran and in what order. Single
 * requests can be answered by script or held, while the others go over the wire. Start must come
 * before anything that uses the managers, and later sessions are begun through AppStartController.
 */
#include <gmock/gmock.h>

#include "engine/assets/BundleCache.h"
#include "engine/assets/LoadQueue.h"
#include "engine/draw/Camera.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/input/Touches.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/storage/DataFolder.h"
#include "game/ShippedContent.h"
#include "game/assets/AssetBundleManager.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/DummyLogger.h"
#include "game/framework/config/AppConfig.h"
#include "game/framework/config/ConfigManager.h"
#include "game/framework/storage/CachedDataManager.h"
#include "game/net/GameServer.h"
#include "game/net/models/StartUpInfo.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/platform/orvane/OrvaneCouponManager.h"
#include "game/platform/orvane/OrvaneLogger.h"
#include "game/platform/orvane/OrvaneManager.h"
#include "game/social/signin/SocialLoginAuthenicator.h"
#include "game/startup/AppStartController.h"
#include "game/startup/Bootstrapper.h"
#include "game/startup/ConfigLoader.h"
#include "game/startup/RootContextView.h"
#include "game/startup/UserAgreements.h"
#include "game/ui/buttons/ScalingButton.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TestWorld.h"
#include "testserver/TestServer.h"

namespace Velmora {
namespace {

using testing::HasSubstr;

/// The game's first scene against the test server, over the real network.
struct StartUpTest : TestWorld {
  // Owns the subscriptions and the tasks that the tests start, so that both have an owner in the
  // world.
  struct Listener : Owner {};

  TemporaryFolder folder;
  std::unique_ptr<TestServer> server;
  Listener& listener = world.The<Listener>();
  std::string diary;
  int completed = 0;

  StartUpTest() {
    // Shipped data is read from its real place, while whatever the game writes goes to a temporary
    // folder. No test finds the account or the cached bundles of another.
    world.Provide(
        std::make_unique<DataFolders>(DataFolders::OfThisRun().shipped, DataFolder(folder / "own")));
    world.Provide(std::make_unique<BundleCache>(folder / "cache"));
    // Loads move on only when they are pumped. Without this step in each frame, the start would
    // wait for its assets without end.
    world.At(Phase::Input, [&loads = world.The<LoadQueue>()] { loads.PumpLoads(); });
    // Ticks are 100 nanoseconds long, so 2.5 seconds of real time add 25,000,000. The device clock
    // thereby follows the test's clock and not the machine's.
    world.deviceClock = [this] { return FIRST_TICKS + std::int64_t(world.clock.realTime * 1e7); };
    http.wire = std::make_unique<CurlHttp>();
    EventManager::ConfigurationReset.Subscribe(listener, [this] { Note("reset"); });
    EventManager::ConfigurationUpdate.Subscribe(listener, [this] { Note("configured"); });
    EventManager::TermsAndPrivacyAcceptedByPlayer.Subscribe(listener, [this] { Note("accepted"); });
    EventManager::AppStart.AddListener(listener, [this] { Note("start"); });
    EventManager::AppInitComplete.AddListener(listener, [this] {
      Note("complete");
      ++completed;
    });
    EventManager::DialogOpened.Subscribe(listener, [this](Ref<Dialog> dialog) { Note(NameOf(dialog)); });
  }

  void Note(const std::string& what) { diary += (diary.empty() ? "" : ", ") + what; }
  // Returns the diary and empties it, so each check covers only what has happened since the last
  // one. Conditions that compare `diary` itself leave it as it is.
  std::string Diary() { return std::exchange(diary, {}); }
  static std::string NameOf(Ref<Dialog> dialog) {
    const std::string& name = dialog->Object()->name;
    // Cuts the name at the first bracket, so "GDPRDialog(Clone)" becomes "GDPRDialog". A name
    // without one stays whole, because find then returns npos.
    return name.substr(0, name.find('('));
  }
  /// As soon as this one is there.
  void PressOk(const std::string& dialog) {
    const Ref<DialogManager> dialogs = DialogManager::GetInstance();
    // A failed assertion leaves only this helper, and the test that called it goes on.
    ASSERT_TRUE(PlayUntil([&] {
      return dialogs->IsDialogVisible() && NameOf(dialogs->ActiveDialog()) == dialog;
    })) << diary;
    // The dialog gets half a second to settle, since the button's position is read once and
    // pressed there.
    Seconds(0.5);
    const Ref<SceneObject> button = dialogs->ActiveDialog()->okButton->Object();
    // The press goes through the touch input at the button's place on the screen, so it also fails
    // if something covers the button.
    const Vector3 place = CameraOfLayer(button->layer)->WorldToScreen(button->WorldPosition());
    The<Touches>().Press({place.x, place.y});
    The<Touches>().Release();
    Frames(3);
  }

  void Start(bool termsAccepted) {
    ServerSide::Settings settings;
    settings.newcomer.hasTermsToAccept = !termsAccepted;
    server = std::make_unique<TestServer>(DataFolders::OfThisRun().shipped.Root() / "../../content/network",
                                          settings);
    // The server has to run before its address goes into the configuration, and the configuration
    // has to be in place before the scene that connects is loaded.
    server->Start();
    PlayerConfigModel& config = world.Provide(std::make_unique<PlayerConfigModel>());
    config.SetEndpoint(server->Address());
    config.services.ipEchoAddress = server->Address() + "/ip";

    world.The<Gpu>().Resize(1280, 720);
    OpenShippedContent();
    // The managers of the test world go first, and a frame passes to let them disappear, so that
    // the scene sets up its own without meeting them.
    Destroy(managers);
    Frames();
    world.The<Scene>().Load(world.The<TemplateLibrary>().Template("scenes/first"));
  }
  /// Nothing but what every first start says.
  void ExpectNoFaults() const { EXPECT_THAT(log, testing::Each(HasSubstr("No stored password"))); }
  bool PlayUntilComplete(int times) {
    // The count runs over the whole test, so the second session is awaited with 2 and not with 1.
    // It has to match exactly.
    return PlayUntil([&] { return completed == times; });
  }
};

TEST_F(StartUpTest, TheGameStartsAndAFreshSessionKeepsItsConfiguration) {
  Start(true);
  ASSERT_TRUE(PlayUntilComplete(1)) << diary;
  // This is the full order of a first start: the terms come before the configuration, and
  // completion comes last.
  EXPECT_EQ(Diary(), "start, accepted, reset, configured, complete");
  ExpectNoFaults();
  EXPECT_TRUE(PlayUntil([] { return !The<PublicAddress>().text.empty(); }));
  EXPECT_EQ(The<PublicAddress>().text, "127.0.0.1");
  EXPECT_TRUE(AssetBundleManager::GetInstance()->IsBundleLoaded("_games/dailybonus"));

  std::vector<std::string> synced;
  const auto sync = [&] {
    AppStartController::GetInstance().AccountSync(
        [&](const auto& info) { synced.push_back(info->accountId); });
  };
  // Fourteen minutes, or 840 seconds, are still fresh enough: the new session completes without
  // "reset" and "configured".
  world.clock.skippedTime += 14 * 60;
  sync();
  ASSERT_TRUE(PlayUntilComplete(2));
  EXPECT_EQ(Diary(), "start, accepted, complete");
  EXPECT_THAT(synced, testing::SizeIs(1));

  EventManager::OnHeartbeatSuccess();
  // Sixteen minutes, or 960 seconds, after the last heartbeat are too many, and the configuration
  // is loaded anew. The limit lies between the two.
  world.clock.skippedTime += 16 * 60;
  sync();
  ASSERT_TRUE(PlayUntilComplete(3));
  EXPECT_EQ(Diary(), "start, accepted, reset, configured, complete");
  // Each sync calls its callback once, whether or not the configuration was loaded again.
  EXPECT_THAT(synced, testing::SizeIs(2));
  ExpectNoFaults();
}

TEST_F(StartUpTest, NewTermsHoldTheStartUntilTheServerHasThePlayersYes) {
  Start(false);
  ASSERT_TRUE(PlayUntil([&] { return diary == "start, GDPRDialog"; })) << diary;
  // However long the player takes, nothing more may happen: no completion, and no second dialog.
  Seconds(200);
  EXPECT_EQ(Diary(), "start, GDPRDialog");

  // A session that is renewed meanwhile takes the dialog over.
  AppStartController::GetInstance().AccountSync();
  PlayUntil([&] { return diary == "start"; });
  Frames(100);
  // The new session stops at the same point, but "GDPRDialog" isn't noted again. The open dialog
  // now speaks for this session.
  EXPECT_EQ(Diary(), "start");

  PressOk("GDPRDialog");
  ASSERT_TRUE(PlayUntilComplete(1)) << diary;
  EXPECT_EQ(Diary(), "accepted, reset, configured, complete");
  Seconds(0.5);
  EXPECT_FALSE(DialogManager::GetInstance()->IsDialogVisible());
  // The dialog must not leave the game's time stopped or slowed once it has closed.
  EXPECT_EQ(world.clock.scale, 1);

  AppStartController::GetInstance().AccountSync();
  ASSERT_TRUE(PlayUntilComplete(2));
  // The server has the yes by now, so the next session passes the terms without a dialog. The
  // configuration is still fresh and isn't reset.
  EXPECT_EQ(Diary(), "start, accepted, complete");
  ExpectNoFaults();
}

TEST_F(StartUpTest, AYesWhoseAnswerWasLostClosesTheTermsInTheNextSession) {
  Start(false);
  ASSERT_TRUE(PlayUntil([&] { return diary == "start, GDPRDialog"; })) << diary;
  // Sends the yes past the dialog, which therefore knows nothing of it and stays open. The next
  // session learns from the server that the terms are accepted and has to close it without a
  // press.
  GameServer::GetInstance()->AcceptTermsOfService().Then(
      &listener, [] { AppStartController::GetInstance().AccountSync(); });
  ASSERT_TRUE(PlayUntilComplete(1)) << diary;
  Seconds(0.5);
  EXPECT_FALSE(DialogManager::GetInstance()->IsDialogVisible());
}

TEST_F(StartUpTest, TermsThatGoUnansweredAreNeverSkipped) {
  Start(false);
  ASSERT_TRUE(PlayUntil([&] { return diary == "start, GDPRDialog"; })) << diary;
  // Destroys the dialog without an answer. That must not count as a yes: the game reports it and,
  // once that is confirmed, asks again.
  Destroy(DialogManager::GetInstance()->ActiveDialog()->Object());
  ASSERT_TRUE(PlayUntil([&] { return diary == "start, GDPRDialog, InformationDialog"; })) << diary;
  Seconds(100);
  EXPECT_EQ(completed, 0);
  PressOk("InformationDialog");
  PressOk("GDPRDialog");
  ASSERT_TRUE(PlayUntilComplete(1)) << diary;
}

TEST_F(StartUpTest, WithoutAServerTheStartWaitsForARetry) {
  http.answer = [](const auto&) { return ScriptedHttp::NoAnswer(); };
  Start(true);
  PressOk("InformationDialog");
  Seconds(100);
  // The diary holds the one dialog and no "start", so without an answer the game goes no further
  // by itself.
  EXPECT_EQ(Diary(), "InformationDialog");
  // With no script left, requests reach the test server again, and the next OK gets through.
  http.answer = nullptr;
  PressOk("InformationDialog");
  ASSERT_TRUE(PlayUntilComplete(1)) << diary;
  EXPECT_EQ(Diary(), "start, accepted, reset, configured, complete");

  std::string locations;
  PromoManager::GetInstance()->popups.AddListener(listener, [&](const std::string& location) {
    // Appending and not assigning makes a second call visible, as the name would then stand there
    // twice.
    locations += location;
    return TaskHandle();
  });
  EventManager::OnLoyaltyAllotmentUsedUp();
  EXPECT_EQ(locations, "LoyaltyAllotmentUsedUp");
}

TEST_F(StartUpTest, ANewSessionEndsTheStepsOfTheOneBefore) {
  std::string held = "AssetManifest";
  // The lambda sees `held` by reference, so changing the text holds other requests or lets them
  // go. The check for an empty text is needed because find would match it in every address.
  http.isHeld = [&](const HttpRequest& request) {
    return !held.empty() && request.url.find(held) != std::string::npos;
  };
  Start(true);
  std::vector<TaskResult<bool>> refreshes;
  // Each round waits until a start hangs on the held manifest and then overtakes it with a
  // refresh. The diary is emptied each time, so what remains belongs to the last start alone.
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(PlayUntil([&] { return diary == "start"; })) << diary;
    Diary();
    refreshes.push_back(listener.StartTask(AppStartController::GetInstance().AppRefresh()));
  }
  ASSERT_TRUE(PlayUntil([&] { return diary == "start"; }));
  held = "";
  ASSERT_TRUE(PlayUntilComplete(1)) << diary;
  // Both refreshes end with true although the first was overtaken, since a later refresh serves
  // the same player.
  EXPECT_TRUE(refreshes[0].Value()) << "a table that waits for it would stand still for good";
  EXPECT_TRUE(refreshes[1].Value());
  // Of the three starts only the last goes through to the end. Had an older one gone on too, some
  // steps would appear twice.
  EXPECT_EQ(Diary(), "start, accepted, reset, configured, complete");

  held = "AssetManifest";
  const auto refresh = [&] { return listener.StartTask(AppStartController::GetInstance().AppRefresh()); };
  const TaskResult<bool> renewed = refresh();
  // The manifest is held again, but this time one is already loaded, so the refresh ends without
  // waiting for it.
  ASSERT_TRUE(PlayUntil([&] { return renewed.IsOver(); })) << "he has a manifest to play on with";
  EXPECT_EQ(Diary(), "start, accepted");

  // After a new connection the player may be another, and who has waited must not go on.
  held = "api/";
  const TaskResult<bool> overtaken = refresh();
  AppStartController::GetInstance().AccountSync();
  ASSERT_TRUE(PlayUntil([&] { return overtaken.IsOver(); }));
  // A refresh overtaken by AccountSync ends with false, unlike one overtaken by another refresh.
  EXPECT_FALSE(overtaken.Value());
  Seconds(5);
  EXPECT_THAT(Diary(), testing::Not(HasSubstr("complete"))) << "the session that is left has begun";
}

TEST_F(StartUpTest, ABrokenManifestLeavesTheBuiltInOne) {
  // Returning nullopt sends a request on to the real server, so only the manifest is replaced by
  // text that isn't JSON.
  http.answer = [](const HttpRequest& request) {
    return request.url.find("AssetManifest") == std::string::npos
               ? std::nullopt
               : std::optional(ScriptedHttp::Success("<html>"));
  };
  Start(true);
  ASSERT_TRUE(PlayUntilComplete(1)) << diary;
  EXPECT_TRUE(AssetBundleManager::GetInstance()->IsBundleLoaded("_games/dailybonus"));
  // The log has to name the file and the line, so that a broken manifest can be told from one that
  // never came.
  EXPECT_THAT(log, testing::Contains(HasSubstr("AssetManifest-Android, line 1")));
}

TEST_F(StartUpTest, TheNetworkKnowsNewerVersionsOfWhatIsShippedAndWhatOnlyANewerGameShips) {
  http.answer = [](const HttpRequest& request) -> std::optional<HttpAnswer> {
    if (request.url.find("AssetManifest") == std::string::npos) return {};
    // Covers three cases: a shipped bundle with another checksum, a bundle built into a game, and
    // one that this game doesn't ship.
    return ScriptedHttp::Success(R"({"Bundles": {
        "_games/chips": {"Type": "included", "Route": "_games/", "File": "chips.bundle", "Crc": "12"},
        "_games/builtin": {"Type": "resource"},
        "_games/newer": {"Type": "included", "Route": "_games/", "File": "newer.bundle", "Crc": "34"}}})");
  };
  Start(true);
  ASSERT_TRUE(PlayUntilComplete(1)) << diary;
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  // The shipped copy no longer counts once the manifest gives another checksum. The bundle
  // "_games/singledeck" isn't listed there and stays usable as shipped.
  EXPECT_FALSE(bundles->IsBundleCached("_games/chips"));
  EXPECT_TRUE(bundles->IsBundleCached("_games/singledeck"));
  EXPECT_TRUE(bundles->DoesBundleExist("_games/newer"));
  EXPECT_FALSE(bundles->DoesBundleExist("_games/builtin")) << "into another version";
}

TEST_F(StartUpTest, ConfigurationThatNeverComesDelaysTheStartByAMinute) {
  struct Slow : ICachedDataController {
    Task<bool> FetchData() override {
      co_await RealSeconds(1000);
      co_return true;
    }
  };
  // The controller is added before Start, so that it is among those made when the configuration is
  // loaded.
  The<CachedDataControllers>().make.emplace_back([](const auto&) { return MakeOwned<Slow>(); });
  Start(true);
  ASSERT_TRUE(PlayUntil([&] { return diary.ends_with("accepted"); })) << diary;
  // After 59 seconds the start still waits, and soon after it goes on without the answer that
  // would take 1000. The log then says what was missing.
  Seconds(59);
  EXPECT_EQ(completed, 0);
  // The controller can be had while its data is still outstanding.
  EXPECT_TRUE(CachedDataManager::GetInstance()->GetController<Slow>());
  ASSERT_TRUE(PlayUntilComplete(1));
  EXPECT_THAT(log, testing::Contains(HasSubstr("did not come in time")));
}

TEST_F(StartUpTest, EveryServiceOfTheRootContextCanBeHad) {
  Start(true);
  const Ref<RootContextView> root = world.The<Scene>().Root("RootContext")->Get<RootContextView>();
  const InjectionBinder& services = root->Services();
  EXPECT_TRUE(services.GetInstance<Utils::Config::ConfigManager>());
  EXPECT_TRUE(services.GetInstance<ConfigLoader>());
  EXPECT_TRUE(services.GetInstance<UserAgreements>());
  EXPECT_TRUE(services.GetInstance<OrvaneManager>());
  EXPECT_TRUE(services.GetInstance<OrvaneCouponManager>());
  EXPECT_TRUE(services.GetInstance<IQuorLogger>(LoggerName::ORVANE));
  EXPECT_TRUE(services.GetInstance<SocialLoginAuthenicator>());
  EXPECT_TRUE(services.GetInstance<Bootstrapper>());
  // The container and the static accessor have to give the same object, or the two would hold
  // different states of the start.
  EXPECT_EQ(services.GetInstance<AppStartController>().get(), &AppStartController::GetInstance());
  // One type bound under two names gives two loggers, so asking without the right name would reach
  // the wrong one.
  EXPECT_NE(services.GetInstance<DummyLogger>(LoggerName::UTILS),
            services.GetInstance<DummyLogger>(LoggerName::ORVANE));
  Frames();
  EXPECT_TRUE(Manager::GetManagersContainer()->Find("BlackjackProgressiveController"));
}

}  // namespace
}  // namespace Velmora
