/*
 * Runs the base start first, then makes both controllers, of which just the progressive one gets
 * this component's scene object.
 */
#include "game/startup/MetaControllers.h"

#include "engine/world/World.h"

namespace Velmora {

void MetaControllers::Start() {
  Manager::Start();
  controllersInitialized = true;
  progressive = The<MetaControllerMakers>().makeProgressive(Object());
  journey = The<MetaControllerMakers>().makeJourney();
}

}  // namespace Velmora
