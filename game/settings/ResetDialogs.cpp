/*
 * Carries out the two ways of discarding local data: clearing downloaded bundles and resetting the
 * account. Clearing passes through two dialogs, and the second starts a task that deletes and then
 * quits. The account dialog either restarts the session as it is or asks once more before
 * ResetAccount runs. Both resets end in a fresh start, so nothing here tries to repair the running
 * session.
 */
#include "game/settings/ResetDialogs.h"

#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/localization/Language.h"
#include "game/net/requests/AuthenticationProvider.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/rewards/BuyerDetails.h"
#include "game/social/AuthManager.h"
#include "game/views/NetworkEventHandler.h"

namespace Velmora {
namespace {

/// More than once, for a download may be under way.
constexpr int DELETIONS = 3;
constexpr float DELETION_SECONDS = 0.2f;

// Waits before each round, so the game quits about 0.6 seconds after the player's yes.
FrameTask coClearBundlesAndQuit() {
  for (int i = 0; i < DELETIONS; ++i) {
    co_await RealSeconds(DELETION_SECONDS);
    AssetBundleManager::GetInstance()->DeleteAllCachedBundles();
  }
  EventManager::OnApplicationQuit();
}

void RestartSession() { NetworkEventHandler::GetInstance()->RestartSession(true); }

// Tells two cases apart. A player with a social log-in on a device that has a registered account
// of its own is merely logged out, and the device's data stays. Otherwise the progress, log-in,
// buyer details, device credentials and stored values are all wiped first.
void ResetAccount() {
  const Ref<AuthManager> auth = AuthManager::GetInstance();
  // Read before Forget is called, as the last line still needs to know which service to log out
  // of.
  const std::optional<SocialService> identity = auth->Identity();
  // The device's own account isn't the one that the server has refused.
  const bool hasAnother = identity && DeviceAuthenticationProvider::CreateRegistered();
  if (!hasAnother) {
    PlayerProgressManager::GetInstance()->ResetAccount();
    auth->Forget();
    BuyerDetails::Clear();
    DeviceAuthenticationProvider::ClearCredentials();
    // This takes the player's stored choices along, the insurance option among them.
    The<KeyValueStore>().DeleteAll();
    The<KeyValueStore>().Save();
  }
  // Without a social log-in there is nothing to log out of, so the session is restarted directly.
  identity ? AuthManager::LoginOf(*identity)->Logout() : RestartSession();
}

}  // namespace

void ClearCacheDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Operations<&ClearCacheDialog::OnYesButtonPressed>();
}

void ClearCacheDialog::OnYesButtonPressed() {
  PlayMainSound(SoundList::SFX_settings_button_toggle, 0.5f);
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main", "Prefabs/Dialogs/ClearCacheAreYouSureDialog");
}

void ClearCacheAreYouSureDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Operations<&ClearCacheAreYouSureDialog::OnYesButtonPressed>();
}

void ClearCacheAreYouSureDialog::OnYesButtonPressed() {
  PlayMainSound(SoundList::SFX_settings_button_toggle, 0.5f);
  // The task belongs to the manager and not to this dialog, which the next line dismisses while
  // the deletions are still to come.
  DialogManager::GetInstance()->StartTask(coClearBundlesAndQuit());
  DialogManager::GetInstance()->DismissAllDialogs();
}

void AccountResetDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Operations<&AccountResetDialog::RetryButtonPressed, &AccountResetDialog::ResetAccountButtonPressed>();
}

void AccountResetDialog::Awake() {
  Dialog::Awake();
  SetMessage(false,
             Localized("ACCOUNT_ISSUE_MESSAGE", PlayerProgressManager::GetInstance()->accountSupportCode));
}

void AccountResetDialog::RetryButtonPressed() {
  // Set before closing, so that the restart is in place when the dismissal calls for it.
  dismissedCallback = RestartSession;
  OnClose(false);
}

// Swaps this dialog for the question, with no closing animation on either. Cancelling brings the
// account dialog back, and the close button is hidden, so the player ends with a retry or a reset.
void AccountResetDialog::ResetAccountButtonPressed() {
  shouldAnimateOut = false;
  OnClose(false);
  const Ref<Dialog> question = DialogManager::GetInstance()->ShowDialog(PromptDialog{
      .useKeys = true,
      .title = "ACCOUNT_RESET_TITLE",
      .message = "ACCOUNT_RESET_MESSAGE",
      .okText = "ACCOUNT_RESET",
      .cancelText = "SETTINGS_CANCEL",
      .ok = [](Ref<Dialog>) { ResetAccount(); },
      .cancel = [](Ref<Dialog>) { NetworkEventHandler::GetInstance()->ShowAccountResetDialog(); },
      .hideCloseButton = true,
  });
  // ShowDialog may give none, hence the check.
  if (question) question->shouldAnimateOut = false;
}

}  // namespace Velmora
