// How a seat shows what its hands and its side bet have brought.
#include <algorithm>

#include "game/analytics/TrackingIds.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/table/hands/BlackjackPlayer.h"
#include "game/table/hands/SeatEffects.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

/// Without a needless ".0".
Decimal ThreeForTwo(std::int64_t bet) { return bet % 2 ? bet * 1.5_dec : Decimal(bet / 2 * 3); }

}  // namespace

TrackingBlackjack BlackjackPlayer::SideBetEvent() const { return TrackingBlackjack::SingleDeckSideBet; }

/// A recovered swing that goes on has told of these already, or will at its end.
void BlackjackPlayer::LogPayout(TrackingBlackjack event, bool split, Decimal amount) const {
  if (!table->isRecovering || table->state->IsSwingOver()) table->LogForSeat(event, seatIndex, split, amount);
}

// The three flags are set before the first wait, and `isBlackjack` keeps coShowResult from paying
// the hand once more. A bet of 25 wins 37.5 and is logged as 62.5, since the log includes the
// stake.
FrameTask BlackjackPlayer::coSetStatusBlackjack(bool shouldPayOut) {
  hasBeenActivated = isBlackjack = isEnded = true;
  isCurrentActive = false;
  co_await coResolveSideBet(PlayPhase::PostHand | PlayPhase::PostSeat);
  if (!table->isRecovering) table->themeController->UpdateBJCounterText(1, 0);
  if (shouldPayOut) {
    const Decimal win = ThreeForTwo(betAmount);
    LogPayout(TrackingBlackjack::Winnings, false, win + betAmount);
    co_await chipStackMain->coPayWinnings(win);
  }
  co_await cardListController->coSetBlackjack();
  if (shouldPayOut) co_await table->collectibleController->coResolveCollectible(seatIndex);
}

FrameTask BlackjackPlayer::PayoutBlackjackChips(Decimal amount) {
  co_await chipStackMain->coPayWinnings(amount > 0 ? amount : ThreeForTwo(betAmount));
}

// The insurance pile shows stake and win together: a bet of 100 was insured for 50 and shows 150.
// The half is rounded first, so 25 gives 12 and then 36. Even money shows the bet itself.
FrameTask BlackjackPlayer::coHandleEndGameValue(Seat seatState, bool playVoiceOvers, int dealerHandValue) {
  // Still insured: the dealer has a blackjack.
  if (isInsure) chipStackMain->CreateInsuranceChipStack(IsEvenMoney() ? betAmount : betAmount / 2 * 3);

  const std::vector<PlayerHand>& hands = seatState.hands;
  // Two won hands get one phrase for both, and the voice-overs are then switched off so that
  // neither hand is praised again.
  const bool hasWonTwice = std::ranges::count(hands, HandResult::Win, &PlayerHand::handResult) == 2;
  if (playVoiceOvers && hasWonTwice &&
      VoiceManager::GetInstance()->GetMode() == VoiceManager::VoiceMode::Casual) {
    co_await coSay(VoiceLine::PlayerSplitWin);
    playVoiceOvers = false;
  }

  // The first result belongs to the first list and the second to the split list. A seat without
  // hands shows none.
  if (!hands.empty()) co_await coShowResult(hands[0].handResult, false, playVoiceOvers, dealerHandValue);
  co_await table->collectibleController->coResolveCollectible(seatIndex);
  if (!table->isRecovering) co_await GameSeconds(table->END_GAME_PAUSE_ANIMATE_INTERVAL());
  if (hands.size() > 1) co_await coShowResult(hands[1].handResult, true, playVoiceOvers, dealerHandValue);

  // Other results may still follow while the swing goes on. Once it is over all three phases are
  // named, so a side bet still open at any of them is settled here.
  if (!table->state->IsSwingOver()) co_return;
  co_await coResolveSideBet(PlayPhase::PostHand | PlayPhase::PostSeat | PlayPhase::PostSwing);
}

// Logged amounts are what comes back to the player: 0 for a loss, the whole stake for a push. A
// bust sets no banner here, as coHandlePostHitActions puts it up in play.
FrameTask BlackjackPlayer::coShowResult(HandResult result, bool split, bool playVoiceOvers,
                                        int dealerHandValue) {
  switch (result) {
    case HandResult::Busted:
    case HandResult::Lose:
      LogPayout(TrackingBlackjack::Winnings, split, 0);
      chipStackMain->PlayChipLoseAnimation(split);
      if (!split) StartTask(table->collectibleController->coResolveCollectible(seatIndex));
      if (result == HandResult::Lose) co_await Cards(split)->coSetLose(playVoiceOvers, dealerHandValue);
      break;
    case HandResult::Push:
      LogPayout(TrackingBlackjack::Winnings, split, GetTotalBetAmount(split));
      chipStackMain->PlayChipPushAnimation(split);
      if (!split) co_await table->collectibleController->coResolveCollectible(seatIndex);
      co_await coShowPush(split);
      break;
    case HandResult::Win:
      if (!isBlackjack) co_await coSetWin(split, playVoiceOvers);
      break;
    case HandResult::Blackjack:
      // It has been shown with the deal, unless the swing was over when the player came back to it.
      if (!isBlackjack) co_await coSetStatusBlackjack(true);
      break;
    default:
      break;
  }
}

