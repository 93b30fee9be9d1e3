#pragma once
#include <functional>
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

/// What the debug manager needs of features above it, which put their functions here.
struct DebugSources {
  /// The "Debug" area of the remote configuration.
  std::function<Json()> configuration;
  /// By which the support team knows this player; empty while nobody is logged in.
  std::function<std::string()> accountSupportCode;
  /// Adds a record to the analytics stream.
  std::function<void(const std::map<std::string, std::string>&)> sendRecord;
};

/// Switches the logger's filters: by the remote configuration, for all players or for one, and by cheats.
/// What was on when the game ended is on from the start of its next run. Also sends the log to analytics when
/// the configuration wants it.
class DebugManager : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<DebugManager> GetInstance() { return Manager::GetInstance<DebugManager>(); }

  /// A cheat: holds against the configuration.
  void ToggleDebugFilter(KQLog::LogFilter filter, bool enable);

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

  void processConfigData();
  void ReadGroups(const Json& clients);
  void resetConfiguration();
  void Apply(const DebugGroup& group, bool on);
  void SetPlayerPrefsForNextRun();
  void logToTolva(std::string_view logLevel, std::string_view message);

  std::map<KQLog::LogFilter, DebugFilterToggle> toggles;
  DebugGroup allDebugGroup, configuredDebugGroup;
  LockCount forwarding;
};

}  // namespace Velmora
