/*
 * Shows the reward catalogue as a slider of cards and lets the player go from a partner, category
 * or price range to its rewards, and from a reward to its purchase dialog. When the view has
 * appeared, `coGetRewardsViewData` finds the location, has `RewardsManager` fetch the catalogue,
 * and only then builds the cards. Two fields decide what is shown: `viewType` picks the menu, and
 * `filter` holds the rewards to list. A card or sort button changes them through `ChangeView`,
 * which reloads the slider. A tapped reward runs as the one task in `selection`, which a log-in
 * can interrupt and bring back.
 */
#include "game/rewards/RewardsView.h"

#include <algorithm>

#include "engine/value/Format.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/WaitingAlerts.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/remoteconfig/LiteConfigDataController.h"
#include "game/rewards/GPSManager.h"
#include "game/rewards/RewardsManager.h"
#include "game/rewards/SortByPopsicle.h"
#include "game/rewards/dialogs/RewardNotices.h"
#include "game/rewards/dialogs/RewardPurchaseDialogShell.h"
#include "game/social/AuthManager.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/facebook/FacebookManager.h"

namespace Velmora {
namespace {

using enum RewardsViewTypeEnum;

struct ViewRow {
  RewardsViewTypeEnum type;
  const char* menu;
  /// None: home.
  std::optional<RewardsViewTypeEnum> back;
};
// The five lists of rewards share "RewardPreviewMenu", so the menu alone does not tell which list
// is shown. The third entry is given only for lists that are opened from a card.
constexpr ViewRow VIEWS[] = {
    {Featured, "RewardPreviewMenu"},    {RewardsByCostListView, "RewardPreviewMenu"},
    {Partners, "RewardPropertyMenu"},   {PropertyRewardsListView, "RewardPreviewMenu", Partners},
    {Categories, "RewardCategoryMenu"}, {CategoryRewardsListView, "RewardPreviewMenu", Categories},
    {Price, "RewardPriceRangeMenu"},    {PriceBracketRewardsListView, "RewardPreviewMenu", Price},
};
// The result of the search is not checked, so a new enum value needs a row in the table before it
// is used here.
const ViewRow& RowOf(RewardsViewTypeEnum type) { return *std::ranges::find(VIEWS, type, &ViewRow::type); }

constexpr Vector3 LOGO_SCALE{2, 2, 2};

const RewardCatalogue& Catalogue() { return RewardsManager::GetInstance()->Catalogue(); }

// Sends the three menus of choices back to page 1. The menu of the reward lists needs no reset
// here, since `coSetupMenuData` does that whenever a list is set up.
FrameTask coForgetPages() {
  const std::shared_ptr<LiteConfigDataController> configuration = LiteConfigDataController::Get();
  if (!configuration) co_return;
  for (const RewardsViewTypeEnum type : {Partners, Price, Categories}) {
    const std::shared_ptr<MenuData> menu = co_await configuration->GetMenuDataForMenu(RowOf(type).menu);
    menu->lastSeenPageInThisMenu = 1;
  }
}

}  // namespace

std::string RewardsView::GetDisplayName() const { return Localized("VIEW_REWARDS_NAME"); }

// Only the controls are made here. The cards need the catalogue, so `coGetRewardsViewData`
// prepares them later.
FrameTask RewardsView::PrepareView() {
  co_await coAddControls("MT_BTMNAV_RewardPopsicle", NameOf(viewType));
  InitializationHasCompleted();
}

void RewardsView::OnViewDidAppear() {
  RewardCardsView::OnViewDidAppear();
  opening = StartTask(coGetRewardsViewData());
}

FrameTask RewardsView::coGetRewardsViewData() {
  co_await RewardEducationDialog::coIntroduce();
  // The view is locked only while the location is sought, and is free again before the catalogue
  // is fetched.
  EventManager::OnLockView();
  co_await coShowWaitingAlert(Localized("REWARDS_LOCATING"), false);
  const std::optional<Vector2> location = co_await GPSManager::GetInstance()->GetCurrentLocation();
  co_await coShowWaitingAlert(Localized("REWARDS_LOADING"));
  EventManager::OnUnlockView();
  const bool hasRewards = co_await RewardsManager::GetInstance()->FetchRewardsData(
      location, AuthManager::GetInstance()->IsAnyAuthLoggedIn());
  EventManager::OnHideWaitingAlert({});
  emptySectionText->SetActive(!hasRewards);
  // Without rewards the opening ends here: no cards, no sort bar and no listening to log-ins.
  if (!hasRewards) co_return;

  // Named with its class, because this view's own `PrepareView` makes only the controls. The same
  // holds for the opening animation below.
  co_await CardSliderView::PrepareView();
  // Run by the manager, not by this view, so that it can finish after the view is gone.
  EventManager::TransitionToHome.Subscribe(*this,
                                           [] { RewardsManager::GetInstance()->StartTask(coForgetPages()); });
  ListenToLogins();
  co_await coVisit(EventTriggerLocation::RewardsViewEnter);
  sortByPopsicle->Show(true);
  co_await CardSliderView::PlayOpeningAnimation();
}

void RewardsView::ListenToLogins() {
  EventManager::FacebookLoginChange.Subscribe(*this, &RewardsView::OnGameServerLoginChange);
  EventManager::AppleLoginChange.Subscribe(*this, &RewardsView::OnGameServerLoginChange);
  HearFailedLogins();
  const Ref<SocialLogin> logins[] = {FacebookManager::GetInstance(), SignInWithAppleManager::GetInstance()};
  for (const Ref<SocialLogin>& login : logins) {
    // Noted at the log-in itself, while the dialog's task still runs. `selectedReward` is not
    // cleared when a dialog closes, so only the running task shows that it is current.
    login->OnLogin.Subscribe(
        *this, [this] { interruptedReward = selection.IsRunning() ? selectedReward : nullptr; });
  }
}

void RewardsView::OnGameServerLoginChange(bool isLoggedIn) {
  // Asked for before the dialog is opened again, so that the reward's details are answered after
  // the new restrictions.
  if (isLoggedIn) RewardsManager::GetInstance()->RenewRestrictions();
  ReloadView();
  // Taken and cleared in one step: a reward comes back once at most, and a log-out drops it.
  const RewardCatalogue::Reward reward = std::exchange(interruptedReward, {});
  if (reward && isLoggedIn) ReplaceTask(selection, coShowReward(reward, true));
}

void RewardsView::OnViewWillDisappear() {
  selection.Stop();
  // A selection stopped while it loads the details cannot hide its own alert.
  EventManager::OnHideWaitingAlert({});
  EventManager::FacebookLoginChange.Unsubscribe(*this, &RewardsView::OnGameServerLoginChange);
  EventManager::AppleLoginChange.Unsubscribe(*this, &RewardsView::OnGameServerLoginChange);
  RewardCardsView::OnViewWillDisappear();
}

FrameTask RewardsView::coSetupMenuData() {
  co_await coFetchMenu(RowOf(viewType).menu);
  // Only lists fill `filter.rewards`. The menus of choices keep their page: a partner tapped on
  // page 3 opens a list at page 1, and the way back leads to page 3.
  if (!filter.rewards.empty()) RememberPage(1);  // all lists of rewards share one menu
  UniversalAnalyticsManager::LogEvent(TrackingCommon::RewardMenuView,
                                      {{"st3", NameOf(viewType)}, {"v", "1"}});
}

// Partners come from the catalogue, and rewards from `filter`. For categories and prices both
// parts yield nothing, as their cards come from the configuration through `ConfiguredCard`.
std::vector<RewardsView::Card> RewardsView::OwnCards() {
  std::vector<Card> cards;
  if (viewType == Partners) {
    for (const RewardPropertyData& partner : Catalogue().GetPropertyList(true))
      cards.push_back(PartnerCard(partner));
  }
  for (const RewardCatalogue::Reward& reward : filter.rewards) {
    const auto data =
        RewardCard(Format("{0} RewardPreviewCard", reward->id), "RewardInfo", reward->imageThumbUrl);
    data->availableReward = reward;
    cards.push_back({data, [this, reward] { OnRewardSelectionButtonPressed(reward); }});
  }
  return cards;
}

RewardsView::Card RewardsView::PartnerCard(const RewardPropertyData& partner) {
  const std::string id = std::to_string(partner.id);
  const auto data = PictureCard(id + " RewardPropertyCard", "Background", partner.propertyImageUrl);
  const std::shared_ptr<Decorator> logo = WebPicture("Logo", partner.logoImageUrl);
  logo->decoTransform.anchor = DecoratorAnchor::BottomFrame;
  logo->decoTransform.scale = LOGO_SCALE;
  data->cardDecoratorsList.push_back(logo);
  return FilterCard(
      data, {PropertyRewardsListView, "RewardPartner", id, Catalogue().GetRewardsForProperty(partner.id)});
}

// Ties a card from the configuration to the rewards it stands for. A name that cannot be matched
// is logged and gives an empty card. A card that names nothing for the present view, such as one
// with only a price range among the categories, passes unchanged and without an action.
RewardsView::Card RewardsView::ConfiguredCard(MenuData::Card data) {
  const std::string_view categoryName = data->data["category"].Text(),
                         range = data->data["pricerange"].Text();
  if (viewType == Categories && !categoryName.empty()) {
    for (const RewardCategory category : Catalogue().GetCategoryList()) {
      if (!EqualIgnoringCase(NameOf(category), categoryName)) continue;
      return FilterCard(data, {CategoryRewardsListView, "Rewards_Type", CategoryName(category),
                               Catalogue().GetRewardsForCategory(category)});
    }
    KQLog::LogWarning(Format("Category not found:{0}", categoryName));
    return {};
  }
  if (viewType == Price && !range.empty()) {
    if (const auto bracket = FromName<RewardPriceBracketEnum>(range)) {
      return FilterCard(data, {PriceBracketRewardsListView, "RewardsPriceBracket", NameOf(*bracket),
                               Catalogue().GetRewardsForPriceBracket(*bracket)});
    }
    KQLog::LogError(Format("Price range not found:{0}", range));
    return {};
  }
  return {data};
}

RewardsView::Card RewardsView::FilterCard(MenuData::Card data, Filter chosen) {
  // A choice with no rewards behind it gives an empty card, so the player is not led to an empty
  // list.
  if (chosen.rewards.empty()) return {};
  return {data, [this, chosen] {
            if (chosen.list == PropertyRewardsListView) {
              PlayMainSound(SoundList::SFX_card_spin_forward, 0.5f);
            }
            UniversalAnalyticsManager::LogEvent(
                TrackingCommon::RewardsFilterSet,
                {{"st2", chosen.kind}, {"st3", chosen.name}, {"v", std::to_string(CurrentPage())}});
            // Must come before `ChangeView`, while the current page is still that of the menu
            // being left.
            RememberPage(CurrentPage());
            // Set first, because `ChangeView` builds the list from it. The lists opened from cards
            // have a way back, so `ChangeView` leaves their filter alone.
            filter = chosen;
            ChangeView(chosen.list);
          }};
}

void RewardsView::ChangeView(RewardsViewTypeEnum type) {
  // Choosing the view already shown changes nothing and reloads nothing.
  if (std::exchange(viewType, type) == type) return;
  // Views that lead home start with no filter. Featured and the list by cost then fill it
  // themselves; partners, categories and prices keep it empty.
  if (!RowOf(type).back) filter = {};
  if (type == Featured) filter = {.name = "Featured", .rewards = Catalogue().GetFeaturedRewardList()};
  if (type == RewardsByCostListView) filter.rewards = Catalogue().GetRewardsListSortedByPrice();
  // The opening may still be playing and must not go on with cards that are being replaced.
  opening.Stop();
  Reload();
}

void RewardsView::OnSortButtonPressed(const std::string& name) {
  RememberPage(CurrentPage());
  // The name of the button's object must be a name of the enum, or `value()` fails.
  ChangeView(FromName<RewardsViewTypeEnum>(name).value());
  PromoManager::GetInstance()->TriggerLocationForEvents("RewardsView_" + name);
  UniversalAnalyticsManager::LogEvent(TrackingCommon::RewardMenuView,
                                      {{"st3", name}, {"v", std::to_string(CurrentPage())}});
}

// A partner's rewards lead back to the partners. Featured has no view behind it, so the base class
// handles the press.
void RewardsView::OnBackButtonPressed() {
  const std::optional<RewardsViewTypeEnum> back = RowOf(viewType).back;
  back ? ChangeView(*back) : RewardCardsView::OnBackButtonPressed();
}

void RewardsView::PageSlideFinished() {
  PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::RewardsMenuNewPageSlideIn);
}

