/*
 * Turns a player's stored Json into balances and a level and back; an area record that was never
 * opened returns just as it came.
 */
#include "testserver/Player.h"

namespace Velmora::ServerSide {

Player::Player(const Json& kept)
    : credits(As<Decimal>(kept["Credits"])),
      experience(As<Decimal>(kept["Experience"])),
      loyalty(As<Decimal>(kept["Loyalty"])),
      level(std::max(1, As<int>(kept["Level"]))),
      records(kept) {}

Json Player::ToKeep() const {
  Json kept = records;
  kept.Set("Credits", ToJson(credits));
  kept.Set("Experience", ToJson(experience));
  kept.Set("Loyalty", ToJson(loyalty));
  kept.Set("Level", level);
  // Opened records replace their stored copies, which State() leaves unchanged.
  for (const auto& [name, record] : opened) kept.Set(name, record.write(record.value.get()));
  return kept;
}

}  // namespace Velmora::ServerSide
