/*
 * Does exact decimal arithmetic by taking each number apart into a whole number of up to 96 bits,
 * a power of ten and a sign, calculating on wider integers and packing the result again. Sums,
 * products and parsed text all end in `DecimalParts::Fit`, which rounds away digits or holds the
 * value at the largest number. Division builds its own quotient and needs `Fit` only after
 * rounding. Floating-point numbers pass through text in both directions.
 */
#include "engine/value/Decimal.h"

#include <algorithm>
#include <array>
#include <boost/multiprecision/cpp_int.hpp>
#include <charconv>
#include <cmath>
#include <limits>
#include <ostream>

#include "engine/value/Text.h"

namespace Velmora {
namespace {

using U128 = unsigned __int128;
/// Wide enough for the product of two decimals.
using Wide = boost::multiprecision::uint256_t;

constexpr U128 LARGEST = (U128(1) << 96) - 1;
constexpr int MOST_PLACES = 28;

constexpr auto POWERS = [] {
  std::array<Wide, 60> powers{1};
  for (std::size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
  return powers;
}();

/// Whether a number cut off at `digit` must grow by one; `part` is what was cut off, of a whole `unit`.
template <class Number>
bool GrowsBy(Number part, Number unit, bool odd, bool negative, Rounding rounding) {
  // An exact cut never grows, whatever the rounding. For halves to even, 12.5 cut to a whole has
  // part 5 of unit 10 and an even 12, so it stays 12, while 13.5 becomes 14.
  if (part == 0) return false;
  switch (rounding) {
    case Rounding::HalfToEven:
      return part > unit - part || (part == unit - part && odd);
    case Rounding::HalfAway:
      return part >= unit - part;
    case Rounding::TowardZero:
      return false;
    case Rounding::Down:
      // The caller works on magnitudes, so going down means growing only below zero: -1.2 becomes
      // -2.
      return negative;
    case Rounding::Up:
      return !negative;
  }
  return false;
}

}  // namespace

/// A decimal taken apart for calculating.
struct DecimalParts {
  U128 number;
  int scale;
  bool negative;

  explicit DecimalParts(Decimal d)
      : number(U128(d.high) << 64 | d.low), scale(d.scale), negative(d.negative) {}

  // Checks nothing: a number above `LARGEST` would lose its upper bits in the casts, so callers
  // must bring it into range first.
  static Decimal Make(U128 number, int scale, bool negative) {
    return {std::uint64_t(number), std::uint32_t(number >> 64), std::uint8_t(scale), negative};
  }
  static Decimal Largest(bool negative) { return Make(LARGEST, 0, negative); }

  /// The decimal next to number / 10^scale.
  static Decimal Fit(Wide number, int scale, bool negative) {
    if (number == 0) return Make(0, std::clamp(scale, 0, MOST_PLACES), false);
    // Stops as soon as the number is too large, leaving the scale below zero; the test against
    // `surplus` then turns it into the largest number.
    for (; scale < 0 && number <= LARGEST; ++scale) number *= 10;
    // Finds the fewest digits to drop so that at most 28 places remain and the rest fits 96 bits.
    // The bound of 49 keeps the product below within 256 bits, as 2^96 * 10^48 still fits and ten
    // times that doesn't.
    int surplus = std::max(scale - MOST_PLACES, 0);
    while (surplus < 49 && number >= (Wide(LARGEST) + 1) * POWERS[std::size_t(surplus)]) ++surplus;
    // Only digits behind the point may be dropped.
    if (scale < surplus) return Largest(negative);
    if (surplus == 0) return Make(U128(number), scale, negative);
    // Numbers that get here stay far below half of 10^60, so they round to zero, and `POWERS` has
    // no entry to divide by.
    if (surplus >= int(POWERS.size())) return Make(0, MOST_PLACES, false);

    const Wide unit = POWERS[std::size_t(surplus)], kept = number / unit;
    const bool grows = GrowsBy(number - kept * unit, unit, bool(kept & 1), negative, Rounding::HalfToEven);
    // Growing can turn `LARGEST` into one more than fits, so the result is fitted again.
    return Fit(kept + grows, scale - surplus, negative);
  }

