#include "game/startup/AnalyticsSetUp.h"

#include "engine/device/DeviceFacts.h"
#include "engine/value/json/JsonType.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/RecordStreamManager.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/net/NetworkManager.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/social/facebook/FacebookManager.h"

namespace Velmora {
namespace {

Ref<PlayerProgressManager> Player() { return PlayerProgressManager::GetInstance(); }

void AddRecordParameters(RecordStreamManager& records) {
  const DeviceFacts& device = The<DeviceFacts>();
  const std::pair<const char*, std::string> fixed[] = {
      {"app", "qdk"},
      {"GV", ConfigManager::GetClientVersion()},
      {"GS", NativeBridgeManager::GetPlatform()},
      {"DT", NameOf(device.kind)},
      {"DM", device.model},
      {"DID", device.uniqueId},
      {"GE", ConfigManager::getConfigModel().enviroment},
      {"DS", Device::IsRunningOnTablet() ? "tablet" : "phone"},
  };
  const std::pair<const char*, Json (*)()> changing[] = {
      {"FB",
       [] {
         return Json(FacebookManager::GetInstance()->CurrentUser().value_or(FacebookUserInfo()).userId);
       }},
      {"timestamp",
       [] { return Json(UniversalAnalyticsManager::GetInstance()->ServerTime().UnixMilliseconds()); }},
      {"IP", [] { return Json(The<PublicAddress>().text); }},
      {"S", [] { return Json(NetworkManager::GetInstance()->SessionCount()); }},
      {RecordStreamManager::SUPPORT_CODE, [] { return Json(Player()->accountSupportCode); }},
      {"l", [] { return Json(Player()->currentLevel); }},
      {"SID", [] { return Json(Player()->sessionId); }},
      {"CP", [] { return ToJson(Player()->CreditsBalance()); }},
      {"XP", [] { return ToJson(Player()->ExperienceBalance()); }},
      {"LP", [] { return ToJson(Player()->LoyaltyBalance()); }},
  };
  for (const auto& [name, value] : fixed) records.AddStaticParameter(name, value);
  for (const auto& [name, get] : changing) records.AddDynamicParameter(name, get);
}

void LogUnlock(TrackingBlackjack unlock) {
  UniversalAnalyticsManager::LogEvent(
      unlock, {{"st2", BlackjackGameManager::GetInstance()->GetLocationForAnalytics()}});
}

}  // namespace

void AnalyticsSetUp::Awake() {
  Component::Awake();
  AddRecordParameters(The<RecordStreamManager>());

  using Hub = BlackjackEventManager;
  const std::pair<const WorldEvent<>&, TrackingBlackjack> unlocks[] = {
      {Hub::BetMaxUnlocked, TrackingBlackjack::BetMaxUnlock},
      {Hub::BoldPlayUnlocked, TrackingBlackjack::BoldPlayUnlock},
      {Hub::CollectiblesUnlocked, TrackingBlackjack::CollectionUnlocked},
      {Hub::SeatLeftUnlocked, TrackingBlackjack::LeftSeatUnlock},
      {Hub::SeatRightUnlocked, TrackingBlackjack::RightSeatUnlock},
  };
  for (const auto& [event, unlock] : unlocks) event.Subscribe(*this, [unlock] { LogUnlock(unlock); });
  Hub::GameUnlocked.Subscribe(*this, [](const std::string& game) {
    if (const auto unlock = AnalyticsConfig::GetBlackJackTrackingEventForGameUnlock(game))
      return LogUnlock(*unlock);
    // No fault: video poker, for one, has no record of its own.
    KQLog::LogWithFilter(KQLog::LogFilter::ANALYTICS,
                         "Game Unlocked Event seen for unknown game for BI to Track - " + game);
  });
}

}  // namespace Velmora
