/*
 * These components drive the bonus buttons by polling. In each frame the daily button asks
 * TimedBonusManager how long there is to wait, passes the seconds to its countdown and switches
 * its two glow objects and its animation to match. A press asks for the time again and leads to
 * the overlay or to the tooltip. The video button hands itself to the corner controller at its
 * start, and a press raises a promo trigger.
 */
#include "game/player/bonuses/BonusButtons.h"

#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/PromoManager.h"
#include "game/framework/text/Util.h"
#include "game/player/TimedBonusManager.h"
#include "game/player/bonuses/LowerRightCornerBonusController.h"

namespace Velmora {
namespace {

/// As much as a badge has room for.
constexpr float LONGEST_SECONDS = 1000 * 3600 - 1;

}  // namespace

void TimerDisplayButtonController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&TimerDisplayButtonController::timeReadout, &TimerDisplayButtonController::timeText>();
}

void TimerDisplayButtonController::ShowTime(float secondsLeft) {
  timeReadout->SetActive(secondsLeft > 0);
  // Part seconds are cut off, so 3725.8 is shown as 3725, and a negative wait counts as 0. The
  // upper limit is 3,599,999 seconds, or 999 hours, 59 minutes and 59 seconds.
  const int seconds = int(std::clamp(secondsLeft, 0.f, LONGEST_SECONDS));
  // The text is built again just when the whole second changes. The remembered value is empty at
  // first, so the first call writes the text even for 0.
  if (std::exchange(shownSeconds, seconds) != seconds)
    timeText->text = Util::GetTimerString(TimeSpan::FromSeconds(seconds), "{0}:{1}:{2}");
}

void DailyBonusButtonController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&DailyBonusButtonController::timerCtrl, &DailyBonusButtonController::activeFXObject,
               &DailyBonusButtonController::fullyActiveFXObject, &DailyBonusButtonController::animator,
               &DailyBonusButtonController::tooltip>();
  table.Operations<&DailyBonusButtonController::OnDailyBonusButtonPressed>();
}

void DailyBonusButtonController::Update() {
  const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
  const float secondsUntil = bonuses->GetSecondsUntilDailyBonusIsReady();
  const bool isReady = secondsUntil <= 0, isQuestDone = bonuses->IsDailyBonusChallengeComplete();
  timerCtrl->ShowTime(secondsUntil);
  // At most one of the two effects is on: both need the bonus to be ready, and the quest decides
  // between them.
  activeFXObject->SetActive(isReady && !isQuestDone);
  fullyActiveFXObject->SetActive(isReady && isQuestDone);
  // A trigger is set on a change, not in each frame. As wasReady starts out empty, the first frame
  // sets one in either case.
  if (std::exchange(wasReady, isReady) != isReady) animator->SetTrigger(isReady ? "Ready" : "Idle");
}

void DailyBonusButtonController::OnDailyBonusButtonPressed() {
  const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
  if (bonuses->GetSecondsUntilDailyBonusIsReady() > 0) return OnDailyBonusCooldownPressed();
  bonuses->ShowDailyBonusOverlay();
}

void DailyBonusButtonController::OnDailyBonusCooldownPressed() { tooltip->SetTrigger("Pop"); }

void VideoAdButtonController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Operations<&VideoAdButtonController::OnPress>();
}

void VideoAdButtonController::Start() {
  Component::Start();
  LowerRightCornerBonusController::GetInstance()->SetVideoAdButton(this);
}

void VideoAdButtonController::OnPress() {
  PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::RewardedVideoButton);
  PlayMainSound(SoundList::SFX_ui_clickping_05);
}

}  // namespace Velmora
