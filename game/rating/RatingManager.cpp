/*
 * Decides when the player is asked for a rating and keeps the answers in the key-value store.
 * Check2ShowRatingDialog only marks a question as due; the end of a round then queues coAsk, which
 * opens the dialog and stores the time. The three Player methods record the answer, and what they
 * store shapes when a later question may come.
 */
#include "game/rating/RatingManager.h"

#include <algorithm>

#include "engine/device/DeviceFacts.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/tasks/Answer.h"
#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/text/VersionUtility.h"
#include "game/framework/time/ServerTime.h"
#include "game/net/models/StartUpInfo.h"
#include "game/rating/AppRatingDialog.h"

namespace Velmora {
namespace {

using Keys = RatingManager::Keys;

/// What is stored under RATING_REPEAT_STOP.
enum Stop { NOT_YET, DECLINED_ONCE, FINISHED };

KeyValueStore& Store() { return The<KeyValueStore>(); }
/// Without the build: a new one is no new version.
const std::string& Version() { return The<DeviceFacts>().applicationVersion; }
int StoredStop() { return Store().GetInteger(Keys::RATING_REPEAT_STOP); }

/// How often the player has said "later".
int StepCount() {
  const int steps = Store().GetInteger(Keys::RATING_STEP_KVALUE);
  // A stored number outside 0 to 25 counts as 0, so Fibonacci never gets a larger n.
  return steps >= 0 && steps <= RatingManager::MAX_REPEAT_STEPS ? steps : 0;
}

int Fibonacci(int n) {
  int number = 0;
  // Next moves into number and their old sum into next: n = 0, 1, 2, 3, 4, 5 gives 0, 1, 1, 2, 3,
  // 5.
  for (int next = 1; n > 0; --n) number = std::exchange(next, next + number);
  return number;
}

void SaveTimeStamp() {
  Store().SetText(Keys::LAST_ASKED_TIMESTAMP, std::to_string(UtcNow().ToLocal().Ticks()));
  Store().Save();
}

bool IsRecurTime2Show() {
  // Text that is no number counts as tick 0, a moment long past. With four steps stored the pause
  // is 60 * 3 = 180 minutes, with none it is 0.
  const Decimal ticks = Decimal::Parse(Store().GetText(Keys::LAST_ASKED_TIMESTAMP)).value_or(0);
  return IsPauseOver(DateTime(ticks.ToInt64()),
                     TimeSpan::FromMinutes(RatingManager::MINUTE_PER_RECURS * Fibonacci(StepCount())));
}

// Does not call Save itself; both callers do so afterwards.
void FinishForThisVersion() {
  Store().SetInteger(Keys::RATING_REPEAT_STOP, FINISHED);
  Store().SetText(Keys::LAST_RATED_VERSION, Version());
}

}  // namespace

void RatingManager::Awake() {
  Manager::Awake();
  EventManager::AppStart.AddListener(*this, [this](const std::shared_ptr<const StartUpInfo>& info) {
    ratingSessionEnable = VersionUtility::IsOlder(Store().GetText(Keys::LAST_RATED_VERSION), Version()) ||
                          StoredStop() < FINISHED;
    const std::string& code = info->accountSupportCode;
    // Must be compared before the new code is stored below, or each account would look like that
    // of the last session.
    if (code == Store().GetText(Keys::RATING_HOURLY_CODE))
      MyHourlyPressed = Store().GetInteger(Keys::RATING_HOURLY_COUNT);
    Store().SetText(Keys::RATING_HOURLY_CODE, code);
  });
  EventManager::DialogClosed.Subscribe(*this, [this] { lastDialogClosed = UtcNow().ToLocal(); });
  EventManager::WagerComplete.Subscribe(*this, &RatingManager::RoundIsOver);
}

void RatingManager::Check2ShowRatingDialog(WinningEnum winCheck) {
  if (!ratingSessionEnable || winCheck < RateOnEvent) return;
  // Once due, it stays so until coAsk clears it. After one "no" the pause is not looked at.
  isDue |= StoredStop() == DECLINED_ONCE || IsRecurTime2Show();
}

void RatingManager::RoundIsOver() {
  if (isDue) ChoreographyManager::GetInstance()->AddSequence(coAsk());
}

FrameTask RatingManager::coAsk() {
  // Leaves isDue set, so the end of the next round tries again.
  if (!IsPauseOver(lastDialogClosed, TimeSpan::FromSeconds(SECONDS_AFTER_OTHER_DIALOGS))) co_return;
  // Cleared before the dialog loads, so a round that ends meanwhile does not queue a second
  // question for the same moment.
  isDue = false;
  PlayMainSound(SoundList::SFX_settings_button_toggle, 0.5f);
  const Ref<AppRatingDialog> dialog =
      co_await DialogManager::coOpen<AppRatingDialog>("main", "prefabs/Dialogs/RateDialog");
  if (!dialog) co_return;
  Store().SetText(Keys::LAST_ASKED_VERSION, Version());
  SaveTimeStamp();
  co_await UntilClosed(dialog);
}

void RatingManager::PlayerAgreed() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::RateUsYes);
  ratingSessionEnable = false;
  FinishForThisVersion();
  Store().Save();
}

void RatingManager::PlayerDeclined() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::RateUsNo);
  ratingSessionEnable = false;
  // The first "no" leaves the stop below FINISHED, so the next AppStart enables asking again.
  if (StoredStop() == NOT_YET) {
    Store().SetInteger(Keys::RATING_REPEAT_STOP, DECLINED_ONCE);
  } else {
    FinishForThisVersion();
  }
  SaveTimeStamp();
}

void RatingManager::PlayerDeferred() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::RateUsLater);
  // The session stays enabled; the longer pause counts from the time stamp that coAsk saved.
  Store().SetInteger(Keys::RATING_STEP_KVALUE, std::min(StepCount() + 1, MAX_REPEAT_STEPS));
  Store().Save();
}

}  // namespace Velmora
