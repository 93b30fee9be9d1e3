/*
 * Counts time in ticks from the first midnight of year 1, and turns that count into calendar
 * parts, text and Unix, file or binary numbers, and back. A `DateTime` is such a count with a
 * zone; `std::chrono` does the calendar, the system the device's local offset. `DateReader` takes
 * text apart from the front and builds the value once all is read; `PartText` writes one run of
 * equal pattern letters at a time. Unix and file numbers are given in UTC, so they go through
 * `ToUtc` first.
 */
#include "engine/value/DateTime.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <cmath>
#include <ctime>
#include <limits>
#include <stdexcept>

#include "engine/value/Text.h"

namespace Velmora {
namespace {

constexpr std::int64_t SECOND = TimeSpan::TICKS_PER_SECOND;
constexpr std::int64_t DAY = 86'400 * SECOND;
// Day 0 is January 1 of year 1, while `std::chrono` counts from 1970; `DateOf` takes this off and
// `TicksOf` adds it.
constexpr std::int64_t DAYS_TO_1970 = 719'162;
constexpr std::int64_t UNIX_EPOCH = DAYS_TO_1970 * DAY;
constexpr std::int64_t FILE_EPOCH = 584'388 * DAY;
// The last tick of December 31, 9999, which is also the last year that `TicksOf` takes.
constexpr std::int64_t LATEST = 3'652'059 * DAY - 1;

constexpr std::array<std::string_view, 12> MONTHS = {"January",   "February", "March",    "April",
                                                     "May",       "June",     "July",     "August",
                                                     "September", "October",  "November", "December"};
constexpr std::array<std::string_view, 7> WEEKDAYS = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                                      "Thursday", "Friday", "Saturday"};

std::chrono::year_month_day DateOf(std::int64_t ticks) {
  return std::chrono::sys_days(std::chrono::days(ticks / DAY - DAYS_TO_1970));
}

/// Midnight of a date, or nothing for February 30.
std::optional<std::int64_t> TicksOf(int year, int month, int day) {
  const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                         std::chrono::day(unsigned(day))};
  // The plain numbers are tested too, since the chrono types hold only small ones: a day of 257
  // could have turned into 1 before `ok` sees it.
  if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > 31 || !date.ok())
    return std::nullopt;
  return (std::chrono::sys_days(date).time_since_epoch().count() + DAYS_TO_1970) * DAY;
}

std::optional<std::int64_t> TicksOf(int hour, int minute, int second, std::int64_t fraction) {
  // A leap second, written as 60, is refused. `fraction` isn't tested and has to be less than a
  // second.
  if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) return std::nullopt;
  return (hour * 3600 + minute * 60 + second) * SECOND + fraction;
}

/// How far the device's clock is ahead of UTC at that moment.
std::int64_t LocalOffsetAt(std::int64_t utcTicks) {
  // Division rounds towards 0, so times before 1970 get one second less: half a second before it
  // gives 0 - 1 = -1.
  const std::time_t time = (utcTicks - UNIX_EPOCH) / SECOND - (utcTicks < UNIX_EPOCH ? 1 : 0);
  std::tm local{};
  return localtime_r(&time, &local) ? local.tm_gmtoff * SECOND : 0;
}

std::string Padded(std::int64_t number, std::size_t width) {
  const std::string digits = std::to_string(number);
  // Longer numbers are never cut: 2024 in a width of 3 stays "2024".
  return digits.size() < width ? std::string(width - digits.size(), '0') + digits : digits;
}

std::string OffsetText(std::int64_t offset) {
  const std::int64_t minutes = std::abs(offset) / SECOND / 60;
  // The sign is written by itself, as an offset of minus 30 minutes has 0 hours and would lose it:
  // "-00:30".
  return (offset < 0 ? "-" : "+") + Padded(minutes / 60, 2) + ":" + Padded(minutes % 60, 2);
}

/// Digits behind the point of a second, as ticks.
std::int64_t FractionTicks(std::string_view digits) {
  std::int64_t ticks = 0;
  // Missing digits count as 0 and those after the seventh are dropped: "25" gives 2,500,000 ticks.
  for (std::size_t i = 0; i < 7; ++i) ticks = ticks * 10 + (i < digits.size() ? digits[i] - '0' : 0);
  return ticks;
}

/// Reads a date piece by piece, each by what it looks like.
class DateReader {
 public:
  explicit DateReader(std::string_view text) : rest(text) {}

