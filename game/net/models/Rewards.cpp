/*
 * Turns reward data into what the catalogue, the purchase dialog and the logs show, and binds the
 * reward models to their tables. A card's banner comes from one ordered list of conditions, which
 * the visibility, colour and text queries all go through, so that they agree for the same reward.
 * Wording is fetched by key from the localization at each call, and nothing is cached, so changed
 * members show up at once.
 */
#include "game/net/models/Rewards.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "engine/world/World.h"
#include "game/framework/time/ServerTime.h"
#include "game/localization/Language.h"

namespace Velmora {
namespace {

// A condition with the look that goes with it. The conditions are plain function pointers, to
// which lambdas without captures convert, so the whole list can be a compile-time constant.
struct BannerRow {
  bool (*fits)(const AvailableReward& reward);
  Color color;
  const char* text;  // or the remaining quantity
};
/// The first one that fits is shown.
constexpr BannerRow BANNERS[] = {
    {[](const auto& reward) { return reward.IsSoldOut(); }, Color::Hex(0x840303),
     "REWARD_CORNER_BANNER_SOLD_OUT"},
    {[](const auto& reward) { return reward.IsLowStock(); }, Color::Hex(0x840303), nullptr},
    {[](const auto& reward) { return reward.IsVaultaReward(); }, Color::Hex(0x8514FF),
     "REWARD_CORNER_BANNER_VAULTA"},
    {[](const auto& reward) { return reward.featured; }, Color::Hex(0x009AE3),
     "REWARD_CORNER_BANNER_FEATURED"},
};

// Goes through the rows in order, so their order is their priority: a featured reward with 3 left
// gets the low-stock banner, not the featured one. Returns null when no row fits; otherwise the
// pointer leads into the constant list and stays valid.
const BannerRow* BannerOf(const AvailableReward& reward) {
  for (const BannerRow& banner : BANNERS)
    if (banner.fits(reward)) return &banner;
  return nullptr;
}

}  // namespace

bool AvailableReward::IsShowingBanner() const { return BannerOf(*this); }

Color AvailableReward::GetBannerColor() const {
  const BannerRow* banner = BannerOf(*this);
  // White is only a filler for rewards without a banner; IsShowingBanner tells the two cases
  // apart.
  return banner ? banner->color : Color::White();
}

std::string AvailableReward::GetBannerText() const {
  const BannerRow* banner = BannerOf(*this);
  if (!banner) return "";
  // Only the low-stock row has no text of its own. It fits only from 1 to 10 left, exactly when
  // the quantity text isn't empty.
  return banner->text ? Localized(banner->text) : GetQuantityRemainingText();
}

std::string AvailableReward::GetQuantityRemainingText() const {
  // Besides hiding quantities such as 0 or 11, this guards the dereference below: an empty
  // optional is less than any number, so it fails the test for at least 1.
  if (!IsLowStock()) return "";
  return Localized(
      isQuantityLimitedByDailyLimit ? "REWARDS_REMAINING_QUANTITY_TODAY" : "REWARDS_REMAINING_QUANTITY",
      *quantityRemaining);
}

// Puts one value on each line, without labels, so the order tells them apart. An unknown quantity
// leaves its line blank, which keeps the later values in their places.
std::string AvailableReward::ToString() const {
  using std::to_string;
  const std::vector<std::string> values{to_string(id),
                                        to_string(typeId),
                                        to_string(propertyId),
                                        name,
                                        partnerName,
                                        propertyName,
                                        imageThumbUrl,
                                        value.Text(),
                                        FlagText(featured),
                                        quantityRemaining ? to_string(*quantityRemaining) : "",
                                        FlagText(isQuantityLimitedByDailyLimit),
                                        FlagText(requiresAddressToCollect)};
  return "\nReward\n[\n   " + Join(values, "\n   ") + "\n]\n";
}

void AvailableReward::Describe(ModelTable& table) {
  MODEL_FIELDS(table, id, typeId, propertyId, name, nameShort, partnerName, propertyName, imageThumbUrl,
               value, featured, quantityRemaining, isQuantityLimitedByDailyLimit, requiresAddressToCollect);
}

bool AvailableRewardDetails::ShouldUseRedemptionDeadline() const {
  // Compares with the server's time, not the device's. With 30 days to redeem, an end date 10 days
  // away gives true and one 60 days away false; when both fall on the same moment it is false.
  return redemptionEndDate.ToUtc() < The<ServerTime>().GetServerTime() + TimeSpan::FromDays(durationDays);
}

std::string AvailableRewardDetails::GetPlayerPurchaseLimitationsText() const {
  // Puts the limit into the text unchecked, so ask HasPlayerPurchaseLimitations first; otherwise a
  // limit of 0 would be worded as one.
  return Localized("DIALOG_REWARD_DETAILS_PLAYER_LIMIT", playerLimit);
}

std::string AvailableRewardDetails::GetRefundText() const {
  return Localized(nonRefundable ? "DIALOG_REWARD_DETAILS_NON_REFUNDABLE"
                                 : "DIALOG_REWARD_DETAILS_REFUNDABLE");
}

void AvailableRewardDetails::Describe(ModelTable& table) {
  MODEL_FIELDS(table, id, typeId, propertyId, name, nameShort, partnerName, propertyName, imageThumbUrl,
               value, featured, quantityRemaining, isQuantityLimitedByDailyLimit, description, details,
               locationName, outletName, linkUrl, linkLabel, linkDescription, redemptionEndDate,
               redemptionInstructionsSummary, termsAndConditionsExtended, durationDays, nonRefundable,
               playerLimit, unlockLevel, requiredAddressToCollect);
}

void PurchasedReward::SetRedemptionCode(const std::string& code) {
  redemptionCode = code;
  // Takes out each space, not only those at the ends: "12 34 56" is kept as "123456". Other
  // separators, such as hyphens, stay.
  std::erase(redemptionCode, ' ');
}

void PurchasedReward::Describe(ModelTable& table) {
  MODEL_FIELDS(table, typeId, transactionId, name, nameShort, description, locationName, propertyName,
               outletName, imageThumbUrl, linkUrl, linkLabel, linkDescription, status, cost, expires,
               userCanCancel, redemptionHours, redemptionInstructionsExtended, redemptionPhone, refundPolicy,
               termsAndConditionsExtended, isReserved, isRedeemed, isExpired, isRefunded, isCanceled);
  // Reading goes through the setter, so that a code from the server loses its blanks before
  // anything uses it.
  table.Set("RedemptionCode", this, &PurchasedReward::SetRedemptionCode);
  MODEL_LOCAL(table, redemptionCode);
}

void RewardPurchaseRequest::Describe(ModelTable& table) {
  MODEL_FIELDS(table, email, firstName, lastName, rewardId);
}

void RewardPurchaseWithAddressRequest::Describe(ModelTable& table) {
  MODEL_FIELDS(table, email, firstName, lastName, address, address2, city, state, country, phone, zip,
               rewardId);
}

void RewardPurchaseErrorResponse::Describe(ModelTable& table) { MODEL_FIELDS(table, displayMessage); }

bool RewardRestriction::IsRewardSlotAvaliable() const {
  // Slots that are cooling down count as taken. Of 3 slots, 1 occupied and 1 cooling leave one
  // free; with 2 occupied, 3 > 3 fails. The sum is made in 64 bits, so that two large counts can't
  // overflow an int.
  return slotTotalCount == UNLIMITED || slotTotalCount > std::int64_t(slotCooldownCount) + slotOccupiedCount;
}

std::string RewardRestriction::GetPartnerPurchaseLimitationText() const {
  // Covers both a total of 0 and UNLIMITED, which is -1, so that neither appears as a number in
  // the text.
  if (slotTotalCount < 1) return "";
  return Localized("DIALOG_REWARD_DETAILS_PARTNER_LIMIT", slotTotalCount, partnerName, cooldownDurationDays);
}

std::string RewardRestriction::GetPartnerRestrictionWarningText() const {
  return Localized("DIALOG_REWARD_RESTRICTION", partnerName, cooldownDurationDays);
}

void RewardRestriction::Describe(ModelTable& table) {
  MODEL_FIELDS(table, partnerId, partnerName, cooldownDurationDays, slotTotalCount, slotOccupiedCount,
               slotCooldownCount);
}

std::string RewardPropertyData::ToString() const {
  // Doubled braces print as single ones; the plain {} take the three values in order.
  return fmt::format(
      "RewardPropertyData\n{{\n  [Id] = {}\n  [PropertyImageUrl] = {}\n  [LogoImageUrl] = {}\n}}", id,
      propertyImageUrl, logoImageUrl);
}

void RewardPropertyData::Describe(ModelTable& table) {
  MODEL_FIELDS(table, id, propertyImageUrl, logoImageUrl);
}

}  // namespace Velmora
