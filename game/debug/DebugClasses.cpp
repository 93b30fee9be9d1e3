/*
 * Adds the four debug classes to the list that the caller passes in.
 */
#include "game/debug/DebugClasses.h"

#include "engine/scene/ClassList.h"
#include "game/debug/DebugManager.h"
#include "game/debug/DebugOverlays.h"

namespace Velmora {

void AddDebugClasses(ClassList& classes) { classes.Add<DebugManager, DetectLeaks, FPSCounter, QuickGUI>(); }

}  // namespace Velmora
