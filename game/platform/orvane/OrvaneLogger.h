#pragma once
#include <memory>

#include "engine/tasks/Callback.h"
#include "game/platform/orvane/BIEvent.h"

namespace Velmora {

class DummyLogger;
class InjectionBinder;
class OrvaneManager;
namespace Utils::Config {
class ConfigManager;
}

/// A sink for the analysts' events.
class IQuorLogger {
 public:
  virtual ~IQuorLogger() = default;
  /// Answers whether the event has the channel that this sink serves.
  virtual bool HandleEvent(const BIEvent& event, const Callback<>& onEventSent = nullptr) = 0;
};

/// Turns an event into a call of the platform service. What can't be sent is logged and dropped, and counts
/// as sent all the same.
class OrvaneLogger : public IQuorLogger {
 public:
  explicit OrvaneLogger(const InjectionBinder& services);
  bool HandleEvent(const BIEvent& event, const Callback<>& onEventSent) override;

 private:
  void OrvaneEvent(const std::string& name, const Json& parameters) const;

  const std::shared_ptr<DummyLogger> logger;
  const std::shared_ptr<Utils::Config::ConfigManager> configManager;
  const std::shared_ptr<OrvaneManager> orvane;
};

}  // namespace Velmora
