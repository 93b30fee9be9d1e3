#include <gtest/gtest.h>

#include "engine/value/NamedEnum.h"

namespace Velmora {
namespace {

NAMED_ENUM(Speed, Normal, Fast = 5, Turbo, Below = -2, Same = Fast, Wide = 0x10, /* a comment */ Last, );
NAMED_FLAGS(Moves, None = 0, Hit = 1 << 0, Stand = 1 << 1, Split = 4, Both = Hit | Stand);
struct Seat {
  NAMED_MEMBER_ENUM(Place, Left, Middle, Right);
};

TEST(NamedEnumTest, NamesHaveTheirEnumerationsValues) {
  const std::pair<const char*, Speed> names[] = {
      {"Normal", Speed::Normal}, {"Fast", Speed::Fast}, {"Turbo", Speed::Turbo},
      {"Below", Speed::Below},   {"Wide", Speed::Wide}, {"Last", Speed::Last},
  };
  for (const auto& [name, value] : names) {
    EXPECT_EQ(NameOf(value), name);
    EXPECT_EQ(FromName<Speed>(name), value);
  }
  EXPECT_EQ(FromName<Speed>("Same"), Speed::Fast);
  EXPECT_EQ(AllOf<Speed>().size(), 7u);
  EXPECT_EQ(NameOf(Seat::Place::Right), "Right");
}

TEST(NamedEnumTest, AreReadInAnyCaseByNumberOrAsAListOfFlags) {
  EXPECT_EQ(FromName<Speed>(" tURBO"), Speed::Turbo);
  EXPECT_EQ(FromName<Speed>("77"), Speed(77));
  EXPECT_EQ(FromName<Speed>("-2"), Speed::Below);
  EXPECT_EQ(FromName<Moves>("hit, Split"), Moves::Hit | Moves::Split);
  for (const char* wrong : {"", "Slow", "5x", "Hit Stand", "Fast,"})
    EXPECT_EQ(FromName<Speed>(wrong), std::nullopt);
}

TEST(NamedEnumTest, UnnamedValuesAreFlagsOrNumbers) {
  EXPECT_EQ(NameOf(Moves::Hit | Moves::Split), "Hit, Split");
  EXPECT_EQ(NameOf(Moves::Hit | Moves::Stand), "Both");
  EXPECT_EQ(NameOf(Moves(9)), "9");
  EXPECT_EQ(NameOf(Speed(21)), "21");
  EXPECT_TRUE(Has(Moves::Both, Moves::Hit));
  EXPECT_FALSE(Has(Moves::Hit, Moves::Both));
}

}  // namespace
}  // namespace Velmora
