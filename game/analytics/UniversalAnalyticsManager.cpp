/*
 * Turns what happens in the game into records for RecordStreamManager. LogEvent is where events
 * come together: LogEventWithText, the network's load events and changes of focus end there, and
 * it filters, completes, logs and sends them in that order. Start sets the flag that LogEvent asks
 * for, so nothing goes out before it has run. The class also keeps the gap between the device's
 * clock and the server's for ServerTime.
 */
#include "game/analytics/UniversalAnalyticsManager.h"

#include <fmt/format.h>

#include "engine/device/AdQuality.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Text.h"
#include "game/analytics/RecordStreamManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/net/NetworkManager.h"

namespace Velmora {
namespace {

std::vector<std::string_view> Pieces(std::string_view text, std::string_view between) {
  std::vector<std::string_view> pieces = Split(text, between);
  std::erase(pieces, "");
  return pieces;
}

}  // namespace

void UniversalAnalyticsManager::Describe(ClassTable& table) {
  Manager::Describe(table);
  table.Fields<&UniversalAnalyticsManager::analytic_debug_verbose>();
}

void UniversalAnalyticsManager::Start() {
  Manager::Start();
  initialized = true;
  HearTheNetwork();

  const ServiceSettings& services = ConfigManager::getConfigModel().services;
  if (!services.adQualityAppKey.empty()) {
    The<AdQuality>().Initialize(services.adQualityAppKey);
    EventManager::TermsAndPrivacyAcceptedByPlayer.Subscribe(*this,
                                                            [] { The<AdQuality>().SetUserConsent(true); });
  }
  RecordStreamManager& records = The<RecordStreamManager>();
  records.Initialize(services.identityPoolId, services.deliveryStreamId, services.recordStreamId);
  EventManager::AppStart.AddOnce(*this, [&records] { records.SendRecords(SEND_SECONDS); });
}

void UniversalAnalyticsManager::HearTheNetwork() {
  NetworkManager::OnGetServerTime.Subscribe(
      *this, [this](DateTime time) { serverTimeDelta = time - UtcNow().ToLocal(); });
  NetworkManager::OnLoadEvent.Subscribe(*this, [](const LoadEvent& load) {
    // A load event whose id is not a name in TrackingCommon is passed over without a word.
    if (const auto id = FromName<TrackingCommon>(load.eventId)) {
      LogEvent(*id, {{"st2", load.source}, {"st3", load.status}, {"v", std::to_string(load.milliseconds)}});
    }
  });
}

void UniversalAnalyticsManager::OnApplicationFocus(bool hasFocus) {
  Manager::OnApplicationFocus(hasFocus);
  LogEvent(TrackingCommon::ApplicationFocus, {{"v", hasFocus ? "1" : "0"}});
}

// With the device at 14:00 and the server at 12:00 the delta is minus two hours, so at 14:05 this
// gives 12:05. The result is marked as UTC without being converted.
DateTime UniversalAnalyticsManager::ServerTime() const {
  return DateTime((UtcNow().ToLocal() + serverTimeDelta).Ticks(), DateTime::Zone::Utc);
}

void UniversalAnalyticsManager::LogEvent(TrackingEvent event, const TrackingParameters& parameters) {
  const Ref<UniversalAnalyticsManager> manager = GetInstance();
  if (!manager->initialized || event.thirdPartyFlags == ThirdParty::None) return;
  for (const auto& [key, value] : parameters) event.Set(key, value);
  manager->WriteDebugLine(event);
  // Events without this flag have still reached the debug line above, but go no further.
  if (!Has(event.thirdPartyFlags, ThirdParty::RECORD_STREAM)) return;

  Json record = Json::Object({{"name", event.eventName}, {"type", NameOf(event.eventType)}});
  for (const auto& [key, value] : event.parameters) {
    // The debug line can show this parameter; the record leaves it out.
    if (key != "data") record.Set(key, value);
  }
  The<RecordStreamManager>().Send(std::move(record));
}

// Empty pieces are dropped, so a trailing semicolon changes nothing. A parameter counts only if it
// has exactly a key and a value: "st2:a" is set, while "st2:" and "st2:a:b" are skipped.
void UniversalAnalyticsManager::LogEventWithText(TrackingEvent event, std::string_view parameters) {
  for (const std::string_view parameter : Pieces(parameters, ";")) {
    const std::vector<std::string_view> parts = Pieces(parameter, ":");
    if (parts.size() == 2) event.Set(parts[0], std::string(parts[1]));
  }
  LogEvent(std::move(event));
}

void UniversalAnalyticsManager::WriteDebugLine(const TrackingEvent& event) const {
  if (!KQLog::IsFilterActive(KQLog::LogFilter::ANALYTICS)) return;
  std::vector<std::string> flags;
  for (const ThirdParty flag : {ThirdParty::ATTRIBUTION, ThirdParty::RECORD_STREAM}) {
    if (Has(event.thirdPartyFlags, flag)) flags.push_back(NameOf(flag));
  }
  std::string line = fmt::format("Analytics Event: id[{}] flags[{}]", event.eventIdStr, Join(flags, "|"));
  if (analytic_debug_verbose && !event.parameters.empty()) {
    line += " -->\neventName: " + event.eventName;
    for (const auto& [key, value] : event.parameters) line += fmt::format("\n{}: {}", key, value);
  }
  KQLog::LogWithFilter(KQLog::LogFilter::ANALYTICS, line);
}

}  // namespace Velmora
