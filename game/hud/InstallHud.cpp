#include "engine/scene/ClassList.h"
#include "game/hud/BottomNavBarController.h"
#include "game/hud/HudMeters.h"
#include "game/hud/XPMeter.h"

namespace Velmora {

void InstallHud(ClassList& classes) {
  classes.Add<BottomNavBarController>();
  classes.Add<HudMeters>();
  classes.Add<XPMeter>();
}

}  // namespace Velmora
