/*
 * Registers the rocket's flight script and the frontier machine's page with the list it is given.
 */
#include "engine/scene/ClassList.h"
#include "game/slots/machines/rurezozu/RurezozuFreeSpinController.h"
#include "game/slots/machines/rurezozu/RurezozuSlotsSubView.h"

namespace Velmora {

void InstallRurezozu(ClassList& classes) {
  classes.Add<RurezozuFreeSpinDooberFlyScript>();
  classes.Add<RurezozuSlotsSubView>();
}

}  // namespace Velmora
