#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class Renderer;
class RichText;
struct SoundClip;

/// What lies in a gift box.
class GiftBoxReward : public Component {
 public:
  static void Describe(ClassTable& table);

  std::shared_ptr<SoundClip> DooberSound, RewardPassiveSound;
  Ref<RichText> RewardText;
  bool ShouldMoveRewardToCenterWhenShowing = false;
  float PostMoveScale = 1, RewardFlyTime = 1;
  std::int64_t GiftAmount = 0;

  /// As what the player might have had: it shows for a while, and shrinks away.
  FrameTask coReveal(float revealScale, float holdTime);
  /// As what he has won. With the doober it is paid, too.
  FrameTask coShowReward(float revealHoldTime, bool includeDoober);

 protected:
  virtual FrameTask coDooberReward();

 private:
  void ShowAmount();
};

/// Its stacks fade when it is paid.
class DailyBonusChipReward : public GiftBoxReward {
 public:
  static void Describe(ClassTable& table);
  std::vector<Ref<Renderer>> ChipStackRenderers;

 protected:
  FrameTask coDooberReward() override;
};

/// Its stacks fly to the chip meter, each with its share.
class HourlyBonusChipReward : public GiftBoxReward {
 public:
  static void Describe(ClassTable& table);
  std::vector<Ref<SceneObject>> ChipStack;

 protected:
  FrameTask coDooberReward() override;
};

}  // namespace Velmora
