#include "game/Application.h"

#include <SDL2/SDL_events.h>
#include <SDL2/SDL_video.h>
#include <chrono>
#include <malloc.h>
#include <thread>

#include "engine/assets/BundleCache.h"
#include "engine/assets/LoadQueue.h"
#include "engine/device/AdvertisingId.h"
#include "engine/device/Browser.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/PushService.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/input/SdlInput.h"
#include "engine/scene/ClassList.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/sound/Speaker.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/web/CurlHttp.h"
#include "engine/world/Log.h"
#include "game/ShippedContent.h"
#include "game/platform/orvane/sdk/OrvaneBridge.h"

namespace Velmora {
namespace {

/// After a long stop, a debugger's or the system's, the game goes on as if it had been this short.
constexpr float LONGEST_FRAME_SECONDS = 0.25f;
constexpr int BACKGROUND_MILLISECONDS = 100;

/// Left to itself, the allocator keeps the room of every sheet that was ever unpacked, and of every page
/// left.
void GiveFreedMemoryBack(World& world) {
  constexpr int FRAMES_BETWEEN = 2 * FRAMES_PER_SECOND;
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  world.At(Phase::Cleanup, [&world] {
    if (world.clock.frame % FRAMES_BETWEEN == 0) malloc_trim(0);
  });
}

}  // namespace

Application::Application(const std::string& launchLink) {
  GiveFreedMemoryBack(world);
  world.The<LaunchLink>().text = launchLink;
  ProvideServices();
  LoadFirstScene();
}

void Application::ProvideServices() {
  const DataFolders& folders = world.Provide(std::make_unique<DataFolders>(DataFolders::OfThisRun()));
  world.Provide<KeyValueStore>(OpenKeyValueStore(folders.own.Root() / "settings.db"));
  world.Provide<ProtectedStore>(OpenProtectedStore(folders.own.Root() / "secrets"));

  const Gpu& screen = world.Provide<Gpu>(OpenScreen({.title = "Solvanta"}));
  LogLine(screen.Driver() == "offscreen"
              ? "There is no display that can be used: the game runs without a window. Ctrl-C ends it."
              : "Drawing on " + screen.Driver());
  DeviceFacts& facts = world.Provide(std::make_unique<DeviceFacts>(DeviceFacts::OfThisMachine(folders.own)));
  facts.graphics = GraphicsFacts::OfThisContext();

  world.Provide<Speaker>(OpenSpeaker());
  world.Provide<Browser>(std::make_unique<SystemBrowser>());
  world.Provide<AdvertisingIdSource>(std::make_unique<NoAdvertisingId>());
  HttpClient& http = world.Provide<HttpClient>(std::make_unique<CurlHttp>());
  world.At(Phase::Input, [&http] { http.Poll(); });
  world.Provide(std::make_unique<BundleCache>(folders.own.Root() / "bundles"));
  world.At(Phase::Input, [&loads = world.The<LoadQueue>()] { loads.PumpLoads(); });
  ListenToSdlInput();
  OpenShippedContent();
  world.The<Drawing>();
}

void Application::LoadFirstScene() {
  Orvane::OrvaneBridgeAndroidInitializer::Init();
  world.The<Scene>().Load(world.The<TemplateLibrary>().Template("scenes/first"));
}

void Application::Run() {
  using Time = std::chrono::steady_clock;
  const Gpu& screen = world.The<Gpu>();
  timeTaken = SecondsSinceBoot();
  while (!world.Quits()) {
    const Time::time_point now = Time::now();
    world.Frame(TakeTime(LONGEST_FRAME_SECONDS));
    HearSystem();
    while (isInBackground && !world.Quits()) {
      SkipSdlInput();  // with something in the queue the wait would end at once
      SDL_WaitEventTimeout(nullptr, BACKGROUND_MILLISECONDS);
      static_cast<CurlHttp&>(world.The<HttpClient>()).Advance();
      HearSystem();
    }
    std::this_thread::sleep_until(now + screen.ShortestFrame());
  }
}

float Application::TakeTime(float most) {
  const double passed = SecondsSinceBoot() - timeTaken;
  timeTaken += passed;
  const float taken = std::min(float(passed), most);
  world.clock.skippedTime += passed - taken;
  return taken;
}

/// The system's own words. What hands do stays in SDL's queue for the next frame.
void Application::HearSystem() {
  SDL_Event event;
  while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_SYSWMEVENT) > 0) {
    if (event.type == SDL_QUIT) world.Quit();
    if (event.type != SDL_WINDOWEVENT) continue;
    if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED ||
        event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
      world.The<Scene>().FocusApplication(event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED);
    // A window that comes back as large as the screen isn't called restored.
    if (SDL_Window* window = SDL_GetWindowFromID(event.window.windowID))
      SetInBackground(SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED);
  }
}

void Application::SetInBackground(bool isNow) {
  if (std::exchange(isInBackground, isNow) == isNow) return;
  if (!isNow) {
    // Who hears that the player is back asks how long he was away, before the next frame.
    TakeTime(0);
    world.clock.deviceTicks = world.deviceClock();
  }
  world.The<Scene>().PauseApplication(isNow);
}

}  // namespace Velmora
