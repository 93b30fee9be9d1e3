/*
 * Takes a card from the room's skin to the shoe and, at the end, to the discard pile.
 * `coLoadCards` preloads the templates first, because the cards that lie on top of both piles are
 * made from them. Reveals and clears then animate cards that others hand in, timed by the table's
 * intervals.
 */
#include "game/table/controllers/BJCardAnimationController.h"

#include "engine/scene/ClassTable.h"
#include "game/player/BlackjackGameManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/cards/TableSounds.h"

namespace Velmora {

void BJCardAnimationController::Describe(ClassTable& table) { Component::Describe(table); }

Task<bool> BJCardAnimationController::coLoadCards() {
  const Ref<BlackjackGameManager> game = BlackjackGameManager::GetInstance();
  co_await CardDeckManager::GetInstance()->PreloadCardTemplates(game->gameID, game->roomName);
  // Without a card for the shoe the discard pile isn't tried, and the answer is false.
  co_return LayTopCard(table->shoe, CARD_SHOE_SCALE) &&
      LayTopCard(table->discardPile, CARD_DISCARDPILE_SCALE);
}

bool BJCardAnimationController::LayTopCard(Ref<SceneObject> pile, Vector3 scale) {
  const Ref<BlackjackPlayingCard> card = NewCard(0);
  if (!card) return false;
  Destroy(card->Front());
  Destroy(card->Shadow());
  card->AttachToParent(pile, scale, true);
  return true;
}

// With `number` 0 the card keeps the value it has. It has to land before it turns, and shadow and
// flip share one duration so that they end together.
FrameTask BJCardAnimationController::coRevealCard(Ref<BlackjackPlayingCard> card, int cardIndex, int number) {
  if (number != 0) card->ApplyValue(number);
  card->SortSpriteLayers(cardIndex);
  co_await card->UntilLanded();
  PlayTableSound("single_card_flip");
  const float seconds = table->DEALER_REVEAL_ANIMATE_INTERVAL();
  card->DropShadow(true, true, seconds);
  co_await card->Flip(seconds, true, true);
}

FrameTask BJCardAnimationController::coClearCard(Ref<BlackjackPlayingCard> card, bool shouldDestroyCard) {
  if (!card) co_return;
  const Ref<SceneObject> pile = table->discardPile;
  card->Object()->SetParent(pile);
  co_await card->coFly({.position = pile->WorldPosition(),
                        .turn = ShortAngle(pile->WorldAngles().z),
                        .scale = CARD_DISCARDPILE_SCALE,
                        .faceUp = false},
                       table->DEAL_ANIMATE_INTERVAL());
  // The card can be gone by the end of its flight, so it is tested again before it is destroyed.
  if (card && shouldDestroyCard) Destroy(card->Object());
}

}  // namespace Velmora
