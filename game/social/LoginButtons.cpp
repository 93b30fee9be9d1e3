/*
 * Opens or queues the log-in benefits dialog, and runs the buttons that sign a player in or out.
 * The shared button code asks `GetService` for its service, whose flags and texts are a snapshot
 * of that moment. A press only starts the log-in or log-out; the outcome comes back through the
 * events subscribed to in `Start`, which switch the button on again, change its text or close its
 * dialog. `lastFacebookConnectLocation` is shared through `FacebookManager`: `AskToLogIn` writes
 * it before it shows the dialog, as a login button reports it in `Start`.
 */
#include "game/social/LoginButtons.h"

#include "engine/scene/ClassTable.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/localization/Language.h"
#include "game/social/AuthManager.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/facebook/FacebookManager.h"

namespace Velmora {

void AskToLogIn(const std::string& connectLocation) {
  FacebookManager::GetInstance()->lastFacebookConnectLocation = connectLocation;
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main", LOGIN_BENEFITS_DIALOG, {},
                                                        {.tag = DialogTagEnum::FacebookLogin});
}

void LogInWithFacebook() {
  // An Apple log-in counts here too. The empty location replaces whatever an earlier caller has
  // left there.
  if (AuthManager::GetInstance()->IsAnyAuthLoggedIn()) return AskToLogIn("");
  FacebookManager::GetInstance()->Login();
}

void SignInButton::Describe(ClassTable& table) {
  ScalingButton::Describe(table);
  table.Fields<&SignInButton::dialogToClose>();
}

void SignInButton::ButtonPressed(bool playSound, bool fireEvent) {
  ScalingButton::ButtonPressed(playSound, fireEvent);
  const auto open = [] {
    ChoreographyManager::GetInstance()->AddDialogSequence("main", LOGIN_BENEFITS_DIALOG, nullptr,
                                                          {.priority = PriorityConfig::MUST_SHOW_DIALOG});
  };
  if (!dialogToClose) return open();
  // Set before `OnClose`, because closing is what leads to the callback. Without a dialog to
  // close, the sequence is queued at once.
  dialogToClose->dismissedCallback = open;
  dialogToClose->OnClose(true);
}

void SocialLoginButton::Describe(ClassTable& table) {
  ScalingButton::Describe(table);
  table.Fields<&SocialLoginButton::BI_LastConnect_Source, &SocialLoginButton::dialogToClose>();
}

void SocialLoginButton::Start() {
  ScalingButton::Start();
  const Service service = GetService();
  const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
  facebook->lastFacebookConnectSource = BI_LastConnect_Source;
  UniversalAnalyticsManager::LogEvent(
      service.viewEvent, {{"st2", BI_LastConnect_Source}, {"st3", facebook->lastFacebookConnectLocation}});
  service.login->OnLogin.Subscribe(*this, &SocialLoginButton::CloseDialog);
  // A press has switched the button off. Without these two, a cancelled or failed attempt would
  // leave it off, as no change of log-in follows.
  service.login->OnLoginCancelled.Subscribe(*this, [this] { Enable(true); });
  service.login->OnLoginFailed.Subscribe(*this, [this] { Enable(true); });
  // The handler calls `GetService` again instead of capturing `service`, whose `isLoggedIn` and
  // texts would be those from the time of `Start`.
  service.loginChange.Subscribe(*this, [this](bool isLoggedIn) {
    Enable(true);
    ShowState(isLoggedIn);
    // Comes after `Enable(true)`, which has just shown the normal backer. After a Facebook log-in
    // the button looks grey and yet can be pressed, so that the player can disconnect.
    if (GetService().greysAtLogin) ShowBacker(!isLoggedIn);
    if (!isLoggedIn && GetService().closesDialogAtLogout) CloseDialog();
  });
  ShowState(service.isLoggedIn);
  // With Apple logged in, the Facebook button starts switched off, and the other way round.
  Enable(!service.isOtherLoggedIn);
}

void SocialLoginButton::ButtonPressed(bool playSound, bool fireEvent) {
  ScalingButton::ButtonPressed(playSound, fireEvent);
  // Off before the service is called, so that a second press can't start another attempt while the
  // first is running.
  Enable(false);
  if (ButtonPressedEvent.HasSubscribers() || !OnPressed.calls.empty()) return CloseDialog();
  const Service service = GetService();
  service.isLoggedIn ? service.login->Logout() : service.login->Login();
}

void SocialLoginButton::Enable(bool enable) {
  SetButtonEnabled(enable);
  ShowBacker(enable);
}

// The two children are opposites: true shows "Backer" and hides "BackerDisabled". A template may
// lack either.
void SocialLoginButton::ShowBacker(bool enable) {
  if (const auto backer = Object()->Find("Backer")) backer->SetActive(enable);
  if (const auto backer = Object()->Find("BackerDisabled")) backer->SetActive(!enable);
}

void SocialLoginButton::ShowState(bool isLoggedIn) {
  if (label) SetButtonText(isLoggedIn ? GetService().disconnectText : GetService().signInText);
}

void SocialLoginButton::CloseDialog() {
  if (dialogToClose) dialogToClose->OnClose(true);
}

SocialLoginButton::Service FacebookLoginButton::GetService() const {
  return {.login = FacebookManager::GetInstance(),
          .loginChange = EventManager::FacebookLoginChange,
          .viewEvent = TrackingCommon::FacebookLoginView,
          .isLoggedIn = AuthManager::GetInstance()->IsFacebookLoggedIn(),
          .isOtherLoggedIn = AuthManager::GetInstance()->IsAppleLoggedIn(),
          .signInText = Localized("SOCIAL_SIGN_IN_FACEBOOK"),
          .disconnectText = Localized("SOCIAL_DISCONNECT_FACEBOOK"),
          .greysAtLogin = true};
}

SocialLoginButton::Service AppleLoginButton::GetService() const {
  return {.login = SignInWithAppleManager::GetInstance(),
          .loginChange = EventManager::AppleLoginChange,
          .viewEvent = TrackingCommon::AppleLoginView,
          .isLoggedIn = AuthManager::GetInstance()->IsAppleLoggedIn(),
          .isOtherLoggedIn = AuthManager::GetInstance()->IsFacebookLoggedIn(),
          .signInText = Localized("SOCIAL_SIGN_IN_APPLE"),
          .disconnectText = Localized("SOCIAL_DISCONNECT_APPLE"),
          .closesDialogAtLogout = true};
}

}  // namespace Velmora
