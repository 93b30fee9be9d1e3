// Jacks or Better with 1 to 50 hands, which all begin with the same five cards.
#include "testserver/areas/VideoPoker.h"

#include <set>

#include "engine/value/Text.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora::ServerSide {
namespace {

constexpr int CARDS = 5, MAX_COINS = 5, DRAW_EXPERIENCE = 100;
constexpr const char* REASON = "VideoPokerGamePlay";
// The only chips and numbers of hands that `DealHand` accepts.
const std::vector CHIPS{1, 5, 10, 25, 50}, HAND_COUNTS{1, 3, 5, 10, 25, 50};

// The values index `PAYS`, so both must keep the same order. `None` stays last, since `PayTable`
// stops at it.
enum Win { RoyalFlush, StraightFlush, Four, FullHouse, Flush, Straight, Three, TwoPair, JacksOrBetter, None };
/// In the order of `Win`.
constexpr struct {
  const char* name;
  int forACoin, forFiveCoins;
} PAYS[] = {{"NaturalRoyalFlush", 250, 4000}, {"NaturalStraightFlush", 50, 250},
            {"NaturalFourOfAKind", 25, 125},  {"NaturalFullHouse", 9, 45},
            {"NaturalFlush", 6, 30},          {"NaturalStraight", 4, 20},
            {"NaturalThreeOfAKind", 3, 16},   {"NaturalTwoPair", 2, 10},
            {"NaturalJacksOrBetter", 1, 5},   {"None", 0, 0}};

/// From a deal until it is acknowledged. Cards have two letters each.
struct PokerDeal {
  static constexpr const char* NAME = "PokerDeal";
  // The chip's worth, the coins on each hand, and the number of hands. All are zero without a
  // deal.
  int chip = 0, coins = 0, handCount = 0;
  // Five cards without spaces, ten characters. Empty means that there is no deal.
  std::string dealt;
  // One finished hand for each hand played, and empty until the draw.
  std::vector<std::string> drawn;
  /// Of the last answer, should that be lost.
  News news;

