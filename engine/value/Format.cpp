/*
 * Writes numbers and other values as text by patterns. FormatWith copies a format and hands what
 * stands between braces to Insert, which picks the value and pads its text. Numbers end up in
 * NumberText, which turns a short name into a full pattern or picks the section for the number's
 * sign. ByPattern then scales and rounds the number and lays its digits into the pieces that
 * NumberPattern found. A placeholder that can't be filled makes FormatWith give back the entire
 * format.
 */
#include "engine/value/Format.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <optional>
#include <vector>

namespace Velmora {
namespace {

/// A pattern such as "#,##0.00 M", taken apart.
struct NumberPattern {
  enum class Kind { Digit, Point, Sign };
  struct Piece {
    Kind kind;
    // The character to write for a Sign. For digits ByPattern goes by the counts below and doesn't
    // look at it.
    char sign;
  };
  std::vector<Piece> pieces;
  int whole = 0, leastWhole = 0;        // digits before the point, and how many of them always show
  int fraction = 0, leastFraction = 0;  // the same behind it
  // How often the number is divided by 1000 and multiplied by 100 before it is rounded.
  int thousands = 0, percent = 0;
  bool groups = false;

  explicit NumberPattern(std::string_view pattern) {
    bool behindPoint = false;
    int commas = 0;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
      const char c = pattern[i];
      if (c == '0' || c == '#') {
        pieces.push_back({Kind::Digit, c});
        if (behindPoint) {
          ++fraction;
          // The last "0" decides, so "0.0#0" always shows three digits.
          if (c == '0') leastFraction = fraction;
        } else {
          // A comma with a digit on both sides asks for groups. Resetting the count leaves only
          // the commas behind the last whole digit, which divide: "#,##0,," has groups and two
          // thousands.
          if (commas) groups = true;
          commas = 0;
          ++whole;
          // From the first "0" on each place must show: "#,##0" needs one digit, "0##" three.
          if (c == '0' || leastWhole) ++leastWhole;
        }
      } else if (c == ',') {
        if (whole && !behindPoint) ++commas;
      } else if (c == '.' && !behindPoint) {
        behindPoint = true;
        pieces.push_back({Kind::Point, c});
      } else if (c == '\'' || c == '"') {
        // A quote that isn't closed runs to the end of the pattern. The loop stops on the closing
        // quote, which the outer loop then steps over.
        const std::size_t end = std::min(pattern.find(c, i + 1), pattern.size());
        for (++i; i < end; ++i) Sign(pattern[i]);
      } else if (c == '\\' && i + 1 < pattern.size()) {
        Sign(pattern[++i]);
      } else {
        if (c == '%') ++percent;
        Sign(c);
      }
    }
    thousands = commas;  // those behind the last digit
  }

