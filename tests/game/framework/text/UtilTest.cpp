/*
 * Fixes the exact results of the helpers that turn amounts, names, times, chips and colours into
 * what players see, mostly by tables of input and expected text. The number formats differ in more
 * than their letters: some round to the nearest unit while others cut digits off, so one cannot
 * replace another without changing texts. The fixture is a plain test world, whose log shows which
 * colours were complained about.
 */
#include <gmock/gmock.h>

#include "engine/value/DateTime.h"
#include "game/framework/text/Util.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Even 1000 * QUADRILLION, which is 10^18, fits into 64 bits with sign, whose limit is about 9.2 *
// 10^18.
constexpr std::int64_t BILLION = 1'000'000'000, QUADRILLION = BILLION * 1'000'000;

using UtilTest = TestWorld;

TEST_F(UtilTest, AmountsHaveSeparatorsAndWholeUnits) {
  // Fractions are rounded before separators go in, so 999.5 gains a digit and a comma.
  const struct {
    Decimal amount;
    const char *text, *inFormat;
  } cases[] = {
      {0, "0", "0 chips"},
      {-1234, "-1,234", "-1,234 chips"},
      {999.5_dec, "1,000", "1,000 chips"},
      {1234567.49_dec, "1,234,567", "1,234,567 chips"},
      {QUADRILLION, "1,000,000,000,000,000", "1,000,000,000,000,000 chips"},
  };
  for (const auto& [amount, text, inFormat] : cases) {
    EXPECT_EQ(Util::formatNumber(amount), text);
    EXPECT_EQ(ExtensionUltilities::FormatNumberWithSeperators(amount), text);
    EXPECT_EQ(ExtensionUltilities::FormatNumberWithSeperators(amount, "{0} chips"), inFormat);
  }
}

