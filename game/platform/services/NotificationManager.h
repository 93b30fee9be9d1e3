#pragma once
#include <string>
#include <vector>

#include "engine/device/PushService.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/DateTime.h"
#include "engine/world/World.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// The one user of the push service. It tells the service how the player stands, reminds him of his bonuses,
/// and acts on the links that bring him into the game: "/coupons/CODE" and "/trigger/LOCATION".
class NotificationManager : public Manager {
 public:
  static constexpr const char* NOTIF_MSG_DAILY_BONUS_KEY = "daily_bonus";
  static constexpr const char* NOTIF_MSG_HOURLY_BONUS_KEY = "hourly_bonus";

  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<NotificationManager> GetInstance() { return Manager::GetInstance<NotificationManager>(); }
  void Awake() override;
  void OnApplicationPause(bool paused) override { hasBeenPaused |= paused; }

  bool ArePushNotificationsActive() const;
  /// Answers whether the system has such a page.
  bool OpenAppSettingsForNotifications() { return The<PushService>().OpenSettings(); }

  void ScheduleLocalNotification(const std::string& creativeId, const std::string& message,
                                 std::int64_t seconds);
  void ScheduleLocalNotificationForDateTime(const std::string& creativeId, const std::string& message,
                                            DateTime time);
  void ScheduleNotificationForOtherUsers(const std::string& creativeId, std::int64_t seconds,
                                         const std::vector<std::string>& userIds);
  /// Also one that an earlier run has scheduled. The completion runs whatever comes of it.
  void CancelNotification(const std::string& creativeId, const Callback<>& completion = nullptr);
  void CancelAllLocalNotifications(const Callback<>& completion = nullptr);

 private:
  void WatchThePlayer();
  void RegisterRoutes();
  FrameTask coOpenTrigger(std::string location);
  void RemindOf(const char* bonus, const char* creativeId, const char* messageKey, float (*secondsLeft)());
  void HandleReward(PushRewardStatus status, const PushService::Texts& amounts);
  void HandleLaunch(const PushService::Launch& launch) const;
  /// Logs the reply, and then acts on it.
  PushService::Replied OnReply(const char* action,
                               std::function<void(const PushService::Reply&)> act = nullptr);

  bool initialized = false;
  bool hasBeenPaused = false;
  bool hasFirstPage = false;
};

}  // namespace Velmora
