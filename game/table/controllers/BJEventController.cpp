/*
 * Ties a table to events raised elsewhere in the game. Init makes the subscriptions in this
 * component's name, and their short lambdas hold the table or its UI controller and pass the news
 * on: fresh offers for betting, a pause, side items switched off and on, or the way home.
 * HearOfNewButtons does the same for features unlocked while the table is open.
 */
#include "game/table/controllers/BJEventController.h"

#include "game/challenges/ChallengeAccumulator.h"
#include "game/events/BlackjackEventManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {

using Hub = BlackjackEventManager;

void BJEventController::Init(Ref<BlackjackSubView> table) {
  // Read once and then held by the lambdas, so the table must have its UI controller before Init
  // runs.
  const Ref<BJUIController> ui = table->uiController;

  const auto offerBets = [table, ui] {
    if (!table->isBetMode) return;
    table->chipsController->UpdateBettingChipsAvailability();
    // One that is there may be waiting for its chips to land.
    if (!ui->buttonBetMax->Object()->IsActive()) ui->UpdateBetMaxButton();
  };
  Hub::BalancesUpdate.Subscribe(*this, offerBets);
  Hub::ClaimChips.Subscribe(*this, offerBets);

  HearOfNewButtons(table);
  Hub::ChallengeSkipped.Subscribe(*this, ChallengeAccumulator::ShowChallenge);

  Hub::BoldPlayDischargeStart.Subscribe(*this, [table] { table->PauseGame(); });
  Hub::BoldPlayDischargeEnd.Subscribe(*this, [table] { table->UnpauseGame(); });
  Hub::TutorialComplete.Subscribe(*this, [table] { table->UnpauseGame(); });

  Hub::LockView.Subscribe(*this, [ui] { ui->EnableAccumulators(false); });
  Hub::UnlockView.Subscribe(*this, [ui] { ui->EnableAccumulators(true); });

  // Another account has other chips, and another swing.
  Hub::FacebookLoginChange.Subscribe(*this, [] { Hub::OnTransitionToHome(); });
  Hub::AppleLoginChange.Subscribe(*this, [] { Hub::OnTransitionToHome(); });
}

void BJEventController::HearOfNewButtons(Ref<BlackjackSubView> table) {
  const Ref<BJUIController> ui = table->uiController;
  // Asked when an event arrives, not when it is subscribed to. An unlock at any other moment isn't
  // lost, because EnableRebetButtons puts the same questions at the end of a swing.
  const auto isSwingOver = [table] { return table->isGameEnded && !table->isBetMode; };
  Hub::Bet2xUnlocked.Subscribe(*this, [=] {
    if (isSwingOver()) ui->UpdateBet2xButton();
  });
  Hub::ClearBetsUnlocked.Subscribe(*this, [=] {
    if (isSwingOver()) ui->UpdateClearBetsButton();
  });
  // Needs no such check, since UpdateBetMaxButton looks at bet mode itself.
  Hub::BetMaxUnlocked.Subscribe(*this, [ui] { ui->UpdateBetMaxButton(); });
  Hub::CollectiblesUnlocked.Subscribe(*this, [ui] { ui->CollectiblesUnlocked(); });
  Hub::BoldPlayUnlocked.Subscribe(*this, [ui] { ui->BoldPlayUnlocked(); });
  Hub::StripUnlocked.Subscribe(*this, [ui] { ui->StripUnlocked(); });
}

}  // namespace Velmora
