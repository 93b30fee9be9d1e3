/*
 * Writes numbers by pattern through NumberText, and puts values of several types into texts
 * through Format. A placeholder names its argument by index and may add a width and a pattern,
 * which for numbers follows the same rules as NumberText. A format that can't be read, or that
 * asks for an argument that isn't there, comes back unchanged instead of throwing.
 */
#include <gtest/gtest.h>

#include "engine/value/Format.h"

namespace Velmora {
namespace {

NAMED_ENUM(Suit, Clubs, Hearts);

TEST(FormatTest, WritesNumbersByPattern) {
  struct Case {
    Decimal number;
    const char* pattern;
    const char* text;
  };
  // A comma between digit places groups by thousands, and each one after the last place divides by
  // 1000: 15500000 with two is 15.5 and rounds to 16. Halves go away from zero, and a result of
  // zero loses its minus. Semicolons part the patterns for positive, negative and zero; the
  // negative one writes its own sign.
  const Case cases[] = {
      {1234567, "#,###0", "1,234,567"},
      {0, "#,###0", "0"},
      {999.5_dec, "#,###0", "1,000"},
      {-0.5_dec, "#,##0", "-1"},
      {-0.4_dec, "#,##0", "0"},
      {0, "#,# ", " "},
      {10000, "#,# ", "10,000 "},
      {10001, "#,##0, K", "10 K"},
      {15500000, "#,##0,, M", "16 M"},
      {9999999, "#,##0, K", "10,000 K"},
      {1234567890123456_dec, "#,##0,,,, T", "1,235 T"},
      {12.5_dec, "0.00", "12.50"},
      {12.5_dec, "0.##", "12.5"},
      {12, "0.##", "12"},
      {0.5_dec, "#.0", ".5"},
      {7, "00", "07"},
      {5551234567, "(000) 000-0000", "(555) 123-4567"},
      {0.125_dec, "0.0%", "12.5%"},
      {5, "+0;-0;none", "+5"},
      {-5, "+0;less 0;none", "less 5"},
      {0, "+0;-0;none", "none"},
      {5, "0' 0;'", "5 0;"},
      {5, "0\\0", "50"},
      {1234.5_dec, "N", "1,234.50"},
      {1234.5_dec, "N0", "1,235"},
      {1.99_dec, "C", "$1.99"},
      {-1.99_dec, "C", "-$1.99"},
      {7, "D3", "007"},
      {1.25_dec, "F1", "1.3"},
      {1.50_dec, "", "1.50"},
      {5, "'open", "open"},
      {Decimal::Max(), "N28", "79,228,162,514,264,337,593,543,950,335.0000000000000000000000000000"},
  };
  for (const Case& c : cases) EXPECT_EQ(NumberText(c.number, c.pattern), c.text) << c.pattern;
}

TEST(FormatTest, PutsValuesIntoTexts) {
  EXPECT_EQ(Format("{1} {0:#,##0} {0}", 1500, "x"), "x 1,500 1500");
  EXPECT_EQ(Format("<sprite name=chip> {0}", 12.50_dec), "<sprite name=chip> 12.50");
  EXPECT_EQ(Format("{0} {1} {2} {3}", true, 1.5f, 150.0, 0.1f), "True 1.5 150 0.1");
  EXPECT_EQ(Format("{0} {1}", Suit::Hearts, TimeSpan::FromMinutes(90)), "Hearts 01:30:00");
  EXPECT_EQ(Format("{0:MMMM dd, yyyy}|{0:d}", DateTime(2020, 3, 4)), "March 04, 2020|3/4/2020");
  // Doubled braces stand for one. A positive width fills up on the left, a negative one on the
  // right.
  EXPECT_EQ(Format("{{{0,4}|{0,-4}}}", 12), "{  12|12  }");
  EXPECT_EQ(Format("%s %n %d"), "%s %n %d");
}

TEST(FormatTest, ABadFormatIsReturnedAsItIs) {
  // The one argument is 5, so {1} asks for too much. The whole format comes back even where an
  // earlier {0} could have been filled.
  for (const char* format : {"{0} {1}", "{", "}", "{0", "{}", "{x}", "{-1}", "{99999999999}", "{0 }", "{0,}",
                             "{0,999999999}", "a {0} }"})
    EXPECT_EQ(Format(format, 5), format);
}

TEST(FormatTest, FloatingPointNumbersReadBack) {
  // The digits are as many as it takes to read the same double back. Very large and very small
  // numbers change to an exponent of at least two digits.
  const std::pair<double, const char*> cases[] = {
      {100000, "100000"},   {0.1 + 0.2, "0.30000000000000004"},
      {-0.0001, "-0.0001"}, {1e20, "1E+20"},
      {1.5e-7, "1.5E-07"},  {0, "0"},
  };
  for (const auto& [number, text] : cases) EXPECT_EQ(NumberText(number), text);
}

TEST(FormatTest, APatternWithoutWholePlacesLosesNoDigits) {
  // With no place before the point the whole part is still written in full, and just a zero is
  // left out.
  EXPECT_EQ(Format("{0:$.00}", *Decimal::Parse("12.5")), "$12.50");
  EXPECT_EQ(Format("{0:$.00}", *Decimal::Parse("0.5")), "$.50");
}

}  // namespace
}  // namespace Velmora
