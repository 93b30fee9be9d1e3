#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace Velmora {

enum class LogKind { Line, Warning, Error };

/// Where the World's lines go instead of the standard error stream: the game puts its own logger here,
/// `The<LogSink>().write = ...`, and tests a list.
struct LogSink {
  std::function<void(LogKind, std::string_view)> write;
};

/// The engine's own words, from the main thread. The game's features have their loggers with filters.
void LogLine(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);

/// Inside a catch block: logs what the caught exception says, behind what was going on.
void LogCaught(std::string_view whatWentOn);

}  // namespace Velmora
