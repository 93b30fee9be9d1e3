#include "tests/support/GameTest.h"

#include <cstdio>
#include <cstdlib>
#include <fmt/format.h>
#include <fstream>
#include <ranges>

#include "engine/assets/BundleCache.h"
#include "engine/assets/LoadQueue.h"
#include "engine/assets/PictureFile.h"
#include "engine/device/AdMediation.h"
#include "engine/device/AdvertisingId.h"
#include "engine/device/Browser.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Gpu.h"
#include "engine/input/Touches.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/tasks/Tasks.h"
#include "engine/value/Random.h"
#include "engine/value/Text.h"
#include "engine/value/Url.h"
#include "engine/world/Log.h"
#include "game/ShippedContent.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/ConfigManager.h"
#include "game/framework/storage/PersistentLocalPrefsManager.h"
#include "game/lobby/HomeView.h"
#include "game/platform/orvane/sdk/OrvaneBridge.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/popups/PopupExperience.h"
#include "game/social/LoginReminder.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "game/views/loading/ViewTransition.h"
#include "tests/support/Screen.h"
#include "tests/support/SourceFolder.h"
#include "tests/support/TemporaryFolder.h"

namespace Velmora {
namespace {

constexpr float FRAME_SECONDS = 1.f / FRAMES_PER_SECOND;
/// Noon on the first of January 2026, UTC.
constexpr std::int64_t FIRST_TICKS = 639'028'656'000'000'000;
constexpr double ANSWER_SECONDS = 0.05;
/// What moves no more pixels than this in a frame stands still for a finger.
constexpr float STILL_PIXELS = 1;
/// A press takes a button so long to notice.
constexpr int PRESS_FRAMES = 3;
constexpr std::size_t REQUESTS_TOLD = 8;

/// Content that is missing or wrongly put together is mostly an error. These are the warnings about it, and
/// they count as errors too.
constexpr std::string_view CONTENT_WARNINGS[] = {"animation state",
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

struct Exchange {
  std::string path, body, outcome;
};

struct GameListener : Owner {};

std::string Quoted(std::string_view text) { return fmt::format("\"{}\"", text); }

bool IsAboutContent(std::string_view warning) {
  return std::ranges::any_of(CONTENT_WARNINGS, [&](auto part) { return warning.find(part) != warning.npos; });
}

std::string TestName() {
  const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
  return Replace(fmt::format("{}.{}", test.test_suite_name(), test.name()), "/", "-");
}

}  // namespace

/// What outlasts one run of the game.
struct GameTest::Device {
  Device() {
    if (const char* size = std::getenv("VELMORA_SCREEN")) std::sscanf(size, "%dx%d", &width, &height);
  }

  int width = 1280, height = 720;
  TemporaryFolder folder;
  MemoryKeyValueStore settings;
  MemoryProtectedStore secrets;
  double seconds = 0;
  std::vector<Exchange> exchanges;
  std::vector<std::string> errors, warnings, expectedErrors, allowedErrors;

  std::unique_ptr<World> world;
  bool hasStarted = false;
  /// Opened for the first picture; the game itself draws on nothing.
  std::unique_ptr<Gpu> screen;
};

/// Calls the server in place of a socket, so that every answer comes in the same frame in every run.
class GameTest::Network : public HttpClient {
 public:
  explicit Network(GameTest& test) : test(test) {}

  HttpCall Send(HttpRequest request, HttpDone done) override {
    if (test.beforeRequest) test.beforeRequest(request);
    TestServer::Reply reply{{.error = "There is no connection"}};
    if (!test.isOffline && request.url.starts_with(test.server.Address() + "/"))
      reply = test.server.Answer(request);
    if (request.timeLimitSeconds > 0 && reply.delaySeconds > request.timeLimitSeconds)
      reply = {{.error = "The time is up"}, request.timeLimitSeconds};

    const HttpAnswer& answer = reply.answer;
    test.device->exchanges.push_back({UrlParts::Parse(request.url).value_or(UrlParts()).path, request.body,
                                      answer ? "OK" : answer.error + " " + answer.body});
    const auto state = std::make_shared<HttpCall::State>();
    state->done = std::move(done);
    calls.push_back(
        {test.device->seconds + ANSWER_SECONDS + reply.delaySeconds, state, std::move(reply.answer)});
    return HttpCall(state);
  }

  void Poll() override {
    for (Call& call : std::exchange(calls, {})) {
      if (!call.state->running) continue;
      if (call.dueSeconds > test.device->seconds) {
        calls.push_back(std::move(call));
      } else {
        call.state->Tell(std::move(call.answer));
      }
    }
  }

  Reachability Reach() const override { return test.isOffline ? Reachability::None : Reachability::Local; }

