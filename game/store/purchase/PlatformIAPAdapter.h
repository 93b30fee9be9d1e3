#pragma once
#include <optional>

#include "engine/device/PlatformStore.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "game/store/purchase/IapProduct.h"

namespace Velmora {

/// The game's side of the platform's store. It registers the first list of products that the store accepts;
/// what a later list adds can't be bought in this run.
class PlatformIAPAdapter : public Owner {
 public:
  /// The store has told its prices.
  Event<> ProductsReceived;
  /// An order for which no purchase waits.
  Event<PlatformStore::Order> PurchaseRecovered;

  void SetProducts(const std::vector<IapProduct>& products);
  /// None while the store has not told of it.
  const PlatformStore::Product* Find(std::string_view productId) const;

  /// Always answers: also a purchase that can't begin has a reason.
  Task<std::optional<PlatformStore::Sale>> BuyProduct(std::string productId);
  /// The store delivers it no more.
  void ConsumePendingPurchase(const PlatformStore::Order& order);

 private:
  void InitializePlatformIAP();
  FrameTask coInitialize();

  std::vector<std::string> productIds;
  /// None until the store is initialised.
  std::optional<std::vector<PlatformStore::Product>> storeProducts;
  TaskHandle initializing;
};

}  // namespace Velmora
