/*
 * Keeps a table from method names to functions, by which the library's calls reach the game's
 * callbacks. The building methods fill it and return the same proxy, so they chain until `Made`
 * moves the whole into a shared object, which `Call` then serves.
 */
#include "game/platform/orvane/sdk/OrvaneProxy.h"

#include <fmt/format.h>

#include "game/platform/orvane/sdk/OrvaneSDK.h"

namespace Velmora::Orvane {
namespace {

NativeValue FirstOf(const NativeValues& arguments) {
  return arguments.empty() ? NativeValue() : arguments[0];
}

}  // namespace

Proxy& Proxy::Add(const char* method, Method run) {
  // A later entry under the same name replaces the earlier one; `IgnoreNone` relies on that.
  methods[method] = std::move(run);
  return *this;
}

Proxy& Proxy::Missing(const char* method, const char* ownName, NativeValue result) {
  // The row is copied, since `Made` moves this proxy away before the library calls.
  const auto log = FromAnyThread([row = row, ownName] {
    OrvaneSDK::Log(
        row.name,
        fmt::format("{}.{} is not provided by the user. Please provide it to get all the information{}",
                    row.listener, ownName,
                    std::string_view(ownName) == "OnSuccess" ? row.successEnding : ".."));
  });
  return Add(method, [log, result](const NativeValues&) { return log(), result; });
}

Proxy& Proxy::Answer(const char* method, const char* ownName, bool isProvided, NativeValue otherwise,
                     std::function<NativeValue(const NativeValue&)> answer) {
  if (!isProvided) return Missing(method, ownName, std::move(otherwise));
  return Add(method, [answer](const NativeValues& arguments) { return answer(FirstOf(arguments)); });
}

Proxy& Proxy::IgnoreNone(const char* method) {
  // The method must have been added before, or `at` throws.
  return Add(method, [run = methods.at(method)](const NativeValues& arguments) {
    return IsNone(FirstOf(arguments)) ? NativeValue() : run(arguments);
  });
}

NativeValue Proxy::Call(std::string_view method, const NativeValues& arguments) {
  const auto found = methods.find(method);
  return found == methods.end() ? NativeValue() : found->second(arguments);
}

}  // namespace Velmora::Orvane
