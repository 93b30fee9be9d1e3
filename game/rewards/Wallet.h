#pragma once
#include <memory>
#include <vector>

#include "engine/value/NamedEnum.h"
#include "game/net/models/Rewards.h"

namespace Velmora {

NAMED_ENUM(WalletSection, Pending, Redeemed, Expired, Refunded);

/// The rewards that the player has bought.
class Wallet {
 public:
  using Reward = std::shared_ptr<const PurchasedReward>;

  explicit Wallet(const std::vector<PurchasedReward>& purchased = {});
  /// The newest first. A reward can be in several sections, or in none.
  std::vector<Reward> Rewards(WalletSection section) const;

 private:
  std::vector<Reward> rewards;
};

}  // namespace Velmora
