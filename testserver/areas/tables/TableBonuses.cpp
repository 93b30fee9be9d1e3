// The games that a swing may end with: cups or balls now and then, and tents for a lost collectible.
#include "testserver/areas/tables/TableBonuses.h"

#include "testserver/areas/tables/Collectibles.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora::ServerSide {
namespace {

using Outcome = RiggedTableBonuses::Outcome;

// The client is told these numbers, and 0 has to stay free because an `Offer` without a game holds
// it.
enum Game { Balls = 1, Tents = 2, Cups = 3 };
constexpr int EVERY_SWINGS = 8, PRICE = 100, TENT_PRICE = 200, MOST_IN_A_ROW = 3;
/// In halves of the price, by the number of hits.
constexpr int BALL_HALVES[] = {0, 1, 3, 4};

// An offer goes through three states: no game, a game at a price, and a game paid for with its
// outcome fixed. `MakeOffer` sets the second, `Play` the third, and `PayOut` goes back to the
// first or on to a follow-up game.
struct Offer {
  /// 0 without one.
  int game = 0;
  Decimal price;
  int gamesBefore = 0;
  /// From when it is paid for until it is claimed.
  std::optional<int> outcome;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, game, price, gamesBefore, outcome); }

  bool WinsCard() const { return game == Tents && outcome == Outcome::Card; }
  // For the ball game there must be an outcome, as it is the index of the halves. At a price of
  // 100, no hit to three hits win 0, 50, 150 and 200. Cups win 300, and tents at 200 win 100
  // chips; a card counts as no chips.
  Decimal Prize() const {
    if (game == Balls) return (price * BALL_HALVES[*outcome] / 2).Truncate();
    if (outcome != Outcome::Chips) return 0;
    return game == Cups ? price * 3 : (price / 2).Truncate();
  }
  /// It costs what this one wins.
  bool HasNext() const {
    // At most three games follow one another, and tents stand alone. Cups won throughout cost 100,
    // 300 and 900, and the third pays 2700 and ends the row. Balls go on only after three hits.
    return gamesBefore + 1 < MOST_IN_A_ROW && game != Tents &&
           outcome == (game == Balls ? 3 : Outcome::Chips);
  }
};

struct Offers {
  static constexpr const char* NAME = "TableBonusOffers";
  std::map<std::string, Offer> byTable;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, byTable); }
};

Offer& OfferAt(Call& call, const Table& table) { return call.player.State<Offers>().byTable[table.Key()]; }

void MakeOffer(Call& call, const TableStep& step) {
  // Any step at the table first drops what was offered before, so an offer that was not taken up
  // doesn't outlive the next deal.
  Offer& offer = OfferAt(call, step.table) = {};
  const int swings = SwingNumber(call.player);
  if (HasLostCard(call.player, step.table, step.swing)) {
    offer = {Tents, TENT_PRICE};
  } else if (step.swing.IsOver() && swings > 0 && swings % EVERY_SWINGS == 0 &&
             CardOf(call.player, step.table).empty()) {
    // A lost card goes before the regular offer. That one comes with swings 8, 16 and so on, once
    // they are over and if no card belongs to the table's swing.
    offer = {std::string_view(step.table.game.name) == "DrelmJack" ? Balls : Cups, PRICE};
  }
  if (offer.game != 0) call.news.events.Set("BonusGameEvent", offer.game);
}

void TellPrice(Call& call, const Table& table, const Swing&, Json& answer) {
  if (call.OffersBonusGame()) answer.Slot("Common").Set("BonusGameCost", ToJson(OfferAt(call, table).price));
}

int Decide(Casino& casino, int game) {
  if (const std::optional<int> outcome = TakeNext(casino.The<RiggedTableBonuses>().outcomes)) return *outcome;
  Random& random = casino.random;
  if (game == Balls) return random.Whole(2) + random.Whole(2) + random.Whole(2);
  if (game == Cups) return random.Whole(3) == 0 ? Outcome::Chips : Outcome::Nothing;
  // The second chance is asked only when the first fails: a card in half of the cases, chips in a
  // quarter, nothing in a quarter.
  return random.Chance(0.5f) ? Outcome::Card : random.Chance(0.5f) ? Outcome::Chips : Outcome::Nothing;
}

