#include "engine/scene/ClassList.h"
#include "game/settings/MainMenu.h"
#include "game/settings/SettingsButtonController.h"

namespace Velmora {

void InstallSettings(ClassList& classes) {
  classes.Add<MainMenu>();
  classes.Add<SettingsButtonController>();
}

}  // namespace Velmora
