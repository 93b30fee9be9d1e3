/*
 * Adds the classes of the progressive table to the list it is given: the counter, the sign it
 * arrives on, the full-screen effect, the seat and the view.
 */
#include "engine/scene/ClassList.h"
#include "game/table/variants/progressive/ProgressiveJackpotCounter.h"
#include "game/table/variants/progressive/ProgressiveJackpotEffectController.h"
#include "game/table/variants/progressive/ProgressivePlayer.h"
#include "game/table/variants/progressive/ProgressiveSubView.h"

namespace Velmora {

void InstallProgressiveTable(ClassList& classes) {
  classes.Add<ProgressiveJackpotCounter>();
  classes.Add<ProgressiveJackpotEffectController>();
  classes.Add<ProgressiveJackpotLogo>();
  classes.Add<ProgressivePlayer>();
  classes.Add<ProgressiveSubView>();
}

}  // namespace Velmora
