/*
 * Builds a menu's cards below a slider and lets the player move through them, by pages or freely.
 * PrepareView hooks up the slider and awaits coBuildSlider, which leaves the row out of sight;
 * PlayOpeningAnimation then flies the cards in and turns to the remembered page. A paged drag ends
 * in OnSliderPage, which changes currentPage at once and lets the slider follow. Places, scales
 * and taps follow from a card's index in cardList together with currentPage and numColumnsPerPage,
 * so these must change together with the layout.
 */
#include "game/menus/CardSliderView.h"

#include <fmt/format.h>

#include "engine/device/DeviceFacts.h"
#include "engine/draw/ScreenSize.h"
#include "engine/scene/ClassTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/fx/motion/TweenEffects.h"
#include "game/menus/MenuCard.h"
#include "game/remoteconfig/LiteConfigDataController.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/ui/layout/NinePointAnchor.h"
#include "game/ui/layout/Parallaxer.h"
#include "game/ui/scrolling/CardSliderPageIndicator.h"
#include "game/ui/scrolling/Slider.h"

namespace Velmora {
namespace {

constexpr auto Tuned = CommonConfig::MasterAnimationTuner;
constexpr float CARD_INTRO_DELAY = Tuned(0.25f), CARD_CASCADE_INTERVAL = Tuned(0.125f);
constexpr float CARD_BOUNCE_POSITION_INTERVAL = Tuned(0.25f), CARD_BOUNCE_SHAKE_INTERVAL = Tuned(0.125f);
constexpr float CARD_BOUNCE_MAGNITUDE = 20;
/// For the way of a whole page.
constexpr float PAGE_SLIDE_INTERVAL = Tuned(0.5f);
constexpr float PAGE_CARD_SCALE_ACTIVE = 1, PAGE_CARD_SCALE_INACTIVE = 0.9f;
/// What a drag over half the screen takes from the cards that leave, and gives to those that come.
constexpr float DRAG_SCALE_CHANGE = 0.075f;
/// Cards fly out so many times as far as they must to be out of sight.
constexpr float FLY_OUT_REACH = 1.15f;
constexpr int CARDS_PER_FRAME = 8, MOST_DOTS = 24;
constexpr float MOST_INDICATOR_LIFT = 40;

float VisibleWidth() { return CameraUtils::GetScaledResolution().x; }

/// Its button comes back to that scale after a press.
Vector3 SetRestingScale(Ref<MenuCard> card, bool isOnCurrentPage) {
  // This sets the button's scale and returns it; scaling the card itself, at once or by a tween,
  // is left to the caller.
  const float scale = isOnCurrentPage ? PAGE_CARD_SCALE_ACTIVE : PAGE_CARD_SCALE_INACTIVE;
  if (card->associatedButton) card->associatedButton->SetDefaultScale({scale, scale, 1});
  return {scale, scale, 1};
}

}  // namespace

void CardSliderView::Describe(ClassTable& table) {
  using This = CardSliderView;
  SubViewController::Describe(table);
  table.Fields<&This::slider, &This::paginateCards, &This::numRows, &This::sliderOffset,
               &This::pageIndicatorOffset, &This::pageDragThreshold>();
}

void CardSliderView::Start() {
  SubViewController::Start();
  EventManager::LockView.Subscribe(*this, [this] { slider->SetInteractionEnabled(false); });
  EventManager::UnlockView.Subscribe(*this, [this] { slider->SetInteractionEnabled(true); });
  The<ScreenSize>().Changed.Subscribe(*this, &CardSliderView::OnScreenSizeChanged);
}

FrameTask CardSliderView::PrepareView() {
  slider->Object()->SetParent(viewAnchors->At(NinePointAnchor::Location::MiddleCenter), Keep::Local);
  // Read after the move to the anchor and before coBuildSlider pushes the slider down. A reload
  // builds again from this same place, so it must not be read anew there.
  sliderOriginalPos = slider->Object()->LocalPosition();
  slider->draggingEvent.Subscribe(*this, [this](Ref<Slider>, Vector2 way) { OnSliderDragging(way); });
  slider->endDragEvent.Subscribe(*this, [this](Ref<Slider>, Vector2 way) { OnSliderEndDrag(way); });
  co_await coBuildSlider();

  // Going on keeps the page of cards, going back forgets it.
  const auto keep = [this] { RememberPage(currentPage); };
  const auto forget = [this] { RememberPage(1); };
  EventManager::TransitionToMenu.Subscribe(*this, keep);
  EventManager::TransitionToGame.Subscribe(*this, keep);
  EventManager::TransitionToStrip.Subscribe(*this, keep);
  EventManager::TransitionToPrevious.Subscribe(*this, forget);
  EventManager::TransitionToHome.Subscribe(*this, forget);
  InitializationHasCompleted();
}

// Runs at first and for every reload. The menu's data comes before the cards because it names them
// and may change the layout; the indicator comes before LayOutCards, which gives it its dots.
FrameTask CardSliderView::coBuildSlider() {
  EnableSlider(false);
  DestroyAllCards();
  currentPage = 1;
  slider->ResetUIPosToStart();
  // Out of sight until the cards fly in.
  slider->Object()->SetLocalPosition(sliderOriginalPos - Vector3(0, CameraUtils::GetScaledResolution().y, 0));

  co_await cardFactory->coInitMenuCardFactory();
  co_await coSetupMenuData();
  co_await coBuildCards();
  if (paginateCards) co_await coBuildPageIndicator();
  LayOutCards();
  // ActivateCards does nothing while this flag is set, and the new cards haven't been told their
  // state yet.
  cardsActive = false;
  ActivateCards();
}

void CardSliderView::LayOutCards() {
  // The page's first card is noted with the old number of columns, so that it stays in view with
  // the new one. In one row, page 3 of 3 columns starts at card 6; with 4 columns card 6 lies on
  // page 6 / 4 + 1 = 2.
  const int firstCard = (currentPage - 1) * CardsPerPage();
  const Vector2 screen = CameraUtils::GetScaledResolution();
  // A screen at least twice as wide as high gets four columns: 2000 by 1000 does, 1920 by 1080
  // gets three.
  numColumnsPerPage = screen.x >= 2 * screen.y ? 4 : 3;
  currentPage = firstCard / CardsPerPage() + 1;
  for (std::size_t i = 0; i < cardList.size(); ++i)
    cardList[i]->Object()->SetLocalPosition(CalculateCardPosition(int(i)));
  FitSliderToCards();
  if (!paginateCards) return;
  AddSpareCard();
  for (std::size_t i = 0; i < cardList.size(); ++i) {
    cardList[i]->Object()->SetLocalScale(SetRestingScale(cardList[i], PagesAway(i) == 0));
  }
  slider->SetUIPos({PlaceOfCurrentPage(), slider->GetUIPos().y, slider->GetUIPos().z});
  if (pageIndicator) pageIndicator->Build(NumCardPages(), currentPage, MOST_DOTS);
}

/// Cards on their way are laid out when they have come.
void CardSliderView::OnScreenSizeChanged() {
  if (!areCardsThere) return;
  // A slide under way aims at a place reckoned with the old page width, so it is brought to its
  // end before the layout changes.
  pageSlide.Complete();
  LayOutCards();
  // Cards that were inactive stay so. For the others the flag is cleared first, since the current
  // page may now hold different cards and ActivateCards must go through them again.
  if (!std::exchange(cardsActive, false)) return;
  ActivateCards();
  EnableSlider(true);
}

FrameTask CardSliderView::coFetchMenu(std::string menu) {
  const std::shared_ptr<LiteConfigDataController> configuration = LiteConfigDataController::Get();
  // An empty menu stands in when there is no configuration, so coBuildCards finds something to
  // walk through and builds no cards.
  menuData = std::make_shared<MenuData>();
  if (configuration) menuData = co_await configuration->GetMenuDataForMenu(menu);
}

FrameTask CardSliderView::coBuildCards() {
  // The local pointer keeps this menu alive across the waits below, even if menuData is replaced
  // meanwhile.
  const std::shared_ptr<MenuData> menu = menuData;
  for (std::size_t i = 0; i < menu->menuOrder.size(); ++i) {
    const MenuData::Card cardData = menu->GetMenuCardDataForName(menu->menuOrder[i]);
    if (!cardData) KQLog::LogErrorOnce("MenuCardData not found for string: " + menu->menuOrder[i]);
    if (!cardData || !cardData->ShouldBuildCard()) continue;
    AddCard(cardData);
    // Spreads the building over frames. Entries 0, 8, 16 and so on wait for the next frame, unless
    // they were skipped above.
    if (i % CARDS_PER_FRAME == 0) co_await NextFrame();
  }
}

Ref<MenuCard> CardSliderView::AddCard(MenuData::Card cardData) {
  const Ref<MenuCard> card = cardFactory->BuildCard(std::move(cardData), CommonConfig::LAYER_INDEX_DEFAULT,
                                                    slider->GetUITransform());
  // A card that couldn't be built takes no index, so the row has no gap and the loops over
  // cardList need no check for it.
  if (card) cardList.push_back(card);
  return card;
}

Vector3 CardSliderView::CalculateCardPosition(int index) const {
  // With 2 rows of 3 columns, card 7 is on page 1, counted from 0 here, in row 7 % 6 / 3 = 0 and
  // column 7 % 3 = 1. Its x is 1830 + 610 plus the indent, its y 405; the second row lies at -405.
  const int page = index / CardsPerPage(), row = index % CardsPerPage() / numColumnsPerPage;
  const float x = float(page) * PageWidth() + float(index % numColumnsPerPage) * columnWidth + IndentOf(page);
  return {x, numRows == 1 ? 0 : rowHeight / 2 - float(row) * rowHeight, 0};
}

float CardSliderView::IndentOf(int page) const {
  if (!paginateCards || page == 0 || page + 1 < NumCardPages()) return 0;
  // The spare card is counted in. Seven cards in pages of three leave one on the last page, two
  // with the spare, so one column is free and the indent is half of it, 305. A full last page
  // gives 4, and the max keeps the indent at 0.
  const int withSpareCard = int(cardList.size()) - page * CardsPerPage() + 1;
  return float(std::max(0, numColumnsPerPage - withSpareCard)) * columnWidth / 2;
}

void CardSliderView::FitSliderToCards() {
  const int count = int(cardList.size()), pages = NumCardPages();
  // A page that isn't full takes as many columns as its top row has cards. In 2 rows of 3, eight
  // cards make 3 + min(2, 3) = 5 columns.
  const int columns =
      count / CardsPerPage() * numColumnsPerPage + std::min(count % CardsPerPage(), numColumnsPerPage);
  const float contentWidth = float(columns) * columnWidth;
  isCardContentFullyVisible = contentWidth <= VisibleWidth() && pages < 2;

  // What stands in the middle at first, and how far it can be slid from there.
  float centred = VisibleWidth(), range = std::max(0.0f, contentWidth - VisibleWidth());
  if (isCardContentFullyVisible) {
    centred = contentWidth;
  } else if (paginateCards && pages > 1) {
    // In pages, a whole page is centred even when the screen is wider or narrower, and the range
    // ends at the last page: three pages of 1830 give 3660.
    centred = PageWidth();
    range = float(pages - 1) * PageWidth();
  }
  const Ref<BoxCollider> collider = slider->SliderCollider();
  collider->size = {isCardContentFullyVisible ? contentWidth : VisibleWidth(), float(numRows) * rowHeight, 1};
  collider->center = {sliderOffset.x, sliderOffset.y, 0};
  // Cards are placed by their centres and the first stands at 0, hence the extra columnWidth.
  // Three columns give (610 - 1830) / 2 = -610, which puts the middle card at 0.
  slider->GetUIAnchor()->SetLocalPosition({(columnWidth - centred) / 2 + sliderOffset.x, sliderOffset.y, 0});
  slider->SetUIBounds(0, 0, range, 0);
}

/// Says that this isn't all, when the last of several pages has room for it.
void CardSliderView::AddSpareCard() {
  // Each layout comes through here, so the spare card of the last one has to go first, also when
  // no new one is needed.
  if (spareCard) Destroy(spareCard);
  const int count = int(cardList.size());
  if (NumCardPages() < 2 || count % CardsPerPage() == 0) return;
  const Ref<SceneObject> spare = AssetBundleManager::GetInstance()->GetTemplateFromResourceBundle(
      "main", "prefabs/Menus/System2.0/SpareCard");
  spareCard = Copy(spare, {.parent = slider->GetUITransform(), .position = CalculateCardPosition(count)});
}

FrameTask CardSliderView::coBuildPageIndicator() {
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(
      "main", "prefabs/widgets/CardSliderPageIndicator", {.forceBundleLoad = true});
  // Without its template the view goes on with no dots; the other uses of pageIndicator check for
  // that.
  if (!source) co_return;
  if (pageIndicator) Destroy(pageIndicator->Object());
  const SafeArea& hidden = The<DeviceFacts>().safeArea;
  // A quarter of both margins together, at most 40: margins of 60 and 40 lift the dots by 25.
  const float lift = std::min(float(hidden.top + hidden.bottom) / 4, MOST_INDICATOR_LIFT);
  const Vector3 place{pageIndicatorOffset.x, pageIndicatorOffset.y + lift - float(numRows) * rowHeight / 2,
                      0};
  pageIndicator =
      viewAnchors->InstantiateAndAnchorTemplate(source, NinePointAnchor::Location::MiddleCenter, place)
          ->Get<CardSliderPageIndicator>();
  // Stays hidden until the cards have flown in.
  ShowPageIndicator(false);
}

// For the fly-out alone: cards out of sight would each cost a step of the cascade. The indices no
// longer match the pages afterwards, so the remaining cards must not be laid out again.
void CardSliderView::DestroyHiddenCards() {
  std::erase_if(cardList, [](Ref<MenuCard> card) {
    if (SceneObjectUtils::IsVisible(card->Object())) return false;
    Destroy(card->Object());
    return true;
  });
}

void CardSliderView::DestroyAllCards() {
  // The slide's end handler works on the cards, so it is stopped before they go.
  pageSlide.Stop();
  for (const Ref<MenuCard>& card : std::exchange(cardList, {})) Destroy(card->Object());
  if (spareCard) Destroy(spareCard);
}

void CardSliderView::OnSliderDragging(Vector2 dragOffset) {
  for (const Ref<MenuCard>& card : cardList) card->CardParallaxer()->DoParallax(dragOffset);
  // Below the threshold the touch may still be a tap: the cards lean a little, but their buttons
  // stay on.
  if (dragOffset.Length() < slider->dragThreshold) return;
  DeactivateCards();
  if (!paginateCards) return;
  if (dragOffset.x == 0 || slider->AtBounds(true, false)) {
    // The flag lets the sound play once per push against the end. Moving away from it or letting
    // go arms it again.
    if (!std::exchange(atPageMinOrMax, true)) PlayMainSound(SoundList::SFX_card_down, 0.8f);
    return;
  }
  atPageMinOrMax = false;
  // On a screen 2000 wide, a drag of 500 gives 0.0375: the current page shrinks to 0.9625 and its
  // neighbours grow to 0.9375. The cap of 0.1 keeps the two from passing each other's resting
  // scale.
  const float change = std::min(DRAG_SCALE_CHANGE * std::abs(dragOffset.x) / (VisibleWidth() / 2),
                                PAGE_CARD_SCALE_ACTIVE - PAGE_CARD_SCALE_INACTIVE);
  for (std::size_t i = 0; i < cardList.size(); ++i) {
    const float scale =
        PagesAway(i) == 0 ? PAGE_CARD_SCALE_ACTIVE - change : PAGE_CARD_SCALE_INACTIVE + change;
    if (std::abs(PagesAway(i)) <= 1) cardList[i]->Object()->SetLocalScale({scale, scale, 1});
  }
}

void CardSliderView::OnSliderEndDrag(Vector2 dragOffset) {
  atPageMinOrMax = false;
  if (!paginateCards) return ActivateCards();
  // A drag to the left is negative and asks for the next page. With a threshold of 150, -200 turns
  // one page on, and -100 turns none.
  const int wanted = std::abs(dragOffset.x) < pageDragThreshold ? 0 : dragOffset.x < 0 ? 1 : -1;
  const bool isThere = currentPage + wanted >= 1 && currentPage + wanted <= NumCardPages();
  // Also called with 0, which slides the row back to the page it was dragged from.
  OnSliderPage(isThere ? wanted : 0, true);
}

void CardSliderView::OnSliderPage(int pageDelta, bool shouldTween) {
  if (pageDelta != 0 && shouldTween) PlayMainSound(SoundList::SFX_cards_fanup);
  // What is left of the request within the menu: from page 2 of 3, a delta of 5 turns 1. The inner
  // max keeps the range valid when there are no cards.
  const int turned = std::clamp(currentPage + pageDelta, 1, std::max(1, NumCardPages())) - currentPage;
  currentPage += turned;
  if (pageIndicator) pageIndicator->ChangePage(turned);
  if (turned != 0) PageChanged();

  const Vector3 here = slider->GetUIPos(), there{PlaceOfCurrentPage(), here.y, here.z};
  // The time goes with the distance left, so a row already dragged halfway takes half of
  // PAGE_SLIDE_INTERVAL.
  const float travel = std::abs(there.x - here.x) / PageWidth(), seconds = travel * PAGE_SLIDE_INTERVAL;
  // No tween will run to its end handler here, so the cards that the drag switched off are given
  // back their taps at once.
  if (travel == 0) {
    for (const Ref<MenuCard>& card : cardList) card->CardParallaxer()->UndoParallax(0);
    return ActivateCards();
  }
  for (std::size_t i = 0; i < cardList.size(); ++i) {
    const Ref<MenuCard> card = cardList[i];
    ScaleTo(card->Object(), SetRestingScale(card, PagesAway(i) == 0), seconds, Ease::CubicOut);
    if (!shouldTween) continue;
    if (PagesAway(i) != 0) {
      card->CardParallaxer()->UndoParallax(seconds);
    } else {
      // From its own place, also while it still swings from the last slide.
      card->Object()->SetLocalPosition(CalculateCardPosition(int(i)));
      card->CardParallaxer()->DoJiggleParallax(there.x - here.x, travel + 0.5f);
    }
  }
  // Held still until the slide ends, or a new drag would pull against the tween.
  EnableSlider(false);
  // Needed for a turn without a drag, too: the end handler's ActivateCards looks at the pages
  // afresh when the cards were inactive before.
  if (turned != 0) DeactivateCards();
  pageSlide = slider->TweenUIPositionTo(seconds, there, Ease::CubicOut, [this, turned] {
    ActivateCards();
    EnableSlider(true);
    if (turned != 0) PageSlideFinished();
  });
  if (!shouldTween) pageSlide.Complete();
}

void CardSliderView::PageSlideFinished() {
  PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::MenuNewPageSlideIn);
}

