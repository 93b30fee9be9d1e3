#pragma once
#include <optional>

#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"
#include "game/net/requests/ServerCall.h"
#include "game/rewards/RewardCatalogue.h"
#include "game/rewards/Wallet.h"

namespace Velmora {

/// Keeps the catalogue and the wallet as the server last told them, and spends and refunds loyalty points.
/// What it has begun goes on when whoever asked for it is gone.
class RewardsManager : public Manager {
 public:
  static Ref<RewardsManager> GetInstance() { return Manager::GetInstance<RewardsManager>(); }

  const RewardCatalogue& Catalogue() const { return catalogue; }
  const Wallet& GetWallet() const { return wallet; }

  /// Answers whether there is a catalogue to show. A newer fetch ends an older one.
  TaskResult<bool> FetchRewardsData(std::optional<Vector2> location, bool socialLoggedIn);
  /// The partners' limits are the account's: whoever signs in beside the catalogue has others. A purchase
  /// takes of them, and a cancellation gives back. What is asked of the server afterwards is answered after
  /// them.
  void RenewRestrictions() { StartTask(coRenewRestrictions()); }
  /// Fetches the wallet behind an alert, and opens its page if it comes. A guest is asked to log in instead.
  void OpenWallet();

  // The player's balance follows, and the partners' limits; its meter is the caller's business.
  TaskResult<ServerAnswer<PurchasedReward>> Purchase(ServerCall<PurchasedReward> request);
  /// Answers what is refunded.
  TaskResult<ServerAnswer<Decimal>> Cancel(Wallet::Reward reward);

 private:
  Task<bool> coFetchCatalogue(std::optional<Vector2> location, bool socialLoggedIn);
  FrameTask coOpenWallet();
  Task<ServerAnswer<PurchasedReward>> coPurchase(ServerCall<PurchasedReward> request);
  Task<ServerAnswer<Decimal>> coCancel(Wallet::Reward reward);
  FrameTask coRenewRestrictions();

  RewardCatalogue catalogue;
  Wallet wallet;
  TaskHandle fetching, openingWallet;
};

}  // namespace Velmora
