/*
 * Reads rewards, store bundles and awards from JSON and checks the texts, colours, names and
 * totals worked out from them. Tables of cases pin down which rule wins when several apply and
 * where its limit lies. The award tests work on items that may hold further items, so totals and
 * walks must go down through the levels. The fixture's world supplies the clock and the log that
 * some of the tests read.
 */
#include <gmock/gmock.h>

#include "engine/value/json/ModelTable.h"
#include "game/framework/time/ServerTime.h"
#include "game/net/models/Awards.h"
#include "game/net/models/Balances.h"
#include "game/net/models/Rewards.h"
#include "game/net/models/Store.h"
#include "tests/game/net/models/ReadModel.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::Pair;

using RewardsTest = TestWorld;

// The rules are tried from the most pressing down: sold out, few left, the banner of type 7, then
// featured. Few means 10 at most, so 11 falls through to the next rule, and a null or missing
// quantity sets no limit. A daily limit merely adds "today" to the text.
TEST_F(RewardsTest, TheBannerTellsWhatMattersMost) {
  constexpr Color RED = Color::Hex(0x840303), PURPLE = Color::Hex(0x8514FF), BLUE = Color::Hex(0x009AE3);
  const struct {
    const char* reward;
    Color color;
    const char* text;
  } cases[] = {
      {R"({"QuantityRemaining": 0, "Featured": true, "TypeId": 7})", RED, "Sold out"},
      {R"({"QuantityRemaining": 10, "IsQuantityLimitedByDailyLimit": true, "Featured": true})", RED,
       "Only 10 left today"},
      {R"({"QuantityRemaining": 1, "TypeId": 7})", RED, "Only 1 left"},
      {R"({"QuantityRemaining": 11, "TypeId": 7, "Featured": true})", PURPLE, "Vaulta"},
      {R"({"QuantityRemaining": null, "TypeId": 2, "Featured": true})", BLUE, "Featured"},
      {R"({"QuantityRemaining": 11, "TypeId": 2})", Color::White(), ""},
      {R"({"TypeId": 2})", Color::White(), ""},
  };
  for (const auto& [json, color, text] : cases) {
    const auto reward = Read<AvailableReward>(json);
    EXPECT_EQ(reward.GetBannerColor(), color) << json;
    EXPECT_EQ(reward.GetBannerText(), text) << json;
    // A banner is shown exactly when it has a text; the white of the last two cases goes with no
    // banner.
    EXPECT_EQ(reward.IsShowingBanner(), *text != 0) << json;
  }
}

// Occupied slots and those cooling down both count against the total: 1 + 1 fills a total of 2 but
// leaves room in 3. A total of -1 means no limit, even with 5 occupied. A total of 0 blocks the
// reward without giving a text, which appears for positive totals.
TEST_F(RewardsTest, APartnersSlotsAreOccupiedOrCoolingDown) {
  const struct {
    int total, occupied, cooldown;
    bool isAvailable;
    const char* text;
  } cases[] = {
      {-1, 5, 0, true, ""},
      {0, 0, 0, false, ""},
      {2, 1, 1, false, "At most 2 from Hotel Corvel within 30 days."},
      {3, 1, 1, true, "At most 3 from Hotel Corvel within 30 days."},
  };
  for (const auto& [total, occupied, cooldown, isAvailable, text] : cases) {
    const RewardRestriction partner{1, "Hotel Corvel", 30, total, occupied, cooldown};
    EXPECT_EQ(partner.IsRewardSlotAvaliable(), isAvailable) << total;
    EXPECT_EQ(partner.GetPartnerPurchaseLimitationText(), text);
  }
}

