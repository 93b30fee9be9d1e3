#pragma once
#include <string>
#include <string_view>

namespace Velmora {

/// Leads from a card into a game, and remembers which it was.
struct GameLaunch {
  // Keys of the local storage.
  static constexpr std::string_view LAST_MACHINE_KEY = "slots", LAST_TABLE_KEY = "blackjack",
                                    LAST_ROOM_KEY = "room";

  static void OpenMachine(const std::string& game);
  /// False when the game has no such room.
  static bool OpenRoom(const std::string& game, const std::string& room);
  // The same, without going there yet.
  static void ChooseMachine(const std::string& game);
  static bool ChooseRoom(const std::string& game, const std::string& room);
  /// A machine; or a table in the room where he is, if the game is open to him there, else in its first.
  static void Choose(const std::string& game);
  /// He has been there from a card.
  static bool HasPlayed(const std::string& game);
  static void PlaySpinSound();
};

}  // namespace Velmora
