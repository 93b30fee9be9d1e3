/*
 * Hands each line to the listener, then to the sink's `write`, or to standard error when there is
 * no World, no sink or no `write`.
 */
#include "engine/world/Log.h"

#include <cstdio>

#include "engine/world/World.h"

namespace Velmora {
namespace {

void Write(LogKind kind, std::string_view text) {
  // Only looks for a sink: The would make one, and that throws once the World is ending.
  if (World::Exists() && World::Get().Has<LogSink>()) {
    LogSink& sink = The<LogSink>();
    if (sink.listener && !std::exchange(sink.listening, true)) {
      sink.listener(kind, text);
      sink.listening = false;
    }
    if (sink.write) return sink.write(kind, text);
  }
  constexpr const char* MARKS[] = {"", "warning: ", "error: ", "error: "};
  std::fprintf(stderr, "%s%.*s\n", MARKS[static_cast<int>(kind)], static_cast<int>(text.size()), text.data());
}

}  // namespace

void LogLine(std::string_view text) { Write(LogKind::Line, text); }
void LogWarning(std::string_view text) { Write(LogKind::Warning, text); }
void LogError(std::string_view text) { Write(LogKind::Error, text); }

void LogCaught(std::string_view whatWentOn) {
  std::string text(whatWentOn);
  try {
    // Throws the current exception again to learn its type; with none being handled, this would
    // end the program.
    throw;
  } catch (const std::exception& caught) {
    text.append(": ").append(caught.what());
  } catch (...) {
    text.append(": an exception without a text");
  }
  Write(LogKind::Exception, text);
}

}  // namespace Velmora
