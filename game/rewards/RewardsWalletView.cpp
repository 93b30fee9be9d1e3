/*
 * Shows the player's purchased rewards as cards, one section of the wallet at a time.
 * `PrepareView` takes the wallet that `RewardsManager` has already fetched, so nothing here asks
 * the server for it. `currentSection` decides which cards `OwnCards` makes; a sort button changes
 * it and reloads the slider. A tapped card opens its dialog through `selection`, one at a time.
 */
#include "game/rewards/RewardsWalletView.h"

#include "engine/value/Text.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/localization/Language.h"
#include "game/rewards/RewardsManager.h"
#include "game/rewards/SortByPopsicle.h"
#include "game/rewards/dialogs/ViewPurchasedRewardDialog.h"
#include "game/social/facebook/FacebookManager.h"

namespace Velmora {

std::string RewardsWalletView::GetDisplayName() const {
  return ToUpper(Localized("VIEW_REWARDS_WALLET_NAME"));
}

FrameTask RewardsWalletView::PrepareView() {
  // A copy: when the manager later replaces its wallet, the cards here stay as they are until the
  // view is prepared again.
  wallet = RewardsManager::GetInstance()->GetWallet();
  // The wallet belongs to the account, so the page does not outlast a log-out.
  FacebookManager::GetInstance()->OnLogout.Subscribe(*this, [] { EventManager::OnTransitionToHome(); });
  co_await coAddControls("MT_BTMNAV_WalletPopsicle", NameOf(currentSection));
  co_await CardSliderView::PrepareView();
  LogSection();
}

FrameTask RewardsWalletView::PlayOpeningAnimation() {
  opening = StartTask(coOpen());
  // The opening is a task of its own so that a sort button can stop it; the wait is on a copy of
  // its handle.
  co_await TaskHandle(opening);
}

FrameTask RewardsWalletView::coOpen() {
  sortByPopsicle->Show(true);
  co_await CardSliderView::PlayOpeningAnimation();
  co_await coVisit(EventTriggerLocation::WalletViewEnter);
}

FrameTask RewardsWalletView::coSetupMenuData() {
  emptySectionText->SetActive(wallet.Rewards(currentSection).empty());
  co_await coFetchMenu("WalletMenu");
  RememberPage(1);  // all sections share it
}

// A reward that belongs to several sections gets a card in each of them.
std::vector<RewardsWalletView::Card> RewardsWalletView::OwnCards() {
  std::vector<Card> cards;
  for (const Wallet::Reward& reward : wallet.Rewards(currentSection)) {
    const auto data =
        RewardCard(reward->name + " RewardWalletCard", "PurchasedRewardInfo", reward->imageThumbUrl);
    data->purchasedReward = reward;
    cards.push_back({data, [this, reward] { OnRewardSelectionButtonPressed(reward); }});
  }
  return cards;
}

void RewardsWalletView::LogSection() const {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::WalletView, {{"st3", NameOf(currentSection)}});
}

void RewardsWalletView::OnSortButtonPressed(const std::string& name) {
  const WalletSection section = FromName<WalletSection>(name).value();
  // Pressing the current section again reloads nothing, but is still logged below.
  if (std::exchange(currentSection, section) != section) {
    opening.Stop();
    // Hides the old section's notice at once; `coSetupMenuData` decides afresh for the new one.
    emptySectionText->SetActive(false);
    Reload();
  }
  LogSection();
}

void RewardsWalletView::PageSlideFinished() {
  PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::WalletMenuNewPageSlideIn);
}

void RewardsWalletView::OnRewardSelectionButtonPressed(Wallet::Reward reward) {
  PlayMainSound(SoundList::SFX_card_click_generic);
  if (!selection.IsRunning()) selection = StartTask(coShowReward(std::move(reward)));
}

FrameTask RewardsWalletView::coShowReward(Wallet::Reward reward) {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::WalletItemClick,
                                      {{"st2", NameOf(currentSection)}, {"st3", reward->nameShort}});
  const auto dialog = co_await DialogManager::coOpen<ViewPurchasedRewardDialog>(
      "main", "prefabs/Rewards/ViewPurchasedRewardDialog");
  // The purchase in the wallet holds what the dialog needs, so no details are fetched first.
  if (dialog) dialog->Populate(reward);
  co_await UntilClosed(dialog);
}

}  // namespace Velmora
