#pragma once
#include <string_view>

#include "testserver/Casino.h"

namespace Velmora::ServerSide {

/// Where other areas hear of levels.
struct LevelHooks {
  /// The player has a new level, and has been paid for it.
  Hook<> reached;
};

/// A game, or "SeatRight", "Collectibles", "BoldPlay", "AutoRebet" or "Strip".
bool IsUnlocked(Player& player, std::string_view what);
/// With which that level begins.
int ExperienceAt(int level);
/// From 0.
int VipTierOf(const Player& player);

/// What a rewarded video pays at his level.
int VideoChipsOf(const Player& player);
constexpr int VIDEO_LOYALTY = 25;

}  // namespace Velmora::ServerSide