  // A deal has three stages: no cards, dealt, and dealt with drawn hands. This is true in the
  // second only, and both dealing and acknowledging are refused then.
  bool AwaitsDraw() const { return !dealt.empty() && drawn.empty(); }
  // For all hands together: chips of 5, 5 coins and 10 hands make 250.
  Decimal Stake() const { return chip * coins * handCount; }
  void Describe(ModelTable& table) { MODEL_FIELDS(table, chip, coins, handCount, dealt, drawn, news); }
};

// In coins, for one hand; the caller multiplies by the chip. Five coins have their own column
// because they can pay more than five times one coin: a royal flush brings 1000 for four coins,
// but 4000 for five.
int Pay(Win win, int coins) {
  return coins == MAX_COINS ? PAYS[win].forFiveCoins : PAYS[win].forACoin * coins;
}

// Rates exactly five cards, each a rank and then a suit. The order of the cards doesn't matter,
// since the ranks are sorted first.
Win WinOf(std::string_view hand) {
  constexpr std::string_view RANKS = "23456789TJQKA";
  std::vector<std::size_t> places;
  bool isFlush = true;
  for (int i = 0; i < CARDS; ++i) {
    places.push_back(RANKS.find(hand[2 * i]));
    // Every suit is compared with the first card's, so one that differs clears the flag for good.
    isFlush &= hand[2 * i + 1] == hand[1];
  }
  std::ranges::sort(places);
  std::string ranks;
  for (const std::size_t place : places) ranks += RANKS[place];

  // Sorted ranks in a row are a piece of `RANKS`, and a hand with a repeated rank never is, as
  // each occurs there once. The ace sorts last, so the straight from ace to five reads "2345A" and
  // needs its own test.
  if (RANKS.find(ranks) != RANKS.npos || ranks == "2345A")
    return !isFlush ? Straight : ranks == "TJQKA" ? RoyalFlush : StraightFlush;
  if (isFlush) return Flush;
  // How many pairs can be picked from the hand tells all the rest.
  int pairs = 0;
  char paired = 0;
  // Compares each two cards once. Two pairs count 2, three of a kind 3, a full house 3 + 1 = 4,
  // four of a kind 6. Five cards can't give 5, so that place holds `None`.
  for (int i = 0; i < CARDS; ++i) {
    for (int j = 0; j < i; ++j) {
      if (ranks[i] == ranks[j]) ++pairs, paired = ranks[i];
    }
  }
  constexpr Win BY_PAIRS[] = {None, JacksOrBetter, TwoPair, Three, FullHouse, None, Four};
  // `paired` matters only for a single pair, where it can be but one rank. A pair of tens is below
  // the jack and wins nothing; a pair of jacks does.
  return pairs == 1 && RANKS.find(paired) < RANKS.find('J') ? None : BY_PAIRS[pairs];
}

// Turns text that doesn't parse into a refusal, so that callers can go on with a plain number.
int WholeNumber(std::string_view text) {
  const std::optional<int> number = ParseWhole(text);
  if (!number) throw Refusal(BAD_REQUEST, "That is no whole number");
  return *number;
}

// The answer of every route here but the pay table. Without a deal it holds only the chips and a
// wager of zeros; with one it adds the state, whose drawn hands stay empty until the draw. Wins
// are worked out anew from the cards, not stored.
Json PokerAnswer(Call& call) {
  const PokerDeal& deal = call.player.State<PokerDeal>();
  const Json wager = Json::Object({{"CumulativeWager", ToJson(deal.Stake())},
                                   {"PerHandWager", deal.chip * deal.coins},
                                   {"NumberOfHandsBeingPlayed", deal.handCount}});
  Json answer = Json::Object({{"Common", call.Common()},
                              {"VPMeta", Json::Object({{"Chips", ToJson(CHIPS)}, {"CurrentWager", wager}})}});
  if (deal.dealt.empty()) return answer;

  Json winTypes = Json::List();
  for (const std::string& hand : deal.drawn) winTypes.Add(PAYS[WinOf(hand)].name);
  answer.Set("State", Json::Object({{"InitialHand", deal.dealt},
                                    {"InitialHandWinType", PAYS[WinOf(deal.dealt)].name},
                                    {"DrawnHands", ToJson(deal.drawn)},
                                    {"DrawnHandsWinTypes", std::move(winTypes)}}));
  return answer;
}

/// A whole deck that begins with these cards, and then with the next rigged ones.
std::string NextDeck(Call& call, std::deque<std::string>& rigged, std::string_view dealt = "") {
  // Spaces the dealt cards out, "KSKH" to "KS KH ", so that the rigged cards can follow them in
  // the same notation. Each call takes at most one rigged entry, and without one the rest of the
  // deck is left to chance.
  std::string first;
  for (std::size_t i = 0; i < dealt.size(); i += 2) first += std::string(dealt.substr(i, 2)) + ' ';
  return ShuffledDeck(call.casino.random, first + TakeNext(rigged).value_or(""));
}

// Takes the stake for all hands and deals the five cards they share. A hand that awaits its draw
// blocks a new deal, but one that is drawn and not acknowledged gives way to it.
Json DealHand(Call& call) {
  PokerDeal& deal = call.player.State<PokerDeal>();
  if (deal.AwaitsDraw()) throw Refusal(CONFLICT, "The last hand is not drawn");
  const int wager = WholeNumber(call.Query("wager")), coins = WholeNumber(call.Query("betLine"));
  const int handCount = WholeNumber(call.Query("handcount"));
  // The range of `coins` is tested first, so that the division can't be by zero. `wager` is for
  // one hand: 25 on 5 coins means chips of 5, while 12 on 5 coins is refused.
  if (coins < 1 || coins > MAX_COINS || wager % coins != 0 || !std::ranges::count(CHIPS, wager / coins) ||
      !std::ranges::count(HAND_COUNTS, handCount))
    throw Refusal(BAD_REQUEST, "There is no such bet");
  // The members not named here become empty again, so nothing of an earlier deal's cards or news
  // stays.
  deal = {.chip = wager / coins, .coins = coins, .handCount = handCount};
  if (deal.Stake() > call.player.credits) throw Refusal(CONFLICT, "There are not enough chips");

  call.Pay(Currency::Credits, -deal.Stake(), REASON);
  // Two characters a card, so the first ten are the hand.
  deal.dealt = NextDeck(call, call.casino.The<RiggedDeals>().decks).substr(0, 2 * CARDS);
  // Copied after the payment, so that `TellDeal` can repeat it.
  deal.news = call.news;
  return PokerAnswer(call);
}

// The places to replace, from 0 to 4. The set drops duplicates and sorts, so 3, 1, 3 becomes 1, 3.
// Empty values are skipped, and with no places at all the whole hand is kept.
std::set<int> Discards(const Call& call) {
  std::set<int> discards;
  for (const std::string& value : call.Queries("discards")) {
    if (value.empty()) continue;
    const int place = WholeNumber(value);
    if (place < 0 || place >= CARDS) throw Refusal(BAD_REQUEST, "A hand has five cards");
    discards.insert(place);
  }
  return discards;
}

Json DrawHands(Call& call) {
  PokerDeal& deal = call.player.State<PokerDeal>();
  if (!deal.AwaitsDraw()) throw Refusal(CONFLICT, "There is no hand to draw to");
  // Read before any hand is drawn, so a bad place is refused while the deal still awaits its draw.
  const std::set<int> discards = Discards(call);

  Decimal won;
  for (int id = 0; id < deal.handCount; ++id) {
    // Each hand has its own deck, which begins with the dealt cards. The new ones come from behind
    // them, so no hand gets back a card it was dealt.
    const std::string deck = NextDeck(call, call.casino.The<RiggedDraws>().hands, deal.dealt);
    std::string& hand = deal.drawn.emplace_back(deal.dealt);
    int next = CARDS;
    // The lowest place takes the sixth card of the deck: discarding 1 and 3 puts characters 10 and
    // 11 at place 1, and 12 and 13 at place 3.
    for (const int place : discards) hand.replace(2 * place, 2, deck, 2 * next++, 2);
    // A full house on 5 coins of 5 pays 45 * 5 = 225.
    const int pay = deal.chip * Pay(WinOf(hand), deal.coins);
    if (pay > 0) call.Pay(Currency::Credits, pay, REASON, HandAddress(0, id));
    won += pay;
  }
  // One round for the whole draw, with the same experience however many hands there were. Its
  // result is net: a stake of 25 that wins 225 gives 200.
  call.EndRound({Round::Draw, "VideoPoker", deal.Stake(), won - deal.Stake(), DRAW_EXPERIENCE, REASON});
  deal.news = call.news;
  return PokerAnswer(call);
}

// Puts the news kept with the deal back into the call, so a game that lost the last answer gets it
// again.
Json TellDeal(Call& call) {
  const PokerDeal& deal = call.player.State<PokerDeal>();
  if (!deal.dealt.empty()) call.news = deal.news;
  return PokerAnswer(call);
}

// Clears the deal, so the answer has no state. Asking again without a deal does no harm, but an
// undrawn hand is refused, since its stake is already paid.
Json AcknowledgeDraw(Call& call) {
  PokerDeal& deal = call.player.State<PokerDeal>();
  if (deal.AwaitsDraw()) throw Refusal(CONFLICT, "The hand is not drawn");
  deal = {};
  return PokerAnswer(call);
}

Json PayTable(Call&) {
  Json rows = Json::List();
  // Ends before `None`, which pays nothing. Each row has the pay for 1 to 5 coins, such as 50,
  // 100, 150, 200 and 250 for a straight flush.
  for (int win = 0; win < None; ++win) {
    Json payouts = Json::List();
    for (int coins = 1; coins <= MAX_COINS; ++coins) payouts.Add(Pay(Win(win), coins));
    rows.Add(Json::Object({{"HandWinType", PAYS[win].name}, {"Payouts", std::move(payouts)}}));
  }
  return rows;
}

}  // namespace

void AddVideoPoker(Casino& casino) {
  casino.Route("GET", "videopoker", TellDeal);
  casino.Route("DELETE", "videopoker", AcknowledgeDraw);
  casino.Route("GET", "videopoker/PayTable", PayTable);
  casino.Route("POST", "videopoker/Deal", DealHand);
  casino.Route("POST", "videopoker/Draw", DrawHands);
}

}  // namespace Velmora::ServerSide
