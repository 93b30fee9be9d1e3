/*
 * Fills the 64-bit state from two draws of std::random_device.
 */
#include "engine/value/Random.h"

#include <random>

namespace Velmora {

Random::Random() {
  std::random_device device;
  state = std::uint64_t(device()) << 32 | device();
}

}  // namespace Velmora
