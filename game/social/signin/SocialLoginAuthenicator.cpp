/*
 * Turns the log-in and log-out events of Facebook and Apple into a change of whose account is
 * played. A log-in runs coAssociate, which asks the server and goes on to the welcome, to the
 * choice between two accounts, or to coFail; a log-out runs coLogOut. They share the handle
 * `road`, so a newer one replaces an older. AuthManager is told of the identity first, and
 * coSyncAccount then waits for the next session, counted in `sessionsBegun`. While `asking` runs,
 * a log-in is taken as an answer to that question instead.
 */
#include "game/social/signin/SocialLoginAuthenicator.h"

#include <fmt/format.h>

#include "engine/tasks/Answer.h"
#include "engine/text/Markup.h"
#include "engine/value/Text.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/WaitingAlerts.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/net/NetworkManager.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Account.h"
#include "game/net/models/StartUpInfo.h"
#include "game/rewards/BuyerDetails.h"
#include "game/social/AuthManager.h"
#include "game/social/SocialNetworkAuthenticationProvider.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/social/signin/AccountChoiceDialogs.h"
#include "game/social/signin/SignInAgainDialog.h"
#include "game/social/signin/WelcomeDialogs.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/MainView.h"
#include "game/views/NetworkEventHandler.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using enum SocialService;

constexpr double LONGEST_SDK_START_SECONDS = 10;

constexpr auto LoginOf = AuthManager::LoginOf;

constexpr KQLog::Category Trace{KQLog::LogFilter::AUTHENTICATION};

void LogSuccess(SocialService service, std::int64_t chips) {
  UniversalAnalyticsManager::LogEvent(
      service == Facebook ? TrackingCommon::FacebookLoginSuccess : TrackingCommon::AppleLoginSuccess,
      {{"v", std::to_string(chips)}});
}

void AnnounceChange(SocialService service, bool isLoggedIn) {
  (service == Facebook ? EventManager::FacebookLoginChange : EventManager::AppleLoginChange)
      .Raise(isLoggedIn);
}

std::string Connecting(SocialService service) {
  return Localized("SOCIAL_CONNECTING", std::string(NameOf(service)));
}

template <class T>
Task<Ref<T>> coOpen(std::string name, DialogTagEnum tag = DialogTagEnum::FacebookLogin) {
  return DialogManager::coOpen<T>("main", "prefabs/Dialogs/" + name, tag);
}

FrameTask coShowLoginError(SocialService service, std::string error) {
  // Input is enabled and the view unlocked before the first await, so this happens even when the
  // dialog can't be opened.
  GuiWidgetManager::GetInstance()->EnableInput(true);
  EventManager::OnUnlockView();
  co_await coHideWaitingAlert();
  Trace(fmt::format("{} Login Error dialog shown!", NameOf(service)));
  const Ref<Dialog> dialog = co_await coOpen<Dialog>("GenericError", DialogTagEnum::None);
  if (!dialog) co_return;
  // The text comes with the event; escaped, a stray tag in it is shown rather than read as markup.
  dialog->BuildDialog(
      {.title = Localized("SOCIAL_ERROR_TITLE"), .message = EscapeMarkup(error), .hideCloseButton = true});
}

void QueueAssociationFailure() {
  // Title and message are given as localization keys here, not as finished text, hence useKeys.
  ChoreographyManager::GetInstance()->AddDialogSequence(
      {.useKeys = true,
       .title = "SOCIAL_FAILED_TITLE",
       .message = "SOCIAL_FAILED_MESSAGE",
       .tag = DialogTagEnum::FacebookLogin,
       .type = DialogType::Information},
      {.priority = PriorityConfig::MUST_SHOW_DIALOG, .viewIndependent = true});
}

// Cancels the service's own log-in first and queues the failure dialog last, when the waiting
// alert has gone. `what` serves only the log line.
FrameTask coFail(SocialService service, std::string what = "account") {
  Trace(fmt::format("Server failed to associate {}.  Logging out of {}.  Try again!", what,
                    ToLower(NameOf(service))));
  // Facebook's may have ended while the server was asked.
  if (service == Apple || FacebookManager::GetInstance()->IsLoggedIn()) LoginOf(service)->CancelLogin();
  co_await coHideWaitingAlert();
  QueueAssociationFailure();
}

