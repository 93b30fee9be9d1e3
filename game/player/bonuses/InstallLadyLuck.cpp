/*
 * Adds the dialog for gifts of chips and the manager that queues it to the given class list.
 */
#include "engine/scene/ClassList.h"
#include "game/player/bonuses/LadyLuckDialog.h"

namespace Velmora {

void InstallLadyLuck(ClassList& classes) {
  classes.Add<LadyLuckDialog>();
  classes.Add<LadyLuckFlow>();
}

}  // namespace Velmora
