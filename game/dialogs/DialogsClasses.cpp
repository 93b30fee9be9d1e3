/*
 * Adds dialog classes to the class list in a single call, whose template arguments are the whole
 * set: a class not named there isn't registered by it.
 */
#include "game/dialogs/DialogsClasses.h"

#include "engine/scene/ClassList.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/ConnectionErrorDialog.h"
#include "game/dialogs/DialogMask.h"
#include "game/dialogs/GDPRDialog.h"
#include "game/dialogs/HyperLinkRichText.h"
#include "game/dialogs/PromptLayout.h"

namespace Velmora {

void AddDialogsClasses(ClassList& classes) {
  classes.Add<Alert, AlertManager, ConnectionErrorDialog, Dialog, DialogManager, DialogMask, GDPRDialog,
              HyperLinkRichText, PromptLayout, WaitingAlert>();
}

}  // namespace Velmora
