#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Velmora {

/// Unlike the standard steady clock, it runs on while the device sleeps.
double SecondsSinceBoot();

/// A span of time in ticks of 100 nanoseconds.
class TimeSpan {
 public:
  static constexpr std::int64_t TICKS_PER_SECOND = 10'000'000, TICKS_PER_MILLISECOND = 10'000;

  constexpr TimeSpan() = default;
  constexpr explicit TimeSpan(std::int64_t ticks) : ticks(ticks) {}
  static TimeSpan FromDays(double days) { return FromSeconds(days * 86'400); }
  static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3'600); }
  static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
  static TimeSpan FromSeconds(double seconds);  ///< held at the longest span
  /// "[-][d.]hh:mm[:ss[.fffffff]]"; a number alone means days.
  static std::optional<TimeSpan> Parse(std::string_view text);
  std::string Text() const;

  constexpr std::int64_t Ticks() const { return ticks; }
  double TotalDays() const { return TotalSeconds() / 86'400; }
  double TotalHours() const { return TotalSeconds() / 3'600; }
  double TotalMinutes() const { return TotalSeconds() / 60; }
  double TotalSeconds() const { return double(ticks) / TICKS_PER_SECOND; }
  // The parts of a clock's face; below 0 in a negative span.
  int Days() const { return int(ticks / TICKS_PER_SECOND / 86'400); }
  int Hours() const { return int(ticks / TICKS_PER_SECOND / 3'600 % 24); }
  int Minutes() const { return int(ticks / TICKS_PER_SECOND / 60 % 60); }
  int Seconds() const { return int(ticks / TICKS_PER_SECOND % 60); }

  constexpr TimeSpan operator-() const { return TimeSpan(-ticks); }
  constexpr TimeSpan operator+(TimeSpan other) const { return TimeSpan(ticks + other.ticks); }
  constexpr TimeSpan operator-(TimeSpan other) const { return TimeSpan(ticks - other.ticks); }
  constexpr auto operator<=>(const TimeSpan&) const = default;

 private:
  std::int64_t ticks = 0;
};

/// A date and time of day from year 1 to 9999, exact to 100 nanoseconds. It remembers whose clock it was read
/// from; one without a zone counts as the device's local time. Differences and comparisons look at the faces
/// of the clocks only: bring both times to one zone first.
class DateTime {
 public:
  enum class Zone : std::uint8_t { Unspecified, Utc, Local };

  constexpr DateTime() = default;  ///< midnight of January 1 of year 1, "no date"
  /// Ticks since then, held at the earliest and latest time.
  explicit DateTime(std::int64_t ticks, Zone zone = Zone::Unspecified);
  /// Throws `std::invalid_argument` for a date that doesn't exist.
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
           Zone zone = Zone::Unspecified);
  static DateTime Latest();
  /// The machine's own clock, as UTC. The game asks for its World's `UtcNow()` instead.
  static DateTime MachineNow();
  static DateTime FromUnix(double seconds);                   ///< since 1970, as UTC
  static DateTime FromFileTime(std::int64_t ticksSince1601);  ///< as UTC
  /// ISO 8601, HTTP dates, and what else an American would write: "Oct 21, 2015 7:28 PM", "10/21/2015".
  /// With a zone in the text it becomes UTC.
  static std::optional<DateTime> Parse(std::string_view text);

  std::int64_t Ticks() const { return ticks; }
  Zone ZoneOf() const { return zone; }
  int Year() const;
  int Month() const;
  int Day() const;
  int Weekday() const;  ///< 0 is Sunday
  int Hour() const { return TimeOfDay().Hours(); }
  int Minute() const { return TimeOfDay().Minutes(); }
  int Second() const { return TimeOfDay().Seconds(); }
  TimeSpan TimeOfDay() const;
  DateTime Date() const { return *this - TimeOfDay(); }  ///< midnight of the same day

  DateTime ToUtc() const;
  DateTime ToLocal() const;
  std::int64_t UnixSeconds() const { return UnixMilliseconds() / 1000; }
  std::int64_t UnixMilliseconds() const;
  std::int64_t FileTime() const;  ///< ticks since 1601 in UTC
  /// One number that keeps the zone: a local time comes back right when the device has travelled.
  std::int64_t ToBinary() const;
  static DateTime FromBinary(std::int64_t number);

  std::string Text() const { return Text("M/d/yyyy h:mm:ss tt"); }
  /// By a pattern such as "MMMM dd, yyyy", in English. What is no pattern letter stands for itself.
  std::string Text(std::string_view pattern) const;
  std::string Iso() const { return Text("yyyy-MM-dd'T'HH:mm:ss.FFFFFFFK"); }

  DateTime operator+(TimeSpan span) const;
  DateTime operator-(TimeSpan span) const { return *this + -span; }
  TimeSpan operator-(const DateTime& other) const { return TimeSpan(ticks - other.ticks); }
  bool operator==(const DateTime& other) const { return ticks == other.ticks; }
  auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }

 private:
  std::int64_t ticks = 0;
  Zone zone = Zone::Unspecified;
};

}  // namespace Velmora