std::vector<Ref<MenuCard>> CardSliderView::GetActivePageCards() const {
  std::vector<Ref<MenuCard>> cards;
  for (std::size_t i = 0; i < cardList.size(); ++i) {
    if (PagesAway(i) == 0) cards.push_back(cardList[i]);
  }
  return cards;
}

void CardSliderView::ActivateCards() {
  if (std::exchange(cardsActive, true)) return;
  for (std::size_t i = 0; i < cardList.size(); ++i) {
    // In pages, cards beyond the current one are told to be inactive, since they may have been
    // active before the turn. A free row activates them all.
    !paginateCards || PagesAway(i) == 0 ? cardList[i]->ActivateCard() : cardList[i]->DeactivateCard();
  }
}

void CardSliderView::DeactivateCards() {
  if (!std::exchange(cardsActive, false)) return;
  for (const Ref<MenuCard>& card : cardList) {
    if (card->associatedButton) card->associatedButton->SetButtonEnabled(false);
  }
}

void CardSliderView::EnableSlider(bool enable) {
  // A row that fits on the screen stays locked even when enabling is asked for, unless the slider
  // allows it. FitSliderToCards must have run for this menu first.
  slider->SetSlideable(enable && (!isCardContentFullyVisible || slider->canSlideIfFullyVisible));
}

