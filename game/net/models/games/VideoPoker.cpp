/*
 * Turns the server's compact card texts and records into the hands and paytables that the game
 * uses, and hands back into text. Hand cuts its text into pairs of letters for Card, whose
 * exceptions become JSON errors while reading. ToSwingState joins what arrives apart: cards, win
 * types, and amounts from the balance changes. Paytables end up with the worst win first.
 */
#include "game/net/models/games/VideoPoker.h"

#include <fmt/format.h>
#include <ranges>
#include <stdexcept>

#include "engine/value/json/ModelTable.h"
#include "game/net/models/Balances.h"

namespace Velmora {
namespace {

using namespace VideoPoker;

// A letter's position plus 2 is its Rank: T at 8 gives Ten, 10, and R at 13 gives Joker, 15.
// Writing uses the same order, so it must follow the enum.
constexpr std::string_view RANKS = "23456789TJQKAR";  // from Two on
constexpr std::string_view SUITS = "HSDC", SUITS_OF_OTHERS = "hsdc";

Rank RankOf(char letter) {
  const std::size_t index = RANKS.find(letter);
  if (index == RANKS.npos) throw std::out_of_range(fmt::format("Unexpected Rank: {}", letter));
  return Rank(int(Rank::Two) + int(index));
}

Suit SuitOf(char letter) {
  // A miss gives npos, the largest value, so the smaller result is the hit; npos remains only when
  // both miss.
  const std::size_t index = std::min(SUITS.find(letter), SUITS_OF_OTHERS.find(letter));
  if (index == SUITS.npos) throw std::out_of_range(fmt::format("Unexpected Suit: {}", letter));
  return Suit(index);
}

}  // namespace

Card::Card(std::string_view compactString) {
  if (compactString.size() != 2) throw std::out_of_range("Invalid compact string representation.");
  rank = RankOf(compactString[0]);
  suit = SuitOf(compactString[1]);
  participatesInWinningHand = SUITS.find(compactString[1]) != SUITS.npos;
}

Hand::Hand(std::string_view compactString) {
  // An odd length leaves a single last letter, which Card refuses; an empty text gives a hand
  // without cards.
  for (std::size_t i = 0; i < compactString.size(); i += 2) cards.emplace_back(compactString.substr(i, 2));
}

template <>
struct JsonType<Hand> {
  static void Read(const Json& json, Hand& hand) {
    try {
      // Assigned only after the whole text has been read, so a bad card leaves the hand as it was.
      hand = Hand(As<std::string>(json));
    } catch (const std::out_of_range& error) {
      throw JsonError(json.Line(), error.what());
    }
  }
  static Json Write(const Hand& hand) {
    std::string text;
    for (const Card& card : hand.cards) {
      text += RANKS[std::size_t(card.rank) - std::size_t(Rank::Two)];
      text += (card.participatesInWinningHand ? SUITS : SUITS_OF_OTHERS)[std::size_t(card.suit)];
    }
    return text;
  }
};

void VPMeta::Wager::Describe(ModelTable& table) {
  MODEL_FIELDS(table, cumulativeWager, perHandWager, numberOfHandsBeingPlayed);
}

void VPMeta::Describe(ModelTable& table) { MODEL_FIELDS(table, chips, currentWager); }

void WireFormatGamePlayState::Describe(ModelTable& table) {
  MODEL_FIELDS(table, initialHand, initialHandWinType, drawnHands, drawnHandsWinTypes);
}

void WireFormatSwingState::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  table.Field("VPMeta", vpMeta);
  MODEL_FIELDS(table, state);
}

SwingState WireFormatSwingState::ToSwingState() const {
  SwingState swing{commonValue, vpMeta, {}};
  if (!state) return swing;

  GamePlayState& hands = swing.state.emplace(state->initialHand, state->drawnHands);
  hands.initialHand.winType = state->initialHandWinType;
  if (!commonValue || !commonValue->balances) return swing;
  for (const Balances::Delta& delta : commonValue->balances->deltas) {
    if (delta.reason != DeltaReason::VideoPokerGamePlay || delta.currencyType != DeltaCurrencyType::Credits ||
        !delta.associatedHand)
      continue;
    // The id is the hand's position; a negative one turns huge and is skipped. A later change for
    // the same hand replaces the amount, and a hand without a change keeps no amount and the win
    // type None.
    const auto index = std::size_t(delta.associatedHand->handId);
    if (index >= hands.drawnHands.size()) continue;
    hands.drawnHands[index].winAmount = delta.amount;
    if (index < state->drawnHandsWinTypes.size())
      hands.drawnHands[index].winType = state->drawnHandsWinTypes[index];
  }
  return swing;
}

void PayTableEntry::Describe(ModelTable& table) { MODEL_FIELDS(table, handWinType, payouts); }

Paytable ToPaytable(const std::vector<PayTableEntry>& rows) {
  Paytable paytable;
  for (const PayTableEntry& row : rows | std::views::reverse) {
    if (row.handWinType == HandWinType::None) continue;
    // The order is the number of rows taken so far, so None rows leave no gap: Flush, None, Pair
    // from the server gives Pair 0 and Flush 1.
    WinPayInfo& pay = paytable.winPays.emplace_back(row.handWinType, int(paytable.winPays.size()));
    for (const Decimal& payout : row.payouts) pay.pays.push_back(payout.ToInt());
  }
  return paytable;
}

Paytable Paytable::JacksOrBetter() {
  using enum HandWinType;
  // Position 0 is for one coin. Five coins on the royal flush pay 4000, where five times 250 would
  // be 1250.
  return {{
      {NaturalJacksOrBetter, 0, {1, 2, 3, 4, 5}},
      {NaturalTwoPair, 1, {2, 4, 6, 8, 10}},
      {NaturalThreeOfAKind, 2, {3, 6, 9, 12, 16}},
      {NaturalStraight, 3, {4, 8, 12, 16, 20}},
      {NaturalFlush, 4, {6, 12, 18, 24, 30}},
      {NaturalFullHouse, 5, {9, 18, 27, 36, 45}},
      {NaturalFourOfAKind, 6, {25, 50, 75, 100, 125}},
      {NaturalStraightFlush, 7, {50, 100, 150, 200, 250}},
      {NaturalRoyalFlush, 8, {250, 500, 750, 1000, 4000}},
  }};
}

}  // namespace Velmora
