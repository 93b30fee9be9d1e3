#include "game/lobby/HomeView.h"

#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/PromptDialog.h"
#include "game/events/EventManager.h"
#include "game/ui/GuiWidgetManager.h"

namespace Velmora {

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

FrameTask HomeView::PlayOpeningAnimation() {
  // Nothing is tapped before all that greets the player is over. Dialogs that open meanwhile need the input.
  EventManager::OnLockView();
  {
    const InputLock whileCardsFly;
    co_await LobbyView::PlayOpeningAnimation();
  }
  co_await coVisit(GetSetup().entry);
  co_await coPlayChoreography();
  GuiWidgetManager::GetInstance()->EnableInput(true);
  EventManager::OnUnlockView();
}

bool HomeView::OnAndroidBackButtonPressed() {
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
