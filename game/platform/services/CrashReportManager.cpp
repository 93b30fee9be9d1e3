/*
 * Connects the game's log with the crash reports in three steps. `Init` keeps the account and asks
 * for the dependencies; their answer describes the device and hooks the log; `Login` then names
 * the user. `isInitialized` ties the steps together: it is set only once the dependencies are
 * available.
 */
#include "game/platform/services/CrashReportManager.h"

#include "engine/device/DeviceFacts.h"
#include "engine/tasks/MainThreadQueue.h"
#include "engine/world/Log.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/net/requests/DeviceProfile.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {

void CrashReportManager::Init(const StartUpInfo& info) {
  accountId = info.accountId;
  supportCode = info.accountSupportCode;
  using Status = CrashReports::Status;
  // The answer may come on another thread, and is handled on the main one.
  The<CrashReports>().CheckDependencies(
      FromAnyThread(Callback<Status>(*this, [this](Status status) { HandleDependencies(status); })));
}

void CrashReportManager::HandleDependencies(CrashReports::Status status) {
  // Absent reports end this quietly, while other failures are logged as errors.
  if (status == CrashReports::Status::Absent) return;
  if (status != CrashReports::Status::Available) {
    return KQLog::LogError("Could not resolve all dependencies of the crash reports: " + NameOf(status));
  }
  isInitialized = true;
  KQLog::Log("The dependencies of the crash reports are in order");

  CrashReports& reports = The<CrashReports>();
  const DeviceFacts& device = The<DeviceFacts>();
  const std::string store = NameOf(AuthenticationUtils::StoreType());
  const std::string& environment = ConfigManager::getConfigModel().enviroment;
  reports.SetLogLevel(CrashReports::LogLevel::Info);
  reports.SetUserProperty("store_name", store);
  reports.SetUserProperty("environment", environment);
  reports.SetUserProperty("device_type", NameOf(device.kind));
  reports.SetUserProperty("device_os", device.operatingSystem);
  reports.SetUserProperty("device_model", device.model);
  reports.SetCustomKey("store_name", store);
  reports.SetCustomKey("environment", environment);
  reports.SetCustomKey("device_targetframerate", std::to_string(FRAMES_PER_SECOND));

  // There is one place for a listener, so a repeated `Init` replaces it and no line is passed on
  // twice.
  The<LogSink>().listener = [&reports](LogKind kind, std::string_view text) {
    reports.Log(text);
    if (kind == LogKind::Exception) reports.Report(text);
  };
}

void CrashReportManager::Login() {
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  const std::string& code = supportCode.empty() ? player->accountSupportCode : supportCode;
  // Two empty ids would count as equal, hence the separate check for an empty one.
  if (!isInitialized || player->accountId != accountId || accountId.empty() || code.empty()) return;
  KQLog::Log("The user of the crash reports is " + code);
  The<CrashReports>().SetUserId(code);
  The<CrashReports>().SetCustomKey("kqa_id", accountId);
}

void CrashReportManager::OnDestroy() {
  // A manager that never got as far as setting the listener leaves it alone.
  if (isInitialized) The<LogSink>().listener = nullptr;
  Manager::OnDestroy();
}

}  // namespace Velmora
