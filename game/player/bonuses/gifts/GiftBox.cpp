/*
 * Runs a box through waiting, opening and showing what it holds. While it waits, an idle task
 * spins or shakes it; to open, it is brought to rest, may fly to the centre and shake, and then
 * bursts. Two flags meet in coBurst: readyToOpen is set once the box has settled, rewardReady once
 * a reward has been handed in, even a null one, so these may come in either order. The tweens
 * under way are kept in turning and flying, so that they can be stopped apart from the tasks that
 * started them. Reset clears both flags and puts the box back in its starting pose.
 */
#include "game/player/bonuses/gifts/GiftBox.h"

#include "engine/draw/Renderer.h"
#include "engine/scene/ClassTable.h"
#include "engine/sound/SoundClip.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/player/bonuses/gifts/GiftBoxReward.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

/// In degrees a second.
constexpr float ROTATION_RESET_SPEED = 540;
constexpr float IDLE_DELAY_SECONDS = 0.1f, ALPHA_SECONDS = 0.3f, CENTER_FLY_SECONDS = 0.4f;

void Play(std::shared_ptr<SoundClip> sound, float volume) {
  SoundManager::GetInstance()->playSoundEffect(std::move(sound), volume);
}

}  // namespace

void GiftBox::Describe(ClassTable& table) {
  using Self = GiftBox;
  Component::Describe(table);
  table.Fields<&Self::Box, &Self::Alpha, &Self::OpenSpecialEffect, &Self::RevealSpecialEffect,
               &Self::IdleEffect, &Self::OpenSound, &Self::RumbleBeforeOpenSound, &Self::RevealSound,
               &Self::OpenButton>();
  table.Fields<&Self::AutoRotate, &Self::RotationAxis, &Self::ShakePeriodicallyIfIdle,
               &Self::ShakesPerInterval, &Self::ShakeFrequency, &Self::ShakeRestPeriod,
               &Self::InitialShakeStartDelay, &Self::ShakeRangeInDegrees, &Self::XAxisShake,
               &Self::YAxisShake, &Self::ZAxisShake, &Self::UseStartingPositionForShakeStartPosition,
               &Self::OverrideStartingShakeRotation>();
  table.Fields<&Self::MoveToScreenCenterBeforeOpening, &Self::ShakeBeforeOpening,
               &Self::ScaleMultiplierAfterMove, &Self::OpenShakeIntervalTime, &Self::OpenShakeDegreeChange,
               &Self::OpenShakeCount>();
}

void GiftBox::Awake() {
  Component::Awake();
  // The starting pose has to be read before Reset, which writes these three values back.
  startingPosition = Object()->LocalPosition();
  startingRotation = Box->LocalAngles();
  startingScale = Box->LocalScale();
  if (!OpenButton) OpenButton = Object()->Get<BaseButton>();
  if (OpenButton) OpenButton->ButtonPressedEvent.Subscribe(*this, [this] { GiftBoxClicked.Raise(this); });
  Reset();
}

void GiftBox::Reset() {
  // Stopping a shake starts a task that turns the box back, so this comes before StopAllTasks,
  // which ends that task too.
  SetBoxActive(false);
  StopAllTasks();
  turning.Stop();
  flying.Stop();
  Object()->SetLocalPosition(startingPosition);
  Box->SetLocalAngles(startingRotation);
  Box->SetLocalScale(startingScale);
  for (const Ref<GiftBoxReward>& held : {reward, fakeReward1, fakeReward2}) {
    if (held) Destroy(held->Object());
  }
  readyToOpen = rewardReady = false;
  SetActive(OpenSpecialEffect, false);
  SetActive(RevealSpecialEffect, false);
  if (!Alpha) return;
  Alpha->color.a = 0;
  Alpha->Object()->SetActive(false);
}

void GiftBox::InitializeWithReward(Ref<GiftBoxReward> placed) {
  Place(reward = placed);
  // Set even when nothing was placed; otherwise coBurst would go on waiting for a reward.
  rewardReady = true;
}

void GiftBox::AddFakeReward(Ref<GiftBoxReward> placed) {
  Place((fakeReward1 ? fakeReward2 : fakeReward1) = placed);
  rewardReady = true;
}

