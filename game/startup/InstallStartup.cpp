/*
 * Hands the caller's class list the component classes of start-up, among them the view that sets
 * the run going.
 */
#include "engine/scene/ClassList.h"
#include "game/startup/AnalyticsSetUp.h"
#include "game/startup/MetaControllers.h"
#include "game/startup/RootContextView.h"

namespace Velmora {

void InstallStartup(ClassList& classes) {
  classes.Add<MetaControllers>();
  classes.Add<RootContextView>();
  classes.Add<AnalyticsSetUp>();
}

}  // namespace Velmora
