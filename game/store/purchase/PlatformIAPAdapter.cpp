/*
 * Asks the platform's store for the products of the lists and sells them. `productIds` only grows,
 * and `registeredIds` is the set that the store last answered for; while the two differ, another
 * round of asking is due. A purchase waits for a running round before it looks its product up.
 * Both the purchase and the store's own delivery of orders write to `handedOver`, so an order that
 * a buyer already got isn't raised as recovered, too.
 */
#include "game/store/purchase/PlatformIAPAdapter.h"

#include <algorithm>

#include "engine/tasks/Answer.h"
#include "engine/tasks/Callback.h"
#include "engine/value/Format.h"
#include "game/framework/KQLog.h"
#include "game/store/purchase/StoreAnalytics.h"

namespace Velmora {
namespace {

/// By `InitializationFailureReason`.
constexpr std::string_view INITIALIZATION_FAILURES[] = {"Purchasing Unavailable", "No Products Available",
                                                        "Application Not Known"};

}  // namespace

void PlatformIAPAdapter::AddProducts(const std::vector<IapProduct>& products) {
  for (const IapProduct& product : products) productIds.insert(product.productId);
  InitializePlatformIAP();
}

void PlatformIAPAdapter::InitializePlatformIAP() {
  // A running round needs no second one, because its loop compares the sets again. After a failed
  // round they still differ, so the next call tries anew.
  if (registeredIds != productIds && !initializing.IsRunning()) initializing = StartTask(coInitialize());
}

FrameTask PlatformIAPAdapter::coInitialize() {
  while (registeredIds != productIds) {  // a list may bring more meanwhile
    // A copy, since `AddProducts` may add ids during the wait. If {a} was asked for and b came
    // meanwhile, {a} is registered, differs from {a, b}, and the loop runs again.
    const std::set<std::string> ids = productIds;
    Answer<std::optional<PlatformStore::Shelf>> answer;
    The<PlatformStore>().Initialize({ids.begin(), ids.end()}, answer.Callback(),
                                    Callback<PlatformStore::Order>(*this, [this](const auto& order) {
                                      if (handedOver.insert(order.transactionId).second)
                                        PurchaseRecovered.Raise(order);
                                    }));
    const PlatformStore::Shelf shelf =
        (co_await answer).value_or(InitializationFailureReason::PurchasingUnavailable);
    // Leaves the earlier ids and products as they were, so what an earlier round brought can still
    // be sold.
    if (const auto* reason = std::get_if<InitializationFailureReason>(&shelf))
      co_return KQLog::Log(INITIALIZATION_FAILURES[int(*reason)]);

    registeredIds = ids;
    storeProducts = std::get<std::vector<PlatformStore::Product>>(shelf);
    for (const PlatformStore::Product& product : storeProducts) {
      LogPurchasing(Format("Store product[{0}] title[{1}] price[{2}] available[{3}]", product.id,
                           product.title, product.priceText, product.isAvailable));
    }
    // Comes after `storeProducts` is filled, because the listener looks prices up with `Find`.
    ProductsReceived.Raise();
  }
}

const PlatformStore::Product* PlatformIAPAdapter::Find(std::string_view productId) const {
  const auto found = std::ranges::find(storeProducts, productId, &PlatformStore::Product::id);
  // Points into `storeProducts`, so it holds only until the next round replaces them. Don't keep
  // it across a wait.
  return found == storeProducts.end() ? nullptr : &*found;
}

Task<std::optional<PlatformStore::Sale>> PlatformIAPAdapter::BuyProduct(std::string productId) {
  InitializePlatformIAP();
  // Waits on a copy of the handle, as the member may get a new task meanwhile.
  co_await TaskHandle(initializing);
  if (!registeredIds) {
    KQLog::LogError(Format("Buy product {0} failed - not initialized", productId));
    co_return PurchaseFailureReason::PurchasingUnavailable;
  }
  if (const PlatformStore::Product* product = Find(productId); !product || !product->isAvailable) {
    KQLog::LogError(
        Format("Buy product {0} failed - product not found or is not available for purchase", productId));
    co_return PurchaseFailureReason::ProductUnavailable;
  }

  LogPurchasing(Format("Purchasing productId {0}, storeId {0}", productId));
  Answer<std::optional<PlatformStore::Sale>> answer;
  try {
    The<PlatformStore>().InitiatePurchase(
        productId, Callback<PlatformStore::Sale>(*this, [this, give = answer.Callback()](const auto& sale) {
          // Noted before the buyer is told, so that the same order from the other callback is
          // dropped.
          if (const auto* order = std::get_if<PlatformStore::Order>(&sale))
            handedOver.insert(order->transactionId);
          give(sale);
        }));
  } catch (const std::exception& error) {
    KQLog::LogError(
        Format("Buy product {0} failed - exception during purchase: {1}", productId, error.what()));
  }
  const PlatformStore::Sale sale = (co_await answer).value_or(PurchaseFailureReason::Unknown);
  if (const auto* reason = std::get_if<PurchaseFailureReason>(&sale))
    KQLog::LogWarning(Format("Buy product {0} failed: {1}", productId, *reason));
  co_return sale;
}

// Call it only when the server has credited the order; until then the store's pending order is
// what brings it back.
void PlatformIAPAdapter::ConsumePendingPurchase(const PlatformStore::Order& order) {
  LogPurchasing("Consuming product " + order.productId);
  The<PlatformStore>().ConfirmPendingPurchase(order);
}

}  // namespace Velmora
