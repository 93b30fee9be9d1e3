/*
 * Answers questions about the chips on a running table: what the tray shows, which pile lies at a
 * seat, what the last deal staked and whether an action brings an offer of chips. The seat helpers
 * go through SeatAt, which reads the table's own players, so the test has to be at a table first.
 * Tray and OffersChipsAfter let game time pass before they answer.
 */
#pragma once
#include "engine/value/Text.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/chips/ChipController.h"
#include "game/table/hands/BJHandController.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {

/// A table with a look at its tray, circles and piles.
class BettingTest : public TableTest {
 protected:
  static Decimal Balance() { return PlayerProgressManager::GetInstance()->CreditsBalance(); }

  Ref<BlackjackPlayer> SeatAt(int seat) const { return table->handController->players[seat]; }
  Ref<BetChipStack> Pile(int seat = MIDDLE) const { return SeatAt(seat)->chipStackMain; }
  void TapCircle(int seat) { TapAt(PointOf(SeatAt(seat)->Object())); }
  Vector2 TrayPlace(int place) const { return PointOf(table->chipsController->chipsUI[place]->Object()); }

  std::vector<int> Tray() {
    // The tray gets half a second to change before it is read.
    Seconds(0.5);
    std::vector<int> shown;
    for (const Ref<ChipController> chip : table->chipsController->chipsUI) {
      if (chip->Object()->IsActiveInScene()) shown.push_back(chip->amount);
    }
    return shown;
  }
  /// The offer is taken out of the queue again, so that play goes on without it.
  bool OffersChipsAfter(const std::function<void()>& act) {
    const Ref<ChoreographyManager> queue = ChoreographyManager::GetInstance();
    Seconds(1);
    // Held back while act runs, the offer stays in the queue and can be counted. It is removed
    // before the release, or it would play.
    queue->SuppressChoreographyByPriority();
    act();
    Seconds(0.3);
    const int offers = queue->RemoveSequencesByPriority(PriorityConfig::LOWEST);
    queue->ReleaseChoreographyByPriority();
    return offers == 1;
  }
  /// Of the last deal: "100 0 50".
  std::string Staked(const char* list = "Wagers") const {
    const Json request = Sent("Deal").back();
    std::vector<std::string> amounts;
    // Fractions are dropped: 50.75 is listed as "50".
    for (const Json& amount : request[list].Items())
      amounts.push_back(Decimal::Parse(amount.Text())->Truncate().Text());
    return Join(amounts, " ");
  }
};

}  // namespace Velmora
