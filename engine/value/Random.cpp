#include "engine/value/Random.h"

#include "engine/world/World.h"

namespace Velmora {

Random::Random() : Random(std::uint64_t(World::Get().clock.deviceTicks)) {}

}  // namespace Velmora
