/*
 * Shows a bar on the experience meter while the double XP buff runs, counts its time down, and
 * plays the show that turns it into chips. The controller slides the bar in and out, one movement
 * at a time, and the timer asks it to hide the bar after the time is up. The event of awarded
 * chips freezes the timer and queues the conversion with the ChoreographyManager. However that
 * show ends, its claim calls EndConversion, which removes the bar and resets the buff's time.
 */
#include "game/hud/MeterBuff.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/fx/celebrations/flights/ChipFlyOff.h"
#include "game/hud/HudMeters.h"
#include "game/hud/XPMeter.h"
#include "game/localization/Language.h"
#include "game/player/TimedBonusManager.h"

namespace Velmora {
namespace {

constexpr float SHOW_SECONDS = 0.15f, HIDE_SECONDS = 0.25f, EXPIRED_SECONDS = 1;
constexpr float FLIGHT_SECONDS = 0.65f, SCALE_SECONDS = 0.25f, HOLD_METER_SECONDS = 0.65f,
                HOLD_CHIP_SECONDS = 2.5f, LEAVING_SECONDS = 0.2f;
constexpr float CONVERSION_SCALE = 2.5f;

// The middle lies at x and y 0 of the world; the object keeps its own depth.
Vector3 ScreenMiddleFor(Ref<SceneObject> object) { return {0, 0, object->WorldPosition().z}; }

}  // namespace

Ref<BlackjackXPMeterBuffController> BlackjackXPMeterBuffController::Find() {
  const Ref<HudMeters> meters = HudMeters::Find();
  return meters ? meters->xpMeter->Object()->Get<BlackjackXPMeterBuffController>() : nullptr;
}

void BlackjackXPMeterBuffController::Awake() {
  Component::Awake();
  container = Object()->Find("DoubleXP");
  bar = Object()->Find("DoubleXP/BarObject");
  // Remembered before the first slide, because coShow, coHide and the conversion all move the bar
  // away from here.
  if (bar) shownPlace = bar->LocalPosition();
  EventManager::AppStart.AddListener(*this, [this] { CheckForDoubleXPBuff(); });
  TimedBonusManager::DailyBonusViewHide.Subscribe(*this,
                                                  &BlackjackXPMeterBuffController::CheckForDoubleXPBuff);
  // What the daily bonus brings is seen when that has gone.
  EventManager::DoubleXPBuffUntil.Subscribe(*this, [this] {
    const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
    // While the overlay is up nothing is shown; DailyBonusViewHide then runs the check that makes
    // up for it.
    if (bonuses->IsBuffActive(BuffTypes::DoubleXP) && !bonuses->IsShowingDailyBonusOverlay()) ShowBuff(false);
  });
}

void BlackjackXPMeterBuffController::OnEnable() {
  Component::OnEnable();
  SetActive(container, false);  // it may have been hidden half way
  CheckForDoubleXPBuff();
}

void BlackjackXPMeterBuffController::CheckForDoubleXPBuff() {
  TimedBonusManager::GetInstance()->IsBuffActive(BuffTypes::DoubleXP) ? ShowBuff(false) : HideBuffImmediate();
}

// A request that comes during a slide is dropped, not kept for later.
bool BlackjackXPMeterBuffController::CanMove(std::string_view who) const {
  if (!bar) KQLog::LogWarning(std::string(who) + ": BuffType: DoubleXP not implemented for this project!");
  return bar && !sliding.IsRunning();
}

void BlackjackXPMeterBuffController::ShowBuff(bool activateBuff) {
  if (IsActive() && CanMove("HUD Meter") && !IsBuffShowing()) sliding = StartTask(coShow(activateBuff));
}

void BlackjackXPMeterBuffController::HideBuff() {
  if (IsActive() && CanMove("HUDMeter") && IsBuffShowing()) sliding = StartTask(coHide());
}

void BlackjackXPMeterBuffController::HideBuffImmediate() {
  // Does not ask whether the component is active, as ShowBuff and HideBuff do, since it starts no
  // task.
  if (!CanMove("HUDMeter") || !IsBuffShowing()) return;
  EventManager::OnDoubleXPBuffHide();
  container->SetActive(false);
}

FrameTask BlackjackXPMeterBuffController::coShow(bool activateBuff) {
  // Position, scale and "idle" are all set again, because a conversion leaves the bar in the
  // middle of the screen, shrunk to 0 and with "idle" off.
  bar->SetLocalPosition({0, 0, shownPlace.z});
  bar->SetLocalScale(1);
  ShowBuffIcon(true);
  bar->Find("idle")->SetActive(true);
  bar->Find("activate")->SetActive(activateBuff);
  container->SetActive(true);
  co_await MoveTo(bar, shownPlace, SHOW_SECONDS, Ease::ElasticIn);
  // Sent once the bar has arrived; DoubleXPRewardTimer takes it as the sign to count again after a
  // conversion.
  EventManager::OnDoubleXPBuffShown();
}

FrameTask BlackjackXPMeterBuffController::coHide() {
  EventManager::OnDoubleXPBuffHide();
  ShowBuffIcon(false);
  co_await MoveTo(bar, {0, 0, shownPlace.z}, HIDE_SECONDS, Ease::Linear);
  // The container goes last, or the slide back would not be seen.
  container->SetActive(false);
}

std::string DoubleXPRewardTimer::TextFor(TimeSpan left) {
  // Names the largest unit and cuts off the rest: 1 day and 23 hours reads as one day, 2 hours and
  // 59 minutes as 2 hours. Below an hour both minutes and seconds are given. Less than a second,
  // or a time already past, reads as expired.
  if (left.Days() > 0)
    return left.Days() == 1 ? Localized("DOUBLE_XP_DAY") : Localized("DOUBLE_XP_DAYS", left.Days());
  if (left.Hours() > 0)
    return left.Hours() == 1 ? Localized("DOUBLE_XP_HOUR") : Localized("DOUBLE_XP_HOURS", left.Hours());
  if (left.Minutes() > 0 || left.Seconds() > 0)
    return Localized("DOUBLE_XP_MINUTES", left.Minutes(), left.Seconds());
  return Localized("DOUBLE_XP_EXPIRED");
}

void DoubleXPRewardTimer::Awake() {
  Component::Awake();
  EventManager::DoubleXPBonusChipsAwarded.Subscribe(*this, [this] { holdTimer = true; });
  EventManager::DoubleXPBuffShown.Subscribe(*this, [this] { holdTimer = false; });
}

void DoubleXPRewardTimer::Update() {
  // The text stands still from the award of the chips until the bar is next shown. The pending
  // hide is stopped too, or it would slide the bar away in the middle of the conversion.
  if (holdTimer) return expiry.Stop();
  const TimeSpan left = TimedBonusManager::GetInstance()->TimeSpanUntilBuffExpires(BuffTypes::DoubleXP);
  Object()->Get<RichText>()->text = TextFor(left);
  // Time may have been added while the expired text was up; the pending hide is then called off.
  if (left.TotalSeconds() >= 1) return expiry.Stop();
  // Update comes here in each frame after the end, and would otherwise start the wait anew each
  // time.
  if (expiry.IsRunning()) return;
  expiry = StartTask(After(GameSeconds(EXPIRED_SECONDS),
                           [this] { Object()->Above<BlackjackXPMeterBuffController>()->HideBuff(); }));
}

void DoubleXPConversion::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&DoubleXPConversion::AlphaMask>();
}

