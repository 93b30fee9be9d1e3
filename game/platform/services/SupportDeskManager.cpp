/*
 * Connects the game to the support desk and decides under which user the desk knows the player.
 * `Initialize` installs the desk from the configured settings, and from then on each Facebook
 * login, logout or failed login passes through `SetUserInfo`, which signs the player in afresh.
 * The help button leads to `InitializeFAQ`, which opens the desk's pages with facts about the
 * player attached, or an information dialog if that can't be done. What the desk reports back is
 * written to the log.
 */
#include "game/platform/services/SupportDeskManager.h"

#include <fmt/format.h>

#include "engine/device/DeviceFacts.h"
#include "engine/device/SupportDesk.h"
#include "engine/value/Text.h"
#include "engine/world/Log.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/net/NetworkManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/social/AuthManager.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

// The bounds are exclusive and must stay in ascending order, because `DetermineMonetizeLevelTag`
// takes the first one that lies above the spend.
constexpr struct {
  int belowDollars;
  const char* tag;
} SPENDERS[] = {{500, "c_mon"}, {2000, "b_mon"}, {5000, "a_mon"}};
constexpr int MOST_SESSIONS_OF_A_NEW_PLAYER = 5;

/// What the log says of the desk's messages. What the player has written stays out of it.
constexpr std::pair<const char*, const char*> MESSAGES[] = {
    {"supportSessionBegan", "A support session began"},
    {"supportSessionEnded", "The support session ended"},
    {"newConversationStarted", "A conversation started"},
    {"userRepliedToConversation", "The user replied"},
    {"conversationEnded", "The conversation ended"},
    {"alertToRateAppAction", "User action on alert :{}"},
    {"didReceiveNotificationCount", "Notification async count : {}"},
    {"didReceiveInAppNotificationCount", "In-app Notification count : {}"},
    {"didReceiveUnreadMessagesCount", "Unread message count : {}"},
    {"didCheckIfConversationActive", "Conversation active : {}"},
    {"userCompletedCustomerSatisfactionSurvey", "Customer satisfaction information : {}"},
};

constexpr KQLog::Category Trace{KQLog::LogFilter::PLAYER};

// A message found neither here nor in `MESSAGES` is dropped without a trace. A line without "{}"
// loses its detail, while "didReceiveUnreadMessagesCount" with "3" gives "Unread message count :
// 3".
void LogMessage(const std::string& name, const std::string& detail) {
  if (name == "displayAttachmentFile") {
    const bool isUri = ToLower(detail).starts_with("content://");
    return Trace(fmt::format("Attachment downloaded, {} : {}", isUri ? "Uri" : "file path", detail));
  }
  for (const auto& [known, line] : MESSAGES) {
    if (name == known) Trace(Replace(line, "{}", detail));
  }
}

}  // namespace

void SupportDeskManager::Initialize() {
  const ServiceSettings& settings = ConfigManager::getConfigModel().services;
  // Without a platform id nothing is installed or subscribed and `isSupportDeskInitialized` stays
  // false, so `InitializeFAQ` goes straight to its dialog.
  if (settings.supportPlatformId.empty()) return;
  SupportDesk& desk = The<SupportDesk>();
  desk.RequestUnreadMessageCount();
  try {
    desk.Install(settings.supportPlatformId, settings.supportDomain,
                 Json::Object({{"enableLogging", "yes"}, {"screenOrientation", 0}}));
  } catch (...) {
    LogCaught("Installing the support desk");
  }
  desk.message.Subscribe(*this, LogMessage);
  desk.RequestUnreadMessageCount();
  SetUserInfo();
  isSupportDeskInitialized = true;
  Trace("The support desk is initialising");

  const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
  facebook->OnLogin.Subscribe(*this, [] {
    Trace("FacebookLoginSuccess - SetFacebookUserInfoForm called.");
    SetUserInfo();
  });
  facebook->OnLogout.Subscribe(*this, [] { HandleLogout(); });
  // A failed login counts as a logout: the desk's user is set again from whatever `CurrentUser`
  // then holds.
  facebook->OnLoginFailed.Subscribe(*this, [] { HandleLogout(); });
}

void SupportDeskManager::SetUserInfo() {
  const auto& user = FacebookManager::GetInstance()->CurrentUser();
  // The old session ends before the new one starts, even when the user is the same. The id is the
  // support code in either case; a Facebook login changes just the name and the email.
  The<SupportDesk>().Logout();
  The<SupportDesk>().Login({.userId = PlayerProgressManager::GetInstance()->accountSupportCode,
                            .userName = user ? user->name : "AnonymousUser",
                            .userEmail = user ? user->email : ""});
}

void SupportDeskManager::HandleLogout() {
  Trace("The support desk goes back to the anonymous user");
  The<SupportDesk>().ClearBreadcrumbs();
  SetUserInfo();
}

void SupportDeskManager::InitializeFAQ() {
  // The order matters: `ShowFAQs` is tried only once the desk is set up, and its own false also
  // ends in the dialog.
  if (isSupportDeskInitialized && ShowFAQs()) return;
  DialogManager::GetInstance()->ShowDialog({.useKeys = true,
                                            .title = "HELP_FAQ",
                                            .message = "HELP_FAQ_UNAVAILABLE",
                                            .type = DialogType::Information});
}

bool SupportDeskManager::ShowFAQs() {
  // The support code may have changed since `Initialize`, which can run with the one remembered
  // from the last run, so the user is set again before a ticket can be written.
  SetUserInfo();
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  Trace("Opening the FAQ for " + player->accountId);
  Json metadata = Json::Object();
  for (const auto& [name, value] : player->ExtractSupportMetaData()) metadata.Set(name, value);
  metadata.Set("clientversion", fmt::format("{} [{}]", ConfigManager::GetClientVersion(),
                                            ConfigManager::getConfigModel().enviroment));
  return The<SupportDesk>().ShowFAQs(Json::Object({{"fullPrivacy", "no"}, {"customMetadata", metadata}}));
}

// Zero or less gives "non_mon", 499.99 gives "c_mon", 500 is no longer below the first bound and
// gives "b_mon", and 5000 passes all bounds and gives "vip".
std::string SupportDeskManager::DetermineMonetizeLevelTag(Decimal lifeTimeSpend) {
  if (lifeTimeSpend <= 0) return "non_mon";
  for (const auto& [belowDollars, tag] : SPENDERS) {
    if (lifeTimeSpend < belowDollars) return tag;
  }
  return "vip";
}

std::vector<std::string> SupportDeskManager::PopulateTagsData() {
  Trace("This is the current device model" + The<DeviceFacts>().model);
  std::vector<std::string> tags{
      AuthManager::GetInstance()->IsFacebookLoggedIn() ? "fb_connect" : "anon",
      DetermineMonetizeLevelTag(PlayerProgressManager::GetInstance()->lifeTimeSpend)};
  // The bound is inclusive: the fifth session still carries the tag, the sixth doesn't. The list
  // thus has four tags for a new player and three for others.
  if (NetworkManager::GetInstance()->SessionCount() <= MOST_SESSIONS_OF_A_NEW_PLAYER)
    tags.emplace_back("new_player");
  tags.emplace_back("googleplay");
  return tags;
}

void URLButton::Start() {
  Component::Start();
  // Without a scaling button on the same object nothing is subscribed, and the component does
  // nothing.
  if (const Ref<ScalingButton> button = Object()->Get<ScalingButton>()) {
    button->ButtonPressedEvent.Subscribe(*this, [] { SupportDeskManager::GetInstance()->InitializeFAQ(); });
  }
}

}  // namespace Velmora
