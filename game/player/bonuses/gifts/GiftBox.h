#pragma once
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class BaseButton;
class GiftBoxReward;
class Renderer;
struct SoundClip;

/// A box that spins or shakes until it is opened. It holds one reward, and up to two that the player only
/// might have had; `RewardFactory` puts them in.
///
///     co_await RewardFactory::CreateReward(box, AwardType::HourlyBonusCredits, 1000);
///     co_await box->OpenBox(2, true);
class GiftBox : public Component {
 public:
  static void Describe(ClassTable& table);

  /// The model.
  Ref<SceneObject> Box;
  // All of these may be missing.
  /// Darkens the screen while it opens.
  Ref<Renderer> Alpha;
  Ref<SceneObject> OpenSpecialEffect, RevealSpecialEffect, IdleEffect;
  std::shared_ptr<SoundClip> OpenSound, RumbleBeforeOpenSound, RevealSound;
  Ref<BaseButton> OpenButton;

  // While it waits. Angles are in degrees, times in seconds.
  bool AutoRotate = false;
  Vector3 RotationAxis;
  bool ShakePeriodicallyIfIdle = false;
  int ShakesPerInterval = 7;
  float ShakeFrequency = 8, ShakeRestPeriod = 2, InitialShakeStartDelay = 0, ShakeRangeInDegrees = 15;
  bool XAxisShake = false, YAxisShake = true, ZAxisShake = false;
  bool UseStartingPositionForShakeStartPosition = true;
  Vector3 OverrideStartingShakeRotation;

  // Before it opens.
  bool MoveToScreenCenterBeforeOpening = true, ShakeBeforeOpening = false;
  float ScaleMultiplierAfterMove = 1, OpenShakeIntervalTime = 0.025f, OpenShakeDegreeChange = 20;
  int OpenShakeCount = 5;

  Event<Ref<GiftBox>> GiftBoxClicked;

  /// With none the box is ready all the same, and empty.
  void InitializeWithReward(Ref<GiftBoxReward> placed);
  /// A third takes the place of the second.
  void AddFakeReward(Ref<GiftBoxReward> placed);

  /// An active one can be pressed, and shows it.
  void SetBoxActive(bool active);
  // It spins or it shakes: neither begins while the other goes on.
  void StartRotation();
  void StopRotation() { rotating.Stop(); }
  void StartShaking();
  /// It comes to rest.
  void StopShaking();
  TaskHandle ResetRotationToStart() { return StartTask(coResetRotationTo(startingRotation)); }
  /// Back to how it began, without rewards.
  void Reset();

  /// It comes to the middle, shakes until its reward is there, and shows that.
  TaskHandle OpenBox(float rewardHoldTime, bool includeDoober);
  /// The same in two halves, for who has something to show between them.
  TaskHandle SetBoxToOpen() { return StartTask(coSetBoxToOpen(false)); }
  TaskHandle FinishOpeningBox(float revealHoldTime, bool includeDoober) {
    return StartTask(coFinishOpeningBox(revealHoldTime, includeDoober));
  }
  /// It comes to rest where it stands, ready to be opened or revealed.
  TaskHandle StopEffects() { return StartTask(coSetBoxToOpen(true)); }
  /// Shows its first or its second fake reward where it stands.
  TaskHandle RevealBox(int index, float revealScale, float revealHoldTime);
  Tween FlyBoxToPoint(float time, Vector3 point, float finalScale);
  Tween FlyBoxToScreenCenter(float time, float finalScale);
  /// It is switched off then.
  TaskHandle FadeBox(float time) { return StartTask(coFadeBox(time)); }

  void Awake() override;

 private:
  void Place(Ref<GiftBoxReward> placed);
  void StopIdling();
  FrameTask coIdle();
  FrameTask coRotate();
  FrameTask coShake();
  Vector3 ShakeRotation() const;
  FrameTask coResetRotationTo(Vector3 angles);
  FrameTask coSwing(Vector3 angles, float quarterSeconds);
  FrameTask coSetBoxToOpen(bool isReveal);
  FrameTask coFinishOpeningBox(float revealHoldTime, bool includeDoober);
  FrameTask coOpenBox(float rewardHoldTime, bool includeDoober);
  FrameTask coRevealBox(int index, float revealScale, float revealHoldTime);
  /// As soon as it is ready, and its reward is there.
  FrameTask coBurst(Ref<SceneObject> effect, std::shared_ptr<SoundClip> sound);
  FrameTask coLighten();
  FrameTask coFadeBox(float time);

  Ref<GiftBoxReward> reward, fakeReward1, fakeReward2;
  bool readyToOpen = false, rewardReady = false;
  Vector3 startingPosition, startingRotation, startingScale;
  TaskHandle idling, rotating, shaking;
  Tween turning, flying;
};

}  // namespace Velmora
