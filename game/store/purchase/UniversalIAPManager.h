#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/framework/Manager.h"
#include "game/store/purchase/PlatformIAPAdapter.h"

namespace Velmora {

/// What can be bought for money, and the way of an order from the platform's store to the server. Only the
/// server credits an order, and only after that is the store told to forget it; so one that is interrupted
/// anywhere comes again. The manager shows nothing and changes no balance: buttons call `IAPPurchaser`.
class UniversalIAPManager : public Manager {
 public:
  NAMED_MEMBER_ENUM(ErrorCodes, CANT_MAKE_PAYMENTS, USER_CANCEL, INVALID_PRODUCT_ID_FOR_PURCHASE,
                    APPSTORE_PURCHASE_FAILURE, RECEIPT_VALIDATION_FAILURE,
                    INVALID_PRODUCT_ID_FOR_RECEIPT_VALIDATION, INVALID_PRODUCT_ID_FOR_SUCCESSFUL_PURCHASE,
                    RECEIPT_MISSING_FOR_PRODUCT_ID);
  /// With neither a result nor an error the server had credited the order before, and the balances have been
  /// fetched anew.
  struct Outcome {
    std::string productId;
    std::optional<IAPValidationResult> result;
    std::optional<ErrorCodes> error;
    std::string serverError;
    /// How often the server has refused this order's receipt, also in earlier runs.
    int refusals = 0;
    /// The server has not answered. It is told of the order again every half a minute.
    bool willBeRepeated = false;
  };

  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<UniversalIAPManager> GetInstance() { return Manager::GetInstance<UniversalIAPManager>(); }
  void Awake() override;

  // The products. `EventManager::IapProductRecieved` tells when they have been priced.
  /// The server has told what it sells, and isn't being asked for it now.
  bool canMakePurchases = false;
  /// Asks the server for the list, unless that is under way. Answers whether it came; if not, the old one
  /// stays, and it is asked again before long.
  TaskResult<bool> GetAppStoreInfo(PurchaseBundlesType bundlesType = PurchaseBundlesType::Normal);

  std::vector<IapProduct> GetStorePurchasableProducts() const;
  /// Those of them that are chips.
  std::vector<IapProduct> GetChipProducts() const;
  std::vector<IapProduct> GetSinglePurchasePackProducts() const;
  /// In any letter case.
  std::optional<IapProduct> GetIAPProductWithIdentifier(std::string_view productId) const;
  /// "credit.4"
  static std::string GetShortProductId(std::string_view productId);
  static std::string_view GetErrorString(ErrorCodes code);

  // Buying
  /// Who has paid for this product already and got nothing is not asked to pay again.
  Task<std::optional<Outcome>> PurchaseProduct(std::string productId);

  /// An order, by its transaction, was paid for but never finished: the store has delivered it late, or the
  /// server has not answered. It is raised every half a minute until the server has.
  Event<std::string> OrderRecovered;
  /// Takes it to the server. None when it isn't outstanding any more.
  Task<std::optional<Outcome>> ConsumeOutstandingProduct(std::string transactionId);

 private:
  using Order = PlatformStore::Order;

  Task<bool> coGetProductsFromServer(PurchaseBundlesType bundlesType);
  void ReplaceProducts(PurchaseBundlesType bundlesType, const std::vector<PurchaseBundle>& bundles);
  void SetProductPricing();

  void OnPurchaseRecovered(const Order& order);
  Task<std::optional<Outcome>> coValidate(Order order);
  Outcome Succeeded(const std::string& productId, const PurchaseResponse& response);
  Outcome Failed(const std::string& productId, ErrorCodes code, std::string serverError = {});

  Owned<PlatformIAPAdapter> adapter;
  std::vector<IapProduct> iapProducts;
  bool hasServersList = false;
  TaskResult<bool> refresh;
  TaskHandle nextRefresh;
  /// Paid for, and neither accepted by the server nor on their way to it.
  std::vector<Order> outstandingRecoveredPurchases;
  /// By transaction.
  std::map<std::string, TaskHandle> nextTries;
};

}  // namespace Velmora
