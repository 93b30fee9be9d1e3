#pragma once
#include <string>
#include <vector>

#include "game/table/cards/BlackjackPlayingCard.h"
#include "game/table/hands/HandMarker.h"

namespace Velmora {

class BlackjackHand;
class BlackjackSubView;

/// The cards of one hand with their marker. They lie on the felt in a small fan, or, while the hand is
/// played, hover over it in a larger row.
class CardList : public Component {
 public:
  static void Describe(ClassTable& table);
  void Initialize(Ref<BlackjackHand> owner);

  /// In the order in which they came.
  std::vector<Ref<BlackjackPlayingCard>> cardList;
  Ref<HandMarker> marker;
  /// As last counted; clearing leaves them.
  HandValue value;
  bool hasAPair = false;
  /// It can take no more cards.
  bool isEnded = false;

  int Count() const { return int(cardList.size()); }
  std::optional<int> GetCardIndex(Ref<BlackjackPlayingCard> card) const;
  /// What the first card counts, and the first two; an ace as 11. 0 when they aren't there.
  int GetFirstHardValue() const;
  int GetInitialHardValue() const;
  void UpdateHandMarkerText(bool shouldForceHardValue);

  // Cards come and go
  /// Onto the felt; also `FACE_DOWN`.
  FrameTask coDrawCard(int number);
  /// To the end of the row that is played.
  FrameTask coHit(int number, bool forDoubleDown);
  /// The same way for a card that doesn't join the hand.
  FrameTask coHitCollectible(Ref<BlackjackPlayingCard> card);
  /// Turns the second card over.
  FrameTask coRevealCard(int number);
  /// Sweeps them to the discard pile.
  void Clear();

  // Layouts; each takes `HAND_ANIMATE_INTERVAL`
  /// From card to card in the row that is played.
  float ActiveDistance() const { return cardList.size() < 6 ? 60 : 50; }
  void AnimateCardsToInactivePosition() { AnimateCardsToInactivePosition(Object()->WorldPosition()); }
  void AnimateCardsToInactivePosition(Vector3 position);
  void AnimateCardListToActivePos(Vector3 position, bool shouldPlaySound);

  // A split; each takes twice as long
  FrameTask coAcquireCardOnSplit(Ref<BlackjackPlayingCard> card);
  /// Lets go of the second card.
  FrameTask coGiveOutCardOnSplit();
  FrameTask SplitSwapToTop();
  FrameTask SplitSwapToBottom();

  // Results. Banners run on by themselves; what is waited for is the dealer's word.
  FrameTask coSetWin(bool playVoiceOver, bool forDoubleDown);
  FrameTask coSetLose(bool playVoiceOver, int dealerHandValue);
  FrameTask coSetPush(Color pushColor = HandMarker::COLOR_CARD_COUNT_PUSH, std::string bannerName = "Push");
  FrameTask coSetBlackjack();
  void SetBust();
  /// The sign of the table's next bonus game, as soon as there is one.
  FrameTask coShowBonusIcon();

 private:
  using Pose = BlackjackPlayingCard::Pose;

  void CalculateCurrentValue();
  Ref<BlackjackPlayingCard> TakeFromShoe(int number, int sortIndex);
  FrameTask coPlayCardAnimation(Ref<BlackjackPlayingCard> card, Pose pose, float seconds);
  FrameTask coHitTo(Ref<BlackjackPlayingCard> card, Pose pose);
  float HitSeconds() const;
  Vector3 InactiveScale() const;
  Pose OnFelt(Vector3 firstPlace, int index) const;
  Pose InRow(Vector3 position, int index) const;
  void UpdateHandMarkerPos(const Pose& lastCard, float seconds);
  FrameTask coPartFromOtherHand(float way, Vector3 place);
  FrameTask coSwap(float way, Vector3 place);
  void ShowResult(Color color, std::string bannerName);
  FrameTask coPlayValueSound(bool isHit);

  Ref<BlackjackSubView> table;
  Ref<BlackjackHand> player;
  /// Where the first card of the row is, or is going; none on the felt.
  std::optional<Vector3> rowStart;
  /// Of the card on whose corner the marker stands.
  Pose markedCard;
};

}  // namespace Velmora
