#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value/Color.h"
#include "engine/value/Decimal.h"

namespace Velmora {

class TimeSpan;

/// What the player reads: amounts, names, countdowns; and colours as configuration writes them.
struct Util {
  /// "1,234,567"; fractions are rounded to whole units.
  static std::string formatNumber(const Decimal& value);

  /// "Christopher Robinson" as "Christo R.", in at most so many letters; "Guest" for whoever has no name.
  static std::string FirstNameLastInitial(std::string_view name, int maxChars);
  /// "John Paul S."
  static std::string FirstNameLastInitial(std::string_view name);
  static std::string Capitalize(std::string_view text);

  /// Puts the hours, minutes and seconds that are left into "{0}:{1}:{2}", each with two digits at least.
  /// None are left of a time that has passed.
  static std::string GetTimerString(TimeSpan left, std::string_view format);
  /// The values as they are written, by key.
  static std::map<std::string, std::string> ParseQueryString(std::string_view address);

  /// How much of the way from one level to the next is done, as a part of 1.
  static Decimal getXpPercentage(Decimal displayedXP, Decimal currentLevelXP, Decimal nextLevelXP);

  /// "#ff8800" or "FF8800"; anything else is logged and white.
  static Color HexToColor(std::string_view text);
};

/// Numbers for meters and narrow places.
struct NumberUtil {
  static Decimal LerpValue(Decimal part, Decimal start, Decimal end) { return (end - start) * part + start; }
  /// "12.3K" in at most so many characters; digits are cut, never rounded up.
  static std::string formatNumberToCharacters(std::int64_t number, int numChars);
};

/// Large amounts in few letters.
struct ConcatNumbers {
  /// From `minM` on in millions, from `minK` on in thousands: "12.3M", "150K", "2M". Without punctuation only
  /// whole ones, and no separators.
  static std::string formatNumberShort(const Decimal& number, std::int64_t minK, std::int64_t minM,
                                       bool punctuation);
};

/// Amounts as dialogs and cards show them.
struct ExtensionUltilities {
  /// "16 M" where there is little room. Up to 10,000 the number itself with a blank behind it, and only the
  /// blank for 0.
  static std::string LetterShortened(const Decimal& number);
  /// As `formatNumber`, put into a format such as `CommonConfig::CHIP_FORMAT`.
  static std::string FormatNumberWithSeperators(const Decimal& number, std::string_view format = "");
};

/// Colours from whole numbers. The game doesn't use it yet.
struct ColorUtils {
  /// Channels from 0 to 255.
  static Color ColorFromIntRgb(int red, int green, int blue);
  static Color ColorFromIntArgb(int alpha, int red, int green, int blue);
};

/// Turns amounts into chips.
struct ChipUtility {
  /// The chips of the table, the smallest first.
  static constexpr int ALL_CHIP_VALUES[] = {1,    5,    10,    25,    50,    100,    250,    500,    1000,
                                            2500, 5000, 10000, 25000, 50000, 100000, 250000, 1000000};
  /// No pile is higher: whoever plays for more sees the largest chips only.
  static constexpr std::size_t MOST_CHIPS = 50;
  /// As few chips as make the amount, the largest first.
  static std::vector<int> GetChipValuesFromAmount(std::int64_t amount);
};

}  // namespace Velmora
