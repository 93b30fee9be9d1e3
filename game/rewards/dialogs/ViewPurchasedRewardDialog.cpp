/*
 * Shows a bought reward with what has become of it. Populate picks the first fate that holds from
 * a table and lets it decide which texts follow: a pending reward gets its details, a cancel link
 * where allowed and more information, a settled one the text of its fate. The cancel link closes
 * this dialog and leaves a callback that opens CancelRewardDialog.
 */
#include "game/rewards/dialogs/ViewPurchasedRewardDialog.h"

#include <algorithm>

#include "engine/scene/ClassTable.h"
#include "game/framework/KQLog.h"
#include "game/localization/Language.h"
#include "game/rewards/dialogs/RewardNotices.h"
#include "game/rewards/dialogs/ScrollableTextfield.h"

namespace Velmora {
namespace {

/// What has become of a reward; the first that holds counts. With none it is pending.
constexpr struct Fate {
  bool PurchasedReward::* holds;
  const char *title, *text;
  bool showsDetails = false;
} FATES[] = {
    {&PurchasedReward::isRefunded, "REWARD_REFUNDED_TITLE", "REWARD_REFUNDED_TEXT"},
    {&PurchasedReward::isCanceled, "REWARD_CANCELED_TITLE", "REWARD_CANCELED_TEXT"},
    {&PurchasedReward::isExpired, "REWARD_EXPIRED_TITLE", "REWARD_EXPIRED_TEXT"},
    {&PurchasedReward::isRedeemed, "REWARD_REDEEMED_TITLE", "REWARD_REDEEMED_TEXT", true},
};

constexpr struct {
  const char* title;
  std::string PurchasedReward::* text;
} DETAILS[] = {
    {"REWARD_PHONE_TITLE", &PurchasedReward::redemptionPhone},
    {"REWARD_HOURS_TITLE", &PurchasedReward::redemptionHours},
    {"DIALOG_REWARD_DETAILS_REDEEM_INSTRUCT_TITLE", &PurchasedReward::redemptionInstructionsExtended},
    {"DIALOG_REWARD_DETAILS_REWARD_TERMS_TITLE", &PurchasedReward::termsAndConditionsExtended},
    {"DIALOG_REWARD_DETAILS_REFUND_POLICY", &PurchasedReward::refundPolicy},
    {"REWARD_DESCRIPTION_TITLE", &PurchasedReward::description},
};

}  // namespace

void ViewPurchasedRewardDialog::Describe(ClassTable& table) {
  RewardDialog::Describe(table);
  table.Fields<&ViewPurchasedRewardDialog::textField>();
}

void ViewPurchasedRewardDialog::Populate(Wallet::Reward reward) {
  // The order of the rows decides: a reward both refunded and canceled is shown as refunded.
  const Fate* fate = std::ranges::find_if(FATES, [&](const Fate& row) { return *reward.*row.holds; });
  const bool isPending = fate == std::end(FATES);
  if (reward->userCanCancel)
    KQLog::LogWithFilter(KQLog::LogFilter::REWARDS, "User can cancel this reward:" + reward->name);
  ShowHeader(*reward);
  AddVoucher(textField, *reward, isPending);
  if (!isPending) textField->AddBlock(Localized(fate->title), Localized(fate->text));
  if (isPending && reward->userCanCancel) {
    textField->AddLink(Localized("REWARD_CANCEL_LINK"), [this, reward] { OfferToCancel(reward); });
  }
  // isPending stands first so that fate is read only if it points at a row. Of the settled rewards
  // the redeemed ones keep their details.
  if (isPending || fate->showsDetails) {
    for (const auto& [title, text] : DETAILS) textField->AddBlock(Localized(title), *reward.*text);
  }
  if (isPending && !reward->linkLabel.empty() && !reward->linkUrl.empty() &&
      !reward->linkDescription.empty()) {
    textField->AddBlock(Localized("DIALOG_REWARD_DETAILS_MORE_INFO"), reward->linkDescription);
    textField->AddLink(reward->linkLabel, reward->linkUrl);
  }
  // Comes last, since the slider takes its length from the texts added so far.
  textField->TakeSlider();
}

void ViewPurchasedRewardDialog::OfferToCancel(Wallet::Reward reward) {
  // Set before closing, so that it is in place when the dialog is dismissed. It holds the reward
  // and not this dialog, which is going away.
  dismissedCallback = [reward] { CancelRewardDialog::Open(reward); };
  OnClose(false);
}

}  // namespace Velmora
