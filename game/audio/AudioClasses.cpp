/*
 * Enters the sound manager and the two audio components into the class list.
 */
#include "game/audio/AudioClasses.h"

#include "engine/scene/ClassList.h"
#include "game/audio/AudioComponents.h"
#include "game/audio/SoundManager.h"

namespace Velmora {

void AddAudioClasses(ClassList& classes) { classes.Add<PlayAudioOnEnable, SoundManager, StartMusicSwitch>(); }

}  // namespace Velmora
