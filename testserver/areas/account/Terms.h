#pragma once
#include "engine/value/json/ModelTable.h"

namespace Velmora::ServerSide {

/// Of service, which a player has to accept before he plays on.
struct Terms {
  static constexpr const char* NAME = "Terms";
  bool arePending = false;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, arePending); }
};

}  // namespace Velmora::ServerSide
