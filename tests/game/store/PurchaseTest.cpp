/*
 * Tests buying from the store's receipt to the credited order, without a real store or server.
 * PurchaseRequest turns a receipt into the body for the server or throws UnreadableReceipt. The
 * manager tests put a ScriptedStore into the world, feed product lists through Refresh, and let
 * Buy or the store's deliver callback set an order going. What the store was asked for and which
 * orders were confirmed piles up in two strings, so a repeated or missing step shows in the
 * comparison.
 */
#include "engine/value/json/ModelTable.h"
#include "game/store/purchase/PurchaseRequest.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "tests/game/net/operations/OperationsTest.h"

namespace Velmora {
namespace {

const std::string GAME = "com.velmora.solvanta.blackjack.";

// Wraps the payload as a string inside the outer object. For Google and Amazon that string is JSON
// again, so it gets parsed twice.
std::string Receipt(std::string_view payload) { return Json::Object({{"Payload", payload}}).Write(); }

TEST(PurchaseRequestTest, EachStoresReceiptBecomesItsBodyOrSaysWhatItLacks) {
  using enum StoreType;
  // The third member is either the body or the message of the exception. Bodies begin with a brace
  // and messages don't, so one can't pass for the other. For Amazon a missing purchaseToken is
  // allowed beside a receiptId, but an empty one is refused.
  const std::tuple<StoreType, std::string, std::string> CASES[] = {
      {Apple, Receipt("proof"), R"({"PurchaseReceipt":"proof"})"},
      {GooglePlay, Receipt(R"({"json": "d", "signature": "s"})"), R"({"Data":"d","Signature":"s"})"},
      {GooglePlay, Receipt(R"({"json": "d", "signature": ""})"), "signature is null or empty."},
      {GooglePlay, Receipt("proof"), "json is null or empty."},
      {Amazon, Receipt(R"({"receiptId": "r", "purchaseToken": "t", "userId": "u"})"),
       R"({"userid":"u","purchasetoken":"t","receiptid":"r"})"},
      {Amazon, Receipt(R"({"userId": "u", "receiptId": "r"})"), R"({"userid":"u","receiptid":"r"})"},
      {Amazon, Receipt(R"({"userId": "u"})"), "Either purchaseToken or receiptId must be provided."},
      {Amazon, Receipt(R"({"userId": "u", "purchaseToken": ""})"), "purchaseToken is null or empty."},
      {Apple, "proof", "Unable to validate purchase receipt with empty deserialized receipt dictionary!"},
      {Apple, R"({"Store": "x"})", "Unable to find payload in receipt dictionary."},
      {Apple, R"({"Payload": null})", "The receipt is empty. Payload type is null"},
      {Facebook, Receipt("proof"), "Storeid: Facebook is not managed"},
  };
  for (const auto& [store, receipt, expected] : CASES) {
    try {
      EXPECT_EQ(PurchaseRequest(store, receipt).Write(), expected);
    } catch (const UnreadableReceipt& error) {
      EXPECT_EQ(error.what(), expected);
    }
  }
}

TEST(PurchaseRequestTest, BodiesWithoutAReceiptHaveOnlyTheirOwnMembers) {
  EXPECT_EQ(PurchaseRequestFacebook().Write(), "{}");
  const Json forged = ToJson(PurchaseSpinRequestForge{{"chips", "A", DateTime(2026, 1, 2)}, "token"});
  // Three members of the purchase and the token beside them make four, so anything more that
  // slipped into the body would be noticed.
  EXPECT_EQ(forged.Size(), 4u);
  EXPECT_EQ(forged["OrderId"].Text(), "A");
  EXPECT_EQ(forged["EncryptedToken"].Text(), "token");
}

// A platform store that does what the test has written down: it answers Initialize at once with
// its shelf, and a purchase with the sale that is set, if there is one.
struct ScriptedStore : PlatformStore {
  void Initialize(const std::vector<std::string>& productIds, std::function<void(Shelf)> answer,
                  std::function<void(Order)> later) override {
    deliver = later;
    asked += std::to_string(productIds.size()) + " ";
    answer(shelf);
  }
  /// Without a sale it never answers.
  void InitiatePurchase(const std::string&, std::function<void(Sale)> answer) override {
    if (sale) answer(*sale);
  }
  // Joins the ids, so an order confirmed twice would show up as a repeated letter.
  void ConfirmPendingPurchase(const Order& order) override { confirmed += order.transactionId; }

