#include "game/Application.h"

#include <SDL2/SDL_events.h>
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

constexpr std::chrono::duration<double> FRAME_SECONDS(1.0 / FRAMES_PER_SECOND);
/// After a long stop, a debugger's or the system's, the game goes on as if it had been this short.
constexpr float LONGEST_FRAME_SECONDS = 0.25f;

/// Unlike the standard steady clock, it runs on while the device sleeps.
double SecondsSinceBoot() {
  timespec now;
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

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
  LogLine("Drawing on " + screen.Driver());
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
  double last = SecondsSinceBoot();
  while (!world.Quits()) {
    const Time::time_point now = Time::now();
    const double passed = SecondsSinceBoot() - last;
    last += passed;
    const float played = std::min(float(passed), LONGEST_FRAME_SECONDS);
    world.clock.skippedTime += passed - played;
    world.Frame(played);
    HearSystem();
    std::this_thread::sleep_until(now + FRAME_SECONDS);
  }
}

/// What the frame's input left in SDL's queue: the system's own words.
void Application::HearSystem() {
  SDL_Event event;
  while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) > 0) {
    if (event.type == SDL_QUIT) world.Quit();
    if (event.type != SDL_WINDOWEVENT) continue;
    Scene& scene = world.The<Scene>();
    switch (event.window.event) {
      case SDL_WINDOWEVENT_MINIMIZED:
      case SDL_WINDOWEVENT_RESTORED:
        scene.PauseApplication(event.window.event == SDL_WINDOWEVENT_MINIMIZED);
        break;
      case SDL_WINDOWEVENT_FOCUS_GAINED:
      case SDL_WINDOWEVENT_FOCUS_LOST:
        scene.FocusApplication(event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED);
        break;
    }
  }
}

}  // namespace Velmora
