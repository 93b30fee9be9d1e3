#include "engine/scene/ClassList.h"
#include "game/settings/MainMenu.h"

namespace Velmora {

void InstallSettings(ClassList& classes) { classes.Add<MainMenu>(); }

}  // namespace Velmora
