/*
 * Turns a message into one line of text that ends with its place in the source, tells it to the
 * Broadcaster's listeners if asked to, and writes it to the engine's log at the right level. The
 * public methods differ in level and header and meet in the two Write functions: the longer one
 * builds the text, the shorter one sends it out. The active filters and the errors already said
 * are kept in the World, not in the class.
 */
#include "game/framework/KQLog.h"

#include <fmt/format.h>
#include <set>

#include "engine/scene/SceneObject.h"
#include "engine/world/Log.h"

namespace Velmora {
namespace {

// Empty at first, so lines with a filter are dropped until ActivateFilter has been called for it.
struct LogFilters {
  std::set<KQLog::LogFilter> active;
};
struct SaidOnce {
  std::set<std::string, std::less<>> messages;
};

/// "Close" out of "std::function<void ()> Velmora::(anonymous namespace)::Dialog::Close(bool)". A lambda or
/// frame task tells the function it stands in.
std::string_view FunctionName(std::string_view signature) {
  std::size_t end = 0;
  // Looks for the parenthesis that opens the parameter list. Those inside template brackets don't
  // count, as in "std::function<void ()>", and "(anonymous namespace)" is jumped over.
  for (int templates = 0; end < signature.size(); ++end) {
    templates += (signature[end] == '<') - (signature[end] == '>');
    if (signature[end] != '(' || templates) continue;
    if (!signature.substr(end).starts_with("(anonymous")) break;
    end = signature.find(')', end);
  }
  signature = signature.substr(0, end);
  // Cuts off the return type and the scopes: "void Velmora::KQLog::Log" leaves "Log". With no
  // separator, find_last_of gives npos, and npos + 1 is 0, so the whole text stays.
  return signature.substr(signature.find_last_of(": *&") + 1);
}

// A path without a slash comes back whole, since npos + 1 is 0.
std::string_view FileName(std::string_view path) { return path.substr(path.rfind('/') + 1); }

// A component T on the object "Lobby" gives "T[Lobby]: ", and on an object that is itself called
// "T" just "T: ". The empty reference must be dealt with first, as the rest reads through it.
std::string HeaderOf(const Ref<Component>& component) {
  if (!component) return "[! Already Destroyed MonoBehavior !]: ";
  const std::string_view type = component->Class().fullName;
  const std::string& object = component->Object()->name;
  return object == type ? fmt::format("{}: ", type) : fmt::format("{}[{}]: ", type, object);
}

// Listeners hear the text before it is written. LOG and CUSTOM both end as plain lines, but the
// listeners can tell them apart by the level's name. A handler that logs in turn should pass false
// for `broadcast`, or it raises the event again.
void Write(KQLog::LogType type, std::string_view text, bool broadcast) {
  if (broadcast) KQLog::Broadcaster.Raise(NameOf(type), text);
  switch (type) {
    case KQLog::LogType::WARN:
      return LogWarning(text);
    case KQLog::LogType::ERROR:
      return LogError(text);
    default:
      return LogLine(text);
  }
}

void Write(KQLog::LogType type, std::string_view header, std::string_view message, bool broadcast,
           KQLog::Place place) {
  Write(type,
        fmt::format("\n{}{} [{}() at {}:{}]", header, message, FunctionName(place.function_name()),
                    FileName(place.file_name()), place.line()),
        broadcast);
}

}  // namespace

void KQLog::Log(std::string_view message, bool broadcast, Place place) {
  Write(LogType::LOG, "", message, broadcast, place);
}
void KQLog::Log(Ref<Component> component, std::string_view message, bool broadcast, Place place) {
  Write(LogType::LOG, HeaderOf(component), message, broadcast, place);
}
void KQLog::LogWarning(std::string_view message, bool broadcast, Place place) {
  Write(LogType::WARN, "", message, broadcast, place);
}
void KQLog::LogWarning(Ref<Component> component, std::string_view message, bool broadcast, Place place) {
  Write(LogType::WARN, HeaderOf(component), message, broadcast, place);
}
void KQLog::LogError(std::string_view message, bool broadcast, Place place) {
  Write(LogType::ERROR, "", message, broadcast, place);
}
void KQLog::LogError(Ref<Component> component, std::string_view message, bool broadcast, Place place) {
  Write(LogType::ERROR, HeaderOf(component), message, broadcast, place);
}

void KQLog::LogErrorOnce(std::string_view message, Place place) {
  // The text alone decides: the same message from two places is written once, for the first.
  // `place` must be handed on, or the line would name this function instead of its caller.
  if (The<SaidOnce>().messages.emplace(message).second) LogError(message, true, place);
}

void KQLog::LogWithFilter(LogFilter filter, std::string_view message, bool broadcast, Place place) {
  // Checked before anything is formatted, so a line whose filter is off is neither written nor
  // broadcast.
  if (!IsFilterActive(filter)) return;
  Write(LogType::CUSTOM, "", fmt::format("[{}] {}", NameOf(filter), message), broadcast, place);
}

void KQLog::LogErrorWithoutStackTrace(std::string_view message, bool broadcast) {
  // Takes the shorter Write, so the text gets no line break in front and no place behind.
  Write(LogType::ERROR, message, broadcast);
}

void KQLog::ActivateFilter(LogFilter filter) { The<LogFilters>().active.insert(filter); }
void KQLog::DeactivateFilter(LogFilter filter) { The<LogFilters>().active.erase(filter); }
void KQLog::ClearFilters() { The<LogFilters>().active.clear(); }
bool KQLog::IsFilterActive(LogFilter filter) { return The<LogFilters>().active.contains(filter); }

}  // namespace Velmora
