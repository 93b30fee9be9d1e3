/*
 * Builds the heads-up display around the page and carries out what its buttons and the device's
 * back key ask for. PrepareView loads the elements one by one into `hudElements`, and showing,
 * hiding and finding them all work from that list, compared with what the controller's current
 * page wants. Opening the store and the settings panel takes time, so each has a task handle that
 * turns away further calls while it runs. Going back a page is only requested here: the request
 * goes out through the EventManager.
 */
#include "game/views/MainView.h"

#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/Answer.h"
#include "engine/world/World.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/choreography/PromoManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/TimedBonusManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/HUDElementController.h"
#include "game/views/MainController.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using Location = NinePointAnchor::Location;

const std::string MAIN(CommonConfig::BUNDLE_MAIN);

/// The elements in these templates say themselves of which type they are.
struct HUDTemplate {
  const char* path;
  Location location;
};
// The settings panel isn't among them: coToggleSettingsPanel loads it when its button is first
// pressed.
constexpr HUDTemplate HUD[] = {
    {"UIRefresh/Meta/UI/MT_TOPNAV_Bar", Location::UpperCenter},
    {"UIRefresh/Meta/UI/Misc/MT_TOPNAV_BackButton", Location::UpperLeft},
    {"UIRefresh/Meta/UI/MT_BTMNAV_DailyBonusButton", Location::LowerLeft},
    {"UIRefresh/Meta/UI/Misc/TOPNAV_SettingsButton", Location::UpperRight},
    {"UIRefresh/Meta/UI/MT_BTMNAV_Bar", Location::LowerCenter},
    {"UIRefresh/Meta/UI/MT_BTMNAV_HourlyBonusAndVideoAdsButton", Location::LowerRight},
};
constexpr const char* SETTINGS_PANEL = "UIRefresh/Meta/UI/MT_TOPNAV_SettingsPanel";
constexpr Vector3 SETTINGS_PANEL_OFFSET{0, -250, -120};

std::string TopView() { return ViewManager::GetInstance()->GetTopViewName(); }

void Trigger(EventTriggerLocation location) {
  PromoManager::GetInstance()->TriggerLocationForEvents(location);
}

}  // namespace

void MainView::Describe(ClassTable& table) {
  ViewController::Describe(table);
  table.Operations<&MainView::BuyButtonPressed, &MainView::OpenRewardsEducationDialog,
                   &MainView::OpenVIPLevelEducationDialog, &MainView::ToggleSettingsPanel,
                   &MainView::BackButtonTransition>();
}

void MainView::Awake() {
  ViewController::Awake();
  ListenToClaims();
}

std::vector<std::string> MainView::GetBundleDependencies() const {
  return {MAIN, BlackJackConfig::GetBundleForStore(BlackJackConfig::BUNDLE_STORE_VENDING_DEFAULT)};
}

FrameTask MainView::PrepareView() {
  // Each load is awaited before the next begins, so `hudElements` keeps the order of the table,
  // and the base class goes on only when all have been tried.
  for (const HUDTemplate& item : HUD) co_await coAddHUDItem(item.path, item.location);
  co_await ViewController::PrepareView();
}

void MainView::OnViewDidAppear() {
  ViewController::OnViewDidAppear();
  EventManager::OnTransitionToHome();
}

// Needs a MainController on the same object as this view.
Ref<SubViewController> MainView::GetSubview() const { return Object()->Get<MainController>()->GetSubview(); }

FrameTask MainView::coAddHUDItem(std::string path, Location location, Vector3 offset) {
  const Ref<SceneObject> found = co_await AssetBundleManager::GetInstance()->GetTemplate(MAIN, path);
  const Ref<SceneObject> item = InstantiateAndAnchorTemplate(found, location, offset);
  // Without an item nothing is added and nothing is reported; PrepareView simply goes on with the
  // next one.
  if (!item) co_return;
  // Inactive ones count, too, or an element that starts hidden could never be found and shown
  // later.
  for (const Ref<HUDElementController>& element : item->AllBelow<HUDElementController>(Inactive::Include)) {
    // Generic elements stay out of the list, so the methods below neither show, hide nor find
    // them.
    if (element->type != HUDElementType::Generic) hudElements.push_back(element);
  }
  // A message without a target is for this view.
  for (const Ref<BaseButton>& button : item->AllBelow<BaseButton>(Inactive::Include)) {
    if (!button->messageName.empty() && !button->targetObject) button->targetObject = Object();
  }
}

