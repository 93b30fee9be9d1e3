#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"

namespace Velmora::ServerSide {

/// What a player has when his device registers.
struct Newcomer {
  /// With the experience at which it begins, and all that the levels up to it unlock.
  int level = 1;
  Decimal chips = 5000, loyalty;
  /// Open whatever the level: "SeatRight", "BoldPlay", "FreeBet" ...
  std::vector<std::string> unlocks;
  /// In each blackjack game, as far as it has so many.
  int rooms = 1;
  /// Of the strip's challenges from 1 on, if it is open. The first with the fewest is active.
  std::vector<int> stars;
  // A real newcomer has all of these; they come between a test and what it is about.
  bool hasTermsToAccept = false;
  /// Otherwise the daily, the hourly and the video bonus have just been collected.
  bool hasBonusesDue = false;
  /// Otherwise nothing that he does counts for the strip's challenges.
  bool playsChallenges = false;
  /// Otherwise he stays at his level, whatever experience he gains.
  bool levelsUp = false;
  /// Otherwise no run of losses brings him a gift.
  bool meetsLadyLuck = false;
  /// Otherwise no swing brings him a collectible card.
  bool collects = false;
};

/// What the server is started with.
struct Settings {
  std::filesystem::path data;  ///< keeps the accounts; without it they end with the server
  std::uint64_t seed = 1;      ///< of the shuffling
  Newcomer newcomer;
  int heartbeatSeconds = 60;
  std::function<DateTime()> now = DateTime::MachineNow;
};

}  // namespace Velmora::ServerSide
