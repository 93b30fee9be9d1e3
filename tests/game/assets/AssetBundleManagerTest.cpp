/*
 * Tests how asset bundles are found, queued, downloaded, cached, loaded and unloaded, and how
 * manifests are read and merged. Most tests use a fixture whose scripted network maps URLs to
 * archives: Offer puts bundles there and announces them in a manifest, a test asks the manager for
 * them, and frames carry the work forward. URLs in the silent set get no answer until they are
 * taken out, which lets a test look at a download half way. The last test runs the same manager
 * against a real local server and then with that server stopped.
 */
#include <gmock/gmock.h>

#include "engine/assets/Archive.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/BundleCache.h"
#include "engine/assets/PictureFile.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/sound/SoundClip.h"
#include "engine/storage/DataFolder.h"
#include "engine/value/json/Json.h"
#include "engine/web/CurlHttp.h"
#include "game/ShippedContent.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/DynamicSpriteManager.h"
#include "game/assets/Instantiate.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TestWorld.h"
#include "testserver/TestServer.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

const std::string ROOT = "https://cdn.example/content/";

/// A content network with some bundles: each has a template that has a child, and a text.
struct AssetBundleManagerTest : TestWorld {
  TemporaryFolder folder;
  std::map<std::string, std::string> network;
  // A request for one of these URLs stays open rather than failing. Once the URL is taken out, the
  // same request is answered, without being sent again.
  std::set<std::string> silent;
  Ref<AssetBundleManager> bundles;
  std::vector<std::string> errors;

  AssetBundleManagerTest() {
    world.Provide(std::make_unique<BundleCache>(folder / "cache"));
    world.Provide(std::make_unique<DataFolders>(
        DataFolders{DataFolder(folder / "shipped"), DataFolder(folder / "own")}));
    OpenShippedContent();
    // Silence is looked up before the network map, so a URL that is silent and also missing hangs
    // first and gives 404 later.
    http.answer = [this](const HttpRequest& request) -> std::optional<HttpAnswer> {
      if (silent.contains(request.url)) return {};
      const auto found = network.find(request.url);
      return found == network.end() ? ScriptedHttp::Status(404) : ScriptedHttp::Success(found->second);
    };
    bundles = AssetBundleManager::GetInstance();
    EventManager::AssetBundleError.Subscribe(
        *bundles.operator->(),
        [this](const auto&, const auto&, const std::string& text, bool) { errors.push_back(text); });
  }

  // Paths inside an archive start with Assets/Bundles/ and the bundle's name. Callers of the
  // manager pass only the part after that, such as Page or note.
  static std::string Packed(const std::string& name) {
    return WriteArchive({{"Assets/Bundles/" + name + "/Page.prefab", R"({"children": [{"name": "Child"}]})"},
                         {"Assets/Bundles/" + name + "/note.txt", "I am " + name}});
  }
  static std::string UrlOf(const std::string& name) { return ROOT + "assetbundles/" + name + ".bundle"; }
  // The crc is a hash of the name and not of the packed bytes. A test that changes the content has
  // to change the crc too, or the manager sees no new version.
  static AssetManifest Manifest(const std::vector<std::string>& names) {
    AssetManifest manifest;
    manifest.rootUrl = ROOT;
    for (const std::string& name : names)
      manifest.bundles[name] = {.file = name + ".bundle", .crc = HashOf(name), .type = "exported"};
    return manifest;
  }
  void Offer(const std::vector<std::string>& names) {
    for (const std::string& name : names) network[UrlOf(name)] = Packed(name);
    bundles->UpdateAssetManifestFromCdn(Manifest(names));
  }
  std::vector<std::string> Sent() const {
    std::vector<std::string> urls;
    for (const HttpRequest& request : http.sent) urls.push_back(request.url);
    return urls;
  }
  /// As the next run of the game finds things.
  void Restart() {
    // Only the manager is replaced. The world and the cache folder stay, so whatever the new one
    // still knows was kept outside the old one. A test has to call Offer again where it needs the
    // manifest.
    Destroy(bundles->Object());
    Frames();
    bundles = AssetBundleManager::GetInstance();
  }
};

