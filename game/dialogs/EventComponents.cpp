/*
 * Links templates to the game without code of their own: one component passes the locking and
 * unlocking of the view on as scene events, the other offers the closing of the active dialog as
 * an operation.
 */
#include "game/dialogs/EventComponents.h"

#include "engine/scene/ClassTable.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void ViewEventListenerInvoker::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ViewEventListenerInvoker::lockedViewResponse,
               &ViewEventListenerInvoker::unlockedViewResponse>();
}

void ViewEventListenerInvoker::Awake() {
  Component::Awake();
  EventManager::LockView.Subscribe(*this, [this] { lockedViewResponse.Raise(); });
  EventManager::UnlockView.Subscribe(*this, [this] { unlockedViewResponse.Raise(); });
}

void CloseDialogUtility::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Operations<&CloseDialogUtility::CloseDialog>();
}

void CloseDialogUtility::CloseDialog() {
  KQLog::LogWithFilter(KQLog::LogFilter::UI, "Close Dialog Utility called.");
  // Without an argument the active dialog is meant. One tagged UserConfirm stays open.
  DialogManager::GetInstance()->DismissDialog();
}

}  // namespace Velmora