/// Apple's own token soon ends; the one by which the server knows the player is not to be had without a
/// session.
FrameTask coRenewAppleToken() {
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  const std::string jwt = auth->GetApple().value_or(AppleAuthToken()).jwt;
  const auto preview = co_await GameServer::GetInstance()->LinkAccount_GetAppleAssociationPreviewData(jwt);
  // Without a preview the old token stays, and coSignInAgain finishes the log-in all the same.
  if (!preview) co_return;
  auth->PrepAuthToUseApple(preview->previewAppleToken);
  auth->StoreLoginInfo(Apple);
}

}  // namespace

FrameTask SocialLoginAuthenicator::Init() {
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  auth->StartTask(auth->ValidateApple());
  auth->SignInNeeded.Subscribe(*this, [this] {
    // One question at a time: when SignInNeeded is raised again while the first is open, no second
    // dialog is started.
    if (!asking.IsRunning()) asking = StartTask(coAskToSignInAgain());
  });
  The<AuthenticationProviderFactory>().RegisterProvider(
      SocialNetworkAuthenticationProvider::CreateRegistered);
  // coSyncAccount compares this count with the one it saw at its start. 0 means that no session
  // has begun in this run.
  EventManager::AppInitComplete.AddListener(*this, [this] { ++sessionsBegun; });
  Listen(Facebook);
  Listen(Apple);

  // Runs beside Init and is not awaited: it waits for the first session, which comes only after
  // Init, so awaiting it here would block the start.
  StartTask(coEndUnfinishedLogin());
  const double latest = RealTime() + LONGEST_SDK_START_SECONDS;
  // Passes at once unless the identity is Facebook's. Otherwise it waits for the SDK, but not for
  // ever: begun at 3.0 s, it gives up at the first check past 13.0 s.
  co_await Until([auth, latest] {
    return auth->Identity() != Facebook || FacebookManager::GetInstance()->IsSdkReady() ||
           RealTime() > latest;
  });
}

FrameTask SocialLoginAuthenicator::coEndUnfinishedLogin() {
  const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
  co_await Until([this, facebook] { return sessionsBegun > 0 && facebook->IsSdkReady(); });
  // While `road` runs the user is left alone, because coAssociate may be about to use his access
  // token.
  if (!AuthManager::GetInstance()->IsFacebookLoggedIn() && !road.IsRunning()) facebook->DropUser();
}

void SocialLoginAuthenicator::Listen(SocialService service) {
  const Ref<SocialLogin> login = LoginOf(service);
  login->OnLoginStart.Subscribe(
      *this, [service] { EventManager::OnShowWaitingAlert(true, Connecting(service), {}); });
  login->OnLogin.Subscribe(*this, [this, service] {
    // Without an open question this is a new log-in. With one, another person is refused and the
    // question stays, while the same person ends it and gets a new session.
    if (!asking.IsRunning()) return ReplaceTask(road, coAssociate(service));
    if (!AuthManager::GetInstance()->IsSamePerson(service)) return RefuseAnother(service);
    // Stopped before the dialog is dismissed, so that coAskToSignInAgain can't go on and restart
    // the session beside coSignInAgain.
    asking.Stop();
    ReplaceTask(road, coSignInAgain(service));
  });
  login->OnLoginFinished.Subscribe(*this, [service] { AnnounceChange(service, true); });
  // This also ends a welcome or a choice of accounts that is still waiting for the player on
  // `road`.
  login->OnLogout.Subscribe(*this, [this, service] { ReplaceTask(road, coLogOut(service)); });
  // Started on its own and not on `road`, so that showing an error doesn't end a log-in or log-out
  // under way.
  login->OnLoginFailed.Subscribe(
      *this, [this, service](const std::string& error) { StartTask(coShowLoginError(service, error)); });
  login->OnLoginCancelled.Subscribe(*this, [] { EventManager::OnHideWaitingAlert({}); });
}

