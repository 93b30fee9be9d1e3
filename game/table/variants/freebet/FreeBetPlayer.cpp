/*
 * Works out from the cards which doubles and splits cost the player nothing, and shows a token in
 * place of chips for them. The bet shown, the total and the spoken line each ask these rules
 * again, so no flag has to be kept in step.
 */
#include "game/table/variants/freebet/FreeBetPlayer.h"

#include "game/table/BlackjackSubView.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/controllers/VoiceManager.h"

namespace Velmora {

// Tests the value only; whether the hand is a pair at all isn't asked here.
bool FreeBetPlayer::ShouldEnableFreeSplit() const { return cardListController->GetFirstHardValue() != 10; }

bool FreeBetPlayer::ShouldEnableFreeDouble(bool split) const {
  const int value = Cards(split)->GetInitialHardValue();
  return value >= 9 && value <= 11;
}

bool FreeBetPlayer::IsFree(GameActions move) const {
  if (move == GameActions::Split) return ShouldEnableFreeSplit();
  return move == GameActions::DoubleDown && ShouldEnableFreeDouble(IsCurrentHandTheSplitHand());
}

// A free double adds nothing of the player's own: with a bet of 100 the hand still counts 100.
std::int64_t FreeBetPlayer::GetTotalBetAmount(bool split) const {
  return ShouldEnableFreeDouble(split) ? betAmount : BlackjackPlayer::GetTotalBetAmount(split);
}

void FreeBetPlayer::ShowDoubledBet(bool split) {
  // Without chips in this hand's pile there is nothing to double on the table.
  if (chipStackMain->Chips(split).empty()) return;
  if (ShouldEnableFreeDouble(split)) return chipStackMain->PutDownToken(freebetChip, split);
  // The token of a free split stays under them.
  if (isSplit) return chipStackMain->AddChips(betAmount, split);
  BlackjackPlayer::ShowDoubledBet(split);
}

void FreeBetPlayer::ShowSplitBet() {
  if (!ShouldEnableFreeSplit()) return BlackjackPlayer::ShowSplitBet();
  // The second hand gets a pile without chips, and the token follows once the split has had its
  // time to move.
  chipStackMain->CreateSplitBet(0);
  chipStackMain->PutDownToken(freebetChip, true, table->BET_CHIP_SPLIT_ANIMATE_INTERVAL());
}

/// A token wins real chips, so the dealer can't just match the pile.
FrameTask FreeBetPlayer::coPayWin(std::int64_t amount, bool split) {
  return chipStackMain->coPayWinnings(amount, split);
}

FrameTask FreeBetPlayer::coPlayDoubleSound() {
  return coSay(IsFree(GameActions::DoubleDown) ? VoiceLine::FreeBet : VoiceLine::PlayerDouble);
}

FrameTask FreeBetPlayer::coPlaySplitSound() {
  return coSay(IsFree(GameActions::Split) ? VoiceLine::FreeBet : VoiceLine::PlayerSplit);
}

}  // namespace Velmora
