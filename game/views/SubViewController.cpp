/*
 * Carries a page through what pages have in common: its HUD items come in one after another when
 * it appears, go out the same way in the closing animation, and are destroyed together with its
 * other objects. It also holds the waits that pages share, for held-back choreography, for
 * promotions and for an uncovered screen. Log-in failures are heard only between HearFailedLogins
 * and the page's disappearance.
 */
#include "game/views/SubViewController.h"

#include <algorithm>

#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/net/NetworkManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/HUDElementController.h"
#include "game/views/HUDItem.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

/// From one item to the next.
constexpr float CASCADE_SECONDS =
    CommonConfig::MasterAnimationTuner(CommonConfig::SUBVIEW_HUD_ITEMS_CASCADE_INTERVAL);

void OnSdkOnLoginFailed() {
  GuiWidgetManager::GetInstance()->EnableInput(true);
  EventManager::OnUnlockView();
}

// The list is taken by value, so items added or removed during the waits don't disturb the loop.
// The wait comes before each item: the third one starts after three intervals.
FrameTask coCascade(std::vector<Ref<HUDItem>> items, bool show) {
  for (const Ref<HUDItem>& item : items) {
    co_await GameSeconds(CASCADE_SECONDS);
    // Tested after the wait, since an item may be gone by then. The cast gives both branches the
    // same type, void.
    if (item) show ? item->Show() : void(item->Hide());
  }
}

}  // namespace

void SubViewController::Describe(ClassTable& table) { ViewController::Describe(table); }

// Takes out the first match only and doesn't destroy it. From then on DestroyViewObjects no longer
// reaches the item through this list.
bool SubViewController::RemoveSubViewHUDItem(Ref<HUDItem> item) {
  const auto found = std::find(subViewHUDItems.begin(), subViewHUDItems.end(), item);
  if (found == subViewHUDItems.end()) return false;
  subViewHUDItems.erase(found);
  return true;
}

FrameTask SubViewController::ShowSubViewHUDItems() { co_await coCascade(subViewHUDItems, true); }
FrameTask SubViewController::HideSubViewHUDItems() { co_await coCascade(subViewHUDItems, false); }

FrameTask SubViewController::PlayOpeningAnimation() { co_await NextFrame(); }

FrameTask SubViewController::PlayClosingAnimation() {
  if (subViewHUDItems.empty()) co_return;
  co_await HideSubViewHUDItems();
  // One more interval lets the last item get under way before the page goes: three items take four
  // intervals, and a page without items takes none.
  co_await GameSeconds(CASCADE_SECONDS);
}

FrameTask SubViewController::DrainSuppressionQueue() {
  const Ref<ChoreographyManager> choreography = ChoreographyManager::GetInstance();
  // The release has to come before the wait, which would otherwise be for things still held back.
  choreography->ReleaseChoreographyByPriority();
  co_await choreography->WaitForPendingChoreography();
}

FrameTask SubViewController::coVisit(std::string location) {
  ChoreographyManager::GetInstance()->ReleaseChoreographyByPriority();
  co_await PromoManager::GetInstance()->TriggerLocationForEvents(std::move(location));
}

FrameTask SubViewController::coVisit(EventTriggerLocation location) { return coVisit(NameOf(location)); }

bool SubViewController::IsCovered() {
  // A missing settings panel counts as not covering the page.
  const Ref<HUDElementController> settings =
      ViewManager::GetInstance()->GetMainView()->GetHUDElement(HUDElementType::SettingsPanel);
  return (settings && settings->IsWanted()) || DialogManager::GetInstance()->IsDialogVisible() ||
         AlertManager::GetInstance()->IsAlertVisible() ||
         TimedBonusManager::GetInstance()->IsShowingDailyBonusOverlay() ||
         ViewManager::GetInstance()->GetMainController()->IsTransitioning() ||
         GuiWidgetManager::GetInstance()->IsAllLocked();
}

FrameTask SubViewController::coUntilFree() {
  // Both conditions must hold at the same check; a connection that returns while a dialog is up
  // doesn't end the wait.
  return Until([] { return !IsCovered() && NetworkManager::GetInstance()->IsConnected(); });
}

void SubViewController::OnViewDidAppear() {
  ViewController::OnViewDidAppear();
  // Started as a task of its own, so the appearance is over before the first item shows.
  StartTask(ShowSubViewHUDItems());
}

// This class doesn't call it itself. A page that wants it must call it again for each appearance,
// because OnViewWillDisappear ends both subscriptions.
void SubViewController::HearFailedLogins() {
  facebookFailure =
      FacebookManager::GetInstance()->OnLoginFailed.Subscribe(*this, [] { OnSdkOnLoginFailed(); });
  appleFailure =
      SignInWithAppleManager::GetInstance()->OnLoginFailed.Subscribe(*this, [] { OnSdkOnLoginFailed(); });
}

void SubViewController::OnViewWillDisappear() {
  ViewController::OnViewWillDisappear();
  facebookFailure.End();
  appleFailure.End();
}

void SubViewController::DestroyView() {
  DestroyViewObjects();
  ViewController::DestroyView();
}

void SubViewController::DestroyViewObjects() {
  // Each list is emptied before its contents are destroyed, so anything that looks at it meanwhile
  // finds it empty and the loop runs over its own copy.
  for (const Ref<SceneObject>& object : std::exchange(viewObjects, {})) Destroy(object);
  for (const Ref<HUDItem>& item : std::exchange(subViewHUDItems, {})) Destroy(item);
  Destroy(Object());
}

}  // namespace Velmora
