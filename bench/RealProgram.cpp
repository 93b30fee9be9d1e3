// What only the real program shows, with its driver, sound, threads and sockets: its memory and its start.
// bench/run has ./play open it in place of the game.
#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>

#include "bench/Visits.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/input/Touches.h"
#include "engine/value/Text.h"
#include "engine/world/Log.h"
#include "game/Application.h"
#include "game/views/MainController.h"
#include "tests/support/Screen.h"

namespace Velmora {
namespace {

constexpr int STARTS = 5;
constexpr double PATIENCE_SECONDS = 60;
/// Long enough for a page's heads-up display to come in.
constexpr int FRAMES_ON_A_PAGE = 2 * FRAMES_PER_SECOND;

/// All that the process holds in memory, the driver's textures and the libraries included.
double ResidentMegabytes() {
  long pages = 0;
  std::ifstream("/proc/self/statm") >> pages >> pages;
  return double(pages * getpagesize()) / 1e6;
}

double SecondsSince(std::chrono::steady_clock::time_point begun) {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
}

/// Plays as fast as it can draw, and watches the memory.
class Visitor {
 public:
  Visitor() {
    The<LogSink>().write = [this](LogKind kind, std::string_view text) {
      hasStarted |= Contains(text, "AppInitComplete");
    };
    The<Gpu>().Resize(320, 180);  // the same textures, and less to rasterise
    while (!hasStarted) Frame();
    Stay();
  }

  /// Visits every page so many times, and tells what was resident.
  void TellRounds(std::string_view title, int rounds) {
    double mostOnAPage = 0;
    peak = 0;
    for (int round = 0; round < rounds; ++round) {
      for (const Visit& visit : VISITS) {
        visit.open();
        Stay();
        mostOnAPage = std::max(mostOnAPage, ResidentMegabytes());
        visit.close();
        Stay();
      }
    }
    fmt::print("memory {}: {:.0f} MB; on the heaviest page {:.0f}, for a moment {:.0f}\n", title,
               ResidentMegabytes(), mostOnAPage, peak);
  }

 private:
  void Frame() {
    World::Get().Frame(1.f / FRAMES_PER_SECOND);
    peak = std::max(peak, ResidentMegabytes());
  }
  void Tap(Ref<SceneObject> button) {
    The<Touches>().Press(Screen::PointOf(button));
    Frame();
    The<Touches>().Release();
    Frame();
  }
  void Stay() {
    const double giveUp = RealTime() + PATIENCE_SECONDS;
    while (ViewManager::GetInstance()->GetMainController()->IsTransitioning()) {
      if (RealTime() > giveUp) throw std::runtime_error("The page doesn't come:\n" + Screen::Describe());
      Frame();
      DialogManager::GetInstance()->DismissAllDialogs();  // those that come unasked hold the change up
      for (const Ref<SceneObject>& endOfAnAd : Screen::Named("StandInSheet/Close")) Tap(endOfAnAd);
    }
    for (int frame = 0; frame < FRAMES_ON_A_PAGE; ++frame) Frame();
  }

  Application game{""};
  bool hasStarted = false;
  double peak = 0;
};

void TellMemory() {
  Visitor visitor;
  visitor.TellRounds("after every page", 1);
  visitor.TellRounds("after five rounds more", 5);
  visitor.TellRounds("after ten rounds more", 5);
}

/// Of the game's own program, on the device that the visitor has left.
double SecondsOfAStart() {
  const auto program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("velmora");
  setenv("PROGRAM", program.c_str(), true);
  const auto begun = std::chrono::steady_clock::now();
  FILE* const log = popen("echo $$; exec \"$PROGRAM\" 2>&1", "r");
  int process = 0;
  if (!log || std::fscanf(log, "%d", &process) != 1) throw std::runtime_error("The game can't be started");
  char line[4096] = {};
  while (!Contains(line, "AppInitComplete")) {
    if (!std::fgets(line, sizeof line, log)) throw std::runtime_error("The game ends before its lobby");
  }
  const double taken = SecondsSince(begun);
  kill(process, SIGKILL);
  pclose(log);
  return taken;
}

/// Only the first screen of a process loads the driver.
double SecondsOfTheDriversStart() {
  const auto begun = std::chrono::steady_clock::now();
  const std::unique_ptr<Gpu> screen = OpenScreen({});
  return SecondsSince(begun);
}

void TellSecondStart(double driverSeconds) {
  std::array<double, STARTS> seconds;
  std::ranges::generate(seconds, SecondsOfAStart);
  std::ranges::sort(seconds);
  fmt::print("second start, to AppInitComplete: {:.2f} s, of which the driver's own start takes {:.2f} s\n",
             seconds[STARTS / 2], driverSeconds);
}

}  // namespace
}  // namespace Velmora

int main() {
  setenv("SDL_NO_SIGNAL_HANDLERS", "1", true);  // so that Ctrl-C ends it
  const double driverSeconds = Velmora::SecondsOfTheDriversStart();
  Velmora::TellMemory();
  Velmora::TellSecondStart(driverSeconds);
}
