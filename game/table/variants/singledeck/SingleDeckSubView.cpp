/*
 * Adapts the common table to the single deck game: its own server endpoint, the plain blackjack
 * rules and a shuffle text.
 */
#include "game/table/variants/singledeck/SingleDeckSubView.h"

#include "game/net/GameServer.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/BJUIController.h"

namespace Velmora {

SingleDeckSubView::TableEndpoint SingleDeckSubView::Endpoint() const {
  return &GameServer::GetInstance()->GetSingleDeckController();
}

void SingleDeckSubView::OnViewDidAppear() {
  BlackjackSubView::OnViewDidAppear();
  // Runs on its own, so the view doesn't wait for it.
  StartTask(uiController->coNudgeToStrip());
}

void SingleDeckSubView::LaunchRulesDialog() { uiController->LaunchBlackjackRulesDialog(); }

FrameTask SingleDeckSubView::coGatherCards() {
  // The shuffle text follows once the cards are gathered, and whoever awaits this waits for both.
  co_await BlackjackSubView::coGatherCards();
  co_await themeController->coPlayShuffleTextEffect();
}

}  // namespace Velmora
