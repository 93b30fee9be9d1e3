#pragma once
#include <map>
#include <string>
#include <string_view>

namespace Velmora {

/// Stopwatches by name, on real time. The game doesn't use it yet.
class MultiStepTimer {
 public:
  /// One that runs already goes on, unless it is to begin anew.
  void Start(std::string_view key, bool forceRestart = false);
  /// Since its start; 0 and an error for one that was never started.
  int GetTimeMilliseconds(std::string_view key, bool removeTimer = false);

 private:
  std::map<std::string, double, std::less<>> startTimes;
};

}  // namespace Velmora
