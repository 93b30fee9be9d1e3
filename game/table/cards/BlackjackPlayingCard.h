#pragma once
#include <algorithm>

#include "game/table/cards/PlayingCard.h"

namespace Velmora {

/// A card of the blackjack tables: what it counts, and how it gets from one place of the table to another.
class BlackjackPlayingCard : public PlayingCard {
 public:
  static void Describe(ClassTable& table);

  /// How a card lies on the table or hovers over it.
  struct Pose {
    /// In the world.
    Vector3 position;
    /// Degrees against the clock, as seen from above.
    float turn = 0;
    Vector3 scale = Vector3::One();
    bool faceUp = true;
    /// Its shadow falls farther away.
    bool lifted = false;

    Vector3 UpperRightCorner() const;
  };

  /// An ace counts 1, a card without a face 0.
  int Value() const { return std::min(Rank(), 10); }
  /// The same with an ace as 11.
  int HighValue() const { return IsAce() ? 11 : Value(); }
  /// Shows the face of that number and answers its value. `FACE_DOWN` changes nothing.
  int ApplyValue(int number);

  void Place(const Pose& pose);
  /// The shortest way; it turns over when the pose shows its other side.
  void Glide(const Pose& pose, float seconds);
  /// The same through the air, spinning so many times more.
  FrameTask coFly(Pose pose, float seconds, int spins = 0);
  /// To be awaited.
  Tween UntilLanded() const { return way; }
  /// Its shadow as for a card that shows that side, and lies or hovers.
  void DropShadow(bool faceUp, bool lifted, float seconds);

 private:
  void Travel(const Pose& pose, float seconds, int spins);

  Tween way;
};

}  // namespace Velmora
