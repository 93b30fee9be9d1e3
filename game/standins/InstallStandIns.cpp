/*
 * Enters StandIns and StandInSheet in the class list it is given.
 */
#include "engine/scene/ClassList.h"
#include "game/standins/StandInSheet.h"
#include "game/standins/StandIns.h"

namespace Velmora {

void InstallStandIns(ClassList& classes) { classes.Add<StandIns, StandInSheet>(); }

}  // namespace Velmora
