/*
 * Works out from the cards that a player has won at each table which rooms stand open to him,
 * within which limits he may bet, and what the client is told of them. The games and their rooms
 * are fixed here; what changes is the count in `Collection`, and the open rooms are not stored but
 * derived from it on demand. `AddToCollection` raises that count and pays for a completed set,
 * while `LimitsOf` and `StatsOf` only ask. `AddRooms` has to be called once for the casino, so
 * that newcomers get their rooms and the start-up answer its statistics.
 */
#include "testserver/areas/tables/Rooms.h"

#include "testserver/Casino.h"

namespace Velmora::ServerSide {
namespace {

using enum SideBetOn;

// `Table` and the routes hold references into this array, so it must last as long as the program.
// A room given by its name alone has no side bet.
const TableGame GAMES[] = {
    {"SingleDeck", {}, {{"corvel"}, {"tarnhold", Pair, 10}, {"carnivelle", DealerBust, 10}}},
    {"FreeBet", {.hasFreeBets = true, .pushesOn22 = true}, {{"corvel"}, {"tarnhold"}}},
    {"Progressive", {}, {{"corvel", TwentyOne, 50}, {"tarnhold", TwentyOne, 50}}},
    {"DrelmJack", {.pushesOn22 = true, .dealerRedraws = 2}, {{"alderwick"}, {"brennholt"}}},
};

/// With one, two, and three or more rooms open.
constexpr Limits LIMITS[] = {
    {10, 500, {10, 50, 100, 500}},
    {10, 2'500, {10, 100, 500, 1000}},
    {10, 10'000, {10, 100, 1000, 10'000}},
};

/// When a side bet is decided, by what it is on.
constexpr const char* MATCH_POINTS[] = {"None", "PostDeal", "PostSwing", "PostSeat"};

constexpr int SET_CHIPS = 2000, SET_LOYALTY = 100, ROOM_EXPERIENCE = 200;

bool HasNextRoom(const Table& table) { return table.position < std::ssize(table.game.rooms); }

// A room that has not been asked about before gets its entry here, with 5 cards, since `CountAt`
// inserts it.
bool IsNextRoomOpen(Player& player, const Table& table) {
  return HasNextRoom(table) && player.State<Collection>().CountAt(table) >= Collection::SET;
}

// True only up to the first full set, so it has to be asked before the count goes up.
bool SetOpensRoom(Player& player, const Table& table) {
  return HasNextRoom(table) && !IsNextRoomOpen(player, table);
}

Json Award(const char* type, int value) { return Json::Object({{"AwardType", type}, {"AwardValue", value}}); }

Json NodeOf(Player& player, const Table& table) {
  const int count = player.State<Collection>().CountAt(table);
  const Json awards =
      SetOpensRoom(player, table)
          ? Json::List({Award("RoomUnlock", 0)})
          : Json::List({Award("RoomChipAward", SET_CHIPS), Award("RoomLoyaltyAward", SET_LOYALTY)});
  // With 23 cards there are 2 complete sets, and 3 of the 10 cards for the next.
  Json node = Json::Object({
      {"Id", table.position},
      {"Count", count},
      {"Total", Collection::SET},
      {"CollectionsCount", count / Collection::SET},
      {"IsNextRoomUnlocked", IsNextRoomOpen(player, table)},
      {"NextAwards", Json::Object({{"Awards", awards},
                                   {"NextSetProgress", count % Collection::SET},
                                   {"NextSetRequires", Collection::SET}})},
  });
  const Room& room = table.InRoom();
  if (room.sideBet == Nothing) return node;
  node.Set("SideBetActive", true);
  node.Set("ShowSideBetHelp", true);
  node.Set("SideBetAmount", room.sideBetAmount);
  // The value of the enum is the index, so `MATCH_POINTS` must keep the order of `SideBetOn`.
  node.Set("LatestMatchPoint", MATCH_POINTS[int(room.sideBet)]);
  return node;
}

void OpenRooms(Call& call, const Newcomer& newcomer) {
  for (const TableGame& game : GAMES) {
    // A full set in one room opens the next, so the last room to open gets none itself. With 3
    // rooms, SingleDeck has positions 1 and 2 filled; FreeBet, which has only 2 rooms, just
    // position 1.
    for (int position = 1; position < std::min(newcomer.rooms, int(game.rooms.size())); ++position)
      call.player.State<Collection>().CountAt({game, position}) = Collection::SET;
  }
}

/// Locked ones too: the game drops what it is told of only later.
void TellRooms(Call& call, Json& startUp) {
  Json& event = startUp.Slot("Common").Slot("CollectibleEvent");
  for (const TableGame& game : GAMES) event.Slot("Stats").Add(StatsOf(call.player, game));
}

}  // namespace

std::span<const TableGame> TableGames() { return GAMES; }

Table Table::At(const TableGame& game, std::string_view position) {
  for (int known = 0; known <= std::ssize(game.rooms); ++known) {
    // Comparing texts refuses forms such as "01" or an empty one, which a conversion to a number
    // might let through.
    if (position == std::to_string(known)) return {game, std::max(known, 1)};
  }
  throw Refusal(NOT_FOUND, "There is no such room");
}

std::string Table::Key() const { return fmt::format("{}/{}", game.name, position); }

void AddToCollection(Call& call, const Table& table) {
  const bool opensRoom = SetOpensRoom(call.player, table);
  // The tenth card pays 2000 chips and 200 experience if it opens a room. The twentieth pays the
  // same chips but 100 loyalty, as does a first set in the last room.
  if (++call.player.State<Collection>().CountAt(table) % Collection::SET != 0) return;
  constexpr const char* REASON = "CollectiblesCollectionComplete";
  call.Pay(Currency::Credits, SET_CHIPS, REASON);
  call.Pay(opensRoom ? Currency::Experience : Currency::Loyalty, opensRoom ? ROOM_EXPERIENCE : SET_LOYALTY,
           REASON);
}

const Limits& LimitsOf(Player& player, const TableGame& game) {
  int open = 1;
  while (IsNextRoomOpen(player, {game, open})) ++open;
  // Counting stops at the first room without a full set, so a later set counts for nothing until
  // the earlier ones are full. The cap keeps a game with more than three rooms on the last entry.
  return LIMITS[std::min<std::size_t>(open, std::size(LIMITS)) - 1];
}

Json StatsOf(Player& player, const TableGame& game) {
  const Limits& limits = LimitsOf(player, game);
  Json stats = Json::Object({{"Name", game.name},
                             {"MinBet", limits.least},
                             {"MaxBet", limits.greatest},
                             {"ChipsForCompletion", SET_CHIPS},
                             {"XpForCompletion", ROOM_EXPERIENCE}});
  for (const int chip : limits.chips) stats.Slot("Chips").Add(chip);
  int count = 0;
  for (int position = 1; position <= std::ssize(game.rooms); ++position) {
    stats.Slot("Nodes").Add(NodeOf(player, {game, position}));
    // Cards beyond the first set don't count here: 23, 7 and 5 cards give 10 + 7 + 5 = 22 of 30.
    count += std::min(player.State<Collection>().CountAt({game, position}), Collection::SET);
  }
  stats.Set("Count", count);
  stats.Set("Total", Collection::SET * game.rooms.size());
  return stats;
}

void AddRooms(Casino& casino) {
  casino.welcome.Add(OpenRooms);
  casino.startUp.Add(TellRooms);
}

}  // namespace Velmora::ServerSide
