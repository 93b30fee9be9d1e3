#pragma once
#include <stdexcept>
#include <string_view>

#include "engine/value/DateTime.h"
#include "engine/value/json/Json.h"
#include "game/net/requests/DeviceProfile.h"

namespace Velmora {

class ModelTable;

/// Says what is wrong with a receipt, and never what is in it.
struct UnreadableReceipt : std::invalid_argument {
  using std::invalid_argument::invalid_argument;
};

/// The body in which the server wants an order's receipt from that store. A purchase with a turn of the wheel
/// has a token. Throws `UnreadableReceipt`.
Json PurchaseRequest(StoreType store, std::string_view receipt, std::string_view encryptedToken = {});
/// Facebook tells the server of an order itself.
inline Json PurchaseRequestFacebook() { return Json::Object({}); }
/// As a receipt names it.
std::string_view StoreId(StoreType store);

/// An order that a tester makes up.
struct ForgedPurchaseRequest {
  std::string productId, orderId;
  DateTime originalPurchaseDateTime;
  void Describe(ModelTable& table);
};

/// The same with a turn of the wheel. The game doesn't use it yet.
struct PurchaseSpinRequestForge : ForgedPurchaseRequest {
  std::string encryptedToken;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