void DoubleXPConversion::Awake() {
  Component::Awake();
  EventManager::DoubleXPBonusChipsAwarded.Subscribe(*this, [this](int chips) {
    if (IsActive()) ConvertDoubleXPTimer(chips);
  });
}

void DoubleXPConversion::ConvertDoubleXPTimer(int chipAmount) {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::DoubleXPBonusChipConversion,
                                      {{"st3", "Credits"}, {"v", std::to_string(chipAmount)}});
  // However the show ends, and also when a change of the page drops it unplayed.
  MeterClaim ending([self = Ref<DoubleXPConversion>(this)] {
    // The claim can outlast this component, so the reference is tested first.
    if (self) self->EndConversion();
  });
  ChoreographyManager::GetInstance()->AddSequence(
      coConvertDoubleXPTimer(chipAmount, std::move(ending)),
      {.priority = PriorityConfig::POST_LEVEL_UP_DOUBLE_XP_CONVERSION});
}

// `ending` is not used in the body. As a parameter it lives as long as the task, so its callback
// runs after the last step, after an early return, and when the task is dropped.
FrameTask DoubleXPConversion::coConvertDoubleXPTimer(int chipAmount, MeterClaim ending) {
  const Ref<SceneObject> bar = Object(), container = bar->Parent();
  bar->Find("idle")->SetActive(false);
  const Ref<SceneObject> rewardTemplate = co_await AssetBundleManager::GetInstance()->GetTemplate(
      BlackJackConfig::GetBundleForGame(CommonConfig::GAME_DAILY_BONUS), "prefabs/2XPChipReward",
      {.forceBundleLoad = true});
  // The page may have changed while the template was loading. The chips have been awarded all the
  // same, so without the show their meter is told to roll up, silently.
  if (!rewardTemplate || !IsActive()) co_return EventManager::OnUpdateChipDisplay(true, false);

  const Ref<SceneObject> herald = AlphaMask ? AlphaMask->Object()->Find("Herald") : nullptr;
  if (AlphaMask) {
    AlphaMask->Object()->SetActive(true);
    AlphaMask->color.a = 0;
    FadeTo(AlphaMask, 1, 0.1f, Ease::Linear);
    herald->SetLocalScale(0);
    ScaleTo(herald, 1, FLIGHT_SECONDS, Ease::BackOut);
  }
  EventManager::OnDoubleXPBuffHide();
  // Not awaited: the flight and the growth on the next line both take 0.65 seconds and end
  // together.
  MoveWorldTo(bar, ScreenMiddleFor(bar), FLIGHT_SECONDS, Ease::ExpoOut);
  co_await ScaleTo(bar, {CONVERSION_SCALE, CONVERSION_SCALE, 1}, FLIGHT_SECONDS, Ease::ExpoOut);
  co_await GameSeconds(HOLD_METER_SECONDS);

  PlayMainSound(SoundList::SFX_double_xp_convert);
  const Ref<SceneObject> burst = container->Find("burst");
  burst->SetWorldPosition(ScreenMiddleFor(burst));
  burst->SetActive(true);
  // The bar is gone in half of SCALE_SECONDS, 0.125 seconds, before the reward grows in its place.
  co_await ScaleTo(bar, 0, SCALE_SECONDS / 2, Ease::ExpoIn);

  const Ref<SceneObject> reward = Copy(rewardTemplate, {.parent = container});
  reward->SetWorldPosition(ScreenMiddleFor(reward));
  reward->SetLocalScale(0);
  reward->Get<ChipFlyOffController>()->SetChipAmount(chipAmount);
  // Destroys the reward also when the task is dropped during one of the waits below. As a local it
  // goes before the parameter `ending`, so the reward is removed before EndConversion runs.
  const MeterClaim removal([reward] { Destroy(reward); });
  co_await ScaleTo(reward, 1, SCALE_SECONDS, Ease::ExpoIn);
  co_await GameSeconds(HOLD_CHIP_SECONDS);
  co_await reward->Get<ChipFlyOffController>()->coStartFlyOff();
  FadeTo(AlphaMask, 0, LEAVING_SECONDS, Ease::Linear);
  ScaleTo(herald, 0, LEAVING_SECONDS, Ease::QuadIn);
  co_await ScaleTo(reward, 0, LEAVING_SECONDS, Ease::QuadIn);
}

void DoubleXPConversion::EndConversion() {
  if (AlphaMask) AlphaMask->Object()->SetActive(false);
  Object()->Parent()->Find("burst")->SetActive(false);
  // Without a slide, since after a full show the bar is already shrunk to nothing.
  Object()->Above<BlackjackXPMeterBuffController>()->HideBuffImmediate();
  // The time has been turned into chips, so a default DateTime takes the place of the buff's end.
  TimedBonusManager::GetInstance()->SetBuffTime(BuffTypes::DoubleXP, DateTime());
}

}  // namespace Velmora
