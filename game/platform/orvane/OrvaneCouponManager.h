#pragma once
#include "engine/tasks/Owner.h"
#include "game/net/models/Awards.h"
#include "game/platform/orvane/sdk/OrvaneDomains.h"

namespace Velmora {

/// Redeems the coupons that the platform service has for the player, and pays out their chips. Those of the
/// game's own server are `CouponManager`'s.
class OrvaneCouponManager : public Owner {
 public:
  enum CouponError {
    GET_COUPON_ERROR = 1000,
    VALIDATE_COUPON_COUPON_NOT_FOUND = 4000,
    VALIDATE_COUPON_COUPON_NOT_VALID,
    VALIDATE_COUPON_UNEXPECTED_ERROR,
    REDEEM_COUPON_UNEXPECTED_ERROR = 4005,
    VALIDATE_COUPON_USER_NOT_AUTH_ERROR,
    REDEEM_COUPON_USER_NOT_AUTH_ERROR,
    REDEEM_COUPON_IS_NOT_VALID_ERROR,
    REDEEM_COUPON_FAILED_REDEMPTION_ERROR,
  };

  OrvaneCouponManager();
  Orvane::ICoupon::Data GetCoupon() const;
  void DidReceiveCoupon(const Orvane::ICoupon::Data& data, const Orvane::ICoupon::Error& error);
  /// The chips among [{"rewardLabel": "Chips", "rewardProperties": {"amounts": "2500"}}].
  static AwardInfo GetRewardInfo(const std::string& rewardsInfo);
};

}  // namespace Velmora
