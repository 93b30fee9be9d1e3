/*
 * Stores and reads the times that limit how often something is shown, under keys that begin with
 * the account's support code. Time left is reckoned from the server's time, not the device's
 * clock.
 */
#include "game/remoteconfig/FrequencyRecords.h"

#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "game/framework/KQLog.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/TimedBonusManager.h"

namespace Velmora::FrequencyRecords {

DateTime Now() { return TimedBonusManager::GetInstance()->GetServerTime(); }

double SecondsUntil(DateTime time) { return std::max(0.0, (time - Now()).TotalSeconds()); }

std::string KeyOf(std::string_view what, std::string_view id) {
  return fmt::format("{}_{}_{}", PlayerProgressManager::GetInstance()->accountSupportCode, what, id);
}

std::optional<DateTime> StoredTime(const std::string& key) {
  const std::optional<std::int64_t> number = ParseLongWhole(The<KeyValueStore>().GetText(key));
  if (!number) return std::nullopt;
  return DateTime::FromBinary(*number).ToUtc();
}

void StoreTime(const std::string& key, DateTime time) {
  // Must stay the inverse of StoredTime, which reads the number with FromBinary and then converts
  // it to UTC.
  The<KeyValueStore>().SetText(key, std::to_string(time.ToLocal().ToBinary()));
}

}  // namespace Velmora::FrequencyRecords