  std::optional<DateTime> Read() {
    while (!rest.empty()) {
      const char c = rest[0];
      // "2024-03-05T14:30:00+01:00" goes to `ReadNumber` for the whole date, `ReadWord` for the
      // "T", `ReadNumber` again for the time and `ReadOffset`, and gives 13:30 UTC. A "-" starts
      // an offset only once there is an hour; before that it is a filler.
      const bool understood = IsDigit(c)                       ? ReadNumber()
                              : IsLetter(c)                    ? ReadWord()
                              : (c == '+' || c == '-') && hour ? ReadOffset()
                                                               : IsFiller(c) && Skip();
      if (!understood) return std::nullopt;
    }
    return Result();
  }

 private:
  static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
  static bool IsLetter(char c) { return (c | 32) >= 'a' && (c | 32) <= 'z'; }
  static bool IsFiller(char c) { return c == ' ' || c == ',' || c == '\t' || c == '-' || c == '.'; }

  std::string_view While(bool (*accepts)(char)) {
    const auto end = std::find_if_not(rest.begin(), rest.end(), accepts);
    const std::string_view taken = rest.substr(0, std::size_t(end - rest.begin()));
    rest.remove_prefix(taken.size());
    return taken;
  }
  // Needs a `rest` that isn't empty. The constant `true` lets it stand at the end of a condition.
  bool Skip() { return rest.remove_prefix(1), true; }
  bool Take(char c) { return rest.starts_with(c) && Skip(); }
  /// A number of up to nine digits, else -1.
  int Number() {
    const std::string_view digits = While(IsDigit);
    int number = -1;
    // Nine digits always fit into an `int`. Without a digit nothing is converted and the -1 stays.
    if (digits.size() < 10) std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return number;
  }

  bool ReadNumber() {
    const std::size_t before = rest.size();
    const int first = Number();
    // Judged by the digits, not the value: more than two make a year.
    const bool isYear = before - rest.size() > 2;
    if (first < 0) return false;
    if (rest.starts_with(':') && !hour) return ReadTime(first);
    const char separator = rest.empty() ? ' ' : rest[0];
    const bool joined = (separator == '/' || separator == '-') && rest.size() > 1 && IsDigit(rest[1]);
    if (joined && !year && !month) {
      Skip();
      const int second = Number();
      // The same separator must stand in both places. Without a leading year the order is month,
      // day, year: "3/5/24" is March 5, 2024. A missing number is -1, which `Set` refuses.
      if (!Take(separator)) return false;
      const int third = Number();
      if (isYear) return SetYear(first, true) && Set(month, second) && Set(day, third);
      return Set(month, first) && Set(day, second) && SetYear(third, third > 99);
    }
    // A lone number next to a month's name is the day, then the year.
    return !isYear && !day ? Set(day, first) : SetYear(first, isYear);
  }

  bool ReadTime(int first) {
    // Nothing is tested for its range here; `Result` refuses an hour of 25 or a missing minute
    // through `TicksOf`.
    hour = first;
    Skip();
    minute = Number();
    if (Take(':')) second = Number();
    if (Take('.')) fraction = FractionTicks(While(IsDigit));
    return true;
  }

  bool ReadWord() {
    const std::string_view word = While(IsLetter);
    const auto names = [&](std::string_view name) {
      // Any beginning of at least three letters will do, so "Sept" is September.
      return word.size() >= 3 && word.size() <= name.size() &&
             EqualIgnoringCase(word, name.substr(0, word.size()));
    };
    if (const auto found = std::find_if(MONTHS.begin(), MONTHS.end(), names); found != MONTHS.end())
      return Set(month, int(found - MONTHS.begin()) + 1);
    // A weekday is passed over without comparing it with the date.
    if (std::any_of(WEEKDAYS.begin(), WEEKDAYS.end(), names)) return true;
    const std::string small = ToLower(word);
    // The "T" between date and time counts only after a year was read.
    if (small == "t") return year.has_value();
    if (small == "z" || small == "gmt" || small == "utc") return Set(offset, 0);
    if ((small != "am" && small != "pm") || !hour || *hour < 1 || *hour > 12) return false;
    // 12 AM becomes 0, 12 PM stays 12 and 3 PM becomes 15.
    hour = *hour % 12 + (small == "pm" ? 12 : 0);
    return true;
  }