// The win is worked out apart from GetTotalBetAmount, which another kind of table may override.
// Here a doubled bet of 100 wins 200 and is logged as 400.
FrameTask BlackjackPlayer::coSetWin(bool split, bool playVoiceOvers) {
  const std::int64_t win = IsDoubled(split) ? 2 * betAmount : betAmount;
  co_await coPayWin(win, split);
  LogPayout(TrackingBlackjack::Winnings, split, GetTotalBetAmount(split) + win);
  co_await Cards(split)->coSetWin(playVoiceOvers, IsDoubled(split) && IsDoubledWinPraised());
}

// Nothing is awaited, so coSetWin goes straight on to the banner.
FrameTask BlackjackPlayer::coPayWin(std::int64_t amount, bool split) {
  chipStackMain->PlayChipWinAnimation(amount, split);
  co_return;
}

// A dealer's 22 has its own colour and banner for the push.
FrameTask BlackjackPlayer::coShowPush(bool split) {
  if (!table->handController->dealer->Has22()) return Cards(split)->coSetPush();
  return Cards(split)->coSetPush(HandMarker::COLOR_CARD_COUNT_PUSH_22, "FreebetPush");
}

// Must come before the side bet is resolved, as coResolveSideBet and ClaimSideBetWin read these
// lists. New ones replace the old ones whole.
void BlackjackPlayer::SetJackpotPayout(std::vector<JackpotHandPayout> newPayouts,
                                       std::vector<Balances::Delta> deltas) {
  payouts = std::move(newPayouts);
  sideBetDeltas = std::move(deltas);
}

// Every phase of the match point must be among those reached: PostHand is met by PostHand with
// PostSeat, but PostSeat is not met by PostHand alone. Calling it again is harmless, because hands
// already shown are counted.
FrameTask BlackjackPlayer::coResolveSideBet(PlayPhase reached) {
  if ((reached & latestSideBetMatchPoint) != latestSideBetMatchPoint) co_return;
  // One that is matched after every hand has a second chance with a split.
  const int chances = latestSideBetMatchPoint == PlayPhase::PostHand && isSplit ? 2 : 1;
  const int played = chances == 2 && hasSwappedDuringSplit ? 2 : 1;

  // With a split and a bet matched after every hand, the first stand shows hand 0 and the end of
  // the second shows hand 1. Without a split only hand 0 is looked up.
  while (sideBetHandsShown < played) {
    // The count rises before anything is awaited, so a call that comes during the payout does not
    // show the same hand again.
    const int hand = sideBetHandsShown++;
    const auto payout =
        std::ranges::find(payouts, hand, [](const auto& one) { return one.handAddress.handId; });
    if (payout == payouts.end()) continue;
    sideBetState = SidebetPhase::Won;
    // The payout is passed as a copy, so it lasts through the wait even if the list is replaced
    // meanwhile.
    co_await coPaySideBet(*payout);
    effects->EnableSideBetWinnerEffect(true);
  }
  // The bet is lost only when the last chance has passed without a win. A win with the first hand
  // stays a win when the second brings nothing.
  if (played == chances && sideBetState == SidebetPhase::Waiting) {
    sideBetState = SidebetPhase::Lost;
    if (sideBetAmount > 0) effects->ShowSideBetLost();
    chipStackSide->PlayChipLoseAnimation();
  }
}

// The payout includes the stake, which already lies on the felt: 500 for a side bet of 50 brings
// 450 in new chips. The log takes the full 500.
FrameTask BlackjackPlayer::coPaySideBet(JackpotHandPayout payout) {
  LogPayout(TrackingBlackjack::SingleDeckSideBetWin, false, payout.amount);
  co_await chipStackSide->coPayWinnings(payout.amount.ToInt64() - sideBetAmount);
  ClaimSideBetWin(payout);
}

// The meter rises only if a change of the balance came for this very hand. The whole payout is
// added, stake included.
void BlackjackPlayer::ClaimSideBetWin(const JackpotHandPayout& payout) {
  const auto isForPayout = [&](const Balances::Delta& delta) {
    return delta.associatedHand == payout.handAddress;
  };
  if (table->isRecovering || std::ranges::none_of(sideBetDeltas, isForPayout)) return;
  ViewManager::GetInstance()->GetMainView()->AddChip(payout.amount.ToInt64());
}

}  // namespace Velmora