TEST_F(RewardsTest, TheEndDateIsShownWhenItComesBeforeTheDaysAreOverOnTheServersClock) {
  // The server's time is set while the device's clock is still right. Then that clock jumps to
  // 2040; if it were used, the end dates would all lie in the past and be shown.
  The<ServerTime>().SetServerTime(UtcNow());
  world.deviceClock = [] { return DateTime(2040, 1, 1).Ticks(); };
  // Seven days from the server's time end at noon on 8 January, between the first two dates. The
  // third has a later hour on its face, but 13:01 at +01:00 is 12:01 in UTC, so it is judged like
  // the second.
  const std::pair<const char*, bool> cases[] = {
      {"2026-01-08T11:59:00Z", true}, {"2026-01-08T12:01:00Z", false}, {"2026-01-08T13:01:00+01:00", false}};
  for (const auto& [end, isShown] : cases) {
    const auto details = Read<AvailableRewardDetails>(R"({"DurationDays": 7, "RedemptionEndDate": ")" +
                                                      std::string(end) + "\"}");
    EXPECT_EQ(details.ShouldUseRedemptionDeadline(), isShown) << end;
  }
}

TEST_F(RewardsTest, ARedemptionCodeIsKeptWithoutBlanks) {
  const auto bought = Read<PurchasedReward>(
      R"({"RedemptionCode": "AB12 CD34 EF56", "Cost": 1500.00, "Expires": "2026-03-01", "UserCanCancel": true})");
  EXPECT_EQ(bought.redemptionCode, "AB12CD34EF56");
  EXPECT_TRUE(bought.userCanCancel);
}

// The store's name is built from the type and the Id, and a ProductId in the answer is ignored.
// The type may come as a number or a name, and an Id of 0 is valid. An unknown type gives an empty
// name and one log entry.
TEST_F(RewardsTest, ABundleHasItsNameInTheStores) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"Type": 1, "Id": 7, "ProductId": "mine"})", "com.velmora.solvanta.blackjack.credit.7"},
      {R"({"Type": 2, "Id": 12})", "com.velmora.solvanta.blackjack.stripskip.12"},
      {R"({"Type": "STARTER_PACK", "Id": 0})", "com.velmora.solvanta.blackjack.starterpack.0"},
      {R"({"Type": 42, "Id": 1})", ""},
  };
  for (const auto& [bundle, productId] : cases)
    EXPECT_EQ(Read<PurchaseBundle>(bundle).ProductId(), productId);
  // Must stop the test on failure, since the next line reads the first entry.
  ASSERT_EQ(log.size(), 1);
  EXPECT_THAT(log[0], testing::HasSubstr("Unknown product type. Type=42"));
}

TEST_F(RewardsTest, APurchaseTellsItsChipsAmongTheBalances) {
  const auto purchase = Read<PurchaseResponse>(R"({"Type": 1, "Id": 7, "USDAmount": 4.99, "GiftInfo": null,
    "Balances": {"Credits": 15000, "Deltas": [{"Amount": 10000, "CurrencyType": 1, "Reason": 15},
                                              {"Amount": 50, "CurrencyType": 3, "Reason": 15}]}})");
  // Deltas are added up by currency and reason together, so the 50 in the other currency stays out
  // although its reason is the same.
  EXPECT_EQ(purchase.balances->GetDeltaTotal(DeltaCurrencyType::Credits, DeltaReason::Purchase), 10000);
  EXPECT_EQ(purchase.usdAmount.Text(), "4.99");
}

