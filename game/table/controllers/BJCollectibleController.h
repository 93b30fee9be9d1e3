#pragma once
#include <optional>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/CountedLock.h"
#include "engine/tasks/FrameTask.h"
#include "game/net/models/Collectibles.h"

namespace Velmora {

class BlackjackPlayingCard;
class BlackjackSubView;
struct PlayerHand;

/// The collectible card of a swing: it is presented when its hand gets it, lies beside that seat, and is won
/// or lost as the server says. The seats call at each such moment; without a card nothing happens.
class BJCollectibleController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Init(Ref<BlackjackSubView> page) { table = page; }

  /// The last one that was dealt: what it is, its whole id, and the end of that.
  std::optional<CollectionItem> collectionItemModel;
  std::string lastCollectibleID, collectibleID;

  /// A lost card waits on the discard pile for the game in which it can be won back.
  bool IsReservedForBonus() const { return collectibleCard && isReserved; }
  /// None unless one does.
  Ref<BlackjackPlayingCard> ReservedCard() const { return isReserved ? collectibleCard : nullptr; }
  bool HasCard() const { return bool(collectibleCard); }

  /// Before the seat's second card.
  FrameTask coDrawCollectible(int seatIndex) { return coDraw(seatIndex, false); }
  /// Before another card for the hand in play.
  FrameTask coDrawCollectibleInMiddle();
  /// The seat's first hand is decided.
  FrameTask coResolveCollectible(int seatIndex);
  /// Acknowledges it, celebrates it, and sends it to the meter.
  FrameTask coWinCollectible(bool fromBonus);
  /// Forced, it isn't kept for a bonus game.
  FrameTask coLoseCollectible(bool forceClear);
  /// For a new swing.
  void ClearCollectible();

  /// Of a swing that the player had left: the card that is still played for.
  FrameTask coRecoverCollectible();
  /// Those that he has won without seeing it.
  void QueueRecoveryDialog() const;

 private:
  struct Holder {
    int seatIndex;
    const PlayerHand* hand;
  };
  /// In the last answer.
  std::optional<Holder> FindHolder() const;
  bool IsBonusOffered() const;
  /// Answers whether there is a card now; it lies in the shoe.
  Task<bool> coLoadCollectibleCard(std::string id);
  FrameTask coDraw(int seatIndex, bool inMiddle);
  FrameTask coPresentCollectible(int seatIndex);
  void LayAt(int seatIndex, float seconds);
  FrameTask coPlayCollectibleLossEffect();

  // BJCollectibleControllerWin.cpp
  void LiftOnto(Ref<SceneObject> stage, Ref<SceneObject> card, float seconds) const;
  FrameTask coShine(Ref<SceneObject> stage);
  Task<Ref<SceneObject>> coSlideTextIn(std::string path, std::string text, Vector3 from,
                                       Ref<SceneObject> stage);
  FrameTask coShowSet(Ref<SceneObject> stage);
  FrameTask coFanOut(Ref<SceneObject> card, int index);

  Ref<BlackjackSubView> table;
  Ref<BlackjackPlayingCard> collectibleCard;
  /// None once it is won or lost.
  std::optional<int> seatWithCard;
  bool hasPresentedCollectible = false, isReserved = false;
  LockCount winning;
};

}  // namespace Velmora
