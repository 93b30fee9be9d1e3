/*
 * Reads, writes and converts dates and time spans and compares them mostly as ISO texts. These
 * texts also show which kind of time a date holds: Z stands for UTC, an offset for local time, and
 * nothing for a date without a zone. The fixture sets the device's zone before each test, so that
 * local results don't depend on the machine. The time span test needs no zone and does without the
 * fixture.
 */
#include <gtest/gtest.h>

#include "engine/value/DateTime.h"
#include "tests/support/DeviceZone.h"

namespace Velmora {
namespace {

/// Local time is New York's: five hours behind, four in summer.
class DateTimeTest : public testing::Test {
  // In this POSIX rule summer time runs from the second Sunday in March to the first in November.
  DeviceZone zone{"EST5EDT,M3.2.0,M11.1.0"};
};

TEST_F(DateTimeTest, ReadsWhatServersAndPeopleWrite) {
  // A date with an offset is turned into UTC, so 07:28 at -0430 becomes 11:58Z, while one without
  // stays without a zone. A missing day counts as the first, the year 16 as 2016, and 12:05 am as
  // five past midnight. "none" stands for a text that Parse refuses.
  const std::pair<const char*, const char*> cases[] = {
      {"2015-10-21T07:28:00Z", "2015-10-21T07:28:00Z"},
      {"2015-10-21T07:28:00.1234567", "2015-10-21T07:28:00.1234567"},
      {"2015-10-21T07:28:00.5+02:00", "2015-10-21T05:28:00.5Z"},
      {"2015-10-21T07:28:00-0430", "2015-10-21T11:58:00Z"},
      {"2015-10-21", "2015-10-21T00:00:00"},
      {"Wed, 21 Oct 2015 07:28:00 GMT", "2015-10-21T07:28:00Z"},
      {"  October 21, 2015   7:28 PM ", "2015-10-21T19:28:00"},
      {"10/21/2015 12:05:09 am", "2015-10-21T00:05:09"},
      {"1/2/16", "2016-01-02T00:00:00"},
      {"21-Oct-1999", "1999-10-21T00:00:00"},
      {"January 2020", "2020-01-01T00:00:00"},
      {"2015-02-30", "none"},
      {"13/13/2015", "none"},
      {"2015-10-21T25:00:00Z", "none"},
      {"7:28", "none"},
      {"tomorrow", "none"},
      {"2015", "none"},
      {"", "none"},
      {"99999999999999", "none"},
      {"2015-10-21T07:28:00Z trailing", "none"},
  };
  for (const auto& [text, iso] : cases) {
    const auto date = DateTime::Parse(text);
    EXPECT_EQ(date ? date->Iso() : "none", iso) << text;
  }
}

TEST_F(DateTimeTest, GoesBetweenLocalTimeAndUtc) {
  // Dates built without a zone count as local in ToUtc: noon becomes 17:00 in winter and 16:00 in
  // summer.
  const DateTime winter(2020, 1, 15, 12), summer(2020, 7, 15, 12);
  EXPECT_EQ(winter.ToUtc().Iso(), "2020-01-15T17:00:00Z");
  EXPECT_EQ(summer.ToUtc().Iso(), "2020-07-15T16:00:00Z");
  EXPECT_EQ(summer.ToUtc().ToLocal().Iso(), "2020-07-15T12:00:00-04:00");
  EXPECT_EQ(winter.ToLocal(), winter);
  // The hours around the changes of the clock, but for the one that is left out.
  for (int hour = 0; hour < 24; ++hour) {
    // On this day the clock jumps from two to three, so a time after two has no way there and
    // back.
    if (hour != 2) EXPECT_EQ(DateTime(2020, 3, 8, hour).ToUtc().ToLocal().Hour(), hour);
    // One o'clock comes twice on this day. Whichever of the two ToUtc takes, the way back ends at
    // hour 1.
    EXPECT_EQ(DateTime(2020, 11, 1, hour).ToUtc().ToLocal().Hour(), hour);
  }
}

TEST_F(DateTimeTest, KnowsOtherClocks) {
  EXPECT_EQ(DateTime::FromUnix(1445412480.5).Iso(), "2015-10-21T07:28:00.5Z");
  EXPECT_EQ(DateTime(2015, 10, 21, 3, 28).UnixSeconds(), 1445412480);
  // File times count steps of 100 nanoseconds from 1601: (1445412480 + 11644473600) * 10,000,000 =
  // 130898860800000000.
  EXPECT_EQ(DateTime::FromFileTime(130898860800000000).Iso(), "2015-10-21T07:28:00Z");
  EXPECT_EQ(DateTime::FromUnix(1445412480).FileTime(), 130898860800000000);
  EXPECT_EQ(DateTime(2015, 10, 21, 0, 0, 0, DateTime::Zone::Utc).Ticks(), 635809824000000000);
}

TEST_F(DateTimeTest, ABinaryTimeSurvivesTravelling) {
  EXPECT_EQ(DateTime().ToBinary(), 0);
  const std::int64_t saved = DateTime(2020, 7, 15, 12).ToLocal().ToBinary();
  // A local time is saved as its UTC ticks, noon here being 16:00, with the top bit marking it as
  // local.
  EXPECT_EQ(std::uint64_t(saved), 1ull << 63 | std::uint64_t(DateTime(2020, 7, 15, 16).Ticks()));
  // POSIX signs count westward, so this is one hour east. The saved moment stays the same and
  // 16:00 UTC now reads as 17:00.
  DeviceZone::Set("CET-1");
  EXPECT_EQ(DateTime::FromBinary(saved).Iso(), "2020-07-15T17:00:00+01:00");
  const DateTime earliest = DateTime().ToLocal();  // before year 1 in UTC
  EXPECT_EQ(DateTime::FromBinary(earliest.ToBinary()), earliest);
}

TEST_F(DateTimeTest, IsWrittenByPatterns) {
  const DateTime date(2015, 3, 4, 17, 8, 9);
  // A fifth M changes nothing, quoted letters are copied, and a quote left open takes the rest of
  // the pattern. An empty pattern gives an empty text, unlike Text() without one.
  const std::pair<const char*, const char*> cases[] = {
      {"MMMM dd, yyyy", "March 04, 2015"},
      {"MMMMM dd, yyyy", "March 04, 2015"},
      {"M/d/yyyy", "3/4/2015"},
      {"ddd d MMM yy", "Wed 4 Mar 15"},
      {"h:mm:ss tt", "5:08:09 PM"},
      {"HH'h'.fff", "17h.000"},
      {"", ""},
      {"'open", "open"},
  };
  for (const auto& [pattern, text] : cases) EXPECT_EQ(date.Text(pattern), text) << pattern;
  EXPECT_EQ(date.Text(), "3/4/2015 5:08:09 PM");
}

TEST_F(DateTimeTest, StaysBetweenTheEarliestAndTheLatestTime) {
  EXPECT_EQ(DateTime() - TimeSpan::FromDays(1), DateTime());
  // Sums stop at the ends of the range instead of wrapping, even for a span far beyond what ticks
  // can count. A day that isn't in the calendar throws instead.
  EXPECT_EQ(DateTime::Latest() + TimeSpan::FromSeconds(1e300), DateTime::Latest());
  EXPECT_EQ(DateTime::Latest().Iso(), "9999-12-31T23:59:59.9999999");
  EXPECT_THROW(DateTime(2021, 2, 29), std::invalid_argument);
}

TEST(TimeSpanTest, IsReadAndWritten) {
  // A number alone means days, and two parts mean hours and minutes. Hours end at 23, which is why
  // 24:00 is refused. A fraction is written with seven digits.
  const std::pair<const char*, const char*> cases[] = {
      {"01:30", "01:30:00"}, {"-1.02:03:04.5", "-1.02:03:04.5000000"},
      {"3", "3.00:00:00"},   {"0:0:59", "00:00:59"},
      {"24:00", "none"},     {"1:2:3:4", "none"},
      {"", "none"},          {"1.5", "none"},
      {"a:b", "none"},       {"1:-2", "none"},
      {"1:02:03.x", "none"},
  };
  for (const auto& [text, written] : cases) {
    const auto span = TimeSpan::Parse(text);
    EXPECT_EQ(span ? span->Text() : "none", written) << text;
  }
  // Each part carries the sign: -25.5 hours are -1 day, -1 hour and -30 minutes, or -1530 minutes
  // in total.
  const TimeSpan span = TimeSpan::FromHours(-25.5);
  EXPECT_EQ(span.Days(), -1);
  EXPECT_EQ(span.Minutes(), -30);
  EXPECT_EQ(span.TotalMinutes(), -1530);
}

TEST_F(DateTimeTest, ADayOrMonthFarBeyondTheLastIsNoDate) {
  // 257 is 256 + 1, so a day or month cut down to one byte before its check would pass as 1.
  for (const char* text : {"2026-01-257", "2026-257-01"}) EXPECT_FALSE(DateTime::Parse(text)) << text;
}

}  // namespace
}  // namespace Velmora
