/*
 * Keeps the server's time between two tellings by adding the seconds that the steady clock has
 * counted since the last one. The timestamp and the waiting task both read it through
 * `GetServerTime`, so they depend on `SetServerTime` having been called first. The two free
 * functions go by the device's local time instead.
 */
#include "game/framework/time/ServerTime.h"

#include "engine/tasks/FrameTask.h"
#include "engine/value/Decimal.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void ServerTime::SetServerTime(DateTime time) {
  cachedServerTime = time.ToUtc();
  setAt = World::Get().clock.SteadyTime();
  isSet = true;
}

DateTime ServerTime::GetServerTime() const {
  if (!isSet) {
    KQLog::LogWarning("Getting Server time before it is set", false);
    return {};
  }
  return cachedServerTime + TimeSpan::FromSeconds(World::Get().clock.SteadyTime() - setAt);
}

std::int64_t ServerTime::GetTimeStampMilisecond() const {
  const TimeSpan since1970 = GetServerTime() - DateTime(1970, 1, 1);
  // Rounded rather than cut off: 1.6 milliseconds give 2, where a division of whole numbers would
  // give 1.
  return (Decimal(since1970.Ticks()) / TimeSpan::TICKS_PER_MILLISECOND).Round().ToInt64();
}

TaskHandle ServerTime::WaitUntil(DateTime target, Callback<> action) {
  return StartTask(coWaitUntil(target.ToUtc(), std::move(action)));
}

FrameTask ServerTime::coWaitUntil(DateTime target, Callback<> action) {
  do {
    // The wait comes before the first look, so even a target that has passed is answered about a
    // second later. While no server time is set, a later target keeps this loop going, with a
    // warning each round.
    co_await RealSeconds(0.99f);
  } while (target > GetServerTime());
  action();
}

bool IsPauseOver(DateTime since, TimeSpan pause) {
  const TimeSpan passed = UtcNow().ToLocal() - since;
  // A `since` five minutes ahead gives a negative `passed`, which counts as over.
  return passed < TimeSpan() || passed >= pause;
}

TimeSpan TimeUntilTomorrow() {
  const DateTime now = UtcNow().ToLocal();
  return TimeSpan::FromDays(1) - now.TimeOfDay();
}

}  // namespace Velmora