// Chips come to 100.5 + 50, the second amount from a box inside a box. What stands under NextItems
// is not counted, nor is the consumable with the lower-case subtype "chips". CurrencyType is
// accepted in place of Subtype. Boosters are summed by Id across levels, so clover gives 1 + 2 =
// 3.
TEST(AwardsTest, TotalsReachIntoBoxesInBoxes) {
  const auto award = Read<AwardInfo>(R"({"SourceType": "Gacha", "Items": [
    {"Type": "Giftbox", "NextItems": [{"Subtype": "Chips", "Amount": 9999}], "Items": [
      {"Type": "Currency", "Subtype": "Chips", "Amount": 100.5},
      {"Type": "Giftbox", "Items": [
        {"CurrencyType": "Chips", "CurrencyId": "vault.chips.gold", "Amount": 50},
        {"Type": "Consumable", "Id": "clover", "Amount": 1}]},
      {"Type": "Currency", "Subtype": "Loyalty", "Amount": 5}]},
    {"Type": "Consumable", "Id": "clover", "Amount": 2, "Subtype": "chips"},
    {"Type": "Consumable", "Id": "horseshoe", "Amount": 4}]})");
  EXPECT_EQ(TotalAmount(award.items, "Chips"), 150.5_dec);
  EXPECT_EQ(TotalAmount(award.items, "Loyalty"), 5);
  // The third argument narrows the sum by CurrencyId: "gold" picks the 50 whose id ends in that
  // word.
  EXPECT_EQ(TotalAmount(award.items, "Chips", "gold"), 50);
  EXPECT_THAT(AllBoosterDict(award.items), ElementsAre(Pair("clover", 3), Pair("horseshoe", 4)));
}

// A lone item stays unboxed, with type "None", while a list of several is put into one Giftbox.
// The new value must reach the chips wherever they lie by then, and a currency that the award
// lacks changes neither total.
TEST(AwardsTest, SeveralThingsComeInAGiftBox) {
  using enum MetaCurrencyTypes;
  AwardInfo award = CreateAwardInfo({CreateAwardItemInfoCurrency(Chips, 500)});
  EXPECT_EQ(award.items.at(0).type, "None");
  AddedAwardToAwardInfo(award, CreateAwardItemInfoCurrency(Loyalty, 5));
  UpdateAwardItemValue(award, Chips, 700);
  UpdateAwardItemValue(award, Experience, 1);
  EXPECT_EQ(TotalAmount(award.items, "Chips"), 700);
  EXPECT_EQ(TotalAmount(award.items, "Loyalty"), 5);
  EXPECT_EQ(CreateAwardInfo(award.items.at(0).items).items.at(0).type, "Giftbox");
}

TEST_F(RewardsTest, RewardsAndHousesAreWrittenOutForLogs) {
  const auto reward = Read<AvailableReward>(R"({"Id": 1, "TypeId": 2, "PropertyId": 3, "Name": "Tea",
      "PartnerName": "Inn", "Value": 2.5, "Featured": true})");
  // The layout goes by line position, so a field without a value still takes up a line. Flags are
  // written as True and False.
  EXPECT_EQ(reward.ToString(),
            "\nReward\n[\n   1\n   2\n   3\n   Tea\n   Inn\n   \n   \n   2.5\n   True\n   \n   False\n   "
            "False\n]\n");
  EXPECT_EQ(Read<RewardPropertyData>(R"({"Id": 3, "LogoImageUrl": "logo"})").ToString(),
            "RewardPropertyData\n{\n  [Id] = 3\n  [PropertyImageUrl] = \n  [LogoImageUrl] = logo\n}");
}

// An item comes before its contents, and siblings are taken from the back: a, then c with its d,
// then b. The walk hands out pointers to items, so the box is kept in a variable that outlives it.
TEST_F(RewardsTest, ABoxIsWalkedDepthFirstFromItsLastItem) {
  const auto box =
      Read<AwardItemInfo>(R"({"Id": "a", "Items": [{"Id": "b"}, {"Id": "c", "Items": [{"Id": "d"}]}]})");
  std::string ids;
  for (const AwardItemInfo* item : ToEnumerable(box)) ids += item->id;
  EXPECT_EQ(ids, "acdb");
}

TEST_F(RewardsTest, TheStoresBundlesMayComeWithAnOffer) {
  const auto all = Read<AllPurchaseBundles>(R"({"Store": [{"Id": 1}, {"Id": 2}], "Offer": {"Id": 7}})");
  EXPECT_EQ(all.store.at(1).id, 2);
  EXPECT_EQ(all.offer->id, 7);
}

}  // namespace
}  // namespace Velmora
