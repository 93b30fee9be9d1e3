/*
 * Runs the lobby's first page, which holds a view lock while it greets the player.
 * PlayOpeningAnimation takes the lock, plays the common animation, puts up a login reminder or the
 * store, visits the entry locations and lets go. The lock can also end earlier, through a callback
 * of the greeting or when the page disappears, so all these ways go through UnlockView.
 */
#include "game/lobby/HomeView.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/PromptDialog.h"
#include "game/events/EventManager.h"
#include "game/social/LoginReminder.h"
#include "game/store/ProductDialog.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr float BANNER_LEAVES_SECONDS = 0.3f;

}  // namespace

void HomeView::Describe(ClassTable& table) {
  LobbyView::Describe(table);
  table.Fields<&HomeView::banner>();
}

LobbyView::Setup HomeView::GetSetup() const {
  using enum EventTriggerLocation;
  return {"BlackjackMenu",
          HUDElementType::BackButton,
          {HomeMenuEntry},
          {HomeMenuNewPageSlideIn},
          {LeavingHomeMenu}};
}

FrameTask HomeView::PrepareView() {
  PageChanged();
  co_await LobbyView::PrepareView();
}

void HomeView::PageChanged() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::HomeView, {{"st2", std::to_string(CurrentPage())}});
}

void HomeView::OnViewDidAppear() {
  LobbyView::OnViewDidAppear();
  if (banner) banner->SetActive(true);
}

FrameTask HomeView::PlayOpeningAnimation() {
  // Slider and heads-up display wait until all that greets the player is over. Other widgets stay alive: a
  // dialog that pauses the game meanwhile could never be closed.
  isViewLocked = true;
  EventManager::OnLockView();
  co_await LobbyView::PlayOpeningAnimation();
  // At most one of the two greetings comes. The order of the store's conditions matters: isShown
  // stays untouched until the first game is complete, and from then on it is set even if there
  // turn out to be no products.
  if (LoginReminder::OkToShowFacebookConnectBlocker()) {
    LoginReminder::Queue({*this, [this] { UnlockView(); }});
  } else if (BlackjackTutorialManager::GetInstance()->IsFirstGameComplete() &&
             !std::exchange(The<StoreBlocker>().isShown, true) &&
             UniversalIAPManager::GetInstance()->MayHaveProducts()) {
    const auto greet = [this](Ref<Dialog> store) {
      store.As<ProductDialog>()->isGreeting = true;
      UnlockView();
    };
    ViewManager::GetInstance()->GetMainView()->DisplayStore("Reentry_blocker", {*this, greet}, true);
  }
  co_await DrainSuppressionQueue();
  co_await coVisitAll(GetSetup().entry);
  co_await DrainSuppressionQueue();
  GuiWidgetManager::GetInstance()->EnableInput(true);
  // Does nothing if a callback of the greeting has already unlocked the view.
  UnlockView();
}

void HomeView::OnViewWillDisappear() {
  // The page may go while its opening is still under way; without this the lock would outlast it.
  UnlockView();
  LobbyView::OnViewWillDisappear();
}

FrameTask HomeView::PlayClosingAnimation() {
  // Not awaited, so the banner shrinks while the cards already play their closing.
  ScaleTo(banner, 0, BANNER_LEAVES_SECONDS, Ease::BackIn);
  co_await LobbyView::PlayClosingAnimation();
}

void HomeView::UnlockView() {
  // The flag is cleared as it is read, so one lock raises one unlock event, however many callers
  // come here.
  if (std::exchange(isViewLocked, false)) EventManager::OnUnlockView();
}

bool HomeView::OnAndroidBackButtonPressed() {
  // The answer isn't waited for: the key press counts as handled at once, and quitting is left to
  // the ok callback.
  DialogManager::GetInstance()->ShowDialog({.useKeys = true,
                                            .title = "QUIT_TITLE",
                                            .message = "QUIT_MESSAGE",
                                            .okText = "QUIT_YES",
                                            .cancelText = "QUIT_NO",
                                            .ok = [](Ref<Dialog>) { EventManager::OnApplicationQuit(); },
                                            .hideCloseButton = true});
  return true;
}

}  // namespace Velmora
