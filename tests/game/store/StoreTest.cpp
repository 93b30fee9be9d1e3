#include "engine/device/DeviceFacts.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/tasks/Tasks.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/net/NetworkManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/store/FreeChipDialog.h"
#include "game/store/PromoBanner.h"
#include "game/store/StoreItemList.h"
#include "game/store/purchase/IAPPurchaser.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/AnalyticsLines.h"
#include "tests/support/SignIn.h"
#include "testserver/areas/bonuses/DailyBonus.h"

namespace Velmora {
namespace {

constexpr const char* CELEBRATION = "SuccessfulChipPurchaseEffect";
constexpr const char* DAILY_BONUS = "BJ_FT__DBO_Dialog";
constexpr const char* RECEIPTS = "purchase/google";
// The second pack has 9,000,000,000 chips, more than 32 bits can hold, and a price that the usual
// list doesn't have.
constexpr const char* TWO_PACKS = R"([{"Type": 1, "Id": 1, "CreditsTotal": 5000, "USDAmount": 1.99},
                                      {"Type": 1, "Id": 7, "CreditsTotal": 9000000000, "USDAmount": 0.99}])";

class StoreTest : public TableTest {
 public:
  static Ref<MainView> View() { return ViewManager::GetInstance()->GetMainView(); }
  // Counts the orders in the file and not in memory, so it tells what would outlive a kill. No
  // file counts as no orders.
  static std::size_t OpenOrders() {
    return Json::Parse(The<DataFolders>().own.Read("orders.json").value_or("{}")).Size();
  }

  void OpenStore() {
    Start(Regular());
    Tap("TOPNAV_BTN_Buy");
  }
  // Stops at the tap on Buy and waits for no result, so the caller can look at what happens
  // meanwhile or restart in the middle.
  void Pay(std::string_view price) {
    Tap(price);
    Tap("StandInSheet/Buy");
  }
  // Waits until the notice is gone, or a later Sees could take the old one for a new one.
  void DismissFailure() {
    Sees("PURCHASE NOT COMPLETED");
    Tap("OKButton");
    UntilGone("PURCHASE NOT COMPLETED");
  }
  /// On the server, in the game, and on its meter.
  void ExpectChips(Decimal chips) {
    // The meter is still at the old sum when the celebration begins, so it is waited for. The
    // balance and the server must agree by then and are compared without waiting.
    UntilGone(CELEBRATION);
    Until([&] { return View()->chipsRollUp->currentValue == chips; });
    EXPECT_EQ(View()->chipsRollUp->GetRollupTarget(), chips);
    EXPECT_EQ(PlayerProgressManager::GetInstance()->CreditsBalance(), chips);
    EXPECT_EQ(server.Chips(), chips);
  }
  void ExpectRefusedReceipt() {
    ExpectError("SERVER RESPONSE FAILURE");
    ExpectError("Error validating purchase receipt");
  }
  /// The server pays, but its answers are lost.
  void PayUnheard() {
    ExpectRefusedReceipt();
    ExpectError("RECEIPT_VALIDATION_FAILURE");
    // A receipt is tried twice in a row before the player is told to wait. Both answers are lost
    // here, so the game knows nothing of the chips that the server has already booked.
    server.Fail({.path = RECEIPTS, .noAnswer = true, .times = 2});
    Pay("$1.99");
    Sees("until your chips are there");
  }
};

