#pragma once
#include "engine/tasks/Event.h"
#include "game/net/models/games/VideoPoker.h"
#include "game/table/cards/PlayingCard.h"

namespace Velmora {

class BoxCollider;

/// A card of video poker. It stays in its place and never turns: it shows its front or its back.
class PokerPlayingCard : public PlayingCard {
 public:
  static void Describe(ClassTable& table);

  /// Whichever side shows.
  virtual void ApplyValue(const VideoPoker::Card& card);
  void EnableCardFront(bool enable);
  void SwitchCardFrond() { EnableCardFront(!ShowsFront()); }
  bool ShowsFront() const { return Front()->IsActive(); }
  void AddBackFace(Ref<SceneObject> backInst);
  /// It glows from now on.
  void SetWin() { Faces()->Find("Glow")->SetActive(true); }
  /// Never for one that can't be touched.
  bool IsMouseOverCard() const;

  // In the main hand, where its badge tells whether it is held
  /// What a finger hits; the button answers it with `Hold`. Shows the badge.
  Ref<BoxCollider> AddButtonCollider(bool withScalingButton);
  void DestroyButtonCollider();
  /// And the shadow: a card of a grid needs neither.
  void DestroyHoldButtons();
  /// It begins unheld.
  void ShowHoldButton();
  void HideHoldButton();
  /// Or lets go of it again.
  void Hold();
  bool isHold = false;
  Event<> HoldChanged;

 private:
  Ref<SceneObject> Badge(bool held) const { return Faces()->Find(held ? "Hold" : "Unhold"); }
};

/// For the grids of many hands: each face is one picture.
class PokerPlayingCardSmall : public PokerPlayingCard {
 public:
  static void Describe(ClassTable& table) { PokerPlayingCard::Describe(table); }
  void ApplyValue(const VideoPoker::Card& card) override;
};

/// Makes video poker's cards, in the size that their number of hands allows.
class VPCardFactory : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  FrameTask coInit();
  /// Face down, for one of so many hands. Throws when its art is missing.
  Ref<PokerPlayingCard> CreateCard(int handCount) const;
  /// Nothing but a back, for a pile.
  Ref<PokerPlayingCard> CreateCardForDeck() const;
};

}  // namespace Velmora