TEST_F(UtilTest, LettersStandForThousandsAboveTenOfThem) {
  // A unit gives way to the next only above 10,000 of it, so 10'000'000 is still 10,000 K. Counts
  // are rounded: 9'999'999 / 1,000 is 9,999.999 and shows as 10,000 K. Amounts without a letter
  // keep the blank that would precede it, and zero is that blank alone.
  const std::pair<Decimal, const char*> cases[] = {
      {0, " "},
      {-50'000, "-50,000 "},
      {7, "7 "},
      {10'000, "10,000 "},
      {10'000.5_dec, "10 K"},
      {10'001, "10 K"},
      {9'999'999, "10,000 K"},
      {10'000'000, "10,000 K"},
      {15'500'000, "16 M"},
      {10 * BILLION, "10,000 M"},
      {12 * BILLION, "12 B"},
      {10'000 * BILLION, "10,000 B"},
      {12'345'678 * BILLION, "12,346 T"},
  };
  for (const auto& [amount, text] : cases) EXPECT_EQ(ExtensionUltilities::LetterShortened(amount), text);
}

TEST_F(UtilTest, ShortAmountsShowOneDigitBehindThePointWhereThereIsRoom) {
  // K is used from minK on and M from minM on, each bound included. Digits are cut, not rounded:
  // 9'999'999 gives 9,999K, and 2'050'000 gives 2.0, whose zero is dropped. Nothing follows M, so
  // five billion reads 5,000M.
  const struct {
    Decimal amount;
    std::int64_t minK, minM;
    const char *text, *plain;
  } cases[] = {
      {5, 1000, 1'000'000, "5", "5"},
      {-5000, 1000, 1'000'000, "-5,000", "-5000"},
      {999.9_dec, 1000, 1'000'000, "999", "999"},
      {1000, 1000, 1'000'000, "1K", "1K"},
      {1234, 1000, 1'000'000, "1.2K", "1K"},
      {150'000, 1000, 1'000'000, "150K", "150K"},
      {2'050'000, 1000, 1'000'000, "2M", "2M"},
      {12'345'678, 1000, 1'000'000, "12.3M", "12M"},
      {5000, 100'000, 10'000'000, "5,000", "5000"},
      {9'999'999, 100'000, 10'000'000, "9,999K", "9999K"},
      {5 * BILLION, 1000, 1'000'000, "5,000M", "5000M"},
  };
  for (const auto& [amount, minK, minM, text, plain] : cases) {
    // The last argument turns on both the separators and the digit behind the point.
    EXPECT_EQ(ConcatNumbers::formatNumberShort(amount, minK, minM, true), text);
    EXPECT_EQ(ConcatNumbers::formatNumberShort(amount, minK, minM, false), plain);
  }
}

TEST_F(UtilTest, AmountsAreCutToTheCharactersThereAre) {
  // The limit counts digits, point and letter, so 1234 in 5 is 1.23K. Spare room is filled with
  // zeros, and a point with nothing behind it goes, so 1500 in 3 is 1K. Amounts below 1,000,
  // negative ones included, stay whole even when they are longer than the limit, and 1000 *
  // QUADRILLION has no text.
  const struct {
    std::int64_t amount;
    int characters;
    const char* text;
  } cases[] = {
      {-5000, 4, "-5000"},         {999, 2, "999"},          {1000, 5, "1.00K"},
      {1234, 5, "1.23K"},          {1500, 4, "1.5K"},        {1500, 3, "1K"},
      {12'345, 5, "12.3K"},        {999'999, 4, "999K"},     {2'500'000, 6, "2.500M"},
      {1'059, 12, "1.059000000K"}, {7 * BILLION, 4, "7.0B"}, {999 * QUADRILLION, 4, "999Q"},
      {1000 * QUADRILLION, 9, ""},
  };
  for (const auto& [amount, characters, text] : cases)
    EXPECT_EQ(NumberUtil::formatNumberToCharacters(amount, characters), text);
}

TEST_F(UtilTest, NamesAreShortenedToAnInitial) {
  // A name that fits stays as it is. Otherwise blank, initial and point take three of maxChars, so
  // 10 leaves seven letters, Christo. Characters count, not bytes: Zo Å. is five. Even a limit of
  // 0 leaves one letter of the first name.
  const struct {
    const char* name;
    int maxChars;
    const char* text;
  } cases[] = {
      {"Christopher Robinson", 10, "Christo R."},
      {"John Paul Smith", 12, "John S."},
      {"Ann B", 12, "Ann B"},
      {"Maximilian", 4, "Maxi"},
      {"John ", 12, "John"},
      {"Zoë Ångström", 5, "Zo Å."},
      {"", 12, "Guest"},
      {"Max Planck", 0, "M P."},
  };
  for (const auto& [name, maxChars, text] : cases)
    EXPECT_EQ(Util::FirstNameLastInitial(name, maxChars), text);
  // Without a limit the middle name stays; the limit of 12 above drops it.
  EXPECT_EQ(Util::FirstNameLastInitial("John Paul Smith"), "John Paul S.");
  EXPECT_EQ(Util::FirstNameLastInitial("John"), "John");
  EXPECT_EQ(Util::Capitalize("tarnhold"), "Tarnhold");
  EXPECT_EQ(Util::Capitalize(""), "");
}

TEST_F(UtilTest, CountdownsShowHoursMinutesAndSeconds) {
  // Part seconds are cut and negative spans read as zero. Hours do not turn into days: 363'661 is
  // 101 * 3600 + 60 + 1.
  const std::pair<double, const char*> cases[] = {
      {0, "00:00:00"}, {-5, "00:00:00"}, {59.9, "00:00:59"}, {3600, "01:00:00"}, {363'661, "101:01:01"},
  };
  for (const auto& [seconds, text] : cases)
    EXPECT_EQ(Util::GetTimerString(TimeSpan::FromSeconds(seconds), "{0}:{1}:{2}"), text);
  EXPECT_EQ(Util::GetTimerString(TimeSpan::FromHours(2), "{0}h left"), "02h left");
  // An unknown placeholder is left in the text and does not make the call fail.
  EXPECT_EQ(Util::GetTimerString(TimeSpan::FromHours(2), "{7}"), "{7}");
}

TEST_F(UtilTest, AnAmountIsBrokenIntoFewChips) {
  // The largest chip that fits is taken first, again and again: 1260 is 1000 + 250 + 10.
  EXPECT_THAT(ChipUtility::GetChipValuesFromAmount(1260), ElementsAre(1000, 250, 10));
  EXPECT_THAT(ChipUtility::GetChipValuesFromAmount(2'500'018),
              ElementsAre(1'000'000, 1'000'000, 250'000, 250'000, 10, 5, 1, 1, 1));
  EXPECT_THAT(ChipUtility::GetChipValuesFromAmount(0), IsEmpty());
  EXPECT_THAT(ChipUtility::GetChipValuesFromAmount(-7), IsEmpty());
  // Even in chips of a million this amount would need 10^9 entries, so the list is capped.
  EXPECT_EQ(ChipUtility::GetChipValuesFromAmount(1'000'000'000'000'000).size(), ChipUtility::MOST_CHIPS);
}

TEST_F(UtilTest, ColoursAreReadInBothLetterCases) {
  EXPECT_EQ(Util::HexToColor("#ff0080"), ColorUtils::ColorFromIntRgb(255, 0, 128));
  EXPECT_EQ(Util::HexToColor("FF0080 and more"), ColorUtils::ColorFromIntRgb(255, 0, 128));
  EXPECT_EQ(ColorUtils::ColorFromIntArgb(0, 255, 255, 255), Color::White().WithAlpha(0));
  // The log is still empty here, so the three messages counted at the end belong to the three
  // calls in between.
  EXPECT_THAT(log, IsEmpty());
  EXPECT_EQ(Util::HexToColor("#ff0"), Color::White());
  EXPECT_EQ(Util::HexToColor("orange"), Color::White());
  // A channel out of range is logged but not clamped: 510 / 255 is 2.
  EXPECT_EQ(ColorUtils::ColorFromIntRgb(510, 0, 0), Color(2, 0, 0));
  EXPECT_EQ(log.size(), 3u);
}

TEST_F(UtilTest, PartsOfALevelAndOfAnAddress) {
  // (150 - 100) / (300 - 100) is 0.25; a level with equal bounds gives 0 where the formula would
  // divide by zero.
  EXPECT_EQ(Util::getXpPercentage(150, 100, 300), 0.25_dec);
  EXPECT_EQ(Util::getXpPercentage(150, 100, 100), 0);
  EXPECT_EQ(NumberUtil::LerpValue(0.5_dec, 10, 20), 15);

  // The last of two equal keys wins, a key without a value or with a second equals sign comes out
  // empty, and %20 is not decoded.
  const std::map<std::string, std::string> values{{"a", "2"}, {"b", ""}, {"c", ""}, {"d", "x%20y"}};
  EXPECT_EQ(Util::ParseQueryString("velmora://open?a=1&b&c=1=2&d=x%20y&a=2"), values);
}

}  // namespace
}  // namespace Velmora
