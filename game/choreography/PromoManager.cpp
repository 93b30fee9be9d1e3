/*
 * Takes a location name through popups, then ads, waiting for the tasks of each, and finally has
 * the ChoreographyManager queue its responders, whose end it doesn't await.
 */
#include "game/choreography/PromoManager.h"

#include "game/choreography/ChoreographyManager.h"

namespace Velmora {

TaskHandle PromoManager::TriggerLocationForEvents(std::string location) {
  return StartTask(coTriggerLocationForEvents(std::move(location)));
}

TaskHandle PromoManager::TriggerLocationForEvents(EventTriggerLocation location) {
  return TriggerLocationForEvents(NameOf(location));
}

// Holds the name by value, since it is needed after both waits.
FrameTask PromoManager::coTriggerLocationForEvents(std::string location) {
  co_await WhenAll(popups.Dispatch(location));
  co_await WhenAll(ads.Dispatch(location));
  ChoreographyManager::GetInstance()->HandleTriggerLocation(location);
}

}  // namespace Velmora
