#pragma once
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/scene/AnimationTriggerController.h"
#include "game/fx/celebrations/flights/MeterClaim.h"

namespace Velmora {

class ParticleFlowManual;
class RichText;

/// The reward dialog: counts up chips, loyalty points and experience, and sends them to their meters. Its
/// animation closes it.
class RewardCelebrationController : public Component {
 public:
  static void Describe(ClassTable& table);
  /// A new one where dialogs stand; none when its template is missing.
  static Ref<RewardCelebrationController> Open();

  /// Its children "Chip", "Loyalty" and "Exp" unless set.
  Ref<RichText> chipText, lpText, xpText;

  /// Adds the claims. The task ends, and calls back, when the amounts leave for their meters.
  FrameTask LaunchCelebration(std::int64_t numChips, std::int64_t numLp, std::int64_t numExp,
                              Callback<> callback = {});

  // For its animation.
  void ExpHitHud() { expClaim.Settle(); }
  void AnimationDone() { Destroy(Object()); }

  void Awake() override;
  void OnDestroy() override;

 private:
  MeterClaim expClaim;
};

/// A pop-up for chips and loyalty points whose animation tells when the points leave, and when the
/// chips have reached their meter.
class ChipRewardCelebrationController : public AnimationTriggerController {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> chipAmountText, loyaltyAmountText;
  /// They are aimed at the chip meter.
  std::vector<Ref<ParticleFlowManual>> particleFlowScripts;

  /// Adds the claims, and plays.
  void LaunchCelebration(std::int64_t numChips, std::int64_t loyalty, Callback<> done = {});

  // For its animation.
  /// Once their amount has its place.
  void SendLoyalty();
  void ChipsHitHud() { chipClaim.Settle(); }
  void AnimationDone() { onCompleteCallback(); }

  void OnDestroy() override;

 protected:
  /// Its sound and its animation.
  virtual void Play(std::int64_t numChips);

 private:
  MeterClaim chipClaim, loyaltyClaim;
  Callback<> onCompleteCallback;
};

}  // namespace Velmora
