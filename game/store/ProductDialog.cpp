/*
 * Keeps a selling dialog closed until its products are there, or replaces it with an error. Start
 * launches the building task, and the opening animation waits for it. If purchases aren't possible
 * yet, building puts up a waiting alert and asks for the store's information; on success the
 * derived dialog fills itself through coShowPackages, otherwise GiveWay removes it. A greeting
 * waits a limited time and fails without an error dialog, while a dialog that the player asked for
 * waits without limit.
 */
#include "game/store/ProductDialog.h"

#include "engine/device/DeviceFacts.h"
#include "engine/value/Format.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/WaitingAlerts.h"
#include "game/localization/Language.h"
#include "game/store/FreeChipDialog.h"
#include "game/store/purchase/IAPPurchaser.h"
#include "game/store/purchase/UniversalIAPManager.h"

namespace Velmora {
namespace {

struct StoreWords {
  Platform platform;
  const char *waiting, *name;  // their keys
};
constexpr StoreWords STORES[] = {
    {Platform::Ios, "STORE_CONTACTING_ITUNES", "STORE_ITUNES"},
    {Platform::Android, "STORE_CONTACTING_GOOGLE", "STORE_GOOGLE"},
    {Platform::WebGL, "STORE_CONTACTING_FACEBOOK", "STORE_FACEBOOK"},
};

constexpr StoreWords ANY_STORE{.waiting = "STORE_CONTACTING", .name = "STORE_ANY"};

StoreWords ThisStore() {
  const StoreWords* found = std::ranges::find(STORES, The<DeviceFacts>().platform, &StoreWords::platform);
  // A platform that isn't in the table gets the neutral wording.
  return found == std::end(STORES) ? ANY_STORE : *found;
}

/// Who is greeted wants to play, and waits no longer.
constexpr float GREETING_SECONDS = 6;

/// Not a function of the dialog: the alert must go also when the dialog has.
Task<bool> coWaitForAppStoreInfo(StoreWords store, double patienceSeconds) {
  co_await coShowWaitingAlert(Localized(store.waiting));
  const TaskResult<bool> asking = UniversalIAPManager::GetInstance()->GetAppStoreInfo();
  // The end is fixed once, when the wait begins. With INFINITY it is never reached, so just the
  // request's own end stops the wait.
  co_await Until([=, end = RealTime() + patienceSeconds] { return asking.IsOver() || RealTime() >= end; });
  co_await coHideWaitingAlert();
  co_return asking.Value();
}

}  // namespace

void ProductDialog::Start() {
  Dialog::Start();
  // Set by every selling dialog, not just the store, so each of them counts as chips having been
  // offered.
  The<StoreBlocker>().isShown = true;
  if (IsOpen()) building = GetManager()->StartTask(coBuildDialogContents());
}

/// An opening that another dialog has interrupted begins anew.
void ProductDialog::OnEnable() {
  Dialog::OnEnable();
  if (IsOpen() && isOpening) AnimateIn();
}

FrameTask ProductDialog::coAnimateIn() {
  // Stays true if the animation is cut off before its last line, which is how OnEnable knows to
  // begin again.
  isOpening = true;
  co_await NextFrame();
  // Read only after a frame has passed, so that a Start running within that frame has already set
  // it.
  co_await TaskHandle(building);
  co_await Dialog::coAnimateIn();
  isOpening = false;
}

FrameTask ProductDialog::coBuildDialogContents() {
  if (!UniversalIAPManager::GetInstance()->canMakePurchases) {
    // On WebGL the low-funds dialog waits under the neutral text and the store under its own; on
    // Android both name the store.
    const bool isNamed = IsTheStore() || ThisStore().platform != Platform::WebGL;
    // Run by the manager, so that the alert is still taken down if this dialog goes during the
    // wait.
    const bool hasCome = co_await GetManager()->StartTask(
        coWaitForAppStoreInfo(isNamed ? ThisStore() : ANY_STORE, isGreeting ? GREETING_SECONDS : INFINITY));
    if (!hasCome) co_return GiveWay();
  }
  co_await coShowPackages();
}

void ProductDialog::GiveWay() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::StoreConnectError, {{"st3", ErrorSource()}});
  // Before the removal below, because it sets the callback that runs on dismissal.
  if (!isGreeting) ShowStoreError();
  shouldAnimateOut = false;  // he has never seen it
  GetManager()->RemoveDialogFromList(this);
}

void ProductDialog::ShowStoreError() {
  if (IsTheStore())
    UniversalAnalyticsManager::LogEvent(TrackingCommon::ErrorView, {{"st3", "Failed To Connect To Store"}});
  ChoreographyManager::GetInstance()->AddDialogSequence(
      {.title = Localized("STORE_ERROR_TITLE"),
       .message = Localized("STORE_ERROR_MESSAGE", Localized(ThisStore().name)),
       .useUILayer = true,
       .type = DialogType::Information},
      {.priority = PriorityConfig::MUST_SHOW_DIALOG});
  // That function checks the player's chips itself, so who has enough sees just the error.
  dismissedCallback = ShowFreeChipDialog;  // for who is broke
}

void ProductDialog::BuyProduct(const IapProduct& product) { IAPPurchaser::BuyCredits(product.productId); }

}  // namespace Velmora
