#include "game/choreography/LaunchDialog.h"

#include "engine/scene/ClassTable.h"
#include "game/choreography/ChoreographyManager.h"

namespace Velmora {

void LaunchDialog::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&LaunchDialog::launchOnAwake, &LaunchDialog::launchOnEnable, &LaunchDialog::bundleName,
               &LaunchDialog::dialogPath>();
  table.Operations<&LaunchDialog::AddDialogToChoreographyQueue>();
}

void LaunchDialog::Awake() {
  Component::Awake();
  if (launchOnAwake) AddDialogToChoreographyQueue();
}

void LaunchDialog::OnEnable() {
  Component::OnEnable();
  if (launchOnEnable) AddDialogToChoreographyQueue();
}

void LaunchDialog::AddDialogToChoreographyQueue() {
  if (!dialogPath.empty()) ChoreographyManager::GetInstance()->AddDialogSequence(bundleName, dialogPath);
}

}  // namespace Velmora
