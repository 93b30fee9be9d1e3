/*
 * Holds the one bridge that the game's calls go through, the binding's own log level and the way
 * to the three activation listeners. Until a bridge is set, calls land on a null bridge, so
 * callers need no check.
 */
#include "game/platform/orvane/sdk/OrvaneSDK.h"

#include <fmt/format.h>

#include "engine/world/Log.h"

namespace Velmora::Orvane {
namespace {

struct Binding {
  std::unique_ptr<OrvaneBridge> bridge;
  KQLogLevel logLevel = KQLogLevel::Info;
};

// The listeners may be set in any order: after the first two nothing happens, the third pulls, and
// replacing one later pulls again.
void PullStoredEventsIfPossible() {
  if (!OrvaneSDK::ActivationListener() || !OrvaneSDK::AttributionListener() || !OrvaneSDK::DeeplinkListener())
    return;
  OrvaneSDK::Log("OrvaneInternalSceneObject", "PullStoredEventsIfPossible");
  OrvaneSDK::PullStoredActivationEvents();
}

}  // namespace

void OrvaneSDK::RegisterBridge(std::unique_ptr<OrvaneBridge> bridge) {
  if (const auto& first = The<Binding>().bridge)
    throw std::logic_error(fmt::format("Bridge has already been initialized as {}.", first->FullName()));
  SetBridge(std::move(bridge));
}

// The former bridge is destroyed here, so a reference got earlier from `Bridge()` must not be kept
// across this call.
void OrvaneSDK::SetBridge(std::unique_ptr<OrvaneBridge> bridge) { The<Binding>().bridge = std::move(bridge); }

const OrvaneBridge& OrvaneSDK::Bridge() {
  if (const auto& bridge = The<Binding>().bridge) return *bridge;
  return The<OrvaneBridgeNull>();
}

void OrvaneSDK::SetActivationListener(OrvaneActivationListener listener) {
  ActivationListener() = std::move(listener);
  PullStoredEventsIfPossible();
}

void OrvaneSDK::SetAttributionListener(OrvaneAttributionListener listener) {
  AttributionListener() = std::move(listener);
  PullStoredEventsIfPossible();
}

void OrvaneSDK::SetDeeplinkListener(OrvaneDeeplinkResponseListener listener) {
  DeeplinkListener() = std::move(listener);
  PullStoredEventsIfPossible();
}

void OrvaneSDK::Log(std::string_view className, std::string_view message) {
  LogLine(fmt::format("Orvane::{}::{}", className, message));
}

// Changes only the level that `LogDebug` compares with; `LogLevel()` asks the bridge instead.
void OrvaneSDK::SetLogLevel(KQLogLevel level) { The<Binding>().logLevel = level; }

void OrvaneSDK::LogDebug(std::string_view message) {
  if (The<Binding>().logLevel <= KQLogLevel::Info) LogLine(fmt::format("Orvane: {}", message));
}

}  // namespace Velmora::Orvane
