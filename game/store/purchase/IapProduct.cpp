/*
 * Makes products from a `PurchaseBundle` or from the built-in default rows, and reads from a
 * purchase's response what was credited. The two sources differ in the price: a default row brings
 * its own, while a product made by `From` gets one through `SetPrice`.
 */
#include "game/store/purchase/IapProduct.h"

#include "engine/value/Format.h"
#include "engine/value/json/ModelTable.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/config/DefaultProducts.h"
#include "game/net/models/Balances.h"

namespace Velmora {
namespace {

IapProductProductTypes TypeOf(std::string_view shortId) {
  using enum IapProductProductTypes;
  // The dot is part of the prefix. Whatever matches neither prefix counts as a starter pack, so a
  // new kind of id needs its own case here.
  return shortId.starts_with("credit.")      ? CREDITS
         : shortId.starts_with("stripskip.") ? CHALLENGE_SKIP
                                             : STARTER_PACK;
}

// Counts only changes whose reason is a purchase, and gives 0 when the response has no balances.
Decimal Purchased(const PurchaseResponse& response, DeltaCurrencyType currency) {
  return response.balances ? response.balances->GetDeltaTotal(currency, DeltaReason::Purchase) : 0;
}

}  // namespace

IapProduct IapProduct::From(const PurchaseBundle& bundle) {
  // `formattedPrice` and `price` aren't set here and keep their defaults until `SetPrice` is
  // called.
  return {.productId = bundle.ProductId(),
          .productType = bundle.type,
          .creditsTotal = bundle.creditsTotal,
          .baseCredits = bundle.baseCredits,
          .bonusCreditsPercent = bundle.bonusCreditsPercent,
          .loyalty = bundle.loyalty,
          .decorationType = IapProductDecorationTypes(bundle.decorationType),
          .usdAmount = bundle.usdAmount,
          .usdOriginalValue = bundle.usdOriginalValue,
          .spinEnabled = bundle.spinEnabled};
}

std::vector<IapProduct> IapProduct::Defaults() {
  std::vector<IapProduct> products;
  for (const DefaultProduct& row : IAP_PRODUCTS_DEFAULT) {
    // The id is the bundle id, a dot and the short id, so a short id "credit.x" ends up as the
    // bundle id followed by ".credit.x". `loyalty` and `spinEnabled` keep their defaults.
    products.push_back({.productId = Format("{0}.{1}", BlackJackConfig::BUNDLE_ID, row.shortId),
                        .productType = TypeOf(row.shortId),
                        .creditsTotal = row.creditsTotal,
                        .baseCredits = row.baseCredits,
                        .bonusCreditsPercent = row.bonusCreditsPercent,
                        .decorationType = IapProductDecorationTypes(row.decorationType),
                        .usdAmount = row.usdAmount,
                        .usdOriginalValue = row.usdOriginalValue,
                        .formattedPrice = NumberText(row.price, "C"),
                        .price = row.price});
  }
  return products;
}

void IapProduct::SetPrice(std::string text, Decimal amount) {
  formattedPrice = std::move(text);
  // Only the number is rounded, to two places: 4.999 becomes 5, while the text stays just as it
  // was given.
  price = amount.Round(2);
}

bool IapProduct::IsSinglePurchasePack() const {
  using enum IapProductDecorationTypes;
  // True for the two first payer decorations alone; it goes by the decoration, not by
  // `productType`.
  return decorationType == FIRST_PAYER_NONMON || decorationType == FIRST_PAYER_LAPSEMON;
}

std::string IapProduct::ToString() const {
  // The numbers in braces follow the order of the arguments, so a new field belongs at the end of
  // both. `spinEnabled` isn't printed.
  return Format(
      "IAPProduct: ProductType[{0}] ProductId[{1}] Price[{2}] FormattedPrice[{3}] USDAmount[{4}] "
      "USDOriginalValue[{5}] CreditsTotal[{6}] BaseCredits[{7}] BonusCreditsPercent[{8}] Loyalty[{9}] "
      "DecorationType[{10}]",
      productType, productId, price, formattedPrice, usdAmount, usdOriginalValue, creditsTotal, baseCredits,
      bonusCreditsPercent, loyalty, decorationType);
}

// Taken from the change in the balances, not from the `baseCredits` that the response also
// carries.
Decimal IAPValidationResult::GetCreditsPurchased() const {
  return Purchased(response, DeltaCurrencyType::Credits);
}
Decimal IAPValidationResult::GetLoyaltyPurchased() const {
  return Purchased(response, DeltaCurrencyType::Loyalty);
}

std::string IAPValidationResult::ToString() const {
  // The balances are written out as JSON, the other fields as plain values.
  return Format("BundleId: {0}\nBundleType: {1}\nBaseCredits: {2}\nBonusCreditsPercent: {3}\nBalances: {4}",
                response.id, response.type, response.baseCredits, response.bonusCreditsPercent,
                ToJson(response.balances).Write());
}

}  // namespace Velmora
