#pragma once
#include <cstdint>

#include "engine/value/NamedEnum.h"
#include "game/table/hands/CardList.h"

namespace Velmora {

class BlackjackSubView;
enum class VoiceLine;

/// A place of the table that holds cards: the dealer's or a seat. They lie at its child "Cards".
class BlackjackHand : public Component {
 public:
  NAMED_MEMBER_ENUM(PlayerAnchor, LEFT, MIDDLE, RIGHT);
  static void Describe(ClassTable& table);

  /// Before anything else; makes the two card lists.
  void InitializeCardLists(Ref<BlackjackSubView> page);

  Ref<BlackjackSubView> table;
  PlayerAnchor anchor = PlayerAnchor::MIDDLE;
  /// The second one gets a card when the hand is split.
  Ref<CardList> cardListController, cardListControllerSplit;
  /// The main bet, in chips; the dealer has none.
  std::int64_t betAmount = 0;

  // The swing
  /// It is being played.
  bool isCurrentActive = false;
  /// Its turn has come in this swing.
  bool hasBeenActivated = false;
  bool isEnded = false;
  bool isSplit = false;
  /// Play has gone on from the first hand of the split to the second.
  bool hasSwappedDuringSplit = false;
  bool isBlackjack = false;

  virtual bool IsDealer() const { return false; }
  bool IsCurrentHandTheSplitHand() const { return isSplit && hasSwappedDuringSplit; }
  Ref<CardList> Cards(bool split) const { return split ? cardListControllerSplit : cardListController; }
  Ref<CardList> CurrentCards() const { return Cards(IsCurrentHandTheSplitHand()); }
  /// Those of both lists; the hand that waits comes first.
  std::vector<Ref<BlackjackPlayingCard>> AllCards() const;
  /// None without a bet.
  Ref<HandMarker> GetActionHandMarker() const;
  void CheckBlackjack();
  /// Tells from the cards whether it is split, and which hand is played.
  void ProcessSplitStateOnRecovery();
  void ResortLayersForAllCards();
  void RecoverHardTexts();
  /// The first hand's marker steps aside, or back.
  FrameTask MoveHandMarker(bool moveBack);

  // Where the cards go, in the world. Of a split, the hand that is played is the lower one.
  Vector3 GetInactivePositionSplitTop() const;
  Vector3 GetInactivePositionBottom() const;
  Vector3 GetActivePosition() const;
  Vector3 GetActivePositionSplitTop() const;
  Vector3 GetActivePositionBottom() const;

  // Play
  /// Sends a card on its way, also `FACE_DOWN`; it arrives after `DEAL_ANIMATE_INTERVAL`.
  void DrawCard(int number, bool forSplit = false);
  /// To be awaited: the last of them has arrived, and is counted.
  TaskHandle UntilDealt() const { return dealing; }
  /// A card for the hand that is played, and what follows from it.
  FrameTask coHit(int number, bool forDoubleDown = false);
  /// Its turn has come; nothing happens when it has had it already.
  FrameTask coSetStatusActive();
  FrameTask coAnimateCardsToActivePosition();
  /// Lays the cards of both lists back on the felt, and takes the camera back with them.
  void AnimateCardsToInactivePosition();
  /// Forgets the swing and sweeps the cards away.
  virtual FrameTask coClear(bool shouldClearChips);

  /// Nothing is said while a swing is replayed.
  FrameTask coSay(VoiceLine line);

  void OnDestroy() override;

 protected:
  virtual FrameTask coPlayDoubleSound();
  virtual FrameTask coHandlePostHitActions(Ref<CardList> listToHit);

 private:
  Vector3 CardPlace() const { return cardListController->Object()->WorldPosition(); }

  TaskHandle dealing;
};

}  // namespace Velmora
