/*
 * Keeps the list of what is sold, buys through the adapter and shows receipts to the server until
 * an order is settled. Fresh and recovered orders take the same path: an entry by transaction in
 * `outstandingRecoveredPurchases`, then `coValidate`, whose outcome goes to `OrderTold` and to a
 * waiting buyer. `Close` alone removes an entry, after confirming the order to the store. Every
 * other failure leaves it there, to be sent again by a timer, by a new delivery or when the player
 * buys that product again.
 */
#include "game/store/purchase/UniversalIAPManager.h"

#include "engine/device/DeviceFacts.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Format.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/Those.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/net/GameServer.h"
#include "game/player/FetchBalances.h"
#include "game/store/purchase/PurchaseRequest.h"
#include "game/store/purchase/StoreAnalytics.h"

namespace Velmora {
namespace {

using ErrorCodes = UniversalIAPManager::ErrorCodes;
using Outcome = UniversalIAPManager::Outcome;
using enum UniversalIAPManager::ErrorCodes;

// The code is the index, so the order must follow `ErrorCodes`.
constexpr std::string_view ERROR_STRINGS[] = {
    "Device cannot make payments",
    "User cancelled transaction",
    "Invalid product ID for purchase",
    "App Store transaction failed",
    "Receipt validation failed",
    "Invalid product ID for receipt validation",
    "Invalid product ID for successful purchase",
    "Receipt missing for product ID",
};
// Reasons that aren't here, such as `ProductUnavailable`, become `APPSTORE_PURCHASE_FAILURE`.
constexpr std::pair<PurchaseFailureReason, ErrorCodes> STORE_FAILURES[] = {
    {PurchaseFailureReason::SignatureInvalid, RECEIPT_VALIDATION_FAILURE},
    {PurchaseFailureReason::UserCancelled, USER_CANCEL},
    {PurchaseFailureReason::PaymentDeclined, CANT_MAKE_PAYMENTS},
};
/// What a store says of a product that has no price yet.
constexpr std::string_view PLACEHOLDER_PRICE = "$0.01";
/// To the next try, when the server has not told what it sells, or not heard of an order.
constexpr float RETRY_SECONDS = 30;

ErrorCodes CodeOf(PurchaseFailureReason reason) {
  for (const auto& [known, code] : STORE_FAILURES) {
    if (known == reason) return code;
  }
  return APPSTORE_PURCHASE_FAILURE;
}

std::string CodeText(const ServerFailure& failure) {
  return failure.errorCode ? std::to_string(*failure.errorCode) : "";
}

// The code alone isn't enough, since other refusals may share it; the server's wording decides.
// `NotCredited` then treats the order as paid.
bool IsAlreadyProcessed(const ServerFailure& failure) {
  return failure.errorCode == FORBIDDEN &&
         (failure.errorString + failure.json).find("already been processed") != std::string::npos;
}

/// It is this receipt that fails, and not the network or the session.
bool IsAboutReceipt(const ServerFailure& failure) {
  using enum ServerFailure::Reason;
  return failure.reason != Abandoned && failure.reason != NoAnswer;
}
// Final only if the server can't have acted on the order. Otherwise it may have been credited, and
// asking again finds out.
bool IsRefusal(const ServerFailure& failure) { return IsAboutReceipt(failure) && !failure.mayHaveActed; }

// Counts over restarts, by transaction, and is saved at once. The first refusal gives 1.
int CountRefusal(const std::string& transactionId) {
  KeyValueStore& settings = The<KeyValueStore>();
  const std::string key = "refusalsOfOrder " + transactionId;
  const int count = settings.GetInteger(key) + 1;
  settings.SetInteger(key, count);
  settings.Save();
  return count;
}

void TrackRefresh(TrackingCommon event, std::string step = "Reload") {
  const Platform platform = The<DeviceFacts>().platform;
  if (platform != Platform::Android && platform != Platform::Ios) return;
  UniversalAnalyticsManager::LogEvent(event, {{"st2", "PlatformStore"}, {"st3", std::move(step)}});
}

Task<ServerAnswer<PurchaseResponse>> coShowToServer(std::string receipt) {
  const StoreType store = AuthenticationUtils::StoreType();
  Json body;
  try {
    body = PurchaseRequest(store, receipt);
  } catch (const UnreadableReceipt& error) {
    // Such a receipt never reaches the server. The text says what is wrong with it, not what it
    // holds.
    co_return ServerFailure{.reason = ServerFailure::Reason::NotSent, .errorString = error.what()};
  }
  const Ref<GameServer> server = GameServer::GetInstance();
  const ServerAnswer<PurchaseResponse> answer = co_await server->IAP_ValidatePurchaseReceipt(store, body);
  // `UNAUTHORIZED` speaks of the session, not of the receipt, so it gets the second try although
  // it may count as a refusal.
  if (answer || (IsRefusal(answer.WhyNot()) && answer.WhyNot().errorCode != UNAUTHORIZED)) co_return answer;
  // Mostly only this one request was lost, or its answer, or the new session had ended, too. The server
  // credits an order once.
  co_return co_await server->IAP_ValidatePurchaseReceipt(store, body);
}

}  // namespace

void UniversalIAPManager::Awake() {
  Manager::Awake();
  iapProducts = IapProduct::Defaults();
  adapter = MakeOwned<PlatformIAPAdapter>();
  // Both subscriptions must stand before the adapter first asks the store, which may deliver old
  // orders right away.
  adapter->ProductsReceived.Subscribe(*this, &UniversalIAPManager::SetProductPricing);
  adapter->PurchaseRecovered.Subscribe(*this, [this](const Order& order) { OnPurchaseRecovered(order); });
  EventManager::RefreshServerProducts.Subscribe(*this, [this] { GetAppStoreInfo(); });
  // A new session tells what he has spent, and his meter shows what he has, unless a dialog hides it.
  EventManager::AppStart.AddListener(*this, [this](const auto&) {
    const bool isMeterHidden = DialogManager::GetInstance()->IsDialogVisible();
    for (auto& [id, purchase] : outstandingRecoveredPurchases) {
      purchase.isUncounted = false;
      // Can only clear the mark: once the meter has shown the amount, a later dialog doesn't make
      // it unseen again.
      purchase.isUnseen &= isMeterHidden;
    }
  });
}

/// One at a time, also because the recovery of a refused request asks for the list again.
TaskResult<bool> UniversalIAPManager::GetAppStoreInfo(PurchaseBundlesType bundlesType) {
  // Who comes during a running refresh shares its result, and his `bundlesType` has no effect.
  if (!refresh.IsRunning()) refresh = StartTask(coGetProductsFromServer(bundlesType));
  return refresh;
}

Task<bool> UniversalIAPManager::coGetProductsFromServer(PurchaseBundlesType bundlesType) {
  // Closed during the request, so that a purchase begun now waits for this refresh and its newer
  // list.
  canMakePurchases = false;
  TrackRefresh(TrackingCommon::IAPServiceInitialize);
  const auto bundles = co_await GameServer::GetInstance()->IAP_GetPurchasableProducts();
  if (bundles) {
    TrackRefresh(TrackingCommon::IAPServiceSuccess);
    ReplaceProducts(bundlesType, *bundles);
    // Never reset: after one list from the server, a failed refresh keeps selling from that list.
    hasServersList = true;
  } else if (const ServerFailure& why = bundles.WhyNot(); why.reason == ServerFailure::Reason::Abandoned) {
    co_return false;  // the next session asks again
  } else {
    KQLog::LogError(
        Format("Error getting purchasable products from game server. Default to using default products in "
               "config: code[{0}] message[{1}]",
               CodeText(why), why.errorString));
    TrackRefresh(TrackingCommon::IAPServiceFailure, why.errorString);
    ReplaceTask(nextRefresh, After(RealSeconds(RETRY_SECONDS), [this] { GetAppStoreInfo(); }));
  }
  // Gives new entries a price before the store knows them. If `AddProducts` brings new ids, the
  // store's answer sets the prices once more.
  SetProductPricing();
  adapter->AddProducts(iapProducts);
  // Until the server has sent a list, the default products can be shown but not bought.
  canMakePurchases = hasServersList;
  // Tells of this request only: it is false after a failed refresh even when an earlier list still
  // allows purchases.
  co_return bool(bundles);
}

/// The newest list counts: the server would refuse the receipt of a pack that it has withdrawn.
void UniversalIAPManager::ReplaceProducts(PurchaseBundlesType bundlesType,
                                          const std::vector<PurchaseBundle>& bundles) {
  // A normal list replaces everything, starter packs included; a list of starter packs replaces
  // only the earlier packs.
  std::erase_if(iapProducts, [&](const IapProduct& old) {
    return bundlesType == PurchaseBundlesType::Normal ||
           old.productType == IapProductProductTypes::STARTER_PACK;
  });
  // By value, because a starter pack's type is changed before it is converted.
  for (PurchaseBundle bundle : bundles) {
    if (bundlesType == PurchaseBundlesType::StarterPack) {
      if (bundle.type != IapProductProductTypes::CREDITS) continue;
      bundle.type = IapProductProductTypes::STARTER_PACK;
    }
    const IapProduct product = IapProduct::From(bundle);
    if (product.productId.empty()) continue;
    // An id stays unique, and the later entry wins: a starter pack pushes out chips of the same
    // id.
    std::erase_if(iapProducts, [&](const IapProduct& old) { return old.productId == product.productId; });
    iapProducts.push_back(product);
  }
}

void UniversalIAPManager::SetProductPricing() {
  for (IapProduct& product : iapProducts) {
    const PlatformStore::Product* sold = adapter->Find(product.productId);
    // An empty text or the placeholder leaves the price as it was.
    if (sold && !sold->priceText.empty() && sold->priceText != PLACEHOLDER_PRICE)
      product.SetPrice(sold->priceText, sold->price);
    // The dollar price only fills a gap. A product at 4.99 dollars that the store has priced in
    // euros keeps the euros, even if a later answer has no price for it.
    if (product.formattedPrice.empty())
      product.SetPrice(NumberText(product.usdAmount, "C"), product.usdAmount);
    LogPurchasing("Setting product price - " + product.ToString());
  }
  EventManager::OnIapProductRecieved();
}

std::vector<IapProduct> UniversalIAPManager::GetStorePurchasableProducts() const {
  return Those(iapProducts, std::not_fn(&IapProduct::IsSinglePurchasePack));
}

std::vector<IapProduct> UniversalIAPManager::GetChipProducts() const {
  return Those(GetStorePurchasableProducts(), [](const IapProduct& product) {
    return product.productType == IapProductProductTypes::CREDITS;
  });
}

std::vector<IapProduct> UniversalIAPManager::GetSinglePurchasePackProducts() const {
  return Those(iapProducts, &IapProduct::IsSinglePurchasePack);
}

// Returns a copy, which stays valid when a refresh replaces the list during a wait.
std::optional<IapProduct> UniversalIAPManager::GetIAPProductWithIdentifier(std::string_view productId) const {
  for (const IapProduct& product : iapProducts) {
    if (EqualIgnoringCase(product.productId, productId)) return product;
  }
  return {};
}

// If the bundle id were `a.b`, `a.b.chips` would become `chips`. An id without that part comes
// back whole.
std::string UniversalIAPManager::GetShortProductId(std::string_view productId) {
  return Replace(productId, std::string(BlackJackConfig::BUNDLE_ID) + ".", "");
}

std::string_view UniversalIAPManager::GetErrorString(ErrorCodes code) {
  // A negative code turns into a huge index and is "Unknown", too.
  return std::size_t(code) < std::size(ERROR_STRINGS) ? ERROR_STRINGS[std::size_t(code)] : "Unknown";
}

Task<std::optional<Outcome>> UniversalIAPManager::PurchaseProduct(std::string productId) {
  // An order of this product that is paid but not settled comes first: its receipt is sent again,
  // and the player isn't charged twice.
  const auto paid = std::ranges::find_if(outstandingRecoveredPurchases, [&](const auto& outstanding) {
    return outstanding.second.order.productId == productId;
  });
  if (paid != outstandingRecoveredPurchases.end()) {
    // He asks anew, so a refusal of this try counts again.
    paid->second.isRefusalCounted = false;
    co_return co_await ConsumeOutstandingProduct(paid->first);
  }
  // The game's own list may be older than the server's, which credits only what it sells.
  if (!canMakePurchases) co_await GetAppStoreInfo();
  // Asked again after the wait, since the refresh may have failed without any earlier list.
  if (!canMakePurchases) {
    KQLog::LogError("Notifying purchase error for product id: " + productId);
    co_return Failed(productId, CANT_MAKE_PAYMENTS);
  }
  // It may have been withdrawn since he was shown it.
  if (!GetIAPProductWithIdentifier(productId)) co_return Failed(productId, INVALID_PRODUCT_ID_FOR_PURCHASE);

  const PlatformStore::Sale sale =
      (co_await adapter->BuyProduct(productId)).value_or(PurchaseFailureReason::Unknown);
  if (const auto* reason = std::get_if<PurchaseFailureReason>(&sale)) {
    co_return Failed(
        productId, CodeOf(*reason),
        Format("Purchase failed: errorCode[{0}] platformStoreReason[{1}]", NameOf(CodeOf(*reason)), *reason));
  }
  const Order& order = std::get<Order>(sale);
  OutstandingPurchase& purchase = outstandingRecoveredPurchases[order.transactionId];
  // Set before the order is told, because that can end with the entry erased. Orders that the
  // store delivers by itself don't get these marks here.
  purchase.isUncounted = purchase.isUnseen = true;
  co_return co_await OnPurchaseRecovered(order);
}

UniversalIAPManager::Telling UniversalIAPManager::OnPurchaseRecovered(const Order& order) {
  LogPurchasing(Format("Adding product ({0}) to outstanding purchases.", order.productId));
  // Creates the entry or renews its order. A repeated delivery keeps the marks and the running
  // task.
  outstandingRecoveredPurchases[order.transactionId].order = order;
  return ConsumeOutstandingProduct(order.transactionId);
}

/// Tells the server of it now. One that is on its way already isn't sent a second time.
UniversalIAPManager::Telling UniversalIAPManager::ConsumeOutstandingProduct(
    const std::string& transactionId) {
  OutstandingPurchase& purchase = outstandingRecoveredPurchases.at(transactionId);
  // The timer would only repeat what starts now.
  purchase.nextTry.Stop();
  if (!purchase.telling.IsRunning()) purchase.telling = StartTask(coValidate(purchase.order));
  return purchase.telling;
}

// Has its own copy of the order, because `Close` erases the entry while this still runs.
Task<std::optional<Outcome>> UniversalIAPManager::coValidate(Order order) {
  if (const auto product = GetIAPProductWithIdentifier(order.productId)) {
    UniversalAnalyticsManager::LogEvent(StoreEvent(TrackingCommon::MonetizationValidationAttempt, *product));
  } else {
    // Only reported. The player has paid, so the receipt is sent even if the product is no longer
    // listed.
    Failed(order.productId, INVALID_PRODUCT_ID_FOR_RECEIPT_VALIDATION);
  }

  const ServerAnswer<PurchaseResponse> answer = co_await coShowToServer(order.receipt);
  Outcome outcome;
  if (answer) {
    LogPurchasing(Format("Successfully validated purchase receipt: productId[{0}]", order.productId));
    // Settled before the sale is announced, so listeners no longer find the order outstanding.
    Close(order);
    outcome = Succeeded(order.productId, *answer);
  } else {
    outcome = NotCredited(order, answer.WhyNot());
  }
  // Filled in here for all outcomes, as the functions that make them know only the product.
  outcome.transactionId = order.transactionId;
  // Raised for timed tries and recovered orders as well, for which no buyer may be waiting.
  OrderTold.Raise(outcome);
  co_return outcome;
}

// `order` must not be the entry's own, which the erasing destroys; `coValidate` passes its copy.
void UniversalIAPManager::Close(const Order& order) {
  adapter->ConsumePendingPurchase(order);
  outstandingRecoveredPurchases.erase(order.transactionId);
}

Outcome UniversalIAPManager::NotCredited(const Order& order, const ServerFailure& why) {
  KQLog::LogError(Format("Error validating purchase receipt: code[{0}] message[{1}] productId[{2}]",
                         CodeText(why), why.errorString, order.productId));
  if (IsAlreadyProcessed(why)) {
    // Copied, because `Close` erases the entry and its marks are needed below.
    const OutstandingPurchase paid = outstandingRecoveredPurchases.at(order.transactionId);
    Close(order);
    // This answer holds no amounts, so the balances are fetched instead.
    StartTask(coFetchBalances());
    // Counted from the listed price, and only if no session since the purchase has included it;
    // otherwise it would be counted twice.
    if (const auto product = GetIAPProductWithIdentifier(order.productId); product && paid.isUncounted)
      EventManager::OnPendingPurchaseValidated(int(product->productType), product->usdAmount,
                                               product->loyalty);
    return {.productId = order.productId, .isPaidUnseen = paid.isUnseen};
  }
  Outcome outcome = Failed(order.productId, RECEIPT_VALIDATION_FAILURE,
                           Format("Receipt validation failed: errorCode[{0}]", CodeText(why)));
  OutstandingPurchase& purchase = outstandingRecoveredPurchases.at(order.transactionId);
  // Counts once for each time the player asks: however many timed tries fail, the number rises by
  // 1, and buying again allows the next.
  if (IsAboutReceipt(why) && !std::exchange(purchase.isRefusalCounted, true))
    outcome.refusals = CountRefusal(order.transactionId);
  // No answer, an ended session or a server that may have acted leaves the order open. A final
  // refusal waits for the player or the store.
  outcome.willBeRepeated = !IsRefusal(why);
  if (outcome.willBeRepeated) {
    // Holds the transaction's id and not the entry, which may be erased by then.
    purchase.nextTry = StartTask(After(RealSeconds(RETRY_SECONDS),
                                       [this, id = order.transactionId] { ConsumeOutstandingProduct(id); }));
  } else if (why.reason == ServerFailure::Reason::Refused) {
    // The server may have paid before, and its answer was lost.
    StartTask(coFetchBalances());
  }
  return outcome;
}

Outcome UniversalIAPManager::Succeeded(const std::string& productId, const PurchaseResponse& response) {
  if (const auto product = GetIAPProductWithIdentifier(productId)) {
    TrackSale(*product);
  } else {
    // Only the report of the sale needs the listed product. The purchase still counts as a
    // success, with the type and amounts of the server's answer.
    Failed(productId, INVALID_PRODUCT_ID_FOR_SUCCESSFUL_PURCHASE);
  }
  const IAPValidationResult result{response};
  EventManager::OnPendingPurchaseValidated(response.type, response.usdAmount, result.GetLoyaltyPurchased());
  return {.productId = productId, .result = result};
}

/// Tells the analysts, to whom a product that isn't listed is "-1".
Outcome UniversalIAPManager::Failed(const std::string& productId, ErrorCodes code, std::string serverError) {
  // Stops nothing by itself: `coValidate` and `Succeeded` call it for the report alone and drop
  // the outcome.
  const std::optional<IapProduct> product = GetIAPProductWithIdentifier(productId);
  TrackingEvent event =
      StoreEvent(code == USER_CANCEL ? TrackingCommon::MonetizationCancel : TrackingCommon::MonetizationError,
                 product.value_or(IapProduct{.productId = "-1"}));
  if (!product) event.Set("chips", "");
  // Overwrites the price that `StoreEvent` put there; a cancelled purchase keeps its price.
  if (code != USER_CANCEL) event.Set("v", std::to_string(int(code)));
  if (!serverError.empty()) event.Set("ErrorStr", serverError);
  UniversalAnalyticsManager::LogEvent(std::move(event));
  return {.productId = productId, .error = code, .serverError = std::move(serverError)};
}

}  // namespace Velmora
