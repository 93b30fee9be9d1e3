/*
 * Sends the player's consent to the server and closes the dialog only after a good answer. OnOk
 * starts coAccept, which then either runs the stored callback and removes the dialog, or shows the
 * error for two seconds and leaves the dialog open for another try.
 */
#include "game/dialogs/GDPRDialog.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/net/GameServer.h"
#include "game/ui/text/HyperLinkRichText.h"

namespace Velmora {
namespace {

constexpr float ERROR_SECONDS = 2;

}  // namespace

void GDPRDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&GDPRDialog::tancUrl, &GDPRDialog::privacyUrl, &GDPRDialog::errorMsg>();
}

void GDPRDialog::Awake() {
  Dialog::Awake();
  closeButtonAvailable = false;
  if (errorMsg) errorMsg->Object()->SetActive(false);
}

void GDPRDialog::SetupGDPRDialog(const std::string& termsUrl, const std::string& privacyPolicyUrl,
                                 Callback<> accepted) {
  if (tancUrl) tancUrl->SetLink(termsUrl);
  if (privacyUrl) privacyUrl->SetLink(privacyPolicyUrl);
  onAcceptedCb = std::move(accepted);
}

void GDPRDialog::OnOk() {
  // A press during a running request is ignored, so only one is under way at a time.
  if (communicating.IsRunning()) return;
  PlayMainSound(SoundList::SFX_game_card_click);
  // The request may bring up the dialog about the connection, which hides this one.
  communicating = GetManager()->StartTask(coAccept());
}

FrameTask GDPRDialog::coAccept() {
  const auto answer = co_await GameServer::GetInstance()->AcceptTermsOfService();
  if (answer) {
    // Taken out before it is called, so it runs once at most. A dialog that it opens hides this
    // one, which is then removed from among the hidden.
    std::exchange(onAcceptedCb, {})();
    GetManager()->RemoveDialogFromList(this);
  } else {
    GetManager()->ReplaceTask(showingError, coShowError());
  }
}

FrameTask GDPRDialog::coShowError() {
  if (!errorMsg) co_return;
  errorMsg->Object()->SetActive(true);
  co_await RealSeconds(ERROR_SECONDS);
  errorMsg->Object()->SetActive(false);
}

}  // namespace Velmora
