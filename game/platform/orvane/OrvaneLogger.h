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

/// Fills in what every record of a sink says.
class IBIEventBaseDataProvider {
 public:
  virtual ~IBIEventBaseDataProvider() = default;
  virtual void ModifyBaseData(BIEventBaseData& data, bool isInitialized) = 0;
};

/// A sink for the analysts' events.
class IQuorLogger {
 public:
  virtual ~IQuorLogger() = default;
  /// Answers whether the event has the channel that this sink serves.
  virtual bool HandleEvent(const BIEvent& event, const Callback<>& onEventSent = nullptr,
                           const Callback<>& onEventFailed = nullptr) = 0;
  // For a sink that has something to set up, or writes base data.
  virtual void Init() {}
  virtual void CompleteInitialization() {}
  virtual void AddBaseDataProvider(std::shared_ptr<IBIEventBaseDataProvider> provider) {}
};

/// Turns an event into a call of the platform service. What can't be sent is logged and dropped, and counts
/// as sent all the same.
class OrvaneLogger : public IQuorLogger {
 public:
  explicit OrvaneLogger(const InjectionBinder& services);
  bool HandleEvent(const BIEvent& event, const Callback<>& onEventSent,
                   const Callback<>& onEventFailed) override;

 private:
  void OrvaneEvent(const std::string& name, const Json& parameters) const;

  const std::shared_ptr<DummyLogger> logger;
  const std::shared_ptr<Utils::Config::ConfigManager> configManager;
  const std::shared_ptr<OrvaneManager> orvane;
};

}  // namespace Velmora