  bool ReadOffset() {
    const int sign = rest[0] == '-' ? -1 : 1;
    Skip();
    const std::size_t before = rest.size();
    int hours = Number(), minutes = 0;
    // Four digits in a row hold both parts: "+0530" is read as 530, so 30 minutes and 5 hours.
    if (before - rest.size() == 4) minutes = hours % 100, hours /= 100;
    if (Take(':')) minutes = Number();
    if (hours < 0 || hours > 14 || minutes < 0 || minutes > 59) return false;
    offset = sign * (hours * 60 + minutes);
    return true;
  }

  static bool Set(std::optional<int>& part, int value) {
    // A part that is given twice makes the whole text unreadable, as does the -1 of a missing
    // number.
    if (part || value < 0) return false;
    part = value;
    return true;
  }
  bool SetYear(int value, bool whole) {
    // Two digits up to 49 belong to 2000 and later, from 50 on to the 1900s: 49 is 2049, 50 is
    // 1950.
    return Set(year, whole || value < 0 ? value : value + (value < 50 ? 2000 : 1900));
  }

  std::optional<DateTime> Result() const {
    // Year and month must be there; a missing day is the first and a missing time midnight, so
    // "March 2024" is its first moment.
    if (!year || !month) return std::nullopt;
    const auto date = TicksOf(*year, *month, day.value_or(1));
    const auto time = TicksOf(hour.value_or(0), minute, second, fraction);
    if (!date || !time) return std::nullopt;
    if (!offset) return DateTime(*date + *time);
    // The offset says how far the written time is ahead of UTC, so it is taken off.
    return DateTime(*date + *time - *offset * 60 * SECOND, DateTime::Zone::Utc);
  }

  // What is still to be read, as a view into the caller's text.
  std::string_view rest;
  std::optional<int> year, month, day, hour, offset;
  int minute = 0, second = 0;
  std::int64_t fraction = 0;
};

/// What a letter, so many times in a row, stands for in a pattern.
std::string PartText(const DateTime& time, char letter, std::size_t count) {
  const auto named = [count](std::string_view name) {
    // Three letters give the short name, "Mar", more give all of it.
    return std::string(count == 3 ? name.substr(0, 3) : name);
  };
  const auto twoDigits = [count](int number) { return Padded(number, std::min<std::size_t>(count, 2)); };
  // A function, so the device's offset is only looked up for the letters that show it.
  const auto offset = [&] { return OffsetText(time.Ticks() - time.ToUtc().Ticks()); };
  switch (letter) {
    case 'y':
      // For 2007, "y" gives "7", "yy" gives "07" and "yyyy" gives "2007".
      return Padded(count < 3 ? time.Year() % 100 : time.Year(), count);
    case 'M':
      return count < 3 ? Padded(time.Month(), count) : named(MONTHS[std::size_t(time.Month() - 1)]);
    case 'd':
      return count < 3 ? Padded(time.Day(), count) : named(WEEKDAYS[std::size_t(time.Weekday())]);
    case 'H':
      return twoDigits(time.Hour());
    case 'h':
      // Hours run from 12 over 1 to 11: 0 gives 11 % 12 + 1 = 12, and 13 gives 24 % 12 + 1 = 1.
      return twoDigits((time.Hour() + 11) % 12 + 1);
    case 'm':
      return twoDigits(time.Minute());
    case 's':
      return twoDigits(time.Second());
    case 't':
      return std::string(time.Hour() < 12 ? "AM" : "PM").substr(0, count);
    case 'f':
    case 'F': {
      const std::string digits = Padded(time.Ticks() % SECOND, 7).substr(0, count);
      // "F" drops zeros at the end: "250" becomes "25". If there are only zeros, `npos` + 1 is 0
      // and nothing is left.
      return letter == 'f' ? digits : digits.substr(0, digits.find_last_not_of('0') + 1);
    }
    case 'K':
      return time.ZoneOf() == DateTime::Zone::Utc     ? "Z"
             : time.ZoneOf() == DateTime::Zone::Local ? offset()
                                                      : "";
    case 'z':
      // One or two letters give "+01", three or more "+01:00".
      return offset().substr(0, count < 3 ? 3 : 6);
    default:
      return std::string(count, letter);
  }
}

}  // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
  constexpr double MOST = 9.2e18;
  // `MOST` is just below the largest 64-bit number, as `llround` has no defined result beyond
  // that.
  return TimeSpan(std::llround(std::clamp(seconds * TICKS_PER_SECOND, -MOST, MOST)));
}