TEST_F(AssetBundleManagerTest, ATemplateIsCopiedStraightFromItsBundle) {
  Offer({"one"});
  bundles->StartBundleDownloadIfRequired("one", {});
  Frames(5);
  const auto copy = bundles->StartTask(InstantiateFromBundle("one", "Page"));
  ASSERT_TRUE(PlayUntil([&] { return copy.IsOver(); }));
  EXPECT_TRUE(copy.Value()->Find("Child"));
  // A missing path in a built-in bundle gives an empty reference and a log line, not an exception.
  EXPECT_FALSE(InstantiateFromResourceBundle("main", "Nothing"));
  EXPECT_THAT(log, testing::Contains(HasSubstr("assetPath[Nothing] in bundle[main] does not exist!")));
}

TEST_F(AssetBundleManagerTest, QueuedBundlesComeOneByOneAndUrgentOnesBesideThem) {
  Offer({"one", "two", "three", "urgent"});
  // Bundle two would be answered at once but is not silent for a reason: it must stay unasked as
  // long as one, ahead of it in the queue, is open.
  silent = {UrlOf("one"), UrlOf("urgent"), UrlOf("three")};
  EXPECT_TRUE(bundles->StartBundleDownloadsIfRequired({"ONE", "two", "three"}, {}));
  Frames();
  EXPECT_TRUE(bundles->StartBundleDownloadIfRequired("urgent", {.bypassLoadQueue = true}));
  Frames(5);
  EXPECT_THAT(Sent(), ElementsAre(UrlOf("one"), UrlOf("urgent")));
  // Now somebody can't wait for a queued one any longer.
  EXPECT_TRUE(bundles->StartBundleDownloadIfRequired("three", {.bypassLoadQueue = true}));
  Frames(5);
  EXPECT_THAT(Sent(), ElementsAre(UrlOf("one"), UrlOf("urgent"), UrlOf("three")));
  // A bundle that is still waiting in the queue counts as downloading, although no request for it
  // has been sent.
  EXPECT_TRUE(bundles->IsBundleDownloading("two"));

  silent.clear();
  Frames(5);
  // Four requests for four bundles: three was pulled out of the queue, so its old place there
  // doesn't fetch it a second time.
  EXPECT_EQ(Sent().size(), 4);
  for (const char* name : {"one", "two", "three", "urgent"})
    EXPECT_TRUE(bundles->IsBundleLoaded(name)) << name;
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(AssetBundleManagerTest, ThePageInFrontIsServedFirstThenThoseThatWereLeftThenWhatNobodyWaitsFor) {
  const std::vector<std::string> names{"popup1", "popup2", "left1", "left2", "front1", "front2", "urgent"};
  Offer(names);
  for (const std::string& name : names) silent.insert(UrlOf(name));
  // Compares the whole list of requests since the start, so a request that comes too early fails
  // the test as much as one that is missing.
  const auto isAsked = [&](std::vector<std::string> wanted) {
    Frames(5);
    for (std::string& name : wanted) name = UrlOf(name);
    EXPECT_THAT(Sent(), testing::ElementsAreArray(wanted));
  };
  const auto open = [&](std::vector<std::string> pictures) {
    return bundles->StartTask(bundles->WaitForBundles(std::move(pictures)));
  };
  // Nobody waits for these two, which puts them last. Each page opened below gets its first bundle
  // asked for although popup1 is still open.
  bundles->StartBundleDownloadsIfRequired({"popup1", "popup2"}, {});
  isAsked({"popup1"});
  auto page = open({"left1", "left2"});
  isAsked({"popup1", "left1"});
  // Stopping the task stands for leaving the page. Its left1 stays under way, while left2 falls
  // behind the bundles of the page that opens next.
  page.Stop();
  page = open({"front1", "front2"});
  isAsked({"popup1", "left1", "front1"});
  bundles->StartBundleDownloadIfRequired("urgent", {.bypassLoadQueue = true});
  // The answer for front1 would make room for front2, but the open urgent request holds front2
  // back until it has been answered as well.
  silent.erase(UrlOf("front1"));
  isAsked({"popup1", "left1", "front1", "urgent"});

  silent.erase(UrlOf("urgent"));
  isAsked({"popup1", "left1", "front1", "urgent", "front2"});
  silent.clear();
  {
    // While this lock is held, answers still arrive but no further queued bundle is asked for. The
    // inner braces end it, and only then do left2 and popup2 follow.
    const CountedLock opensNext(bundles->pageOpens);
    isAsked({"popup1", "left1", "front1", "urgent", "front2"});
  }
  isAsked({"popup1", "left1", "front1", "urgent", "front2", "left2", "popup2"});
  Frames(5);
  EXPECT_TRUE(page.Value() && bundles->AreBundlesLoaded(names));
}

TEST_F(AssetBundleManagerTest, WhatIsOnThisDeviceWaitsForNothing) {
  Offer({"slow", "here"});
  silent = {UrlOf("slow")};
  // The cache entry goes by URL and hash, so both must match what the manifest says. The bundle
  // then loads although slow, ahead of it in the list, gets no answer.
  The<BundleCache>().Store(UrlOf("here"), HashOf("here"), Packed("here"));
  bundles->LoadBundlesIfRequired({"slow", "here"});
  Frames(3);
  EXPECT_TRUE(bundles->IsBundleLoaded("here") && bundles->IsBundleDownloading("slow"));
}

TEST_F(AssetBundleManagerTest, ItsTraceFollowsABundleFromTheQueueToItsEnd) {
  Offer({"one"});
  KQLog::ActivateFilter(KQLog::LogFilter::ASSETBUNDLE);
  std::string trace;
  // Lines are joined without a break between them, so one pattern can check their order.
  world.The<LogSink>().write = [&](LogKind, std::string_view line) { trace += line; };
  bundles->StartTask(bundles->WaitForBundle("one"));
  Frames(5);
  bundles->UnloadBundle("one");
  // The writer above refers to trace, which ends with this body, while the world lives on in the
  // fixture. Without an empty writer, a line logged during teardown would go to a dead string.
  world.The<LogSink>().write = [](LogKind, std::string_view) {};
  EXPECT_THAT(trace,
              testing::ContainsRegex("Adding bundle to load queue.*load complete.*Unloading single bundle"));
}

TEST_F(AssetBundleManagerTest, AListOfBundlesIsHereWhenAllAreAndOnItsWayOrFailedWhenOneIs) {
  Offer({"here", "slow", "broken"});
  network.erase(UrlOf("broken"));
  silent = {UrlOf("slow")};
  // The failing bundle stands before slow, so slow can only be on its way if a failure lets the
  // queue go on.
  bundles->LoadBundlesIfRequired({"here", "broken", "slow"});
  Frames(15);
  // The percentage is the mean over the list: a loaded bundle counts 100, and a pending, failed or
  // unknown one 0, so here with slow gives (100 + 0) / 2 = 50. An empty list counts as existing
  // and loaded, and yet its progress is 0.
  const struct {
    std::vector<std::string> list;
    bool exist, loaded, downloading, failed;
    int percent;
  } cases[] = {
      {{"here"}, true, true, false, false, 100},
      {{"here", "slow"}, true, false, true, false, 50},
      {{"broken", "HERE"}, true, false, false, true, 50},
      {{"here", "unknown"}, false, false, false, false, 50},
      {{}, true, true, false, false, 0},
  };
  for (const auto& [list, exist, loaded, downloading, failed, percent] : cases) {
    SCOPED_TRACE(testing::PrintToString(list));
    EXPECT_EQ(bundles->DoBundlesExist(list), exist);
    EXPECT_EQ(bundles->AreBundlesLoaded(list), loaded);
    EXPECT_EQ(bundles->AreBundlesCached(list), loaded);
    EXPECT_EQ(bundles->AreBundlesDownloading(list), downloading);
    EXPECT_EQ(bundles->DidBundleLoadsFail(list), failed);
    EXPECT_EQ(bundles->GetBundleDownloadsProgress(list), percent);
  }
  EXPECT_EQ(bundles->GetBundleDownloadProgress("slow"), 0);
  // Asked for alone, a failed bundle has no progress at all, unlike one that is waiting at 0.
  EXPECT_EQ(bundles->GetBundleDownloadProgress("broken"), std::nullopt);
}

TEST_F(AssetBundleManagerTest, OfAListOfTexturesEachKeepsItsPlaceThoughOneIsMissing) {
  Offer({"logos"});
  // Replaces the archive from Offer before anything is fetched. The picture is 3 by 2 pixels with
  // four bytes each, hence the 24 bytes.
  network[UrlOf("logos")] =
      WriteArchive({{"Assets/Bundles/logos/logo.png", WritePng({3, 2, std::vector<std::uint8_t>(24, 255)})}});
  const auto loading = bundles->StartTask(DynamicSpriteManager::CreateSpritesFromTexturesInBundle(
      "logos", {"missing", "logo"}, {{"First"}, {"Second", managers, {30, 0}}}));
  Frames(15);
  // The result has one entry for each name asked for, in the same order, with an empty one where
  // the texture is missing. Callers can match entries by index.
  ASSERT_EQ(loading.Value()->size(), 2u);
  EXPECT_FALSE(loading.Value()->front());
  EXPECT_EQ(loading.Value()->back()->Size(), Vector2(3, 2));
  EXPECT_EQ(managers->Find("Second")->LocalPosition().x, 30);
}

TEST_F(AssetBundleManagerTest, AFailureIsRememberedAcrossRunsUntilTheNextAttempt) {
  Offer({"chips"});
  // Silent and erased together: the wait is first seen running, and once the silence ends the
  // answer is 404.
  silent = {UrlOf("chips")};
  network.erase(UrlOf("chips"));
  const auto wait = bundles->StartTask(bundles->WaitForBundle("chips"));
  Frames(3);
  EXPECT_TRUE(wait.IsRunning());
  silent.clear();
  Frames(3);
  EXPECT_FALSE(wait.IsRunning() || wait.Value());
  EXPECT_TRUE(bundles->DidBundleLoadFail("Chips"));

  Restart();
  EXPECT_TRUE(bundles->DidBundleLoadFail("chips"));
  Offer({"chips"});
  The<BundleCache>().Store(UrlOf("chips"), HashOf("chips"), Packed("chips"));
  // The remembered failure outweighs the copy in the cache. A new attempt is needed to clear it,
  // and the last restart shows that the success is remembered too.
  EXPECT_FALSE(bundles->IsBundleCached("chips"));
  EXPECT_TRUE(bundles->StartBundleDownloadIfRequired("chips", {.loadAfterDownload = false}));
  Frames(3);
  EXPECT_TRUE(bundles->IsBundleCached("chips"));
  EXPECT_FALSE(bundles->IsBundleLoaded("chips"));
  Restart();
  EXPECT_FALSE(bundles->DidBundleLoadFail("chips"));
}

TEST_F(AssetBundleManagerTest, WhoeverNeedsABundleLoadedGetsItAlsoWhileItIsOnlyBeingCached) {
  Offer({"room"});
  silent = {UrlOf("room")};
  bundles->StartBundleDownloadIfRequired("room", {.loadAfterDownload = false});
  Frames(3);
  // The first request wanted the bundle only in the cache. This one joins the same download and
  // adds the wish to load it, so a single request serves both.
  const auto page = bundles->StartTask(bundles->GetTemplate("room", "Page", {.forceBundleLoad = true}));
  silent.clear();
  Frames(5);
  EXPECT_TRUE(page.Value());
  EXPECT_EQ(http.sent.size(), 1);
}

TEST_F(AssetBundleManagerTest, BuiltInBundlesNeedNoNetworkAndOthersDontKeepAnybodyWaitingForEver) {
  http.reach = Reachability::None;
  const auto reference =
      bundles->StartTask(bundles->GetAssetFromBundle<SoundClip>("Main", "audio/SFX_ui_button_click"));
  const auto screen = bundles->StartTask(
      bundles->GetTemplate("main", "UIRefresh/System/MenuTransition/MenuTransition.prefab"));
  const auto builtIn = bundles->StartTask(bundles->WaitForBundles({"main"}));
  // One bundle that can't be had keeps the whole list waiting, even though main is there. The wait
  // gives up after about a minute: still running at 59 seconds, over two seconds later.
  const auto distant = bundles->StartTask(bundles->WaitForBundles({"main", "_games/dailybonus"}));
  Frames(5);
  EXPECT_TRUE(reference.Value() && screen.Value() && builtIn.Value());
  EXPECT_TRUE(
      bundles->GetTemplateFromResourceBundle("main", "UIRefresh/System/MenuTransition/MenuTransition"));
  EXPECT_THAT(log, IsEmpty());

  Seconds(59);
  EXPECT_TRUE(distant.IsRunning());
  Seconds(2);
  EXPECT_FALSE(distant.IsRunning() || distant.Value());
  EXPECT_THAT(http.sent, IsEmpty());
}

TEST_F(AssetBundleManagerTest, ATemplatesPicturesAreReadBesideTheFramesWhateverItsFolderIsCalled) {
  // The dot in System2.0 belongs to a folder, so it must not be taken for the start of a file
  // extension.
  const auto card =
      bundles->StartTask(bundles->GetTemplate("main", "prefabs/Menus/System2.0/StandardMenuCard"));
  // Still running straight after the start, so the pictures are not read inside the call that asks
  // for the template.
  EXPECT_TRUE(card.IsRunning());
  Frames(2);
  EXPECT_TRUE(card.Value());
}

TEST_F(AssetBundleManagerTest, AStartWithoutNetworkIsMadeGoodWhenThereIsOne) {
  // Asked for before any manifest names the bundle. The request waits and is served once Offer
  // brings the manifest.
  const auto early = bundles->StartTask(bundles->GetTemplate("lobby", "Page", {.forceBundleLoad = true}));
  Seconds(10);
  EXPECT_TRUE(early.IsRunning());
  Offer({"lobby", "shop"});
  Frames(5);
  EXPECT_TRUE(early.Value());

  http.answer = [](const HttpRequest&) { return ScriptedHttp::NoAnswer(); };
  const auto offline = bundles->StartTask(bundles->GetTemplate("shop", "Page", {.forceBundleLoad = true}));
  Frames(5);
  EXPECT_FALSE(offline.IsRunning() || offline.Value());
  EXPECT_THAT(errors, Contains(HasSubstr("Unable to load bundle[shop]")));
  http.answer = [](const HttpRequest&) { return ScriptedHttp::Success(Packed("shop")); };
  // The failed attempt before doesn't bar this one: asking again starts a new download.
  const auto online = bundles->StartTask(bundles->GetTemplate("shop", "Page", {.forceBundleLoad = true}));
  Frames(5);
  EXPECT_TRUE(online.Value());
}

TEST_F(AssetBundleManagerTest, ALoadUnderWayStillGetsItsAssetWhenTheBundleIsUnloaded) {
  Offer({"table"});
  bundles->LoadBundleIfRequired("table");
  Frames(4);
  ASSERT_TRUE(bundles->IsBundleLoaded("table"));

  // The manager comes in as a parameter, which a coroutine copies into its own frame. A capture
  // would stay in the lambda object, which would then have to outlive the task.
  const auto coOpenPage = [](Ref<AssetBundleManager> manager) -> Task<Ref<SceneObject>> {
    const Ref<SceneObject> page = co_await manager->GetTemplate("table", "Page", {.forceBundleLoad = true});
    co_return Copy(page);
  };
  const auto page = bundles->StartTask(coOpenPage(bundles));
  EXPECT_TRUE(page.IsRunning());
  // The bundle counts as unloaded at once, while the load that began before still finishes with
  // its asset.
  bundles->UnloadBundle("TABLE");
  EXPECT_FALSE(bundles->IsBundleLoaded("table"));
  Frames(3);
  ASSERT_TRUE(page.Value());
  EXPECT_TRUE(page.Value()->Find("Child"));
}

TEST_F(AssetBundleManagerTest, WhoWaitsForSeveralGetsAlsoOneThatASweepHasTakenMeanwhile) {
  Offer({"quick", "slow"});
  silent.insert(UrlOf("slow"));
  const auto waiting = bundles->StartTask(bundles->WaitForBundles({"quick", "slow"}, {}));
  Frames(6);
  ASSERT_TRUE(bundles->IsBundleLoaded("quick"));
  // With nothing required, the sweep takes quick although somebody is waiting for it together with
  // slow. The wait may report success only when both are there, so quick has to be loaded again.
  bundles->UnloadUnusedBundles({});
  Frames(2);
  silent.clear();
  Frames(10);
  EXPECT_TRUE(waiting.Value());
}

TEST_F(AssetBundleManagerTest, TheSweepSparesWhatIsPersistentOrRequired) {
  Offer({"kept", "needed", "old"});
  bundles->StartBundleDownloadIfRequired("kept", {.persistent = true});
  bundles->StartBundleDownloadsIfRequired({"needed", "old"}, {});
  Frames(12);
  // Somebody else's wish doesn't end the first one's.
  bundles->LoadBundleIfRequired("kept");
  // The sweep compares names without regard to case. What it takes is only unloaded and stays in
  // the cache, as old shows.
  bundles->UnloadUnusedBundles({"NEEDED"});
  EXPECT_TRUE(bundles->IsBundleLoaded("kept") && bundles->IsBundleLoaded("needed"));
  EXPECT_FALSE(bundles->IsBundleLoaded("old"));
  EXPECT_TRUE(bundles->IsBundleCached("old"));
  // Persistence ends only when it is taken back explicitly, and from then on the sweep treats the
  // bundle like the others.
  bundles->SetBundleRefPersistence("kept", false);
  bundles->UnloadUnusedBundles({"needed"});
  EXPECT_FALSE(bundles->IsBundleLoaded("kept"));

  // This unloads as well as deletes, except for the built-in main, which doesn't come from the
  // cache.
  bundles->DeleteAllCachedBundles();
  EXPECT_FALSE(bundles->IsBundleLoaded("needed") || bundles->IsBundleCached("needed"));
  EXPECT_TRUE(bundles->IsBundleLoaded("main"));
}

TEST_F(AssetBundleManagerTest, EveryLoadEndsAndSaysWhatWasWrong) {
  Offer({"room"});
  bundles->LoadBundleIfRequired("room");
  Frames(4);
  // Each row lists every error event expected, in order, so an extra one fails too. A missing
  // asset and one of the wrong kind, like the text note, give different messages. The row for main
  // must stay last, because the check after the loop reads the last log line.
  const struct {
    const char *bundle, *path;
    AssetLoad how;
    std::vector<testing::Matcher<std::string>> errors;
  } cases[] = {
      {"room",
       "Missing",
       {},
       {HasSubstr("Bundle does not contain asset: bundle[room] bundleType[exported] "
                  "path[Assets/Bundles/room/Missing.prefab]")}},
      {"room", "note", {}, {HasSubstr("Unable to load asset: bundle[room]")}},
      {"room", "Missing", {.logMissingAssetError = false}, {}},
      {"unknown",
       "Page",
       {.forceBundleLoad = true},
       {HasSubstr("Unable to load bundle[unknown]"), HasSubstr("Attempt to load asset prior")}},
      {"unknown", "Page", {}, {HasSubstr("Attempt to load asset prior to bundle being loaded")}},
      {"main", "Missing", {}, {}},
  };
  for (const auto& each : cases) {
    errors.clear();
    const auto load = bundles->StartTask(bundles->GetTemplate(each.bundle, each.path, each.how));
    Frames(4);
    EXPECT_FALSE(load.IsRunning() || load.Value()) << each.bundle << each.path;
    EXPECT_THAT(errors, testing::ElementsAreArray(each.errors));
  }
  EXPECT_THAT(log.back(), HasSubstr("bundleType[resource] path[Bundles/main/Missing]"));
}

TEST_F(AssetBundleManagerTest, ProgressIsTheMeanOfWhatIsMissing) {
  Offer({"here", "far"});
  bundles->LoadBundleIfRequired("here");
  Frames(4);
  silent = {UrlOf("far")};
  std::vector<int> heard;
  const auto wait = bundles->StartTask(
      bundles->WaitForBundles({"here", "far"}, {}, 5, [&heard](int percent) { heard.push_back(percent); }));
  Frames(3);
  // Since here was loaded before the wait began, it is left out of the mean. If it counted, this
  // would be 50 and not 0.
  EXPECT_EQ(heard.back(), 0);
  silent.clear();
  Frames(3);
  EXPECT_TRUE(wait.Value());
  EXPECT_EQ(heard.back(), 100);
}

TEST_F(AssetBundleManagerTest, NamesFromTheNetworkLeadNowhereElse) {
  // Route and file together name the bundle. Parent and current folders, a leading slash, a
  // backslash, a query, percent signs and an empty name are all refused, whatever the type, before
  // any request is made.
  const struct {
    const char *route, *file;
  } cases[] = {{"../", "room.bundle"}, {"", "../../room.bundle"}, {"/", "room.bundle"},
               {"a/./", "b"},          {"", "..\\room"},          {"//evil.example/", "room"},
               {"", "room?key=value"}, {"", "%2e%2e/room"},       {"", ""}};
  for (const char* type : {"exported", "included"}) {
    for (const auto& each : cases) {
      AssetManifest manifest = Manifest({});
      manifest.bundles["evil"] = {.route = each.route, .file = each.file, .crc = "12", .type = type};
      bundles->UpdateAssetManifestFromCdn(manifest);
      EXPECT_FALSE(bundles->StartBundleDownloadIfRequired("evil", {})) << each.route << each.file;
    }
  }
  Frames(3);
  EXPECT_THAT(http.sent, IsEmpty());
}

TEST_F(AssetBundleManagerTest, AShippedBundleServesUntilTheNetworkHasANewerOne) {
  const std::string name = "_games/chips";
  The<DataFolders>().shipped.Write("assetbundles/" + name + ".bundle", Packed(name));
  network[UrlOf(name)] = WriteArchive({{"Assets/Bundles/" + name + "/note.txt", "I am newer"}});
  // The manifest that ships with the game already has the right crc for this bundle, so the first
  // update below changes nothing about where it comes from.
  AssetManifest manifest =
      AssetManifest::Read(The<Resources>().Text("Bundles/AssetManifest-Android").value_or(""));
  manifest.rootUrl = ROOT;
  const auto note = [&] {
    const auto text = bundles->StartTask(
        bundles->GetAssetFromBundle<TextAsset>("_games/Chips", "note", {.forceBundleLoad = true}));
    Frames(6);
    // Unloading after each read forces the next call to choose its source afresh. Otherwise the
    // copy in memory would answer and the later checks would prove nothing.
    bundles->UnloadBundle(name);
    return text.Value() ? text.Value()->text : "";
  };
  EXPECT_EQ(note(), "I am " + name) << "without any network";
  bundles->UpdateAssetManifestFromCdn(manifest);
  EXPECT_TRUE(bundles->IsBundleCached(name));
  EXPECT_EQ(note(), "I am " + name);
  EXPECT_THAT(http.sent, IsEmpty());

  // A different crc is all that makes the shipped copy outdated. The manager then turns to the
  // network, whose text is the newer one.
  manifest.bundles[name].crc = HashOf("newer");
  bundles->UpdateAssetManifestFromCdn(manifest);
  EXPECT_FALSE(bundles->IsBundleCached(name));
  EXPECT_EQ(note(), "I am newer");
}

TEST_F(AssetBundleManagerTest, TheOldVersionServesUntilItIsUnloadedWhileTheNewOneIsFetched) {
  for (const bool isUnloaded : {false, true}) {
    const std::string name = isUnloaded ? "lobby" : "room";
    SCOPED_TRACE(name);
    Offer({name});
    bundles->LoadBundleIfRequired(name);
    Frames(4);
    AssetManifest release = Manifest({name});
    // File name and URL stay the same, and only the crc tells the versions apart.
    release.bundles[name].crc = HashOf("newer");
    bundles->UpdateAssetManifestFromCdn(release);
    network[UrlOf(name)] = WriteArchive({{"Assets/Bundles/" + name + "/note.txt", "I am newer"}});
    silent = {UrlOf(name)};

    const auto card = bundles->StartTask(bundles->WaitForBundle(name, {.loadAfterDownload = false}));
    Frames(3);
    if (isUnloaded) bundles->UnloadBundle(name);
    // If the old version is still loaded, this is served from it at once. If it was unloaded, the
    // page has to wait for the download that card has already started.
    const auto page =
        bundles->StartTask(bundles->GetAssetFromBundle<TextAsset>(name, "note", {.forceBundleLoad = true}));
    Frames(3);
    EXPECT_TRUE(card.IsRunning());
    EXPECT_EQ(page.IsRunning(), isUnloaded);
    silent.clear();
    Frames(4);
    EXPECT_TRUE(card.Value());
    ASSERT_TRUE(page.Value());
    EXPECT_EQ(page.Value()->text, isUnloaded ? "I am newer" : "I am " + name);
  }
  // Two rounds with two versions each make four requests, so the page's request never caused one
  // of its own.
  EXPECT_EQ(http.sent.size(), 4u);
}

TEST_F(AssetBundleManagerTest, OneThatOnlyANewerApplicationHasComesFromTheNetwork) {
  AssetManifest manifest = Manifest({"new"});
  // The type says the bundle ships with the application, but there is no such file in the shipped
  // folder, so the manager falls back to a download.
  manifest.bundles["new"].type = "included";
  bundles->UpdateAssetManifestFromCdn(manifest);
  EXPECT_FALSE(bundles->IsBundleCached("new"));
  EXPECT_TRUE(bundles->StartBundleDownloadIfRequired("new", {}));
  Frames(3);
  EXPECT_EQ(http.sent.size(), 1u);
}

TEST(AssetManifestTest, WhatIsNoManifestIsEmptyAndToldOnce) {
  World world;
  const LoggedLines log;
  for (const char* text : {"", "<html>Please log in</html>", "[]", "null", R"({"Bundles": 5})",
                           R"({"Bundles": {"main": "resource"}})"}) {
    EXPECT_TRUE(AssetManifest::Read(text).bundles.empty()) << text;
    AssetManifest::Read(text);
  }
  // Six texts are read twice each, and each is logged only the first time.
  EXPECT_EQ(log.size(), 6);
}

TEST(AssetManifestTest, ANewerOneReplacesWhatItNames) {
  World world;
  const LoggedLines log;
  AssetManifest manifest = AssetManifest::Read(R"({
    "Meta": {"_Date": "monday", "_Hash": "1"},
    "Bundles": {"main": {"Type": "resource"}, "chips": {"Type": "exported", "Route": "a/", "File": "chips"},
                "cards": {"Type": "exported", "File": "cards"}}})");
  // Merging goes entry by entry. A built-in bundle keeps its type, and chips is replaced as a
  // whole, so its old route a/ is gone. The cards entry without a file is dropped with a log line
  // and the old file stays. The missing date leaves monday in place.
  manifest.UpdateAssetManifest(AssetManifest::Read(R"({
    "rootUrl": "https://cdn.example/", "Meta": {"_Hash": "2"}, "Configs": {"EN": {"File": "en.xml"}},
    "Bundles": {"chips": {"Type": "Exported", "File": "chips2"}, "main": {"Type": "exported", "File": "main"},
                "cards": {"Type": "exported", "Route": "b/"}}})"));
  EXPECT_EQ(manifest.rootUrl, "https://cdn.example/");
  EXPECT_EQ(manifest.meta.date, "monday");
  EXPECT_EQ(manifest.meta.hash, "2");
  EXPECT_EQ(manifest.bundles["main"].type, "resource");
  EXPECT_EQ(manifest.bundles["chips"].route + manifest.bundles["chips"].file, "chips2");
  EXPECT_EQ(manifest.bundles["cards"].file, "cards");
  EXPECT_EQ(manifest.configs["EN"].file, "en.xml");
  EXPECT_THAT(log, ElementsAre(HasSubstr("Bundles.cards.File: is missing")));
}

