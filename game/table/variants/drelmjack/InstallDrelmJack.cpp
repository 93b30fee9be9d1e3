/*
 * Adds the components of this table and its ball game to the class list; a new component of theirs
 * belongs here too.
 */
#include "engine/scene/ClassList.h"
#include "game/table/variants/drelmjack/BallGame.h"
#include "game/table/variants/drelmjack/DrelmJackSubView.h"

namespace Velmora {

void InstallDrelmJack(ClassList& classes) {
  classes.Add<Ball>();
  classes.Add<BallGame>();
  classes.Add<DrelmBandColorSetter>();
  classes.Add<DrelmJackBonusController>();
  classes.Add<DrelmJackSubView>();
  classes.Add<DrelmjackColorConfig>();
}

}  // namespace Velmora
