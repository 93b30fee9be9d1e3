/*
 * Adds the choreography's component classes to the engine's class list, in a single call made with
 * that list.
 */
#include "engine/scene/ClassList.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/choreography/LaunchDialog.h"
#include "game/choreography/PromoManager.h"

namespace Velmora {

void InstallChoreography(ClassList& classes) {
  classes.Add<ChoreographyManager>();
  classes.Add<LaunchDialog>();
  classes.Add<PromoManager>();
}

}  // namespace Velmora
