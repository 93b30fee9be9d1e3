/*
 * Turns the hub's two waiting-alert events, which answer through callbacks, into tasks that a
 * coroutine can await.
 */
#include "game/dialogs/WaitingAlerts.h"

#include "engine/tasks/Answer.h"
#include "game/dialogs/Dialog.h"
#include "game/events/EventManager.h"

namespace Velmora {

Task<bool> coShowWaitingAlert(std::string message, bool isBlocking) {
  Answer<> ready;
  // The dialog that arrives is dropped: only its arrival matters here.
  EventManager::OnShowWaitingAlert(isBlocking, message, [tell = ready.Callback()](Ref<Dialog>) { tell(); });
  co_return co_await ready;
}

FrameTask coHideWaitingAlert() {
  Answer<> gone;
  EventManager::OnHideWaitingAlert(gone.Callback());
  co_await gone;
}

}  // namespace Velmora
