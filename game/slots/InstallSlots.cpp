/*
 * Registers the scene classes of the slot machines with a ClassList and adds a factory for the
 * default bets to the world's CachedDataControllers. Both lists are only appended to, so what they
 * already hold stays. No object of these classes is created here.
 */
#include "engine/scene/ClassList.h"
#include "engine/world/World.h"
#include "game/slots/BonusGameTransition.h"
#include "game/slots/betting/DefaultBetsByLevelDataController.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/freespins/FreeSpinDoobers.h"
#include "game/slots/jackpot/SlotsProgressiveContainerController.h"
#include "game/slots/jackpot/SlotsProgressiveHelpDialog.h"
#include "game/slots/jackpot/SlotsProgressiveSubsymbol.h"
#include "game/slots/paytable/PaytableDialog.h"
#include "game/slots/paytable/PaytableJackpotCard.h"
#include "game/slots/paytable/PaytablePaylines.h"
#include "game/slots/reels/SlotSymbolController.h"

namespace Velmora {

void InstallSlots(ClassList& classes) {
  classes.Add<BonusGameTransition>();
  classes.Add<DooberFlyScript>();
  classes.Add<GenericBonusGameTransition>();
  classes.Add<PaytableDialog>();
  classes.Add<PaytableJackpotCard>();
  classes.Add<PaytableJackpotEntry>();
  classes.Add<PaytablePaylineDisplay>();
  classes.Add<PaytablePaylines>();
  classes.Add<PaytableSymbol>();
  classes.Add<Popsicle>();
  classes.Add<PopsicleButton>();
  classes.Add<RizazedBonusGameTransition>();
  classes.Add<RurezozuBonusGameTransition>();
  classes.Add<SlotsProgressiveContainerController>();
  classes.Add<SlotsProgressiveHelpDialog>();
  classes.Add<SlotsProgressiveSubsymbol>();
  classes.Add<SlotSymbolController>();
  classes.Add<SpinButton>();

  // The lambda is stored, not called: a controller comes into being when the factory is run, and
  // each run makes a new one. The StartUpInfo it receives is ignored.
  The<CachedDataControllers>().make.emplace_back(
      [](const StartUpInfo&) { return MakeOwned<DefaultBetsByLevelDataController>(); });
}

}  // namespace Velmora
