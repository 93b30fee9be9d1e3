#pragma once
#include <cstdint>

#include "engine/tasks/Callback.h"
#include "engine/tasks/Owner.h"
#include "engine/value/DateTime.h"

namespace Velmora {

class TaskHandle;

/// The server's clock, running on from the time that it last told: `The<ServerTime>()`.
class ServerTime : public Owner {
 public:
  void SetServerTime(DateTime time);
  bool ServerTimeIsSet() const { return isSet; }
  /// In UTC. Before it is set, a warning and the earliest of all dates.
  DateTime GetServerTime() const;
  /// Since 1970.
  std::int64_t GetTimeStampMilisecond() const;
  /// Looks about once a second whether the server's clock has reached the target.
  TaskHandle WaitUntil(DateTime target, Callback<> action);

 private:
  FrameTask coWaitUntil(DateTime target, Callback<> action);

  bool isSet = false;
  DateTime cachedServerTime;
  double setAt = 0;
};

/// For what comes back after a while on the device's clock, in local time. One that is still to come was
/// noted before that clock was set back, and nothing is held up by it.
bool IsPauseOver(DateTime since, TimeSpan pause);

/// Until the device's next midnight.
TimeSpan TimeUntilTomorrow();

}  // namespace Velmora
