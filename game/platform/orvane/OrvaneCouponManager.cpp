/*
 * Takes a coupon that the Orvane SDK reports, redeems it and shows the player the outcome.
 * DidReceiveCoupon is the way in: an error goes straight to a dialog, and otherwise the SDK is
 * asked to redeem and answers through one of two callbacks. On success the rewards text is parsed
 * by GetRewardInfo and its chips are announced as a gift; on failure a notice appears.
 */
#include "game/platform/orvane/OrvaneCouponManager.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/value/json/Json.h"
#include "game/dialogs/Dialog.h"
#include "game/framework/KQLog.h"
#include "game/localization/Language.h"
#include "game/platform/orvane/sdk/OrvaneSDK.h"
#include "game/platform/services/GiftDialogs.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/FetchBalances.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

using namespace Orvane;

void LogCoupon(std::string_view heading, const ICoupon::Data& data) {
  // Absent data is logged as a default coupon, so the callers needn't test for it first.
  const KQCouponDataModel coupon = data.value_or(KQCouponDataModel());
  KQLog::Log(fmt::format("{}\ncouponId={}\nrewardsInfo={}\nredemptionSuccessful={}\nserverPayload={}",
                         heading, coupon.couponId, coupon.rewardsInfo, FlagText(coupon.redemptionSuccessful),
                         coupon.serverPayload),
             false);
}

void ShowCouponErrorDialog(std::string_view heading, const KQCouponError& error) {
  KQLog::LogError(fmt::format("{} error={}", heading, error.Text()), false);
  // Code 1000 gets the title and text of an expired coupon. Any other, such as 4008, gets those of
  // an invalid one.
  const bool hasExpired = error.errorCode == OrvaneCouponManager::GET_COUPON_ERROR;
  QueueGiftNotice(
      {.title = ToUpper(Localized(hasExpired ? "DIALOG_COUPON_ERROR2_TITLE" : "DIALOG_COUPON_ERROR3_TITLE")),
       .message = Localized(hasExpired ? "DIALOG_COUPON_EXPIRED" : "DIALOG_COUPON_INVALID"),
       .loaded =
           [](Ref<Dialog> dialog) {
             if (dialog->okButton) dialog->okButton->Object()->SetActive(false);
           },
       .type = DialogType::Information});
}

void ShowRedeemFailure(const ICoupon::Error& error) {
  ShowCouponErrorDialog("Orvane.ICouponRedeemCouponCallback OnFailure", error.value_or(KQCouponError()));
}

void ShowChipClaimed(const ICoupon::Data& redeemed) {
  LogCoupon("Orvane.ICouponRedeemCouponCallback OnSuccess", redeemed);
  // A success without data is logged but shows nothing.
  if (!redeemed) return;
  const Decimal chips = TotalAmount(OrvaneCouponManager::GetRewardInfo(redeemed->rewardsInfo).items, "Chips");
  // GetRewardInfo lets no amount below 1 through, so 0 means that there were no chips at all, and
  // no empty gift is shown.
  if (chips == 0) return;
  // The balances are fetched in the callback of the gift and not here. The player's manager is
  // looked up at that time too, so no reference to it is held meanwhile.
  QueueChipGift(chips, [] { PlayerProgressManager::GetInstance()->StartTask(coFetchBalances()); });
}

}  // namespace

OrvaneCouponManager::OrvaneCouponManager() { KQLog::Log("OrvaneCouponManager Initialized", false); }

ICoupon::Data OrvaneCouponManager::GetCoupon() const {
  KQLog::Log("GetCoupon", false);
  return OrvaneSDK::Coupon().GetCoupon();
}

void OrvaneCouponManager::DidReceiveCoupon(const ICoupon::Data& data, const ICoupon::Error& error) {
  if (error)
    return ShowCouponErrorDialog("Orvane.didReceiveCoupon couponId=" + (data ? data->couponId : ""), *error);
  LogCoupon("Orvane.didReceiveCoupon", data);
  // No coupon is passed along: the SDK redeems the one that it holds. Both callbacks have this
  // manager as their owner.
  OrvaneSDK::Coupon().RedeemCoupon({{*this, ShowChipClaimed}, {*this, ShowRedeemFailure}});
}

AwardInfo OrvaneCouponManager::GetRewardInfo(const std::string& rewardsInfo) {
  const Json rewards = Json::ParseOrNone(rewardsInfo);
  std::vector<AwardItemInfo> items;
  for (const Json& reward : rewards.Items()) {
    const Json &label = reward["rewardLabel"], &properties = reward["rewardProperties"];
    // An entry that lacks either part is skipped without a log, and the rest are still read.
    if (!label.HasValue() || !properties.HasValue()) continue;
    const std::optional<std::int64_t> amount = ParseLongWhole(properties["amounts"].Text());
    if (!amount) KQLog::LogError("Orvane GetRewardInfo Failed to parse. " + rewardsInfo, false);
    // Serves two cases: an amount that can't be parsed, logged just above and taken as 0, and one
    // that is 0 or negative. It comes before the label test, so an unknown label is reported only
    // with an amount of at least 1.
    if (amount.value_or(0) < 1) continue;
    // "Chips" and "CHIPS" both count. Two entries of 2500 and 500 give two items, which
    // ShowChipClaimed adds up to 3000.
    if (EqualIgnoringCase(label.Text(), "chips")) {
      items.push_back(CreateAwardItemInfoCurrency(MetaCurrencyTypes::Chips, *amount));
    } else {
      KQLog::LogError(fmt::format("Orvane GetRewardInfo Unrecognized rewardLabel: {}.", label.Text()), false);
    }
  }
  return CreateAwardInfo(std::move(items));
}

}  // namespace Velmora
