/*
 * Adds the platform component to the list of classes it is given.
 */
#include "game/platform/PlatformClasses.h"

#include "engine/scene/ClassList.h"
#include "game/platform/NativeBridgeManager.h"

namespace Velmora {

void AddPlatformClasses(ClassList& classes) { classes.Add<NativeBridgeManager>(); }

}  // namespace Velmora
