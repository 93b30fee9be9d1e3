#include "tests/support/GameTest.h"

#include <cstdlib>
#include <fmt/format.h>

#include "engine/assets/BundleCache.h"
#include "engine/assets/LoadQueue.h"
#include "engine/device/AdMediation.h"
#include "engine/device/AdvertisingId.h"
#include "engine/device/Browser.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/value/Random.h"
#include "engine/value/Text.h"
#include "engine/world/Log.h"
#include "game/ShippedContent.h"
#include "game/choreography/EventTriggerLocation.h"
#include "game/events/EventManager.h"
#include "game/framework/config/ConfigManager.h"
#include "game/platform/orvane/sdk/OrvaneBridge.h"
#include "game/popups/PopupExperience.h"
#include "game/rewards/dialogs/RewardNotices.h"
#include "game/social/LoginReminder.h"
#include "game/store/ProductDialog.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/loading/ViewTransition.h"
#include "tests/support/DeviceZone.h"
#include "tests/support/GameTestDevice.h"
#include "tests/support/SoundDiary.h"
#include "tests/support/SourceFolder.h"
#include "testserver/Player.h"
#include "testserver/areas/account/Levels.h"

namespace Velmora {
namespace {

/// Made before any test runs: none depends on what the developer's computer is set to.
const struct Surroundings {
  Surroundings() {
    DeviceZone::Set();
    // The star makes HTTP clients that heed no_proxy go straight to each address, past a proxy;
    // the last argument overwrites what is set already.
    setenv("no_proxy", "*", true);
    unsetenv("SDL_VIDEODRIVER");
  }
} surroundings;

/// Noon on the first of January 2026, UTC.
constexpr std::int64_t FIRST_TICKS = 639'028'656'000'000'000;

/// Content that is missing or wrongly put together is mostly an error. These are the warnings about it, and
/// those that no orderly game gives; they count as errors too.
constexpr std::string_view CONTENT_WARNINGS[] = {"invalid id",
                                                 "was not started",
                                                 "animation state",
                                                 "Can't play",
                                                 "status 404",
                                                 "nor a shipped page",
                                                 "check the prefab",
                                                 "could not find Tag",
                                                 "same as any buttons",
                                                 "delegates and target object",
                                                 "WITHOUT a box collider",
                                                 "no Renderer components",
                                                 "non-TextMesh",
                                                 "No url or callback link",
                                                 "A colour has six digits",
                                                 "configuration info not found",
                                                 "TMX layer"};

struct GameListener : Owner {};

bool IsAboutContent(std::string_view warning) {
  return std::ranges::any_of(CONTENT_WARNINGS, [&](auto part) { return warning.find(part) != warning.npos; });
}

/// At a moment of play, and not when a card calls it.
bool ComesUnasked(const Json& popup) {
  // One known place in one config is enough; names that EventTriggerLocation doesn't have are
  // passed over.
  for (const Json& settings : popup["ViewSettings"].Items()) {
    for (const Json& config : settings["LocationConfigs"].Items()) {
      for (const Json& place : config["Locations"].Items())
        if (FromName<EventTriggerLocation>(place.Text())) return true;
    }
  }
  return false;
}

// Needs the world's KeyValueStore. The popups lie in two places: directly in the area, and in its
// segments, each with an "Experiences" list of its own.
void SwitchOffPopups() {
  const std::filesystem::path file = BuildFolder() / "content/network/liteconfig/1/EventBlockersConfig.json";
  const Json area = Json::Parse(ReadFile(file, 1 << 20).value());
  const auto switchOff = [](const Json& popups) {
    for (const Json& popup : popups["Experiences"].Items())
      if (ComesUnasked(popup))
        The<KeyValueStore>().SetInteger(PopupExperience::DontShowAgainKey(popup["Id"].Text()), 1);
  };
  switchOff(area);
  std::ranges::for_each(area["SegmentedExperiences"].Items(), switchOff);
}

void PointAt(const std::string& serverAddress) {
  PlayerConfigModel& config = World::Get().Provide(std::make_unique<PlayerConfigModel>());
  config.SetEndpoint(serverAddress);
  config.enviroment = "LOCAL";
  config.isProd = false;
  config.services.identityPoolId = "local:stand-in";
  config.services.recordStreamId = "records";
  config.services.supportPlatformId = "stand-in";
  config.services.ipEchoAddress = serverAddress + "/ip";
}

}  // namespace

// The server gets a function and not a moment, so it sees the time move along with
// device->seconds.
GameTest::GameTest()
    : server(BuildFolder() / "content/network", {.now = [this] { return Now(); }}),
      device(std::make_unique<Device>()) {}

GameTest::~GameTest() = default;

DateTime GameTest::Now() const {
  // A tick is 100 nanoseconds, so 90 seconds add 900,000,000.
  return DateTime(FIRST_TICKS + std::int64_t(device->seconds * 1e7), DateTime::Zone::Utc);
}

void GameTest::TearDown() {
  // Comes first, so that errors logged while the world closes are judged too.
  Quit();
  const auto isIn = [](const std::string& part, const std::string& error) {
    return error.find(part) != error.npos;
  };
  std::set<std::string> unexpected;
  for (const std::string& error : device->errors) {
    if (std::ranges::none_of(device->allowedErrors, [&](auto& part) { return isIn(part, error); }))
      unexpected.insert(error);
  }
  for (const std::string& error : unexpected) ADD_FAILURE() << "The game logged an error: " << error;
  for (const std::string& part : device->expectedErrors) {
    // A test that has failed may have stopped before the error was due, so nothing more is asked
    // of it. A failure added here counts as well: of several missing parts just the first is
    // reported.
    if (!HasFailure() && std::ranges::none_of(device->errors, [&](auto& error) { return isIn(part, error); }))
      ADD_FAILURE() << "The game logged no error with " << Quoted(part);
  }
}

void GameTest::ComeNearLevel(int level) {
  // One short of what the level takes, so one more point reaches it.
  server.WithPlayer([=](auto& player) { player.experience = ServerSide::ExperienceAt(level) - 1; });
}

void GameTest::ExpectError(std::string part) {
  // An expected error must be allowed as well, or TearDown would report it as unexpected. The part
  // is copied here and moved only afterwards.
  AllowError(part);
  device->expectedErrors.push_back(std::move(part));
}

void GameTest::AllowError(std::string part) { device->allowedErrors.push_back(std::move(part)); }

const SoundDiary& GameTest::Heard() const {
  static const SoundDiary NOTHING;
  // A test may have brought another kind of Speaker; then the cast gives null and the diary is an
  // empty one, static so that the reference stays valid.
  const auto* diary = dynamic_cast<const SoundDiary*>(&The<Speaker>());
  return diary ? *diary : NOTHING;
}

Owner& GameTest::Listener() { return The<GameListener>(); }

void GameTest::Start(Newcomer player, Place place) {
  Launch(std::move(player));
  UntilStarted(place);
}

void GameTest::Restart(Place place) {
  Relaunch();
  UntilStarted(place);
}

void GameTest::Launch(Newcomer player) {
  server.Welcome(std::move(player));
  Relaunch();
}

// The order matters: Quit saves the settings that ProvideDevice hands to the new world, the log is
// heard before the other steps can complain, and SpareThePlayer writes to the store that
// ProvideDevice has brought.
void GameTest::Relaunch() {
  Quit();
  device->world = std::make_unique<World>();
  ListenToLog();
  ProvideDevice(*device->world);
  PointAt(server.Address());
  SpareThePlayer();
  OpenShippedContent();

  device->hasStarted = false;
  // Subscribed before the scene loads, or the event could pass unheard.
  EventManager::AppInitComplete.AddListener(Listener(), [this] { device->hasStarted = true; });
  if (beforeFirstScene) beforeFirstScene();
  // A test may have brought a speaker of its own.
  if (!device->world->Has<Speaker>()) device->world->Provide<Speaker>(std::make_unique<SoundDiary>());
  Orvane::OrvaneBridgeAndroidInitializer::Init();
  The<Scene>().Load(The<TemplateLibrary>().Template("scenes/first"));
}

void GameTest::ListenToLog() {
  The<LogSink>().write = [this](LogKind kind, std::string_view text) {
    if (std::getenv("VELMORA_LOG")) fmt::print("{:8.2f} {}\n", device->seconds, Trim(text));
    if (kind == LogKind::Line) return;
    // A warning with "status 404" thus ends among the errors, and one that has none of the listed
    // parts among the warnings, which TearDown doesn't look at.
    const bool isHarmless = kind == LogKind::Warning && !IsAboutContent(text);
    (isHarmless ? device->warnings : device->errors).emplace_back(Trim(text));
  };
}

void GameTest::ProvideDevice(World& world) {
  world.deviceClock = [this] { return Now().Ticks(); };
  world.clock.deviceTicks = Now().Ticks();
  // The same seed at each launch, so that chance doesn't differ from run to run.
  world.Provide(std::make_unique<Random>(1));
  world.Provide(
      std::make_unique<DataFolders>(DataFolders::OfThisRun().shipped, DataFolder(device->folder.path)));
  // Filled with what Quit kept from the launch before, so a relaunch finds the player's settings
  // again.
  world.Provide<KeyValueStore>(std::make_unique<MemoryKeyValueStore>(device->settings));
  world.Provide<ProtectedStore>(std::make_unique<MemoryProtectedStore>(device->secrets));
  world.Provide(std::make_unique<Gpu>(device->size.width, device->size.height));
  world.Provide<Browser>(std::make_unique<NoBrowser>());
  world.Provide<AdvertisingIdSource>(std::make_unique<NoAdvertisingId>());
  world.Provide(std::make_unique<BundleCache>(device->folder / "bundles"));
  HttpClient& http = world.Provide<HttpClient>(MakeNetwork());
  world.At(Phase::Input, [&http] { http.Poll(); });
  LoadQueue& loads = world.Provide(std::make_unique<LoadQueue>(0));
  world.At(Phase::Input, [&loads] { loads.PumpLoads(); });
}

void GameTest::SpareThePlayer() const {
  if (!hasAds) The<AdMediation>();  // the null form, before the stand-in can take its place
  The<StoreBlocker>().isShown = !hasStoreBlocker;
  if (!hasLoginReminder) {
    // With three days in the list the count becomes 3, as if each reminder had been given.
    The<KeyValueStore>().SetInteger(LoginReminder::COUNT_KEY,
                                    std::size(LoginReminder::FACEBOOK_CONNECT_REMIND_DAYS));
  }
  if (hasPopups) return;
  The<KeyValueStore>().SetInteger(RewardEducationDialog::SEEN_KEY, 1);
  SwitchOffPopups();
}

void GameTest::Quit() {
  // There is no world yet at the first launch, nor in the TearDown of a test that launched
  // nothing.
  if (!device->world) return;
  // Closed before the stores are read, so what the game saves on closing is kept. The casts are
  // unchecked and rely on the memory stores from ProvideDevice.
  device->world->Close();
  device->settings = static_cast<MemoryKeyValueStore&>(The<KeyValueStore>());
  device->secrets = static_cast<MemoryProtectedStore&>(The<ProtectedStore>());
  device->screen.reset();
  device->world.reset();
}

void GameTest::UntilStarted(Place place) {
  // The conditions give an empty text once they are met, and otherwise say what is in the way.
  Await([&] { return device->hasStarted ? "" : "The start-up does not end"; }, place);
  const auto obstacle = []() -> std::string {
    for (const Ref<SceneObject>& root : The<Scene>().Roots()) {
      for (const Ref<ViewTransition>& transition : root->AllBelow<ViewTransition>()) {
        if (transition->GetState() != ViewTransition::State::IDLE) return "The loading screen stays";
      }
      const Ref<MainController> pages = root->FirstBelow<MainController>();
      if (pages && pages->IsTransitioning()) return "The first page does not come";
    }
    return {};
  };
  // The event alone isn't enough: the loading screen may still be leaving or the first page still
  // moving in.
  Await(obstacle, place);
}

void GameTest::Leave(double seconds) {
  The<Scene>().FocusApplication(false);
  The<Scene>().PauseApplication(true);
  // Now() is computed from these seconds, so they must grow before deviceTicks is set. skippedTime
  // tells the world's clock of the gap, for which no frames are played.
  device->seconds += seconds;
  device->world->clock.skippedTime += seconds;
  device->world->clock.deviceTicks = Now().Ticks();
  The<Scene>().PauseApplication(false);
  The<Scene>().FocusApplication(true);
  Frames();
}

void GameTest::Resize(int width, int height) {
  ResizeScreen(width, height);
  if (device->world) Frames(2);
}

void GameTest::ResizeScreen(int width, int height) {
  // Kept even without a world, as the next launch makes its Gpu this size.
  device->size = {width, height};
  if (device->world) The<Gpu>().Resize(width, height);
  if (device->screen) device->screen->Resize(width, height);
}

}  // namespace Velmora
