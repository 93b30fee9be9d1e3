/*
 * Sends a heartbeat after each interval of silence, from a single task. A successful authenticated
 * request restarts that task, so the wait counts from the last sign of life; a pause of the
 * application stops it.
 */
#include "game/net/HeartbeatManager.h"

#include "game/events/EventManager.h"
#include "game/net/NetworkManager.h"
#include "game/net/operations/ServerRow.h"

namespace Velmora {

HeartbeatManager::HeartbeatManager(ApiController heartbeat, int intervalSeconds)
    : heartbeat(std::move(heartbeat)), intervalSeconds(intervalSeconds) {
  EventManager::ApplicationPaused.Subscribe(*this,
                                            [this](bool paused) { paused ? Stop() : ResetHeartbeat(false); });
}

void HeartbeatManager::Start() {
  if (!beat.IsRunning()) ResetHeartbeat(false);
}

void HeartbeatManager::ResetHeartbeat(bool stillAuthed) {
  if (stillAuthed) EventManager::OnHeartbeatSuccess();
  // Replacing the task keeps two beats from running side by side.
  ReplaceTask(beat, coBeat());
}

FrameTask HeartbeatManager::coBeat() {
  if (intervalSeconds <= 0) co_return;
  const ServerCall<> call = heartbeat.Get().With(Recovery::None).With(Handles::Everything);
  while (true) {
    co_await RealSeconds(float(intervalSeconds));
    co_await Until([] { return NetworkManager::GetInstance()->IsQueueEmpty(); });
    // A success is a sign of life like any other: this task ends there.
    const ServerAnswer<> answer = co_await call;
    // Other failures are passed over and the next interval begins; after UNAUTHORIZED only a
    // restart brings the beat back.
    if (answer.WhyNot().errorCode == UNAUTHORIZED) co_return;
  }
}

}  // namespace Velmora
