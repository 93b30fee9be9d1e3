#pragma once
#include <string>

namespace Velmora {

/// A stopwatch on real time, for whoever wants to know how long something takes.
class CodeTimer {
 public:
  /// Unless it is reset, the last run counts too.
  void StartTimer(bool isReseting);
  void StopTimer();
  void ResetTimer() { storedTimeValue = 0; }
  /// In seconds since the start, also when it is stopped.
  double GetTime() const;
  std::string ToString() const;

 private:
  double startTimestamp = 0, stopTimestamp = 0, storedTimeValue = 0;
  bool isTiming = false;
};

}  // namespace Velmora
