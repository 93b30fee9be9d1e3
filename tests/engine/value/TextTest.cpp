#include <algorithm>
#include <gtest/gtest.h>

#include "engine/value/Random.h"
#include "engine/value/Text.h"

namespace Velmora {
namespace {

TEST(TextTest, PiecesAreSplitJoinedAndReplaced) {
  EXPECT_EQ(Split("a,,b,", ","), (std::vector<std::string_view>{"a", "", "b", ""}));
  EXPECT_EQ(Split("", ","), std::vector<std::string_view>{""});
  EXPECT_EQ(Join({"a", "b", ""}, ", "), "a, b, ");
  EXPECT_EQ(Replace("{n} of {n}", "{n}", "{n}{n}"), "{n}{n} of {n}{n}");
  EXPECT_EQ(Replace("{n}{n}", "{n}", ""), "");
  EXPECT_EQ(Replace("abc", "", "x"), "abc");
  EXPECT_EQ(Trim(" \t a b\r\n"), "a b");
  EXPECT_EQ(Trim("  "), "");
}

TEST(TextTest, CodePointsGoBothWaysAndDamageIsMarked) {
  const std::string text = "aé€🂡";
  EXPECT_EQ(CodePoints(text), U"aé€🂡");
  EXPECT_EQ(FromCodePoints(CodePoints(text)), text);
  const std::pair<const char*, std::u32string_view> damaged[] = {
      {"\xC3", U"\uFFFD"},           {"\xE2\x82x", U"\uFFFD\uFFFDx"},         {"\x80y", U"\uFFFDy"},
      {"\xC0\x80", U"\uFFFD\uFFFD"}, {"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"}, {"\xFF", U"\uFFFD"},
  };
  for (const auto& [bytes, points] : damaged) EXPECT_EQ(CodePoints(bytes), points);
}

TEST(TextTest, NamesAreOrderedAsReadersExpect) {
  const std::vector<std::string> ordered = {"",      "-x", "9",   "adam", "Adam", "ädam",
                                            "Adams", "Bo", "bob", "Bob",  "zoe"};
  std::vector<std::string> names = ordered;
  Random random(3);
  for (int i = 0; i < 20; ++i) {
    random.Shuffle(names);
    std::sort(names.begin(), names.end(), [](auto& a, auto& b) { return CompareNames(a, b) < 0; });
    EXPECT_EQ(names, ordered);
  }
  EXPECT_EQ(CompareNames("BOB", "bob", LetterCase::Ignored), 0);
}

TEST(RandomTest, IsTheSameForTheSameSeedAndKeepsItsRange) {
  Random one(42), same(42);
  std::vector<int> counts(6);
  for (int i = 0; i < 60'000; ++i) {
    const int number = one.Whole(-3, 3);
    ASSERT_EQ(number, same.Whole(-3, 3));
    ASSERT_TRUE(number >= -3 && number < 3);
    ++counts[std::size_t(number + 3)];
  }
  for (const int count : counts) EXPECT_NEAR(count, 10'000, 500);
  for (int i = 0; i < 1000; ++i) {
    const float number = one.Float(-1, 1);
    ASSERT_TRUE(number >= -1 && number < 1);
  }
  EXPECT_EQ(one.Whole(0), 0);
  EXPECT_EQ(one.Whole(5, 5), 5);
  one.Whole(INT32_MIN, INT32_MAX);
}

}  // namespace
}  // namespace Velmora
