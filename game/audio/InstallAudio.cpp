/*
 * Adds the audio components and the sound manager to the class list it is given.
 */
#include "engine/scene/ClassList.h"
#include "game/audio/AudioComponents.h"
#include "game/audio/SoundManager.h"

namespace Velmora {

void InstallAudio(ClassList& classes) {
  classes.Add<PlayAudioOnEnable>();
  classes.Add<SoundManager>();
  classes.Add<StartMusicSwitch>();
}

}  // namespace Velmora
