#pragma once
#include <string>

#include "engine/device/CrashReports.h"
#include "game/framework/Manager.h"

namespace Velmora {

struct StartUpInfo;

/// Passes every log line on to the crash reports, and every error that nobody has caught as a report. They
/// name the device, and the account by what the player would tell the support desk.
class CrashReportManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<CrashReportManager> GetInstance() { return Manager::GetInstance<CrashReportManager>(); }

  /// With each answer to the start-up.
  void Init(const StartUpInfo& info);
  bool Initialized() const { return isInitialized; }
  /// Does nothing before it is initialized, or when another account has taken over since `Init`.
  void Login();

  void OnDestroy() override;

 private:
  void HandleDependencies(CrashReports::Status status);

  std::string accountId, supportCode;
  bool isInitialized = false;
};

}  // namespace Velmora
