#pragma once
#include "testserver/Casino.h"

namespace Velmora::ServerSide {

/// While it is on, the player gets the second page of Rizazed. The coupon LAVA switches it on and off.
struct Lava {
  static constexpr const char* NAME = "Lava";
  bool isOn = false;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, isOn); }
};

}  // namespace Velmora::ServerSide
