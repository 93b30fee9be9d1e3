#pragma once
#include <string_view>

namespace Velmora {

/// One of the effects that all blackjack tables share, by the end of its name: "split", "chip_sliding".
void PlayTableSound(std::string_view name, float volume = 1);
/// A card leaves the shoe; it doesn't sound the same each time.
void PlayCardSound();

}  // namespace Velmora