Json AnswerFor(const Call& call, const Offer& offer) {
  Json answer = Json::Object({{"Balances", call.Balances()}});
  // This must come before `Prize`, which needs an outcome for the ball game. A claim without a
  // begun game gets just the balances.
  if (!offer.outcome) return answer;
  answer.Set("BonusGamePlayed", offer.game);
  answer.Set("Wager", ToJson(offer.price));
  answer.Set("GameWasWon", offer.WinsCard() || offer.Prize() > 0);
  answer.Set("PayoutType", offer.WinsCard() ? "LostCollectible" : offer.Prize() > 0 ? "Credits" : "None");
  if (offer.game == Balls) answer.Set("NumberOfHits", *offer.outcome);
  if (offer.HasNext()) {
    answer.Set("NextBonusGameId", offer.game);
    answer.Set("NextBonusGameCost", ToJson(offer.Prize()));
  }
  return answer;
}

void TellBegunGame(Call& call, const Table& table, Json& answer) {
  const Offer& offer = OfferAt(call, table);
  if (offer.outcome) answer.Slot("Common").Set("BonusRecoveryState", AnswerFor(call, offer));
}

Json Play(Call& call, const Table& table) {
  Offer& offer = OfferAt(call, table);
  // A repeated request gets the same game again, without paying twice or drawing a new outcome.
  if (offer.outcome) return AnswerFor(call, offer);
  if (offer.game == 0 || !HasFinishedSwing(call, table)) throw Refusal(CONFLICT, "No game is offered");
  if (offer.price > call.player.credits) throw Refusal(CONFLICT, "There are not enough chips");
  call.Pay(Currency::Credits, -offer.price, "BonusGame");
  offer.outcome = Decide(call.casino, offer.game);
  return AnswerFor(call, offer);
}

Json Recover(Call& call, const Table& table) {
  if (!OfferAt(call, table).outcome) throw Refusal(CONFLICT, "No game has begun");
  return AnswerFor(call, OfferAt(call, table));
}

Json PayOut(Call& call, const Table& table) {
  // A copy, because the offer is replaced below while the answer still tells of the game just
  // played.
  const Offer played = OfferAt(call, table);
  // A second claim ends here and pays nothing, since the first one left an offer without an
  // outcome.
  if (!played.outcome) return AnswerFor(call, played);
  if (played.Prize() > 0) call.Pay(Currency::Credits, played.Prize(), "BonusGame");
  if (played.WinsCard()) WinCard(call, table);
  OfferAt(call, table) =
      played.HasNext() ? Offer{played.game, played.Prize(), played.gamesBefore + 1} : Offer();
  // The finished swing has to stay while a follow-up game is offered, for `Play` refuses without
  // it.
  if (!played.HasNext()) ClearTable(call, table);
  return AnswerFor(call, played);
}

}  // namespace

void AddTableBonuses(Casino& casino) {
  TableHooks& tables = casino.The<TableHooks>();
  tables.played.Add(MakeOffer);
  tables.answering.Add(TellPrice);
  tables.recovering.Add(TellBegunGame);
  for (const TableGame& game : TableGames()) {
    for (const auto& [path, act] :
         {std::pair{"play", &Play}, {"recover", &Recover}, {"acknowledgebonuspayout", &PayOut}}) {
      // `act` is copied because the pair is gone after the loop; `game` may be a reference, as the
      // games last as long as the program.
      casino.Route(
          "POST", std::string("bonusgames/") + path + '/' + game.name + "/{room}",
          [&game, act = act](Call& call) { return act(call, Table::At(game, call.parameters["room"])); });
    }
  }
}

}  // namespace Velmora::ServerSide
