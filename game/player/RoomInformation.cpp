/*
 * Translates between room names and positions by going through one flat list of game, name and id.
 * The steps to the next room are built on the two basic lookups, by name and by id, and start
 * before position 0 when the room is unknown.
 */
#include "game/player/RoomInformation.h"

#include "engine/value/Text.h"

namespace Velmora {
namespace {

/// Where an unknown room seems to lie.
constexpr int BEFORE_THE_FIRST = -1;

}  // namespace

void RoomInformation::SetRoomId(std::string_view gameName, std::string_view roomName, int id) {
  for (Room& room : rooms) {
    if (!EqualIgnoringCase(room.game, gameName) || !EqualIgnoringCase(room.name, roomName)) continue;
    room.id = id;
    return;
  }
  // Reached only for a new pair of names, so a game has one entry per room.
  rooms.push_back({std::string(gameName), std::string(roomName), id});
}

std::optional<int> RoomInformation::GetRoomId(std::string_view gameName, std::string_view roomName) const {
  for (const Room& room : rooms) {
    if (EqualIgnoringCase(room.game, gameName) && EqualIgnoringCase(room.name, roomName)) return room.id;
  }
  return std::nullopt;
}

std::string RoomInformation::GetRoomNameFromId(std::string_view gameName, int id) const {
  // Ids are not checked for duplicates; if two rooms of a game share one, the room added first is
  // found.
  for (const Room& room : rooms) {
    if (EqualIgnoringCase(room.game, gameName) && room.id == id) return room.name;
  }
  return {};
}

std::vector<std::string> RoomInformation::GetGamesWithRoom(std::string_view roomName) const {
  std::vector<std::string> games;
  for (const Room& room : rooms) {
    if (EqualIgnoringCase(room.name, roomName)) games.push_back(ToLower(room.game));
  }
  return games;
}

std::optional<int> RoomInformation::GetNextRoomId(std::string_view gameName,
                                                  std::string_view roomName) const {
  // An unknown room counts as -1, so its next is position 0, if the game has a room there.
  return GetNextRoomIdById(gameName, GetRoomId(gameName, roomName).value_or(BEFORE_THE_FIRST));
}

std::optional<int> RoomInformation::GetNextRoomIdById(std::string_view gameName, int id) const {
  // Positions must be without gaps: with rooms at 0, 1 and 3, nothing follows 1.
  return GetRoomNameFromId(gameName, id + 1).empty() ? std::nullopt : std::optional(id + 1);
}

std::string RoomInformation::GetNextRoomName(std::string_view gameName, std::string_view roomName) const {
  return GetRoomNameFromId(gameName, GetRoomId(gameName, roomName).value_or(BEFORE_THE_FIRST) + 1);
}

}  // namespace Velmora
