/*
 * Carries out what the lobby's pages have in common, driven by the Setup that each page returns.
 * Entry and leaving locations are awaited one by one, while those for a turned page are merely
 * triggered. A tap on an unlocked card is remembered in launchCard, which pages may hand to
 * FlipCard when they close. While a page is shown, a change of login reloads it.
 */
#include "game/lobby/LobbyView.h"

#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/menus/MenuCard.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/ui/scrolling/Slider.h"

namespace Velmora {
namespace {

constexpr float LAUNCH_CARD_TRANSITION_INTERVAL = CommonConfig::MasterAnimationTuner(0.75f);
constexpr Vector3 EDGEWISE_SCALE{0, 1.75f, 1}, LAUNCH_CARD_SCALE{4.5f, 2.5f, 1};
/// Just behind the clouds.
constexpr float LAUNCH_CARD_DEPTH = CommonConfig::ZPOS_TRANSITION + 1;

}  // namespace

bool LobbyView::IsMainViewHUDItemVisible(HUDElementType type) const {
  return type != HUDElementType::SettingsPanel && type != GetSetup().hidden;
}

void LobbyView::OnViewWillAppear() {
  CardSliderView::OnViewWillAppear();
  EventManager::FacebookLoginChange.Subscribe(*this, &LobbyView::OnGameServerLoginChange);
  EventManager::AppleLoginChange.Subscribe(*this, &LobbyView::OnGameServerLoginChange);
  HearFailedLogins();
}

void LobbyView::OnViewWillDisappear() {
  // Pairs with OnViewWillAppear; a page left subscribed would go on reloading after it has gone.
  // CrossPromoView skips that method, so this also runs where nothing was subscribed.
  EventManager::FacebookLoginChange.Unsubscribe(*this, &LobbyView::OnGameServerLoginChange);
  EventManager::AppleLoginChange.Unsubscribe(*this, &LobbyView::OnGameServerLoginChange);
  CardSliderView::OnViewWillDisappear();
}

FrameTask LobbyView::coBuildCards() {
  // The cards must exist before the loop, which subscribes to each of them once.
  co_await CardSliderView::coBuildCards();
  for (const Ref<MenuCard>& card : Cards()) {
    card->OnClick.Subscribe(*this, [this](Ref<MenuCard> tapped) {
      if (!tapped->IsCardLocked()) launchCard = tapped->Object();
    });
  }
}

void LobbyView::FlipCard(Ref<SceneObject> card) {
  constexpr float SECONDS = LAUNCH_CARD_TRANSITION_INTERVAL;
  card->SetWorldZ(LAUNCH_CARD_DEPTH);
  // The card goes to the slider's middle sideways but keeps its own height.
  const Vector3 middle{slider->Object()->WorldPosition().x, card->WorldPosition().y, LAUNCH_CARD_DEPTH};
  MoveWorldTo(card, middle, SECONDS, Ease::SineIn);
  // Turned by its width alone: so large a card would reach out of the camera's depth.
  const auto showBack = [back = card->Find("Back")] { SetActive(back, true); };
  // Both parts together last as long as the move: of 0.75 seconds, 0.5 would go to narrowing and
  // 0.25 to widening. The back appears at width 0, when the change can't be seen.
  InSequence({ScaleTo(card, EDGEWISE_SCALE, SECONDS * 2 / 3, Ease::SineIn).Then(showBack),
              ScaleTo(card, LAUNCH_CARD_SCALE, SECONDS / 3, Ease::SineOut)});
}

FrameTask LobbyView::PlayClosingAnimation() {
  co_await coVisitAll(GetSetup().leaving);
  co_await CardSliderView::PlayClosingAnimation();
}

void LobbyView::PageSlideFinished() {
  for (const auto location : GetSetup().pageTurned)
    PromoManager::GetInstance()->TriggerLocationForEvents(location);
}

// The list is taken by value, so the coroutine owns it for as long as its visits last.
FrameTask LobbyView::coVisitAll(Locations locations) {
  for (const auto location : locations) co_await coVisit(location);
}

void LobbyView::RefreshJackpots() {
  BlackjackProgressiveController::GetInstance()->SetupControllerForMenu();
  BlackjackProgressiveController::GetInstance()->updateProgressiveData();
}

}  // namespace Velmora
