/*
 * Adds just two hubs to the caller's list, the blackjack one before the general one from which it
 * derives.
 */
#include "engine/scene/ClassList.h"
#include "game/events/BlackjackEventManager.h"
#include "game/events/EventManager.h"

namespace Velmora {

void InstallEvents(ClassList& classes) {
  classes.Add<BlackjackEventManager>();
  classes.Add<EventManager>();
}

}  // namespace Velmora
