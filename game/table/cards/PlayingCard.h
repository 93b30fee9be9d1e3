#pragma once
#include <string_view>

#include "engine/motion/Tween.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

namespace Blackjack {
struct Card;
}

// Cards go by numbers from 1 to 52: ace to king of hearts, then of spades, diamonds and clubs.
/// Stands for a card that is dealt before its face is known.
constexpr int FACE_DOWN = -1;
int GetValueFromCard(const Blackjack::Card& card);

/// What the cards of all games have in common: a front that shows one of 52 faces, a back and a shadow. Each
/// side is drawn only towards its own viewer, so that turning a card is all it takes to show the other.
class PlayingCard : public Component {
 public:
  static constexpr float CARD_WIDTH = 135, CARD_HEIGHT = 178;
  /// Higher than wide by what the slanted view of a table takes away.
  static constexpr Vector3 CARD_ACTIVE_SCALE{2.4f, 2.88f, 1};
  static constexpr Vector3 PLAYER_CARD_INACTIVE_SCALE{1.6f, 1.6f, 1};
  static constexpr Vector3 DEALER_CARD_INACTIVE_SCALE{1.8f, 2.16f, 1};
  static Vector3 InactiveScale(bool dealer) {
    return dealer ? DEALER_CARD_INACTIVE_SCALE : PLAYER_CARD_INACTIVE_SCALE;
  }
  static void Describe(ClassTable& table);

  /// From 1, the ace, to 13, the king; 0 as long as it has no face.
  int Rank() const { return rank; }
  bool IsAce() const { return rank == 1; }
  /// "hearts", "spades", "diamonds" or "clubs".
  std::string_view SuitName() const;
  /// "jack", "queen", "king", or empty.
  std::string_view FaceName() const;

  // Looked up each time, because a change of skin replaces them.
  Ref<SceneObject> Faces() const { return Object()->Find("Faces"); }
  Ref<SceneObject> Front() const { return Object()->Find("Faces/Front"); }
  Ref<SceneObject> Back() const { return Object()->Find("Faces/Back"); }
  Ref<SceneObject> Shadow() const { return Object()->Find("Shadow"); }

  void AddBackFace(Ref<SceneObject> backInst);
  /// The skin's court figures: a child for each suit, with "jack", "queen" and "king".
  void AddRoyals(Ref<SceneObject> royalsTemplate);
  void ShowFace(int number);
  void EnableShadow(bool enable);
  /// Fades the large suit and the court figure in, or hides them.
  void EnableLargeSuitSymbol(bool enable);
  /// Puts it over the cards with a lower index. The last digit of its sprites' orders stays.
  void SortSpriteLayers(int cardIndex);

  void AttachToParent(Ref<SceneObject> parent, Vector3 scale, bool faceDown);
  bool IsFaceDown() const { return Object()->Forward().z < 0; }
  FrameTask Flip(float interval, bool clockwise, bool raiseDuringFlip);

 private:
  int rank = 0, suit = 0;
};

}  // namespace Velmora
