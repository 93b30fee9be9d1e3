/*
 * Adds both jungle pages to the given class list; their common base is abstract and stays out.
 */
#include "engine/scene/ClassList.h"
#include "game/slots/machines/rizazed/RizazedSlotsSubView.h"
#include "game/slots/machines/rizazed/RizazedTwoSlotsSubView.h"

namespace Velmora {

void InstallRizazed(ClassList& classes) {
  classes.Add<RizazedSlotsSubView>();
  classes.Add<RizazedTwoSlotsSubView>();
}

}  // namespace Velmora
