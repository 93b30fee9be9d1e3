/*
 * Adds the component of the Orvane SDK to the list of classes.
 */
#include "engine/scene/ClassList.h"
#include "game/platform/orvane/sdk/OrvaneInternalComponent.h"

namespace Velmora {

void InstallOrvane(ClassList& classes) { classes.Add<Orvane::OrvaneInternalComponent>(); }

}  // namespace Velmora
