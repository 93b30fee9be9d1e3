#pragma once
#include <string>
#include <vector>

#include "engine/world/Log.h"
#include "engine/world/World.h"

namespace Velmora {

/// Warnings and errors of the running World, kept for a test to look at instead of being written.
struct LoggedLines : std::vector<std::string> {
  LoggedLines() {
    The<LogSink>().write = [this](LogKind kind, std::string_view text) {
      if (kind != LogKind::Line) emplace_back(text);
    };
  }
  ~LoggedLines() { The<LogSink>().write = nullptr; }
  LoggedLines(const LoggedLines&) = delete;
  LoggedLines& operator=(const LoggedLines&) = delete;
};

}  // namespace Velmora
