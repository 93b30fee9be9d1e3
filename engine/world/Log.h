#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace Velmora {

enum class LogKind { Line, Warning, Error, Exception };

/// Where the World's lines go instead of the standard error stream: the game puts its own logger here,
/// `The<LogSink>().write = ...`, and tests a list.
struct LogSink {
  std::function<void(LogKind, std::string_view)> write;
  /// Hears every line as well, wherever it goes, but not those that it causes itself: for crash reports.
  std::function<void(LogKind, std::string_view)> listener;
  bool listening = false;  ///< just now
};

/// The engine's own words, from the main thread. The game's features have their loggers with filters.
void LogLine(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);

/// Inside a catch block: logs what the caught exception says, behind what was going on.
void LogCaught(std::string_view whatWentOn);

}  // namespace Velmora
