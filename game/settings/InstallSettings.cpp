/*
 * Registers the settings' dialogs and components with the class list, in alphabetical order. The
 * classes describe their own fields and operations; this only adds them, so a new one needs its
 * line here.
 */
#include "engine/scene/ClassList.h"
#include "game/settings/BlackjackSettingsDialog.h"
#include "game/settings/HelpDialog.h"
#include "game/settings/MainMenu.h"
#include "game/settings/ResetDialogs.h"
#include "game/settings/SettingsButtonController.h"
#include "game/settings/SettingsPanelController.h"

namespace Velmora {

void InstallSettings(ClassList& classes) {
  classes.Add<AccountResetDialog>();
  classes.Add<BlackjackSettingsDialog>();
  classes.Add<ClearCacheAreYouSureDialog>();
  classes.Add<ClearCacheDialog>();
  classes.Add<HelpDialog>();
  classes.Add<MainMenu>();
  classes.Add<SettingsButtonController>();
  classes.Add<SettingsPanelController>();
  classes.Add<SupportCodeSprite2DText>();
}

}  // namespace Velmora
