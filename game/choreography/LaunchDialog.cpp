/*
 * Queues a dialog with the ChoreographyManager on waking, on being enabled or through its
 * operations. Every way ends in the method that takes a state, which does nothing while
 * `dialogPath` is empty.
 */
#include "game/choreography/LaunchDialog.h"

#include "engine/scene/ClassTable.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/Dialog.h"

namespace Velmora {

void LaunchDialog::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&LaunchDialog::launchOnAwake, &LaunchDialog::launchOnEnable, &LaunchDialog::bundleName,
               &LaunchDialog::dialogPath>();
  table.Operations<&LaunchDialog::AddDialogToChoreographyQueue,
                   &LaunchDialog::AddDialogToChoreographyQueueInState>();
}

void LaunchDialog::Awake() {
  Component::Awake();
  if (launchOnAwake) AddDialogToChoreographyQueue();
}

void LaunchDialog::OnEnable() {
  Component::OnEnable();
  // Independent of `launchOnAwake`: with both set, each enabling queues the dialog in addition to
  // waking.
  if (launchOnEnable) AddDialogToChoreographyQueue();
}

void LaunchDialog::AddDialogToChoreographyQueueInState(int state) {
  if (dialogPath.empty()) return;
  // The state is captured by value, since the dialog may open long after this call.
  ChoreographyManager::GetInstance()->AddDialogSequence(
      bundleName, dialogPath, [state](Ref<Dialog> dialog) { dialog->SetDialogState(state); });
}

}  // namespace Velmora
