#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/value/DateTime.h"
#include "game/framework/KQLog.h"

/// What the rules on how often something is shown have in common.
namespace Velmora::FrequencyRecords {

constexpr int NO_LIMIT = -1;

/// On the server's clock.
DateTime Now();
/// 0 when it has passed.
double SecondsUntil(DateTime time);

/// "ABC-123_IntervalsSeen_tip": each account has its own.
std::string KeyOf(std::string_view what, std::string_view id);
/// None when there is none, or a damaged one.
std::optional<DateTime> StoredTime(const std::string& key);
void StoreTime(const std::string& key, DateTime time);

/// Beyond its end a pattern changes nothing any more.
template <class T>
void FollowPattern(T& value, const std::vector<T>& pattern, int step) {
  if (step >= 0 && step < std::ssize(pattern)) value = pattern[step];
}

constexpr KQLog::Category Trace{KQLog::LogFilter::CONFIGURATION};

}  // namespace Velmora::FrequencyRecords
