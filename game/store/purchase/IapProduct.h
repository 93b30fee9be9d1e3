#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/net/models/Store.h"

namespace Velmora {

/// The two for first payers are sold once, by offers of their own, and not in the store.
NAMED_ENUM(IapProductDecorationTypes, NONE, MOST_POPULAR, BEST_VALUE, FIRST_PAYER_NONMON,
           FIRST_PAYER_LAPSEMON, BONUS_PURCHASE_SPIN, DOUBLE_XP);

/// For `StarterPack` the chips of the server's list are taken as starter packs, and nothing else is.
enum class PurchaseBundlesType { Normal, StarterPack };

/// Something to buy for money, as the player is shown it.
struct IapProduct {
  /// Its name in the platform's store.
  std::string productId;
  IapProductProductTypes productType = IapProductProductTypes::UNKNOWN;
  std::int64_t creditsTotal = 0, baseCredits = 0;
  int bonusCreditsPercent = 0, loyalty = 0;
  IapProductDecorationTypes decorationType = IapProductDecorationTypes::NONE;
  Decimal usdAmount, usdOriginalValue;
  bool spinEnabled = false;
  /// In the store's currency. The text is empty until it has been priced.
  std::string formattedPrice;
  Decimal price;

  static IapProduct From(const PurchaseBundle& bundle);
  /// What is sold until the server has sent its list.
  static std::vector<IapProduct> Defaults();

  void SetPrice(std::string text, Decimal amount);
  bool IsSinglePurchasePack() const;
  std::string ToString() const;
};

/// The server's yes to a receipt.
struct IAPValidationResult {
  PurchaseResponse response;

  Decimal GetCreditsPurchased() const;
  Decimal GetLoyaltyPurchased() const;
  std::string ToString() const;
};

}  // namespace Velmora
