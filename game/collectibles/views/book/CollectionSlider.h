#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/net/models/Collectibles.h"

namespace Velmora {

class Slider;

/// Cards in a row, three to a page, beside a `Slider`. Those of other pages are a little smaller; a drag
/// turns one page or springs back. A subclass brings the cards.
class CollectionSlider : public Component {
 public:
  static void Describe(ClassTable& table);

  float sliderXOffset = 0, sliderYOffset = 0;

  /// Out of sight, until the first page flies in.
  FrameTask coBuild(std::vector<CollectionItem> models);
  virtual FrameTask coTransitionIn();
  FrameTask coTransitionOut();

  /// From 1.
  int CurrentPage() const { return currentPage; }
  bool AtMinPage() const { return currentPage <= 1; }
  bool AtMaxPage() const { return currentPage >= PageCount(); }

 protected:
  static constexpr float COLUMN_WIDTH = 510;
  static constexpr int CARDS_PER_PAGE = 3;

  /// Puts an object for each column into `collectionItems`, below `uiObject`.
  virtual FrameTask FillContent(std::vector<CollectionItem> models);
  void SetDraggable(bool draggable);
  void ActivateCards() { SetCardsActive(true); }
  void DeactivateCards() { SetCardsActive(false); }
  bool IsOnCurrentPage(Ref<SceneObject> card) const { return PagesAway(card) == 0; }

  Ref<SceneObject> uiObject;
  std::vector<Ref<SceneObject>> collectionItems;

 private:
  int PageCount() const { return (int(collectionItems.size()) + CARDS_PER_PAGE - 1) / CARDS_PER_PAGE; }
  /// 0 for a card of the current page.
  int PagesAway(Ref<SceneObject> card) const;
  std::vector<Ref<SceneObject>> CurrentCards() const;
  void SetCardsActive(bool active);
  void DestroyHiddenCards();
  void LayOut();
  void OnSliderDragging(Vector2 offset);
  void OnSliderEndDrag(Vector2 offset);
  void OnSliderPage(int pageDelta);

  Ref<Slider> slider;
  int currentPage = 1;
  bool atPageMinOrMax = false;
};

/// For the skins of playing cards, of which none can be collected yet. No template uses it yet.
class CardFrontSlider : public CollectionSlider {
 public:
  static void Describe(ClassTable& table) { CollectionSlider::Describe(table); }
};
/// The row of card backs. No template uses it yet.
class CardBackSlider : public CollectionSlider {
 public:
  static void Describe(ClassTable& table) { CollectionSlider::Describe(table); }
};

/// Beside a button: it gives the table's cards this back. No template uses it yet.
class CardBackSelector : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<SceneObject> CardBackTemplate;
  void Awake() override;
};

}  // namespace Velmora
