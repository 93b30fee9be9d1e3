/*
 * Serves the requests of the table games: dealing, moves, asking for the state, and acknowledging
 * a finished swing. A request names game and room, from which its route makes a `Table`; the swing
 * is then rebuilt from the record in the player's `Swings`. `DealCards` and `PlayMove` both end in
 * `TakeStep`, which moves the chips, lets the hooks have their say, stores the record and builds
 * the answer. A deal needs the last swing to be over, and a finished swing stays stored until it
 * is acknowledged, a bonus game has closed it, or the next deal clears it.
 */
#include "testserver/areas/tables/Tables.h"

#include "engine/value/Text.h"
#include "testserver/areas/account/Levels.h"

namespace Velmora::ServerSide {
namespace {

constexpr int SWING_EXPERIENCE = 100;
/// By `Payment::Reason`.
constexpr const char* REASONS[] = {"BlackjackGamePlay", "SideBet", "ProgressiveJackpot"};

constexpr struct {
  const char* path;
  Move move;
} MOVES[] = {{"Hit", Hit},
             {"Stand", Stand},
             {"DoubleDown", DoubleDown},
             {"Split", Move::Split},
             {"Insurance", Insurance}};

/// A swing that the player has not acknowledged yet, and the news of the last answer, should that be lost.
struct KeptSwing {
  /// Without wagers once it is acknowledged.
  Swing::Record record;
  // Kept beside the record because the record alone can't bring back what the hooks reported.
  News news;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, record, news); }
};

struct Swings {
  static constexpr const char* NAME = "Swings";
  std::map<std::string, KeptSwing> byTable;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, byTable); }
};

/// The one that lies on the table, or the empty table.
Swing SwingAt(Call& call, const Table& table) {
  const auto& swings = call.player.State<Swings>().byTable;
  // Looked up with `find`, so that asking about a table leaves no entry behind. An entry whose
  // record has no wagers holds only news, and counts as an empty table.
  const auto kept = swings.find(table.Key());
  return kept == swings.end() || kept->second.record.wagers.empty() ? Swing() : Swing(kept->second.record);
}

bool HasCards(const Swing& swing) { return !swing.ToKeep().wagers.empty(); }

void CheckBets(Player& player, const Table& table, const Swing::Record& bets) {
  if (bets.wagers.size() > SEATS || bets.sideBets.size() > SEATS)
    throw Refusal(BAD_REQUEST, "There are 3 seats");
  // A seat without a bet has a wager of 0. An empty list is refused here too, as none of none are
  // zero.
  if (std::ranges::count(bets.wagers, Decimal(0)) == std::ssize(bets.wagers))
    throw Refusal(BAD_REQUEST, "There is no bet");
  const Limits& limits = LimitsOf(player, table.game);
  for (std::size_t i = 0; i < bets.wagers.size(); ++i) {
    const Decimal wager = bets.wagers[i];
    if (wager == 0) continue;
    // Only whole chips pass: 10.5 differs from its truncated 10.
    if (wager < limits.least || wager > limits.greatest || wager != wager.Truncate())
      throw Refusal(BAD_REQUEST, "The bet is not within the table's limits");
    // Both outer seats hang on the one unlock; the middle one needs none.
    if (i != MIDDLE_SEAT && !IsUnlocked(player, "SeatRight"))
      throw Refusal(CONFLICT, "This seat is still locked");
  }
  for (std::size_t i = 0; i < bets.sideBets.size(); ++i) {
    if (bets.sideBets[i] == 0) continue;
    const bool isOffered = bets.sideBets[i] == table.InRoom().sideBetAmount;
    // The side bet must be exactly the room's amount, on a seat that has a wager. The size is
    // tested before the wager is read, since there may be more side bets than wagers.
    if (!isOffered || i >= bets.wagers.size() || bets.wagers[i] == 0)
      throw Refusal(BAD_REQUEST, "There is no such side bet");
  }
}

