#pragma once
#include <array>
#include <deque>

#include "testserver/Casino.h"

// Symbols are letters here: W Wild, A to D Major1 to 4, 1 to 6 Minor1 to 6, X Bonus, H HiLoBonus, P
// PickBonus, F FreeSpinBonus.
namespace Velmora::ServerSide {

/// For each reel what it shows, the top row first.
using SlotWindow = std::array<std::string, 5>;

/// The reels, lines and prizes of one machine.
struct SlotMachine {
  std::string name;
  /// Each symbol's number is its place here.
  std::string symbols;
  int rows;
  /// The rows of each line, with blanks between the lines.
  std::string paylines;
  /// A reel shows neighbours on its ring.
  SlotWindow rings, freeRings;
  /// Line bets for 5, 4, 3 and 2 in a row.
  std::map<char, std::array<int, 4>> pays;
  int freeSpinFactor;
  /// The upper bounds of a SMALL, MEDIUM and HUGE win, in stakes.
  std::array<int, 3> sizes{2, 5, 12};
  /// What a newcomer's paid spins bring, and those of his first batch, by their numbers; see `RiggedSpins`.
  std::map<int, std::string> tour, freeTour;

  int Lines() const { return int(paylines.size() + 1) / 6; }
};

/// A spin that has been drawn and paid.
struct SlotSpin {
  const SlotMachine* machine;
  int lineBet;
  bool isFree;
  SlotWindow window;
  /// Line, chips and mask of each win, in a row.
  std::vector<std::int64_t> lineWins;
  std::int64_t won = 0;
  /// Won at once, and by the fifth symbol on the meter.
  int instantFreeSpins = 0, collectedFreeSpins = 0;
  bool collectsSymbol = false;
  /// 'H' or 'P' when it starts that game.
  std::optional<char> bonusGame;
  /// What areas add to the answer, and to its `ReelSpinEvents`.
  Json answer = Json::Object(), events = Json::Object();

  int Stake() const { return lineBet * machine->Lines(); }
  bool WinsFreeSpins() const { return instantFreeSpins || collectedFreeSpins; }
};

/// Where other areas have their say at the machines: `casino.The<SlotHooks>()`.
struct SlotHooks {
  /// Before anything is drawn: the time to refuse.
  Hook<const SlotMachine&> spinning;
  /// Before the round ends.
  Hook<SlotSpin&> spun;
  /// Each area adds its share to the answer to "state".
  Hook<const SlotMachine&, Json&> telling;
};

/// Adds a move at a machine. Should its answer be lost, the machine's state tells its news again.
void AddSlotMove(Casino& casino, std::string path, std::function<Json(Call&)> play);

/// The next spins, paid or free, at whatever machine. Each is a window, "W12 A34 ...", or what it is drawn
/// again until it brings: "Nothing", "SMALL", "MEDIUM", "HUGE", "EPIC" (each of them and no more),
/// "FreeSpins", "Symbol" (one for the meter), "HiLo", "MatchTwo" or "StackedWilds".
struct RiggedSpins {
  std::deque<std::string> next;
  /// For all spins after those; empty leaves them to chance and to the newcomer's tour.
  std::string otherwise;
};

}  // namespace Velmora::ServerSide
