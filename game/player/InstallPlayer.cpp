/*
 * Adds the player's managers and components to the class list it is given; a further class needs
 * its own line here.
 */
#include "engine/scene/ClassList.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/TimedBonusManager.h"
#include "game/player/VIPIcon.h"

namespace Velmora {

void InstallPlayer(ClassList& classes) {
  classes.Add<BlackjackGameManager>();
  classes.Add<PlayerProgressManager>();
  classes.Add<SetColorByLevel>();
  classes.Add<TimedBonusManager>();
  classes.Add<VIPFrame>();
  classes.Add<VIPIcon>();
}

}  // namespace Velmora
