#pragma once
#include <cstdio>
#include <cstdlib>
#include <fmt/format.h>

#include "engine/draw/gpu/Gpu.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "tests/support/FrameTimes.h"
#include "tests/support/GameTest.h"
#include "tests/support/TemporaryFolder.h"

namespace Velmora {

/// What outlasts one run of the game.
struct GameTest::Device {
  struct Exchange {
    std::string path, body, outcome;
  };

  struct Size {
    int width = 1280, height = 720;
    bool operator==(const Size&) const = default;
    static Size Wished(const char* variable, Size otherwise) {
      const char* wish = std::getenv(variable);
      if (wish) std::sscanf(wish, "%dx%d", &otherwise.width, &otherwise.height);
      return otherwise;
    }
  };
  /// Of the pictures, and of the screen when the game is opened.
  const Size pictured = Size::Wished("VELMORA_SCREEN", {}),
             opened = Size::Wished("VELMORA_OPENED_AT", pictured);
  Size size = opened;
  TemporaryFolder folder;
  MemoryKeyValueStore settings;
  MemoryProtectedStore secrets;
  double seconds = 0;
  FrameTimes frameTimes;
  std::vector<Exchange> exchanges;
  std::vector<std::string> errors, warnings, expectedErrors, allowedErrors;

  std::unique_ptr<World> world;
  bool hasStarted = false;
  /// Opened for the first picture; the game itself draws on nothing.
  std::unique_ptr<Gpu> screen;
};

inline std::string Quoted(std::string_view text) { return fmt::format("\"{}\"", text); }

}  // namespace Velmora
