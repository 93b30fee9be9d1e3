#include "game/social/signin/SocialLoginAuthenicator.h"

#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/tasks/Answer.h"
#include "engine/text/Markup.h"
#include "engine/value/Text.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/WaitingAlerts.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/localization/Language.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Account.h"
#include "game/net/models/StartUpInfo.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/rewards/BuyerDetails.h"
#include "game/social/AuthManager.h"
#include "game/social/SocialNetworkAuthenticationProvider.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/social/signin/AccountChoiceDialogs.h"
#include "game/social/signin/WelcomeDialogs.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using enum SocialService;

constexpr double LONGEST_SDK_START_SECONDS = 10;

Ref<SocialLogin> LoginOf(SocialService service) {
  if (service == Facebook) return FacebookManager::GetInstance();
  return SignInWithAppleManager::GetInstance();
}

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

/// How far a log-in has come, for the run after one that was ended meanwhile.
enum class Stage { None, Begun, Linking };
constexpr std::string_view STAGE_KEY = "UnfinishedLogin";

Stage StoredStage() { return Stage(The<KeyValueStore>().GetInteger(STAGE_KEY)); }

void StoreStage(Stage stage) {
  The<KeyValueStore>().SetInteger(STAGE_KEY, int(stage));
  The<KeyValueStore>().Save();
}

void BeginLinking(SocialService service) {
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  StoreStage(Stage::Linking);
  service == Facebook ? auth->StoreFacebookLoginInfo() : auth->StoreAppleLoginInfo();
}

void EndLinking() {
  DeviceAuthenticationProvider::ClearCredentials();
  StoreStage(Stage::None);
}

void GiveUp(SocialService service) {
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  if (StoredStage() == Stage::Linking) service == Facebook ? auth->DeleteFacebook() : auth->DeleteApple();
  StoreStage(Stage::None);
  EventManager::OnHideWaitingAlert({});
}

/// What another account has would else be added to this one's, and be announced as newly won.
void ForgetAccount() {
  PlayerProgressManager::GetInstance()->ResetGameProgress();
  CollectibleManager::GetInstance()->ForgetStats();
}

/// Then only a session under the identity tells.
bool MayHaveLinked(const ServerFailure& failure) {
  using enum ServerFailure::Reason;
  return failure.reason == Refused ? failure.errorCode >= FIRST_SERVER_ERROR : failure.reason != NotSent;
}

std::string Connecting(SocialService service) {
  return Localized("SOCIAL_CONNECTING", std::string(NameOf(service)));
}

template <class T>
Task<Ref<T>> coOpen(std::string name, DialogTagEnum tag = DialogTagEnum::FacebookLogin) {
  return DialogManager::coOpen<T>("main", "prefabs/Dialogs/" + name, tag);
}

/// Or until it has closed otherwise.
FrameTask UntilConfirmed(Ref<Dialog> dialog) {
  Answer<> confirmed;
  if (dialog) dialog->okCallback = [confirm = confirmed.Callback()](Ref<Dialog>) { confirm(); };
  co_await confirmed;
}

FrameTask coShowLoginError(SocialService service, std::string error) {
  GuiWidgetManager::GetInstance()->EnableInput(true);
  EventManager::OnUnlockView();
  co_await coHideWaitingAlert();
  Trace(fmt::format("{} Login Error dialog shown!", NameOf(service)));
  const Ref<Dialog> dialog = co_await coOpen<Dialog>("GenericError", DialogTagEnum::None);
  if (!dialog) co_return;
  dialog->BuildDialog(
      {.title = Localized("SOCIAL_ERROR_TITLE"), .message = EscapeMarkup(error), .hideCloseButton = true});
}

void QueueAssociationFailure() {
  ChoreographyManager::GetInstance()->AddDialogSequence(
      {.useKeys = true,
       .title = "SOCIAL_FAILED_TITLE",
       .message = "SOCIAL_FAILED_MESSAGE",
       .tag = DialogTagEnum::FacebookLogin,
       .type = DialogType::Information},
      {.priority = PriorityConfig::MUST_SHOW_DIALOG, .viewIndependent = true});
}

FrameTask coFail(SocialService service, std::string what = "account") {
  Trace(fmt::format("Server failed to associate {}.  Logging out of {}.  Try again!", what,
                    ToLower(NameOf(service))));
  LoginOf(service)->CancelLogin();
  co_await coHideWaitingAlert();
  QueueAssociationFailure();
}

}  // namespace