void RewardsView::OnRewardSelectionButtonPressed(RewardCatalogue::Reward reward) {
  PlayMainSound(SoundList::SFX_card_click_generic);
  // Further taps are ignored until the first reward's dialog has closed.
  if (!selection.IsRunning()) selection = StartTask(coShowReward(std::move(reward)));
}

FrameTask RewardsView::coShowReward(RewardCatalogue::Reward reward, bool afterLogin) {
  selectedReward = reward;
  co_await coShowWaitingAlert(Localized("REWARDS_LOADING_DETAILS"));
  const std::string id = std::to_string(reward->id);
  UniversalAnalyticsManager::LogEvent(TrackingCommon::RewardClick,
                                      {{"st2", id}, {"st3", filter.name}, {"v", id}});
  const auto details = co_await GameServer::GetInstance()->Rewards_GetDetailsForReward(reward->id);
  co_await coHideWaitingAlert();
  if (!details) {
    // A request that was abandoned is no error and is not logged as one.
    if (details.WhyNot().reason == ServerFailure::Reason::Abandoned) co_return;
    KQLog::LogError(
        Format("Couldn't get the reward details for reward with named: {0} with id: {1}", reward->name, id));
    co_return;
  }
  const auto dialog = co_await DialogManager::coOpen<RewardPurchaseDialogShell>(
      "main", "prefabs/Rewards/RewardPurchaseDialogShell");
  if (dialog) dialog->SetSelectedRewardDetails(*details);
  if (dialog && afterLogin) dialog->ContinueAfterLogin();
  // Keeps `selection` running as long as the dialog is open, which both the tap guard and the
  // log-in handler rely on.
  co_await UntilClosed(dialog);
}

}  // namespace Velmora