  // The first price has half a cent too many and is expected back as 2.28. The second is 0.01,
  // which the game doesn't show: the shelf then has the server's dollar price, such as $4.99.
  std::vector<Product> shelf = {{GAME + "credit.1", "", "2,29 EUR", 2.285_dec},
                                {GAME + "credit.2", "", "$0.01", 0.01_dec}};
  std::optional<Sale> sale;
  std::function<void(Order)> deliver;
  /// For how many products each time.
  std::string asked;
  std::string confirmed;
};

class PurchaseTest : public OperationsTest {
 protected:
  using ErrorCodes = UniversalIAPManager::ErrorCodes;
  // The world owns the store and this is a plain reference to it. It stands above purchases so
  // that the scripted store is in place before the manager is fetched here.
  ScriptedStore& store =
      static_cast<ScriptedStore&>(world.Provide<PlatformStore>(std::make_unique<ScriptedStore>()));
  Ref<UniversalIAPManager> purchases = UniversalIAPManager::GetInstance();

  void Refresh(std::string bundles, PurchaseBundlesType type = PurchaseBundlesType::Normal) {
    Answer({ScriptedHttp::Success(std::move(bundles))});
    purchases->GetAppStoreInfo(type);
    Frames(10);
  }
  std::string Shelf() const {
    std::string text;
    for (const IapProduct& product : purchases->GetStorePurchasableProducts())
      text += purchases->GetShortProductId(product.productId) + " " + product.formattedPrice + "; ";
    return text;
  }
  // The purchase has ten frames to end. value() insists on an outcome, so one that hangs fails the
  // test and doesn't pass unnoticed.
  UniversalIAPManager::Outcome Buy(const std::string& shortId) {
    const auto outcome = purchases->StartTask(purchases->PurchaseProduct(GAME + shortId));
    Frames(10);
    return outcome.Value().value();
  }
};

TEST_F(PurchaseTest, TheNewestListIsForSaleAndTheStoreIsAskedForWhatItAdds) {
  EXPECT_EQ(purchases->GetChipProducts().size(), 8u);
  // Type 99 is unknown and is passed over without spoiling the rest. The decoration doesn't appear
  // on the shelf of purchasable products either.
  Refresh(
      R"([{"Type": 1, "Id": 1, "USDAmount": 1.99}, {"Type": 1, "Id": 2, "USDAmount": 4.99}, {"Type": 99, "Id": 3},
              {"Type": 3, "Id": 2, "USDAmount": 4.99, "DecorationType": 3}, {"Type": 2, "Id": 1, "USDAmount": 0.99}])");
  EXPECT_EQ(Shelf(), "credit.1 2,29 EUR; credit.2 $4.99; stripskip.1 $0.99; ");
  EXPECT_EQ(purchases->GetIAPProductWithIdentifier(GAME + "CREDIT.1").value().price, 2.28_dec);
  EXPECT_EQ(purchases->GetChipProducts().size(), 2u);

