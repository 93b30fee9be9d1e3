/*
 * Adds the jackpot controller to the class list it is given.
 */
#include "engine/scene/ClassList.h"
#include "game/progressive/BlackjackProgressiveController.h"

namespace Velmora {

void InstallProgressive(ClassList& classes) { classes.Add<BlackjackProgressiveController>(); }

}  // namespace Velmora
