#pragma once
#include "game/videopoker/VideoPokerSubView.h"

namespace Velmora {

/// The pace that the speed button has chosen, in seconds. Each visit begins at the normal one.
class VPSpeedController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Init(Ref<VideoPokerSubView> page);

  float IntervalBetweenCardsMain() const;
  /// Of a hand in a grid; at 0 they all come in one frame.
  float IntervalBetweenCards() const;
  float IntervalBetweenHands() const;

 private:
  void ChangeSpeed();

  Ref<VideoPokerSubView> subView;
  VideoPoker::PlaySpeed playSpeed = VideoPoker::PlaySpeed::Normal;
};

}  // namespace Velmora
