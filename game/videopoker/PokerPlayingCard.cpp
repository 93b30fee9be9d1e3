/*
 * Gives a video poker card its face, its side and its hold badge, and makes such cards.
 * VPCardFactory picks the full or the small kind by the number of hands and hands it out face
 * down; coInit has to load the templates first. A touch reaches Hold through the button that
 * AddButtonCollider adds, and Hold turns `isHold` over, swaps the badges and raises HoldChanged.
 */
#include "game/videopoker/PokerPlayingCard.h"

#include <stdexcept>

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/collectibles/CardDeckManager.h"
#include "game/ui/RaycastManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr int RANKS = 13, MOST_HANDS_OF_FULL_CARDS = 5;
constexpr float BADGE_SECONDS = 0.3f;
/// From its upper edge to the badge's lower one.
constexpr Vector3 TOUCH_CENTER{0, -13, 0}, TOUCH_SIZE{136, 206, 1};
constexpr const char* SUIT_WORDS[] = {"Heart", "Spade", "Diamond", "Club"};

}  // namespace

void PokerPlayingCard::Describe(ClassTable& table) {
  PlayingCard::Describe(table);
  // The button calls this operation by its name, "Hold", so the two must be renamed together.
  table.Operations<&PokerPlayingCard::Hold>();
}

void PokerPlayingCard::ApplyValue(const VideoPoker::Card& card) {
  const bool showedFront = ShowsFront();
  // Faces are numbered suit after suit, with the ace as 1: the ace of diamonds, suit 2, is 1 + 13
  // * 2 = 27.
  ShowFace((card.rank == VideoPoker::Rank::Ace ? 1 : int(card.rank)) + RANKS * int(card.suit));
  // Puts back the side that showed before, so a new value doesn't reveal a card that lies face
  // down.
  EnableCardFront(showedFront);
}

void PokerPlayingCard::EnableCardFront(bool enable) {
  Front()->SetActive(enable);
  Back()->SetActive(!enable);
}

void PokerPlayingCard::AddBackFace(Ref<SceneObject> backInst) {
  PlayingCard::AddBackFace(backInst);
  Back()->SetLocalAngles({});
}

bool PokerPlayingCard::IsMouseOverCard() const {
  const Ref<BoxCollider> collider = Object()->Get<BoxCollider>();
  // Without a collider the answer is no, and the raycast isn't asked.
  return collider && RaycastManager::GetInstance()->Raycast(collider, The<Touches>().Primary().position);
}

Ref<BoxCollider> PokerPlayingCard::AddButtonCollider(bool withScalingButton) {
  const Ref<BoxCollider> collider = Object()->GetOrAdd<BoxCollider>();
  collider->center = TOUCH_CENTER;
  collider->size = TOUCH_SIZE;
  if (withScalingButton) {
    const Ref<ScalingButton> button = Object()->GetOrAdd<ScalingButton>();
    button->targetObject = Object();
    button->messageName = "Hold";
  }
  ShowHoldButton();
  return collider;
}

void PokerPlayingCard::DestroyButtonCollider() {
  Destroy(Object()->Get<ScalingButton>());
  Destroy(Object()->Get<BoxCollider>());
}

void PokerPlayingCard::DestroyHoldButtons() {
  // Hold, ShowHoldButton and HideHoldButton reach for these badges unchecked, so they are not for
  // a card that has been through here.
  for (const Ref<SceneObject>& part : {Badge(false), Badge(true), Shadow()}) Destroy(part);
}

void PokerPlayingCard::ShowHoldButton() {
  isHold = false;
  Badge(false)->SetActive(true);
  Badge(false)->SetLocalScale(0);
  ScaleTo(Badge(false), 1, BADGE_SECONDS, Ease::BackOut);
}

void PokerPlayingCard::HideHoldButton() {
  for (const bool held : {false, true}) Badge(held)->SetActive(false);
}

void PokerPlayingCard::Hold() {
  isHold = !isHold;
  for (const bool held : {false, true}) Badge(held)->SetActive(held == isHold);
  // Raised last, so that listeners read the new `isHold`.
  HoldChanged.Raise();
}

void PokerPlayingCardSmall::ApplyValue(const VideoPoker::Card& card) {
  // The picture is found by name, rank first, then "_Heart" or another suit word; which side shows
  // isn't touched.
  Front()->Get<Sprite>()->sprite = NameOf(card.rank) + '_' + SUIT_WORDS[int(card.suit)];
}

FrameTask VPCardFactory::coInit() {
  return CardDeckManager::GetInstance()->PreloadPokerCardTemplates("jacksbetter");
}

Ref<PokerPlayingCard> VPCardFactory::CreateCard(int handCount) const {
  const Ref<CardDeckManager> deck = CardDeckManager::GetInstance();
  Ref<PokerPlayingCard> card;
  // Five hands still get full cards; six are the first to get small ones.
  if (handCount > MOST_HANDS_OF_FULL_CARDS) {
    card = deck->GetCompletedPokerCardInstance<PokerPlayingCardSmall>(true);
  } else {
    card = deck->GetCompletedPokerCardInstance<PokerPlayingCard>(false);
  }
  if (!card) throw std::runtime_error("Video poker can't be played without cards");
  card->EnableCardFront(false);
  return card;
}

Ref<PokerPlayingCard> VPCardFactory::CreateCardForDeck() const {
  // Asking for one hand yields the full size. With its front gone the card can't take ApplyValue
  // or EnableCardFront any more.
  const Ref<PokerPlayingCard> card = CreateCard(1);
  Destroy(card->Front());
  Destroy(card->Shadow());
  return card;
}

}  // namespace Velmora
