/*
 * Works on UTF-8 text: letter case, splitting and joining, reading and writing numbers, code
 * points, and comparing names. The functions share no state, and several build on each other:
 * Replace on Split, ParseWhole on ParseLongWhole, and CompareNames on CodePoints, which repeats
 * TakeCodePoint. Trim and Split return views, so the caller's text must outlive their results.
 */
#include "engine/value/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Velmora {
namespace {

// Bytes from 0x80 up pass unchanged, so UTF-8 sequences stay whole.
constexpr char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }
constexpr char Upper(char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; }
constexpr bool IsSpace(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

/// The plain letters of U+00C0 to U+00FF.
constexpr std::string_view WITHOUT_ACCENT =
    "AAAAAAACEEEEIIIIDNOOOOO*OUUUUYTsaaaaaaaceeeeiiiidnooooo/ouuuuyty";

/// What a character counts for in the first comparison of names: its kind, then the small plain letter.
char32_t NameWeight(char32_t c) {
  // Folds an accented letter to its plain one, so U+00E9 weighs as much as "e".
  if (c >= 0xC0 && c < 0x100) c = char32_t(WITHOUT_ACCENT[c - 0xC0]);
  // Lies above the highest weight below, 0x37A for "z", so other characters come after all plain
  // letters.
  if (c >= 0x80) return c + 0x400;
  const char small = Lower(char(c));
  const int kind = small >= 'a' && small <= 'z' ? 3 : small >= '0' && small <= '9' ? 2 : 1;
  // The kind outweighs the character: "7" is 0x237 and "a" is 0x361.
  return char32_t(kind * 0x100 + small);
}

// U+00D7 is the multiplication sign, and U+00DF is already a small letter.
bool IsCapital(char32_t c) { return (c >= 'A' && c <= 'Z') || (c >= 0xC0 && c < 0xDF && c != 0xD7); }

template <class T>
std::string Shortest(T number) {
  if (std::isnan(number)) return "NaN";
  if (std::isinf(number)) return number < 0 ? "-Infinity" : "Infinity";
  const T size = std::abs(number);
  // Zero needs its own test because it lies below the smallest plain size. Outside the range the
  // exponent form is used: 1e20 becomes "1E+20".
  const bool plain = size == 0 || (size >= T(1e-5) && size < T(1e15));
  char text[64];
  const auto end = std::to_chars(text, text + sizeof text, number,
                                 plain ? std::chars_format::fixed : std::chars_format::scientific)
                       .ptr;
  std::replace(text, end, 'e', 'E');
  return {text, end};
}

/// How many letters were missed, added, mistaken or swapped with the next.
std::size_t SlipsBetween(std::string_view a, std::string_view b) {
  // slips[i][j] is the least number of slips between the first i bytes of `a` and the first j of
  // `b`. Each cell needs only cells above or to the left, so the last one holds the answer.
  std::vector<std::vector<std::size_t>> slips(a.size() + 1, std::vector<std::size_t>(b.size() + 1));
  for (std::size_t i = 0; i <= a.size(); ++i) {
    for (std::size_t j = 0; j <= b.size(); ++j) {
      if (i == 0 || j == 0) {
        slips[i][j] = i + j;
        continue;
      }
      slips[i][j] =
          std::min({slips[i - 1][j] + 1, slips[i][j - 1] + 1, slips[i - 1][j - 1] + (a[i - 1] != b[j - 1])});
      // Two neighbours swapped count once, so "nigth" is one slip from "night" and not two.
      if (i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1])
        slips[i][j] = std::min(slips[i][j], slips[i - 2][j - 2] + 1);
    }
  }
  return slips[a.size()][b.size()];
}

}  // namespace

std::string ToLower(std::string_view text) {
  std::string lower(text);
  std::transform(lower.begin(), lower.end(), lower.begin(), Lower);
  return lower;
}

std::string ToUpper(std::string_view text) {
  std::string upper(text);
  std::transform(upper.begin(), upper.end(), upper.begin(), Upper);
  return upper;
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  // The sizes must be compared first, since std::equal reads as many bytes of `b` as `a` has.
  return a.size() == b.size() &&
         std::equal(a.begin(), a.end(), b.begin(), [](char x, char y) { return Lower(x) == Lower(y); });
}

bool LessIgnoringCase::operator()(std::string_view a, std::string_view b) const {
  return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                      [](char x, char y) { return Lower(x) < Lower(y); });
}

std::string_view Trim(std::string_view text) {
  while (!text.empty() && IsSpace(text.front())) text.remove_prefix(1);
  while (!text.empty() && IsSpace(text.back())) text.remove_suffix(1);
  return text;
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string_view> pieces;
  // An empty separator would be found at once, again and again, so the text then stays one piece.
  for (std::size_t end; (end = separator.empty() ? text.npos : text.find(separator)) != text.npos;) {
    pieces.push_back(text.substr(0, end));
    text.remove_prefix(end + separator.size());
  }
  // Added even when empty, so there is always at least one piece: "a," gives "a" and "".
  pieces.push_back(text);
  return pieces;
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
  std::string text;
  for (const std::string& piece : pieces) {
    // Compares addresses, not contents, so a later piece with the same text still gets its
    // separator.
    if (&piece != &pieces.front()) text += separator;
    text += piece;
  }
  return text;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
  std::string result;
  for (const std::string_view piece : Split(text, what)) {
    // Only the first piece starts where `text` does. This also holds when the text begins with
    // `what` and that piece is empty.
    if (piece.data() != text.data()) result += with;
    result += piece;
  }
  return result;
}

