#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/value/NamedEnum.h"

namespace Velmora {

/// The service that tells the makers what went wrong on a player's device. In this form there is none.
class CrashReports {
 public:
  NAMED_MEMBER_ENUM(Status, Available, Absent, Disabled, NeedsUpdate);
  enum class LogLevel { Debug, Info, Warning, Error };

  virtual ~CrashReports() = default;

  /// Before all else. The answer may come on any thread.
  virtual void CheckDependencies(std::function<void(Status)> answer) { answer(Status::Absent); }

  /// How much it says of its own work.
  virtual void SetLogLevel(LogLevel level) {}
  /// For its statistics of the application's use.
  virtual void SetUserProperty(std::string_view name, const std::string& value) {}
  /// These three go with every report.
  virtual void SetUserId(const std::string& id) {}
  virtual void SetCustomKey(std::string_view name, const std::string& value) {}
  virtual void Log(std::string_view line) {}

  /// An error that the game has outlived.
  virtual void Report(std::string_view error) {}
};

}  // namespace Velmora
