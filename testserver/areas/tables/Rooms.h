#pragma once
#include <map>
#include <span>
#include <string>

#include "testserver/Player.h"
#include "testserver/Swing.h"

namespace Velmora::ServerSide {

struct Call;

/// One room of a table game, and its side bet.
struct Room {
  const char* name;
  SideBetOn sideBet = SideBetOn::Nothing;
  int sideBetAmount = 0;
};

/// One of the four kinds of table.
struct TableGame {
  const char* name;
  Rules rules;
  /// Their positions count from 1.
  std::vector<Room> rooms;
};
std::span<const TableGame> TableGames();

/// A game in one of its rooms.
struct Table {
  const TableGame& game;
  int position;

  /// From the text in a path; 0 is where a player is who hasn't chosen a room. Refuses any that isn't there.
  static Table At(const TableGame& game, std::string_view position);
  const Room& InRoom() const { return game.rooms[position - 1]; }
  /// "FreeBet/2", for what is kept for each table.
  std::string Key() const;
};

/// How many collectible cards he has won at each table. A room's first set opens the next room.
struct Collection {
  static constexpr const char* NAME = "Collection";
  static constexpr int SET = 10, FIRST_COUNT = 5;
  std::map<std::string, int> counts;

  int& CountAt(const Table& table) { return counts.try_emplace(table.Key(), FIRST_COUNT).first->second; }
  void Describe(ModelTable& table) { MODEL_FIELDS(table, counts); }
};

/// One more card; the last of a set pays.
void AddToCollection(Call& call, const Table& table);

/// They belong to the game, and grow with the rooms that are open in it.
struct Limits {
  int least, greatest;
  int chips[4];
};
const Limits& LimitsOf(Player& player, const TableGame& game);

/// The game's entry in `CollectibleEvent.Stats`, always with all its rooms.
Json StatsOf(Player& player, const TableGame& game);

}  // namespace Velmora::ServerSide