/// The real content, from a real server over the real network.
TEST(AssetBundlesFromTheServerTest, ABundleIsDownloadedOnceAndThenComesOutOfTheCache) {
  // The folder lives outside the loop, so the second round finds what the first one cached. World,
  // manager and key-value store are new in each round, and nothing else is carried over.
  const TemporaryFolder folder;
  const std::filesystem::path content = DataFolders::OfThisRun().shipped.Root() / "../../content/network";
  TestServer server(content);
  server.Start();
  const std::string manifestText = *ReadFile(content / "AssetManifest-Android.json", 1 << 20);

  for (const bool online : {true, false}) {
    if (!online) server.Stop();
    World world;
    const LoggedLines log;
    CurlHttp& http = static_cast<CurlHttp&>(world.Provide<HttpClient>(std::make_unique<CurlHttp>()));
    world.Provide<KeyValueStore>(std::make_unique<MemoryKeyValueStore>());
    world.Provide(std::make_unique<BundleCache>(folder / "cache"));
    // Transfers and loads move on only when they are polled, so both are tied to the input phase
    // of each frame.
    world.At(Phase::Input, [&http] { http.Poll(); });
    world.At(Phase::Input, [&loads = world.The<LoadQueue>()] { loads.PumpLoads(); });
    OpenShippedContent();
    NewObject("Managers");
    const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
    // The built-in one is as good as the network's own.
    AssetManifest manifest = online ? AssetManifest::Read(manifestText) : AssetManifest();
    // The cache goes by URL as well as hash, so the second round needs the same address although
    // the server has stopped.
    manifest.rootUrl = server.Address() + "/content/";
    bundles->UpdateAssetManifestFromCdn(manifest);

    const std::vector<std::string> empty = {"_games/dailybonus", "_stores/defaultvending",
                                            "_menus/_games/singledeck"};
    const auto wait = bundles->StartTask(bundles->WaitForBundles(empty));
    const auto clip = bundles->StartTask(bundles->GetAssetFromBundle<SoundClip>(
        "_games/slotsgeneric", "audio/SFX_thld_chipwin_small", {.forceBundleLoad = true}));
    while (wait.IsRunning() || clip.IsRunning()) {
      // Gives the transfer some real time in each round. Frames alone would run game time far
      // ahead of the server, and a wait that ends after a minute of game time could be over before
      // the answer came.
      http.Wait(0.01f);
      world.Frame(1 / 60.f);
    }
    EXPECT_TRUE(wait.Value()) << online;
    ASSERT_TRUE(clip.Value()) << online;
    EXPECT_GT(clip.Value()->seconds, 0);
    EXPECT_THAT(log, IsEmpty());
  }
}

}  // namespace
}  // namespace Velmora