void CardSliderView::ShowPageIndicator(bool show) {
  if (pageIndicator) pageIndicator->Object()->SetActive(show);
}

void CardSliderView::RememberPage(int page) {
  if (menuData) menuData->lastSeenPageInThisMenu = page;
}

void CardSliderView::ReturnToRememberedPage() {
  if (!menuData || !paginateCards) return;
  // The menu may have fewer pages than when it was left: page 5 remembered, with 3 now there,
  // becomes 3.
  RememberPage(std::clamp(menuData->lastSeenPageInThisMenu, 1, std::max(1, NumCardPages())));
  OnSliderPage(menuData->lastSeenPageInThisMenu - currentPage, true);
}

FrameTask CardSliderView::PlayOpeningAnimation() {
  co_await GameSeconds(CARD_INTRO_DELAY);
  co_await coTransitionCardsIn();
  ReturnToRememberedPage();
  co_await SubViewController::PlayOpeningAnimation();
}

FrameTask CardSliderView::coTransitionCardsIn() {
  EnableSlider(false);
  DeactivateCards();
  const Vector3 aside{VisibleWidth(), 0, 0};
  std::vector<Ref<SceneObject>> flying;
  for (const Ref<MenuCard>& card : cardList) {
    // Cards further right are out of sight already and keep their places, so they cost no time in
    // the cascade.
    if (card->Object()->LocalPosition().x < aside.x) flying.push_back(card->Object());
  }
  for (const Ref<SceneObject>& card : flying) card->SetLocalPosition(card->LocalPosition() + aside);
  // The row comes back up only after the visible cards were moved aside, or they would flash up in
  // their final places.
  slider->Object()->SetLocalPosition(sliderOriginalPos);

  Tween last;
  for (const Ref<SceneObject>& card : flying) {
    if (card != flying.front()) co_await GameSeconds(CARD_CASCADE_INTERVAL);
    // The view can lose its cards during the wait. The rest of the opening is then given up, and
    // areCardsThere stays false.
    if (!card) co_return;
    last = TweenEffects::BounceTransform(card, card->LocalPosition() - aside, {-CARD_BOUNCE_MAGNITUDE, 0, 0},
                                         CARD_BOUNCE_POSITION_INTERVAL, CARD_BOUNCE_SHAKE_INTERVAL,
                                         Ease::ExpoInOut, Ease::QuadOut, Ease::QuadIn);
    PlayMainSound(SoundList::SFX_cards_in, 0.5f);
  }
  // The tweens take equally long, so the one started last also ends last.
  co_await last;
  areCardsThere = true;
  // A change of screen size was ignored during the flight, so the layout is made again for the
  // size that holds now.
  LayOutCards();
  ActivateCards();
  ShowPageIndicator(true);
  EnableSlider(true);
  EventManager::OnCardSlideInComplete();
}