FrameTask SocialLoginAuthenicator::Init() {
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  auth->StartTask(auth->ValidateApple());
  The<AuthenticationProviderFactory>().RegisterProvider(
      SocialNetworkAuthenticationProvider::CreateRegistered);
  EventManager::AppInitComplete.AddListener(*this, [this] { ++sessionsBegun; });
  Listen(Facebook);
  Listen(Apple);

  const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
  const double latest = RealTime() + LONGEST_SDK_START_SECONDS;
  co_await Until([facebook, latest] { return facebook->IsSdkReady() || RealTime() > latest; });
  if (StoredStage() == Stage::Begun) facebook->CancelLogin();
  if (StoredStage() == Stage::Linking) ReplaceTask(road, coResumeLinking());
}

void SocialLoginAuthenicator::Listen(SocialService service) {
  const Ref<SocialLogin> login = LoginOf(service);
  login->OnLoginStart.Subscribe(
      *this, [service] { EventManager::OnShowWaitingAlert(true, Connecting(service), {}); });
  login->OnLogin.Subscribe(*this, [this, service] { ReplaceTask(road, coAssociate(service)); });
  login->OnLoginFinished.Subscribe(*this, [service] {
    StoreStage(Stage::None);
    AnnounceChange(service, true);
  });
  login->OnLogout.Subscribe(*this, [this, service] { ReplaceTask(road, coLogOut(service)); });
  login->OnLoginFailed.Subscribe(
      *this, [this, service](const std::string& error) { StartTask(coShowLoginError(service, error)); });
  login->OnLoginCancelled.Subscribe(*this, [service] { GiveUp(service); });
}

/// Had the server not linked, it would refuse the identity, and the log-out would end this.
FrameTask SocialLoginAuthenicator::coResumeLinking() {
  co_await Until([this] { return sessionsBegun > 0; });
  if (AuthManager::GetInstance()->IsAnyAuthLoggedIn()) EndLinking();
}

FrameTask SocialLoginAuthenicator::coSyncAccount(std::string message) {
  const int before = sessionsBegun;
  // The first session has the loading screen.
  if (before > 0) EventManager::OnShowWaitingAlert(true, message, {});
  const ScopedSubscription forTheTerms =
      EventManager::AppStart.AddListener(*this, [](const std::shared_ptr<const StartUpInfo>& info) {
        if (info->pendingTermsOfService) EventManager::OnHideWaitingAlert({});
      });
  The<SessionPorts>().accountSync({});
  co_await Until([this, before] { return sessionsBegun > before; });
  EventManager::OnHideWaitingAlert({});
}

FrameTask SocialLoginAuthenicator::coAssociate(SocialService service) {
  Trace(fmt::format("on{}Login seen by StartupManager, associating account", NameOf(service)));
  StoreStage(Stage::Begun);
  const Ref<GameServer> server = GameServer::GetInstance();
  const auto beforeLinking = [service] { BeginLinking(service); };
  bool isAnswered = false;
  if (service == Facebook) {
    const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
    co_await facebook->UntilUserIsRead();
    if (!facebook->IsLoggedIn()) co_return facebook->CancelLogin();
    isAnswered = co_await server->AssociateFacebookAccount(facebook->AccessToken(),
                                                           MigrationStrategy::MigrateNone, beforeLinking);
  } else {
    const SignInWithAppleUser user = SignInWithAppleManager::GetInstance()->currentAppleUser.value();
    isAnswered = co_await server->AssociateAppleAccount(user.identityToken, user.firstName, user.lastName,
                                                        beforeLinking);
  }

  if (StoredStage() != Stage::Linking) {
    co_await (isAnswered ? coChooseAccount(service) : coFail(service));
  } else if (isAnswered || MayHaveLinked(server->credentialsResponse.WhyNot())) {
    Trace(fmt::format("on{}Login - Account is not associated, updating Account Connection", NameOf(service)));
    co_await coSyncAccount(Connecting(service));
    EndLinking();
    co_await coWelcome(service);
  } else {
    co_await coFail(service);
  }
}

