#pragma once
#include <string_view>

#include "testserver/Casino.h"

namespace Velmora::ServerSide {

/// Where other areas hear of levels.
struct LevelHooks {
  /// The player has a new level, and has been paid for it.
  Hook<> reached;
};

/// The experience at which the level begins.
int ExperienceAt(int level);
/// What the player's rounds have earned, also what he hasn't been told yet.
Decimal EarnedExperience(Player& player);
/// Pays what they have earned and he hasn't been told yet: that of a swing waits until he has seen its end.
void PayExperience(Call& call, const char* reason);
/// The next level, if he has the experience. By one at most: the game would never announce what a skipped
/// level unlocks.
void LevelUp(Call& call);

/// A game, or "SeatRight", "Collectibles", "BoldPlay", "AutoRebet" or "Strip".
bool IsUnlocked(Player& player, std::string_view what);
/// From 0.
int VipTierOf(const Player& player);

/// What a rewarded video pays at his level.
int VideoChipsOf(const Player& player);
constexpr int VIDEO_LOYALTY = 25;

}  // namespace Velmora::ServerSide
