#pragma once
#include "engine/value/DateTime.h"
#include "game/analytics/TrackingEvent.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// The one door through which the game tells the analysts what happens:
///
///     UniversalAnalyticsManager::LogEvent(TrackingCommon::GameLoaded, {{"st2", gameName}});
///
/// What is told before it has started is dropped.
class UniversalAnalyticsManager : public Manager {
 public:
  static constexpr float SEND_SECONDS = 30;

  static void Describe(ClassTable& table);
  static Ref<UniversalAnalyticsManager> GetInstance() {
    return Manager::GetInstance<UniversalAnalyticsManager>();
  }

  /// The parameters replace those of the event's row that have the same keys.
  static void LogEvent(TrackingEvent event, const TrackingParameters& parameters = {});
  /// The same with "key:value;key:value".
  static void LogEventWithText(TrackingEvent event, std::string_view parameters);

  /// The device's local time until the server has told its own.
  DateTime ServerTime() const;

  void Start() override;
  void OnApplicationFocus(bool hasFocus) override;

  /// The log's line of an event lists its parameters.
  bool analytic_debug_verbose = false;

 private:
  void HearTheNetwork();
  void WriteDebugLine(const TrackingEvent& event) const;

  bool initialized = false;
  TimeSpan serverTimeDelta;
};

}  // namespace Velmora
