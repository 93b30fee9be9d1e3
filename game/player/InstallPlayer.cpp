#include "engine/scene/ClassList.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/TimedBonusManager.h"

namespace Velmora {

void InstallPlayer(ClassList& classes) {
  classes.Add<BlackjackGameManager>();
  classes.Add<BlackjackPlayerProgressManager>();
  classes.Add<TimedBonusManager>();
}

}  // namespace Velmora
