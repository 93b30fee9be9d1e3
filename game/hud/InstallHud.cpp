/*
 * Adds the HUD's component classes to the engine's class list in a single call. A further
 * component needs its header above and a line of its own, which are kept in alphabetical order.
 */
#include "engine/scene/ClassList.h"
#include "game/hud/BottomNavBarController.h"
#include "game/hud/HudMeters.h"
#include "game/hud/MeterBuff.h"
#include "game/hud/PopSlideItem.h"
#include "game/hud/Sidebars.h"
#include "game/hud/XPMeter.h"

namespace Velmora {

void InstallHud(ClassList& classes) {
  classes.Add<BlackjackXPMeterBuffController>();
  classes.Add<BottomNavBarController>();
  classes.Add<DoubleXPConversion>();
  classes.Add<DoubleXPRewardTimer>();
  classes.Add<GameSidebarController>();
  classes.Add<HudMeters>();
  classes.Add<MetaSidebarController>();
  classes.Add<PopSlideItem>();
  classes.Add<XPMeter>();
}

}  // namespace Velmora
