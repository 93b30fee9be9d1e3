/*
 * Adds the two level-up dialogs and LevelUpFlow to the class list it is given.
 */
#include "engine/scene/ClassList.h"
#include "game/player/levelup/LevelUpDialogs.h"
#include "game/player/levelup/LevelUpFlow.h"

namespace Velmora {

void InstallLevelUp(ClassList& classes) {
  classes.Add<BlackjackLevelUpDialog>();
  classes.Add<BlackjackLevelUpEducationDialog>();
  classes.Add<LevelUpFlow>();
}

}  // namespace Velmora
