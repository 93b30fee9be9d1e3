/*
 * Adds the bonus controller, its dialogs, the price plate and the playable games to the given
 * class list. CoverGame and TableBonusGame are left out: they are abstract and can't be created.
 */
#include "engine/scene/ClassList.h"
#include "game/table/bonus/BJBonusController.h"
#include "game/table/bonus/BonusGameLaunchDialog.h"
#include "game/table/bonus/CoverGames.h"
#include "game/table/bonus/MixupPickBonusSubView.h"

namespace Velmora {

void InstallTableBonus(ClassList& classes) {
  classes.Add<BJBonusController>();
  classes.Add<BJBonusGameLaunchDialog>();
  classes.Add<BetAmountAutoSize>();
  classes.Add<BonusGameLaunchDialog>();
  classes.Add<CupGame>();
  classes.Add<MixupPickBonusSubView>();
  classes.Add<TentGame>();
}

}  // namespace Velmora
