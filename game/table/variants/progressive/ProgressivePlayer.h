#pragma once
#include <array>

#include "game/table/hands/BlackjackPlayer.h"

namespace Velmora {

/// A seat of the progressive table: its side bet can win the jackpot.
class ProgressivePlayer : public BlackjackPlayer {
 public:
  static void Describe(ClassTable& table) { BlackjackPlayer::Describe(table); }

  /// The template of what adorns the count of a hand of 21; none in rooms that have no such thing.
  Ref<SceneObject> markerTemplate;

  TrackingBlackjack SideBetEvent() const override;
  FrameTask coResolveSideBet(PlayPhase reached) override;
  FrameTask coClear(bool shouldClearChips) override;

 protected:
  std::string WaitingForSideBetEffectName() const override;
  FrameTask coPaySideBet(JackpotHandPayout payout) override;

 private:
  void ShowMarkers();
  FrameTask coCelebrate(std::int64_t chips);
  FrameTask coCelebrateOnceSeated(std::int64_t chips);

  /// Of the first hand and the split one.
  std::array<Ref<SceneObject>, 2> progressiveMarkers;
};

}  // namespace Velmora
