#pragma once
#include <functional>
#include <string>
#include <variant>
#include <vector>

#include "engine/value/Decimal.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

NAMED_ENUM(InitializationFailureReason, PurchasingUnavailable, NoProductsAvailable, AppNotKnown);
NAMED_ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
           SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown);

/// The platform's store, which takes the player's money. In this form there is none.
class PlatformStore {
 public:
  /// All are used up when they are bought, and can be bought again.
  struct Product {
    std::string id, title;
    /// In the player's currency; the text is empty when the store doesn't tell.
    std::string priceText;
    Decimal price;
    bool isAvailable = true;
  };
  /// Something that has been paid for. The store delivers it again in every run until it is confirmed.
  struct Order {
    std::string productId, transactionId;
    /// A JSON object whose "Payload" is the store's proof. It is worth money, and belongs in no log.
    std::string receipt;
  };
  using Shelf = std::variant<std::vector<Product>, InitializationFailureReason>;
  using Sale = std::variant<Order, PurchaseFailureReason>;

  virtual ~PlatformStore() = default;

  /// Answers with those of the products that it knows. From then on `deliver` gets the orders that no
  /// `InitiatePurchase` waits for: those of earlier runs, and those that were approved late. Asked again, for
  /// further products, it delivers all that aren't confirmed once more.
  virtual void Initialize(const std::vector<std::string>& productIds, std::function<void(Shelf)> answer,
                          std::function<void(Order)> deliver) {
    answer(InitializationFailureReason::PurchasingUnavailable);
  }
  virtual void InitiatePurchase(const std::string& productId, std::function<void(Sale)> answer) {
    answer(PurchaseFailureReason::PurchasingUnavailable);
  }
  virtual void ConfirmPendingPurchase(const Order& order) {}
};

}  // namespace Velmora
