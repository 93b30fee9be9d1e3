#pragma once
#include "testserver/Player.h"

namespace Velmora::ServerSide {

/// The points that come with time and with play.
struct Loyalty {
  static constexpr const char* NAME = "LoyaltyMeters";
  DateTime timerDueAt;
  /// Chips wagered towards the next coin, and coins towards the full bar.
  Decimal wagered;
  int coins = 0;
  /// From the timer and the bar since the last daily bonus. There is a cap on them.
  int earned = 0;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, timerDueAt, wagered, coins, earned); }
};

}  // namespace Velmora::ServerSide