FrameTask SocialLoginAuthenicator::coSyncAccount(std::string message) {
  // Taken before accountSync is called, so that a session which begins during the call is seen
  // too. With 2 here, the wait ends at 3. It has no time limit, so callers do beforehand what must
  // not depend on a session.
  const int before = sessionsBegun;
  // The first session has the loading screen.
  if (before > 0) EventManager::OnShowWaitingAlert(true, message, {});
  // The player has to reach the terms of service, so the alert goes when they are pending. The
  // subscription ends with this scope.
  const ScopedSubscription forTheTerms =
      EventManager::AppStart.AddListener(*this, [](const std::shared_ptr<const StartUpInfo>& info) {
        if (info->pendingTermsOfService) EventManager::OnHideWaitingAlert({});
      });
  The<SessionPorts>().accountSync({});
  co_await Until([this, before] { return sessionsBegun > before; });
  EventManager::OnHideWaitingAlert({});
}

FrameTask SocialLoginAuthenicator::coAssociate(SocialService service) {
  Trace(fmt::format("on{}Login seen, associating account", NameOf(service)));
  const Ref<GameServer> server = GameServer::GetInstance();
  // The server call runs this before it links. The second argument marks the identity as still
  // being linked, which lasts until coSettleLink calls LinkConfirmed.
  const auto beforeLinking = [service] { AuthManager::GetInstance()->StoreLoginInfo(service, true); };
  std::optional<Association> outcome;
  if (service == Facebook) {
    outcome = co_await server->AssociateFacebookAccount(FacebookManager::GetInstance()->AccessToken(),
                                                        MigrationStrategy::MigrateNone, beforeLinking);
  } else {
    // Precondition: the Apple user is set by the time OnLogin is raised, since value() has no
    // fallback.
    const SignInWithAppleUser user = SignInWithAppleManager::GetInstance()->currentAppleUser.value();
    outcome = co_await server->AssociateAppleAccount(user.identityToken, user.firstName, user.lastName,
                                                     beforeLinking);
  }
  // This is no failure: the identity opens another account, so the player decides, and
  // coChooseAccount also ends the log-in.
  if (outcome == Association::HasAccount) {
    co_await coChooseAccount(service);
    co_return;
  }
  // An empty outcome skips coSettleLink, and with it the sync, and goes straight to coFail.
  const bool isLinked = outcome && co_await coSettleLink(service, *outcome);
  co_await (isLinked ? coWelcome(service) : coFail(service));
}

// Only Refused skips the sync; the other outcomes wait for a session under the identity. The
// answer is read from AuthManager at the end and not taken from the outcome, as the log-in may
// have been lost during that wait.
Task<bool> SocialLoginAuthenicator::coSettleLink(SocialService service, Association outcome) {
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  if (outcome == Association::Made) auth->LinkConfirmed();
  if (outcome == Association::Refused) {
    auth->Forget();
  } else {
    Trace(fmt::format("on{}Login - Account is not associated, updating Account Connection", NameOf(service)));
    co_await coSyncAccount(Connecting(service));
  }
  co_return auth->IsAnyAuthLoggedIn();
}

FrameTask SocialLoginAuthenicator::coWelcome(SocialService service) {
  const std::shared_ptr<CredentialsResponse> response = GameServer::GetInstance()->credentialsResponse;
  // With no response the award counts as 0, and the welcome is shown without the bonus dialog.
  const std::int64_t chips = response ? response->creditsAwarded.ToInt64() : 0;
  // With 500 chips, 500 are held back for either service. With 0, Apple still gets a call with 0
  // if there is a response, and Facebook gets none.
  if (chips > 0 || (service == Apple && response)) {
    Trace(fmt::format("First time {} login CreditsAwarded = {}", service == Facebook ? "Facebook" : "apple",
                      chips));
    // The balance has them already; the meter is to get them from the dialog that gives them. With Apple it
    // is brought up to date also when there are none.
    ViewManager::GetInstance()->GetMainView()->HoldBackChips(chips);
  }
  LogSuccess(service, chips);
  co_await coHideWaitingAlert();

  const Ref<DeviceSyncedDialog> synced = co_await coOpen<DeviceSyncedDialog>("AuthLoginDeviceSyncedDialog");
  if (synced) synced->Init(std::string(NameOf(service)));
  // The dialog that FinishLogin has to wait for: this one when there are no chips, otherwise the
  // bonus dialog, which opens only after this one has closed.
  Ref<Dialog> last = synced;
  if (chips > 0) {
    co_await UntilClosed(synced);
    const auto bonus =
        co_await coOpen<SocialSignInBonusChipDialog>("SocialSignInBonusChipDialog", DialogTagEnum::None);
    if (bonus) bonus->Init(chips);
    last = bonus;
  }
  // What he has signed in for comes with the end of it, and must not lie under the welcome.
  co_await UntilClosed(last);
  LoginOf(service)->FinishLogin();
  EventManager::OnUnlockView();
}

