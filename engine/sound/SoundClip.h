#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/value/Counted.h"

namespace Velmora {

/// A recording, as its file; the speaker decodes it when it is first heard. Loading one needs no sound
/// device.
struct SoundClip {
  /// The last part of its path, without ending.
  std::string name;
  std::string file;
  float seconds = 0;
  /// Only the speaker writes it.
  std::shared_ptr<void> decoded;
  Counted<SoundClip> counted{};
};

/// From an aif, wav, mp3 or ogg file. Throws `std::runtime_error` when it is none of these.
std::shared_ptr<SoundClip> ReadSoundClip(std::string name, std::string file);

}  // namespace Velmora