std::optional<int> ParseWhole(std::string_view text) {
  const std::optional<std::int64_t> number = ParseLongWhole(text);
  // 3000000000 can be read as 64 bits but doesn't fit an int, so it gives none.
  return number && std::in_range<int>(*number) ? std::optional(int(*number)) : std::nullopt;
}

std::optional<std::int64_t> ParseLongWhole(std::string_view text) {
  text = Trim(text);
  // from_chars takes no plus, so it is removed here. In "+-5" it stays and makes the reading fail.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  std::int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::string NumberText(double number) { return Shortest(number); }
std::string NumberText(float number) { return Shortest(number); }

std::u32string CodePoints(std::string_view text) {
  std::u32string points;
  // A code point takes at least one byte, so this is enough room.
  points.reserve(text.size());
  while (!text.empty()) points += TakeCodePoint(text);
  return points;
}

char32_t TakeCodePoint(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text[0]);
  // One byte goes in any case, so a loop over the text always ends. After a fault the bytes behind
  // it are read anew.
  text.remove_prefix(1);
  if (first < 0x80) return first;
  const std::size_t more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  // Rules out continuation bytes without a start, and start bytes that no valid sequence has.
  if (first < 0xC2 || first >= 0xF5) return 0xFFFD;
  // Keeps the payload bits of the first byte. For C3 A9 that is 3, and 3 << 6 | 0x29 gives U+00E9.
  char32_t point = first & (0x3F >> more);
  for (std::size_t i = 0; i < more; ++i) {
    if (i >= text.size() || (text[i] & 0xC0) != 0x80) return 0xFFFD;
    point = point << 6 | char32_t(text[i] & 0x3F);
  }
  // The least code point for each count of further bytes. A smaller one was written longer than
  // needed and is refused, as are surrogates.
  constexpr char32_t SMALLEST[] = {0, 0x80, 0x800, 0x10000};
  if (point < SMALLEST[more] || point > 0x10FFFF || (point >= 0xD800 && point < 0xE000)) return 0xFFFD;
  text.remove_prefix(more);
  return point;
}

std::string FromCodePoints(std::u32string_view points) {
  std::string text;
  for (const char32_t point : points) AppendCodePoint(text, point);
  return text;
}

void AppendCodePoint(std::string& text, char32_t point) {
  if (point > 0x10FFFF || (point >= 0xD800 && point < 0xE000)) point = 0xFFFD;
  if (point < 0x80) {
    text += char(point);
    return;
  }
  const int more = point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
  // The shifted mask sets one high bit for each byte of the sequence. U+20AC has two further
  // bytes, so it starts with E0 | 2 = E2, and 82 AC follow.
  text += char((0xFF00 >> (more + 1) & 0xFF) | point >> (6 * more));
  for (int i = more - 1; i >= 0; --i) text += char(0x80 | (point >> (6 * i) & 0x3F));
}

int CompareNames(std::string_view a, std::string_view b, LetterCase letterCase) {
  const std::u32string x = CodePoints(a), y = CodePoints(b);
  const std::size_t shared = std::min(x.size(), y.size());
  int byAccent = 0, byCase = 0;
  for (std::size_t i = 0; i < shared; ++i) {
    const char32_t left = NameWeight(x[i]), right = NameWeight(y[i]);
    // A difference in weight decides at once. Accents and case are only noted at their first
    // difference, for names that are equal otherwise.
    if (left != right) return left < right ? -1 : 1;
    const int accents = int(x[i] >= 0x80) - int(y[i] >= 0x80);
    const int capitals = int(IsCapital(x[i])) - int(IsCapital(y[i]));
    if (!byAccent) byAccent = accents;
    if (!byCase) byCase = capitals;
  }
  // Length comes before accents: a name that the other one continues goes first.
  if (x.size() != y.size()) return x.size() < y.size() ? -1 : 1;
  if (byAccent) return byAccent;
  return letterCase == LetterCase::Ignored ? 0 : byCase;
}

std::string DidYouMean(std::string_view written, const std::vector<std::string>& names) {
  // The first count that is too many: 5 bytes allow one slip, 12 allow three. Each nearer name
  // lowers it, so among equally near names the first stays.
  std::size_t least = 1 + std::max<std::size_t>(1, written.size() / 4);
  std::string_view nearest;
  for (const std::string& name : names) {
    const std::size_t slips = SlipsBetween(ToLower(written), ToLower(name));
    if (slips < least) least = slips, nearest = name;
  }
  return nearest.empty() ? "" : "; did you mean \"" + std::string(nearest) + "\"?";
}

}  // namespace Velmora
