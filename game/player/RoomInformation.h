#pragma once
#include <optional>
#include <string>
#include <vector>

namespace Velmora {

/// The rooms of each game by their positions in its menu, which is also how the server knows them:
/// `The<RoomInformation>()`. The remote configuration fills it. Letter case doesn't count; no name is an
/// empty one.
class RoomInformation {
 public:
  /// A known room moves there; none is ever forgotten.
  void SetRoomId(std::string_view gameName, std::string_view roomName, int id);

  std::optional<int> GetRoomId(std::string_view gameName, std::string_view roomName) const;
  std::string GetRoomNameFromId(std::string_view gameName, int id) const;
  /// In small letters.
  std::vector<std::string> GetGamesWithRoom(std::string_view roomName) const;
  std::optional<int> GetNextRoomId(std::string_view gameName, std::string_view roomName) const;
  std::optional<int> GetNextRoomIdById(std::string_view gameName, int id) const;
  std::string GetNextRoomName(std::string_view gameName, std::string_view roomName) const;

 private:
  struct Room {
    std::string game, name;
    int id;
  };
  std::vector<Room> rooms;
};

}  // namespace Velmora
