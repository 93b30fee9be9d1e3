#pragma once
#include <optional>

#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// A card of the hi-lo game, face down at first. Its values run from 1, the two, to 13, the ace; it stays
/// blank for any other.
class CardController : public Component {
 public:
  static constexpr int PLACES = 6, VALUES = 13;
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Its place in the row decides which suit each value has.
  void init(int index);
  /// Face up at once.
  void setCard(int value);
  /// Turns and turns, showing any faces, until it is told its own.
  void spinCard();
  FrameTask FinalizeSpin(int value, bool success);
  FrameTask coBurn();

  /// None while it lies face down, or spins.
  std::optional<int> Value() const { return cardValue; }

 private:
  /// In quarter turns: 1 shows the front, 3 the back.
  float CardFlip() const { return cardFlip; }
  void SetCardFlip(float flip);
  void setFront(int value, char suit);
  FrameTask CardSpinning();

  int cardIndex = 0;
  std::optional<int> cardValue;
  float cardFlip = 0;
  Ref<SceneObject> cardBack, cardFront;
  TaskHandle spinning;
  Tween spinTween;
};

}  // namespace Velmora
