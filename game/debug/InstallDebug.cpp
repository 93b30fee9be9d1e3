/*
 * Registers the debug components with the class list, so that scenes can use them.
 */
#include "engine/scene/ClassList.h"
#include "game/debug/DebugManager.h"
#include "game/debug/DebugOverlays.h"
#include "game/debug/Gallery.h"

namespace Velmora {

void InstallDebug(ClassList& classes) {
  classes.Add<DebugManager>();
  classes.Add<DetectLeaks>();
  classes.Add<FPSCounter>();
  classes.Add<Gallery>();
  classes.Add<QuickGUI>();
}

}  // namespace Velmora
