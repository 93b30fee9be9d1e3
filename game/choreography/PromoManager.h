#pragma once
#include <string>

#include "game/choreography/EventTriggerLocation.h"
#include "game/framework/CoroutineSignal.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// Runs what hangs on a moment of play: first its popups, then its ads, and when those are over it queues the
/// presentations that respond to it.
///
///     co_await PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::PostHand);
class PromoManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<PromoManager> GetInstance() { return Manager::GetInstance<PromoManager>(); }

  /// Listeners start a task for the location that they are told; the next step waits until it has ended.
  CoroutineSignal<std::string> popups, ads;

  /// Goes on by itself, whether one waits or not. Letter case counts.
  TaskHandle TriggerLocationForEvents(std::string location);
  TaskHandle TriggerLocationForEvents(EventTriggerLocation location);

 private:
  FrameTask coTriggerLocationForEvents(std::string location);
};

}  // namespace Velmora
