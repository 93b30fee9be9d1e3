/*
 * Asks the game server for the reward catalogue and the player's wallet, keeps both for the views
 * to read, and carries out purchases and cancellations. The public calls hand their work to
 * coroutines started as tasks, which write `catalogue` or `wallet` once the answers are in. A
 * purchase or cancellation that succeeds fetches the balances before it answers, and starts a
 * renewal of the partners' restrictions that runs on beside it.
 */
#include "game/rewards/RewardsManager.h"

#include "engine/value/Format.h"
#include "game/dialogs/WaitingAlerts.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/CommonConfig.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/player/FetchBalances.h"
#include "game/social/AuthManager.h"
#include "game/social/LoginButtons.h"

namespace Velmora {
namespace {

constexpr KQLog::Category Trace{KQLog::LogFilter::REWARDS};

bool Failed(std::string_view error) {
  KQLog::LogError(error);
  return false;
}

}  // namespace

TaskResult<bool> RewardsManager::FetchRewardsData(std::optional<Vector2> location, bool socialLoggedIn) {
  // Stopped first, so that an older fetch cannot write its catalogue over that of the newer one.
  fetching.Stop();
  const TaskResult<bool> fetch = StartTask(coFetchCatalogue(location, socialLoggedIn));
  fetching = fetch;
  return fetch;
}

Task<bool> RewardsManager::coFetchCatalogue(std::optional<Vector2> location, bool socialLoggedIn) {
  const Ref<GameServer> server = GameServer::GetInstance();
  // Emptied before the first request, so a fetch that fails or is stopped half-way does not leave
  // the last catalogue standing. It is filled in one step at the end, when the answers have come.
  catalogue = {};
  const auto properties = co_await server->Rewards_GetPropertyData(location);
  if (!properties) co_return Failed("Reward Property fetch from server failed.");
  const auto rewards = co_await server->Rewards_GetAvailable(location);
  if (!rewards) co_return Failed("Rewards List failed to retrieve from server.");
  std::vector<RewardRestriction> restrictions;
  // For a guest the restrictions are not asked for and stay empty.
  if (socialLoggedIn) {
    const auto told = co_await server->Rewards_GetRewardPartnerRestrictions();
    if (!told) co_return Failed("Reward partner restrictions failed to retrieve from server.");
    restrictions = *told;
  }
  catalogue = {*properties, *rewards, std::move(restrictions)};
  // False can thus mean a failed request or an empty catalogue.
  co_return !catalogue.IsEmpty();
}

void RewardsManager::OpenWallet() {
  if (!AuthManager::GetInstance()->IsAnyAuthLoggedIn()) return AskToLogIn("RewardsWallet");
  // A second call while the wallet is still loading does nothing.
  if (!openingWallet.IsRunning()) openingWallet = StartTask(coOpenWallet());
}

FrameTask RewardsManager::coOpenWallet() {
  co_await coShowWaitingAlert(Localized("REWARDS_LOADING_WALLET"));
  const auto purchased = co_await GameServer::GetInstance()->Rewards_GetPurchasedRewards();
  Trace(purchased ? "SUCCESS -- Purchased Rewards fetch" : "FAIL -- Purchased Rewards fetch");
  // A failed fetch empties the wallet too, and the player stays on the present page.
  wallet = purchased ? Wallet(*purchased) : Wallet();
  co_await coHideWaitingAlert();
  if (purchased) EventManager::OnTransitionToMenu(std::string(CommonConfig::VIEW_WALLET), false);
}

Task<ServerAnswer<PurchasedReward>> RewardsManager::coPurchase(ServerCall<PurchasedReward> request) {
  const ServerAnswer<PurchasedReward> bought = co_await request;
  if (!bought) co_return bought;
  co_await coFetchBalances();
  // Not awaited: the buyer gets the answer without waiting for the new restrictions.
  RenewRestrictions();
  Trace(Format("Reward Purchase confirmed for {0} with transaction ID: {1}", bought->name,
               bought->transactionId));
  co_return bought;
}

Task<ServerAnswer<Decimal>> RewardsManager::coCancel(Wallet::Reward reward) {
  Trace("User attempted to cancel the reward:" + reward->name);
  const auto refund = co_await GameServer::GetInstance()->Rewards_CancelReward(reward->transactionId);
  if (!refund) {
    KQLog::LogError(Format("Cancel reward failed for reward with transactionID: {0}", reward->transactionId));
    co_return refund;
  }
  Trace(Format("Reward:{0} transaction:{1} is cancelled with refund:{2} ", reward->name,
               reward->transactionId, reward->cost));
  co_await coFetchBalances();
  RenewRestrictions();
  co_return refund;
}

FrameTask RewardsManager::coRenewRestrictions() {
  // If the request fails, the last known restrictions stay.
  if (const auto told = co_await GameServer::GetInstance()->Rewards_GetRewardPartnerRestrictions())
    catalogue.restrictions = *told;
}

TaskResult<ServerAnswer<PurchasedReward>> RewardsManager::Purchase(ServerCall<PurchasedReward> request) {
  return StartTask(coPurchase(std::move(request)));
}

TaskResult<ServerAnswer<Decimal>> RewardsManager::Cancel(Wallet::Reward reward) {
  return StartTask(coCancel(std::move(reward)));
}

}  // namespace Velmora
