#pragma once
#include "testserver/Player.h"

namespace Velmora::ServerSide {

/// For a while, rounds bring twice their experience.
struct DoubleExperience {
  static constexpr const char* NAME = "DoubleExperience";
  DateTime until;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, until); }
};

}  // namespace Velmora::ServerSide
