// The pots of the rooms whose side bet can win one.
#include "testserver/areas/Jackpots.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora::ServerSide {
namespace {

constexpr int START = 5000, GROWTH = 100, WON_BY_OTHERS_AT = 7000;

struct TablePots {
  static constexpr const char* NAME = "TablePots";
  std::map<std::string, Pot> byTable;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, byTable); }
};

/// None where there is none.
Pot* PotAt(Call& call, const Table& table) {
  // Callers must expect null for rooms with any other side bet. Where there is a pot, it belongs
  // to the player and the room, and starts at 5000 when first asked for.
  if (table.InRoom().sideBet != SideBetOn::TwentyOne) return nullptr;
  return &call.player.State<TablePots>()
              .byTable.try_emplace(table.Key(), Pot::StartingAt(START))
              .first->second;
}

void Grow(Call& call, const Table& table, Swing::Record& bets) {
  Pot* pot = PotAt(call, table);
  if (!pot) return;
  // The pot grows with a deal whether or not a side bet was placed. From 5000, the twentieth deal
  // brings it to 7000, where it goes to somebody else.
  pot->balance += GROWTH;
  if (pot->balance >= WON_BY_OTHERS_AT) pot->GoesToSomebodyElse();
  // Taken last, so that the swing made from these bets sees the pot after its growth and a
  // possible change of hands.
  bets.pot = pot->balance;
}

void ResetWhenWon(Call& call, const TableStep& step) {
  // The result of `PotAt` is used unchecked: a jackpot payment must come only from a room that has
  // a pot.
  if (std::ranges::count(step.swing.Payments(), Payment::Jackpot, &Payment::reason))
    PotAt(call, step.table)->Reset();
}

void TellPot(Call& call, const Table& table, const Swing&, Json& answer) {
  const Pot* pot = PotAt(call, table);
  if (!pot) return;
  // Replaces the 0 that the table's answer holds for rooms without a pot.
  answer.Slot("Jackpot").Slot("Balance").Set("Actual", ToJson(pot->balance));
  answer.Slot("Common").Set("Jackpots", Jackpots(call));
}

void ListPots(Call& call, Json& list) {
  for (const TableGame& game : TableGames()) {
    for (int position = 1; position <= std::ssize(game.rooms); ++position) {
      if (const Pot* pot = PotAt(call, {game, position}))
        list.Add(pot->Entry(game.name)).Set("RoomId", std::to_string(position));
    }
  }
}

}  // namespace

void AddTablePots(Casino& casino) {
  TableHooks& tables = casino.The<TableHooks>();
  tables.dealing.Add(Grow);
  tables.played.Add(ResetWhenWon);
  tables.answering.Add(TellPot);
  casino.The<JackpotGames>().Add(ListPots);
}

}  // namespace Velmora::ServerSide