FrameTask SocialLoginAuthenicator::coChooseAccount(SocialService service) {
  Trace("Account has already been associated, and already playing dialog will be displayed.");
  // Needs the preview that comes with HasAccount. It is copied, so the comparison after the dialog
  // uses the same figures that the player was shown.
  const CredentialsPreview preview = *GameServer::GetInstance()->credentialsPreview;
  co_await coHideWaitingAlert();
  const auto dialog =
      co_await coOpen<AlreadyPlayingDialog>(fmt::format("{}AlreadyPlayingDialog", NameOf(service)));
  Answer<> agreed;
  if (dialog) {
    dialog->Show(preview);
    dialog->agreed = agreed.Callback();
  }
  const bool hasAgreed = co_await agreed;
  if (!hasAgreed) co_return LoginOf(service)->CancelLogin();
  // The event carries 0, as chips for a log-in are counted only in coWelcome.
  LogSuccess(service, 0);
  co_await UntilClosed(dialog);
  // Overwriting is offered only when both levels are known, the identity's is lower and the server
  // allows another link. Level 12 against the device's 30 leads to the question; 30 against 30, or
  // 30 against 12, switches at once.
  const bool isBehind = preview.progress && preview.anonymousProgress &&
                        preview.progress->level < preview.anonymousProgress->level;
  co_await (isBehind && preview.canAssociateAdditionalAccounts ? coManageData(service)
                                                               : coSwitchAccount(service));
}

FrameTask SocialLoginAuthenicator::coManageData(SocialService service) {
  using Choice = ManageDataDialog::Choice;
  const auto dialog = co_await coOpen<ManageDataDialog>(fmt::format("{}ManageDataDialog", NameOf(service)));
  if (!dialog) co_return LoginOf(service)->CancelLogin();
  dialog->Show(*GameServer::GetInstance()->credentialsPreview, service == Facebook);
  Answer<std::optional<Choice>> chosen;
  dialog->chosen = chosen.Callback();
  const std::optional<Choice> choice = co_await chosen;
  // KeepAccountData keeps the identity's account and moves this device to it; OverwriteData gives
  // the identity this device's account. An empty answer cancels the log-in, so nothing is
  // overwritten without an express choice.
  if (choice == Choice::KeepAccountData) {
    co_await coSwitchAccount(service);
  } else if (choice == Choice::OverwriteData) {
    co_await coOverwriteData(service, dialog);
  } else {
    LoginOf(service)->CancelLogin();
  }
}

/// The account of this device stays its own, for after a log-out.
FrameTask SocialLoginAuthenicator::coSwitchAccount(SocialService service) {
  // Stored before the sync, so that the new session begins under the identity, and without the
  // linking mark, since no link is being made.
  AuthManager::GetInstance()->StoreLoginInfo(service);
  co_await coSyncAccount(Connecting(service));
  LoginOf(service)->FinishLogin();
}

FrameTask SocialLoginAuthenicator::coOverwriteData(SocialService service, Ref<Dialog> dialog) {
  const Ref<GameServer> server = GameServer::GetInstance();
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  // Marked as being linked before the server is asked, as in coAssociate; coSettleLink confirms
  // it.
  auth->StoreLoginInfo(service, true);
  const AppleAuthToken apple = auth->GetApple().value_or(AppleAuthToken());
  const ServerAnswer<CredentialsResponse> linked =
      co_await (service == Facebook
                    ? server->LinkAccount_AssociateFacebook(FacebookManager::GetInstance()->AccessToken(),
                                                            MigrationStrategy::MigrateAll)
                    : server->LinkAccount_AssociateApple(apple.fallbackToken, apple.firstName, apple.lastName,
                                                         MigrationStrategy::MigrateAll));
  // The dialog stays up while the server is asked and is closed before the sync shows its alert.
  // It may have gone in the meantime, hence the test.
  if (dialog) dialog->OnClose(true);
  const bool isLinked = co_await coSettleLink(service, GameServer::OutcomeOf(linked));
  co_await UntilClosed(dialog);
  if (!isLinked) {
    co_await coFail(service, "higher level account thru migration");
    co_return;
  }
  // The buyer's name and mail are stored only once the link holds; coLogOut clears them again.
  if (service == Apple) BuyerDetails{apple.firstName, apple.lastName, apple.email}.Store();
  LoginOf(service)->FinishLogin();
}

