/*
 * Registers the components of a seat, its hand controller included, in the class list that the
 * caller passes in.
 */
#include "engine/scene/ClassList.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/SeatCounters.h"
#include "game/table/hands/SeatEffects.h"

namespace Velmora {

void InstallSeats(ClassList& classes) {
  classes.Add<BJHandController>();
  classes.Add<BlackjackPlayer>();
  classes.Add<SeatCounters>();
  classes.Add<SeatEffects>();
}

}  // namespace Velmora
