#include "game/lobby/LobbyView.h"

#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/progressive/BlackjackProgressiveController.h"

namespace Velmora {

bool LobbyView::IsMainViewHUDItemVisible(HUDElementType type) const {
  return type != HUDElementType::SettingsPanel && type != GetSetup().hidden;
}

void LobbyView::OnViewWillAppear() {
  CardSliderView::OnViewWillAppear();
  EventManager::FacebookLoginChange.Subscribe(*this, &LobbyView::OnGameServerLoginChange);
  EventManager::AppleLoginChange.Subscribe(*this, &LobbyView::OnGameServerLoginChange);
}

void LobbyView::OnViewWillDisappear() {
  EventManager::FacebookLoginChange.Unsubscribe(*this, &LobbyView::OnGameServerLoginChange);
  EventManager::AppleLoginChange.Unsubscribe(*this, &LobbyView::OnGameServerLoginChange);
  CardSliderView::OnViewWillDisappear();
}

FrameTask LobbyView::PlayClosingAnimation() {
  co_await coVisit(GetSetup().leaving);
  co_await CardSliderView::PlayClosingAnimation();
}

void LobbyView::PageSlideFinished() {
  for (const auto location : GetSetup().pageTurned)
    PromoManager::GetInstance()->TriggerLocationForEvents(location);
}

FrameTask LobbyView::coVisit(Locations locations) {
  for (const auto location : locations)
    co_await PromoManager::GetInstance()->TriggerLocationForEvents(location);
}

void LobbyView::RefreshJackpots() {
  BlackjackProgressiveController::GetInstance()->SetupControllerForMenu();
  BlackjackProgressiveController::GetInstance()->updateProgressiveData();
}

}  // namespace Velmora
