/*
 * Ties the cards, hands, seats and requests of the blackjack tables to keys of a ModelTable. The
 * models nest: a game state holds the table's state, which holds seats, which hold hands of cards,
 * and each level names just its own members.
 */
#include "game/net/models/games/BlackjackTables.h"

#include "engine/value/json/ModelTable.h"

namespace Velmora {

void Blackjack::Card::Describe(ModelTable& table) { MODEL_FIELDS(table, rank, suit, value); }

void Blackjack::Hand::Describe(ModelTable& table) {
  MODEL_FIELDS(table, cards, highValue, lowValue, value, values, handResult, splits, seatId);
}

void PlayerHand::Describe(ModelTable& table) {
  // The qualified call adds what all hands share; without "Hand::" this method would call itself
  // without end.
  Hand::Describe(table);
  MODEL_FIELDS(table, id, wager, collectibleId);
}

void Seat::Describe(ModelTable& table) { MODEL_FIELDS(table, activeHandId, hands, id, wager, sideBet); }

void BlackjackState::Describe(ModelTable& table) {
  MODEL_FIELDS(table, activeHandAddress, dealerHand, discardedDealerHands, seats);
}

void BlackjackGameState::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  MODEL_FIELDS(table, state, jackpot, allowedMoves);
}

void DealRequest::Describe(ModelTable& table) { MODEL_FIELDS(table, wagers, sideBets); }

void InsuranceRequest::Describe(ModelTable& table) { MODEL_FIELDS(table, insuranceAccepted); }

}  // namespace Velmora
