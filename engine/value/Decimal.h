#pragma once
#include <compare>
#include <concepts>
#include <cstdint>
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>

namespace Velmora {

enum class Rounding { HalfToEven, HalfAway, TowardZero, Down, Up };

/// An exact decimal number for everything of value: up to 28 digits, of which up to 28 behind the point.
/// Keeps the digits it was given, so 12.50 * 2 is written 25.00. No operation fails: what is too large stays
/// at the largest number, and what has too many digits is rounded, halves to even.
class Decimal {
 public:
  constexpr Decimal() = default;
  template <std::integral T>
  constexpr Decimal(T whole)
      : low(whole < 0 ? -std::uint64_t(whole) : std::uint64_t(whole)), negative(whole < 0) {}
  explicit Decimal(double number);  ///< its first 15 digits, which is what was meant: 0.1 is 0.1
  explicit Decimal(float number);   ///< 7 digits

  static constexpr Decimal Max() { return {~0ull, ~0u, 0, false}; }
  /// "-1,234.50" or "1.5e3", white space around it allowed.
  static std::optional<Decimal> Parse(std::string_view text);

  std::string Text() const;  ///< plain digits, never an exponent
  explicit operator double() const;
  explicit operator float() const { return float(double(*this)); }
  /// Without the fraction; held at the limits of the type.
  std::int32_t ToInt() const;
  std::int64_t ToInt64() const;

  Decimal Round(int places = 0, Rounding rounding = Rounding::HalfToEven) const;
  Decimal Truncate() const { return Round(0, Rounding::TowardZero); }
  Decimal Floor() const { return Round(0, Rounding::Down); }
  Decimal Abs() const { return {low, high, scale, false}; }
  int Places() const { return scale; }  ///< digits behind the point, zeros included
  bool IsNegative() const { return negative; }

  Decimal operator-() const { return {low, high, scale, !negative}; }
  friend Decimal operator+(Decimal a, Decimal b);
  friend Decimal operator-(Decimal a, Decimal b) { return a + -b; }
  friend Decimal operator*(Decimal a, Decimal b);
  friend Decimal operator/(Decimal a, Decimal b);  ///< by zero: the largest number of the sign; 0 / 0 is 0
  Decimal& operator+=(Decimal b) { return *this = *this + b; }
  Decimal& operator-=(Decimal b) { return *this = *this - b; }
  Decimal& operator*=(Decimal b) { return *this = *this * b; }
  Decimal& operator/=(Decimal b) { return *this = *this / b; }
  friend std::weak_ordering operator<=>(Decimal a, Decimal b);
  friend bool operator==(Decimal a, Decimal b) { return (a <=> b) == 0; }

 private:
  friend struct DecimalParts;
  friend consteval Decimal operator""_dec(const char* digits);
  constexpr Decimal(std::uint64_t low, std::uint32_t high, std::uint8_t scale, bool negative)
      : low(low), high(high), scale(scale), negative(negative && (low || high)) {}

  // The number is (high, low) / 10^scale.
  std::uint64_t low = 0;
  std::uint32_t high = 0;
  std::uint8_t scale = 0;
  bool negative = false;
};

/// How a failed test shows it.
void PrintTo(const Decimal& number, std::ostream* out);

/// `0.05_dec`
consteval Decimal operator""_dec(const char* digits) {
  unsigned __int128 number = 0;
  std::uint8_t scale = 0;
  bool fraction = false;
  for (; *digits; ++digits) {
    if (*digits == '\'') continue;
    if (*digits == '.' && !fraction) {
      fraction = true;
      continue;
    }
    if (*digits < '0' || *digits > '9') throw "a decimal is written with digits and a point";
    number = number * 10 + unsigned(*digits - '0');
    scale += fraction;
    if (number >> 96 || scale > 28) throw "a decimal has up to 28 digits";
  }
  return {std::uint64_t(number), std::uint32_t(number >> 64), scale, false};
}

}  // namespace Velmora
