/*
 * Adds the journey manager to the class list it is given.
 */
#include "engine/scene/ClassList.h"
#include "game/journeys/JourneyManager.h"

namespace Velmora {

void InstallJourneys(ClassList& classes) { classes.Add<JourneyManager>(); }

}  // namespace Velmora
