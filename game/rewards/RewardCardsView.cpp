/*
 * Builds the card pages that show rewards and the sort bar below them. The derived page supplies
 * its cards through OwnCards and reacts to the bar's buttons, while coBuildCards merges those
 * cards with the ones configured in the menu. coAddControls takes over the main view's back
 * button, and DestroyView gives it back. Several methods are coroutines, so they hold by value
 * what they need after a wait.
 */
#include "game/rewards/RewardCardsView.h"

#include <algorithm>

#include "engine/scene/ClassTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/WWWImageGet.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/menus/MenuCard.h"
#include "game/rewards/SortByPopsicle.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr HUDElementType HIDDEN[] = {HUDElementType::Chips,       HUDElementType::PromoBanner,
                                     HUDElementType::HourlyBonus, HUDElementType::VideoAdsBonus,
                                     HUDElementType::DailyBonus,  HUDElementType::SettingsPanel};
/// The opening in a card's frame.
constexpr Vector3 WINDOW_PLACE{0, 80, -1}, WINDOW_SIZE{540, 660, 1};
// Adding cards is spread over frames, so that a long list does not have to be built within a
// single one.
constexpr int CARDS_PER_FRAME = 8;

}  // namespace

void RewardCardsView::Describe(ClassTable& table) {
  CardSliderView::Describe(table);
  table.Fields<&RewardCardsView::emptySectionText>();
}

bool RewardCardsView::IsMainViewHUDItemVisible(HUDElementType type) const {
  return !std::ranges::count(HIDDEN, type);
}

std::shared_ptr<Decorator> RewardCardsView::WebPicture(std::string label, std::string url) {
  return std::make_shared<SpriteDecorator>("Sprite", std::move(label), std::vector<std::string>(),
                                           AssetLoadInfo{AssetLoaderType::WebRequest, "", std::move(url)});
}

std::shared_ptr<MenuCardData> RewardCardsView::PictureCard(std::string id, std::string label,
                                                           std::string url) {
  const std::shared_ptr<Decorator> picture = WebPicture(std::move(label), std::move(url));
  picture->traits = {"SCALE_TO_FIT"};
  picture->decoTransform.anchorOffset = WINDOW_PLACE;
  picture->decoTransform.scale = WINDOW_SIZE;
  return std::make_shared<MenuCardData>(std::move(id), MenuCardTemplateType::Reward, Json::Object(),
                                        Decorators{picture});
}

std::shared_ptr<MenuCardData> RewardCardsView::RewardCard(std::string id, std::string panelsLabel,
                                                          std::string imageUrl) {
  const std::shared_ptr<MenuCardData> card = PictureCard(std::move(id), "PreviewImage", std::move(imageUrl));
  // The panels are a second decorator, added after the picture that PictureCard has already put in
  // the list.
  card->cardDecoratorsList.push_back(
      std::make_shared<Decorator>("RewardPreview", std::move(panelsLabel), std::vector<std::string>()));
  return card;
}

// The menu's order decides where own cards go. With the order "Reward", "Promo", "Reward_End" and
// four own cards, the page shows the first own card, then Promo, then the other three. Own cards
// for which the order has no place are not shown.
FrameTask RewardCardsView::coBuildCards() {
  // This copy keeps the menu alive across the waits below, even if menuData is replaced meanwhile.
  const std::shared_ptr<MenuData> menu = menuData;
  const std::vector<Card> own = OwnCards();
  auto next = own.begin();
  for (const std::string& id : menu->menuOrder) {
    if (id == "Reward") {
      // More "Reward" entries than own cards are no error; the surplus ones add nothing.
      if (next != own.end()) co_await coAdd(*next++);
    } else if (id == "Reward_End") {
      while (next != own.end()) co_await coAdd(*next++);
    } else if (const MenuData::Card data = menu->GetMenuCardDataForName(id)) {
      if (data->ShouldBuildCard()) co_await coAdd(ConfiguredCard(data));
    } else {
      // An unknown id is logged and skipped, and the rest of the menu is still built.
      KQLog::LogErrorOnce("MenuCardData not found for string: " + id);
    }
  }
}

FrameTask RewardCardsView::coAdd(Card card) {
  const Ref<MenuCard> built = card.data ? AddCard(card.data) : Ref<MenuCard>();
  if (!built) co_return;
  if (card.onClick) built->OnClick.Subscribe(*this, [click = card.onClick] { click(); });
  // Waits after the 8th card, the 16th and so on, counting by what the page holds and not by menu
  // entries.
  if (Cards().size() % CARDS_PER_FRAME == 0) co_await NextFrame();
}

void RewardCardsView::Reload() {
  // The callback has nothing to do but to keep the lock until the cards are there.
  ReloadView([lock = PageLock()] {});
}

FrameTask RewardCardsView::coAddControls(std::string popsicleName, std::string chosen) {
  // Set before the template is awaited, so the back button already belongs to this page while the
  // bar loads.
  ViewManager::GetInstance()->GetMainView()->SetBackButtonOverride(
      {*this, [this] { OnBackButtonPressed(); }});
  const Ref<SceneObject> source =
      co_await AssetBundleManager::GetInstance()->GetTemplate("main", "UIRefresh/Meta/UI/" + popsicleName);
  const Ref<SceneObject> bar = InstantiateAndAnchorTemplate(source, NinePointAnchor::Location::LowerCenter);
  viewObjects.push_back(bar);
  sortByPopsicle = bar->FirstBelow<SortByPopsicle>(Inactive::Include);
  // The button is chosen before the subscription, so this first choice cannot reach
  // OnSortButtonPressed and pass for a press.
  sortByPopsicle->ButtonSelected(chosen);
  sortByPopsicle->Pressed.Subscribe(*this, &RewardCardsView::OnSortButtonPressed);
}

void RewardCardsView::OnBackButtonPressed() { EventManager::OnTransitionToHome(); }

void RewardCardsView::OnViewWillDisappear() {
  // Stops the task that brings the cards in, so that it does not go on while the view disappears.
  opening.Stop();
  // The bar is missing if the view goes before coAddControls has got its template.
  if (sortByPopsicle) sortByPopsicle->Show(false);
  CardSliderView::OnViewWillDisappear();
}

FrameTask RewardCardsView::coClose(EventTriggerLocation location) {
  // The visit is awaited to its end before the text is hidden and the closing animation starts.
  co_await coVisit(location);
  emptySectionText->SetActive(false);
  co_await CardSliderView::PlayClosingAnimation();
}

void RewardCardsView::DestroyView() {
  // The override calls back into this view, so it is cancelled before the base class destroys it.
  ViewManager::GetInstance()->GetMainView()->CancelBackButtonOverride();
  WWWImageGet::GetInstance()->ClearViewDependentImages();
  CardSliderView::DestroyView();
}

}  // namespace Velmora
