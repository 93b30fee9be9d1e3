#pragma once
#include <string>
#include <vector>

namespace Velmora {

/// The words as one of flite's voices says them, at `SAMPLE_RATE` and without silence before them. All lines
/// are equally loud, and clear enough to be understood over chips.
std::vector<float> Speak(const std::string& voice, const std::string& words);

}  // namespace Velmora
