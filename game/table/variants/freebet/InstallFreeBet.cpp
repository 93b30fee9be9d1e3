/*
 * Adds the three classes of the free bet table to the list it is given.
 */
#include "engine/scene/ClassList.h"
#include "game/table/variants/freebet/FreeBetPlayer.h"
#include "game/table/variants/freebet/FreeBetSubView.h"

namespace Velmora {

void InstallFreeBet(ClassList& classes) {
  classes.Add<FreeBetPlayer>();
  classes.Add<FreeBetSubView>();
  classes.Add<FreeBetUIController>();
}

}  // namespace Velmora
