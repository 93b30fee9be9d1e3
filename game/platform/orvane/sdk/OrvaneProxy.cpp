#include "game/platform/orvane/sdk/OrvaneProxy.h"

#include <fmt/format.h>

#include "engine/world/Log.h"

namespace Velmora::Orvane {

void Log(std::string_view className, std::string_view message) {
  LogLine(fmt::format("Orvane::{}::{}", className, message));
}

Proxy& Proxy::Answer(const std::string& method, std::function<NativeValue(const NativeValues&)> answer) {
  methods[method] = std::move(answer);
  return *this;
}

NativeValue Proxy::Call(std::string_view method, const NativeValues& arguments) {
  const auto found = methods.find(method);
  return found == methods.end() ? NativeValue() : found->second(arguments);
}

void Proxy::LogMissing(std::string_view listener, std::string_view method) {
  Log("Proxy", fmt::format("{}.{} is not provided by the user. Please provide it to get all the information.",
                           listener, method));
}

}  // namespace Velmora::Orvane
