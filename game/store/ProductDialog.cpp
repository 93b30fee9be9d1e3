#include "game/store/ProductDialog.h"

#include "engine/device/DeviceFacts.h"
#include "engine/value/Format.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/WaitingAlerts.h"
#include "game/store/purchase/IAPPurchaser.h"
#include "game/store/purchase/UniversalIAPManager.h"

namespace Velmora {
namespace {

struct StoreWords {
  Platform platform;
  const char *waiting, *name;
};
constexpr StoreWords STORES[] = {
    {Platform::Ios, "Contacting iTunes", "iTunes"},
    {Platform::Android, "Contacting Google Play", "Google Play"},
    {Platform::WebGL, "Contacting Facebook", "Facebook"},
};

constexpr StoreWords ANY_STORE{.waiting = "One moment...", .name = "the store"};

StoreWords ThisStore() {
  const StoreWords* found = std::ranges::find(STORES, The<DeviceFacts>().platform, &StoreWords::platform);
  return found == std::end(STORES) ? ANY_STORE : *found;
}

/// Not a function of the dialog: the alert must go also when the dialog has.
Task<bool> coWaitForAppStoreInfo(StoreWords store) {
  co_await coShowWaitingAlert(store.waiting);
  const Ref<UniversalIAPManager> purchases = UniversalIAPManager::GetInstance();
  const bool hasCome = co_await purchases->GetAppStoreInfo();
  co_await coHideWaitingAlert();
  co_return hasCome;
}

}  // namespace

void ProductDialog::Start() {
  Dialog::Start();
  if (IsOpen()) building = GetManager()->StartTask(coBuildDialogContents());
}

/// An opening that another dialog has interrupted begins anew.
void ProductDialog::OnEnable() {
  Dialog::OnEnable();
  if (IsOpen() && isOpening) AnimateIn();
}

FrameTask ProductDialog::coAnimateIn() {
  isOpening = true;
  co_await NextFrame();
  co_await TaskHandle(building);
  co_await Dialog::coAnimateIn();
  isOpening = false;
}

FrameTask ProductDialog::coBuildDialogContents() {
  if (!UniversalIAPManager::GetInstance()->canMakePurchases) {
    const bool isNamed = IsTheStore() || ThisStore().platform != Platform::WebGL;
    const bool hasCome =
        co_await GetManager()->StartTask(coWaitForAppStoreInfo(isNamed ? ThisStore() : ANY_STORE));
    if (!hasCome) co_return ShowStoreError();
  }
  co_await coShowPackages();
}

void ProductDialog::ShowStoreError() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::StoreConnectError, {{"st3", ErrorSource()}});
  if (IsTheStore())
    UniversalAnalyticsManager::LogEvent(TrackingCommon::ErrorView, {{"st3", "Failed To Connect To Store"}});
  shouldAnimateOut = false;
  GetManager()->RemoveDialogFromList(this);
  DialogManager::GetInstance()->ShowDialog(
      {.title = "STORE ERROR",
       .message = Format("We can't connect to {0} right now.\n\nTap OK to try again.", ThisStore().name),
       .useUILayer = true,
       .type = DialogType::Information});
}

void ProductDialog::BuyProduct(const IapProduct& product) {
  shouldAnimateOut = false;  // it makes way for the celebration
  IAPPurchaser::BuyCredits(product.productId);
}

}  // namespace Velmora
