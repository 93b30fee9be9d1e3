/*
 * Checks decimal arithmetic against exact whole-number arithmetic on random pairs, and reading,
 * writing, rounding and conversion against tables. For the random pairs, Exact turns each operand
 * into a big integer and a count of places, and Check then judges whether a result is the nearest
 * number that can be held. Exact takes its digits from Text(), so the arithmetic checks lean on
 * that text being right. Results beyond the range are expected to stop at the largest number.
 */
#include <boost/multiprecision/cpp_int.hpp>
#include <gtest/gtest.h>
#include <random>
#include <type_traits>

#include "engine/value/Decimal.h"

namespace Velmora {
namespace {

static_assert(sizeof(Decimal) == 16);
// Both directions need a written cast, so binary rounding can't slip into a sum unnoticed.
static_assert(!std::is_convertible_v<double, Decimal> && !std::is_convertible_v<Decimal, double>);

std::string Read(std::string_view text) {
  const auto number = Decimal::Parse(text);
  return number ? number->Text() : "none";
}

/// The same numbers in plain, slow, exact arithmetic.
using Big = boost::multiprecision::int512_t;
// The value is number / 10^places.
struct Exact {
  Big number = 0;
  int places = 0;

  explicit Exact(Decimal d) {
    for (const char c : d.Text()) {
      if (c >= '0' && c <= '9') number = number * 10 + (c - '0');
      // The 1000 marks that the point was seen, and the digits after it count on from there: 1.25
      // ends at 1002, which leaves 2 places. Without a point the count stays 0, and max keeps it
      // there.
      if (c == '.') places = 1000;
      if (places && c != '.') ++places;
    }
    places = std::max(places - 1000, 0);
    if (d.IsNegative()) number = -number;
  }
};
Big Power(int exponent) { return exponent == 0 ? Big(1) : 10 * Power(exponent - 1); }
Big Size(Big number) { return number < 0 ? -number : number; }
const Big LARGEST = (Big(1) << 96) - 1;

/// Whether `result` is the decimal nearest to above / below, with as many digits as there is room for.
std::string Check(Decimal result, Big above, Big below) {
  // The comparisons below multiply by `below`, which holds only while it is positive. A division
  // by a negative number brings it in negative.
  if (below < 0) above = -above, below = -below;
  Exact r(result);
  if (Size(above) >= LARGEST * below) return Size(r.number) == LARGEST && r.places == 0 ? "" : "not held";
  // Zeros at the end may have been left out.
  for (; r.places < 28 && Size(r.number) * 10 <= LARGEST; ++r.places) r.number *= 10;
  // Multiplied out, nothing needs dividing. For 1 / 3 the result has 28 threes, so 3 * r.number is
  // 10^28 - 1 and the error is 1. Twice that isn't more than 3, so the result is the nearest.
  const Big error = Size(r.number * below - above * Power(r.places));
  if (error == 0) return "";
  if (2 * error > below) return "not the nearest";
  // At exactly half a step both neighbours are equally near, and the one with an even last digit
  // must win.
  if (2 * error == below && r.number % 2 != 0) return "half not to even";
  return "";
}

TEST(DecimalTest, ArithmeticIsExactOrRoundedOnceOnRandomPairs) {
  // The fixed seed gives the same pairs in each run, so a failure can be repeated.
  std::mt19937_64 random(7);
  // Gives 1 to 29 digits, at least a third of them zeros on average, so zeros at the end and zero
  // divisors turn up. Three times in four a point goes in before one of the digits. Parse limits
  // what is too large, and Exact later starts from that limited number.
  const auto any = [&] {
    std::string digits;
    for (std::size_t i = random() % 29 + 1; i > 0; --i)
      digits += char('0' + (random() % 3 ? random() % 10 : 0));
    if (random() % 4) digits.insert(random() % digits.size(), ".");
    return *Decimal::Parse((random() % 2 ? "-" : "") + digits);
  };
  for (int i = 0; i < 20'000; ++i) {
    const Decimal a = any(), b = any();
    const Exact x(a), y(b);
    const std::string pair = a.Text() + " and " + b.Text();
    // Each number is multiplied by the other's power of ten, so both stand over 10^(x.places +
    // y.places). In the quotient that common part cancels out.
    const Big xWide = x.number * Power(y.places), yWide = y.number * Power(x.places);
    ASSERT_EQ(Check(a + b, xWide + yWide, Power(x.places + y.places)), "") << pair;
    ASSERT_EQ(Check(a - b, xWide - yWide, Power(x.places + y.places)), "") << pair;
    ASSERT_EQ(Check(a * b, x.number * y.number, Power(x.places + y.places)), "") << pair;
    if (y.number != 0) ASSERT_EQ(Check(a / b, xWide, yWide), "") << pair;
    ASSERT_EQ(a < b, xWide < yWide) << pair;
    ASSERT_EQ(a == b, xWide == yWide) << pair;
    ASSERT_EQ(Decimal::Parse(a.Text())->Text(), a.Text());
  }
}

TEST(DecimalTest, KeepsItsDigits) {
  EXPECT_EQ((12.50_dec * 2).Text(), "25.00");
  EXPECT_EQ((1.5_dec + 0.25_dec).Text(), "1.75");
  // Zeros at the end are kept and not needed for the value: 10.00 / 4 is 2.50, while 1 / 4 takes
  // just the places it needs. Equality ignores them.
  EXPECT_EQ((10.00_dec / 4).Text(), "2.50");
  EXPECT_EQ((Decimal(1) / 4).Text(), "0.25");
  EXPECT_EQ((1 / 3_dec).Text(), "0.3333333333333333333333333333");
  EXPECT_EQ((-0.00_dec).Text(), "0.00");
  EXPECT_EQ(Decimal(INT64_MIN).Text(), "-9223372036854775808");
  EXPECT_EQ(12.50_dec, 12.5_dec);
}

TEST(DecimalTest, WhatIsTooLargeStaysAtTheLargestNumber) {
  const Decimal most = Decimal::Max();
  EXPECT_EQ(most.Text(), "79228162514264337593543950335");
  EXPECT_EQ(most * most, most);
  EXPECT_EQ(most * -2, -most);
  EXPECT_EQ(most + 1, most);
  // Dividing by zero doesn't throw: the result is the largest number with the dividend's sign, and
  // zero for 0 / 0.
  EXPECT_EQ(-5 / Decimal(0), -most);
  EXPECT_EQ(Decimal(0) / 0, 0);
  EXPECT_EQ(most / 0.5_dec, most);
}

TEST(DecimalTest, IsReadFromText) {
  // There is room for 28 places. A 5 in the 29th is a tie and goes to the even 8, but a single 1
  // far behind it makes it more than half, and the 8 becomes 9. Huge exponents end at the largest
  // number or at zero.
  const std::pair<const char*, const char*> cases[] = {
      {"12.50", "12.50"},
      {" -0.5 ", "-0.5"},
      {"+1,234,567.8", "1234567.8"},
      {".5", "0.5"},
      {"5.", "5"},
      {"1.5e3", "1500"},
      {"25E-4", "0.0025"},
      {"1e400", "79228162514264337593543950335"},
      {"1e-99999999999", "0.0000000000000000000000000000"},
      {"0.12345678901234567890123456785", "0.1234567890123456789012345678"},
      {"0.12345678901234567890123456785000000000000000000000000000000000000001",
       "0.1234567890123456789012345679"},
      {"", "none"},
      {"ten", "none"},
      {"1.2.3", "none"},
      {"1e", "none"},
      {"1e5x", "none"},
      {"-", "none"},
      {"1 2", "none"},
  };
  for (const auto& [text, number] : cases) EXPECT_EQ(Read(text), number) << text;
}

TEST(DecimalTest, RoundsAndTruncates) {
  struct Case {
    Decimal number;
    int places;
    Rounding rounding;
    const char* text;
  };
  // Down and Up go by the number line, so -1.2 goes down to -2, while TowardZero drops the
  // fraction. Asking for more places than there are adds no zeros.
  const Case cases[] = {
      {2.5_dec, 0, Rounding::HalfToEven, "2"},      {3.5_dec, 0, Rounding::HalfToEven, "4"},
      {-2.5_dec, 0, Rounding::HalfAway, "-3"},      {2.49_dec, 0, Rounding::HalfAway, "2"},
      {1.005_dec, 2, Rounding::HalfToEven, "1.00"}, {-1.2_dec, 0, Rounding::Down, "-2"},
      {-1.9_dec, 0, Rounding::TowardZero, "-1"},    {1.2_dec, 0, Rounding::Up, "2"},
      {1.5_dec, 2, Rounding::HalfToEven, "1.5"},
  };
  for (const Case& c : cases)
    EXPECT_EQ(c.number.Round(c.places, c.rounding).Text(), c.text) << c.number.Text();

  // Conversion to whole numbers drops the fraction, and what doesn't fit stops at the type's own
  // limit.
  EXPECT_EQ((-3.99_dec).ToInt(), -3);
  EXPECT_EQ((3'000'000'000.7_dec).ToInt(), INT32_MAX);
  EXPECT_EQ((-3'000'000'000_dec).ToInt(), INT32_MIN);
  EXPECT_EQ(Decimal::Max().ToInt64(), INT64_MAX);
  EXPECT_EQ((-Decimal::Max()).ToInt64(), INT64_MIN);
}

TEST(DecimalTest, ConvertsFromAndToFloatingPoint) {
  // The sum is 0.30000000000000004 as a double, and its last digits are rounded away. A float is
  // read with a float's precision, so 1.1f doesn't show the digits that widening it would add.
  EXPECT_EQ(Decimal(0.1 + 0.2).Text(), "0.3");
  EXPECT_EQ(Decimal(1.1f).Text(), "1.1");
  EXPECT_EQ(Decimal(-1500.0).Text(), "-1500");
  EXPECT_EQ(Decimal(1e300), Decimal::Max());
  EXPECT_EQ(Decimal(std::nan("")), 0);
  EXPECT_EQ(double(0.1_dec), 0.1);
  EXPECT_EQ(double(-123456789012345678.9_dec), -123456789012345678.9);
}

TEST(DecimalTest, AnExponentHasOneSignAtMost) {
  EXPECT_FALSE(Decimal::Parse("1e+-5"));
  EXPECT_EQ(Decimal::Parse("1e+2"), Decimal(100));
}

}  // namespace
}  // namespace Velmora