FrameTask SocialLoginAuthenicator::coWelcome(SocialService service) {
  const std::shared_ptr<CredentialsResponse> response = GameServer::GetInstance()->credentialsResponse;
  const std::int64_t chips = response ? response->creditsAwarded.ToInt64() : 0;
  if (chips > 0) {
    Trace(fmt::format("First time {} login CreditsAwarded = {}", service == Facebook ? "Facebook" : "apple",
                      chips));
    // The balance has them already; the meter is to get them from the dialog that gives them.
    ViewManager::GetInstance()->GetMainView()->HoldBackChips(chips);
  }
  LogSuccess(service, chips);
  co_await coHideWaitingAlert();

  const Ref<DeviceSyncedDialog> synced = co_await coOpen<DeviceSyncedDialog>("AuthLoginDeviceSyncedDialog");
  if (synced) synced->Init(std::string(NameOf(service)));
  Ref<Dialog> last = synced;
  if (chips > 0) {
    co_await UntilClosed(synced);
    const auto bonus =
        co_await coOpen<SocialSignInBonusChipDialog>("SocialSignInBonusChipDialog", DialogTagEnum::None);
    if (bonus) bonus->Init(chips);
    last = bonus;
  }
  co_await UntilConfirmed(last);
  LoginOf(service)->FinishLogin();
  co_await UntilClosed(last);
  EventManager::OnUnlockView();
}

FrameTask SocialLoginAuthenicator::coChooseAccount(SocialService service) {
  Trace("Account has already been associated, and already playing dialog will be displayed.");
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
  LogSuccess(service, 0);
  co_await UntilClosed(dialog);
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
  if (choice == Choice::KeepAccountData) co_await coSwitchAccount(service);
  if (choice == Choice::OverwriteData) co_await coOverwriteData(service, dialog);
  if (choice == Choice::Back) LoginOf(service)->CancelLogin();
}

/// The account of this device stays its own, for after a log-out.
FrameTask SocialLoginAuthenicator::coSwitchAccount(SocialService service) {
  ForgetAccount();
  co_await coSyncAccount(Connecting(service));
  LoginOf(service)->FinishLogin();
}

FrameTask SocialLoginAuthenicator::coOverwriteData(SocialService service, Ref<Dialog> dialog) {
  const Ref<GameServer> server = GameServer::GetInstance();
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  const int levelOfDevice = player->currentLevel;
  BeginLinking(service);
  const AppleAuthToken apple = AuthManager::GetInstance()->GetApple().value_or(AppleAuthToken());
  const ServerAnswer<CredentialsResponse> linked =
      co_await (service == Facebook
                    ? server->LinkAccount_AssociateFacebook(FacebookManager::GetInstance()->AccessToken(),
                                                            MigrationStrategy::MigrateAll)
                    : server->LinkAccount_AssociateApple(apple.fallbackToken, apple.firstName, apple.lastName,
                                                         MigrationStrategy::MigrateAll));
  if (dialog) dialog->OnClose(true);
  if (!linked && !MayHaveLinked(linked.WhyNot())) {
    co_await UntilClosed(dialog);
    co_await coFail(service, "higher level account thru migration");
    co_return;
  }
  co_await coSyncAccount(Connecting(service));
  // The identity still has its old account.
  if (!linked && player->currentLevel < levelOfDevice) co_return LoginOf(service)->Logout();
  EndLinking();
  if (service == Apple) BuyerDetails{apple.firstName, apple.lastName, apple.email}.Store();
  LoginOf(service)->FinishLogin();
}

FrameTask SocialLoginAuthenicator::coLogOut(SocialService service) {
  Trace(fmt::format("on{}Logout seen by StartupManager, updating Account Connection", NameOf(service)));
  const bool hasLinkFailed = StoredStage() == Stage::Linking, wasPlaying = sessionsBegun > 0;
  StoreStage(Stage::None);
  DialogManager::GetInstance()->DismissAllDialogs();
  ForgetAccount();
  // Before the sync, which may never end.
  BuyerDetails::Clear();
  co_await coSyncAccount(Localized("SOCIAL_SIGNING_OUT"));
  co_await coHideWaitingAlert();
  if (service == Facebook) Trace("onFacebookLogout - account connection updated, logged out of facebook");
  AnnounceChange(service, false);
  if (service == Facebook && wasPlaying) EventManager::OnTransitionToHome();
  if (hasLinkFailed) QueueAssociationFailure();
}

}  // namespace Velmora
