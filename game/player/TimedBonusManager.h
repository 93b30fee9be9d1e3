#pragma once
#include "engine/tasks/CountedLock.h"
#include "engine/value/DateTime.h"
#include "game/framework/Manager.h"
#include "game/framework/WorldEvent.h"
#include "game/player/DailyBonusClientController.h"

namespace Velmora {

enum class BuffTypes { DoubleXP };

/// The server's clock, and what falls due by it. Whatever has a time from the server is compared with this
/// clock, never with the device's, which the player can set.
class TimedBonusManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<TimedBonusManager> GetInstance() { return Manager::GetInstance<TimedBonusManager>(); }
  void Awake() override;

  // The clock
  /// In UTC; the earliest of all dates until the server has answered.
  DateTime GetServerTime() const;
  /// Negative when it has passed.
  TimeSpan TimeUntil(DateTime time) const { return time.ToUtc() - GetServerTime(); }
  bool IsPastDate(DateTime startTime) const { return TimeUntil(startTime) < TimeSpan(); }
  bool IsBetweenDates(DateTime startTime, DateTime endTime) const {
    return IsPastDate(startTime) && TimeUntil(endTime) > TimeSpan();
  }

  // The hourly bonus
  void SetHourlyBonus(DateTime newHourlyTargetTime) { nextHourly = newHourlyTargetTime; }
  float SecondsToHourlyBonus() const { return float(TimeUntil(nextHourly).TotalSeconds()); }
  bool CanShowHourlyBonus() const { return SecondsToHourlyBonus() <= 0; }

  // Double experience is the only buff; any other is never active
  void SetBuffTime(BuffTypes buff, DateTime newBuffTime) {
    if (buff == BuffTypes::DoubleXP) doubleXPBuff = newBuffTime;
  }
  bool IsBuffActive(BuffTypes buff) const { return TimeSpanUntilBuffExpires(buff) > TimeSpan(); }
  /// Nothing when it has ended.
  TimeSpan TimeSpanUntilBuffExpires(BuffTypes buff) const {
    return buff == BuffTypes::DoubleXP ? std::max(TimeUntil(doubleXPBuff), TimeSpan()) : TimeSpan();
  }
  float SecondsUntilBuffExpires(BuffTypes buff) const {
    return float(TimeSpanUntilBuffExpires(buff).TotalSeconds());
  }

  // The daily bonus
  DailyBonusClientController& DailyBonusController() const { return *dailyBonusClientController; }
  float GetSecondsUntilDailyBonusIsReady() const {
    return DailyBonusController().GetSecondsUntilDailyBonus();
  }
  bool IsDailyBonusChallengeComplete() const {
    return DailyBonusController().IsDailyBonusChallengeCompleted();
  }

  static inline const WorldEvent<> DailyBonusStateUpdated;
  /// The overlay is asked for, or sent away. Whoever builds it hears this and `DailyBonusViewHide`, which
  /// comes first, and holds a lock of `dailyBonusOverlay` while it loads and while it is up.
  static inline const WorldEvent<bool /*shown*/> DailyBonusViewShow;
  static inline const WorldEvent<bool /*shouldDestroy*/> DailyBonusViewHide;
  LockCount dailyBonusOverlay;

  void ShowDailyBonusOverlay() { DailyBonusViewShow.Raise(true); }
  void HideDailyBonusOverlay(bool shouldDestroy = false);
  bool IsShowingDailyBonusOverlay() const { return dailyBonusOverlay.IsLocked(); }

  /// Notes for the overlay, which outlast the game's end. They pay nothing: the server decides an upgrade.
  void VideoAdCompletedSuccessfullyForUpgrade();
  void TryDailyBonusUpgradeAgain();

 private:
  DateTime nextHourly, doubleXPBuff;
  Owned<DailyBonusClientController> dailyBonusClientController = MakeOwned<DailyBonusClientController>();
};

}  // namespace Velmora