// The first match wins: of two elements of one type, the one that was loaded earlier.
Ref<HUDElementController> MainView::GetHUDElement(HUDElementType type) const {
  for (const Ref<HUDElementController>& element : hudElements) {
    if (element->type == type) return element;
  }
  return {};
}

// A call during the wait begins the wait anew, so several calls in a row bring the elements in
// once.
void MainView::ShowMainViewHUDItems() { ReplaceTask(hudShowing, coShowHUDItems()); }

void MainView::HideMainViewHUDItems() {
  // This comes first, as a wait still running would end in ToggleMainViewHudItems and bring back
  // what is hidden here.
  hudShowing.Stop();
  for (const Ref<HUDElementController>& element : hudElements) {
    if (element->IsWanted()) element->Hide();
  }
}

FrameTask MainView::coShowHUDItems() {
  // The meters are brought up to date while they are still out of sight. The page is looked up
  // again after the wait, as it may have gone or changed by then.
  if (GetSubview()) UpdateMainViewHUDItems();
  co_await GameSeconds(CommonConfig::HUD_ELEMENT_INTRO_WAIT_INTERVAL);
  ToggleMainViewHudItems();
}

void MainView::ToggleMainViewHudItems() {
  const Ref<SubViewController> page = GetSubview();
  if (!page) return;
  for (const Ref<HUDElementController>& element : hudElements) {
    if (element->type == HUDElementType::SettingsPanel) continue;  // only its button opens it
    // ToggleShow flips the state, so it may be called only where wish and state differ. A page
    // that wants the back button while it is out (true, false) brings it in; with (true, true) it
    // is left alone.
    if (page->IsMainViewHUDItemVisible(element->type) != element->IsWanted()) element->ToggleShow();
  }
}

TaskHandle MainView::DisplayStore(std::string source, Callback<Ref<Dialog>> loaded, bool forced) {
  // A call that is turned away gets an empty handle, its `loaded` is dropped and its source isn't
  // noted.
  if (storeLaunch.IsRunning()) return {};
  return storeLaunch = StartTask(coDisplayStore(std::move(source), std::move(loaded), forced));
}

FrameTask MainView::coDisplayStore(std::string source, Callback<Ref<Dialog>> loaded, bool forced) {
  The<AnalyticsConfig>().LastStoreViewSource = std::move(source);
  Answer<> ready;
  auto whenReady = [this, loaded, forced, tell = ready.Callback()](Ref<Dialog> store) {
    tell();
    const Ref<DialogManager> dialogs = DialogManager::GetInstance();
    // The dialog manager runs this task and nobody waits for it here, so `loaded` may be called
    // before the placeholders are filled.
    dialogs->StartTask(dialogs->coLoadPlaceholdersForDialog(store->Object()));
    // The trigger is hung on the dialog when its close button is pressed, and goes off once the
    // store has been dismissed. A store that closes in another way sets off no StoreClosing from
    // here.
    if (!forced && store->closeButton) {
      store->closeButton->ButtonPressedEvent.Subscribe(
          *this, [store] { store->dismissedCallback = [] { Trigger(EventTriggerLocation::StoreClosing); }; });
    }
    loaded(store);
  };
  ChoreographyManager::GetInstance()->AddDialogSequence(MAIN, "UIRefresh/System/Merch/MerchDialog",
                                                        std::move(whenReady));
  co_await ready;
}

FrameTask MainView::coShowDialogWithDelay(std::string bundle, std::string path, float delay,
                                          Callback<Ref<Dialog>> loaded) {
  co_await GameSeconds(delay);
  DialogManager::GetInstance()->ShowDialogInAssetBundle(bundle, path, loaded);
}

void MainView::BuyButtonPressed() {
  DisplayStore("Buy_Button");
  UniversalAnalyticsManager::LogEvent(TrackingCommon::BuyButtonClick);
  UniversalAnalyticsManager::LogEvent(TrackingCommon::NavBuyButtonClick,
                                      {{"st2", TopView()}, {"st3", "Buy_Button"}, {"GameView", TopView()}});
}

