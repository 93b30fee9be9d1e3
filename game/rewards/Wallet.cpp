/*
 * Holds copies of the purchased rewards, sorted once when built, and picks out a section on
 * request without changing that order.
 */
#include "game/rewards/Wallet.h"

#include <algorithm>

#include "engine/value/Text.h"

namespace Velmora {
namespace {

// The flags are tested independently, so one reward can match several sections. A cancelled one
// counts as refunded.
bool BelongsTo(WalletSection section, const PurchasedReward& reward) {
  using enum WalletSection;
  return (section == Pending && reward.isReserved) || (section == Redeemed && reward.isRedeemed) ||
         (section == Expired && reward.isExpired) ||
         (section == Refunded && (reward.isRefunded || reward.isCanceled));
}

}  // namespace

Wallet::Wallet(const std::vector<PurchasedReward>& purchased) {
  for (const PurchasedReward& reward : purchased)
    rewards.push_back(std::make_shared<PurchasedReward>(reward));
  // Higher transaction ID first, then by name: IDs 7, 9, 9 become 9, 9, 7, with the two 9s in
  // order of name.
  std::ranges::sort(rewards, [](const Reward& one, const Reward& other) {
    if (one->transactionId != other->transactionId) return one->transactionId > other->transactionId;
    return CompareNames(one->name, other->name) < 0;
  });
}

std::vector<Wallet::Reward> Wallet::Rewards(WalletSection section) const {
  std::vector<Reward> found = rewards;
  std::erase_if(found, [section](const Reward& reward) { return !BelongsTo(section, *reward); });
  return found;
}

}  // namespace Velmora
