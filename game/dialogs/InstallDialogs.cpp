/*
 * Registers dialog classes with the class list one by one. SliderDialog, CloseDialogUtility and
 * ViewEventListenerInvoker are added here but not by AddDialogsClasses, while HyperLinkRichText is
 * added there but not here; a change to one set doesn't reach the other.
 */
#include "engine/scene/ClassList.h"
#include "game/dialogs/Alert.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/ConnectionErrorDialog.h"
#include "game/dialogs/Dialog.h"
#include "game/dialogs/DialogManager.h"
#include "game/dialogs/DialogMask.h"
#include "game/dialogs/EventComponents.h"
#include "game/dialogs/GDPRDialog.h"
#include "game/dialogs/PromptLayout.h"
#include "game/dialogs/SliderDialog.h"

namespace Velmora {

void InstallDialogs(ClassList& classes) {
  classes.Add<Alert>();
  classes.Add<AlertManager>();
  classes.Add<CloseDialogUtility>();
  classes.Add<ConnectionErrorDialog>();
  classes.Add<Dialog>();
  classes.Add<DialogManager>();
  classes.Add<DialogMask>();
  classes.Add<GDPRDialog>();
  classes.Add<PromptLayout>();
  classes.Add<SliderDialog>();
  classes.Add<ViewEventListenerInvoker>();
  classes.Add<WaitingAlert>();
}

}  // namespace Velmora
