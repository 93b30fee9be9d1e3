/*
 * Checks the reward catalogue and the wallet as plain data, without starting the game. Small
 * hand-made lists go into each constructor, and the tests compare the names, ids and order that
 * the queries give back. The values sit on the borders of the rules: prices at the edge of a
 * bracket, equal prices, two partners of one name, and rewards with two states or none.
 */
#include <gtest/gtest.h>

#include "game/rewards/RewardCatalogue.h"
#include "game/rewards/Wallet.h"

namespace Velmora {
namespace {

using Names = std::vector<std::string>;

template <class Rewards>
Names NamesIn(const Rewards& rewards) {
  Names names;
  for (const auto& reward : rewards) names.push_back(reward->name);
  return names;
}

TEST(RewardCatalogueTest, RewardsAreOrderedAndFiledByCategoryPriceAndPartner) {
  using enum RewardCategory;
  using enum RewardPriceBracketEnum;
  const RewardCatalogue catalogue({{1, "picture", "logo"}, {2, "picture", "logo"}},
                                  {{.typeId = 11, .propertyId = 2, .name = "cheap", .value = 9'999},
                                   {.typeId = 13, .name = "nearly", .value = 19999.5_dec},
                                   {.typeId = 1, .name = "Zoo", .value = 10'000, .featured = true},
                                   {.typeId = 4, .name = "aria", .value = 10'000, .featured = true},
                                   {.typeId = 7, .name = "huge", .value = std::int64_t(5'000'000'000)}},
                                  {{1, "Partner"}, {2, "Partner"}});
  EXPECT_EQ(NamesIn(catalogue.GetRewardsListSortedByPrice()),
            (Names{"huge", "aria", "Zoo", "cheap", "nearly"}));
  EXPECT_EQ(NamesIn(catalogue.GetRewardsForPriceBracket(Range0To10k)), Names{"cheap"});
  // A lower bound belongs to its bracket, so 10,000 is here while 9,999 is not, and 19999.5 still
  // counts as below 20,000. At equal price aria precedes Zoo, though Zoo is given first and a byte
  // comparison would put the capital first.
  EXPECT_EQ(NamesIn(catalogue.GetRewardsForPriceBracket(Range10kTo20k)), (Names{"aria", "Zoo", "nearly"}));
  EXPECT_EQ(NamesIn(catalogue.GetRewardsForPriceBracket(Range50kPlus)), Names{"huge"});
  EXPECT_EQ(catalogue.GetCategoryList(), (std::vector{Rooms, Shows, Other, Casino, Experiences}));
  // Only "cheap" names a property, number 2, so property 1 drops out of this list.
  ASSERT_EQ(catalogue.GetPropertyList(true).size(), 1u);
  EXPECT_EQ(catalogue.GetPropertyList(true)[0].id, 2);
  // Two partners share this name and the first one given wins; the lookup minds upper and lower
  // case.
  EXPECT_EQ(catalogue.GetPurchaseRestrictionsForPartner("Partner")->partnerId, 1);
  EXPECT_FALSE(catalogue.GetPurchaseRestrictionsForPartner("partner"));
  EXPECT_EQ(catalogue.GetProperty(2)->id, 2);
  EXPECT_FALSE(catalogue.GetProperty(3));
  EXPECT_EQ(catalogue.GetPropertyNameById(1), "<undefined>");

  std::vector<RewardCategory> byName = catalogue.GetCategoryList();
  // Other goes last, although the alphabet would put it before Rooms.
  std::ranges::sort(byName, SortRewardCategoryDataByName);
  EXPECT_EQ(byName, (std::vector{Casino, Experiences, Rooms, Shows, Other}));
}

TEST(RewardCatalogueTest, EachBracketHoldsThePricesBetweenItsBounds) {
  for (const RewardPriceBracketEnum bracket : AllOf<RewardPriceBracketEnum>()) {
    const PriceBracket& range = GetPriceBracket(bracket);
    // Brackets are half open: upperPrice already belongs to the next one, so upperPrice - 1 is the
    // last whole price inside.
    for (const int price : {range.lowPrice, range.upperPrice - 1})
      EXPECT_EQ(GetPriceBracketForValue(price), bracket) << range.label;
  }
}

TEST(RewardCatalogueTest, TheWalletListsTheNewestFirstInEverySectionThatFits) {
  // A higher transactionId counts as newer, so 12 comes before 5. A reward may sit in two
  // sections, as "both" does, and one without a flag is in none of these four.
  const Wallet wallet({{.transactionId = 5, .name = "old", .isReserved = true},
                       {.transactionId = 12, .name = "new", .isReserved = true},
                       {.transactionId = 7, .name = "both", .isRedeemed = true, .isExpired = true},
                       {.transactionId = 8, .name = "canceled", .isCanceled = true},
                       {.transactionId = 9, .name = "nowhere"}});
  EXPECT_EQ(NamesIn(wallet.Rewards(WalletSection::Pending)), (Names{"new", "old"}));
  EXPECT_EQ(NamesIn(wallet.Rewards(WalletSection::Redeemed)), Names{"both"});
  EXPECT_EQ(NamesIn(wallet.Rewards(WalletSection::Expired)), Names{"both"});
  EXPECT_EQ(NamesIn(wallet.Rewards(WalletSection::Refunded)), Names{"canceled"});
}

}  // namespace
}  // namespace Velmora
