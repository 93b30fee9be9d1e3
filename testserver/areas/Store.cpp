// Packs of chips for the receipts of the stand-in store, and free chips for who has run out.
#include <algorithm>

#include "testserver/Casino.h"

namespace Velmora::ServerSide {
namespace {

constexpr int CHIPS = 1, STARTER_PACK = 3;
constexpr int FREE_CHIPS = 1000;

struct Pack {
  int type, id;
  Decimal dollars;
  int baseCredits, bonusPercent, loyalty, decoration;

  // Dividing first is exact only while the base is a multiple of 100. The sixth pack adds 12,000 *
  // 150 = 1,800,000 to its 1,200,000, which makes 3,000,000.
  int CreditsTotal() const { return baseCredits + baseCredits / 100 * bonusPercent; }
  // `Redeem` finds the pack by this text. The type must be part of it, because id 2 exists both as
  // chips and as a starter pack.
  std::string ProductId() const {
    return std::string("com.velmora.solvanta.blackjack.") + (type == CHIPS ? "credit." : "starterpack.") +
           std::to_string(id);
  }
};
/// Who runs low is offered the fourth.
constexpr Pack PACKS[] = {
    {CHIPS, 1, 1.99_dec, 5'000, 0, 0, 0},
    {CHIPS, 2, 4.99_dec, 15'000, 10, 250, 0},
    {CHIPS, 3, 9.99_dec, 40'000, 25, 1'000, 0},
    {CHIPS, 4, 19.99_dec, 100'000, 50, 5'000, 1},
    {CHIPS, 5, 49.99_dec, 500'000, 100, 20'000, 0},
    {CHIPS, 6, 99.99_dec, 1'200'000, 150, 60'000, 2},
    {STARTER_PACK, 2, 4.99_dec, 12'500, 100, 500, 3},
};

// What the player has bought so far. `orders` holds the receipts already paid out, and `last` is
// empty until the first purchase.
struct Purchases {
  static constexpr const char* NAME = "Purchases";
  std::vector<std::string> orders;
  Decimal dollars;
  std::optional<DateTime> last;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, orders, dollars, last); }
};

Json Described(const Pack& pack) {
  return Json::Object({{"Type", pack.type},
                       {"Id", pack.id},
                       {"CreditsTotal", pack.CreditsTotal()},
                       {"BaseCredits", pack.baseCredits},
                       {"BonusCreditsPercent", pack.bonusPercent},
                       {"Loyalty", pack.loyalty},
                       {"DecorationType", pack.decoration},
                       {"USDAmount", ToJson(pack.dollars)},
                       {"USDOriginalValue", ToJson(pack.dollars)}});
}

Json Bundles(Call&) {
  Json list = Json::List();
  for (const Pack& pack : PACKS) list.Add(Described(pack));
  return list;
}

// Receipts from both purchase routes end here. An empty order or an unknown product is refused
// before the player's state is touched.
Json Redeem(Call& call, std::string_view receiptText) {
  const Json receipt = Json::ParseOrNone(receiptText);
  const std::string order(receipt["orderId"].Text());
  const Pack* pack = std::ranges::find(PACKS, receipt["productId"].Text(), &Pack::ProductId);
  if (order.empty() || pack == std::end(PACKS)) throw Refusal(BAD_REQUEST, "This is no receipt");
  Purchases& purchases = call.player.State<Purchases>();
  if (std::ranges::count(purchases.orders, order))
    throw Refusal(FORBIDDEN, "This receipt has already been processed");

  // No refusal of this method comes after this point, so a refused receipt leaves no trace. From
  // here on the same order is turned away for this player.
  purchases.orders.push_back(order);
  purchases.dollars += pack->dollars;
  purchases.last = call.now;
  call.Pay(Currency::Credits, pack->CreditsTotal(), "Purchase");
  if (pack->loyalty > 0) call.Pay(Currency::Loyalty, pack->loyalty, "Purchase");
  Json answer = Described(*pack);
  // Read after the payments, so that the new chips are included.
  answer.Set("Balances", call.Balances());
  return answer;
}

Json RedeemSigned(Call& call) {
  if (call.body["Signature"].Text() != "test") throw Refusal(BAD_REQUEST, "The signature is wrong");
  return Redeem(call, call.body["Data"].Text());
}

/// Who has enough gets nothing, but no refusal either: that would end his session.
Json Grant(Call& call) {
  // A player with 999 chips ends up with 1,999; one with 1,000 gets nothing.
  if (call.player.credits < FREE_CHIPS) call.Pay(Currency::Credits, FREE_CHIPS, "LowFundFlow");
  return Json::Object({{"Balances", call.Balances()}});
}

}  // namespace

void AddStore(Casino& casino) {
  casino.Route("GET", "purchase/bundles", Bundles);
  casino.Route("POST", "purchase/google", RedeemSigned);
  // Here the receipt is the text itself, while the route above takes it out of a signed message.
  casino.Route("POST", "purchase/apple",
               [](Call& call) { return Redeem(call, call.body["PurchaseReceipt"].Text()); });
  casino.Route("POST", "lowfundflow/grant", Grant);
  casino.startUp.Add([](Call& call, Json& startUp) {
    const Purchases& purchases = call.player.State<Purchases>();
    startUp.Set("UserLTS", ToJson(purchases.dollars));
    // Left out until there has been a purchase.
    if (purchases.last) startUp.Set("LastPurchaseDate", ToJson(*purchases.last));
    startUp.Set("WashingtonStateFlowEnabled", true);
    // The same constant that `Grant` pays, so the amount announced and the amount paid agree.
    startUp.Set("WashingtonStateFlowValue", FREE_CHIPS);
  });
}

}  // namespace Velmora::ServerSide
