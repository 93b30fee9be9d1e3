#pragma once
#include <deque>
#include <optional>

#include "testserver/Casino.h"
#include "testserver/areas/tables/Rooms.h"

namespace Velmora::ServerSide {

/// The deal or a move, when it has been played and paid.
struct TableStep {
  const Table& table;
  const Swing& swing;
  Move move;
  /// The hand that it was played on, as it was before; none for the deal and the insurance.
  std::optional<Hand> hand;
};

/// Where other areas have their say at the tables: `casino.The<TableHooks>()`.
struct TableHooks {
  /// The bets are in order, and no card is dealt yet.
  Hook<const Table&, Swing::Record&> dealing;
  /// Before the round ends, if it does. What goes into the call's news comes again with a recovery.
  Hook<const TableStep&> played;
  /// Each area adds its share to every answer of a table.
  Hook<const Table&, const Swing&, Json&> answering;
  /// The same, after that, for the answer to "Recovery" alone.
  Hook<const Table&, Json&> recovering;
};

/// One lies on the table, played to its end and not acknowledged.
bool HasFinishedSwing(Call& call, const Table& table);
/// Forgets the swing that lies there, and pays its experience.
void ClearTable(Call& call, const Table& table);

/// The first cards of the next deals, at whatever table; see `TestServer::DealNext`.
struct RiggedDeals {
  std::deque<std::string> decks;
  /// Throws for what is no card, or is there twice.
  void Add(std::string_view cards);
};

}  // namespace Velmora::ServerSide