void MainView::OpenRewardsEducationDialog() {
  const auto whenReady = [this](Ref<Dialog> dialog) {
    if (!dialog->closeButton) return;
    // Unlike the store's, this trigger goes off at the press itself, not after the dialog has
    // gone.
    dialog->closeButton->ButtonPressedEvent.Subscribe(
        *this, [] { Trigger(EventTriggerLocation::RewardsEducationDialogClosed); });
  };
  ChoreographyManager::GetInstance()->AddDialogSequence(MAIN, "prefabs/Rewards/RewardTimeEducationDialog",
                                                        whenReady,
                                                        {.priority = PriorityConfig::MUST_SHOW_DIALOG});
}

void MainView::OpenVIPLevelEducationDialog() {
  DialogManager::GetInstance()->ShowDialogInAssetBundle(
      MAIN, "prefabs/Dialogs/LevelUpEducationDialog", [](Ref<Dialog>) {
        UniversalAnalyticsManager::LogEvent(TrackingCommon::LevelBenefitsView, {{"st3", TopView()}});
      });
}

void MainView::ToggleSettingsPanel() {
  // Two loads at once would both find no panel and add one each, so a press during a load is
  // ignored.
  if (!settingsLoad.IsRunning()) settingsLoad = StartTask(coToggleSettingsPanel());
}

// The first press loads the panel and opens it; later ones find it in `hudElements` and only flip
// it. It is looked up a second time because the load may have failed, and then the press does
// nothing.
FrameTask MainView::coToggleSettingsPanel() {
  if (!GetHUDElement(HUDElementType::SettingsPanel))
    co_await coAddHUDItem(SETTINGS_PANEL, Location::UpperCenter, SETTINGS_PANEL_OFFSET);
  if (const Ref<HUDElementController> panel = GetHUDElement(HUDElementType::SettingsPanel))
    panel->ToggleShow();
}

void MainView::LateUpdate() {
  ViewController::LateUpdate();
  if (The<Touches>().Take(Key::Back)) ProcessAndroidBackButton();
}

// Each step that applies ends the method, so one press does one thing: with the settings panel
// open, the first press closes the panel and the next one reaches the page. An answer of false
// doesn't mean that nothing happened, as hiding the daily bonus overlay and going back a page give
// it, too.
bool MainView::ProcessAndroidBackButton() {
  // A dialog that is closing takes it, too, and so does whatever stops all input.
  if (DialogManager::HandleBackKey() || GuiWidgetManager::GetInstance()->IsAllLocked()) return true;
  if (const Ref<TimedBonusManager> bonuses = TimedBonusManager::GetInstance();
      bonuses->IsShowingDailyBonusOverlay()) {
    bonuses->HideDailyBonusOverlay();
    return false;
  }
  // Going back now would ask for another page while one is still on its way.
  if (Object()->Get<MainController>()->IsTransitioning()) {
    KQLog::LogWithFilter(KQLog::LogFilter::UI, "Blocking back button during transition");
    return false;
  }
  const Ref<HUDElementController> menu = GetHUDElement(HUDElementType::SettingsPanel);
  if (!menu || !menu->IsWanted()) return OnAndroidBackButtonPressed();
  menu->Hide();
  return true;
}

bool MainView::OnAndroidBackButtonPressed() {
  const Ref<SubViewController> page = GetSubview();
  // With no page there is nothing to go back from, so the key counts as taken.
  if (!page || page->OnAndroidBackButtonPressed()) return true;
  const Ref<HUDElementController> back = GetHUDElement(HUDElementType::BackButton);
  const Ref<BaseButton> button = back ? back->Object()->FirstBelow<BaseButton>(Inactive::Include) : nullptr;
  // What lies over the button keeps the key from it, too. The key needn't wait for a button that is coming
  // in.
  if (button && button->IsAcceptingInput() && button->IsEnabled() && button->IsInReach())
    BackButtonTransition();
  return false;
}

void MainView::BackButtonTransition() {
  // Logged before the request, so that the name is that of the view being left.
  UniversalAnalyticsManager::LogEvent(TrackingCommon::BackButton, {{"st2", TopView()}});
  EventManager::OnTransitionToPrevious();
}

// False tells the caller that there is no override to run. The override stays set after it has
// run, so the next call runs it again unless the action or someone else has changed it.
bool MainView::TryActivateBackButtonOverride() {
  if (!backButtonOverride || backButtonOverride.IsOwnerGone()) return false;
  const Callback<> action = backButtonOverride;  // it may set the next one
  action();
  return true;
}

}  // namespace Velmora
