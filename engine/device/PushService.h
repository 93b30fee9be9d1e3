#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <variant>
#include <vector>

#include "engine/tasks/Event.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

NAMED_ENUM(PushNotificationState, UnableToDetermine = -1, Enabled, Disabled, Provisional, NotRequested);
NAMED_ENUM(PushReplyStatus, Ok, UnconfiguredKey, InvalidDevice, InternalError);
NAMED_ENUM(PushRewardStatus, GrantReward, SelfClick, AlreadyClicked, TooManyClicks, ExceedMaxClicksForDay,
           Expired, InvalidPost, InternalError);

/// By which link the application was opened; empty when by its icon.
struct LaunchLink {
  std::string text;
};

/// Notifications, and the links that they and short addresses open. It answers on the main thread. In this
/// form nothing can be scheduled and no link arrives.
class PushService {
 public:
  struct Notification {
    std::string scheduleId;
    /// Which message it is: "daily_bonus".
    std::string creativeId;
  };
  struct Reply {
    PushReplyStatus status = PushReplyStatus::InvalidDevice;
    std::vector<Notification> notifications;
  };
  struct Launch {
    std::string creativeName;
    std::uint64_t creativeId = 0, scheduleId = 0;
    bool isIncentivized = false;
  };
  using Texts = std::map<std::string, std::string>;
  using Replied = std::function<void(Reply)>;

  virtual ~PushService() = default;

  Event<Launch> launchedFromNotification;
  /// What came of a link that promised something: the amounts by their names.
  Event<PushRewardStatus, Texts> reward;

  virtual void IdentifyUser(const std::string& userId) {}
  virtual void SetAttribute(const std::string& name, const std::variant<double, std::string>& value) {}
  /// For the route "/coupons/:code", the link "/coupons/X" opens {"code": "X"}.
  virtual void RegisterRoute(const std::string& route, const std::string& name,
                             const std::string& description, std::function<void(Texts)> open) {}

  virtual PushNotificationState State() const { return PushNotificationState::UnableToDetermine; }
  /// The system's page for this application. Answers whether there is one.
  virtual bool OpenSettings() { return false; }

  virtual void Schedule(const std::string& creativeId, const std::string& message, std::int64_t delaySeconds,
                        Replied reply) {
    reply({});
  }
  virtual void ScheduleForUsers(const std::string& creativeId, std::int64_t delaySeconds,
                                const std::vector<std::string>& userIds, Replied reply) {
    reply({});
  }
  virtual void Cancel(const std::string& scheduleId, Replied reply) { reply({}); }
  virtual void CancelAll(Replied reply) { reply({}); }
};

}  // namespace Velmora
