#pragma once
#include <optional>
#include <string>

#include "engine/value/Color.h"
#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"

namespace Velmora {

class ModelTable;

// Loyalty points buy real things: dinners, shows, nights in the partners' hotels.

/// A reward as the catalogue lists it.
struct AvailableReward {
  int id = 0;
  /// Also its category in the catalogue.
  int typeId = 0;
  int propertyId = 0;
  std::string name, nameShort, partnerName, propertyName, imageThumbUrl;
  /// In loyalty points.
  Decimal value;
  bool featured = false;
  /// None when there is no end of it.
  std::optional<int> quantityRemaining;
  /// The quantity is today's.
  bool isQuantityLimitedByDailyLimit = false;
  bool requiresAddressToCollect = false;

  bool IsSoldOut() const { return quantityRemaining == 0; }
  bool IsLowStock() const { return quantityRemaining >= 1 && quantityRemaining <= 10; }
  /// One of the VAULTA loyalty programme.
  bool IsVaultaReward() const { return typeId == 7; }
  /// "Only 3 left"; empty while there is enough.
  std::string GetQuantityRemainingText() const;

  /// The banner across the card's corner.
  bool IsShowingBanner() const;
  Color GetBannerColor() const;
  std::string GetBannerText() const;
  /// For logs.
  std::string ToString() const;
  void Describe(ModelTable& table);
};

/// All that the purchase dialog shows of a reward.
struct AvailableRewardDetails {
  int id = 0, typeId = 0, propertyId = 0;
  std::string name, nameShort, partnerName, propertyName, imageThumbUrl;
  Decimal value;
  bool featured = false;
  std::optional<int> quantityRemaining;
  bool isQuantityLimitedByDailyLimit = false;
  std::string description, details, locationName, outletName;
  std::string linkUrl, linkLabel, linkDescription;
  DateTime redemptionEndDate;
  std::string redemptionInstructionsSummary, termsAndConditionsExtended;
  /// So long after the purchase it can be redeemed, but never after the end date.
  int durationDays = 0;
  bool nonRefundable = false;
  /// 0 is none.
  int playerLimit = 0;
  std::optional<int> unlockLevel;
  bool requiredAddressToCollect = false;

  bool IsSoldOut() const { return quantityRemaining == 0; }
  /// The end date comes before the days are over.
  bool ShouldUseRedemptionDeadline() const;
  bool HasPlayerPurchaseLimitations() const { return playerLimit > 0; }
  std::string GetPlayerPurchaseLimitationsText() const;
  std::string GetRefundText() const;
  bool IsShowingMoreInfoSectionOfPurchaseDialog() const { return !linkUrl.empty() && !linkLabel.empty(); }
  void Describe(ModelTable& table);
};

/// A reward in the player's wallet.
struct PurchasedReward {
  int typeId = 0, transactionId = 0;
  std::string name, nameShort, description, locationName, propertyName, outletName, imageThumbUrl;
  std::string linkUrl, linkLabel, linkDescription;
  int status = 0;
  /// In loyalty points.
  Decimal cost;
  std::string redemptionCode;
  DateTime expires;
  bool userCanCancel = false;
  std::string redemptionHours, redemptionInstructionsExtended, redemptionPhone, refundPolicy;
  std::string termsAndConditionsExtended;
  bool isReserved = false, isRedeemed = false, isExpired = false, isRefunded = false, isCanceled = false;

  /// The server writes it in groups; it is kept without the blanks.
  void SetRedemptionCode(const std::string& code);
  void Describe(ModelTable& table);
};

/// Who buys which reward.
struct RewardPurchaseRequest {
  std::string email, firstName, lastName;
  int rewardId = 0;
  void Describe(ModelTable& table);
};

/// For rewards that are sent by post.
struct RewardPurchaseWithAddressRequest {
  std::string email, firstName, lastName, address, address2, city, state, country, phone, zip;
  int rewardId = 0;
  void Describe(ModelTable& table);
};

/// Why the server refuses to sell a reward, in words for the player.
struct RewardPurchaseErrorResponse {
  std::string displayMessage;
  void Describe(ModelTable& table);
};

/// How many rewards of one partner the player may have at a time.
struct RewardRestriction {
  static constexpr int UNLIMITED = -1;

  int partnerId = 0;
  std::string partnerName;
  /// So long a slot stays blocked after its reward.
  int cooldownDurationDays = 0;
  int slotTotalCount = 0, slotOccupiedCount = 0, slotCooldownCount = 0;

  bool IsRewardSlotAvaliable() const;
  /// Empty when there is none.
  std::string GetPartnerPurchaseLimitationText() const;
  std::string GetPartnerRestrictionWarningText() const;
  void Describe(ModelTable& table);
};

/// The pictures of a partner's house.
struct RewardPropertyData {
  int id = 0;
  std::string propertyImageUrl, logoImageUrl;

  /// For logs.
  std::string ToString() const;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
