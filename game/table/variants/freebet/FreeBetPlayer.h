#pragma once
#include "game/table/hands/BlackjackPlayer.h"

namespace Velmora {

/// A seat of the free-bet table. Its cards tell which moves are free, so it knows that after a recovery, too.
class FreeBetPlayer : public BlackjackPlayer {
 public:
  static void Describe(ClassTable& table) { BlackjackPlayer::Describe(table); }

  /// The template of what stands for a bet that the house has made.
  Ref<SceneObject> freebetChip;

  /// Any pair but tens.
  bool ShouldEnableFreeSplit() const;
  /// The hand's first two cards make a hard 9, 10 or 11.
  bool ShouldEnableFreeDouble(bool split) const;
  /// For the hand in play.
  bool IsFree(GameActions move) const;

  std::int64_t GetTotalBetAmount(bool split) const override;

 protected:
  void ShowDoubledBet(bool split) override;
  void ShowSplitBet() override;
  FrameTask coPlayDoubleSound() override;
  FrameTask coPlaySplitSound() override;
  bool IsDoubledWinPraised() const override { return false; }
  FrameTask coPayWin(std::int64_t amount, bool split) override;
};

}  // namespace Velmora
