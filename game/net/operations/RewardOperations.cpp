/*
 * Shows, buys and cancels rewards, and reports store purchases to the server. The two ways to buy
 * a reward differ only in address and body and meet in Purchase, which reads the wallet beforehand
 * so that a lost answer can be found by comparison. Receipts are sent to an address chosen from a
 * small table of stores.
 */
#include <set>

#include "game/framework/KQLog.h"
#include "game/net/GameServer.h"
#include "game/net/models/Rewards.h"
#include "game/net/models/Store.h"
#include "game/net/operations/ServerRow.h"
#include "game/net/requests/DeviceProfile.h"

namespace Velmora {
namespace {

// Without a location the request goes out unchanged. With one, x is the latitude and y the
// longitude.
Transaction Near(std::optional<Vector2> location, Transaction request) {
  return location ? request.Query("lat", location->x).Query("lon", location->y) : request;
}

struct StoreRow {
  StoreType type;
  const char* path;
};
// The path is the last part of the receipt's address. A store that has no row here is refused by
// IAP_ValidatePurchaseReceipt.
constexpr StoreRow STORES[] = {
    {StoreType::Apple, "apple"},
    {StoreType::GooglePlay, "google"},
    {StoreType::Amazon, "amazon"},
    {StoreType::Facebook, "facebook"},
};

}  // namespace

ServerCall<std::vector<AvailableReward>> GameServer::Rewards_GetAvailable(
    std::optional<Vector2> location) const {
  return Near(location, rewards.Get({"available"}));
}
ServerCall<std::vector<RewardPropertyData>> GameServer::Rewards_GetPropertyData(
    std::optional<Vector2> location) const {
  return Near(location, rewards.Get({"properties"}));
}
ServerCall<AvailableRewardDetails> GameServer::Rewards_GetDetailsForReward(int rewardId) const {
  return rewards.Get({"available", rewardId}).MustTell({"Id"});
}
ServerCall<std::vector<PurchasedReward>> GameServer::Rewards_GetPurchasedRewards() const {
  return rewards.Get({"purchased"});
}
ServerCall<std::vector<RewardRestriction>> GameServer::Rewards_GetRewardPartnerRestrictions() const {
  return rewards.Get({"restrictions"});
}

ServerCall<PurchasedReward> GameServer::Rewards_PurchaseReward(const RewardPurchaseRequest& request) const {
  return Purchase(rewards.Post({"purchase"}, ToJson(request)));
}
ServerCall<PurchasedReward> GameServer::Rewards_PurchaseRewardWithAddress(
    const RewardPurchaseWithAddressRequest& request) const {
  return Purchase(rewards.Post({"addresspurchase"}, ToJson(request)));
}

/// A purchase whose answer was lost is found in the wallet: it is what wasn't there before.
ServerCall<PurchasedReward> GameServer::Purchase(Transaction request) const {
  using Wallet = std::vector<PurchasedReward>;
  // Two callbacks share this set after the function has returned: the first wallet fills it, and
  // the question after a lost answer reads it.
  const auto known = std::make_shared<std::set<int>>();
  ServerCall<Wallet> before = rewards.Get({"purchased"}).With(Handles::Refusals);
  before.Note([known](const std::shared_ptr<Wallet>& wallet) {
    for (const PurchasedReward& reward : *wallet) known->insert(reward.transactionId);
  });
  // The wallet must be read before the purchase leaves, or the new reward would be among the known
  // ones and never be found.
  return ServerCall<PurchasedReward>(request.With(Handles::Refusals).MustTell({"TransactionId"}))
      .After(before)
      .AskFirst<Wallet>(Rewards_GetPurchasedRewards(), [known](const std::shared_ptr<Wallet>& wallet) {
        // With transactions 11 and 12 known and 11, 12 and 15 in the wallet now, 15 is the
        // purchase.
        const auto bought = std::ranges::find_if(
            *wallet, [&](const PurchasedReward& reward) { return !known->contains(reward.transactionId); });
        // Null says that nothing was bought, so the purchase may be sent again. Otherwise the
        // caller gets a copy of the wallet's entry, as if it had been the answer.
        return bought == wallet->end() ? nullptr : std::make_shared<PurchasedReward>(*bought);
      });
}

ServerCall<Decimal> GameServer::Rewards_CancelReward(int transactionId) const {
  // The answer is a bare number, the refund, and not a model.
  return ServerCall<Decimal>(rewards.Delete({"purchased", transactionId}).With(Handles::Refusals))
      .Note([](const auto& refund) {
        KQLog::LogWithFilter(KQLog::LogFilter::REWARDS,
                             "Reward cancel refund parsed value = " + refund->Text());
      });
}

ServerCall<std::vector<PurchaseBundle>> GameServer::IAP_GetPurchasableProducts() const {
  return purchase.Get({"bundles"}).With(Handles::Answers);
}

ServerCall<PurchaseResponse> GameServer::IAP_ValidatePurchaseReceipt(StoreType store,
                                                                     const Json& receipt) const {
  for (const StoreRow& row : STORES) {
    if (row.type != store) continue;
    return purchase.Post({row.path}, receipt).With(Handles::AllButUnauthorized).MustTell({"Balances"});
  }
  // Reached only if no row matches. The caller gets a failed call, the same way as for a refusal,
  // and needs no separate check.
  return Transaction::Refused("there are no receipts of this store");
}

}  // namespace Velmora