FrameTask SocialLoginAuthenicator::coLogOut(SocialService service) {
  Trace(fmt::format("on{}Logout seen, updating Account Connection", NameOf(service)));
  // Read before the sync raises the count. A log-out ahead of the first session makes no
  // transition to the home view.
  const bool wasPlaying = sessionsBegun > 0;
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  // Before it was asked for the identity, the server has refused the device.
  if (auth->IsLinking()) DeviceAuthenticationProvider::ClearCredentials();
  // Comes after the IsLinking test, which asks about the identity dropped here, and before the
  // sync, so that the next session begins without it.
  auth->Forget();
  DialogManager::GetInstance()->DismissAllDialogs();
  // Before the sync, which may never end.
  BuyerDetails::Clear();
  co_await coSyncAccount(Localized("SOCIAL_SIGNING_OUT"));
  co_await coHideWaitingAlert();
  if (service == Facebook) Trace("onFacebookLogout - account connection updated, logged out of facebook");
  // Listeners hear of the log-out only when the new session has begun.
  AnnounceChange(service, false);
  if (wasPlaying) EventManager::OnTransitionToHome();
}

FrameTask SocialLoginAuthenicator::coAskToSignInAgain() {
  using Choice = SignInAgainDialog::Choice;
  // Precondition: there is an identity whenever SignInNeeded is raised, as value() has no
  // fallback.
  const SocialService service = AuthManager::GetInstance()->Identity().value();
  co_await coHideWaitingAlert();
  const auto dialog = co_await coOpen<SignInAgainDialog>("SignInAgainDialog", DialogTagEnum::UserConfirm);
  // Without the dialog the player has no way on, so this counts as a fatal failure.
  if (!dialog) co_return NetworkManager::FatalFailure();
  Answer<std::optional<Choice>> chosen;
  dialog->Show(service, LoginOf(service));
  dialog->chosen = chosen.Callback();
  const std::optional<Choice> choice = co_await chosen;
  // A guest's new session is left to coLogOut, which listens for the log-out. Any other answer, an
  // empty one too, restarts the session below once the dialog has closed.
  if (choice == Choice::PlayAsGuest) co_return LoginOf(service)->Logout();
  co_await UntilClosed(dialog);
  NetworkEventHandler::GetInstance()->RestartSession(true);
}

/// He would play another account, or none that the server knows, without having chosen it.
void SocialLoginAuthenicator::RefuseAnother(SocialService service) {
  const Ref<SocialLogin> login = LoginOf(service);
  login->CancelLogin();
  // Raised by hand, so that the refusal appears in the same error dialog as a failed log-in.
  // `asking` keeps running.
  login->OnLoginFailed.Raise(Localized("SOCIAL_AGAIN_ANOTHER", std::string(NameOf(service))));
}

FrameTask SocialLoginAuthenicator::coSignInAgain(SocialService service) {
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  // Keeps the linking mark as it was, because the test after the sync depends on it.
  auth->StoreLoginInfo(service, auth->IsLinking());
  DialogManager::GetInstance()->DismissAllDialogs();
  co_await coSyncAccount(Connecting(service));
  // The account is still the device's.
  if (auth->IsLinking()) {
    // The earlier link was never confirmed, so it is asked for again under the new session.
    // coAssociate ends the log-in itself, hence the return.
    co_await coAssociate(service);
    co_return;
  }
  if (service == Apple) co_await coRenewAppleToken();
  LoginOf(service)->FinishLogin();
}

}  // namespace Velmora
