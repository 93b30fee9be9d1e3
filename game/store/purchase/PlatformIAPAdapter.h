#pragma once
#include <optional>
#include <set>

#include "engine/device/PlatformStore.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "game/store/purchase/IapProduct.h"

namespace Velmora {

/// The game's side of the platform's store. The store is asked anew whenever a list brings products that it
/// hasn't been asked for.
class PlatformIAPAdapter : public Owner {
 public:
  /// The store has told its prices.
  Event<> ProductsReceived;
  /// An order for which no purchase waits. Each comes once in a run.
  Event<PlatformStore::Order> PurchaseRecovered;

  /// Those of earlier lists stay known, because there may be orders of them.
  void AddProducts(const std::vector<IapProduct>& products);
  /// None while the store has not told of it.
  const PlatformStore::Product* Find(std::string_view productId) const;

  /// Always answers: also a purchase that can't begin has a reason.
  Task<std::optional<PlatformStore::Sale>> BuyProduct(std::string productId);
  /// The store delivers it no more.
  void ConsumePendingPurchase(const PlatformStore::Order& order);

 private:
  void InitializePlatformIAP();
  FrameTask coInitialize();

  std::set<std::string> productIds;
  /// Those that the store has been asked for. None until it is initialised.
  std::optional<std::set<std::string>> registeredIds;
  std::vector<PlatformStore::Product> storeProducts;
  TaskHandle initializing;
  /// The orders that the store has sold or delivered in this run, by transaction.
  std::set<std::string> handedOver;
};

}  // namespace Velmora
