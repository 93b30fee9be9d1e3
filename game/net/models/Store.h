#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/value/Decimal.h"
#include "engine/value/NamedEnum.h"
#include "game/net/models/TimedBonuses.h"

namespace Velmora {

class ModelTable;

NAMED_ENUM(IapProductProductTypes, CREDITS = 1, CHALLENGE_SKIP, STARTER_PACK, UNKNOWN = 99);

/// Something that the player can buy for money.
struct PurchaseBundle {
  std::string analyticsId;
  IapProductProductTypes type = IapProductProductTypes::UNKNOWN;
  /// Its number within its type.
  int id = 0;
  std::int64_t creditsTotal = 0, baseCredits = 0;
  int bonusCreditsPercent = 0, loyalty = 0;
  int decorationType = 0;
  Decimal usdAmount;
  /// Before a discount.
  Decimal usdOriginalValue;
  bool spinEnabled = false;

  /// Its name in the platforms' stores. Empty, and logged, for a type that they don't know.
  std::string ProductId() const;
  void Describe(ModelTable& table);
};

struct StoreBundles {
  std::vector<PurchaseBundle> store;
  void Describe(ModelTable& table);
};
/// With the one that is featured. The game doesn't use it yet.
struct AllPurchaseBundles : StoreBundles {
  std::optional<PurchaseBundle> offer;
  void Describe(ModelTable& table);
};

/// A turn of a wheel that comes with a purchase.
struct PurchaseSpinInfo {
  std::string spinToken;
  std::vector<Wedge> wedges;
  void Describe(ModelTable& table);
};

/// A gift for friends that comes with a purchase.
struct GiftingDataInfo {
  std::string giftingToken;
  Decimal creditsValue;
  void Describe(ModelTable& table);
};

/// The server has checked a receipt, and this is what the player has bought.
struct PurchaseResponse {
  /// The chips and points bought are among their changes.
  std::shared_ptr<Balances> balances;
  /// An `IapProductProductTypes`.
  int type = 0;
  int id = 0;
  Decimal baseCredits;
  int bonusCreditsPercent = 0;
  Decimal usdAmount;
  std::optional<GiftingDataInfo> giftInfo;
  std::optional<PurchaseSpinInfo> purchaseSpinInfo;
  Decimal vipValueTotal;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