/// The player answers for each seat, or only for those with a bet.
std::vector<int> InsuredSeats(const std::vector<bool>& answers, const std::vector<Decimal>& wagers) {
  std::vector<int> insured;
  std::size_t betting = 0;
  for (int i = 0; i < SEATS; ++i) {
    if (wagers[i] == 0) continue;
    // With wagers 0, 10, 10 and the answers yes, no, the first answer is for seat 1 and the second
    // for seat 2, so only seat 1 is insured. Three answers are read by seat instead.
    const std::size_t place = answers.size() == SEATS ? i : betting;
    if (place < answers.size() && answers[place]) insured.push_back(i);
    ++betting;
  }
  // Can be tested only now that the seats with a bet are counted; until then the check of `place`
  // keeps the reading within the answers.
  if (answers.size() != SEATS && answers.size() != betting)
    throw Refusal(BAD_REQUEST, "Each seat with a bet needs an answer");
  return insured;
}

Json Jackpot(const Table& table, const Swing& swing) {
  Json payouts = Json::List();
  for (const Payment& win : swing.SideBetWins()) {
    payouts.Add(Json::Object({{"Amount", ToJson(win.amount)},
                              {"HandAddress", HandAddress(win.seat, win.hand)},
                              {"IsJackpot", win.reason == Payment::Jackpot}}));
  }
  return Json::Object({{"Balance", Json::Object({{"Actual", 0}})},
                       {"Disabled", table.InRoom().sideBet == SideBetOn::Nothing},
                       {"Payouts", std::move(payouts)}});
}

Json TableAnswer(Call& call, const Table& table, const Swing& swing) {
  Json answer = Json::Object({{"State", swing.State()},
                              {"Jackpot", Jackpot(table, swing)},
                              {"AllowedMoves", swing.AllowedMoves()},
                              {"Common", call.Common()}});
  answer.Slot("Common").Set("IsEvenMoneyActive", true);
  // Told last, so that the hooks can replace what was filled in above, as the pots do with the
  // jackpot's balance.
  call.casino.The<TableHooks>().answering.Tell(call, table, swing, answer);
  return answer;
}

/// The chips change hands, and the table is kept as it is now.
Json TakeStep(Call& call, const TableStep& step) {
  const Swing& swing = step.swing;
  Decimal stake;
  // Only what he has to pay counts: payments of -10 and +25 make a stake of 10. Winnings of the
  // same step can't cover it, and a refusal comes before any chips have moved.
  for (const Payment& payment : swing.Payments()) stake -= std::min(payment.amount, Decimal(0));
  if (stake > call.player.credits) throw Refusal(CONFLICT, "There are not enough chips");
  for (const auto& [amount, reason, seat, hand] : swing.Payments())
    call.Pay(Currency::Credits, amount, REASONS[reason], HandAddress(seat, hand));

  call.casino.The<TableHooks>().played.Tell(call, step);
  if (swing.IsOver()) {
    call.EndRound({Round::Swing, step.table.game.name, swing.Wagered(), swing.Won(), SWING_EXPERIENCE,
                   REASONS[Payment::GamePlay]});
  }
  // Stored after the hooks and the end of the round, so that the kept news includes what they
  // added.
  call.player.State<Swings>().byTable[step.table.Key()] = {swing.ToKeep(), call.news};
  return TableAnswer(call, step.table, swing);
}

Json TellState(Call& call, const Table& table) {
  const Swing swing = SwingAt(call, table);
  const auto& swings = call.player.State<Swings>().byTable;
  const auto kept = swings.find(table.Key());
  // An acknowledged swing leaves news without cards, which are told again only if the client asks
  // for a lost answer.
  if (kept != swings.end() && (HasCards(swing) || call.AsksForLostAnswer())) call.news = kept->second.news;
  return TableAnswer(call, table, swing);
}

Json Recover(Call& call, const Table& table) {
  Json answer = TellState(call, table);
  call.casino.The<TableHooks>().recovering.Tell(call, table, answer);
  return answer;
}

