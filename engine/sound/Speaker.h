#pragma once
#include <memory>

#include "engine/sound/SoundClip.h"

namespace Velmora {

/// One sound that is being heard, until it is let go.
class Voice {
 public:
  virtual ~Voice() = default;
  virtual void SetVolume(float volume) = 0;
  virtual void SetPaused(bool paused) = 0;
};

/// Makes sounds heard. This one is silent, for tests and machines without sound. When a sound is over is not
/// asked here: `SoundSource` keeps the time, so that nobody waits for ever on a silent machine.
class Speaker {
 public:
  virtual ~Speaker() = default;
  /// None when nothing can be heard.
  virtual std::unique_ptr<Voice> Play(std::shared_ptr<SoundClip> clip, float volume, bool loop) { return {}; }
};

/// The machine's own sound device. Logs why and is silent when there is none.
std::unique_ptr<Speaker> OpenSpeaker();

}  // namespace Velmora
