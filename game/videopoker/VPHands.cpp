/*
 * Builds and animates the five-card rows of video poker: the main hand and the smaller hands of a
 * grid. Both share a base that makes the cards once, lines them up and changes their faces. In a
 * round the main hand goes through coDealCards, AddButtonCollider, TakeDiscards and coHoldCards,
 * with each card's isHold flag carrying the player's choice from one step to the next. A grid hand
 * takes its values in DealCards and turns up its own draw in coHoldCards. The pauses are read from
 * the page's speed controller as they come, so a change of speed shows in a running animation.
 */
#include "game/videopoker/VPHands.h"

#include "engine/draw/sprites/Sprite.h"
#include "game/events/BlackjackEventManager.h"
#include "game/table/cards/TableSounds.h"
#include "game/ui/scrolling/MultiTouchGroup.h"
#include "game/videopoker/VPCardAnimController.h"
#include "game/videopoker/VPPaytableEvaluator.h"
#include "game/videopoker/VPSpeedController.h"

namespace Velmora {
namespace {

using VideoPoker::CARDS_IN_HAND;
using VideoPoker::Hand;

struct MainHandLayout {
  float scale, xOffset, y;
};
// Alone, the cards stand at x = -660, -330, 0, 330 and 660; below a grid they close up to -500 to
// 500, smaller and lower.
constexpr MainHandLayout ALONE{2.25f, 330, 165}, BELOW_A_GRID{VPCardAnimController::CARD_SCALE, 250, 100};

/// A card that is turned up unfolds from its edge.
constexpr float TURN_SECONDS = 0.1f;
constexpr float BOUNCE_SCALE = 1.15f, BOUNCE_SECONDS = 0.13f, BOUNCE_REST_SECONDS = 0.04f;

}  // namespace

// Has to run before the other methods, since it fills both Cards and subView.
void VPHandBase::CreateCards(Ref<VideoPokerSubView> page, int handCount) {
  subView = page;
  for (Ref<PokerPlayingCard>& card : Cards) {
    card = subView->cardFactory->CreateCard(handCount);
    card->Object()->SetParent(Object(), Keep::Local);
    card->Object()->SetLayerBelow(Object()->layer);
  }
}

void VPHandBase::PlaceCards(float scale, float xOffset, float y) {
  for (int i = 0; i < CARDS_IN_HAND; ++i) {
    // The integer division gives 2, so card 2 stands at x = 0; with an offset of 250 the row runs
    // -500, -250, 0, 250, 500.
    Cards[i]->Object()->SetLocalPosition({(i - CARDS_IN_HAND / 2) * xOffset, y, 0});
    Cards[i]->Object()->SetLocalScale(scale);
  }
}

void VPHandBase::ShowCard(const Hand& hand, int index) {
  VPCardAnimController::DealCard(hand.cards[index], Cards[index]);
}

void VPHandBase::ClearCards() {
  for (const Ref<PokerPlayingCard>& card : Cards) card->EnableCardFront(false);
}

// The cards get no place here: scale and position come from OnCountChanged, when the page raises
// its hand count.
void VPPlayer::Init(Ref<VideoPokerSubView> page) {
  CreateCards(page, 1);

  cardTouchGroup = Object()->Add<MultiTouchGroup>();
  subView->MultiHandCountChanged.Subscribe(*this, &VPPlayer::OnCountChanged);
}

void VPPlayer::OnCountChanged(int handCount) {
  const MainHandLayout& layout = handCount == 0 ? ALONE : BELOW_A_GRID;
  PlaceCards(layout.scale, layout.xOffset, layout.y);
}

void VPPlayer::TurnUp(const Hand& hand, int index) {
  ShowCard(hand, index);
  // Only the width is squeezed, to 0.3, and then grows back to 1.
  Cards[index]->Faces()->SetLocalScale({0.3f, 1, 1});
  ScaleTo(Cards[index]->Faces(), 1, TURN_SECONDS);
  // Cards turned up before the page is initialized come without a sound.
  if (subView->IsInitialized()) PlayCardSound();
}

// Takes the hand by value, so that it outlives the waits. At normal speed it lasts 0.1 + 5 * 0.1 +
// 0.02 = 0.62 seconds.
FrameTask VPPlayer::coDealCards(Hand hand) {
  const Ref<VPSpeedController> speed = subView->speedController;
  ClearCards();
  co_await GameSeconds(speed->IntervalBetweenCardsMain());
  for (int i = 0; i < CARDS_IN_HAND; ++i) {
    TurnUp(hand, i);
    co_await GameSeconds(speed->IntervalBetweenCardsMain());
  }
  // Raised once all five cards are up, so that listeners don't run ahead of what the player sees.
  BlackjackEventManager::OnPokerHandDealt(std::make_shared<const Hand>(hand));
  co_await GameSeconds(speed->IntervalBetweenHands());
}

void VPPlayer::AddButtonCollider() {
  for (const Ref<PokerPlayingCard>& card : Cards)
    cardTouchGroup->AddTouchObject(card->AddButtonCollider(false), card->Object(), "Hold");
}

// Holding cards 0 and 3 answers {1, 2, 4}; holding all five answers an empty list. The isHold
// flags stay as they are, because coHoldCards still reads them.
std::vector<int> VPPlayer::TakeDiscards() {
  cardTouchGroup->ClearGroup();
  std::vector<int> discards;
  for (int i = 0; i < CARDS_IN_HAND; ++i) {
    Cards[i]->DestroyButtonCollider();
    if (!Cards[i]->isHold) discards.push_back(i);
  }
  return discards;
}

// Works in two passes: the first turns the cards that aren't held face down, the second shows the
// drawn hand from the left. With two cards held at normal speed that is 3 * 0.1 + 5 * 0.1 + 0.02 =
// 0.82 seconds, since held cards cost no wait in the first pass.
FrameTask VPPlayer::coHoldCards(Hand drawn) {
  const Ref<VPSpeedController> speed = subView->speedController;
  for (const Ref<PokerPlayingCard>& card : Cards) {
    card->HideHoldButton();
    if (card->isHold) continue;
    card->EnableCardFront(false);
    co_await GameSeconds(speed->IntervalBetweenCardsMain());
  }
  for (int i = 0; i < CARDS_IN_HAND; ++i) {
    if (Cards[i]->isHold) {
      // A held card has stayed face up, so it neither unfolds nor sounds again.
      ShowCard(drawn, i);
    } else {
      TurnUp(drawn, i);
    }
    co_await GameSeconds(speed->IntervalBetweenCardsMain());
  }
  co_await GameSeconds(speed->IntervalBetweenHands());
  BlackjackEventManager::OnPokerHandHeld(std::make_shared<const Hand>(drawn));
}

void VPHand::Init(Ref<VideoPokerSubView> page, float cardScale, float cardXOffset, int handCount,
                  Ref<SceneObject> winFrameTemplate) {
  CreateCards(page, handCount);
  PlaceCards(cardScale, cardXOffset);
  for (const Ref<PokerPlayingCard>& card : Cards) card->DestroyHoldButtons();
  winFrame = Copy(winFrameTemplate, {.parent = Object(), .position = Vector3(0, 0, -5)});
  // Four steps between the cards plus one card's width, with 3% to spare, and 13% in height. At
  // scale 0.5 and offset 71 that is (65 + 284) * 1.03, about 359 wide, and about 98 high.
  winFrame->Get<Sprite>()->size = {(cardScale * 130 + cardXOffset * 4) * 1.03f, cardScale * 174 * 1.13f};
  winFrame->SetActive(false);
}

// Hides the frame too, or the last win would still be marked in the next round.
void VPHand::ClearCards() {
  VPHandBase::ClearCards();
  winFrame->SetActive(false);
}

void VPHand::DealCards(const Hand& hand) {
  for (int i = 0; i < CARDS_IN_HAND; ++i) Cards[i]->ApplyValue(hand.cards[i]);
}

FrameTask VPHand::coHoldCards(Hand drawn) {
  const Ref<VPSpeedController> speed = subView->speedController;
  for (int i = 0; i < CARDS_IN_HAND; ++i) {
    ShowCard(drawn, i);
    // At the fast speed the interval is 0 and nothing is awaited, so the loop runs through without
    // a break.
    if (speed->IntervalBetweenCards() > 0) co_await GameSeconds(speed->IntervalBetweenCards());
  }
  subView->PlaySound(drawn.winType == HandWinType::None ? "hand" : "hand_won");
  // The check is needed because a hand without a win has no description, and looking one up
  // throws.
  if (drawn.winType != HandWinType::None) EnableWinFrame(drawn.winType);
  co_await GameSeconds(speed->IntervalBetweenHands());
  BlackjackEventManager::OnPokerHandHeld(std::make_shared<const Hand>(drawn));
}

void VPHand::EnableWinFrame(HandWinType winType) {
  winFrame->Get<Sprite>()->color = PokerHandDescription::Of(winType).color;
  winFrame->SetActive(true);
  // Scales the whole hand, so its cards and frame bounce together.
  InSequence({ScaleTo(Object(), BOUNCE_SCALE, BOUNCE_SECONDS),
              ScaleTo(Object(), 1, BOUNCE_SECONDS).After(BOUNCE_REST_SECONDS)});
}

}  // namespace Velmora