Json DealCards(Call& call, const Table& table) {
  // An empty table counts as over; otherwise no first deal could be made.
  if (!SwingAt(call, table).IsOver()) throw Refusal(CONFLICT, "The swing is not over");
  // The last one may not have been acknowledged: the player has declined a bonus game, or left the table.
  ClearTable(call, table);
  Swing::Record bets{.rules = table.game.rules,
                     .wagers = As<std::vector<Decimal>>(call.body.AnyCase("Wagers")),
                     .sideBets = As<std::vector<Decimal>>(call.body.AnyCase("SideBets"))};
  // The rules are a copy of the game's, so the room's side bet can be set without touching other
  // rooms.
  bets.rules.sideBet = table.InRoom().sideBet;
  CheckBets(call.player, table, bets);
  std::deque<std::string>& rigged = call.casino.The<RiggedDeals>().decks;
  bets.deck = ShuffledDeck(call.casino.random, rigged.empty() ? "" : rigged.front());
  call.casino.The<TableHooks>().dealing.Tell(call, table, bets);
  // The step refers to a temporary swing, which lasts until this statement ends. `TakeStep` must
  // not keep the reference.
  Json answer = TakeStep(call, {table, Swing(std::move(bets)), Deal});
  // Removed only after the deal has succeeded: one refused for want of chips leaves the rigged
  // cards to the next.
  if (!rigged.empty()) rigged.pop_front();
  return answer;
}

Json PlayMove(Call& call, const Table& table, Move move) {
  Swing swing = SwingAt(call, table);
  if (!(swing.AllowedMoves() & move)) throw Refusal(CONFLICT, "This move is not allowed now");
  // The step holds a reference, so after `Play` it shows the swing as the move left it.
  TableStep step{table, swing, move};
  if (move == Insurance) {
    // Insurance is answered for all seats at once, so there is no active hand to note.
    const auto answers = As<std::vector<bool>>(call.body.AnyCase("InsuranceAccepted"));
    swing.Play(move, InsuredSeats(answers, swing.ToKeep().wagers));
  } else {
    // Copied before the move changes it, as the hooks are promised the hand as it was.
    step.hand = *swing.ActiveHand();
    swing.Play(move);
  }
  return TakeStep(call, step);
}

Json Acknowledge(Call& call, const Table& table) {
  if (!SwingAt(call, table).IsOver()) throw Refusal(CONFLICT, "The swing is not over");
  // An empty table gets past the check above but does nothing here, so acknowledging twice pays
  // once.
  if (HasFinishedSwing(call, table)) {
    ClearTable(call, table);
    LevelUp(call);
    // Clearing removes the whole entry, so the news are put back afterwards, with those of a new
    // level. Without wagers the table stays empty for the next deal.
    call.player.State<Swings>().byTable[table.Key()] = {.news = call.news};
  }
  return Json::Object({{"Common", call.Common()}});
}

}  // namespace

bool HasFinishedSwing(Call& call, const Table& table) {
  const Swing swing = SwingAt(call, table);
  // Being over is not enough, as that holds for an empty table too.
  return HasCards(swing) && swing.IsOver();
}

void ClearTable(Call& call, const Table& table) {
  PayExperience(call, REASONS[Payment::GamePlay]);
  call.player.State<Swings>().byTable.erase(table.Key());
}

void RiggedDeals::Add(std::string_view cards) {
  Random any(0);
  // The result is thrown away: this trial makes bad cards fail here, before they are queued, and
  // not at some later deal.
  ShuffledDeck(any, cards);
  decks.emplace_back(cards);
}

void AddTables(Casino& casino) {
  for (const TableGame& game : TableGames()) {
    const auto route = [&](const char* method, const char* path,
                           std::function<Json(Call&, const Table&)> answer) {
      // FreeBet's deal, for example, is at "freebetblackjack/{room}/Deal". The handler is copied
      // into the route, because it must outlive this function.
      casino.Route(method, ToLower(game.name) + "blackjack/{room}/" + path, [&game, answer](Call& call) {
        return answer(call, Table::At(game, call.parameters["room"]));
      });
    };
    route("GET", "State", TellState);
    route("GET", "Recovery", Recover);
    route("POST", "Deal", DealCards);
    for (const auto& [path, move] : MOVES)
      route("POST", path, [move](Call& call, const Table& table) { return PlayMove(call, table, move); });
    route("POST", "AcknowledgeSwingResolution", Acknowledge);
  }
}

}  // namespace Velmora::ServerSide
