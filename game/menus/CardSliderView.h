#pragma once
#include <memory>
#include <vector>

#include "engine/motion/Tween.h"
#include "engine/tasks/Callback.h"
#include "game/menus/MenuCardFactory.h"
#include "game/views/SubViewController.h"

namespace Velmora {

class CardSliderPageIndicator;
class Slider;

/// Base of the pages that show a menu's cards in a row. The cards fly in, are dragged page by page, and fly
/// out; a player who comes back finds the page that he had left. What a tap does is the card's own business.
class CardSliderView : public SubViewController {
 public:
  static void Describe(ClassTable& table);

  Ref<Slider> slider;
  /// It snaps to pages, with dots below; otherwise it slides freely.
  bool paginateCards = true;
  /// A page fills them from the top.
  int numRows = 1;
  Vector2 sliderOffset, pageIndicatorOffset;
  /// A drag of so many units turns the page.
  float pageDragThreshold = 150;

  const std::vector<Ref<MenuCard>>& Cards() const { return cardList; }
  std::vector<Ref<MenuCard>> GetActivePageCards() const;
  /// From 1.
  int CurrentPage() const { return currentPage; }
  int NumCardPages() const { return (int(cardList.size()) + CardsPerPage() - 1) / CardsPerPage(); }

  void OnSliderPage(int pageDelta, bool shouldTween);
  /// Those of the current page take taps.
  void ActivateCards();
  virtual void DeactivateCards();
  void EnableSlider(bool enable);
  virtual void ShowPageIndicator(bool show);
  /// The cards fly out, are built as the menu's rules stand now, and fly in again.
  void ReloadView(Callback<> completionCallback = {});

  void Start() override;
  FrameTask PrepareView() override;
  FrameTask PlayOpeningAnimation() override;
  FrameTask PlayClosingAnimation() override;
  void OnViewWillDisappear() override;

 protected:
  /// Sets `menuData`, and may change the layout.
  virtual FrameTask coSetupMenuData() = 0;
  /// For most pages that is all: the menu of this name.
  FrameTask coFetchMenu(std::string menu);
  virtual FrameTask coBuildSlider();
  virtual FrameTask coBuildCards();
  /// At the end of the row.
  Ref<MenuCard> AddCard(MenuData::Card cardData);
  virtual Vector3 CalculateCardPosition(int index) const;
  /// A slide to another page has ended.
  virtual void PageSlideFinished();
  /// The player has begun to turn to `CurrentPage`.
  virtual void PageChanged() {}
  virtual FrameTask coTransitionCardsIn();
  virtual FrameTask coTransitionCardsOut();
  /// Where the menu opens the next time.
  void RememberPage(int page);

  std::shared_ptr<MenuData> menuData;
  int numColumnsPerPage = 3;
  float columnWidth = 610, rowHeight = 810;

 private:
  int CardsPerPage() const { return numRows * numColumnsPerPage; }
  float PageWidth() const { return float(numColumnsPerPage) * columnWidth; }
  /// Where the slider shows it.
  float PlaceOfCurrentPage() const { return float(1 - currentPage) * PageWidth(); }
  /// How many pages the card lies beyond the current one.
  int PagesAway(std::size_t index) const { return int(index) / CardsPerPage() + 1 - currentPage; }

  /// Where the cards lie, and how many make a page: by the screen's size.
  void LayOutCards();
  void OnScreenSizeChanged();
  void FitSliderToCards();
  /// The cards of the last of several pages stand in the middle, too.
  float IndentOf(int page) const;
  void AddSpareCard();
  FrameTask coBuildPageIndicator();
  void DestroyHiddenCards();
  void DestroyAllCards();
  void OnSliderDragging(Vector2 dragOffset);
  void OnSliderEndDrag(Vector2 dragOffset);
  void ReturnToRememberedPage();
  FrameTask coReloadView(Callback<> completionCallback);

  Owned<MenuCardFactory> cardFactory = MakeOwned<MenuCardFactory>();
  std::vector<Ref<MenuCard>> cardList;
  Ref<SceneObject> spareCard;
  Ref<CardSliderPageIndicator> pageIndicator;
  int currentPage = 1;
  bool isCardContentFullyVisible = false;
  bool cardsActive = false;
  /// They have flown in, and not out again.
  bool areCardsThere = false;
  /// This drag has been told that it goes no further.
  bool atPageMinOrMax = false;
  Vector3 sliderOriginalPos;
  Tween pageSlide;
  TaskHandle reloading;
};

}  // namespace Velmora
