#pragma once
#include "engine/device/PlatformStore.h"
#include "engine/tasks/Owner.h"

namespace Velmora {

/// A store that knows every product and takes no money. Orders stay in "orders.json" until they are
/// confirmed.
class StoreStandIn : public PlatformStore {
 public:
  void Initialize(const std::vector<std::string>& productIds, std::function<void(Shelf)> answer,
                  std::function<void(Order)> deliver) override;
  void InitiatePurchase(const std::string& productId, std::function<void(Sale)> answer) override;
  void ConfirmPendingPurchase(const Order& order) override;

 private:
  struct Answering : Owner {};
  Owned<Answering> answering = MakeOwned<Answering>();
};

}  // namespace Velmora