 private:
  void Sign(char c) { pieces.push_back({Kind::Sign, c}); }
};

std::string ByPattern(const Decimal& number, std::string_view text) {
  const NumberPattern pattern(text);
  Decimal value = number.Abs();
  for (int i = 0; i < pattern.thousands; ++i) value /= 1000;
  for (int i = 0; i < pattern.percent; ++i) value *= 100;
  // Rounding comes after scaling, or digits that still count would be lost: 0.256 by "0%" is 25.6
  // and then 26.
  value = value.Round(pattern.fraction, Rounding::HalfAway);

  std::string whole = value.Text(), fraction;
  if (const std::size_t point = whole.find('.'); point != whole.npos) {
    fraction = whole.substr(point + 1);
    whole.resize(point);
  }
  // A lone zero is no digit to show. The padding below brings it back where the pattern has a "0",
  // while "#" shows nothing.
  if (whole == "0") whole.clear();
  if (int(whole.size()) < pattern.leastWhole)
    whole.insert(0, std::size_t(pattern.leastWhole) - whole.size(), '0');
  // When there are only zeros, or nothing at all, the search gives npos, and npos + 1 is 0, so
  // everything goes.
  fraction.erase(fraction.find_last_not_of('0') + 1);
  if (int(fraction.size()) < pattern.leastFraction) fraction.resize(std::size_t(pattern.leastFraction), '0');

  // Looks at the rounded value, so -0.004 by "0.00" is "0.00" without a minus.
  std::string result = number.IsNegative() && value != 0 ? "-" : "";
  std::size_t next = 0, nextFraction = 0;
  std::size_t placesLeft = std::size_t(pattern.whole);
  bool behindPoint = false;
  for (const auto& piece : pattern.pieces) {
    if (piece.kind == NumberPattern::Kind::Point) {
      // A pattern such as ".00" has no place that could take the whole digits, so they go in
      // before the point: 12.5 becomes "12.50".
      if (pattern.whole == 0 && !behindPoint) result += whole;
      behindPoint = true;
      // The point shows only with digits behind it: 3 by "0.##" is "3".
      if (!fraction.empty()) result += '.';
    } else if (piece.kind == NumberPattern::Kind::Sign) {
      result += piece.sign;
    } else if (behindPoint) {
      if (nextFraction < fraction.size()) result += fraction[nextFraction++];
    } else {
      // The first place takes all digits for which the pattern has none.
      --placesLeft;
      // 1234567 by "#,##0" has four places. At the first, three are left, so "1,234," is written
      // there, and the other places take one digit each. A number with fewer digits than places
      // writes nothing until its turn comes.
      while (whole.size() - next > placesLeft) {
        result += whole[next++];
        const std::size_t left = whole.size() - next;
        if (pattern.groups && left > 0 && left % 3 == 0) result += ',';
      }
    }
  }
  return result;
}

/// "N2" and its like as patterns; none for anything else.
std::optional<std::string> ShortPattern(std::string_view name) {
  // A letter and at most two digits. Longer texts are taken for patterns.
  if (name.empty() || name.size() > 3) return std::nullopt;
  int digits = -1;
  const char* const end = name.data() + name.size();
  // The minus is refused here because from_chars would accept it. Anything left behind the number
  // also rules out a short name.
  if (name.size() > 1 && (name[1] == '-' || std::from_chars(name.data() + 1, end, digits).ptr != end))
    return std::nullopt;
  const auto withFraction = [&](std::string_view whole, int usual) {
    // -1 means that no number was given, so the usual count holds. With 0 the point goes too: "N0"
    // is "#,##0".
    const int count = std::min(digits < 0 ? usual : digits, 28);
    return std::string(whole) + (count ? "." + std::string(std::size_t(count), '0') : "");
  };
  switch (std::toupper(static_cast<unsigned char>(name[0]))) {
    case 'N':
      return withFraction("#,##0", 2);
    case 'F':
      return withFraction("0", 2);
    case 'C':
      return withFraction("$#,##0", 2);
    case 'P':
      // The percent sign in the pattern also makes ByPattern multiply by 100.
      return withFraction("#,##0", 2) + "%";
    case 'D':
      // "D4" becomes "0000", which writes 7 as "0007".
      return std::string(std::size_t(std::max(digits, 1)), '0');
    default:
      return std::nullopt;
  }
}

/// The next section of a pattern, up to a semicolon that isn't quoted.
std::string_view TakeSection(std::string_view& pattern) {
  std::size_t end = 0;
  // `quote` holds the open quote character, or 0 outside quotes. A backslash skips the character
  // behind it, so an escaped semicolon doesn't end the section.
  for (char quote = 0; end < pattern.size() && (quote || pattern[end] != ';'); ++end) {
    const char c = pattern[end];
    if (c == '\\')
      ++end;
    else if (quote ? c == quote : c == '\'' || c == '"')
      quote = quote ? 0 : c;
  }
  const std::string_view section = pattern.substr(0, end);
  // Without a semicolon nothing is left, and further calls return empty sections. The minimum also
  // covers a backslash at the very end, which moves `end` past the text.
  pattern.remove_prefix(std::min(end + 1, pattern.size()));
  return section;
}

/// The whole number at the start of `text`, or -1.
int TakeNumber(std::string_view& text) {
  int number = -1;
  // from_chars would also take a minus, so a digit is asked for first.
  if (text.empty() || text[0] < '0' || text[0] > '9') return -1;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // Digits of a number too large for int are taken off as well, though the result is -1.
  text.remove_prefix(std::size_t(end - text.data()));
  return error == std::errc() ? number : -1;
}

/// The text for what stands between braces, or none when it makes no sense.
std::optional<std::string> Insert(std::string_view inside, std::span<const FormatValue> values) {
  // Keeps a format from asking for huge padding: "{0,1001}" is refused.
  constexpr int WIDEST = 1000;
  const int index = TakeNumber(inside);
  if (index < 0 || std::size_t(index) >= values.size()) return std::nullopt;
  int width = 0;
  bool left = false;
  if (inside.starts_with(',')) {
    inside.remove_prefix(1);
    // A minus sets the text to the left and pads behind it: "{0,-5}" with "ab" gives "ab" and
    // three spaces.
    left = inside.starts_with('-');
    if (left) inside.remove_prefix(1);
    width = TakeNumber(inside);
    if (width < 0 || width > WIDEST) return std::nullopt;
  }
  if (!inside.empty() && inside[0] != ':') return std::nullopt;
  std::string text = values[std::size_t(index)].Text(inside.empty() ? inside : inside.substr(1));
  if (int(text.size()) < width) text.insert(left ? text.size() : 0, std::size_t(width) - text.size(), ' ');
  return text;
}

}  // namespace

