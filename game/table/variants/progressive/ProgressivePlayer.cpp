#include "game/table/variants/progressive/ProgressivePlayer.h"

#include "game/analytics/TrackingIds.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/chips/BetChipStack.h"

namespace Velmora {
namespace {

constexpr Vector3 MARKER_POSITION{0, 0, -3};

}  // namespace

std::string ProgressivePlayer::WaitingForSideBetEffectName() const {
  return "Prefabs/Effects/SideBetCircleWaitingForBetJackpot";
}

// ---- Hands of 21

FrameTask ProgressivePlayer::coResolveSideBet(PlayPhase reached) {
  // During the deal the cards are not counted yet.
  if (reached != PlayPhase::PostDeal) ShowMarkers();
  co_await BlackjackPlayer::coResolveSideBet(reached);
}

void ProgressivePlayer::ShowMarkers() {
  for (const bool split : {false, true}) {
    const Ref<CardList> hand = Cards(split);
    Ref<SceneObject>& shown = progressiveMarkers[split];
    if (shown || hand->Count() < 2 || hand->value.high != 21) continue;
    shown = Copy(markerTemplate, {.parent = hand->marker->Object(), .position = MARKER_POSITION});
    if (shown) shown->SetLayerBelow(hand->marker->Object()->layer);
  }
}

FrameTask ProgressivePlayer::coClear(bool shouldClearChips) {
  co_await BlackjackPlayer::coClear(shouldClearChips);
  for (const Ref<SceneObject>& marker : progressiveMarkers) Destroy(marker);
}

// ---- Wins

FrameTask ProgressivePlayer::coPaySideBet(JackpotHandPayout payout) {
  table->LogForSeat(TrackingBlackjack::ProgressiveJackpotWin, seatIndex, false, payout.amount);
  const std::int64_t chips = payout.amount.ToInt64();
  co_await chipStackSide->coPayWinnings(chips - sideBetAmount);
  ClaimSideBetWin(payout);
}

}  // namespace Velmora
