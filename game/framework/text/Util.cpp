/*
 * Turns amounts, names and times into short texts for the player, and reads colours and query
 * strings back from text. The functions keep no state, and most stand alone. There are three ways
 * to shorten an amount: NumberUtil fits it to a number of characters, ConcatNumbers goes by the
 * caller's limits, and ExtensionUltilities by a fixed table of patterns. A missing name or an
 * unreadable colour gives a default and a warning in the log.
 */
#include "game/framework/text/Util.h"

#include <fmt/format.h>

#include "engine/value/DateTime.h"
#include "engine/value/Format.h"
#include "engine/value/Text.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

/// By the number above which they hold. Each comma behind the last digit stands for three digits left out.
struct ShortPattern {
  std::int64_t above;
  std::string_view pattern;
};
// Must stay in falling order, as LetterShortened takes the first entry that the number exceeds.
// Each limit is ten of its unit, so a shortened amount has at least two digits: 16,000,000 fails
// the first two and becomes "16 M".
constexpr ShortPattern LETTER_PATTERNS[] = {
    {10'000'000'000'000, "#,##0,,,, T"},
    {10'000'000'000, "#,##0,,, B"},
    {10'000'000, "#,##0,, M"},
    {10'000, "#,##0, K"},
};
constexpr std::string_view UNSHORTENED_PATTERN = "#,# ";

std::string FirstLetters(std::string_view text, int count) {
  // Counts code points and not bytes, so a letter of several bytes isn't cut apart. A negative
  // count gives an empty text.
  return FromCodePoints(CodePoints(text).substr(0, std::size_t(std::max(count, 0))));
}

/// "Smith" as "S."; a name of one letter stays as it is.
std::string Initial(std::string_view name) {
  const std::string first = FirstLetters(name, 1);
  return first == name ? first : first + ".";
}

int HexDigit(char digit) {
  if (digit >= '0' && digit <= '9') return digit - '0';
  if (digit >= 'a' && digit <= 'f') return digit - 'a' + 10;
  if (digit >= 'A' && digit <= 'F') return digit - 'A' + 10;
  return -1;
}

bool IsChannel(int value) { return value >= 0 && value <= 255; }

}  // namespace

std::string Util::formatNumber(const Decimal& value) { return NumberText(value, "#,##0"); }

std::string Util::FirstNameLastInitial(std::string_view name, int maxChars) {
  const auto parts = Split(Trim(name), " ");
  // A name of blanks only is empty after trimming and ends here as well.
  if (parts[0].empty()) {
    KQLog::LogWarning("Util - FirstNameLastInitial Failed with message = there is no name");
    return "Guest";
  }
  if (parts.size() < 2) return FirstLetters(parts[0], maxChars);
  // Three characters are set aside for the blank, the initial and its dot: a limit of 10 leaves
  // seven letters, "Christo R.". One letter always stays, so limits below 4 are exceeded. Names in
  // the middle are dropped.
  return FirstLetters(parts[0], std::max(maxChars - 3, 1)) + " " + Initial(parts.back());
}

std::string Util::FirstNameLastInitial(std::string_view name) {
  name = Trim(name);
  // Without a blank, rfind gives npos, and adding 1 wraps it to 0, which marks a single name. In
  // "John Paul Smith" the last name starts at 10.
  const std::size_t last = name.rfind(' ') + 1;
  return last == 0 ? std::string(name) : std::string(name.substr(0, last)) + Initial(name.substr(last));
}

std::string Util::Capitalize(std::string_view text) {
  // substr throws if it starts beyond the end, so an empty text has to start at 0.
  return ToUpper(text.substr(0, 1)) + std::string(text.substr(std::min<std::size_t>(text.size(), 1)));
}

std::string Util::GetTimerString(TimeSpan left, std::string_view format) {
  // Part seconds are dropped. Hours aren't wrapped into days: 90,061 seconds give 25, 01 and 01.
  const std::int64_t seconds = std::max<std::int64_t>(left.Ticks() / TimeSpan::TICKS_PER_SECOND, 0);
  const auto twoDigits = [](std::int64_t number) { return fmt::format("{:02}", number); };
  return Format(format, twoDigits(seconds / 3600), twoDigits(seconds / 60 % 60), twoDigits(seconds % 60));
}

std::map<std::string, std::string> Util::ParseQueryString(std::string_view address) {
  std::map<std::string, std::string> values;
  // Without a "?" npos + 1 is 0, and the whole text is read as the query. Of a repeated key the
  // last value stays.
  for (const std::string_view piece : Split(address.substr(address.find('?') + 1), "&")) {
    const auto parts = Split(piece, "=");
    values[std::string(parts[0])] = parts.size() == 2 ? parts[1] : "";
  }
  return values;
}

Decimal Util::getXpPercentage(Decimal displayedXP, Decimal currentLevelXP, Decimal nextLevelXP) {
  // Equal bounds would divide by zero. The result isn't limited to 0 to 1 when the displayed
  // amount lies outside the two levels.
  if (nextLevelXP == currentLevelXP) return 0;
  return (displayedXP - currentLevelXP) / (nextLevelXP - currentLevelXP);
}

Color Util::HexToColor(std::string_view text) {
  const std::string_view digits = text.substr(text.starts_with('#') ? 1 : 0);
  unsigned rgb = 0;
  for (std::size_t i = 0; i < 6; ++i) {
    // A text that is too short counts as having a bad digit, so it ends in white too.
    const int digit = i < digits.size() ? HexDigit(digits[i]) : -1;
    if (digit < 0) {
      KQLog::LogWarning(fmt::format("A colour has six digits, like #FF8800, and not \"{}\"", text));
      return Color::White();
    }
    rgb = rgb << 4 | unsigned(digit);
  }
  return Color::Hex(rgb);
}

std::string NumberUtil::formatNumberToCharacters(std::int64_t number, int numChars) {
  std::string digits = std::to_string(number);
  if (number < 1000) return digits;
  // 1,234,567 has seven digits: 6 / 3 - 1 is 1, the "M", and 6 % 3 + 1 leaves one digit before the
  // point. From 10^18 on there is no letter, and the result is empty.
  const std::size_t letter = (digits.size() - 1) / 3 - 1;
  constexpr std::string_view LETTERS = "KMBTQ";
  if (letter >= LETTERS.size()) return "";

  const std::size_t whole = (digits.size() - 1) % 3 + 1;
  const std::size_t room = std::size_t(std::max(numChars - 1, 0));
  // A point is only worth its place with a digit behind it. One character is reserved for the
  // letter: 1,234,567 in five characters becomes "1.23M", while 123,456 in five stays "123K".
  // Spare room is filled with zeros.
  if (whole + 1 < room) {
    digits.insert(whole, ".");
    digits.resize(room, '0');
  } else {
    digits.resize(whole);
  }
  return digits + LETTERS[letter];
}

std::string ConcatNumbers::formatNumberShort(const Decimal& number, std::int64_t minK, std::int64_t minM,
                                             bool punctuation) {
  std::int64_t whole = number.ToInt64(), tenth = 0;
  std::string_view letter;
  const auto shorten = [&](std::int64_t unit, std::string_view itsLetter) {
    // The tenth has to be taken before whole is divided: 12,345,678 leaves 345,678, which is 3
    // tenths, for "12.3M".
    tenth = whole % unit / (unit / 10);
    whole /= unit;
    letter = itsLetter;
  };
  if (whole >= minM) {
    shorten(1'000'000, "M");
  } else if (whole >= minK) {
    shorten(1'000, "K");
  }
  if (!punctuation) return fmt::format("{}{}", whole, letter);
  // The tenth is shown only below 100 and when it isn't 0: 150,700 becomes "150K". Unshortened
  // amounts have no tenth and get their separators here.
  if (whole > 99 || tenth < 1) return fmt::format("{}{}", Util::formatNumber(whole), letter);
  return fmt::format("{}.{}{}", whole, tenth, letter);
}

std::string ExtensionUltilities::LetterShortened(const Decimal& number) {
  for (const auto& [above, pattern] : LETTER_PATTERNS) {
    if (number > above) return NumberText(number, pattern);
  }
  return NumberText(number, UNSHORTENED_PATTERN);
}

std::string ExtensionUltilities::FormatNumberWithSeperators(const Decimal& number, std::string_view format) {
  const std::string text = Util::formatNumber(number);
  return format.empty() ? text : Format(format, text);
}

Color ColorUtils::ColorFromIntRgb(int red, int green, int blue) {
  if (!IsChannel(red) || !IsChannel(green) || !IsChannel(blue))
    KQLog::LogError("ColorUtils::ColorFromIntRgb() - One of the color values isn't between 0 and 255!");
  return {float(red) / 255, float(green) / 255, float(blue) / 255, 1};
}

Color ColorUtils::ColorFromIntArgb(int alpha, int red, int green, int blue) {
  if (!IsChannel(alpha) || !IsChannel(red) || !IsChannel(green) || !IsChannel(blue))
    KQLog::LogError("ColorUtils::ColorFromIntArgb() - One of the color values isn't between 0 and 255!");
  // Alpha comes first in the arguments but last in Color.
  return {float(red) / 255, float(green) / 255, float(blue) / 255, float(alpha) / 255};
}

std::vector<int> ChipUtility::GetChipValuesFromAmount(std::int64_t amount) {
  std::vector<int> chips;
  // Takes the largest chip that still fits, again and again: 1,300 becomes 1000, 250 and 50. At
  // MOST_CHIPS the rest of the amount is left out, so 60,000,000 gives fifty chips of 1,000,000.
  // Zero or less gives none.
  for (auto value = std::rbegin(ALL_CHIP_VALUES); value != std::rend(ALL_CHIP_VALUES); ++value) {
    for (; amount >= *value && chips.size() < MOST_CHIPS; amount -= *value) chips.push_back(*value);
  }
  return chips;
}

}  // namespace Velmora
