/*
 * Holds what a seat's hand and the dealer's have in common: two card lists, one for the main hand
 * and one for a split, and their way across the table. InitializeCardLists has to run before
 * anything else. DrawCard then deals, coSetStatusActive lifts the cards towards the player, coHit
 * adds to the hand in play, and AnimateCardsToInactivePosition and coClear end it. The flags for
 * split, swap and activation decide which list is meant and where it goes.
 */
#include "game/table/hands/BlackjackHand.h"

#include "engine/scene/ClassTable.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/VoiceManager.h"

namespace Velmora {
namespace {

/// How a hand moves when its turn comes: towards the middle, in distances between its cards, and up.
struct Lift {
  // Left out, `upWhenSplit` takes the value of `up`: {2, 30} rises by 30 either way, {0, 95, -10}
  // by 95 or, when split, by -10.
  float cardsRight, up, upWhenSplit = up;
};
/// By anchor. All stay between the bets and the dealer's cards.
constexpr Lift LIFTS[] = {{2, 30}, {0, 95, -10}, {-2.8f, 30}};
/// Down, or the meters at the top of the screen would hide the ranks.
constexpr Lift DEALER_LIFT{0, -140};
constexpr Vector3 ABOVE_FELT{0, 0, -10};
constexpr float HAND_MARKER_OFFSET_MOVE = 67.5f;
// Puts the bottom hand 100 to the left of the top one and 180 below it.
constexpr Vector3 SPLIT_OFFSET_TOP{50, 150, 10}, SPLIT_OFFSET_BOTTOM{-50, -30, -10};

}  // namespace

void BlackjackHand::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&BlackjackHand::anchor>();
}

void BlackjackHand::InitializeCardLists(Ref<BlackjackSubView> page) {
  table = page;
  const Ref<SceneObject> cards = Object()->Find("Cards");
  for (Ref<CardList>* list : {&cardListController, &cardListControllerSplit}) {
    // A second call changes the page but keeps lists that exist, along with their cards.
    if (*list) continue;
    *list = cards->Add<CardList>();
    (*list)->Initialize(this);
  }
}

void BlackjackHand::OnDestroy() {
  // Another kind of hand may take its place on the same object.
  for (const Ref<CardList> list : {cardListController, cardListControllerSplit}) {
    // The marker is reached through its list, so it has to go first.
    if (list && list->marker) Destroy(list->marker->Object());
    Destroy(list);
  }
}

// The hand in play comes last, so ResortLayersForAllCards gives it the higher layer indices.
std::vector<Ref<BlackjackPlayingCard>> BlackjackHand::AllCards() const {
  std::vector<Ref<BlackjackPlayingCard>> all = Cards(!hasSwappedDuringSplit)->cardList;
  for (const auto& card : Cards(hasSwappedDuringSplit)->cardList) all.push_back(card);
  return all;
}

Ref<HandMarker> BlackjackHand::GetActionHandMarker() const {
  return betAmount > 0 ? CurrentCards()->marker : nullptr;
}

void BlackjackHand::CheckBlackjack() {
  // Once set, it stays until coClear. Two cards making 21 after a split don't count.
  isBlackjack |=
      betAmount > 0 && !isSplit && cardListController->Count() == 2 && cardListController->value.high == 21;
}

void BlackjackHand::ProcessSplitStateOnRecovery() {
  if (cardListControllerSplit->cardList.empty()) return;
  isSplit = true;
  // A second card on the split list means that the turn has already passed to it; with one card
  // the main hand is still in play. A swap already noted is kept.
  hasSwappedDuringSplit |= cardListControllerSplit->Count() > 1;
  ResortLayersForAllCards();
}

void BlackjackHand::ResortLayersForAllCards() {
  int index = 0;
  for (const auto& card : AllCards()) card->SortSpriteLayers(index++);
}

void BlackjackHand::RecoverHardTexts() {
  for (const bool split : {false, true}) Cards(split)->UpdateHandMarkerText(true);
}

// Moves along the hand's own right axis, so a turned seat shifts its marker in its own direction.
// Each call is relative: one with `moveBack` must follow to undo it.
FrameTask BlackjackHand::MoveHandMarker(bool moveBack) {
  co_await MoveWorldBy(cardListController->marker->Object(),
                       Object()->Right() * HAND_MARKER_OFFSET_MOVE * (moveBack ? -1 : 1),
                       table->HAND_MARKER_UPDATE_ANIMATE_INTERVAL());
}