std::string NumberText(const Decimal& number, std::string_view pattern) {
  if (pattern.empty() || pattern == "G" || pattern == "g") return number.Text();
  // Short names come before sections, so a lone "C" or "N2" is never written as plain letters.
  if (const auto usual = ShortPattern(pattern)) return ByPattern(number, *usual);
  // The order matters: each call takes its section off the front of `pattern`.
  const std::string_view above = TakeSection(pattern), below = TakeSection(pattern),
                         zero = TakeSection(pattern);
  if (number == 0 && !zero.empty()) return ByPattern(number, zero);
  // The section brings its own sign, so the number goes in without one: -5 by "+0;-0" is "-5", not
  // "--5". When the section is empty, the first one is used and ByPattern adds the minus.
  if (number < 0 && !below.empty()) return ByPattern(number.Abs(), below);
  return ByPattern(number, above);
}

std::string FormatValue::Text(std::string_view pattern) const {
  // Texts ignore the pattern, and so do flags, enum names and time spans, which were turned into
  // text when the value was made.
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  if (const auto* time = std::get_if<DateTime>(&value)) {
    if (pattern.empty()) return time->Text();
    return time->Text(pattern == "d" ? "M/d/yyyy" : pattern);
  }
  const auto* single = std::get_if<float>(&value);
  const auto* number = std::get_if<double>(&value);
  // Without a pattern a float keeps its own overload, so 0.1f is "0.1" and not the longer digits
  // of the nearest double. NaN and infinity have a text there too.
  if (single) return pattern.empty() ? NumberText(*single) : NumberText(Decimal(*single), pattern);
  if (number) return pattern.empty() ? NumberText(*number) : NumberText(Decimal(*number), pattern);
  return NumberText(std::get<Decimal>(value), pattern);
}

std::string FormatWith(std::string_view format, std::span<const FormatValue> values) {
  std::string result;
  for (std::size_t at = 0; at < format.size(); ++at) {
    const char c = format[at];
    if (c != '{' && c != '}') {
      result += c;
    } else if (at + 1 < format.size() && format[at + 1] == c) {
      result += c;
      ++at;
    } else {
      // The first "}" ends the placeholder, so a pattern inside can't contain one. A single "}" on
      // its own also leads to the format being returned as it is.
      const std::size_t end = format.find('}', at);
      const auto text =
          c == '{' && end != format.npos ? Insert(format.substr(at + 1, end - at - 1), values) : std::nullopt;
      if (!text) return std::string(format);
      result += *text;
      at = end;
    }
  }
  return result;
}

}  // namespace Velmora
