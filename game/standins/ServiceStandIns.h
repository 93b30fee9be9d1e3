#pragma once
#include <deque>

#include "engine/device/CrashReports.h"
#include "engine/device/PushService.h"
#include "engine/device/SupportDesk.h"
#include "engine/tasks/Owner.h"
#include "engine/value/json/Json.h"

namespace Velmora {

/// Delivers the link that the game was opened with. Notifications are kept in "notifications.json", and never
/// shown.
class PushStandIn : public PushService {
 public:
  void RegisterRoute(const std::string& route, const std::string& name, const std::string& description,
                     std::function<void(Texts)> open) override;
  PushNotificationState State() const override { return PushNotificationState::Enabled; }
  void Schedule(const std::string& creativeId, const std::string& message, std::int64_t delaySeconds,
                Replied reply) override;
  void Cancel(const std::string& scheduleId, Replied reply) override;
  void CancelAll(Replied reply) override;

 private:
  void Keep(const Json& notifications, Replied reply, std::vector<Notification> concerned = {});

  struct Answering : Owner {};
  Owned<Answering> answering = MakeOwned<Answering>();
};

/// Reports go to "reports.log", each with the log lines before it, and never leave the machine.
class ReportFile : public CrashReports {
 public:
  void CheckDependencies(std::function<void(Status)> answer) override { answer(Status::Available); }
  void SetUserId(const std::string& id) override { keys["user"] = id; }
  void SetCustomKey(std::string_view name, const std::string& value) override {
    keys[std::string(name)] = value;
  }
  void Log(std::string_view line) override;
  void Report(std::string_view error) override;

 private:
  std::map<std::string, std::string> keys;
  std::deque<std::string> lastLines;
};

/// Shows what a ticket would tell.
class SupportDeskStandIn : public SupportDesk {
 public:
  void Login(const User& newUser) override { user = newUser; }
  bool ShowFAQs(const Json& configuration) override;

 private:
  User user;
};

}  // namespace Velmora
