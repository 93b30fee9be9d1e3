#include "game/startup/UserAgreements.h"

#include "game/dialogs/DialogManager.h"
#include "game/dialogs/GDPRDialog.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/net/models/StartUpInfo.h"

namespace Velmora {
namespace {

constexpr float RETRY_SECONDS = 10;

}  // namespace

FrameTask UserAgreements::ShowGDPR(std::shared_ptr<const StartUpInfo> startupInfo) {
  if (startupInfo->pendingTermsOfService) {
    const auto terms = std::make_shared<const TermsOfService>(*startupInfo->pendingTermsOfService);
    // An alert would lie above the dialog.
    EventManager::OnHideWaitingAlert({});
    while (true) {
      const bool isAccepted = co_await coAskForAcceptance(terms);
      if (isAccepted) break;
      KQLog::LogError("The terms of service were not accepted: the dialog could not be shown, or was closed");
      const Ref<Dialog> notice = DialogManager::GetInstance()->ShowDialog({.useKeys = true,
                                                                           .title = "ALERT_TERMS_TITLE",
                                                                           .message = "ALERT_TERMS_MESSAGE",
                                                                           .hideCloseButton = true,
                                                                           .type = DialogType::Information});
      if (notice) {
        co_await UntilClosed(notice);
      } else {
        co_await RealSeconds(RETRY_SECONDS);
      }
    }
  } else {
    // The server has the yes, but its answer was lost: the player isn't asked on.
    DialogManager::GetInstance()->RemoveDialogFromList(dialog);
  }
  EventManager::OnTermsAndPrivacyAcceptedByPlayer(true);
}

FrameTask UserAgreements::ShowAppTracking() { co_await NextFrame(); }

Task<bool> UserAgreements::coAskForAcceptance(std::shared_ptr<const TermsOfService> terms) {
  // A session that was renewed meanwhile waits for the dialog that is still open.
  if (accepted.IsOver()) {
    accepted = {};
    // Above all others, and not in their queue: the one whose turn it is may be waiting for this session.
    DialogManager::GetInstance()->ShowDialogInAssetBundle<GDPRDialog>(
        "main", "prefabs/Dialogs/GDPRDialog",
        {*this, [this, terms, accept = accepted.Callback()](const Ref<GDPRDialog>& opened) {
           dialog = opened;
           dialog->SetupGDPRDialog(terms->termsOfServiceUrl, terms->privacyPolicyUrl, accept);
         }});
  }
  co_return co_await accepted;
}

}  // namespace Velmora
