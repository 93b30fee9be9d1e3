/*
 * The wait keeps the dialog's life, not the reference, and asks until that is no longer usable.
 */
#include "game/events/DialogOpener.h"

namespace Velmora {

FrameTask UntilClosed(Ref<Dialog> dialog) {
  return Until([life = dialog.Life()] { return !Lives::IsUsable(life); });
}

}  // namespace Velmora
