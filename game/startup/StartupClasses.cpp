/*
 * Enters just the root context's view in the caller's list; its waking begins the start.
 */
#include "game/startup/StartupClasses.h"

#include "engine/scene/ClassList.h"
#include "game/startup/RootContextView.h"

namespace Velmora {

void AddStartupClasses(ClassList& classes) { classes.Add<RootContextView>(); }

}  // namespace Velmora
