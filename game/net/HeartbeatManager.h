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

  void Start();
  void Stop() { beat.Stop(); }
  /// The wait begins anew; `stillAuthed` when a request has just shown that the session is alive.
  void ResetHeartbeat(bool stillAuthed);

 private:
  FrameTask coBeat();

  const ApiController heartbeat;
  const int intervalSeconds;
  TaskHandle beat;
};

}  // namespace Velmora
