/*
 * Lets the player leaf through a row of cards, three at a time. coBuild has to finish first, as it
 * finds the slider and has the cards filled in; coTransitionIn then places the row and flies the
 * first page in, and coTransitionOut clears it away. In between, the slider's drag events scale
 * the cards while the finger moves and end in OnSliderPage, which settles on a page. All of this
 * turns on currentPage and on a card's index in collectionItems, so the order of that list is the
 * order on screen.
 */
#include "game/collectibles/views/book/CollectionSlider.h"

#include "engine/scene/ClassTable.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/views/book/CollectionDialog.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/ui/scrolling/Slider.h"

namespace Velmora {
namespace {

constexpr float PAGE_SLIDE_INTERVAL = 0.5f, PAGE_CARD_SCALE_INACTIVE = 0.9f;
/// A drag of that length turns the page.
constexpr float PAGE_DRAG_THRESHOLD = 150;

float ScreenWidth() { return CameraUtils::GetScaledResolution().x; }

}  // namespace

void CollectionSlider::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&CollectionSlider::sliderXOffset, &CollectionSlider::sliderYOffset>();
}

// The index divided by three, plus one, is the card's page: index 4 lies on page 2 and is one page
// away while page 1 shows.
int CollectionSlider::PagesAway(Ref<SceneObject> card) const {
  const int column = int(std::ranges::find(collectionItems, card) - collectionItems.begin());
  return std::abs(column / CARDS_PER_PAGE + 1 - currentPage);
}

std::vector<Ref<SceneObject>> CollectionSlider::CurrentCards() const {
  std::vector<Ref<SceneObject>> cards = collectionItems;
  std::erase_if(cards, [this](Ref<SceneObject> card) { return !IsOnCurrentPage(card); });
  return cards;
}

void CollectionSlider::SetDraggable(bool draggable) {
  if (!draggable) slider->ForceEndDrag();
  slider->SetInteractionEnabled(draggable);
  slider->SetSlideable(draggable);
}

void CollectionSlider::SetCardsActive(bool active) {
  for (const Ref<SceneObject>& card : collectionItems) {
    if (const Ref<BaseButton> button = card->Get<BaseButton>()) button->SetButtonEnabled(active);
  }
}

FrameTask CollectionSlider::coBuild(std::vector<CollectionItem> models) {
  // It has not woken while another dialog hides its own.
  co_await Until([this] { return Object()->IsActiveInScene(); });
  slider = Object()->Get<Slider>();
  uiObject = slider->GetUITransform();
  SetDraggable(false);
  // One screen's width to the right keeps the cards hidden while they are made; LayOut later sets
  // the real position.
  slider->GetUIAnchor()->SetLocalX(ScreenWidth());
  co_await FillContent(std::move(models));
  for (const Ref<SceneObject>& card : collectionItems) {
    if (!IsOnCurrentPage(card)) card->SetLocalScale({PAGE_CARD_SCALE_INACTIVE, PAGE_CARD_SCALE_INACTIVE, 1});
  }
  slider->draggingEvent.Subscribe(*this, [this](Ref<Slider>, Vector2 offset) { OnSliderDragging(offset); });
  slider->endDragEvent.Subscribe(*this, [this](Ref<Slider>, Vector2 offset) { OnSliderEndDrag(offset); });
}

FrameTask CollectionSlider::FillContent(std::vector<CollectionItem>) { co_await NextFrame(); }

void CollectionSlider::LayOut() {
  const int count = int(collectionItems.size());
  // Three cards need 1530 units and are centred as a whole. If seven don't fit, only the first
  // three are centred, with the first 510 left of the offset, and the range is 1530 * 2 = 3060 for
  // three pages.
  const bool allFit = ScreenWidth() >= COLUMN_WIDTH * count;
  const int centred = allFit ? count : CARDS_PER_PAGE;
  slider->GetUIAnchor()->SetLocalPosition(
      {sliderXOffset - COLUMN_WIDTH * (centred - 1) / 2, sliderYOffset, 0});
  slider->SetUIBounds(0, 0, allFit ? 0 : COLUMN_WIDTH * CARDS_PER_PAGE * (PageCount() - 1), 0);
}

FrameTask CollectionSlider::coTransitionIn() {
  LayOut();
  DeactivateCards();
  const Vector3 away(ScreenWidth() - 300, 0, 0);
  // The whole page is moved off before the first card starts, as each target is reckoned back from
  // the shifted position by the same vector.
  for (const Ref<SceneObject>& card : CurrentCards()) card->SetLocalPosition(card->LocalPosition() + away);
  Tween last;
  for (const Ref<SceneObject>& card : CurrentCards()) {
    last = BounceTo(card, card->LocalPosition() - away);
    PlayMainSound(SoundList::SFX_cards_in, 0.5f);
    co_await RealSeconds(CARD_SLIDE_INTERVAL);
  }
  co_await last;
  ActivateCards();
  SetDraggable(true);
}

