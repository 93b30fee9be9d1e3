#pragma once
#include "game/rewards/RewardCardsView.h"
#include "game/rewards/RewardCatalogue.h"

namespace Velmora {

NAMED_ENUM(RewardsViewTypeEnum, Partners = 1, PropertyRewardsListView, Categories, CategoryRewardsListView,
           RewardsByCostListView, Price, PriceBracketRewardsListView, Featured);

/// The catalogue: partners, categories or price brackets, and behind each of them its rewards.
class RewardsView : public RewardCardsView {
 public:
  static void Describe(ClassTable& table) { RewardCardsView::Describe(table); }

  void ChangeView(RewardsViewTypeEnum type);

  std::string GetDisplayName() const override;
  std::string GetSubviewName() const override { return "Rewards"; }
  FrameTask PrepareView() override;
  void OnViewDidAppear() override;
  /// The cards come when the catalogue has.
  FrameTask PlayOpeningAnimation() override { return SubViewController::PlayOpeningAnimation(); }
  FrameTask PlayClosingAnimation() override { return coClose(EventTriggerLocation::LeavingRewardsView); }
  void OnViewWillDisappear() override;

 private:
  /// The rewards behind a card, and what the analysts call them.
  struct Filter {
    RewardsViewTypeEnum list;
    std::string kind, name;
    RewardCatalogue::Rewards rewards;
  };

  FrameTask coGetRewardsViewData();
  void ListenToLogins();
  void OnGameServerLoginChange(bool isLoggedIn);
  FrameTask coSetupMenuData() override;
  std::vector<Card> OwnCards() override;
  Card PartnerCard(const RewardPropertyData& partner);
  Card ConfiguredCard(MenuData::Card data) override;
  Card FilterCard(MenuData::Card data, Filter chosen);

  void OnSortButtonPressed(const std::string& name) override;
  void OnBackButtonPressed() override;
  void PageSlideFinished() override;
  void OnRewardSelectionButtonPressed(RewardCatalogue::Reward reward);
  FrameTask coShowReward(RewardCatalogue::Reward reward, bool afterLogin = false);

  RewardsViewTypeEnum viewType = RewardsViewTypeEnum::Partners;
  Filter filter{};
  /// From the tap on a reward until its dialog has closed.
  TaskHandle selection;
  RewardCatalogue::Reward selectedReward;
  /// A log-in closes all dialogs. That of this reward, which had asked for it, comes back afterwards.
  RewardCatalogue::Reward interruptedReward;
};

}  // namespace Velmora