void CardSliderView::OnViewWillDisappear() {
  // The reload is stopped first, or it could go on to build cards and switch them on in a view
  // that is leaving.
  reloading.Stop();
  pageSlide.Stop();
  EnableSlider(false);
  DeactivateCards();
  SubViewController::OnViewWillDisappear();
}

FrameTask CardSliderView::PlayClosingAnimation() { co_await coTransitionCardsOut(); }

FrameTask CardSliderView::coTransitionCardsOut() {
  // Cleared before the first wait, so that a change of screen size doesn't lay out cards that are
  // flying away.
  areCardsThere = false;
  pageSlide.Stop();
  EnableSlider(false);
  ShowPageIndicator(false);
  DeactivateCards();
  SoundManager::GetInstance()->playSoundEffect("main", SoundList::SFX_cards_out,
                                               {.volume = 0.5f, .delay = 0.125f});
  DestroyHiddenCards();
  std::vector<Ref<SceneObject>> flying;
  for (const Ref<MenuCard>& card : cardList) flying.push_back(card->Object());
  // On a screen 2000 wide this is -1.15 * (2000 + 305) = -2650.75.
  const Vector3 away{-FLY_OUT_REACH * (VisibleWidth() + columnWidth / 2), 0, 0};
  Tween last;
  for (const Ref<SceneObject>& card : flying) {
    if (card != flying.front()) co_await GameSeconds(CARD_CASCADE_INTERVAL);
    last = MoveBy(card, away, CARD_BOUNCE_POSITION_INTERVAL, Ease::ExpoInOut);
  }
  if (spareCard) MoveBy(spareCard, away, CARD_BOUNCE_POSITION_INTERVAL, Ease::ExpoInOut);
  co_await last;
  DestroyAllCards();
}

void CardSliderView::ReloadView(Callback<> completionCallback) {
  ReplaceTask(reloading, coReloadView(std::move(completionCallback)));
}

// The build starts again at page 1, and the page kept in the menu's data is turned to after the
// fly-in. The callback runs when that turn has begun, not when it has ended.
FrameTask CardSliderView::coReloadView(Callback<> completionCallback) {
  co_await coTransitionCardsOut();
  co_await coBuildSlider();
  co_await coTransitionCardsIn();
  ReturnToRememberedPage();
  KQLog::LogWithFilter(KQLog::LogFilter::UI,
                       fmt::format("ReloadView called, move menu to last seen page: {}", currentPage));
  completionCallback();
}

}  // namespace Velmora