  /// Without zeros at the end, as long as `places` stay.
  static Decimal Shorten(Decimal d, int places) {
    DecimalParts parts(d);
    for (; parts.scale > places && parts.number % 10 == 0; --parts.scale) parts.number /= 10;
    return Make(parts.number, parts.scale, parts.negative);
  }

  template <class T>
  static Decimal FromFloating(T number, int digits) {
    if (std::isnan(number)) return {};
    if (std::isinf(number)) return Largest(number < 0);
    char text[40];
    const auto end =
        std::to_chars(text, text + sizeof text, number, std::chars_format::scientific, digits - 1).ptr;
    return Shorten(*Decimal::Parse({text, end}), 0);
  }

  template <class T>
  static T ToWhole(Decimal d) {
    const DecimalParts parts(d.Truncate());
    // The negative side reaches one further: for 32 bits, -3000000000 is held at 2147483648 and
    // negated to the lowest value.
    const U128 limit = U128(std::numeric_limits<T>::max()) + parts.negative;
    const auto magnitude = std::uint64_t(std::min(parts.number, limit));
    return T(parts.negative ? -magnitude : magnitude);
  }
};

Decimal::Decimal(double number) : Decimal(DecimalParts::FromFloating(number, 15)) {}
Decimal::Decimal(float number) : Decimal(DecimalParts::FromFloating(number, 7)) {}

std::optional<Decimal> Decimal::Parse(std::string_view text) {
  text = Trim(text);
  const bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);

  Wide number = 0;
  int scale = 0, digits = 0, fraction = 0;
  bool more = false;
  std::size_t at = 0;
  for (; at < text.size(); ++at) {
    const char c = text[at];
    if (c == '.' && !fraction) {
      fraction = 1;
    } else if (c >= '0' && c <= '9') {
      ++digits;
      // Of so many digits the rest only matters by being there at all.
      const bool counts = number < POWERS[55];
      if (counts) number = number * 10 + unsigned(c - '0');
      if (!counts && c != '0') more = true;
      // A stored digit behind the point adds a place. One left out before the point takes a place
      // away, so the magnitude stays right; one left out behind it changes nothing.
      scale += fraction - !counts;
    } else if (c != ',' || fraction || !digits) {
      break;
    }
  }
  if (!digits) return std::nullopt;
  // A last 1 stands for the digits left out, so that what looks like an exact half still rounds
  // up.
  if (more) number = number * 10 + 1, ++scale;