  Refresh(R"([{"Type": 1, "Id": 2, "USDAmount": 3.99}])");
  EXPECT_EQ(Shelf(), "credit.2 $3.99; ");
  // A starter pack list is kept beside the normal one, so credit.2 stays for sale. Its Type 1
  // entry becomes starterpack.5, and its other entry isn't sold.
  Refresh(R"([{"Type": 1, "Id": 5, "USDAmount": 7.99}, {"Type": 2, "Id": 2}])",
          PurchaseBundlesType::StarterPack);
  EXPECT_EQ(Shelf(), "credit.2 $3.99; starterpack.5 $7.99; ");
  // Four ids for the first list, no question for the second, which brings nothing new, and five
  // for the third with starterpack.5 added.
  EXPECT_EQ(store.asked, "4 5 ");
}

TEST_F(PurchaseTest, APurchaseThatFailsBeforeTheServerEndsWithItsReason) {
  Answer({ScriptedHttp::Status(503)});
  EXPECT_EQ(Buy("credit.1").error, ErrorCodes::CANT_MAKE_PAYMENTS) << "no list yet";
  // Id 7 is on the server's list but not on the shelf, and credit.2 is the other way round, so the
  // two refusals below have different reasons.
  Refresh(R"([{"Type": 1, "Id": 1}, {"Type": 1, "Id": 7}])");
  // Empties the record of requests, so that the check at the end sees only what the purchases
  // sent.
  Requests();
  EXPECT_EQ(Buy("credit.2").error, ErrorCodes::INVALID_PRODUCT_ID_FOR_PURCHASE) << "not on the list";
  EXPECT_EQ(Buy("credit.7").error, ErrorCodes::APPSTORE_PURCHASE_FAILURE) << "unknown to the store";
  // The first case is a store that never answers, and even that purchase has to end. The last is a
  // sale whose receipt can't be read, so it fails before anything is sent or confirmed.
  const std::pair<std::optional<PlatformStore::Sale>, ErrorCodes> CASES[] = {
      {std::nullopt, ErrorCodes::APPSTORE_PURCHASE_FAILURE},
      {PurchaseFailureReason::UserCancelled, ErrorCodes::USER_CANCEL},
      {PurchaseFailureReason::SignatureInvalid, ErrorCodes::RECEIPT_VALIDATION_FAILURE},
      {PurchaseFailureReason::DuplicateTransaction, ErrorCodes::APPSTORE_PURCHASE_FAILURE},
      {PlatformStore::Order{GAME + "credit.1", "A", "a secret"}, ErrorCodes::RECEIPT_VALIDATION_FAILURE},
  };
  for (const auto& [sale, error] : CASES) {
    store.sale = sale;
    EXPECT_EQ(Buy("credit.1").error, error);
  }
  EXPECT_EQ(Requests() + store.confirmed, "");
  // The text of a receipt must not get into the log, not even when it is rejected as unreadable.
  for (const std::string& line : log) EXPECT_EQ(line.find("a secret"), line.npos);
}

TEST_F(PurchaseTest, EachOrderIsCreditedOnceHoweverOftenTheStoreDeliversIt) {
  Refresh(R"([{"Type": 1, "Id": 1}])");
  const auto order = [](const char* id) {
    return PlatformStore::Order{GAME + "credit.1", id, Receipt(R"({"json": "d", "signature": "s"})")};
  };
  std::string told;
  purchases->OrderTold.Subscribe(player, [&](const UniversalIAPManager::Outcome& outcome) {
    told += outcome.transactionId + (outcome.result ? " " : "? ");
  });
  // Three answers for the three orders A, B and C. Only the first mentions BaseCredits, by which
  // the test recognizes whose result the first Buy returns.
  Answer({ScriptedHttp::Success(R"({"BaseCredits": 70, "Balances": {}})"),
          ScriptedHttp::Success(R"({"Balances": {}})"), ScriptedHttp::Success(R"({"Balances": {}})")});
  // A is delivered twice before its first answer is there, and must still be sent, confirmed and
  // told once.
  for (const char* id : {"A", "B", "A"}) store.deliver(order(id));
  store.sale = order("C");
  EXPECT_NE(Buy("credit.1").result.value().ToString().find("BaseCredits: 70"), std::string::npos)
      << "the first is on its way already";
  EXPECT_TRUE(Buy("credit.1").result);
  // C comes again after it has been settled. It must not turn up a second time in confirmed or
  // told.
  store.deliver(order("C"));
  store.sale = PurchaseFailureReason::UserCancelled;
  EXPECT_EQ(Buy("credit.1").error, ErrorCodes::USER_CANCEL);
  EXPECT_EQ(store.confirmed, "ABC");
  EXPECT_EQ(told, "A B C ");
}

}  // namespace
}  // namespace Velmora