void GiftBox::Place(Ref<GiftBoxReward> placed) {
  if (!placed) return;
  // It stays hidden until coShowReward or coReveal switches it on.
  placed->Object()->SetActive(false);
  placed->Object()->SetParent(Object(), Keep::Local);
  placed->Object()->SetLocalPosition({});
  placed->Object()->SetLayerBelow(Object()->layer);
}

void GiftBox::SetBoxActive(bool active) {
  if (OpenButton) OpenButton->SetButtonEnabled(active);
  // What ran before is stopped first, so a second call doesn't leave two idle tasks. A stopped
  // rotation leaves the box at the angle it had reached; a stopped shake turns it back.
  idling.Stop();
  StopRotation();
  StopShaking();
  SetActive(IdleEffect, false);
  if (!active || !Object()->IsActiveInScene()) return;
  Box->SetActive(true);
  idling = StartTask(coIdle());
}

// Unlike StopShaking, this starts no turn back: the box keeps its angle until a caller turns it.
void GiftBox::StopIdling() {
  for (TaskHandle task : {idling, rotating, shaking}) task.Stop();
  turning.Stop();
}

FrameTask GiftBox::coIdle() {
  co_await GameSeconds(IDLE_DELAY_SECONDS);
  SetActive(IdleEffect, true);
  // Rotation wins when both kinds of idling are asked for.
  if (AutoRotate) co_return StartRotation();
  if (!ShakePeriodicallyIfIdle) co_return;
  co_await GameSeconds(InitialShakeStartDelay);
  StartShaking();
}

void GiftBox::StartRotation() {
  if (!rotating.IsRunning() && !shaking.IsRunning()) rotating = StartTask(coRotate());
}

void GiftBox::StartShaking() {
  if (!rotating.IsRunning() && !shaking.IsRunning()) shaking = StartTask(coShake());
}

void GiftBox::StopShaking() {
  if (!shaking.IsRunning()) return;
  // The swing is a tween of its own, so the task and the tween are both stopped before the turn
  // back begins; otherwise two tweens would work on the same angles.
  shaking.Stop();
  turning.Stop();
  StartTask(coResetRotationTo(ShakeRotation()));
}

FrameTask GiftBox::coRotate() {
  for (;;) {
    Box->TurnOnOwnAxes(RotationAxis * Box->StepSeconds());
    co_await NextFrame();
  }
}

FrameTask GiftBox::coShake() {
  co_await coResetRotationTo(ShakeRotation());
  // X goes before Y, and Y before Z. With none of them the axis is zero, and the swings take their
  // time without moving the box.
  const Vector3 axis = XAxisShake ? Vector3::Right() : YAxisShake ? Vector3::Up() : Vector3(0, 0, ZAxisShake);
  for (;;) {
    Play(RumbleBeforeOpenSound, 0.1f);
    // By default a swing goes 7.5 degrees to each side and takes 1 / 8 = 0.125 seconds, so seven
    // take 0.875 seconds before the rest of 2.
    for (int i = 0; i < ShakesPerInterval; ++i)
      co_await coSwing(axis * (ShakeRangeInDegrees / 2), 1 / ShakeFrequency / 4);
    co_await GameSeconds(ShakeRestPeriod);
  }
}

Vector3 GiftBox::ShakeRotation() const {
  return UseStartingPositionForShakeStartPosition ? startingRotation : OverrideStartingShakeRotation;
}

FrameTask GiftBox::coResetRotationTo(Vector3 angles) {
  const Vector3 way = angles - Box->LocalAngles();
  // The axis with the farthest to go sets the time: 10 degrees on x and 90 on y take 90 / 540,
  // about 0.17 seconds.
  const float degrees = std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)});
  if (degrees == 0) co_return;
  turning = TurnTo(Box, angles, degrees / ROTATION_RESET_SPEED, Ease::Linear);
  co_await turning;
}

/// To one side, to the other, and back.
FrameTask GiftBox::coSwing(Vector3 angles, float quarterSeconds) {
  // The three turns add up to zero, so the box ends where it began: 7.5, then -15, then 7.5
  // degrees. The middle one is twice as long and gets twice the time, which keeps the speed even.
  turning = InSequence({TurnBy(Box, angles, quarterSeconds, Ease::Linear),
                        TurnBy(Box, angles * -2, quarterSeconds * 2, Ease::Linear),
                        TurnBy(Box, angles, quarterSeconds, Ease::Linear)});
  co_await turning;
}

TaskHandle GiftBox::OpenBox(float rewardHoldTime, bool includeDoober) {
  return StartTask(coOpenBox(rewardHoldTime, includeDoober));
}

