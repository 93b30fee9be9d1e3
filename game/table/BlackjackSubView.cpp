#include "game/table/BlackjackSubView.h"

#include "engine/scene/ClassTable.h"
#include "game/table/controllers/BJUIController.h"

namespace Velmora {

void BlackjackSubView::Describe(ClassTable& table) {
  BJSubviewConfig::Describe(table);
  table.Operations<&BlackjackSubView::ClearBets, &BlackjackSubView::InsureDone>();
}

void BlackjackSubView::ClearBets() {
  if (AutoBetCount > 0 || isBetMode || !isGameEnded) return;
  isBetMode = true;
}

void BlackjackSubView::InsureDone() { uiController->FlyOutInsureText(); }

bool BlackjackSubView::HasSufficientCredits(Decimal amount) {
  return state && amount <= state->balances.credits;
}

std::optional<Blackjack::Card> BlackjackSubView::GetJustHitCard(int handIndex) const {
  const Seat* seat = state ? state->SeatAt(activeIndex) : nullptr;
  if (!seat || handIndex >= std::ssize(seat->hands)) return std::nullopt;
  return seat->hands[handIndex].cards.back();
}

FrameTask BlackjackSubView::coPlayerBJSound() { co_return; }

}  // namespace Velmora