TEST_F(StoreTest, SixPacksStandInOrderAndABoughtOneArrivesAfterTheServersYes) {
  OpenStore();
  std::string log;
  for (const auto filter : {KQLog::LogFilter::PURCHASING, KQLog::LogFilter::SERVER_RESPONSE})
    KQLog::ActivateFilter(filter);
  const Subscription listening =
      KQLog::Broadcaster.Subscribe(Listener(), [&](std::string_view, std::string_view line) { log += line; });
  Until([&] { return CanTap("$1.99"); });
  Seconds(0.5);
  Picture("store");
  const std::vector<std::string> SLOTS[] = {
      {"3,000,000", "$99.99", "ChipStack6", "FrameGold", "BestValueRibbon", "BaseCreditsGold"},
      {"1,000,000", "$49.99", "ChipStack5", "Frame", "BaseCredits"},
      {"150,000", "$19.99", "ChipStack4", "FramePurple", "MostPopularRibbon", "BaseCredits"},
      {"50,000", "$9.99", "ChipStack3", "Frame"},
      {"16,500", "$4.99", "ChipStack2", "Frame"},
      {"5,000", "$1.99", "ChipStack1", "Frame"}};
  for (int i = 0; i < 6; ++i) {
    const std::string slot = "Slot" + std::to_string(i + 1);
    // A part may be a text on the slot or the name of an object in it, and either will do.
    for (const std::string& part : SLOTS[i])
      EXPECT_TRUE(Contains(TextOf(slot), part) || Has(slot + "/" + part)) << slot << part;
  }
  // Counted over the whole scene: with one ribbon found on each of two slots above, a sum of 2
  // leaves none for the others.
  EXPECT_EQ(All("BestValueRibbon").size() + All("MostPopularRibbon").size(), 2);
  EXPECT_EQ(All("Bunting").size(), 2) << "the promotion";

  // With the answer held back for 2 seconds, the look after 1 second finds the purchase half done:
  // no chips yet, but the order is already written down.
  server.Fail({.path = RECEIPTS, .delaySeconds = 2});
  Tap("$99.99");
  Find("StandInSheet");
  Look("store_sheet", 1.5);
  Tap("StandInSheet/Buy");
  Seconds(1);
  EXPECT_TRUE(Shows("Making Purchase"));
  EXPECT_EQ(PlayerProgressManager::GetInstance()->CreditsBalance(), 5000);
  EXPECT_EQ(OpenOrders(), 1);

  Find("Size/Huge");
  Seconds(1.2);
  Picture("store_celebration");
  EXPECT_FALSE(Has("MerchDialog"));
  // The balance waits for the flight of the chips. Only afterwards does the meter go from 5,000 to
  // 3,005,000.
  EXPECT_EQ(View()->chipsRollUp->currentValue, 5000);
  Seconds(1.3);
  Picture("store_flight");
  ExpectChips(3'005'000);
  Until([] { return View()->loyaltyRollUp->currentValue == 60'000; });
  EXPECT_EQ(OpenOrders(), 0);
  EXPECT_EQ(The<KeyValueStore>().GetInteger("hasMadeFirstPurchase"), 1);
  EXPECT_TRUE(Contains(log, "Successfully validated"));
  // The log may say that a receipt was validated, but must hold none of its contents.
  EXPECT_FALSE(Contains(log, "orderId") || Contains(log, "signature"));
}

TEST_F(StoreTest, ACancelledOrDeclinedPurchaseLeavesTheStoreOpen) {
  OpenStore();
  Tap("$4.99");
  Tap("StandInSheet/Cancel");
  UntilGone("Making Purchase");
  Seconds(0.5);
  // Cancelling is the player's own wish and brings no notice. A declined payment, tried next,
  // does.
  EXPECT_FALSE(Shows("PURCHASE NOT COMPLETED"));

  ExpectError("errorCode[CANT_MAKE_PAYMENTS]");
  Tap("$4.99");
  Tap("StandInSheet/Decline");
  Sees("you have not been charged");
  DismissFailure();
  Tap("CloseButton");
  UntilGone("MerchDialog");
  ExpectChips(5000);
  EXPECT_TRUE(Sent(RECEIPTS).empty());
}

TEST_F(StoreTest, KilledBeforeTheServerHeardOfItTheChipsArriveAfterTheNextStartOnce) {
  OpenStore();
  // The request never reaches the server, and its 5 seconds of waiting leave time to restart the
  // game while it is still out.
  server.Fail({.path = RECEIPTS, .noRequest = true, .delaySeconds = 5});
  Pay("$1.99");
  Until([&] { return !Sent(RECEIPTS).empty(); });
  EXPECT_EQ(server.Chips(), 5000);
  Restart();
  Find("Size/Small");
  ExpectChips(10'000);
  Restart();
  Seconds(3);
  ExpectChips(10'000);
  // One was lost and one succeeded after the first restart. The second restart found no open order
  // and sent nothing.
  EXPECT_EQ(Sent(RECEIPTS).size(), 2);
}

TEST_F(StoreTest, TheyAlsoArriveWhenTheNextStartsRequestsAreLost) {
  OpenStore();
  ExpectRefusedReceipt();
  // Three losses cover the request that the restart cuts off and both tries that the new session
  // makes at once. The chips have to come with a later round.
  server.Fail({.path = RECEIPTS, .noRequest = true, .delaySeconds = 5, .times = 3});
  Pay("$1.99");
  Until([&] { return !Sent(RECEIPTS).empty(); });
  Restart();
  Seconds(20);
  Find("Size/Small");
  ExpectChips(10'000);
}

TEST_F(StoreTest, KilledAfterTheServerTookItTheOrderIsClosedQuietly) {
  OpenStore();
  server.Fail({.path = RECEIPTS, .delaySeconds = 5});
  Pay("$1.99");
  // The server has paid but its answer is still on the way, so the restart falls exactly between
  // the two.
  Until([&] { return server.Chips() == 10'000; });
  ExpectRefusedReceipt();
  Restart();
  // The new session already began with the paid sum. The order is sent again, refused as done, and
  // closed without a celebration, since there is nothing to add to the meter.
  Until([] { return OpenOrders() == 0; });
  Seconds(1);
  EXPECT_FALSE(Has(CELEBRATION));
  ExpectChips(10'000);
  EXPECT_EQ(PlayerProgressManager::GetInstance()->lifeTimeSpend, 1.99_dec);
  Tap("TOPNAV_BTN_Buy");
  Sees("$1.99");
}

TEST_F(StoreTest, APackThatIsWithdrawnUnderHisHandsIsNotSoldAnyMore) {
  // Serves the two packs for one request. The refresh further down gets the usual list, in which
  // the $0.99 pack is missing.
  server.Fail({.path = "purchase/bundles", .body = TWO_PACKS});
  OpenStore();
  Sees("$0.99");
  Sees("9,000,000,000");
  Seconds(0.5);
  Picture("store_huge");
  EventManager::OnRefreshServerProducts();
  Seconds(1);
  ExpectError("INVALID_PRODUCT_ID_FOR_PURCHASE");
  // The open store still shows the old pack. The tap is checked against the new list, so it ends
  // in a notice and not in a payment.
  Tap("$0.99");
  Sees("isn't for sale any more");
  Seconds(0.5);
  Picture("store_withdrawn");
  DismissFailure();
  Tap("CloseButton");
  Tap("TOPNAV_BTN_Buy");
  Sees("$99.99");
  EXPECT_FALSE(Shows("$0.99"));
}

TEST_F(StoreTest, PacksThatComeWhileHePaysForAnotherCanBeBoughtToo) {
  server.Fail({.path = "purchase/bundles", .body = TWO_PACKS});
  OpenStore();
  Tap("$1.99");
  Find("StandInSheet");
  // The list is replaced while the payment sheet is open. The running purchase must survive that,
  // and $4.99, which wasn't on the old list, must be for sale afterwards: 10,000 + 16,500 =
  // 26,500.
  EventManager::OnRefreshServerProducts();
  Seconds(1);
  Tap("StandInSheet/Buy");
  Find(CELEBRATION);
  ExpectChips(10'000);
  Tap("TOPNAV_BTN_Buy");
  Pay("$4.99");
  ExpectChips(26'500);
  EXPECT_EQ(Sent(RECEIPTS).size(), 2);
}

TEST_F(StoreTest, WhoseReceiptIsRefusedAgainAndAgainIsSentToSupport) {
  OpenStore();
  ExpectRefusedReceipt();
  ExpectError("RECEIPT_VALIDATION_FAILURE");
  // A plain refusal isn't repeated at once, so the four are used up one at a time: by the
  // purchase, the first restart, the tap on the same pack, and the second restart. The third
  // restart gets through.
  server.Fail({.path = RECEIPTS, .refusal = 400, .times = 4});
  Pay("$1.99");
  Sees("nothing is lost");
  DismissFailure();
  Restart();
  Sees("contact support with code");
  Sees(PlayerProgressManager::GetInstance()->accountSupportCode);
  Seconds(0.5);
  Picture("store_support");
  DismissFailure();

  Tap("TOPNAV_BTN_Buy");
  Tap("$1.99");
  Sees("contact support with code");
  DismissFailure();
  Restart();
  Until([&] { return Sent(RECEIPTS).size() == 4; });
  Seconds(2);
  // He was sent to support in an earlier session. That is remembered across restarts, so the same
  // order doesn't send him there at each start.
  EXPECT_FALSE(Shows("contact support")) << "he knows";
  Restart();
  ExpectChips(10'000);
}

TEST_F(StoreTest, WhoHasPaidForARefusedReceiptDoesNotPayAgain) {
  OpenStore();
  ExpectRefusedReceipt();
  ExpectError("errorCode[400]");
  server.Fail({.path = RECEIPTS, .refusal = 400});
  Pay("$49.99");
  Sees("nothing is lost");
  Seconds(0.5);
  Picture("store_refused");
  DismissFailure();
  ExpectChips(5000);

  Tap("TOPNAV_BTN_Buy");
  // No sheet is confirmed here. The tap on a pack with an open order sends the old receipt again,
  // and this time the server takes it.
  Tap("$49.99");
  Find("Size/Large");
  ExpectChips(1'005'000);
  EXPECT_EQ(OpenOrders(), 0);
}

TEST_F(StoreTest, WhatIsPaidForComesOnceAndAtOnceThoughARequestIsLost) {
  Start(Regular());
  ExpectRefusedReceipt();
  int chips = 5000;
  // The request is lost, the answer is lost, or the answer is empty. Each fault strikes once, so
  // the second try of the same round brings the chips, also where the server had paid at the
  // first.
  for (const Fault& fault : {Fault{.path = RECEIPTS, .noRequest = true},
                             {.path = RECEIPTS, .noAnswer = true},
                             {.path = RECEIPTS, .body = "{}"}}) {
    server.Fail(fault);
    Tap("TOPNAV_BTN_Buy");
    Pay("$1.99");
    UntilGone("MerchDialog");
    ExpectChips(chips += 5000);
    EXPECT_EQ(OpenOrders(), 0);
  }
}

TEST_F(StoreTest, WhatIsPaidForInATunnelComesOnceWhenItEndsAndItsNoticeGoes) {
  Start(Regular());
  ExpectRefusedReceipt();
  ExpectError("RECEIPT_VALIDATION_FAILURE");
  int chips = 5000;
  // Eight failures are the two tries of the purchase and three rounds of two after it. 100 seconds
  // have room for the rounds at about 30, 60 and 90, and the next one succeeds.
  for (const Fault& fault : {Fault{.path = RECEIPTS, .noRequest = true, .times = 8},
                             {.path = RECEIPTS, .noAnswer = true, .times = 8},
                             {.path = RECEIPTS, .refusal = 503, .times = 8}}) {
    server.Fail(fault);
    Tap("TOPNAV_BTN_Buy");
    Pay("$1.99");
    Sees("until your chips are there");
    Seconds(0.5);
    Picture("store_unconfirmed");
    const std::size_t sent = Sent(RECEIPTS).size();
    Seconds(100);
    EXPECT_EQ(Sent(RECEIPTS).size(), sent + 6) << "twice every 30 seconds";
    ExpectChips(chips += 5000);
    EXPECT_FALSE(Shows("until your chips are there"));
    EXPECT_EQ(OpenOrders(), 0);
  }
}

/// He has gone back to the store to wait there.
TEST_F(StoreTest, AnOpenOrderIsToldBehindTheStoreAndNotSoldASecondTime) {
  OpenStore();
  ExpectRefusedReceipt();
  ExpectError("RECEIPT_VALIDATION_FAILURE");
  // Two ways out of the store, closing it or tapping the pack that is still owed. Both have to end
  // in the celebration and not in another sale.
  for (const char* leaving : {"MerchDialog/CloseButton", "$1.99"}) {
    const Decimal before = server.Chips();
    server.Fail({.path = RECEIPTS, .noRequest = true, .times = 2});
    Pay("$1.99");
    Sees("until your chips are there");
    Tap("OKButton");
    Tap("TOPNAV_BTN_Buy");
    // Here the server has paid while the store covers the meter. The celebration is held back
    // until he leaves, as the next check shows.
    Until([&] { return server.Chips() == before + 5000; });
    Seconds(2);
    EXPECT_FALSE(Has(CELEBRATION));
    Picture("store_behind");
    Tap(leaving);
    Find(CELEBRATION);
    Seconds(1);
    Picture("store_after");
    EXPECT_FALSE(Has("StandInSheet") || Has("MerchDialog"));
    ExpectChips(before + 5000);
    Tap("TOPNAV_BTN_Buy");
  }
}

TEST_F(StoreTest, ATapJustAsTheChipsComeDoesNotSellThemASecondTime) {
  Start(Regular());
  ExpectRefusedReceipt();
  ExpectError("RECEIPT_VALIDATION_FAILURE");
  // Before they come, to the alert that the tap brings, and after.
  for (const double early : {0.1, 0.05, 0.0}) {
    const Decimal before = server.Chips();
    server.Fail({.path = RECEIPTS, .noRequest = true, .times = 2});
    Tap("TOPNAV_BTN_Buy");
    Pay("$1.99");
    Sees("until your chips are there");
    // The next round comes about 30 seconds after this notice, so the tap is timed from here.
    const double told = RealTime();
    Tap("OKButton");
    server.Fail({.path = RECEIPTS, .delaySeconds = 0.3f});
    Tap("TOPNAV_BTN_Buy");
    Until([&] { return CanTap("$1.99"); });
    // Waits for what is left until the chosen moment: with early at 0.1 the tap falls 29.5 seconds
    // after the notice, with 0.0 at 29.6. The time spent on opening the store is subtracted.
    Seconds(told + 29.6 - early - RealTime());
    Tap("$1.99");
    Find(CELEBRATION);
    // A sheet would mean that he is asked to pay for a pack that is just arriving.
    EXPECT_FALSE(Has("StandInSheet")) << early;
    ExpectChips(before + 5000);
  }
}

TEST_F(StoreTest, WhoseChipsHaveComeUnheardGetsThemByAskingAndIsNotSoldThemAgain) {
  OpenStore();
  PayUnheard();
  // The last tap asks the server about the open order and doesn't sell. The purchase after it is a
  // real one, so the sum goes from 10,000 to 15,000.
  for (const char* step : {"OKButton", "TOPNAV_BTN_Buy", "$1.99"}) Tap(step);
  UntilGone("MerchDialog");
  EXPECT_FALSE(Has("StandInSheet"));
  ExpectChips(10'000);
  Tap("TOPNAV_BTN_Buy");
  Pay("$1.99");
  ExpectChips(15'000);
}

/// The next try finds that the server has paid. The store covers the meter that tells it.
TEST_F(StoreTest, WhoseChipsHaveComeBehindTheStoreIsShownThemWhenHeAsksForThePackAgain) {
  OpenStore();
  // What may happen while the order closes behind the store: nothing, a cancelled purchase of
  // another pack, or a refused session in the middle of the retry. None of them may make the game
  // forget that it owes him the sight of his chips.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"he waits", [] {}},
      {"he looks at another pack",
       [&] {
         for (const char* step : {"$4.99", "StandInSheet/Cancel"}) Tap(step);
       }},
      {"his session is renewed behind the store", [&] { server.Fail({.path = RECEIPTS, .refusal = 401}); }}};
  for (const auto& [what, meanwhile] : cases) {
    SCOPED_TRACE(what);
    const Decimal before = server.Chips();
    PayUnheard();
    for (const char* step : {"OKButton", "TOPNAV_BTN_Buy"}) Tap(step);
    meanwhile();
    Until([] { return OpenOrders() == 0; });
    Tap("$1.99");
    UntilGone("MerchDialog");
    EXPECT_FALSE(Has("StandInSheet"));
    ExpectChips(before + 5000);
    Tap("TOPNAV_BTN_Buy");
  }
  Pay("$1.99");
  // The three rounds bring 5,000 each and this last purchase as much again: 5,000 + 15,000 + 5,000
  // = 25,000.
  ExpectChips(25'000);
}

/// His meter has shown those chips from the start.
TEST_F(StoreTest, YesterdaysOrderKeepsNobodyFromBuyingInTheStoreThatGreets) {
  // In the second case both tries at the start are lost, and the order closes only with the round
  // some 30 seconds later. The waits have to last that long.
  patienceSeconds = 60;
  for (const Fault& today :
       {Fault{.path = RECEIPTS, .delaySeconds = 3}, Fault{.path = RECEIPTS, .noRequest = true, .times = 2}}) {
    // Off for the first session, where he opens the store himself, and on before the relaunch, so
    // that the store greets him while yesterday's order is still open.
    hasStoreBlocker = false;
    OpenStore();
    PayUnheard();
    hasStoreBlocker = true;
    // The server has already booked the unheard order, so only the new purchase may come on top of
    // this sum.
    const Decimal chips = server.Chips();
    server.Fail(today);
    Relaunch();
    Until([&] { return CanTap("$1.99") && OpenOrders() == 0; });
    Pay("$1.99");
    ExpectChips(chips + 5000);
  }
}

/// It begins with what he has and has spent.
TEST_F(StoreTest, ANewSessionHasToldOfAnOrderThatWasPaidUnheard) {
  OpenStore();
  PayUnheard();
  Tap("OKButton");
  NetworkManager::FatalFailure();
  Sees("CONNECTION ERROR");
  Tap("OKButton");
  Seconds(5);
  Tap("TOPNAV_BTN_Buy");
  // The order has outlived the change of session. When it closes, the spending must stay at 1.99,
  // because the new session started with it included.
  EXPECT_EQ(OpenOrders(), 1);
  Until([] { return OpenOrders() == 0; });
  EXPECT_EQ(PlayerProgressManager::GetInstance()->lifeTimeSpend, 1.99_dec);
  Pay("$1.99");
  ExpectChips(15'000);
  EXPECT_EQ(PlayerProgressManager::GetInstance()->lifeTimeSpend, 3.98_dec);
}

TEST_F(StoreTest, AServerThatIsSlowToTakeAnOrderHoldsUpNoLobby) {
  OpenStore();
  server.Fail({.path = RECEIPTS, .noRequest = true, .delaySeconds = 5});
  Pay("$1.99");
  Until([&] { return !Sent(RECEIPTS).empty(); });
  // The retry after the restart hangs for 15 seconds. Opening and closing the store in less than 5
  // shows that the lobby doesn't wait for it.
  server.Fail({.path = RECEIPTS, .delaySeconds = 15});
  Restart();
  Until([&] { return Sent(RECEIPTS).size() == 2; });
  const double start = RealTime();
  Tap("TOPNAV_BTN_Buy");
  Tap("MerchDialog/CloseButton");
  EXPECT_LT(RealTime() - start, 5);
  ExpectChips(10'000);
}

TEST_F(StoreTest, WhatAGuestHasBoughtIsNotCelebratedOverTheAccountThatHeSignsInTo) {
  Start(Regular());
  SignIn(*this);
  SignOut(*this);
  ExpectRefusedReceipt();
  ExpectError("RECEIPT_VALIDATION_FAILURE");
  const std::string guest = PlayerProgressManager::GetInstance()->accountId;
  server.Fail({.path = RECEIPTS, .noRequest = true, .times = 2});
  Tap("TOPNAV_BTN_Buy");
  Pay("$1.99");
  Sees("until your chips are there");
  Tap("OKButton");
  AskToLogIn("");
  for (const char* step : {"Sign in with Facebook", "StandInSheet/Mara Quill"}) Tap(step);
  Sees("YES, PLAY");
  // The guest's order closes while the question about the account is on the screen, and his
  // celebration begins behind it.
  Until([] { return OpenOrders() == 0; });
  Find(CELEBRATION);
  Tap("YES, PLAY");
  Until([&] { return PlayerProgressManager::GetInstance()->accountId != guest; });
  Frames(2);
  // The celebration belongs to the guest and must go with him. 7500 is what the other account has,
  // without the pack that the guest bought.
  EXPECT_FALSE(Has(CELEBRATION));
  ExpectChips(7500);
}

/// Whoever closed them would have answered them.
TEST_F(StoreTest, WhatTheServerAsksOfABuyerWaitsForHisAnswer) {
  Start(Regular());
  ExpectRefusedReceipt();
  ExpectError("RECEIPT_VALIDATION_FAILURE");
  const std::tuple<const char*, const char*, const char*> CASES[] = {
      {"$1.99", R"({"SessionAcquiredElsewhere": true})", "another device"},
      {"$4.99", R"({"UpgradeRequired": true})", "new version"},
  };
  for (const auto& [price, body, question] : CASES) {
    // Both tries are refused with a body that asks the player something. The question has to be
    // still there 5 seconds after he has closed the store's own notice.
    server.Fail({.path = RECEIPTS, .refusal = 401, .body = body, .times = 2});
    Tap("TOPNAV_BTN_Buy");
    Pay(price);
    Sees("until your chips are there");
    Tap("OKButton");
    Seconds(5);
    Picture("store_asked");
    EXPECT_TRUE(Shows(question)) << body;
    EXPECT_FALSE(World::Get().Quits());
    Tap("OKButton");
    Seconds(10);
  }
}

TEST_F(StoreTest, WhoseReceiptBreaksTheServerIsSentToSupportAtTheNextStart) {
  OpenStore();
  ExpectRefusedReceipt();
  ExpectError("RECEIPT_VALIDATION_FAILURE");
  server.Fail({.path = RECEIPTS, .refusal = 500, .times = 1000});
  Pay("$1.99");
  Sees("until your chips are there");
  Tap("OKButton");
  // Three more rounds fail in this time, but a session counts as one refusal. The second comes
  // with the restart, and that one sends him to support.
  Seconds(100);
  EXPECT_FALSE(Shows("contact support")) << "it counts once";
  Restart();
  Sees("contact support with code");
  Tap("OKButton");
  Seconds(100);
  EXPECT_FALSE(Shows("contact support")) << "he knows";
}

/// A server may say so of a receipt that belongs to another account.
TEST_F(StoreTest, AReceiptThatIsNeverAuthorizedIsRefusedLikeAnyOtherAndSendsNobodyAway) {
  OpenStore();
  ExpectRefusedReceipt();
  ExpectError("RECEIPT_VALIDATION_FAILURE");
  // A 401 normally means that the session has to be renewed. When it never stops, the receipt must
  // be treated as refused, or the player would end at a connection error again and again.
  server.Fail({.path = RECEIPTS, .refusal = 401, .times = 1000});
  Pay("$1.99");
  for (const char* notice : {"nothing is lost", "contact support with code"}) {
    Sees(notice);
    DismissFailure();
    Seconds(60);
    EXPECT_FALSE(Shows("CONNECTION ERROR"));
    Restart();
  }
  ExpectChips(5000);
}

TEST_F(StoreTest, WhoseSessionEndsAgainWhenItIsRenewedGetsHisChipsAtOnce) {
  OpenStore();
  ExpectError("SERVER RESPONSE FAILURE");
  // Twice refused and then accepted, within one purchase: he sees no notice, just the chips.
  server.Fail({.path = RECEIPTS, .refusal = 401, .times = 2});
  Pay("$1.99");
  Find(CELEBRATION);
  ExpectChips(10'000);
}

TEST_F(StoreTest, TheStoreGreetsInTheFirstLobbyAlsoWhenItsListIsSlowButHoldsUpNobodyForLong) {
  hasStoreBlocker = true;
  ExpectError("purchase/bundles");
  ExpectError("Error getting purchasable products");
  // A list after 5 seconds is in time for the greeting, a refused one has nothing to show, and one
  // after 25 seconds is too late. The look after 8 seconds tells them apart.
  const struct {
    float seconds;
    int refusal;
    bool greets;
  } cases[] = {{5, 0, true}, {5, 403, false}, {25, 0, false}};
  for (const auto& [seconds, refusal, greets] : cases) {
    SCOPED_TRACE(std::to_string(seconds) + " " + std::to_string(refusal));
    Start(Regular());
    server.Fail({.path = "purchase/bundles", .refusal = refusal, .delaySeconds = seconds});
    Restart();
    Sees("Contacting Google Play");
    Seconds(8);
    EXPECT_EQ(CanTap("$1.99"), greets);
    EXPECT_EQ(CanTap("NavSlots"), !greets);
    EXPECT_FALSE(Shows("STORE ERROR"));
    if (greets) continue;
    Tap("NavSlots");
    // Long enough for the 25-second list to have come. Back in the lobby the store must not greet
    // belatedly.
    Seconds(20);
    Back();
    Find("HomeView");
    Seconds(2);
    EXPECT_FALSE(Has("MerchDialog"));
  }
}

TEST_F(StoreTest, WhatIsBoughtInTheStoreThatGreetsComesBeforeTheDailyBonus) {
  Start({.level = 5, .chips = 5000, .hasBonusesDue = true});
  // Makes the daily bonus due, so that it competes with the purchase for the screen.
  server.WithPlayer([](ServerSide::Player& player) {
    player.State<ServerSide::DailyBoxes>().swings = ServerSide::DailyBoxes::QUEST_SWINGS;
  });
  hasStoreBlocker = true;
  Relaunch();
  Pay("$1.99");
  Find(CELEBRATION);
  // In the middle of the celebration the bonus must still be waiting. It comes when the
  // celebration has gone.
  Seconds(2.5);
  EXPECT_FALSE(Has(DAILY_BONUS));
  UntilGone(CELEBRATION);
  Find(DAILY_BONUS);
  Look("store_greeted_bonus");
}

TEST_F(StoreTest, AnOrderThatWasProcessedAlreadyClosesTheAlertQuietly) {
  OpenStore();
  ExpectRefusedReceipt();
  // Only the answer is replaced: the server has booked the chips, as the 10,000 at the end shows.
  // The message closes the order like a success, but without a celebration.
  server.Fail({.path = RECEIPTS, .status = 403, .body = R"({"Message": "It has already been processed"})"});
  Pay("$1.99");
  UntilGone("Making Purchase");
  Seconds(0.5);
  EXPECT_FALSE(Has(CELEBRATION) || Shows("PURCHASE NOT COMPLETED"));
  UntilGone("MerchDialog");
  ExpectChips(10'000);
  EXPECT_EQ(OpenOrders(), 0);
}

TEST_F(StoreTest, WithoutAPlatformStoreThePlayerIsToldAndPlaysOn) {
  // The plain base class sells nothing. It has to be put in place before the first scene, ahead of
  // the game's own setting up of its purchases.
  beforeFirstScene = [] { World::Get().Provide(std::make_unique<PlatformStore>()); };
  OpenStore();
  ExpectError("not initialized");
  ExpectError("APPSTORE_PURCHASE_FAILURE");
  Tap("$1.99");
  DismissFailure();
  Tap("CloseButton");
  UntilGone("MerchDialog");
}

TEST_F(StoreTest, TwoTapsAtOnceBuyOnceAlsoFromTheOtherPlatformsStore) {
  beforeFirstScene = [] { The<DeviceFacts>().platform = Platform::Ios; };
  Start(Regular());
  const IapProduct pack = UniversalIAPManager::GetInstance()->GetSinglePurchasePackProducts().at(0);
  int handled = 0, succeeded = 0;
  // Both calls are made with no frame between them. The second must be dropped whole, its
  // callbacks too, and must not wait to open another sheet later.
  for (int tap = 0; tap < 2; ++tap)
    IAPPurchaser::BuyCredits(pack.productId, [&] { ++handled; }, [&] { ++succeeded; });
  Tap("StandInSheet/Buy");
  Find(CELEBRATION);
  ExpectChips(30'000);
  EXPECT_EQ(std::tuple(handled, succeeded, Sent("purchase/apple").size()), std::tuple(1, 1, 1u));
  EXPECT_FALSE(Has("StandInSheet"));
}

TEST_F(StoreTest, OpenedBeforeItsProductsItWaitsAlsoUnderAnotherDialog) {
  Start(Regular());
  Until([&] { return CanTap("TOPNAV_BTN_Buy"); });
  server.Fail({.path = "purchase/bundles", .delaySeconds = 3});
  EventManager::OnRefreshServerProducts();
  Tap("TOPNAV_BTN_Buy");
  Sees("Contacting Google Play");
  // The products arrive while this dialog lies over the store. The store has to be at full size
  // when it comes to the front again, which the scale at the end checks.
  DialogManager::GetInstance()->ShowDialog({.title = "Meanwhile", .type = DialogType::Information});
  UntilGone("Contacting Google Play");
  Tap("OKButton");
  Tap("$1.99");
  Find("StandInSheet");
  EXPECT_EQ(Find("MerchDialog")->Find("Body")->LocalScale().x, 1);
}

TEST_F(StoreTest, WhenTheProductsNeverComeItSaysSoAndGoes) {
  Start(Regular());
  Until([&] { return CanTap("TOPNAV_BTN_Buy"); });
  for (const char* error :
       {"SERVER RESPONSE FAILURE", "purchase/bundles", "Error getting purchasable products"})
    ExpectError(error);
  // Refused once, after 2 seconds in which the store is open and waiting. The next opening gets
  // the list.
  server.Fail({.path = "purchase/bundles", .refusal = 403, .delaySeconds = 2});
  EventManager::OnRefreshServerProducts();
  Tap("TOPNAV_BTN_Buy");
  Sees("STORE ERROR");
  Tap("OKButton");
  UntilGone("InformationDialog");
  Tap("TOPNAV_BTN_Buy");
  Sees("$99.99");
}

TEST_F(StoreTest, WithoutAListNothingIsSoldUntilItIsThereButFreeChipsCome) {
  ExpectError("purchase/bundles");
  ExpectError("Error getting purchasable products");
  server.Fail({.path = "purchase/bundles", .refusal = 503, .times = 3});
  SitDown(Regular(5));
  Sees("STORE ERROR");
  Tap("OKButton");
  Tap("COLLECT");
  Find("HomeView");
  ExpectChips(1005);
  Seconds(60);
  // Three refusals and the one success that the game came to by itself. Once it has the list it
  // stops asking.
  EXPECT_EQ(Sent("purchase/bundles").size(), 4);
  Tap("TOPNAV_BTN_Buy");
  Sees("3,000,000");
}

TEST_F(StoreTest, TheBannerTellsTheBestBonusAndLeadsToTheStore) {
  Start(Regular());
  Until([&] { return CanTap("PromoBanner/StoreBtn") && CanTap("NavSlots"); });
  Seconds(1);
  Picture("banner");
  EXPECT_EQ(TextOf("PercentageDiscountText"), "150%");
  Tap("PromoBanner/StoreBtn");
  Tap("MerchDialog/CloseButton");
  EXPECT_TRUE(The<AnalyticsConfig>().LastStoreViewSource.ends_with("_PromoBanner"));
}

TEST_F(StoreTest, ABannerWithAnInvitationShowsItToAGuestAndStillTellsItsBonus) {
  Start(Regular());
  const Ref<PromoBanner> banner = Find<PromoBanner>("HomeView");
  // An invitation is hung on the banner by hand, and Prepare has to choose again between it and
  // the store view.
  banner->facebookView = NewObject("Invitation", banner->Object());
  banner->Prepare();
  EXPECT_TRUE(banner->facebookView->IsActive() && !banner->storeView->IsActive());
  // With the store view hidden the percentage can't be read off the banner, so another text asks
  // for it through the event.
  const Ref<RichText> asking = NewObject("Asking")->Add<RichText>();
  EventManager::OnIAPValuePercentage(asking);
  Until([&] { return asking->text == "150%"; });
}

TEST_F(StoreTest, TheVerticalListHasARowForEachPackAndSellsByItsButton) {
  OpenStore();
  Sees("$1.99");
  const Ref<SceneObject> slots = Find("VendingStoreList");
  // The usual slots are hidden, so that the tap on the price finds the button of a row.
  slots->SetActive(false);
  const Ref<SceneObject> rows = NewObject("Rows", slots->Parent());
  rows->SetLocalPosition({0, 460, 0});
  rows->SetLocalScale(1.2f);
  int chips = 0;
  // Notes what would be bought and buys nothing, so the pack's 16,500 chips are the proof that the
  // right button was wired.
  const auto buy = [&](const IapProduct& pack) { chips = pack.creditsTotal; };
  const Ref<StoreItemList> list = rows->Add<StoreItemList>();
  list->StartTask(list->coLoad(buy, "_stores/defaultvending"));
  Seconds(2);
  Picture("store_rows");
  // Four plain rows, the best value and the most popular make the six packs.
  EXPECT_EQ(All("BasicContainer").size(), 4);
  EXPECT_EQ(TextOf("BestValueContainer"), "BEST | VALUE");
  EXPECT_EQ(TextOf("MostPopularContainer"), "MOST | POPULAR");
  Tap("$4.99");
  EXPECT_EQ(chips, 16'500);
}

TEST_F(StoreTest, TheAnalystsHearOfEachSaleOnceAndOfTheFirstAsSuch) {
  Start(Regular());
  const AnalyticsLines told(Listener());
  for (const auto& [price, chips] : {std::pair{"$1.99", 10'000}, {"$4.99", 26'500}}) {
    Tap("TOPNAV_BTN_Buy");
    Pay(price);
    Find(CELEBRATION);
    ExpectChips(chips);
  }
  // Prices are told in cents. The first sale appears as MonetizationTransaction_First and the
  // second under the plain name, so swapping or doubling them would break the list.
  told.ExpectOnce({{"StoreBundleClick", "v: 199 chips: 5000"},
                   {"MonetizationValidationAttempt", "v: 199"},
                   {"MonetizationTransaction_First", "v: 199 chips: 5000"},
                   {"MonetizationTransaction", "v: 499 chips: 16500"},
                   {"Sale", "saleAmount: 199"},
                   {"Sale", "saleAmount: 499"},
                   {"MonetizationCelebrationView", "v: 499 chips: 16500"},
                   {"MonetizationCelebrationCollect", "v: 16500"}});
}

TEST_F(StoreTest, ATextThatAsksShowsTheLargestJackpotForAsLongAsItIsThere) {
  Start(Regular());
  const Ref<RichText> text = NewObject("Asking")->Add<RichText>();
  EventManager::OnJackpotValue(text);
  Until([&] { return Contains(text->text, ","); });
  Destroy(text->Object());
  Frames(2);
  // Destroying the text has to end the task that writes to it, or it would run on for an object
  // that is gone.
  EXPECT_FALSE(Contains(The<Tasks>().Describe(), "coShowJackpot"));
}

TEST_F(StoreTest, WhoDeclinesTheOfferAndTheStoreGetsFreeChips) {
  SitDown(Regular(5));
  Until([&] { return CanTap("$19.99"); });
  Seconds(0.5);
  Picture("low_funds");
  EXPECT_TRUE(Contains(TextOf("Bundle"), "100,000 | 150,000 | BONUS 50%"));
  // Back closes the offer and leads to the free chips. From there the store is tried and closed in
  // the same way, and the free chips are shown again.
  Back();
  Tap("FreeChipDialog/StoreButton");
  Until([&] { return CanTap("MerchDialog/CloseButton"); });
  Back();
  Sees("1,000 Chips!");
  Seconds(0.5);
  Picture("free_chips");
  Tap("COLLECT");
  Find("HomeView");
  ExpectChips(1005);
}

TEST_F(StoreTest, TheOfferIsBoughtAtTheTableAndPlayGoesOn) {
  SitDown(Regular(5));
  Pay("$19.99");
  Find(CELEBRATION);
  ExpectChips(150'005);
  Bet(100);
  // He has TS and KD, 20 in all. The dealer has 9H and 7C, draws TD and is over with 26, so the
  // 100 he bet are won: 150,105.
  Play("TS 9H KD 7C TD", "Stand");
  EXPECT_EQ(ChipsAtRest(), 150'105);
}

TEST_F(StoreTest, WhoLosesAllInOneSwingGetsFreeChipsOnceThoughTheirAnswerIsLost) {
  SitDown(Regular(1000));
  Bet(500);
  Bet(500, LEFT);
  // Both hands get a ten and a seven, 17 against the dealer's TH and KC with 20. The two bets of
  // 500 were all he had, which leaves 0.
  Play("TS TD TH 7D 7S KC", "Stand Stand");
  EXPECT_EQ(ChipsAtRest(), 0);
  Tap("UIEnd/Bet");
  Tap("LowFundsDialogV2/CloseButton");
  for (const char* error : {"SERVER RESPONSE FAILURE", "no errorCode"}) ExpectError(error);
  // The server grants the chips but is not heard. The error is shown, and the sum of 1000 at the
  // end means that they were given once.
  server.Fail({.path = "grant", .noAnswer = true});
  Tap("COLLECT");
  Tap("OKButton");
  Find("HomeView");
  ExpectChips(1000);
}

TEST_F(StoreTest, FreeChipsPayForTheDoubleThatHeCouldNotAfford) {
  SitDown(Regular(600));
  Bet(500);
  Deal("6S 9H 5D 8C TD");
  Tap("Double");
  Tap("LowFundsDialogV2/CloseButton");
  Tap("COLLECT");
  UntilGone("FreeChipDialog");
  Moves("Double");
  // 6S and 5D make 11, TD makes 21 against the dealer's 17. The 600 he came with, 1000 free chips
  // and 1000 won on the doubled bet are 2600.
  EXPECT_EQ(ChipsAtRest(), 2600);
}

/// He has been offered chips enough.
TEST_F(StoreTest, WhoCollectsFreeChipsIsNotGreetedByTheStore) {
  hasStoreBlocker = true;
  Start({.level = 1, .chips = 5});
  PlayerProgressManager::GetInstance()->ShowLowFundsDialogFlow();
  Tap("LowFundsDialogV2/CloseButton");
  Tap("COLLECT");
  Seconds(10);
  EXPECT_FALSE(Has("MerchDialog"));
}

TEST_F(StoreTest, FreeChipsThatTheServerRefusesAreExplained) {
  Start(Regular(0));
  ShowFreeChipDialog();
  server.Fail({.path = "grant", .refusal = 400, .times = 2});
  for (const char* error : {"SERVER RESPONSE FAILURE", "[lowfundflow/grant] failed"}) ExpectError(error);
  Tap("COLLECT");
  Sees("and you have more already!");
  Seconds(1);
  Picture("free_chips_refused");
  Tap("OKButton");
  Sees("CONNECTION ERROR");
  Tap("OKButton");
  Seconds(5);
  // The refusal ends in a new session that begins with the server's 0. He isn't locked out by it
  // and can still go to the slots.
  ExpectChips(0);
  Tap("NavSlots");
  Find("SlotsView");
}

TEST_F(StoreTest, ChipsBoughtInTheMiddleOfASwingPayForItsDouble) {
  SitDown(Regular(500));
  Bet(500);
  Deal("6S 9H 5D 8C TD");
  UntilAsked();
  Tap("TOPNAV_BTN_Buy");
  Pay("$1.99");
  Find(CELEBRATION);
  Moves("Double");
  // The whole 500 was on the table, so the double had to be paid from the 5000 bought: 500 + 5000
  // + 1000 won = 6500.
  EXPECT_EQ(ChipsAtRest(), 6500);
  ExpectChips(6500);
}

TEST_F(StoreTest, ChipsOnTheFeltCountAgainstTheFreeOnesAndSurviveAPurchase) {
  SitDown(Regular(1000));
  Bet(500);
  PlayerProgressManager::GetInstance()->ShowLowFundsDialogFlow();
  Tap("LowFundsDialogV2/CloseButton");
  Seconds(1.5);
  // Half of his 1000 chips lie on the felt. They still count as his, so closing the offer doesn't
  // lead to free chips.
  EXPECT_FALSE(Has("FreeChipDialog"));

  PlayerProgressManager::GetInstance()->ShowLowFundsDialogFlow();
  Tap("VisitStoreButton");
  Pay("$1.99");
  Find(CELEBRATION);
  UntilGone(CELEBRATION);
  // The purchase is added to the 500 not on the table. The bet must still be lying there, or the
  // hand below couldn't win and end with 6500.
  EXPECT_EQ(PlayerProgressManager::GetInstance()->CreditsBalance(), 5500);
  Play("TS 9H KD 7C TD", "Stand");
  EXPECT_EQ(ChipsAtRest(), 6500);
}

}  // namespace
}  // namespace Velmora
