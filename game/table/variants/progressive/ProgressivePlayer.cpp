/*
 * Gives a seat its jackpot side bet: it marks hands of 21, pays the side bet and celebrates a
 * jackpot. coResolveSideBet puts the markers up before the base class resolves the bet, and
 * coClear takes them down after the base class has cleared. coPaySideBet either pays out chips or
 * shows the celebration, then claims the win.
 */
#include "game/table/variants/progressive/ProgressivePlayer.h"

#include "engine/input/Touches.h"
#include "engine/world/World.h"
#include "game/analytics/TrackingIds.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/progressive/meter/ProgressiveWinCelebration.h"
#include "game/rating/RatingManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/chips/BetChipStack.h"

namespace Velmora {
namespace {

constexpr Vector3 MARKER_POSITION{0, 0, -3}, CELEBRATION_POSITION{0, 730, 0};
constexpr float CELEBRATION_SECONDS = 20;

/// A finger that was down already doesn't count.
FrameTask coAwaitTap(float atMostSeconds) {
  // Press and release must both happen during this wait. Without them it ends once the game steps
  // add up to more than atMostSeconds.
  bool isPressed = false;
  for (float seconds = 0; seconds <= atMostSeconds; seconds += World::Get().clock.gameStep) {
    const auto finger = The<Touches>().Primary();
    co_await NextFrame();
    isPressed |= finger.wentDown;
    if (isPressed && finger.wentUp) co_return;
  }
}

}  // namespace

std::string ProgressivePlayer::WaitingForSideBetEffectName() const {
  return "Prefabs/Effects/SideBetCircleWaitingForBetJackpot";
}

FrameTask ProgressivePlayer::coResolveSideBet(PlayPhase reached) {
  // During the deal the cards are not counted yet.
  if (reached != PlayPhase::PostDeal) ShowMarkers();
  co_await BlackjackPlayer::coResolveSideBet(reached);
}

void ProgressivePlayer::ShowMarkers() {
  for (const bool split : {false, true}) {
    const Ref<CardList> hand = Cards(split);
    Ref<SceneObject>& shown = progressiveMarkers[split];
    // Any hand of two or more cards with a high count of 21 qualifies. A hand that already has its
    // marker is skipped, since this runs at more than one phase.
    if (shown || hand->Count() < 2 || hand->value.high != 21) continue;
    shown = CopyOnto(markerTemplate, hand->marker->Object(), MARKER_POSITION);
  }
}

FrameTask ProgressivePlayer::coClear(bool shouldClearChips) {
  co_await BlackjackPlayer::coClear(shouldClearChips);
  for (const Ref<SceneObject>& marker : progressiveMarkers) Destroy(marker);
}

TrackingBlackjack ProgressivePlayer::SideBetEvent() const { return TrackingBlackjack::ProgressiveJackpotBet; }

FrameTask ProgressivePlayer::coPaySideBet(JackpotHandPayout payout) {
  LogPayout(TrackingBlackjack::ProgressiveJackpotWin, false, payout.amount);
  const std::int64_t chips = payout.amount.ToInt64();
  if (!payout.isJackpot) {
    // The payout contains the bet itself, which isn't paid as winnings: 60 on a side bet of 10
    // pays 50.
    co_await chipStackSide->coPayWinnings(chips - sideBetAmount);
  } else if (table->isRecovering) {
    // Started on its own rather than awaited, so that the win is claimed at once and the recovery
    // goes on.
    StartTask(coCelebrateOnceSeated(chips));
  } else {
    // At a live table the claim below waits until the celebration has been tapped away or has
    // timed out.
    co_await coCelebrate(chips);
  }
  ClaimSideBetWin(payout);
}

/// A swing is laid out again behind the clouds, which must not wait for a tap.
FrameTask ProgressivePlayer::coCelebrateOnceSeated(std::int64_t chips) {
  // While a table recovers its input is off, and nobody could tap the celebration away.
  co_await Until([this] { return table->inputEnabled; });
  co_await coCelebrate(chips);
}

FrameTask ProgressivePlayer::coCelebrate(std::int64_t chips) {
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(
      std::string(BlackJackConfig::BUNDLE_MAIN),
      "prefabs/Dialogs/Meta/ProgressivePlatform/ProgressiveWinContainer");
  const Ref<SceneObject> container =
      Copy(source, {.parent = table->Object(), .position = CELEBRATION_POSITION});
  // Without a container there is neither celebration nor rating dialog, but coPaySideBet still
  // claims the win.
  if (!container) co_return;
  const Ref<ProgressiveWinCelebration> celebration = container->FirstBelow<ProgressiveWinCelebration>();
  celebration->initilize();
  celebration->showWinCelebration(chips, false);
  co_await coAwaitTap(CELEBRATION_SECONDS);
  celebration->hideWinCelebration();
  // The container outlives the call that hides it, so that the celebration has time to leave.
  DestroyAfter(container, ProgressiveWinCelebration::LEAVING_SECONDS);
  RatingManager::GetInstance()->Check2ShowRatingDialog(RatingManager::WinningEnum::LevelUpAndProgressive);
}

}  // namespace Velmora
