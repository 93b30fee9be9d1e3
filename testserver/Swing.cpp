/*
 * Plays one round of blackjack that its record decides completely: the constructor deals from the
 * kept deck and replays the kept moves through the same Play() that takes new ones. The deal leads
 * to BeginPlay(), by way of Insure() when the dealer shows an ace; GoOn() then finds the next hand
 * with a choice, and Settle() ends the round. Chips move through Pay(), which adds to the running
 * total and to the payments of the latest step.
 */
#include "testserver/Swing.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "engine/value/Random.h"
#include "engine/value/json/ModelTable.h"

namespace Velmora::ServerSide {
namespace {

constexpr std::string_view RANKS = "?A23456789TJQK", SUITS = "HSDC";
constexpr int ACE = 1;
constexpr int DEALER = SEATS;  // his place among the seats

constexpr int PAIR_RETURNS = 16, DEALER_BUST_RETURNS = 3, TWENTY_ONE_RETURNS = 5;
constexpr std::size_t CARDS_FOR_THE_POT = 4;

/// What a hand gets back. A blackjack's win is paid before.
Decimal ReturnOf(const Hand& hand) {
  // The two amounts differ once something was free: a bet of 100 doubled for nothing has paid 100
  // and a wager of 200, so a win returns 300 and a push 100.
  if (hand.result == HandResult::Win) return hand.paid + hand.wager;
  return hand.result == HandResult::Push || hand.result == HandResult::Blackjack ? hand.paid : 0;
}

HandResult Compare(int player, int dealer) {
  if (dealer > 21 || player > dealer) return HandResult::Win;
  return player == dealer ? HandResult::Push : HandResult::Lose;
}

Json WriteHand(const Hand& hand, HandResult result, int seat, std::size_t handsInSeat) {
  Json cards = Json::List();
  for (const Card& card : hand.cards) {
    cards.Add(Json::Object({{"Rank", card.rank}, {"Suit", card.suit}, {"Value", card.Value()}}));
  }
  const int low = hand.LowValue(), high = hand.HighValue();
  return Json::Object({{"Cards", std::move(cards)},
                       {"HighValue", high},
                       {"LowValue", low},
                       {"Value", high},
                       {"Values", low == high ? Json::List({low}) : Json::List({low, high})},
                       {"HandResult", int(result)},
                       {"Splits", int(handsInSeat) - 1},
                       {"SeatId", seat}});
}

}  // namespace

Json HandAddress(int seat, int hand) { return Json::Object({{"HandId", hand}, {"SeatId", seat}}); }

int Hand::LowValue() const {
  int sum = 0;
  for (const Card& card : cards) sum += card.rank == ACE ? 1 : card.Value();
  return sum;
}

int Hand::HighValue() const {
  const int low = LowValue();
  const bool hasAce = std::ranges::any_of(cards, [](const Card& card) { return card.rank == ACE; });
  // At most one ace can count 11, as two would make 22: ace, ace and nine have the low value 11
  // and become 21.
  return hasAce && low <= 11 ? low + 10 : low;
}

std::string ShuffledDeck(Random& random, std::string_view first) {
  std::vector<std::string> rest;
  for (const char rank : RANKS.substr(1)) {
    for (const char suit : SUITS) rest.push_back({rank, suit});
  }
  std::string deck;
  std::istringstream wanted{std::string(first)};
  for (std::string card; wanted >> card;) {
    // A card leaves `rest` when it is taken, so a second mention finds nothing to erase and throws
    // like an unknown name.
    if (!std::erase(rest, card)) throw std::invalid_argument("There is no card \"" + card + "\" in the deck");
    deck += card;
  }
  random.Shuffle(rest);
  for (const std::string& card : rest) deck += card;
  return deck;
}

void Rules::Describe(ModelTable& table) {
  MODEL_FIELDS(table, hasFreeBets, pushesOn22, dealerRedraws, sideBet);
}

void Swing::Record::Describe(ModelTable& table) {
  MODEL_FIELDS(table, rules, deck, wagers, sideBets, pot, moves, insuredSeats);
}

Swing::Swing(Record given) : record(std::move(given)) {
  record.wagers.resize(SEATS);
  record.sideBets.resize(SEATS);
  DealCards();
  // Play() appends each move to the record again, so the list has to be emptied first; looping
  // over it directly would let it grow under the loop.
  const auto moves = std::exchange(record.moves, {});
  for (const int move : moves) Play(Move(move), record.insuredSeats);
}

int Swing::AllowedMoves() const {
  if (phase == Phase::Over) return Deal;
  if (phase == Phase::Insurance) return Insurance;
  const auto& hands = seats[activeSeat].hands;
  const auto& cards = hands[activeHand].cards;
  // Values count, not ranks: a king and a ten can be split. The second card exists because GoOn()
  // fills a split hand before it stops there.
  const bool isPair = hands.size() == 1 && cards[0].Value() == cards[1].Value();
  return Hit | Stand | (cards.size() == 2 ? DoubleDown | (isPair ? Split : 0) : 0);
}

void Swing::Play(Move move, std::vector<int> insured) {
  // Deal is refused even when AllowedMoves() names it, since a new round is a new Swing. A refused
  // move leaves record and payments as they were.
  if (move == Deal || !(AllowedMoves() & move)) throw std::invalid_argument("This move is not allowed now");
  record.moves.push_back(move);
  payments.clear();
  if (move == Insurance) {
    record.insuredSeats = std::move(insured);
    Insure();
    return BeginPlay();
  }

  auto& hands = seats[activeSeat].hands;
  Hand& hand = hands[activeHand];
  const Decimal price = IsFree(move, hand) ? 0 : hand.wager;
  if (move == DoubleDown) {
    Pay(activeSeat, activeHand, -price);
    hand.paid += price;
    hand.wager *= 2;
  }
  if (move == Hit || move == DoubleDown) {
    hand.cards.push_back(Draw());
    if (hand.LowValue() > 21) hand.result = HandResult::Busted;
  }
  hand.done = move == Stand || move == DoubleDown;
  if (move == Split) {
    Pay(activeSeat, 1, -price);
    // Built before push_back(), which may move the hands and leave `hand` dangling. Both hands
    // then hold one card until GoOn() reaches them. After a free split `paid` is 0, so losing this
    // hand costs nothing.
    const Hand second{.cards = {hand.cards.back()}, .wager = hand.wager, .paid = price};
    hand.cards.pop_back();
    hands.push_back(second);
  }
  GoOn();
}

bool Swing::IsFree(Move move, const Hand& hand) const {
  if (!record.rules.hasFreeBets) return false;
  if (move == Split) return hand.cards[0].Value() != 10;
  const bool hasAce = hand.cards[0].rank == ACE || hand.cards[1].rank == ACE;
  return !hasAce && hand.HighValue() >= 9 && hand.HighValue() <= 11;
}

Decimal Swing::Wagered() const {
  Decimal sum;
  for (const Seat& seat : seats) {
    for (const Hand& hand : seat.hands) sum += hand.paid;
  }
  return sum;
}

Card Swing::Draw() {
  const std::string_view name = std::string_view(record.deck).substr(drawn, 2);
  drawn += 2;
  // The leading "?" in RANKS makes the index equal the rank: "TH" gives 10 and 0. at() throws once
  // the deck is used up.
  return {int(RANKS.find(name.at(0))), int(SUITS.find(name.at(1)))};
}

void Swing::Pay(int seat, int hand, Decimal amount, Payment::Reason reason) {
  if (amount != 0) payments.push_back({amount, reason, seat, hand});
  won += amount;
}

void Swing::DealCards() {
  for (int i = 0; i < SEATS; ++i) {
    if (record.wagers[i] > 0) seats[i].hands.push_back({.wager = record.wagers[i], .paid = record.wagers[i]});
    Pay(i, 0, -record.wagers[i]);
    Pay(i, 0, -record.sideBets[i], Payment::SideBet);
  }
  // The deck's order fixes who gets what: with a bet on one seat alone, it gets the first and
  // third card, the dealer the second and fourth. His redraws come next.
  for (int round = 0; round < 2; ++round) {
    for (Seat& seat : seats) {
      if (!seat.hands.empty()) seat.hands[0].cards.push_back(Draw());
    }
    dealer.cards.push_back(Draw());
  }
  RedrawDealer();
  for (int i = 0; i < SEATS; ++i) {
    JudgePair(i);
    JudgeTwentyOne(i);
  }
  if (dealer.cards[0].rank != ACE) return BeginPlay();
  phase = Phase::Insurance;
  while (seats[activeSeat].hands.empty()) ++activeSeat;
}

void Swing::RedrawDealer() {
  while (std::ssize(discarded) < record.rules.dealerRedraws && dealer.HighValue() >= 18 &&
         dealer.HighValue() <= 20) {
    discarded.push_back(dealer);
    dealer.cards = {Draw(), Draw()};
  }
}

void Swing::WinSideBet(int seat, Decimal amount, Payment::Reason reason) {
  // GoOn() starts from the first seat after each move and judges finished seats again, so the flag
  // keeps a seat from being paid twice.
  if (record.sideBets[seat] == 0 || std::exchange(seats[seat].hasWonSideBet, true)) return;
  Pay(seat, 0, amount, reason);
  sideBetWins.push_back(payments.back());
}

void Swing::JudgePair(int seat) {
  if (record.rules.sideBet != SideBetOn::Pair || seats[seat].hands.empty()) return;
  const auto& cards = seats[seat].hands[0].cards;
  if (cards[0].rank == cards[1].rank) WinSideBet(seat, record.sideBets[seat] * PAIR_RETURNS);
}

/// There is one pot: the first seat that earns it takes it.
void Swing::JudgeTwentyOne(int seat) {
  if (record.rules.sideBet != SideBetOn::TwentyOne || seats[seat].hands.empty()) return;
  const Hand& first = seats[seat].hands[0];
  if (first.HighValue() != 21) return;
  const bool isPotGone = std::ranges::count(sideBetWins, Payment::Jackpot, &Payment::reason);
  // Once the pot is gone, a later 21 with four cards still gets five times its bet.
  if (first.cards.size() >= CARDS_FOR_THE_POT && !isPotGone)
    return WinSideBet(seat, record.pot, Payment::Jackpot);
  WinSideBet(seat, record.sideBets[seat] * TWENTY_ONE_RETURNS);
}

void Swing::Insure() {
  for (const int i : record.insuredSeats) {
    const Hand& hand = seats.at(i).hands.at(0);
    // Even money takes no stake. Otherwise half the bet is rounded down, so 25 costs 12.
    seats[i].evenMoney = hand.HasTwoCardsOf21();
    if (!seats[i].evenMoney) seats[i].insurance = (hand.wager / 2).Floor();
    Pay(i, 0, -seats[i].insurance);
  }
}

void Swing::BeginPlay() {
  phase = Phase::Play;
  // The hands are still waiting here, so a player's own blackjack is compared as 21 with 21 and
  // pushes.
  if (dealer.HasTwoCardsOf21()) return Settle();
  for (int i = 0; i < SEATS; ++i) {
    if (seats[i].hands.empty() || !seats[i].hands[0].HasTwoCardsOf21()) continue;
    Hand& hand = seats[i].hands[0];
    hand.result = HandResult::Blackjack;
    hand.done = true;
    // The stake follows in Settle() through ReturnOf(): a bet of 100 brings 150 now and 100 at the
    // end.
    Pay(i, 0, hand.wager * (seats[i].evenMoney ? 1 : 1.5_dec));
  }
  GoOn();
}

/// To the next hand that leaves the player a choice, or else to the dealer.
void Swing::GoOn() {
  for (activeSeat = 0; activeSeat < SEATS; ++activeSeat) {
    auto& hands = seats[activeSeat].hands;
    for (activeHand = 0; activeHand < int(hands.size()); ++activeHand) {
      Hand& hand = hands[activeHand];
      // The second hand of a split gets its card only when the first is done.
      if (hand.cards.size() == 1) hand.cards.push_back(Draw());
      const bool isSplitAce = hands.size() > 1 && hand.cards[0].rank == ACE;
      if (isSplitAce || hand.HighValue() >= 21) hand.done = true;
      if (!hand.done) return;
    }
    JudgeTwentyOne(activeSeat);
  }
  // The loops leave activeSeat at SEATS, one past the last seat, but State() still writes this
  // address when the round is over.
  activeSeat = activeHand = 0;
  Settle();
}

/// While a hand waits for the dealer's, or a bet that he busts.
bool Swing::HasToDraw() const {
  const bool isWaitedFor = std::ranges::any_of(seats, [](const Seat& seat) {
    return std::ranges::any_of(seat.hands, [](auto& hand) { return hand.result == HandResult::Waiting; });
  });
  const bool isBetOn = std::ranges::any_of(record.sideBets, [](Decimal bet) { return bet > 0; });
  return isWaitedFor || (record.rules.sideBet == SideBetOn::DealerBust && isBetOn);
}

void Swing::Settle() {
  phase = Phase::Over;
  const bool isBlackjack = dealer.HasTwoCardsOf21();
  while (HasToDraw() && dealer.HighValue() < 17) dealer.cards.push_back(Draw());
  if (isBlackjack) dealer.result = HandResult::Blackjack;
  // A 22 that pushes doesn't win the DealerBust bet either, as the dealer's result is then Push.
  // Hands already busted stay lost.
  const bool allPush = record.rules.pushesOn22 && dealer.HighValue() == 22;
  if (dealer.HighValue() > 21) dealer.result = allPush ? HandResult::Push : HandResult::Busted;

  for (int i = 0; i < SEATS; ++i) {
    for (int k = 0; k < int(seats[i].hands.size()); ++k) {
      Hand& hand = seats[i].hands[k];
      if (hand.result == HandResult::Waiting)
        hand.result = allPush ? HandResult::Push : Compare(hand.HighValue(), dealer.HighValue());
      Pay(i, k, ReturnOf(hand));
    }
    if (record.rules.sideBet == SideBetOn::DealerBust && dealer.result == HandResult::Busted)
      WinSideBet(i, record.sideBets[i] * DEALER_BUST_RETURNS);
    if (!isBlackjack || seats[i].hands.empty()) continue;
    // An insurance of 50 returns 150, the stake and twice as much. With even money the blackjack
    // has pushed and got its stake back above, so adding the wager makes it 1 to 1.
    Pay(i, 0, seats[i].evenMoney ? seats[i].hands[0].wager : seats[i].insurance * 3);
  }
}

HandResult Swing::ResultOf(const Hand& hand) const {
  if (phase == Phase::Insurance) return HandResult::InsurancePending;
  // Goes by address, so `hand` must be the element in `seats` and no copy; WriteSeat() works out
  // its Id the same way.
  const bool isActive = phase == Phase::Play && &hand == &seats[activeSeat].hands[activeHand];
  return isActive ? HandResult::InProgress : hand.result;
}

Json Swing::WriteSeat(const Seat& seat, int id) const {
  if (seat.hands.empty()) return nullptr;
  Json hands = Json::List();
  for (const Hand& hand : seat.hands) {
    Json& written = hands.Add(WriteHand(hand, ResultOf(hand), id, seat.hands.size()));
    written.Set("Id", int(&hand - seat.hands.data()));
    written.Set("Wager", ToJson(hand.wager));
  }
  return Json::Object({{"ActiveHandId", id == activeSeat ? activeHand : 0},
                       {"Hands", std::move(hands)},
                       {"Id", id},
                       {"Wager", ToJson(record.wagers[id])},
                       {"SideBet", ToJson(record.sideBets[id])}});
}

Json Swing::State() const {
  Hand shown = dealer;
  // Cut before WriteHand() adds up the cards, or the totals would give away the hidden one.
  if (phase != Phase::Over) shown.cards.resize(1);
  Json places = Json::List();
  for (int i = 0; i < SEATS; ++i) places.Add(WriteSeat(seats[i], i));
  Json state = Json::Object({{"ActiveHandAddress", HandAddress(activeSeat, activeHand)},
                             {"DealerHand", WriteHand(shown, shown.result, DEALER, 1)},
                             {"Seats", std::move(places)}});
  // The hands thrown away are written only until the first move is recorded, be it the answer to
  // the insurance.
  if (!record.moves.empty()) return state;
  for (const Hand& hand : discarded)
    state.Slot("DiscardedDealerHands").Add(WriteHand(hand, hand.result, DEALER, 1));
  return state;
}

}  // namespace Velmora::ServerSide
