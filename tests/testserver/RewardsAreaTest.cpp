/*
 * Follows two reward purchases, on day 0 and day 2, to day 7: only the first is a week old by
 * then, so just one more purchase goes through.
 */
#include "tests/testserver/CasinoTest.h"

namespace Velmora {
namespace {

using RewardsAreaTest = CasinoTest;

TEST_F(RewardsAreaTest, APartnerWhoseRewardsAreAllOutHasOneMoreAfterAWeek) {
  Enter({.loyalty = 1000});
  const auto buy = [this] {
    Post("rewards/purchase", R"({"RewardId": 1, "FirstName": "A", "LastName": "B", "Email": "C"})");
    return status;
  };
  EXPECT_EQ(buy(), 200);
  now = now + TimeSpan::FromDays(2);
  StartUp();
  EXPECT_EQ(buy(), 200);
  EXPECT_EQ(buy(), 400);
  now = now + TimeSpan::FromDays(5);
  StartUp();
  EXPECT_EQ(buy(), 200);
  EXPECT_EQ(buy(), 400) << "the second one is five days old";
}

}  // namespace
}  // namespace Velmora
