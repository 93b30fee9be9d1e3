#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/framework/Manager.h"
#include "game/store/purchase/PlatformIAPAdapter.h"

namespace Velmora {

struct ServerFailure;

/// What can be bought for money, and the way of an order from the platform's store to the server. Only the
/// server credits an order, and only after that is the store told to forget it; so one that is interrupted
/// anywhere comes again. The server is told of each as soon as the store has handed it over, and again every
/// 30 seconds until it has answered, whatever the player does meanwhile. The manager shows nothing and
/// changes no balance: that is for `IAPPurchaser`, which buttons call.
class UniversalIAPManager : public Manager {
 public:
  NAMED_MEMBER_ENUM(ErrorCodes, CANT_MAKE_PAYMENTS, USER_CANCEL, INVALID_PRODUCT_ID_FOR_PURCHASE,
                    APPSTORE_PURCHASE_FAILURE, RECEIPT_VALIDATION_FAILURE,
                    INVALID_PRODUCT_ID_FOR_RECEIPT_VALIDATION, INVALID_PRODUCT_ID_FOR_SUCCESSFUL_PURCHASE,
                    RECEIPT_MISSING_FOR_PRODUCT_ID);
  /// What came of a purchase, or of telling the server of an order. With neither a result nor an error the
  /// server had credited it before.
  struct Outcome {
    std::string productId;
    /// The order's. Empty when the store has sold nothing.
    std::string transactionId;
    std::optional<IAPValidationResult> result;
    std::optional<ErrorCodes> error;
    std::string serverError;
    /// At how many starts and purchases the server has refused this order's receipt, or broken at it. 0 when
    /// the present one has been counted before.
    int refusals = 0;
    /// The server has said neither yes nor no, and is asked again.
    bool willBeRepeated = false;
    /// The server had paid before, but its answer was lost: the player may not know of his chips.
    bool isPaidUnseen = false;
  };

  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<UniversalIAPManager> GetInstance() { return Manager::GetInstance<UniversalIAPManager>(); }
  void Awake() override;

  // The products. `EventManager::IapProductRecieved` tells when they have been priced.
  /// The server has told what it sells, and isn't being asked for it now.
  bool canMakePurchases = false;
  /// It has, or is being asked just now.
  bool MayHaveProducts() const { return canMakePurchases || refresh.IsRunning(); }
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

  // Orders
  /// Who has paid for this product already and got nothing is not asked to pay again.
  Task<std::optional<Outcome>> PurchaseProduct(std::string productId);
  /// The server was told of an order, whether a purchase waits for that or not.
  Event<Outcome> OrderTold;
  /// It was paid for, and the server has not credited it yet.
  bool IsOutstanding(const std::string& transactionId) const {
    return outstandingRecoveredPurchases.contains(transactionId);
  }

 private:
  using Order = PlatformStore::Order;

  Task<bool> coGetProductsFromServer(PurchaseBundlesType bundlesType);
  void ReplaceProducts(PurchaseBundlesType bundlesType, const std::vector<PurchaseBundle>& bundles);
  void SetProductPricing();

  using Telling = TaskResult<std::optional<Outcome>>;
  struct OutstandingPurchase {
    Order order;
    Telling telling;
    TaskHandle nextTry;
    /// Bought in this run, and no start-up answer has told since what he has spent.
    bool isUncounted = false;
    /// The same, and he hasn't seen his meter brought up to date since.
    bool isUnseen = false;
    /// A refusal counts once for each start and purchase.
    bool isRefusalCounted = false;
  };

  Telling OnPurchaseRecovered(const Order& order);
  Telling ConsumeOutstandingProduct(const std::string& transactionId);
  Task<std::optional<Outcome>> coValidate(Order order);
  void Close(const Order& order);
  Outcome Succeeded(const std::string& productId, const PurchaseResponse& response);
  Outcome NotCredited(const Order& order, const ServerFailure& why);
  Outcome Failed(const std::string& productId, ErrorCodes code, std::string serverError = {});

  Owned<PlatformIAPAdapter> adapter;
  std::vector<IapProduct> iapProducts;
  bool hasServersList = false;
  TaskResult<bool> refresh;
  TaskHandle nextRefresh;
  /// By transaction.
  std::map<std::string, OutstandingPurchase> outstandingRecoveredPurchases;
};

}  // namespace Velmora
