#pragma once
#include <functional>
#include <vector>

#include "testserver/Settings.h"

namespace Velmora {

class Walker;

/// What a person wants from the game, and how he gets it from whatever state he finds it in.
struct Road {
  using Newcomer = ServerSide::Newcomer;

  const char* name;
  /// A game, and its room: "SingleDeck corvel". He goes there from the lobby whenever he is back in it.
  const char* place = "";
  /// With "|" between them. He presses the first of them that a finger reaches.
  const char* buttons = "";
  /// Which the server has for him in the end.
  Decimal chips = 5000, points = 0;
  Newcomer player = {.level = 30, .chips = 5000};
  /// What comes next at the tables and machines, with "|" between the rounds.
  const char *deals = "", *spins = "";
  std::function<void(Walker&)> prepare = {};
  /// What no button does, when there is none to press. Answers whether it did anything.
  std::function<bool(Walker&)> act = {};
  /// What he wants besides the balances.
  std::function<bool(Walker&)> isDone = {};
  /// The requests of his first start count too.
  bool isStart = false;
};

/// An act for what the lobby has no button for.
std::function<bool(Walker&)> WhenAtHome(std::function<void()> act);

/// Those of each area have a file in `roads/`.
std::vector<Road> TableRoads();
std::vector<Road> MachineRoads();
std::vector<Road> BonusRoads();
std::vector<Road> AccountRoads();

}  // namespace Velmora
