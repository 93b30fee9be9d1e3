#pragma once
#include <string_view>

#include "engine/value/Color.h"

namespace Velmora {

/// The colours of the tiers through which a player rises.
struct VIPColors {
  static constexpr Color NOVICE = Color::Hex(0x6fcf06);
  static constexpr Color BRONZE = Color::Hex(0xae6324);
  static constexpr Color SILVER = Color::Hex(0xcdcdcd);
  static constexpr Color GOLD = Color::Hex(0xfdca04);
  static constexpr Color PLATINUM = Color::Hex(0xabb6b9);
  static constexpr Color DIAMOND = Color::Hex(0xa9f1ff);
  static constexpr Color NOIRE = Color::Hex(0x252525);
  static constexpr Color DOUBLEXP = Color::Hex(0xd747da);

  /// Of a tier's name in any letter case; the novice's for any other.
  static Color GetColorForString(std::string_view colorString);
  static Color GetPlayerLevelColor();
  /// Only the server knows a level's tier, and it tells only the player's own.
  static Color GetColorForLevel(int) { return NOVICE; }
  static Color GetFriendColorForLevel(int level) { return GetColorForLevel(level); }
};

}  // namespace Velmora
