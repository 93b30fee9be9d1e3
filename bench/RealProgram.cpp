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

constexpr int MORE_ROUNDS = 10, STARTS = 5;
/// Long enough for a page's heads-up display to come in.
constexpr int FRAMES_ON_A_PAGE = 2 * FRAMES_PER_SECOND;

/// All that the process holds in memory, the driver's textures and the libraries included.
double ResidentMegabytes() {
  long pages = 0;
  std::ifstream("/proc/self/statm") >> pages >> pages;
  return double(pages * getpagesize()) / 1e6;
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

  /// The most that was resident in any frame of so many rounds of all pages.
  double MostMegabytesOf(int rounds) {
    most = 0;
    for (int round = 0; round < rounds; ++round) {
      for (const Visit& visit : VISITS) {
        DialogManager::GetInstance()->DismissAllDialogs();
        visit.open();
        Stay();
        if (getenv("DBG"))
          fmt::print("{} {} {:.0f} {:.0f}\n", round, visit.name, ResidentMegabytes(), most), fflush(stdout);
        visit.close();
        Stay();
      }
    }
    return most;
  }

 private:
  void Frame() {
    World::Get().Frame(1.f / FRAMES_PER_SECOND);
    most = std::max(most, ResidentMegabytes());
  }
  void Tap(Ref<SceneObject> button) {
    The<Touches>().Press(Screen::PointOf(button));
    Frame();
    The<Touches>().Release();
    Frame();
  }
  void Stay() {
    while (ViewManager::GetInstance()->GetMainController()->IsTransitioning()) {
      Frame();
      for (const Ref<SceneObject>& endOfAnAd : Screen::Named("StandInSheet/Close")) Tap(endOfAnAd);
    }
    for (int frame = 0; frame < FRAMES_ON_A_PAGE; ++frame) Frame();
  }

  Application game{""};
  bool hasStarted = false;
  double most = 0;
};

void TellMemory() {
  Visitor visitor;
  const double first = visitor.MostMegabytesOf(1);
  fmt::print("memory, the most while every page is visited: {:.0f} MB\n", first);
  for (const char* half : {"first", "last"}) {
    fmt::print("memory, the most in the {} five of ten more rounds: {:.0f} MB\n", half,
               visitor.MostMegabytesOf(MORE_ROUNDS / 2));
  }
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
  const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - begun;
  kill(process, SIGKILL);
  pclose(log);
  return taken.count();
}

void TellSecondStart() {
  std::array<double, STARTS> seconds;
  std::ranges::generate(seconds, SecondsOfAStart);
  std::ranges::sort(seconds);
  fmt::print("second start, to AppInitComplete, the middle of {}: {:.2f} s\n", STARTS, seconds[STARTS / 2]);
}

}  // namespace
}  // namespace Velmora

int main() {
  setenv("SDL_NO_SIGNAL_HANDLERS", "1", true);  // so that Ctrl-C ends it
  Velmora::TellMemory();
  Velmora::TellSecondStart();
}
