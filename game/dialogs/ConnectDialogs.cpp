/*
 * Fills two sets of function slots, one for opening dialogs in general and one for network alerts,
 * so that event and network code can use dialogs without including them. ConnectDialogs must run
 * before any of these slots is called. Waiting alerts go through the alert manager, while the
 * connection error and the general slots use the dialog manager.
 */
#include "game/dialogs/ConnectDialogs.h"

#include "engine/scene/TemplateLibrary.h"
#include "engine/world/World.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/ConnectionErrorDialog.h"
#include "game/events/DialogOpener.h"
#include "game/net/NetworkEventHandler.h"

namespace Velmora {
namespace {

// The manager is fetched at every call, so the stored functions hold no reference to one.
Ref<DialogManager> Dialogs() { return DialogManager::GetInstance(); }

void ConnectOpener(DialogOpener& opener) {
  opener.openFromBundle = [](const std::string& bundle, const std::string& path,
                             const Callback<Ref<Dialog>>& loaded) {
    Dialogs()->ShowDialogInAssetBundle(bundle, path, loaded);
  };
  opener.openPrompt = [](const PromptDialog& prompt) { return Dialogs()->ShowDialog(prompt); };
  opener.dismissActive = [] { Dialogs()->DismissDialog(); };
}

// ---- Alerts about the network

void ChangeWaitingAlert(Ref<Dialog> alert, const WaitingAlertLook& look) {
  // An alert of another class just gets the new message.
  if (const auto waiting = alert.As<WaitingAlert>()) waiting->SetBlocking(look.isBlocking);
  alert->SetMessage(false, look.message);
}

// The callback and the look are set after the alert is shown. That is early enough, because a new
// dialog begins to open with the next frame and reports ready after that.
Ref<Dialog> OpenWaitingAlert(const WaitingAlertLook& look, const Callback<Ref<Dialog>>& ready) {
  const Ref<SceneObject> found = The<TemplateLibrary>().Template("Prefabs/Alerts/WaitingAlert");
  const Ref<Alert> alert = AlertManager::GetInstance()->ShowAlert(found);
  if (!alert) return {};
  alert->readyCallback = ready;
  ChangeWaitingAlert(alert, look);
  return alert;
}

Ref<Dialog> OpenConnectionError(const Callback<>& retry) {
  // Hiding the close button also makes the back key do nothing, if the template has such a button:
  // BuildDialog derives closeButtonAvailable from it. The player is left with OK, which tries
  // again.
  const auto dialog =
      Dialogs()->ShowDialog<ConnectionErrorDialog>({.useKeys = true,
                                                    .title = "ALERT_CONNECTIONERROR_TITLE",
                                                    .message = "ALERT_CONNECTIONERROR_MESSAGE",
                                                    .hideCloseButton = true,
                                                    .useUILayer = true,
                                                    .type = DialogType::Information});
  if (dialog) dialog->retryAction = retry;
  return dialog;
}

// Removes a dialog without animation and without telling its opener. Both fields must be changed
// before the removal, since closing reads the first and runs the second.
void CloseAtOnce(Ref<Dialog> dialog) {
  if (!dialog) return;
  dialog->shouldAnimateOut = false;
  dialog->dismissedCallback = {};
  Dialogs()->RemoveDialogFromList(dialog);
}

}  // namespace

void ConnectDialogs() {
  ConnectOpener(The<DialogOpener>());

  NetworkAlertPorts& alerts = The<NetworkAlertPorts>();
  alerts.openWaitingAlert = OpenWaitingAlert;
  alerts.changeWaitingAlert = ChangeWaitingAlert;
  // The alert is in the alert manager's list, so it has to be removed there and not through
  // Dialogs().
  alerts.dismissWaitingAlert = [](Ref<Dialog> alert) {
    AlertManager::GetInstance()->RemoveDialogFromList(alert);
  };
  alerts.openConnectionError = OpenConnectionError;
  alerts.closeAtOnce = CloseAtOnce;
}

}  // namespace Velmora
