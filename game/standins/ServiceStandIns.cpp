/*
 * Keeps three services on the local machine. PushStandIn holds scheduled notifications in a JSON
 * file, which Schedule and Cancel read and change and Keep writes back whole. ReportFile gathers
 * recent log lines and writes them out with an error, and SupportDeskStandIn shows its facts on a
 * sheet.
 */
#include "game/standins/ServiceStandIns.h"

#include <fmt/format.h>

#include "engine/storage/DataFolder.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/standins/RecordFile.h"
#include "game/standins/StandInSheet.h"

namespace Velmora {
namespace {

constexpr std::string_view NOTIFICATIONS_FILE = "notifications.json";
constexpr std::size_t LINES_OF_A_REPORT = 50;

/// By their schedule ids.
Json KeptNotifications() {
  // A file that is missing or holds anything but an object counts as empty, so callers can change
  // the result without a test.
  const Json kept = Json::ParseOrNone(The<DataFolders>().own.Read(NOTIFICATIONS_FILE, 1 << 20).value_or(""));
  return kept.Is(Json::Kind::Object) ? kept : Json::Object();
}

}  // namespace

void PushStandIn::RegisterRoute(const std::string& route, const std::string&, const std::string&,
                                std::function<void(Texts)> open) {
  const std::string& link = The<LaunchLink>().text;
  const std::size_t colon = route.find(':');
  if (colon == route.npos || !link.starts_with(route.substr(0, colon))) return;
  // The route "shop:path" with the link "shop:gems" gives the entry "path" with the value ":gems";
  // the colon stays in the value.
  const Texts parameters{{route.substr(colon + 1), link.substr(colon)}};
  answering->StartTask(After(NextFrame(), [open, parameters] { open(parameters); }));
}

void PushStandIn::Schedule(const std::string& creativeId, const std::string& message,
                           std::int64_t delaySeconds, Replied reply) {
  // The time lets one creative be scheduled more than once: "gift" at 5000 ms becomes "gift-5000",
  // and a millisecond later "gift-5001".
  const std::string scheduleId = fmt::format("{}-{}", creativeId, UtcNow().UnixMilliseconds());
  const DateTime due = UtcNow() + TimeSpan::FromSeconds(double(delaySeconds));
  Json notifications = KeptNotifications();
  notifications.Set(scheduleId, Json::Object({{"message", message}, {"due", due.Iso()}}));
  Keep(notifications, std::move(reply), {{scheduleId, creativeId}});
}

void PushStandIn::Cancel(const std::string& scheduleId, Replied reply) {
  Json notifications = KeptNotifications();
  notifications.Remove(scheduleId);
  Keep(notifications, std::move(reply));
}

void PushStandIn::CancelAll(Replied reply) { Keep(Json::Object(), std::move(reply)); }

void PushStandIn::Keep(const Json& notifications, Replied reply, std::vector<Notification> concerned) {
  const bool isKept = The<DataFolders>().own.Write(NOTIFICATIONS_FILE, notifications.Write());
  const Reply outcome{isKept ? PushReplyStatus::Ok : PushReplyStatus::InternalError, std::move(concerned)};
  // The reply comes a frame later, also when writing failed, so it never runs inside the caller's
  // own call.
  answering->StartTask(After(NextFrame(), [reply, outcome] { reply(outcome); }));
}

void ReportFile::Log(std::string_view line) {
  lastLines.emplace_back(Trim(line));
  // The 51st line pushes out the oldest, so a report carries the last 50.
  if (lastLines.size() > LINES_OF_A_REPORT) lastLines.pop_front();
}

void ReportFile::Report(std::string_view error) {
  std::string report = fmt::format("==== {} {}\n", UtcNow().Iso(), error);
  for (const auto& [name, value] : keys) report += fmt::format("{}: {}\n", name, value);
  // The lines aren't cleared afterwards, so a second report repeats those still held.
  for (const std::string& line : lastLines) report += "  " + line + '\n';
  AppendToOwnFile("reports.log", report);
}

bool SupportDeskStandIn::ShowFAQs(const Json& configuration) {
  std::vector<std::string> facts;
  for (const auto [name, value] : configuration["customMetadata"].Members()) {
    facts.push_back(fmt::format("{}={}", name, value.Text()));
  }
  StandInSheet::Show(
      "Support desk",
      fmt::format("Support code {} ({})\n\n{}", user.userId, user.userName, Join(facts, ",  ")),
      {{"Close", nullptr}});
  return true;
}

}  // namespace Velmora