std::optional<TimeSpan> TimeSpan::Parse(std::string_view text) {
  text = Trim(text);
  const bool negative = text.starts_with('-');
  if (negative) text.remove_prefix(1);

  // Gives -1 for all that isn't one to eight digits. The errors are gathered and refused together
  // further down; eight digits also fit the `int` that `TicksOf` takes.
  const auto whole = [](std::string_view digits) {
    std::int64_t number = -1;
    const char* const end = digits.data() + digits.size();
    const bool good = !digits.empty() && digits.size() < 9 && digits[0] != '-' &&
                      std::from_chars(digits.data(), end, number).ptr == end;
    return good ? number : -1;
  };
  auto parts = Split(text, ":");
  std::int64_t days = 0, fraction = 0;
  // A point in the first part divides days from hours only if there is a ":" at all.
  // "1.02:03:04.5" is 1 day, 2 hours, 3 minutes and 4.5 seconds; a lone "3" is 3 days, and a lone
  // "1.5" is refused.
  if (const std::size_t point = parts[0].find('.'); parts.size() > 1 && point != text.npos) {
    days = whole(parts[0].substr(0, point));
    parts[0].remove_prefix(point + 1);
  }
  if (const std::size_t point = parts.back().find('.'); parts.size() == 3 && point != text.npos) {
    const std::string_view digits = parts[2].substr(point + 1);
    if (whole(digits) < 0) return std::nullopt;
    fraction = FractionTicks(digits);
    parts[2] = parts[2].substr(0, point);
  }
  std::array<std::int64_t, 3> clock{};
  if (parts.size() == 1) {
    days = whole(parts[0]);
  } else {
    for (std::size_t i = 0; i < parts.size() && i < 3; ++i) clock[i] = whole(parts[i]);
  }
  const auto time = TicksOf(int(clock[0]), int(clock[1]), int(clock[2]), fraction);
  // The limit on the days keeps `days * DAY` within 64 bits.
  if (parts.size() > 3 || days < 0 || days > 10'000'000 || !time) return std::nullopt;
  const std::int64_t ticks = days * DAY + *time;
  return TimeSpan(negative ? -ticks : ticks);
}

std::string TimeSpan::Text() const {
  // The sign stands once in front and every part is written without it, so half a second below
  // zero is "-00:00:00.5000000".
  std::string text = ticks < 0 ? "-" : "";
  if (Days()) text += std::to_string(std::abs(Days())) + ".";
  text += Padded(std::abs(Hours()), 2) + ":" + Padded(std::abs(Minutes()), 2) + ":" +
          Padded(std::abs(Seconds()), 2);
  if (const std::int64_t fraction = std::abs(ticks % SECOND)) text += "." + Padded(fraction, 7);
  return text;
}

DateTime::DateTime(std::int64_t ticks, Zone zone)
    : ticks(std::clamp<std::int64_t>(ticks, 0, LATEST)), zone(zone) {}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Zone zone) : zone(zone) {
  const auto date = TicksOf(year, month, day), time = TicksOf(hour, minute, second, 0);
  if (!date || !time) throw std::invalid_argument("There is no such date or time of day");
  ticks = *date + *time;
}

DateTime DateTime::Latest() { return DateTime(LATEST); }

DateTime DateTime::MachineNow() {
  using Tick = std::chrono::duration<std::int64_t, std::ratio<1, SECOND>>;
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  return DateTime(UNIX_EPOCH + std::chrono::duration_cast<Tick>(now).count(), Zone::Utc);
}

DateTime DateTime::FromUnix(double seconds) {
  // A number too large for the calendar ends at one of its limits, through the `+` of `DateTime`.
  return DateTime(UNIX_EPOCH, Zone::Utc) + TimeSpan::FromSeconds(seconds);
}

DateTime DateTime::FromFileTime(std::int64_t ticksSince1601) {
  return DateTime(FILE_EPOCH, Zone::Utc) + TimeSpan(ticksSince1601);
}

std::optional<DateTime> DateTime::Parse(std::string_view text) { return DateReader(text).Read(); }

