#pragma once
#include "testserver/Call.h"
#include "testserver/areas/tables/Rooms.h"

namespace Velmora::ServerSide {

/// The card of a table's last swing.
struct SwingCard {
  std::string id;
  /// Otherwise it comes with the deal.
  bool comesWithHit = false;
  bool isWon = false;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, id, comesWithHit, isWon); }
};

/// The cards on their way into the `Collection`.
struct CollectedCards {
  static constexpr const char* NAME = "CollectedCards";
  bool isIgnored = false;
  /// Dealt since he collects.
  int swings = 0;
  std::map<std::string, SwingCard> byTable;
  std::vector<std::string> unacknowledged;
  std::map<std::string, DateTime> firstWon;
  void Describe(ModelTable& table) {
    MODEL_FIELDS(table, isIgnored, swings, byTable, unacknowledged, firstWon);
  }
};

/// Of his last deal, from 1; 0 as long as he doesn't collect.
int SwingNumber(Player& player);
/// The id of the card that the table's last swing has, or may still get; empty without one.
std::string CardOf(Player& player, const Table& table);
/// The hand that holds it has lost or is bust.
bool HasLostCard(Player& player, const Table& table, const Swing& swing);
/// Gives him that card, and what a completed set pays. A repeat does nothing.
void WinCard(Call& call, const Table& table);
/// The game's statistics, and the cards that he has not acknowledged.
Json CollectibleEventOf(Player& player, const TableGame& game);

}  // namespace Velmora::ServerSide
