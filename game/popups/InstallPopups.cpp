/*
 * Registers the popups' dialog and manager classes in the given class list.
 */
#include "engine/scene/ClassList.h"
#include "game/popups/PopupDialog.h"
#include "game/popups/PopupManager.h"

namespace Velmora {

void InstallPopups(ClassList& classes) {
  classes.Add<PopupDialog>();
  classes.Add<PopupManager>();
}

}  // namespace Velmora
