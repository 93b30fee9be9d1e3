/*
 * Stands between the push service and the rest of the game. Game events are turned into attributes
 * of the user and into local reminders, while links, launches and rewards from the service are
 * turned into dialogs, promotions and log lines. Local notifications are tracked in a stored map
 * from creative to schedule id: it is written when the service confirms a schedule and read when
 * one is to be canceled. The service's replies come later, so the work that depends on them sits
 * in callbacks.
 */
#include "game/platform/services/NotificationManager.h"

#include <fmt/format.h>

#include "engine/device/DeviceFacts.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "engine/value/json/JsonType.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/localization/Language.h"
#include "game/net/Ledger.h"
#include "game/net/models/StartUpInfo.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/platform/services/GiftDialogs.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/FetchBalances.h"
#include "game/player/TimedBonusManager.h"
#include "game/social/AuthManager.h"

namespace Velmora {
namespace {

/// The schedule ids by their creatives, in the local storage.
constexpr std::string_view SCHEDULED_KEY = "ScheduledNotifications";

constexpr KQLog::Category Trace{KQLog::LogFilter::NOTIFICATIONS};

// A missing or unreadable text, or JSON of another kind such as a list, counts as an empty object,
// so callers can look up and set keys without a check.
Json Scheduled() {
  const Json stored = Json::ParseOrNone(The<KeyValueStore>().GetText(SCHEDULED_KEY));
  return stored.Is(Json::Kind::Object) ? stored : Json::Object();
}

// Replaces the whole map, so a caller must start from a fresh `Scheduled()` or it loses entries.
void Remember(const Json& scheduled) {
  The<KeyValueStore>().SetText(SCHEDULED_KEY, scheduled.Write());
  The<KeyValueStore>().Save();
}

void SetAttribute(const std::string& name, const std::variant<double, std::string>& value) {
  The<PushService>().SetAttribute(name, value);
}

/// The service keeps seven digits.
double Rounded(Decimal amount) { return float(double(amount)); }

/// From the ledger: an answer may leave out what it doesn't change.
void TellBalances() {
  const Balances& balances = The<Ledger>().Told();
  SetAttribute("chip_balance", Rounded(balances.credits));
  SetAttribute("loyalty_balance", Rounded(balances.loyalty));
}

void TellPurchases(Decimal lifeTimeSpend, std::optional<DateTime> last) {
  SetAttribute("life_time_spend", Rounded(lifeTimeSpend));
  // The time until a past date is negative, so the sign is turned: a purchase three days ago gives
  // -3, and 3 is sent. Without a purchase the attribute is left out.
  if (last)
    SetAttribute("days_since_last_purchase",
                 double(-TimedBonusManager::GetInstance()->TimeUntil(*last).Days()));
}

void TellFacebookLogin() {
  SetAttribute("facebook_login", FlagText(AuthManager::GetInstance()->IsFacebookLoggedIn()));
}

void TellAll(const StartUpInfo& info) {
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  // The user is named first, so that the attributes after it are set for this account.
  The<PushService>().IdentifyUser(info.accountSupportCode);
  SetAttribute("level", double(player->currentLevel));
  TellBalances();
  TellPurchases(player->lifeTimeSpend, player->lastPurchaseDate);
  TellFacebookLogin();
}

}  // namespace

void NotificationManager::Awake() {
  Manager::Awake();
  The<PushService>().launchedFromNotification.Subscribe(*this,
                                                        [this](const auto& launch) { HandleLaunch(launch); });
  The<PushService>().reward.Subscribe(*this, &NotificationManager::HandleReward);
  EventManager::AppStart.AddListener(*this, [this](const std::shared_ptr<const StartUpInfo>& info) {
    TellAll(*info);
    // The attributes are told at each start-up answer, but the routes are registered only at the
    // first.
    if (!std::exchange(initialized, true)) RegisterRoutes();
  });
  // Lets the triggers that are waiting in `coOpenTrigger` go on.
  EventManager::SubViewLoaded.Subscribe(*this, [this] { hasFirstPage = true; });
  EventManager::DailyBonusComplete.Subscribe(*this, [this] {
    RemindOf("Daily Bonus", NOTIF_MSG_DAILY_BONUS_KEY, "NOTIF_DAILY_BONUS_MESSAGE",
             [] { return TimedBonusManager::GetInstance()->GetSecondsUntilDailyBonusIsReady(); });
  });
  EventManager::HourlyBonusComplete.Subscribe(*this, [this] {
    RemindOf("HourlyBonus", NOTIF_MSG_HOURLY_BONUS_KEY, "NOTIF_HOURLY_BONUS_MESSAGE",
             [] { return TimedBonusManager::GetInstance()->SecondsToHourlyBonus(); });
  });
  WatchThePlayer();
}

// Keeps the attributes current between two start-ups, each event sending only what it concerns.
// The last game is told here alone, as `TellAll` doesn't send it.
void NotificationManager::WatchThePlayer() {
  EventManager::UpdatedUserLevel.Subscribe(*this, [](int level) { SetAttribute("level", double(level)); });
  EventManager::BalancesUpdate.Subscribe(*this, [] { TellBalances(); });
  EventManager::FacebookLoginChange.Subscribe(*this, [] { TellFacebookLogin(); });
  EventManager::GameEntered.Subscribe(*this,
                                      [](const std::string& game) { SetAttribute("last_game", game); });
  EventManager::PurchaseHistoryUpdate.Subscribe(
      *this, [](Decimal spend, DateTime last) { TellPurchases(spend, last); });
}

bool NotificationManager::ArePushNotificationsActive() const {
  const PushNotificationState state = The<PushService>().State();
  return state == PushNotificationState::Enabled || state == PushNotificationState::Provisional;
}

void NotificationManager::RegisterRoutes() {
  using Route = Callback<PushService::Texts>;
  PushService& push = The<PushService>();
  // The part after the colon names the piece of the link that is handed over: "/coupons/ABC" gives
  // "ABC" as `couponcode`, and "coupon/ABC" goes on to the bridge manager, as a deep link would.
  push.RegisterRoute(
      "/coupons/:couponcode", "Coupon", "Open to a Coupon Collect Dialog", [](PushService::Texts link) {
        Trace("Open to a Coupon Collect Dialog");
        NativeBridgeManager::GetInstance()->OnAppLaunchByDeepLink("coupon/" + link["couponcode"]);
      });
  push.RegisterRoute(
      "/trigger/:location", "Trigger", "Trigger a configured blocker or video",
      Route(*this, [this](PushService::Texts link) { StartTask(coOpenTrigger(link["location"])); }));
}

/// What hangs on a location is known, and can be shown, only when the start is over.
FrameTask NotificationManager::coOpenTrigger(std::string location) {
  // The location is taken by value, because the task outlives the link it came from while it waits
  // for the first page.
  Trace("Trigger Event - " + location);
  co_await Until([this] { return hasFirstPage; });
  PromoManager::GetInstance()->TriggerLocationForEvents(location);
}

void NotificationManager::HandleReward(PushRewardStatus status, const PushService::Texts& amounts) {
  switch (status) {
    case PushRewardStatus::GrantReward:
      for (const auto& [name, text] : amounts) {
        Trace(fmt::format("Reward of {} {}", text, name));
        // The service has told the server, which has paid.
        const std::optional<std::int64_t> chips = ParseLongWhole(text);
        // "credits" with "5000" queues a dialog for 5000 chips; an amount under another name, or
        // one that can't be parsed, is only traced. The dialog adds nothing to the balance itself:
        // when it is done with, the balances are fetched.
        if (chips && name == "credits")
          QueueChipGift(*chips, {*this, [this] { StartTask(coFetchBalances()); }});
      }
      return;
    case PushRewardStatus::AlreadyClicked:
      return QueueGiftNotice(
          {.useKeys = true, .title = "DIALOG_COUPON_ERROR1_TITLE", .message = "DIALOG_COUPON_REDEEMED"});
    case PushRewardStatus::TooManyClicks:
      return QueueGiftNotice({.useKeys = true,
                              .title = "DIALOG_COUPON_MAXOUT_TITLE",
                              .message = "DIALOG_COUPON_MAXOUT",
                              .type = DialogType::Information});
    case PushRewardStatus::Expired:
      return QueueGiftNotice({.useKeys = true,
                              .title = "DIALOG_COUPON_ERROR2_TITLE",
                              .message = "DIALOG_COUPON_EXPIRED",
                              .type = DialogType::Information});
    // Other statuses show the player nothing.
    default:
      return;
  }
}

void NotificationManager::HandleLaunch(const PushService::Launch& launch) const {
  // Only a return to a game that has been paused is logged as an event; other launches are just
  // traced.
  if (hasBeenPaused) {
    UniversalAnalyticsManager::LogEvent(
        TrackingCommon::GameOpenedViaLocalNotification,
        {{"st1", "Notification"}, {"st2", launch.creativeName}, {"st3", "Re-Enter"}, {"n", "click"}});
  }
  Trace(fmt::format("OnLaunchedFromNotification: {} - {} Incentivized? {}", launch.creativeId,
                    launch.scheduleId, FlagText(launch.isIncentivized)));
}

// Replaces the reminder for a creative. The old one is canceled first, because the map holds one
// id for each creative: a new schedule would overwrite the old id, and the old reminder could no
// longer be found. The texts are kept as bare pointers until the reply, so they must be constants.
void NotificationManager::RemindOf(const char* bonus, const char* creativeId, const char* messageKey,
                                   float (*secondsLeft)()) {
  Trace(fmt::format("{} - local notification set in {}", bonus, secondsLeft()));
  CancelNotification(creativeId, [=, this] {
    // The time is asked for again, since waiting for the reply has used some of it. The fraction
    // is cut off: 3599.8 becomes 3599.
    ScheduleLocalNotification(creativeId, Localized(messageKey), std::int64_t(secondsLeft()));
  });
}

// Wraps what is to be done with a reply so that its status and its notifications are traced first.
// `act` may be left out when the trace is enough.
PushService::Replied NotificationManager::OnReply(const char* action,
                                                  std::function<void(const PushService::Reply&)> act) {
  return Callback<PushService::Reply>(*this, [action, act](const PushService::Reply& reply) {
    Trace(fmt::format("Notifications {}: {}", action, NameOf(reply.status)));
    for (const auto& [scheduleId, creativeId] : reply.notifications) {
      Trace(fmt::format("Notification {} with scheduleID:{} has been {}.", creativeId, scheduleId, action));
    }
    if (act) act(reply);
  });
}

void NotificationManager::ScheduleLocalNotification(const std::string& creativeId, const std::string& message,
                                                    std::int64_t seconds) {
  if (The<DeviceFacts>().RunsInEditor()) return;
  The<PushService>().Schedule(creativeId, message, seconds,
                              OnReply("scheduled", [](const PushService::Reply& reply) {
                                if (reply.status != PushReplyStatus::Ok) return;
                                // The map is read only now, as other replies may have changed it
                                // since the request. The pairs are turned round: a reply of
                                // schedule "s1" for creative "c1" is stored as "c1" to "s1", the
                                // way `CancelNotification` looks it up.
                                Json scheduled = Scheduled();
                                for (const auto& [scheduleId, creative] : reply.notifications)
                                  scheduled.Set(creative, scheduleId);
                                Remember(scheduled);
                              }));
}

void NotificationManager::ScheduleLocalNotificationForDateTime(const std::string& creativeId,
                                                               const std::string& message, DateTime time) {
  ScheduleLocalNotification(creativeId, message,
                            std::int64_t(TimedBonusManager::GetInstance()->TimeUntil(time).TotalSeconds()));
}

void NotificationManager::ScheduleNotificationForOtherUsers(const std::string& creativeId,
                                                            std::int64_t seconds,
                                                            const std::vector<std::string>& userIds) {
  if (The<DeviceFacts>().RunsInEditor()) return;
  // No `act` is given, so these schedules aren't remembered, and `CancelNotification` can't find
  // them by their creative.
  The<PushService>().ScheduleForUsers(creativeId, seconds, userIds, OnReply("scheduled"));
}

// `completion` runs whether or not the cancel succeeds, which lets `RemindOf` schedule anew in
// either case. When no id is remembered for the creative, it runs at once, before this method
// returns.
void NotificationManager::CancelNotification(const std::string& creativeId, const Callback<>& completion) {
  // Copied into a string of its own, because the parsed map is gone at the end of this line.
  const std::string scheduleId(Scheduled()[creativeId].Text());
  if (scheduleId.empty()) return completion();
  The<PushService>().Cancel(scheduleId,
                            OnReply("canceled", [creativeId, completion](const PushService::Reply& reply) {
                              Json scheduled = Scheduled();
                              // The id is dropped only after a confirmed cancel, so a failed one
                              // can be tried again. The store is written only if there was an
                              // entry to remove.
                              if (reply.status == PushReplyStatus::Ok && scheduled.Remove(creativeId))
                                Remember(scheduled);
                              completion();
                            }));
}

void NotificationManager::CancelAllLocalNotifications(const Callback<>& completion) {
  if (The<DeviceFacts>().RunsInEditor()) return;
  The<PushService>().CancelAll(OnReply("canceled", [completion](const PushService::Reply&) {
    // The map is emptied before `completion` runs, so whatever that schedules is added to a clean
    // map and isn't wiped afterwards.
    Remember(Json::Object());
    completion();
  }));
}

}  // namespace Velmora