// For anchor 1 that is 95 up, or -10 when split. The split offsets then bring the top hand to 140
// and the bottom one to -40.
Vector3 BlackjackHand::GetActivePosition() const {
  const Lift lift = IsDealer() ? DEALER_LIFT : LIFTS[int(anchor)];
  const float up = isSplit ? lift.upWhenSplit : lift.up;
  return CardPlace() + ABOVE_FELT + Vector3(lift.cardsRight * cardListController->ActiveDistance(), up);
}
Vector3 BlackjackHand::GetActivePositionSplitTop() const { return GetActivePosition() + SPLIT_OFFSET_TOP; }
Vector3 BlackjackHand::GetActivePositionBottom() const { return GetActivePosition() + SPLIT_OFFSET_BOTTOM; }
Vector3 BlackjackHand::GetInactivePositionSplitTop() const { return CardPlace() + SPLIT_OFFSET_TOP; }
Vector3 BlackjackHand::GetInactivePositionBottom() const { return CardPlace() + SPLIT_OFFSET_BOTTOM; }

void BlackjackHand::DrawCard(int number, bool forSplit) {
  // Lets coSetStatusActive lift the hand again after a new deal, which coClear leaves to this
  // line.
  hasBeenActivated = false;
  isSplit |= forSplit;
  dealing = Cards(forSplit)->StartTask(Cards(forSplit)->coDrawCard(number));
}

FrameTask BlackjackHand::coHit(int number, bool forDoubleDown) {
  // Chosen before the waits, so the card and the follow-up go to the same list even if the hands
  // swap meanwhile.
  const Ref<CardList> list = CurrentCards();
  if (!IsDealer()) co_await table->collectibleController->coDrawCollectibleInMiddle();
  if (forDoubleDown) co_await coPlayDoubleSound();
  co_await list->coHit(number, forDoubleDown);
  co_await coHandlePostHitActions(list);
}

FrameTask BlackjackHand::coSetStatusActive() {
  if (hasBeenActivated) co_return;
  isCurrentActive = true;
  co_await coAnimateCardsToActivePosition();
}

FrameTask BlackjackHand::coAnimateCardsToActivePosition() {
  hasBeenActivated = true;
  StartTask(table->cameraController->coSwitchToOrthographicMode());
  // Has to come before `isSplit` is read, as it may set that flag and the swap from the cards on
  // the table.
  ProcessSplitStateOnRecovery();
  if (isSplit) {
    Cards(!hasSwappedDuringSplit)->AnimateCardListToActivePos(GetActivePositionSplitTop(), false);
    CurrentCards()->AnimateCardListToActivePos(GetActivePositionBottom(), true);
  } else {
    cardListController->AnimateCardListToActivePos(GetActivePosition(), true);
  }
  co_await GameSeconds(table->HAND_ANIMATE_INTERVAL());
}

// The main list always goes on top here. In play the current hand lies at the bottom, so the two
// layouts agree once the hands have swapped.
void BlackjackHand::AnimateCardsToInactivePosition() {
  if (isSplit) {
    cardListController->AnimateCardsToInactivePosition(GetInactivePositionSplitTop());
    cardListControllerSplit->AnimateCardsToInactivePosition(GetInactivePositionBottom());
  } else {
    cardListController->AnimateCardsToInactivePosition();
  }
  StartTask(table->cameraController->coSwitchToPerspectiveModeNew(this));
}

FrameTask BlackjackHand::coClear(bool) {
  isEnded = isSplit = hasSwappedDuringSplit = isBlackjack = false;
  for (const bool split : {false, true}) Cards(split)->Clear();
  co_await GameSeconds(table->DEAL_ANIMATE_INTERVAL());
}

FrameTask BlackjackHand::coSay(VoiceLine line) {
  if (!table->isRecovering) co_await VoiceManager::GetInstance()->coSay(line);
}

FrameTask BlackjackHand::coPlayDoubleSound() { return coSay(VoiceLine::PlayerDouble); }
FrameTask BlackjackHand::coHandlePostHitActions(Ref<CardList>) { co_return; }

}  // namespace Velmora