 private:
  struct Call {
    double dueSeconds;
    std::shared_ptr<HttpCall::State> state;
    HttpAnswer answer;
  };
  GameTest& test;
  std::vector<Call> calls;
};

GameTest::GameTest()
    : server(BuildFolder() / "content/network", {.now = [this] { return Now(); }}),
      device(std::make_unique<Device>()) {}

GameTest::~GameTest() = default;

DateTime GameTest::Now() const {
  return DateTime(FIRST_TICKS + std::int64_t(device->seconds * 1e7), DateTime::Zone::Utc);
}

void GameTest::TearDown() {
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
    if (!HasFailure() && std::ranges::none_of(device->errors, [&](auto& error) { return isIn(part, error); }))
      ADD_FAILURE() << "The game logged no error with " << Quoted(part);
  }
}

void GameTest::ExpectError(std::string part) {
  AllowError(part);
  device->expectedErrors.push_back(std::move(part));
}

void GameTest::AllowError(std::string part) { device->allowedErrors.push_back(std::move(part)); }

Owner& GameTest::Listener() { return The<GameListener>(); }

// ---- The application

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

void GameTest::Relaunch() {
  Quit();
  World& world = *(device->world = std::make_unique<World>());
  world.The<LogSink>().write = [this](LogKind kind, std::string_view text) {
    if (std::getenv("VELMORA_LOG")) fmt::print("{:8.2f} {}\n", device->seconds, Trim(text));
    if (kind == LogKind::Line) return;
    const bool isHarmless = kind == LogKind::Warning && !IsAboutContent(text);
    (isHarmless ? device->warnings : device->errors).emplace_back(Trim(text));
  };
  world.deviceClock = [this] { return Now().Ticks(); };
  world.clock.deviceTicks = Now().Ticks();
  world.Provide(std::make_unique<Random>(1));
  world.Provide(
      std::make_unique<DataFolders>(DataFolders::OfThisRun().shipped, DataFolder(device->folder.path)));
  world.Provide<KeyValueStore>(std::make_unique<MemoryKeyValueStore>(device->settings));
  if (!hasAds) The<AdMediation>();
  The<StoreBlocker>().isShown = !hasStoreBlocker;
  if (!hasLoginReminder) {
    The<KeyValueStore>().SetInteger(PersistentLocalPrefsManager::FACEBOOK_CONNECT_BLOCKER_SHOWN_COUNT,
                                    std::size(LoginReminder::FACEBOOK_CONNECT_REMIND_DAYS));
  }
  for (const char* popup : {"tip", "starter", "thanks"}) {
    if (!hasPopups) The<KeyValueStore>().SetInteger(PopupExperience::DontShowAgainKey(popup), 1);
  }
  world.Provide<ProtectedStore>(std::make_unique<MemoryProtectedStore>(device->secrets));
  world.Provide(std::make_unique<Gpu>(device->width, device->height));
  world.Provide<Browser>(std::make_unique<NoBrowser>());
  world.Provide<AdvertisingIdSource>(std::make_unique<NoAdvertisingId>());
  world.Provide(std::make_unique<BundleCache>(device->folder / "bundles"));
  HttpClient& http = world.Provide<HttpClient>(std::make_unique<Network>(*this));
  world.At(Phase::Input, [&http] { http.Poll(); });
  LoadQueue& loads = world.Provide(std::make_unique<LoadQueue>(0));
  world.At(Phase::Input, [&loads] { loads.PumpLoads(); });
  PlayerConfigModel& config = world.Provide(std::make_unique<PlayerConfigModel>());
  config.SetEndpoint(server.Address());
  config.enviroment = "LOCAL";
  config.isProd = false;
  config.services.identityPoolId = "local:stand-in";
  config.services.recordStreamId = "records";
  config.services.supportPlatformId = "stand-in";
  config.services.ipEchoAddress = server.Address() + "/ip";
  OpenShippedContent();

  device->hasStarted = false;
  EventManager::AppInitComplete.AddListener(Listener(), [this] { device->hasStarted = true; });
  if (beforeFirstScene) beforeFirstScene();
  Orvane::OrvaneBridgeAndroidInitializer::Init();
  world.The<Scene>().Load(world.The<TemplateLibrary>().Template("scenes/first"));
}

void GameTest::Quit() {
  if (!device->world) return;
  device->world->Close();
  device->settings = static_cast<MemoryKeyValueStore&>(The<KeyValueStore>());
  device->secrets = static_cast<MemoryProtectedStore&>(The<ProtectedStore>());
  device->screen.reset();
  device->world.reset();
}

void GameTest::UntilStarted(Place place) {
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
  Await(obstacle, place);
}

void GameTest::Leave(double seconds) {
  The<Scene>().FocusApplication(false);
  The<Scene>().PauseApplication(true);
  device->seconds += seconds;
  device->world->clock.skippedTime += seconds;
  device->world->clock.deviceTicks = Now().Ticks();
  The<Scene>().PauseApplication(false);
  The<Scene>().FocusApplication(true);
  Frames();
}

void GameTest::Resize(int width, int height) {
  device->width = width;
  device->height = height;
  if (!device->world) return;
  The<Gpu>().Resize(width, height);
  if (device->screen) device->screen->Resize(width, height);
  Frames(2);
}

// ---- What the player does

void GameTest::Tap(std::string_view nameOrText, Place place) {
  TapOn([&] { return Targets(nameOrText); }, nameOrText, place);
}

void GameTest::Tap(Ref<SceneObject> target, Place place) {
  TapOn([&] { return target ? std::vector{Screen::TouchedBy(target)} : std::vector<Ref<SceneObject>>(); },
        target ? target->name : "none", place);
}

std::vector<Ref<SceneObject>> GameTest::Targets(std::string_view nameOrText) const {
  std::vector<Ref<SceneObject>> targets = All(nameOrText);
  for (const auto& [object, text] : Screen::Texts()) {
    if (EqualIgnoringCase(text, nameOrText)) targets.push_back(object);
  }
  for (Ref<SceneObject>& target : targets) target = Screen::TouchedBy(target);
  // A title may say what a button says.
  const auto isWidget = [](const Ref<SceneObject>& target) { return bool(target->Get<GuiWidgetBase>()); };
  if (std::ranges::any_of(targets, isWidget)) std::erase_if(targets, std::not_fn(isWidget));
  return targets;
}

void GameTest::TapOn(const std::function<std::vector<Ref<SceneObject>>()>& candidates, std::string_view what,
                     Place place) {
  Vector2 aimedAt(-1000, -1000);
  const auto obstacle = [&]() -> std::string {
    std::string obstacles;
    for (const Ref<SceneObject>& target : candidates()) {
      const std::string path = target->Path(), inTheWay = Screen::ObstacleTo(target);
      if (!inTheWay.empty()) {
        obstacles += fmt::format("{} {}\n", path, inTheWay);
        continue;
      }
      const Vector2 point = PointOf(target), moved = point - std::exchange(aimedAt, point);
      if (std::hypot(moved.x, moved.y) > STILL_PIXELS) return path + " does not stand still";
      return Press(target) ? "" : path + " does not take the press";
    }
    return obstacles.empty() ? "There is nothing to tap that is called " + Quoted(what) : obstacles;
  };
  Await(obstacle, place);
}

/// A button may be deaf for a moment, as after its last press.
bool GameTest::Press(Ref<SceneObject> target) {
  const Ref<BaseButton> button = target->Get<BaseButton>();
  The<Touches>().Press(PointOf(target));
  Frames(PRESS_FRAMES);
  const bool isTaken = !button || button->CurrentState() == BaseButton::ButtonStateEnum::Down;
  isTaken ? The<Touches>().Release() : The<Touches>().Cancel();
  Frames(2);
  return isTaken;
}

bool GameTest::CanTap(std::string_view nameOrText) const {
  return std::ranges::any_of(Targets(nameOrText),
                             [](auto target) { return Screen::ObstacleTo(target).empty(); });
}

void GameTest::TapAt(Vector2 point) {
  The<Touches>().Press(point);
  Frames(PRESS_FRAMES);
  The<Touches>().Release();
  Frames(2);
}

void GameTest::Drag(std::string_view name, Vector2 way, float seconds, Place place) {
  const Vector2 from = PointOf(Find(name, place));
  Drag(from, from + way, seconds);
}

void GameTest::Drag(Vector2 from, Vector2 to, float seconds) {
  The<Touches>().Press(from);
  Frames();
  const int steps = std::max(1, int(seconds * FRAMES_PER_SECOND));
  for (int step = 1; step <= steps; ++step) {
    The<Touches>().Move(from + (to - from) * (float(step) / steps));
    Frames();
  }
  The<Touches>().Release();
  Frames(2);
}

void GameTest::Download(std::string_view card, Place place) {
  Tap(card, place);
  Until([&] { return Contains(TextOf(card, place), "READY TO PLAY"); }, place);
}

void GameTest::Back() {
  The<Touches>().ReleaseKey(Key::Back);
  Frames(2);
}

void GameTest::Type(std::string_view text) {
  The<Touches>().Type(text);
  Frames(2);
}

// ---- What he waits for

Ref<SceneObject> GameTest::Find(std::string_view name, Place place) {
  Await([&] { return Has(name) ? "" : "There is no object " + Quoted(name); }, place);
  return All(name).front();
}

void GameTest::Sees(std::string_view text, Place place) {
  Await([&] { return Shows(text) ? "" : "No text on the screen says " + Quoted(text); }, place);
}

void GameTest::UntilGone(std::string_view nameOrText, Place place) {
  Await([&] { return Has(nameOrText) || Shows(nameOrText) ? Quoted(nameOrText) + " stays" : ""; }, place);
}

void GameTest::Until(const std::function<bool()>& condition, Place place) {
  Await([&] { return condition() ? "" : "The condition does not come true"; }, place);
}

void GameTest::Await(const std::function<std::string()>& obstacle, Place place) {
  const double end = device->seconds + patienceSeconds;
  for (std::string inTheWay = obstacle(); !inTheWay.empty(); inTheWay = obstacle()) {
    if (device->seconds < end) {
      Frames();
      continue;
    }
    const std::string told =
        fmt::format("After {} seconds: {}\n{}", patienceSeconds, Trim(inTheWay), Report());
    ADD_FAILURE_AT(place.file_name(), int(place.line())) << told;
    throw testing::AssertionException({testing::TestPartResult::kFatalFailure, place.file_name(), 0, ""});
  }
}

Decimal GameTest::SettledChips(Place place) {
  const Ref<RollUpRichTextField> meter = ViewManager::GetInstance()->GetMainView()->chipsRollUp;
  Until([&] { return !meter->IsThereClaimsToBeHandled(); }, place);
  const testing::ScopedTrace trace(place.file_name(), int(place.line()), "at rest");
  const Decimal chips = server.Chips();
  EXPECT_EQ(PlayerProgressManager::GetInstance()->CreditsBalance(), chips);
  EXPECT_EQ(meter->DisplayedValue().ToInt64(), chips.ToInt64());
  return chips;
}

Ref<SceneObject> GameTest::TemplateOf(std::string bundle, std::string path, Place place) {
  return Finish(AssetBundleManager::GetInstance()->GetTemplate(std::move(bundle), std::move(path),
                                                               {.forceBundleLoad = true}),
                place);
}

void GameTest::Seconds(double seconds) { Frames(int(std::lround(seconds * FRAMES_PER_SECOND))); }

void GameTest::Frames(int count) {
  for (int i = 0; i < count; ++i) {
    device->seconds += FRAME_SECONDS;
    device->world->Frame(FRAME_SECONDS);
  }
}

// ---- What is so just now

std::vector<Ref<SceneObject>> GameTest::All(std::string_view name) const { return Screen::Named(name); }

bool GameTest::Shows(std::string_view text) const {
  return std::ranges::any_of(Screen::Texts(),
                             [&](auto& shown) { return shown.text.find(text) != text.npos; });
}

std::string GameTest::TextOf(std::string_view name, Place place) {
  std::vector<std::string> texts;
  for (const Screen::ShownText& shown : Screen::Texts(Find(name, place))) texts.push_back(shown.text);
  return Join(texts, " | ");
}

Vector2 GameTest::PointOf(Ref<SceneObject> object) const { return Screen::PointOf(object); }

std::vector<Json> GameTest::Sent(std::string_view pathEnd) const {
  std::vector<Json> bodies;
  for (const Exchange& exchange : device->exchanges) {
    if (exchange.path.ends_with(pathEnd)) bodies.push_back(Json::ParseOrNone(exchange.body));
  }
  return bodies;
}

// ---- Pictures and reports

void GameTest::Picture(std::string_view name) {
  const char* folder = std::getenv("VELMORA_PICTURES");
  if (folder && !SaveScreen(std::filesystem::path(folder) / fmt::format("{}.png", name)))
    ADD_FAILURE() << "The picture " << Quoted(name) << " can't be written to " << folder;
}

void GameTest::Look(std::string_view name, double afterSeconds) {
  Seconds(afterSeconds);
  Picture(name);
}

bool GameTest::SaveScreen(const std::filesystem::path& file) {
  if (!device->screen)
    device->screen = OpenScreen({.width = device->width, .height = device->height, .offscreen = true});
  std::filesystem::create_directories(file.parent_path());
  std::ofstream out(file, std::ios::binary);
  out << WritePng(The<Drawing>().TakePicture(*device->screen));
  return out.good();
}

std::string GameTest::Report() {
  const std::filesystem::path picture = BuildFolder() / "tests/failed" / (TestName() + ".png");
  SaveScreen(picture);
  std::string told =
      Screen::Describe() + "Waiting tasks:\n" + The<Tasks>().Describe() + "\nThe last requests:\n";
  const std::span<const Exchange> exchanges = device->exchanges;
  for (const Exchange& exchange : exchanges.last(std::min(REQUESTS_TOLD, exchanges.size())))
    told += fmt::format("  {}: {}\n", exchange.path, exchange.outcome);
  for (const std::string& warning : std::set(device->warnings.begin(), device->warnings.end()))
    told += "Warning: " + warning + "\n";
  return told + "The screen: " + picture.string();
}

}  // namespace Velmora
