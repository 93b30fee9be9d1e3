#include "engine/scene/ClassList.h"
#include "engine/world/World.h"
#include "game/slots/BonusGameTransition.h"
#include "game/slots/betting/DefaultBetsByLevelDataController.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/freespins/FreeSpinDoobers.h"
#include "game/slots/reels/SlotSymbolController.h"

namespace Velmora {

void InstallSlots(ClassList& classes) {
  classes.Add<BonusGameTransition>();
  classes.Add<DooberFlyScript>();
  classes.Add<GenericBonusGameTransition>();
  classes.Add<Popsicle>();
  classes.Add<PopsicleButton>();
  classes.Add<RizazedBonusGameTransition>();
  classes.Add<RurezozuBonusGameTransition>();
  classes.Add<SlotSymbolController>();
  classes.Add<SpinButton>();

  The<CachedDataControllers>().make.emplace_back(
      [](const StartUpInfo&) { return MakeOwned<DefaultBetsByLevelDataController>(); });
}

}  // namespace Velmora
