#pragma once
#include <array>

#include "game/videopoker/PokerPlayingCard.h"
#include "game/videopoker/VideoPokerSubView.h"

namespace Velmora {

class MultiTouchGroup;

/// Five cards in a row. They are made once, and only change their faces.
class VPHandBase : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  /// From the left.
  std::array<Ref<PokerPlayingCard>, VideoPoker::CARDS_IN_HAND> Cards;
  /// Face down.
  virtual void ClearCards();

 protected:
  void CreateCards(Ref<VideoPokerSubView> page, int handCount);
  /// The middle one stands `y` above the hand.
  void PlaceCards(float scale, float xOffset, float y = 0);
  void ShowCard(const VideoPoker::Hand& hand, int index);

  Ref<VideoPokerSubView> subView;
};

/// The main hand, whose cards the player holds.
class VPPlayer : public VPHandBase {
 public:
  static void Describe(ClassTable& table) { VPHandBase::Describe(table); }
  void Init(Ref<VideoPokerSubView> page);

  FrameTask coDealCards(VideoPoker::Hand hand);
  /// From now on a tap holds a card.
  void AddButtonCollider();
  /// No tap counts any more. Answers the places of the cards that aren't held.
  std::vector<int> TakeDiscards();
  FrameTask coHoldCards(VideoPoker::Hand drawn);

 private:
  void OnCountChanged(int handCount);
  void TurnUp(const VideoPoker::Hand& hand, int index);

  Ref<MultiTouchGroup> cardTouchGroup;
};

/// A hand of a grid: it shows what the main hand holds, and draws cards of its own.
class VPHand : public VPHandBase {
 public:
  static void Describe(ClassTable& table) { VPHandBase::Describe(table); }
  void Init(Ref<VideoPokerSubView> page, float cardScale, float cardXOffset, int handCount,
            Ref<SceneObject> winFrameTemplate);

  void ClearCards() override;
  /// They stay face down.
  void DealCards(const VideoPoker::Hand& hand);
  FrameTask coHoldCards(VideoPoker::Hand drawn);

 private:
  void EnableWinFrame(HandWinType winType);

  Ref<SceneObject> winFrame;
};

}  // namespace Velmora
