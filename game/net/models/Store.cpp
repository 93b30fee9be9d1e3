/*
 * Ties the store's purchase models to keys of a ModelTable and works out the name under which a
 * bundle is sold. Each Describe names the members of its own model, so the lists of bundles rely
 * on PurchaseBundle for what a bundle holds. The product name is in no table: ProductId builds it
 * from type and id.
 */
#include "game/net/models/Store.h"

#include <fmt/format.h>

#include "engine/value/json/ModelTable.h"
#include "game/framework/KQLog.h"
#include "game/net/models/Balances.h"

namespace Velmora {
namespace {

struct ProductRow {
  IapProductProductTypes type;
  const char* name;
};
constexpr ProductRow PRODUCTS[] = {
    {IapProductProductTypes::CREDITS, "credit"},
    {IapProductProductTypes::CHALLENGE_SKIP, "stripskip"},
    {IapProductProductTypes::STARTER_PACK, "starterpack"},
};

}  // namespace

// Takes the first row of PRODUCTS that has the bundle's type, so CREDITS with id 3 gives a name
// that ends in "credit.3". A new type needs a row there before it can be bought.
std::string PurchaseBundle::ProductId() const {
  for (const ProductRow& product : PRODUCTS)
    if (product.type == type) return fmt::format("com.velmora.solvanta.blackjack.{}.{}", product.name, id);
  KQLog::LogError(fmt::format("Unknown product type. Type={}", NameOf(type)));
  return "";
}

void PurchaseBundle::Describe(ModelTable& table) {
  MODEL_FIELDS(table, analyticsId, type, id, creditsTotal, baseCredits, bonusCreditsPercent, loyalty,
               decorationType, spinEnabled);
  table.Field("USDAmount", usdAmount);
  table.Field("USDOriginalValue", usdOriginalValue);
}

void StoreBundles::Describe(ModelTable& table) { MODEL_FIELDS(table, store); }

void AllPurchaseBundles::Describe(ModelTable& table) { MODEL_FIELDS(table, store, offer); }

void PurchaseSpinInfo::Describe(ModelTable& table) { MODEL_FIELDS(table, spinToken, wedges); }

void GiftingDataInfo::Describe(ModelTable& table) { MODEL_FIELDS(table, giftingToken, creditsValue); }

void PurchaseResponse::Describe(ModelTable& table) {
  MODEL_FIELDS(table, balances, type, id, baseCredits, bonusCreditsPercent, giftInfo, purchaseSpinInfo,
               vipValueTotal);
  table.Field("USDAmount", usdAmount);
}

}  // namespace Velmora
