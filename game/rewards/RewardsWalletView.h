#pragma once
#include "game/rewards/RewardCardsView.h"
#include "game/rewards/Wallet.h"

namespace Velmora {

/// The rewards that the player has bought, a section at a time. `RewardsManager::OpenWallet` leads here.
class RewardsWalletView : public RewardCardsView {
 public:
  static void Describe(ClassTable& table) { RewardCardsView::Describe(table); }

  std::string GetDisplayName() const override;
  std::string GetSubviewName() const override { return "RewardsWallet"; }
  FrameTask PrepareView() override;
  FrameTask PlayOpeningAnimation() override;
  FrameTask PlayClosingAnimation() override { return coClose(EventTriggerLocation::LeavingWalletView); }

 private:
  FrameTask coOpen();
  FrameTask coSetupMenuData() override;
  std::vector<Card> OwnCards() override;
  void LogSection() const;

  void OnSortButtonPressed(const std::string& name) override;
  void PageSlideFinished() override;
  void OnRewardSelectionButtonPressed(Wallet::Reward reward);
  FrameTask coShowReward(Wallet::Reward reward);

  Wallet wallet;
  WalletSection currentSection = WalletSection::Pending;
  /// From the tap on a reward until its dialog has closed.
  TaskHandle selection;
};

}  // namespace Velmora
