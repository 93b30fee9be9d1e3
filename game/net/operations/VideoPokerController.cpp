/*
 * Builds the requests of a video poker hand, which runs from Deal through Draw to
 * AcknowledgeSwingResolution. Each of these three is paired with GetRecoveryState and a check on
 * the state it finds, where drawnHands tells how far the hand has come.
 */
#include "game/net/operations/VideoPokerController.h"

#include "game/net/models/games/VideoPoker.h"
#include "game/net/operations/ServerRow.h"

namespace Velmora {

using Swing = std::shared_ptr<WireFormatSwingState>;

ServerCall<WireFormatSwingState> VideoPokerController::Deal(Decimal perHandWager, int betLine,
                                                            int numberOfHandsBeingPlayed) const {
  Transaction deal = Post({"Deal"}).MustTell({"State"});
  deal.Query("wager", perHandWager.Text())
      .Query("betLine", betLine)
      .Query("handcount", numberOfHandsBeingPlayed);
  // A state without drawn hands is dealt but not yet drawn, so it fits a Deal; no state, or hands
  // already drawn, gives null.
  return ServerCall<WireFormatSwingState>(deal).AskFirst<WireFormatSwingState>(
      GetRecoveryState(),
      [](const Swing& now) { return now->state && now->state->drawnHands.empty() ? now : nullptr; });
}

ServerCall<WireFormatSwingState> VideoPokerController::Draw(const std::vector<int>& discards) const {
  Transaction draw = Post({"Draw"}).MustTell({"State"});
  for (const int position : discards) draw.Query("discards", position);
  // Keeping the whole hand still names the parameter, once and with no value, while {0, 3} names
  // it for 0 and again for 3.
  if (discards.empty()) draw.Query("discards", "");
  // The reverse of the check in Deal: only a state with drawn hands shows that the draw has
  // happened.
  return ServerCall<WireFormatSwingState>(draw).AskFirst<WireFormatSwingState>(
      GetRecoveryState(),
      [](const Swing& now) { return now->state && !now->state->drawnHands.empty() ? now : nullptr; });
}

ServerCall<std::vector<PayTableEntry>> VideoPokerController::GetPayTable() const { return Get({"PayTable"}); }
Paytable VideoPokerController::GetState() { return Paytable::JacksOrBetter(); }
ServerCall<WireFormatSwingState> VideoPokerController::GetRecoveryState() const { return Get(); }

ServerCall<> VideoPokerController::AcknowledgeSwingResolution() const {
  return ServerCall<>(Delete()).AskFirst<WireFormatSwingState>(GetRecoveryState(), [](const Swing& now) {
    // The next hand may have been dealt meanwhile.
    return now->state && !now->state->drawnHands.empty() ? nullptr : now;
  });
}

}  // namespace Velmora
