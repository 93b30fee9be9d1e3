#pragma once
#include "game/collectibles/CardDeckManager.h"
#include "game/table/cards/BlackjackPlayingCard.h"

namespace Velmora {

class BlackjackSubView;

/// Where the table's cards come from and where they end: the room's skin, the shoe and the discard pile.
class BJCardAnimationController : public Component {
 public:
  static constexpr Vector3 CARD_SHOE_SCALE{1, 1.1f, 1};
  static constexpr Vector3 CARD_DISCARDPILE_SCALE{1.12f, 1.25f, 1};
  static void Describe(ClassTable& table);
  void Init(Ref<BlackjackSubView> page) { table = page; }

  /// Answers whether cards can be made from now on.
  Task<bool> coLoadCards();
  /// In the room's skin; without a face for 0 and `FACE_DOWN`. None when the skin is missing.
  template <class Card = BlackjackPlayingCard>
  Ref<BlackjackPlayingCard> NewCard(int number) {
    const Ref<Card> card = CardDeckManager::GetInstance()->GetCompletedCardInstance<Card>();
    if (card && number != 0) card->ApplyValue(number);
    return card;
  }

  FrameTask coRevealCard(Ref<BlackjackPlayingCard> card, int cardIndex, int number);
  /// To the discard pile.
  FrameTask coClearCard(Ref<BlackjackPlayingCard> card, bool shouldDestroyCard);

 private:
  bool LayTopCard(Ref<SceneObject> pile, Vector3 scale);

  Ref<BlackjackSubView> table;
};

}  // namespace Velmora
