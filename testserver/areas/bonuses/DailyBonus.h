#pragma once
#include "testserver/Player.h"

namespace Velmora::ServerSide {

/// The daily bonus, which here comes every quarter of an hour.
struct DailyBoxes {
  static constexpr const char* NAME = "DailyBoxes";
  static constexpr int QUEST_SWINGS = 12;

  DateTime dueAt;
  int day = 1;
  /// Of the quest; frozen from the pick on.
  int swings = 0;
  /// The picked box's place among the prizes, from 0.
  std::optional<int> picked;
  /// For a request that is repeated.
  Json lastPaid;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, dueAt, day, swings, picked, lastPaid); }
};

/// For tests: what the next pick finds.
struct RiggedBox {
  std::optional<int> level;
};

}  // namespace Velmora::ServerSide
