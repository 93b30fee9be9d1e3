/*
 * Connects the server's messages to the clock, the timers and the daily bonus controller. `Awake`
 * makes all the subscriptions; from then on data arrives through events, and the controller's own
 * update event is passed on as a static one, which can be heard without an instance.
 */
#include "game/player/TimedBonusManager.h"

#include "engine/storage/KeyValueStore.h"
#include "game/events/EventManager.h"
#include "game/framework/time/ServerTime.h"
#include "game/net/NetworkManager.h"
#include "game/net/models/StartUpInfo.h"

namespace Velmora {

void TimedBonusManager::Awake() {
  Manager::Awake();
  NetworkManager::OnGetServerTime.Subscribe(*this,
                                            [](DateTime time) { The<ServerTime>().SetServerTime(time); });
  EventManager::AppStart.AddListener(*this, [this](const std::shared_ptr<const StartUpInfo>& info) {
    // Without this, the bonus of an earlier start would remain when the new information brings
    // none.
    DailyBonusController().dailyBonusStateData.reset();
    if (info->dailyBonus) DailyBonusController().SetData(*info->dailyBonus);
    nextHourly = info->nextHourlyBonusWheelCollectAt;
  });
  EventManager::DoubleXPBuffUntil.Subscribe(*this,
                                            [this](DateTime end) { SetBuffTime(BuffTypes::DoubleXP, end); });
  EventManager::DailyBonusProgressUpdate.Subscribe(
      *this, [this](const auto& progress) { DailyBonusController().UpdateDailyBonusProgress(*progress); });
  DailyBonusController().DailyBonusStateUpdated.Subscribe(*this, [] { DailyBonusStateUpdated.Raise(); });
}

DateTime TimedBonusManager::GetServerTime() const {
  const ServerTime& clock = The<ServerTime>();
  // With the earliest date as the present, a daily bonus dated by the server seems far off rather
  // than due.
  return clock.ServerTimeIsSet() ? clock.GetServerTime() : DateTime();
}

void TimedBonusManager::HideDailyBonusOverlay(bool shouldDestroy) {
  DailyBonusViewHide.Raise(shouldDestroy);
  DailyBonusViewShow.Raise(false);
}

// The note stays until the controller clears it, on data without a pick or on a refused upgrade.
void TimedBonusManager::VideoAdCompletedSuccessfullyForUpgrade() {
  The<KeyValueStore>().SetInteger(DailyBonusClientController::VIDEO_WATCHED_KEY, 1);
}

void TimedBonusManager::TryDailyBonusUpgradeAgain() {
  The<KeyValueStore>().SetInteger(DailyBonusClientController::TRY_VIDEO_AGAIN_KEY, 1);
}

}  // namespace Velmora
