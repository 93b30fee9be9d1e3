#include "game/standins/StoreStandIn.h"

#include "engine/device/DeviceFacts.h"
#include "engine/storage/DataFolder.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/DateTime.h"
#include "engine/value/json/Json.h"
#include "game/standins/StandInSheet.h"

namespace Velmora {
namespace {

/// Each product's id under the id of its order.
constexpr std::string_view ORDERS_FILE = "orders.json";

Json OpenOrders() { return Json::ParseOrNone(The<DataFolders>().own.Read(ORDERS_FILE).value_or("{}")); }
bool Save(const Json& orders) { return The<DataFolders>().own.Write(ORDERS_FILE, orders.Write()); }

PlatformStore::Order OrderOf(std::string_view orderId, std::string_view productId) {
  std::string payload = Json::Object({{"orderId", orderId}, {"productId", productId}}).Write();
  if (The<DeviceFacts>().platform != Platform::Ios)
    payload = Json::Object({{"json", payload}, {"signature", "test"}}).Write();
  return {std::string(productId), std::string(orderId), Json::Object({{"Payload", payload}}).Write()};
}

PlatformStore::Sale Sell(const std::string& productId) {
  const std::string orderId = std::to_string(UtcNow().Ticks());
  Json orders = OpenOrders();
  orders.Set(orderId, productId);
  if (!Save(orders)) return PurchaseFailureReason::Unknown;
  return OrderOf(orderId, productId);
}

}  // namespace

void StoreStandIn::Initialize(const std::vector<std::string>& productIds, std::function<void(Shelf)> answer,
                              std::function<void(Order)> deliver) {
  std::vector<Product> products;
  for (const std::string& id : productIds) products.push_back({.id = id, .title = id});
  answering->StartTask(After(NextFrame(), [=] {
    answer(products);
    const Json orders = OpenOrders();
    for (const auto [orderId, productId] : orders.Members()) deliver(OrderOf(orderId, productId.Text()));
  }));
}

void StoreStandIn::InitiatePurchase(const std::string& productId, std::function<void(Sale)> answer) {
  StandInSheet::Show("Store", productId + "\nNo money is taken.",
                     {{"Buy", [=] { answer(Sell(productId)); }},
                      {"Cancel", [=] { answer(PurchaseFailureReason::UserCancelled); }},
                      {"Decline", [=] { answer(PurchaseFailureReason::PaymentDeclined); }}});
}

void StoreStandIn::ConfirmPendingPurchase(const Order& order) {
  if (Json orders = OpenOrders(); orders.Remove(order.transactionId)) Save(orders);
}

}  // namespace Velmora
