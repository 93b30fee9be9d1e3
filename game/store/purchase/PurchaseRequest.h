#pragma once
#include <stdexcept>
#include <string_view>

#include "engine/value/json/Json.h"
#include "game/net/requests/DeviceProfile.h"

namespace Velmora {

/// Says what is wrong with a receipt, and never what is in it.
struct UnreadableReceipt : std::invalid_argument {
  using std::invalid_argument::invalid_argument;
};

/// The body in which the server wants an order's receipt from that store. A purchase with a turn of the wheel
/// has a token. Throws `UnreadableReceipt`.
Json PurchaseRequest(StoreType store, std::string_view receipt, std::string_view encryptedToken = {});

}  // namespace Velmora