TaskHandle GiftBox::RevealBox(int index, float revealScale, float revealHoldTime) {
  return StartTask(coRevealBox(index, revealScale, revealHoldTime));
}

// Brings the box to rest and darkens the screen. A reveal skips the flight and the shaking, and
// happens where the box stands.
FrameTask GiftBox::coSetBoxToOpen(bool isReveal) {
  if (OpenButton) OpenButton->SetButtonEnabled(false);
  StopIdling();
  co_await coResetRotationTo(ShakeRotation());
  if (Alpha) Alpha->Object()->SetActive(true);
  // Not awaited, so the screen darkens while the box flies.
  FadeTo(Alpha, 1, ALPHA_SECONDS);
  if (!isReveal && MoveToScreenCenterBeforeOpening) {
    co_await FlyBoxToScreenCenter(CENTER_FLY_SECONDS, ScaleMultiplierAfterMove * Box->LocalScale().x);
  }
  if (!isReveal && ShakeBeforeOpening) {
    Play(RumbleBeforeOpenSound, 0.15f);
    // OpenShakeCount is the least number of shakes; they go on for as long as the reward is still
    // loading. The interval is a quarter of a swing, so the defaults give five swings of 0.1
    // seconds.
    for (int shakes = 0; shakes < OpenShakeCount || !rewardReady; ++shakes) {
      const Vector3 axis = The<Random>().Whole(2) == 0 ? Vector3::Right() : Vector3::Up();
      co_await coSwing(axis * OpenShakeDegreeChange, OpenShakeIntervalTime);
    }
  }
  // Set last, because coBurst in another task may be waiting for it.
  readyToOpen = true;
}

FrameTask GiftBox::coFinishOpeningBox(float revealHoldTime, bool includeDoober) {
  co_await coBurst(OpenSpecialEffect, OpenSound);
  if (reward) co_await reward->coShowReward(revealHoldTime, includeDoober);
  co_await coLighten();
}

FrameTask GiftBox::coOpenBox(float rewardHoldTime, bool includeDoober) {
  co_await coSetBoxToOpen(false);
  co_await coFinishOpeningBox(rewardHoldTime, includeDoober);
}

FrameTask GiftBox::coRevealBox(int index, float revealScale, float revealHoldTime) {
  // After StopEffects has finished, the box is already at rest and this step is skipped.
  if (!readyToOpen) co_await coSetBoxToOpen(true);
  co_await coBurst(RevealSpecialEffect, RevealSound);
  if (const Ref<GiftBoxReward> fake = index == 1 ? fakeReward1 : fakeReward2)
    co_await fake->coReveal(revealScale, revealHoldTime);
  // Without a darkener coLighten returns at once, so this wait keeps the reveal as long as it is
  // with one.
  if (!Alpha) co_await GameSeconds(ALPHA_SECONDS);
  co_await coLighten();
}

FrameTask GiftBox::coBurst(Ref<SceneObject> effect, std::shared_ptr<SoundClip> sound) {
  // A box whose reward came out null gets through as well, and opens empty.
  co_await Until([this] { return readyToOpen && rewardReady; });
  Play(sound, 1);
  SetActive(effect, true);
  SetActive(IdleEffect, false);
  Box->SetActive(false);
}

FrameTask GiftBox::coLighten() {
  if (!Alpha) co_return;
  co_await FadeTo(Alpha, 0, ALPHA_SECONDS);
  Alpha->Object()->SetActive(false);
}

Tween GiftBox::FlyBoxToPoint(float time, Vector3 point, float finalScale) {
  StopIdling();
  // The box keeps its own depth, whatever the target's is.
  point.z = Object()->WorldPosition().z;
  return flying = Together({ScaleTo(Box, finalScale, time, Ease::Linear),
                            MoveWorldTo(Object(), point, time, Ease::Linear)});
}

Tween GiftBox::FlyBoxToScreenCenter(float time, float finalScale) {
  return FlyBoxToPoint(time, ScreenUtils::ScreenCenterPosition(), finalScale);
}

// The model fades, but it is the whole gift box that is switched off, once the time is up.
FrameTask GiftBox::coFadeBox(float time) {
  FadeAllTo(Box, 0, time, Ease::Linear);
  co_await GameSeconds(time);
  Object()->SetActive(false);
}

}  // namespace Velmora
