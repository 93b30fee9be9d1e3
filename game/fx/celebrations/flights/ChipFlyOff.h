#pragma once
#include "engine/tasks/FrameTask.h"
#include "game/fx/celebrations/flights/MeterClaim.h"

namespace Velmora {

class RichText;

/// The share of an amount that one of `count` chips carries, numbered from 0; the last takes the rest.
std::int64_t ShareOfChip(std::int64_t amount, std::size_t index, std::size_t count);

/// Lets its object shrink into the chip meter, which gains its amount then; also when it doesn't get there.
class ChipStackFly : public Component {
 public:
  static constexpr float FLY_TIME = 0.3f;
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// With an amount of 0 the meter rolls to the balance. A delay below 0 is none.
  static void Launch(Ref<SceneObject> chip, float delay, std::int64_t amount = 0);

 private:
  FrameTask coFly(float delay, MeterClaim claim);
};

/// A pop-up with an amount, whose chips fly to the meter one after the other.
class ChipFlyOffController : public Component {
 public:
  static void Describe(ClassTable& table);

  /// In the order in which they fly.
  std::optional<std::vector<Ref<SceneObject>>> ChipStack;
  Ref<RichText> RewardText, AltRewardText;
  float ChipFlyInterval = 0.15f;

  void SetChipAmount(std::int64_t amount);
  void StartFlyOff() { StartTask(coStartFlyOff()); }
  /// The pop-up ends a moment after it.
  FrameTask coStartFlyOff();

 private:
  std::int64_t Amount = 0;
};

}  // namespace Velmora