FrameTask CollectionSlider::coTransitionOut() {
  SetDraggable(false);
  DeactivateCards();

  // The loop below waits for each card in turn, so cards nobody sees would only lengthen the exit.
  DestroyHiddenCards();
  StartTask(After(RealSeconds(CARD_SLIDE_INTERVAL), [] { PlayMainSound(SoundList::SFX_cards_out, 0.5f); }));
  for (const Ref<SceneObject>& card : collectionItems)
    co_await MoveBy(card, {-ScreenWidth(), 0, 0}, CARD_SLIDE_INTERVAL, Ease::ExpoInOut).OnRealTime();
}

/// The first one always stays.
void CollectionSlider::DestroyHiddenCards() {
  // Must be the last use of the pages: on page 2 of seven cards, indices 0, 3, 4 and 5 are kept,
  // and their new indices no longer match currentPage.
  std::vector<Ref<SceneObject>> kept = CurrentCards();
  if (!collectionItems.empty() && !IsOnCurrentPage(collectionItems.front()))
    kept.insert(kept.begin(), collectionItems.front());
  for (const Ref<SceneObject>& card : std::exchange(collectionItems, kept)) {
    if (!std::ranges::count(kept, card)) Destroy(card);
  }
}

void CollectionSlider::OnSliderDragging(Vector2 offset) {
  // A shorter move leaves the buttons on, so it can still end as a tap.
  if (offset.Length() < slider->dragThreshold) return;
  DeactivateCards();
  if (offset.x == 0 || slider->AtBounds(true, false)) {
    // The old value tells whether the edge was already reached, so the sound comes once and not
    // with each drag event.
    if (!std::exchange(atPageMinOrMax, true)) PlayMainSound(SoundList::SFX_card_down, 0.8f);
    return;
  }
  atPageMinOrMax = false;
  // On a screen 1600 wide a drag of 400 gives 0.375: the current page shrinks to 0.9625 and its
  // neighbours grow to 0.9375.
  const float turned = std::min(1.f, 0.75f * std::abs(offset.x) / (ScreenWidth() / 2));
  for (const Ref<SceneObject>& card : collectionItems) {
    if (PagesAway(card) > 1) continue;
    const float scale = Lerp(1, PAGE_CARD_SCALE_INACTIVE, IsOnCurrentPage(card) ? turned : 1 - turned);
    card->SetLocalScale({scale, scale, 1});
  }
}

void CollectionSlider::OnSliderEndDrag(Vector2 offset) {
  atPageMinOrMax = false;
  if (PageCount() <= 1) return ActivateCards();
  // A drag to the left is negative and leads to the next page. On the last page it falls through
  // to a delta of 0, which springs back.
  if (offset.x <= -PAGE_DRAG_THRESHOLD && !AtMaxPage()) return OnSliderPage(1);
  OnSliderPage(offset.x >= PAGE_DRAG_THRESHOLD && !AtMinPage() ? -1 : 0);
}

void CollectionSlider::OnSliderPage(int pageDelta) {
  if (pageDelta != 0) PlayMainSound(SoundList::SFX_cards_fanup, 1);
  currentPage += pageDelta;
  const float pageWidth = CARDS_PER_PAGE * COLUMN_WIDTH;
  Vector3 target = slider->GetUIPos();
  target.x = (1 - currentPage) * pageWidth;
  // The time follows the distance left: let go at -510 on the way to -1530, the row has 1020 of
  // 1530 to go and takes two thirds of the interval.
  const float seconds = std::abs(slider->GetUIPos().x - target.x) / pageWidth *
                        CommonConfig::MasterAnimationTuner(PAGE_SLIDE_INTERVAL);
  const auto rest = [this] {
    ActivateCards();
    // Dragging may have been switched off while the page was moving, as coTransitionOut does; then
    // it must stay off.
    slider->SetSlideable(slider->IsInteractionEnabled());
  };
  if (seconds > 0) {
    slider->SetSlideable(false);
    for (const Ref<SceneObject>& card : collectionItems) {
      const float scale = IsOnCurrentPage(card) ? 1 : PAGE_CARD_SCALE_INACTIVE;
      if (card->Parent() == uiObject) ScaleTo(card, {scale, scale, 1}, seconds, Ease::CubicOut).OnRealTime();
    }
    slider->TweenUIPositionTo(seconds, target, Ease::CubicOut, rest, true);
  } else {
    // With no distance to cover there is no tween to call this, and the buttons would stay off.
    rest();
  }
  BlackjackEventManager::OnCollectionCardPageSlide(pageDelta);
}

void CardBackSelector::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&CardBackSelector::CardBackTemplate>();
}

void CardBackSelector::Awake() {
  Component::Awake();
  if (const Ref<BaseButton> button = Object()->Get<BaseButton>())
    button->ButtonPressedEvent.Subscribe(
        *this, [this] { BlackjackEventManager::OnUpdateCardBack(CardBackTemplate); });
}

}  // namespace Velmora
