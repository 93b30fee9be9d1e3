#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/tasks/Callback.h"
#include "engine/tasks/TaskHandle.h"
#include "game/dialogs/Alert.h"
#include "game/framework/Manager.h"
#include "game/framework/WorldEvent.h"

namespace Velmora {

/// A text over the page while something takes its time.
struct WaitingAlertLook {
  bool isBlocking = false;
  std::string message;
};

/// Tells the player how the network fares: that it is slow, that the server can't be reached, or why he can't
/// play on. Most of these dialogs end in a restart of the session, which leads to the home page.
class NetworkEventHandler : public Manager {
 public:
  static constexpr float REQUEST_TIMEOUT_WARNING_INTERVAL = 10;
  static constexpr float REQUEST_TIMEOUT_PROMPT_INTERVAL = 20;

  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<NetworkEventHandler> GetInstance() { return Manager::GetInstance<NetworkEventHandler>(); }

  /// The session begins anew: whatever page is open or on its way has to go.
  static inline const WorldEvent<> OnClearPageStack;

  void Awake() override;
  void ShowAccountResetDialog();
  /// Connects anew if it must, or if the connection is lost, and goes home.
  void RestartSession(bool forceReconnect, Callback<> connectFinished = {});
  /// The player has given the last request up, and chosen to restart.
  bool WasNetworkRequestCancelled() const { return networkRequestCancelled; }

 private:
  void ShowWaitingAlert(const WaitingAlertLook& look, const Callback<Ref<Dialog>>& ready = {});
  FrameTask coHideWaitingAlert(Callback<> dismissed);

  void OnNetworkRequestStart();
  void OnNetworkRequestComplete();
  FrameTask coWatchRequest();
  FrameTask coRestartInstead(Ref<Dialog> delayDialog);
  void StopNetworkRequestTimer();

  /// Puts the dialog up, unless it is up already, and runs the action when it has gone.
  void Block(PromptDialog prompt, Callback<> dismissed);
  FrameTask coBlock(PromptDialog prompt, Callback<> dismissed);
  void ShowFatalFailure();
  void ShowNetworkErrorAlert(const Callback<>& networkAction);
  void ShowUpgradeRequired();
  void ShowAssetBundleErrorAlert(const std::string& bundle, const std::string& assetPath,
                                 const std::string& extraLog, bool shouldShowDialog);
  FrameTask coShowConnectionError(Callback<> retry);
  void CloseIdleRetryOffer();
  FrameTask coOfferRetry(Callback<> retry);
  FrameTask coShowAccountReset();
  FrameTask coRestartSession(bool forceReconnect, Callback<> connectFinished);

  Ref<WaitingAlert> waitingAlert;
  /// On its way out; dialogs wait for its end.
  Ref<Dialog> dismissedAlert;
  WaitingAlertLook waitingLook;

  // The request under way.
  TaskHandle watch;
  /// The alert that was up when it began.
  std::optional<WaitingAlertLook> previousWaitingAlert;
  bool isWarningVisible = false, networkRequestCancelled = false;
  Ref<Dialog> delayDialog;

  std::map<std::string, TaskHandle> blocking;  // by the dialogs' titles
  Ref<Dialog> lastBlock;
  /// Brings the dialog up.
  TaskHandle connectionError, offeringRetry;
  Ref<Dialog> connectionDialog;
  std::string accountSupportCode;
};

}  // namespace Velmora
