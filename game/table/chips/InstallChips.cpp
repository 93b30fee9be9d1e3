/*
 * Enters the component classes for chips, counters and what is pinned over the table into the
 * class list it is given, with one Add for each class.
 */
#include "engine/scene/ClassList.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/chips/ChipBox.h"
#include "game/table/chips/ChipController.h"
#include "game/table/chips/Counters.h"
#include "game/table/chips/OverTable.h"

namespace Velmora {

void InstallChips(ClassList& classes) {
  classes.Add<AutoBetCounter>();
  classes.Add<BJChipsController>();
  classes.Add<BetAmountCounter>();
  classes.Add<BetChipStack>();
  classes.Add<ChipBox>();
  classes.Add<ChipController>();
  classes.Add<ChipShadow>();
  classes.Add<LaunchLowFundsDialog>();
  classes.Add<OverTable>();
}

}  // namespace Velmora
