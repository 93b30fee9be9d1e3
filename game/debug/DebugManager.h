#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/tasks/CountedLock.h"
#include "game/framework/KQLog.h"
#include "game/framework/Manager.h"

namespace Velmora {

class Json;
class ModelTable;

/// Switches the logger's filters: by the remote configuration, for all players or for one, and by cheats.
/// What was on when the game ended is on from the start of its next run. Also sends the log to analytics when
/// the configuration wants it.
class DebugManager : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<DebugManager> GetInstance() { return Manager::GetInstance<DebugManager>(); }

  /// The "Debug" area of the remote configuration; it also says which analytics streams get records.
  void processConfigData(const Json& configuration);
  /// A cheat: holds against the configuration.
  void ToggleDebugFilter(KQLog::LogFilter filter, bool enable);
  /// Only those that can be switched here count.
  bool IsDebugFilterActive(KQLog::LogFilter filter) const {
    return toggles.contains(filter) && KQLog::IsFilterActive(filter);
  }

  void Start() override;
  void OnApplicationPause(bool paused) override;
  void OnApplicationQuit() override;

  /// Whether the log goes to analytics. Lines that tell of a person or device never do.
  bool tolvaEnable = false;

 private:
  struct DebugFilterToggle {
    bool configDefined = false, cheatOverride = false;
  };
  /// Who gets which filters.
  struct DebugGroup {
    std::string supportCode;
    std::vector<std::string> debugFilters;
    void Describe(ModelTable& table);
  };

  void resetConfiguration();
  void Apply(const DebugGroup& group, bool on);
  void SetPlayerPrefsForNextRun();
  void logToTolva(std::string_view logLevel, std::string_view message);

  std::map<KQLog::LogFilter, DebugFilterToggle> toggles;
  DebugGroup allDebugGroup, configuredDebugGroup;
  LockCount forwarding;
};

}  // namespace Velmora
