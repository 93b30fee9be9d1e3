#pragma once
#include "game/events/EventManager.h"

namespace Velmora {

/// The hub's events of the slot machines.
class SlotsEventManager : public EventManager {
 public:
  /// The press starts a spin; one that stops the machine's own spinning is not told.
  HUB_EVENT(SpinButtonPressed);
  HUB_EVENT(SpinStart);
  /// Its results have been shown.
  HUB_EVENT(SpinComplete, bool /*isFreeSpin*/);
};

}  // namespace Velmora
