/*
 * Sends five purchase receipts in a row for a player without chips, checking the status of each
 * and then the balance that the one accepted receipt leaves.
 */
#include "tests/testserver/CasinoTest.h"

namespace Velmora {
namespace {

using StoreAreaTest = CasinoTest;

TEST_F(StoreAreaTest, OnlyASignedOrderOfAKnownPackPaysAndOnlyOnce) {
  Enter({.chips = 0});
  // The order of the rows matters: order A is refused twice without being used up, so it still
  // pays in the fourth row and gets 403 in the fifth.
  const std::tuple<const char*, const char*, const char*, int> RECEIPTS[] = {
      {"A", "credit.2", "forged", 400}, {"A", "credit.9", "test", 400}, {"", "credit.2", "test", 400},
      {"A", "credit.2", "test", 200},   {"A", "credit.6", "test", 403},
  };
  for (const auto& [order, pack, signature, expected] : RECEIPTS) {
    const Json receipt = Json::Object(
        {{"orderId", order}, {"productId", std::string("com.velmora.solvanta.blackjack.") + pack}});
    Post("purchase/google", Json::Object({{"Data", receipt.Write()}, {"Signature", signature}}).Write());
    EXPECT_EQ(status, expected) << order << pack << signature;
  }
  EXPECT_EQ(Post("lowfundflow/grant")["Balances"]["Credits"].Text(), "16500") << "and nothing free on top";
}

}  // namespace
}  // namespace Velmora
