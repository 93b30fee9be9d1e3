/*
 * Makes the body for the server out of a store's receipt. The payload is first taken out of the
 * receipt's envelope as text, then shaped for the store: Apple's goes on as it is, those of Google
 * Play and Amazon are parsed once more as JSON. Whatever lacks a needed part throws, so a body
 * that is returned has all its required fields filled.
 */
#include "game/store/purchase/PurchaseRequest.h"

#include <fmt/format.h>

#include "engine/value/json/ModelTable.h"

namespace Velmora {
namespace {

constexpr std::pair<StoreType, std::string_view> STORE_IDS[] = {{StoreType::Amazon, "AmazonApps"},
                                                                {StoreType::Apple, "AppleAppStore"},
                                                                {StoreType::GooglePlay, "GooglePlay"},
                                                                {StoreType::Facebook, "Facebook"}};

std::string_view Required(const Json& payload, std::string_view key) {
  const std::string_view text = payload[key].TextOnly();
  if (text.empty()) throw UnreadableReceipt(fmt::format("{} is null or empty.", key));
  return text;
}

std::string PayloadOf(std::string_view receipt) {
  const Json envelope = Json::ParseOrNone(receipt);
  // Ends here for text that isn't an object, too, so the lookup below has entries to search.
  if (!envelope.Is(Json::Kind::Object) || envelope.Size() == 0)
    throw UnreadableReceipt(
        "Unable to validate purchase receipt with empty deserialized receipt dictionary!");
  const Json& payload = envelope["Payload"];
  if (payload.Is(Json::Kind::None)) throw UnreadableReceipt("Unable to find payload in receipt dictionary.");
  if (payload.TextOnly().empty()) {
    // The kind is the index, so the order must follow `Json::Kind`, and a new kind needs its name
    // here.
    constexpr const char* KINDS[] = {"null", "null", "Flag", "Number", "Text", "List", "Object"};
    throw UnreadableReceipt(
        fmt::format("The receipt is empty. Payload type is {}", KINDS[int(payload.Is())]));
  }
  return std::string(payload.Text());
}

Json PurchaseRequestGoogle(const Json& payload) {
  return Json::Object({{"Data", Required(payload, "json")}, {"Signature", Required(payload, "signature")}});
}

Json PurchaseRequestAmazon(const Json& payload) {
  Json body = Json::Object({{"userid", Required(payload, "userId")}});
  // Either may be absent, but one that has a value must be text that isn't empty, or `Required`
  // throws.
  if (payload["purchaseToken"].HasValue()) body.Set("purchasetoken", Required(payload, "purchaseToken"));
  if (payload["receiptId"].HasValue()) body.Set("receiptid", Required(payload, "receiptId"));
  // The user's id is the one entry so far, so a size of 1 means that neither of the two was there.
  if (body.Size() == 1) throw UnreadableReceipt("Either purchaseToken or receiptId must be provided.");
  return body;
}

Json BodyOf(StoreType store, const std::string& payload) {
  switch (store) {
    case StoreType::Apple:
      return Json::Object({{"PurchaseReceipt", payload}});
    case StoreType::GooglePlay:
      return PurchaseRequestGoogle(Json::ParseOrNone(payload));
    case StoreType::Amazon:
      return PurchaseRequestAmazon(Json::ParseOrNone(payload));
    // Facebook ends here as well, though it has an id above: its body comes from
    // `PurchaseRequestFacebook`, without a receipt.
    default:
      throw UnreadableReceipt(fmt::format("Storeid: {} is not managed", StoreId(store)));
  }
}

}  // namespace

std::string_view StoreId(StoreType store) {
  for (const auto& [type, id] : STORE_IDS) {
    if (type == store) return id;
  }
  return "Unknown";
}

void ForgedPurchaseRequest::Describe(ModelTable& table) {
  MODEL_FIELDS(table, productId, orderId, originalPurchaseDateTime);
}

void PurchaseSpinRequestForge::Describe(ModelTable& table) {
  // The base's `Describe` isn't virtual and must be called by hand, or the three common fields
  // would be missing.
  ForgedPurchaseRequest::Describe(table);
  MODEL_FIELDS(table, encryptedToken);
}

Json PurchaseRequest(StoreType store, std::string_view receipt, std::string_view encryptedToken) {
  Json body = BodyOf(store, PayloadOf(receipt));
  // Without a token the key is left out, not sent empty.
  if (!encryptedToken.empty()) body.Set("EncryptedToken", encryptedToken);
  return body;
}

}  // namespace Velmora