  if (at < text.size()) {
    if (text[at] != 'e' && text[at] != 'E') return std::nullopt;
    const char* start = text.data() + at + 1;
    const char* const end = text.data() + text.size();
    // `from_chars` takes no plus sign, so it is skipped here, but not in "+-5", which must fail.
    if (end - start > 1 && start[0] == '+' && start[1] != '-') ++start;
    int exponent = 0;
    const auto [rest, error] = std::from_chars(start, end, exponent);
    if (rest != end || (error != std::errc() && error != std::errc::result_out_of_range)) return std::nullopt;
    if (error != std::errc()) exponent = *start == '-' ? -1000 : 1000;
    // "1.5e3" arrives as 15 with scale 1 and leaves with scale -2, which `Fit` makes 1500.
    scale -= std::clamp(exponent, -1000, 1000);
  }
  return DecimalParts::Fit(number, scale, negative);
}

std::string Decimal::Text() const {
  const DecimalParts parts(*this);
  constexpr std::uint64_t HALF = 10'000'000'000'000'000'000u;
  std::string digits = std::to_string(std::uint64_t(parts.number % HALF));
  if (const auto front = std::uint64_t(parts.number / HALF)) {
    // The lower half needs its leading zeros once something stands before it.
    digits.insert(0, 19 - digits.size(), '0');
    digits.insert(0, std::to_string(front));
  }
  if (scale) {
    // 5 with scale 2 becomes "005" and then "0.05".
    if (digits.size() <= scale) digits.insert(0, scale + 1 - digits.size(), '0');
    digits.insert(digits.size() - scale, 1, '.');
  }
  if (negative) digits.insert(0, 1, '-');
  return digits;
}

Decimal::operator double() const {
  const std::string text = Text();
  double number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

std::int32_t Decimal::ToInt() const { return DecimalParts::ToWhole<std::int32_t>(*this); }
std::int64_t Decimal::ToInt64() const { return DecimalParts::ToWhole<std::int64_t>(*this); }

Decimal Decimal::Round(int places, Rounding rounding) const {
  places = std::clamp(places, 0, MOST_PLACES);
  // Never adds zeros: 1.5 rounded to 2 places stays 1.5.
  if (scale <= places) return *this;
  const DecimalParts parts(*this);
  const U128 unit = U128(POWERS[std::size_t(scale - places)]), kept = parts.number / unit;
  const bool grows = GrowsBy(parts.number % unit, unit, kept & 1, negative, rounding);
  return DecimalParts::Make(kept + grows, places, negative);
}

Decimal operator+(Decimal first, Decimal second) {
  const DecimalParts a(first), b(second);
  const int scale = std::max(a.scale, b.scale);
  Wide x = a.number, y = b.number;
  if (a.scale != scale) x *= POWERS[std::size_t(scale - a.scale)];
  if (b.scale != scale) y *= POWERS[std::size_t(scale - b.scale)];
  if (a.negative == b.negative) return DecimalParts::Fit(x + y, scale, a.negative);
  // The numbers are unsigned, so the smaller is taken from the larger, whose sign wins: 1.50 + -2
  // is 200 - 150 at scale 2, or -0.50.
  return x >= y ? DecimalParts::Fit(x - y, scale, a.negative) : DecimalParts::Fit(y - x, scale, b.negative);
}

Decimal operator*(Decimal first, Decimal second) {
  const DecimalParts a(first), b(second);
  return DecimalParts::Fit(Wide(a.number) * b.number, a.scale + b.scale, a.negative != b.negative);
}

Decimal operator/(Decimal first, Decimal second) {
  const DecimalParts a(first), b(second);
  const bool negative = a.negative != b.negative;
  if (b.number == 0) return a.number == 0 ? Decimal() : DecimalParts::Largest(negative);

  // Long division: a digit at a time, as many as there is room for.
  const int usualPlaces = std::max(a.scale - b.scale, 0);
  U128 quotient = a.number / b.number, rest = a.number % b.number;
  int scale = a.scale - b.scale;
  // Each turn moves one digit from `rest` to `quotient`: 1 / 8 goes through 0, 1, 12 and 125,
  // ending at scale 3. Below scale 0 it must go on even without a rest, as whole digits are still
  // owed.
  for (; scale < 0 || (rest != 0 && scale < MOST_PLACES); ++scale) {
    const U128 longer = quotient * 10 + rest * 10 / b.number;
    if (longer > LARGEST) break;
    quotient = longer;
    rest = rest * 10 % b.number;
  }
  if (scale < 0) return DecimalParts::Largest(negative);
  if (rest == 0) return DecimalParts::Make(quotient, scale, negative);
  const bool grows = GrowsBy(rest, b.number, quotient & 1, negative, Rounding::HalfToEven);
  return DecimalParts::Shorten(DecimalParts::Fit(quotient + grows, scale, negative), usualPlaces);
}

void PrintTo(const Decimal& number, std::ostream* out) { *out << number.Text(); }

std::weak_ordering operator<=>(Decimal first, Decimal second) {
  const DecimalParts a(first), b(second);
  if (a.negative != b.negative) return a.negative ? std::weak_ordering::less : std::weak_ordering::greater;
  const int scale = std::max(a.scale, b.scale);
  const Wide x = a.number * POWERS[std::size_t(scale - a.scale)],
             y = b.number * POWERS[std::size_t(scale - b.scale)];
  if (x == y) return std::weak_ordering::equivalent;
  // Among negative numbers the larger magnitude is the lesser one.
  return (x < y) != a.negative ? std::weak_ordering::less : std::weak_ordering::greater;
}

}  // namespace Velmora