int DateTime::Year() const { return int(DateOf(ticks).year()); }
int DateTime::Month() const { return int(unsigned(DateOf(ticks).month())); }
int DateTime::Day() const { return int(unsigned(DateOf(ticks).day())); }
// Day 0 was a Monday, which is 1 when Sunday is 0. For January 1, 1970, (719,162 + 1) % 7 is 4, a
// Thursday.
int DateTime::Weekday() const { return int((ticks / DAY + 1) % 7); }
TimeSpan DateTime::TimeOfDay() const { return TimeSpan(ticks % DAY); }

DateTime DateTime::ToUtc() const {
  // A time of any other zone is taken as the device's local time, also when it isn't marked as
  // such.
  if (zone == Zone::Utc) return *this;
  // The offset belongs to the moment in UTC, which the offset is needed for: the second guess is right but in
  // the hour that a clock change repeats or leaves out.
  std::int64_t offset = LocalOffsetAt(ticks);
  offset = LocalOffsetAt(ticks - offset);
  return DateTime(ticks - offset, Zone::Utc);
}

DateTime DateTime::ToLocal() const {
  // Only a UTC time is moved; others keep their ticks and are just marked as local.
  return DateTime(zone == Zone::Utc ? ticks + LocalOffsetAt(ticks) : ticks, Zone::Local);
}

std::int64_t DateTime::UnixMilliseconds() const { return (ToUtc().ticks - UNIX_EPOCH) / (SECOND / 1000); }
std::int64_t DateTime::FileTime() const { return ToUtc().ticks - FILE_EPOCH; }

std::int64_t DateTime::ToBinary() const {
  constexpr std::uint64_t KIND_UNIT = 1ull << 62;
  // The two highest bits hold the zone, the other 62 the ticks. A local time is stored in UTC
  // instead, so that a device with another offset reads the same moment in its own time.
  if (zone != Zone::Local) return std::int64_t(std::uint64_t(ticks) | std::uint64_t(zone) * KIND_UNIT);
  // The earliest local times may lie before year 1 in UTC; they wrap round within 62 bits.
  const std::int64_t utc = ticks - LocalOffsetAt(ticks - LocalOffsetAt(ticks));
  return std::int64_t((std::uint64_t(utc) & (KIND_UNIT - 1)) | 2 * KIND_UNIT);
}

DateTime DateTime::FromBinary(std::int64_t number) {
  const auto bits = std::uint64_t(number) >> 62;
  // Shifting up and down again clears the two bits of the zone.
  auto value = std::int64_t(std::uint64_t(number) << 2 >> 2);
  if (bits < 2) return DateTime(value, Zone(bits));
  // Undoes the wrapping of `ToBinary`: -1 was stored as 2^62 - 1, far above any date. The spare
  // day leaves room for late local times whose UTC lies a little past `LATEST`.
  if (value > LATEST + DAY) value -= std::int64_t(1) << 62;
  return DateTime(value + LocalOffsetAt(value), Zone::Local);
}

std::string DateTime::Text(std::string_view pattern) const {
  std::string text;
  for (std::size_t at = 0; at < pattern.size();) {
    const char letter = pattern[at];
    if (letter == '\'' || letter == '"') {
      // Quoted text is copied without its quotes; if the second one is missing, all the rest is
      // copied and the loop ends.
      const std::size_t end = std::min(pattern.find(letter, at + 1), pattern.size());
      text += pattern.substr(at + 1, end - at - 1);
      at = end + 1;
      continue;
    }
    const std::size_t end = std::min(pattern.find_first_not_of(letter, at), pattern.size());
    const std::string part = PartText(*this, letter, end - at);
    // With no fraction to show, the point before it goes too: "ss.FFF" at 5 whole seconds gives
    // "05".
    if (part.empty() && letter == 'F' && text.ends_with('.')) text.pop_back();
    text += part;
    at = end;
  }
  return text;
}

DateTime DateTime::operator+(TimeSpan span) const {
  std::int64_t sum;
  // When the sum doesn't fit into 64 bits, the sign of the span tells which end was passed;
  // smaller excesses are caught by the constructor.
  if (__builtin_add_overflow(ticks, span.Ticks(), &sum)) sum = span.Ticks() < 0 ? 0 : LATEST;
  return DateTime(sum, zone);
}

double SecondsSinceBoot() {
  timespec now;
  // This clock goes on while the device sleeps and doesn't jump when the time of day is set, so
  // differences between two calls are real time passed.
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

}  // namespace Velmora
