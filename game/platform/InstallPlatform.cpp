/*
 * Adds NativeBridgeManager to the class list that it is given.
 */
#include "engine/scene/ClassList.h"
#include "game/platform/NativeBridgeManager.h"

namespace Velmora {

void InstallPlatform(ClassList& classes) { classes.Add<NativeBridgeManager>(); }

}  // namespace Velmora
