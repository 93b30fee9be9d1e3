/*
 * Turns trouble with the network, the session and the asset bundles into what the player sees: the
 * waiting alert, the dialog about a slow request, the offer to retry and the notices that block
 * the game. A request that starts sets off `watch`, and its completion stops it; graver events
 * stop it through StopNetworkRequestTimer, which also pauses the network. The watch shares the one
 * waiting alert with callers from outside, so `previousWaitingAlert` keeps their look while its
 * warning covers it. Restarts asked for here run through coRestartSession.
 */
#include "game/views/NetworkEventHandler.h"

#include <fmt/format.h>

#include "engine/scene/TemplateLibrary.h"
#include "engine/tasks/Answer.h"
#include "engine/text/Markup.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/ConnectionErrorDialog.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/localization/Language.h"
#include "game/net/NetworkManager.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/StartUpInfo.h"
#include "game/platform/NativeBridge.h"
#include "game/ui/ActivityIndicator.h"

namespace Velmora {
namespace {

constexpr float RESTART_SECONDS = 2;

/// The keys of its texts.
struct Notice {
  const char *title, *message, *button = "";
};
constexpr Notice FATAL_FAILURE{"ALERT_FATAL_TITLE", "ALERT_FATAL_MESSAGE"};
constexpr Notice OTHER_DEVICE{"ALERT_OTHER_DEVICE_TITLE", "ALERT_OTHER_DEVICE_MESSAGE",
                              "ALERT_OTHER_DEVICE_PLAY"};
constexpr Notice UPGRADE{"ALERT_UPGRADE_TITLE", "ALERT_UPGRADE_MESSAGE", "ALERT_UPGRADE_OK"};
constexpr Notice NO_ROOM{"ALERT_NO_ROOM_TITLE", "ALERT_NO_ROOM_MESSAGE"};
constexpr Notice ASSET_ERROR{"ALERT_ASSET_TITLE", "ALERT_ASSET_MESSAGE", "ALERT_ASSET_AGAIN"};
constexpr Notice DELAY{"ALERT_DELAY_TITLE", "ALERT_DELAY_MESSAGE", "ALERT_DELAY_WAIT"};

/// Only its buttons close it.
PromptDialog PromptOf(const Notice& notice, DialogType type = DialogType::Information) {
  return {.useKeys = true,
          .title = notice.title,
          .message = notice.message,
          .okText = notice.button,
          .hideCloseButton = true,
          .useUILayer = true,
          .type = type};
}

Ref<Dialog> Open(const PromptDialog& prompt) {
  SoundManager::GetInstance()->stopAllLoopingSoundEffects();
  return DialogManager::GetInstance()->ShowDialog(prompt);
}

/// Without its animation, and nobody is told.
void CloseAtOnce(Ref<Dialog> dialog) {
  if (!dialog) return;
  dialog->shouldAnimateOut = false;
  dialog->dismissedCallback = {};
  DialogManager::GetInstance()->RemoveDialogFromList(dialog);
}

constexpr KQLog::Category Trace{KQLog::LogFilter::NETWORKING};

}  // namespace

void NetworkEventHandler::Awake() {
  Manager::Awake();
  using Self = NetworkEventHandler;
  NetworkManager::OnAccountReset.Subscribe(*this, &Self::ShowAccountResetDialog);
  NetworkManager::OnFatalFailure.Subscribe(*this, &Self::ShowFatalFailure);
  NetworkManager::OnNetworkError.Subscribe(*this, &Self::ShowNetworkErrorAlert);
  NetworkManager::OnUpgradeRequired.Subscribe(*this, &Self::ShowUpgradeRequired);
  NetworkManager::OnMultipleDeviceActivity.Subscribe(
      *this, [this] { Block(PromptOf(OTHER_DEVICE), [this] { RestartSession(true); }); });
  // Here the network layer brings its own way to go on, so closing this notice restarts nothing by
  // itself.
  NetworkManager::OnAccountNotKept.Subscribe(
      *this, [this](const Callback<>& goOn) { Block(PromptOf(NO_ROOM), goOn); });
  NetworkManager::OnConnected.Subscribe(*this, &Self::CloseIdleRetryOffer);
  NetworkManager::OnNetworkRequestStarted.Subscribe(*this, &Self::OnNetworkRequestStart);
  NetworkManager::OnNetworkRequestComplete.Subscribe(*this, &Self::OnNetworkRequestComplete);
  EventManager::AssetBundleError.Subscribe(*this, &Self::ShowAssetBundleErrorAlert);
  EventManager::ShowWaitingAlert.Subscribe(
      *this, [this](bool isBlocking, const std::string& message, const Callback<Ref<Dialog>>& ready) {
        ShowWaitingAlert({isBlocking, message}, ready);
      });
  EventManager::HideWaitingAlert.Subscribe(*this, [this](const Callback<>& dismissed) {
    // Or a slow request would bring it back, and nobody would take it away again.
    StartTask(After(NextFrame(), [this] { previousWaitingAlert.reset(); }));
    StartTask(coHideWaitingAlert(dismissed));
  });
  EventManager::AppStart.AddListener(*this, [this](const std::shared_ptr<const StartUpInfo>& info) {
    // Kept for ShowAssetBundleErrorAlert, which puts it into its message.
    accountSupportCode = info->accountSupportCode;
  });
}

// There is one alert for all callers. If it is up, it just takes the new look and `ready` is
// called at once; a new one gets `ready` as its callback. If it can't be opened, `ready` isn't
// called.
void NetworkEventHandler::ShowWaitingAlert(const WaitingAlertLook& look, const Callback<Ref<Dialog>>& ready) {
  waitingLook = look;
  // Noted before the alert is opened: a new one has `ready` as its callback already, and the call
  // at the end would be a second one.
  const bool wasUp = bool(waitingAlert);
  if (!wasUp) {
    const Ref<SceneObject> found = The<TemplateLibrary>().Template("Prefabs/Alerts/WaitingAlert");
    waitingAlert = AlertManager::GetInstance()->ShowDialog<WaitingAlert>(found);
    if (!waitingAlert) return;
    waitingAlert->readyCallback = ready;
  }
  waitingAlert->SetBlocking(look.isBlocking);
  waitingAlert->SetMessage(false, look.message);
  if (wasUp) ready(waitingAlert);
}

FrameTask NetworkEventHandler::coHideWaitingAlert(Callback<> dismissed) {
  co_await NextFrame();
  if (waitingAlert) {
    // The alert leaves `waitingAlert` before it closes, so a show request meanwhile opens a new
    // one instead of writing into the closing one. `dismissedAlert` lets a second caller, who
    // finds nothing left to hide, still wait until it has closed. `dismissed` is called even when
    // no alert was up.
    dismissedAlert = std::exchange(waitingAlert, {});
    AlertManager::GetInstance()->RemoveDialogFromList(dismissedAlert);
  }
  co_await UntilClosed(dismissedAlert);
  dismissed();
}

void NetworkEventHandler::OnNetworkRequestStart() {
  networkRequestCancelled = false;
  // One that was forgotten may have left its own warning.
  if (!isWarningVisible) {
    // `waitingLook` holds what was shown last, the warning included. Taken during a warning, it
    // would pass for the look of somebody else's alert.
    previousWaitingAlert = waitingAlert ? std::optional(waitingLook) : std::nullopt;
  }
  ReplaceTask(watch, coWatchRequest());
}

void NetworkEventHandler::OnNetworkRequestComplete() {
  watch.Stop();
  if (std::exchange(isWarningVisible, false)) {
    // The warning was written into an alert that somebody else had opened, so hiding it is left to
    // them.
    if (previousWaitingAlert) return;
    Trace("Network recovered during slow network warning");
    StartTask(coHideWaitingAlert({}));
  } else if (delayDialog) {
    Trace("Network recovered during slow network timeout dialog");
    CloseAtOnce(std::exchange(delayDialog, {}));
  }
}

// In each round the warning comes first and the dialog later, and a player who chooses to wait
// starts the next round. The task can be stopped at any wait, so `isWarningVisible` and
// `delayDialog` must tell at each of them what is on the screen: OnNetworkRequestComplete and
// StopNetworkRequestTimer tidy up by them.
FrameTask NetworkEventHandler::coWatchRequest() {
  // Taken once, outside the loop, so that the indicator goes on counting from the start of the
  // request in later rounds.
  const double start = RealTime();
  while (true) {
    co_await RealSeconds(REQUEST_TIMEOUT_WARNING_INTERVAL);
    Trace("Displaying slow network warning");
    if (!waitingAlert) previousWaitingAlert.reset();  // it has gone, and its owner won't hide ours
    isWarningVisible = true;
    // The network stays paused during the warning and the dialog; it is restored after the player
    // has chosen and the dialog has closed.
    NetworkManager::PauseNetwork();
    NetworkManager::GetInstance()->OnNetworkDelaySeen();
    // The warning blocks input only if the alert it covers did.
    ShowWaitingAlert({previousWaitingAlert && previousWaitingAlert->isBlocking, Localized("ALERT_WAITING")});
    const auto patience = waitingAlert ? waitingAlert->Object()->FirstBelow<ActivityIndicator>() : nullptr;
    if (patience) patience->SetStart(start);
    UniversalAnalyticsManager::LogEvent(TrackingCommon::WaitingForNetwork);

    // Both intervals count from the start of the round, so only the rest is waited for: with 5 and
    // 15 seconds it would be 10.
    co_await RealSeconds(REQUEST_TIMEOUT_PROMPT_INTERVAL - REQUEST_TIMEOUT_WARNING_INTERVAL);
    co_await coHideWaitingAlert({});
    // Cleared after the alert has gone, so a request that completes while it is closing is still
    // treated as one that ended during the warning.
    isWarningVisible = false;
    Trace("Displaying slow network timeout dialog");
    UniversalAnalyticsManager::LogEvent(TrackingCommon::NetworkDelayView);
    Answer<std::optional<bool>> choice;
    PromptDialog prompt = PromptOf(DELAY, DialogType::Generic);
    prompt.cancelText = "ALERT_DELAY_RESTART";
    prompt.ok = [choose = choice.Callback()](const auto&) { choose(false); };
    prompt.cancel = [choose = choice.Callback()](const auto&) { choose(true); };
    // The prompt is given away so that no copy of its two callbacks stays in this task; the answer
    // then hangs on the dialog alone.
    delayDialog = Open(std::exchange(prompt, {}));
    const std::optional<bool> isRestartWanted = co_await choice;
    // The dialog is closing by itself now, so OnNetworkRequestComplete must not find it any more.
    const Ref<Dialog> answered = std::exchange(delayDialog, {});
    // When no button was pressed there is no value, and that counts as waiting.
    if (isRestartWanted.value_or(false)) {
      // A task of its own, because the next request replaces `watch` and would cut the restart
      // short if it ran inside.
      StartTask(coRestartInstead(answered));
      co_return;
    }
    Trace("User decided to wait longer after server timeout");
    NetworkManager::GetInstance()->OnNetworkDelaySeen();
    UniversalAnalyticsManager::LogEvent(TrackingCommon::NetworkDelayWait);
    co_await UntilClosed(answered);
    NetworkManager::RestoreNetwork();
    if (previousWaitingAlert) ShowWaitingAlert(*previousWaitingAlert);
  }
}

// The request is dropped first, but the network runs again only when the dialog has closed.
FrameTask NetworkEventHandler::coRestartInstead(Ref<Dialog> delayDialog) {
  Trace("User decided to cancel server request");
  UniversalAnalyticsManager::LogEvent(TrackingCommon::NetworkDelayRestart);
  networkRequestCancelled = true;
  NetworkManager::GetInstance()->Reset();
  co_await UntilClosed(delayDialog);
  NetworkManager::RestoreNetwork();
  EventManager::OnShowWaitingAlert(true, Localized("ALERT_RESTARTING"), {});
  // The callback comes whether the session could be synced or not, so the alert doesn't stay up
  // after a failure.
  RestartSession(true, [] { EventManager::OnHideWaitingAlert({}); });
}

// Takes away what the watch has put up except the waiting alert: the callers' own tasks hide that
// before they open a dialog.
void NetworkEventHandler::StopNetworkRequestTimer() {
  watch.Stop();
  isWarningVisible = false;
  CloseAtOnce(std::exchange(delayDialog, {}));
  NetworkManager::PauseNetwork();
}

// Notices are told apart by title. While one is up, a second call with its title opens nothing and
// its `dismissed` is dropped; notices with other titles can stand beside it.
void NetworkEventHandler::Block(PromptDialog prompt, Callback<> dismissed) {
  StopNetworkRequestTimer();
  TaskHandle& shown = blocking[prompt.title];
  if (!shown.IsRunning()) shown = StartTask(coBlock(std::move(prompt), std::move(dismissed)));
}

FrameTask NetworkEventHandler::coBlock(PromptDialog prompt, Callback<> dismissed) {
  co_await coHideWaitingAlert({});
  const Ref<Dialog> dialog = Open(prompt);
  // `dismissed` isn't called then, and since this task ends, the next call to Block with this
  // title tries again.
  if (!dialog) {
    KQLog::LogError("The dialog \"" + prompt.title + "\" did not open");
    co_return;
  }
  // What opens later may be closed first, unless it waits for the server: that would be in vain.
  for (lastBlock = dialog; dialog;) {
    // Only the notice opened last moves itself to the front. If each did, two of them would change
    // places frame after frame.
    if (dialog == lastBlock && !NetworkManager::GetInstance()->IsQueueEmpty()) {
      DialogManager::GetInstance()->BringToFront(dialog);
      if (waitingAlert) co_await coHideWaitingAlert({});
    }
    co_await NextFrame();
  }
  dismissed();
}

void NetworkEventHandler::ShowFatalFailure() {
  Block(PromptOf(FATAL_FAILURE), [this] { RestartSession(true); });
}

void NetworkEventHandler::ShowUpgradeRequired() {
  Block(PromptOf(UPGRADE), [] {
    NativeBridge::OpenUrl(std::string(BlackJackConfig::AppStoreURL));
    EventManager::OnApplicationQuit();
  });
}

void NetworkEventHandler::ShowAssetBundleErrorAlert(const std::string& bundle, const std::string& assetPath,
                                                    const std::string& extraLog, bool shouldShowDialog) {
  if (!extraLog.empty()) KQLog::LogError(extraLog);
  // No dialog takes the place of the warning about a slow request: it goes when that ends.
  if (!shouldShowDialog) return;
  PromptDialog prompt = PromptOf(ASSET_ERROR);
  // The values go into a text with markup, so they are escaped, or a bracket in a path could be
  // read as a tag.
  prompt.messageParameters = {{"{0}", EscapeMarkup(bundle)},
                              {"{1}", EscapeMarkup(assetPath)},
                              {"{2}", EscapeMarkup(accountSupportCode)}};
  Block(std::move(prompt), [this] { RestartSession(true); });
}

void NetworkEventHandler::ShowNetworkErrorAlert(const Callback<>& networkAction) {
  StopNetworkRequestTimer();
  // A new error replaces the loop, but a connection dialog that is already open keeps the action
  // it was given.
  ReplaceTask(offeringRetry, coOfferRetry(networkAction));
}

/// Whatever opens meanwhile may be waiting for the network itself, so nothing must cover this offer or close
/// it.
FrameTask NetworkEventHandler::coOfferRetry(Callback<> retry) {
  const Ref<DialogManager> dialogs = DialogManager::GetInstance();
  const auto isUp = [](const auto& titled) { return titled.second.IsRunning(); };
  do {
    // One that is open offers the retry itself; one that is closing can't any more.
    if (!dialogs->IsDialogInList(connectionDialog)) {
      // This is checked every frame, and opening takes several, so a running attempt must not be
      // started again.
      if (!connectionError.IsRunning()) connectionError = StartTask(coShowConnectionError(retry));
    } else if (std::ranges::none_of(blocking, isUp)) {
      dialogs->BringToFront(connectionDialog);
      if (waitingAlert) co_await coHideWaitingAlert({});
    }
    co_await NextFrame();
  } while (NetworkManager::GetInstance()->IsRetryOffered());
}

FrameTask NetworkEventHandler::coShowConnectionError(Callback<> retry) {
  // An earlier dialog may still be closing, and two must not be up together.
  co_await UntilClosed(connectionDialog);
  co_await coHideWaitingAlert({});
  SoundManager::GetInstance()->stopAllLoopingSoundEffects();
  const auto dialog = DialogManager::GetInstance()->ShowDialog<ConnectionErrorDialog>(
      {.useKeys = true,
       .title = "ALERT_CONNECTIONERROR_TITLE",
       .message = "ALERT_CONNECTIONERROR_MESSAGE",
       .hideCloseButton = true,
       .useUILayer = true,
       .type = DialogType::Information});
  if (dialog) dialog->retryAction = retry;
  // If nothing opened, this is empty, and coOfferRetry tries again as long as the retry is
  // offered.
  connectionDialog = dialog;
}

/// What it was trying again belonged to the old session, and the new one may have terms to show.
void NetworkEventHandler::CloseIdleRetryOffer() {
  if (!NetworkManager::GetInstance()->IsRetryOffered()) CloseAtOnce(connectionDialog);
}

void NetworkEventHandler::ShowAccountResetDialog() {
  StopNetworkRequestTimer();
  StartTask(coShowAccountReset());
}

FrameTask NetworkEventHandler::coShowAccountReset() {
  co_await coHideWaitingAlert({});
  SoundManager::GetInstance()->stopAllLoopingSoundEffects();
  const Ref<Dialog> dialog = co_await DialogManager::coOpen("main", "prefabs/Dialogs/AccountResetDialog");
  // The network is paused by now, so without this notice the player would have nothing to press.
  if (!dialog) ShowFatalFailure();
}

// Runs as a task of its own, so it returns at once and the restart doesn't depend on the task that
// asked for it.
void NetworkEventHandler::RestartSession(bool forceReconnect, Callback<> connectFinished) {
  StartTask(coRestartSession(forceReconnect, std::move(connectFinished)));
}

FrameTask NetworkEventHandler::coRestartSession(bool forceReconnect, Callback<> connectFinished) {
  const auto& accountSync = The<SessionPorts>().accountSync;
  // A restart that isn't forced skips the sync while the connection stands; without a sync port it
  // is skipped in any case.
  if (accountSync && (forceReconnect || !NetworkManager::GetInstance()->IsConnected())) {
    Answer<> synced;
    accountSync(synced.Callback());
    const bool isBack = co_await synced;
    // Another restart has taken over, or a dialog has told why there is none.
    if (!isBack) co_return connectFinished();
  }
  CloseIdleRetryOffer();
  // The history goes before home is asked for, so that the back button can't lead into pages of
  // the old session.
  OnClearPageStack.Raise();
  EventManager::OnTransitionToHome();
  // Called before the pause, so the caller's waiting alert needn't stay up for two more seconds.
  connectFinished();
  co_await GameSeconds(RESTART_SECONDS);
  NetworkManager::RestartSession();
}

}  // namespace Velmora
