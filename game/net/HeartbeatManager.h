#pragma once
#include "engine/tasks/Owner.h"
#include "engine/tasks/TaskHandle.h"
#include "game/net/requests/ApiController.h"

namespace Velmora {

/// Tells the server that the session is alive whenever the game has asked it for nothing in a while.
class HeartbeatManager : public Owner {
 public:
  /// Without an interval the session has no heartbeat.
  HeartbeatManager(ApiController heartbeat, int intervalSeconds);

  /// The wait begins anew.
  void Start();
  void Stop() { beat.Stop(); }
  /// Something else has shown the server that the session is alive.
  void HandleSignOfLife();

 private:
  FrameTask coBeat();

  const ApiController heartbeat;
  const int intervalSeconds;
  TaskHandle beat;
};

}  // namespace Velmora
