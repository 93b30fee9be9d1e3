#pragma once
#include <string>

#include "packer/Synth.h"

namespace Velmora {

/// An Ogg Vorbis file whose loudest sample is `peak`: a tenth of the size, for music.
std::string WriteOgg(const Samples& samples, float peak, bool stereo);

}  // namespace Velmora
