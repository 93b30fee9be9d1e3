#include "game/framework/FrameworkClasses.h"

#include "engine/scene/ClassList.h"
#include "game/framework/DebugManager.h"
#include "game/framework/DebugOverlays.h"
#include "game/framework/PlatformSpecificURL.h"

namespace Velmora {

void AddFrameworkClasses(ClassList& classes) {
  classes.Add<DebugManager, DetectLeaks, FPSCounter, PlatformSpecificURL, QuickGUI>();
}

}  // namespace Velmora
