/*
 * Enters the components of the views in the class list and adds a maker for the help tips to the
 * cached data controllers. Both are only registrations: no view is created here.
 */
#include "engine/scene/ClassList.h"
#include "engine/world/World.h"
#include "game/views/BackgroundV2.h"
#include "game/views/HUDElementController.h"
#include "game/views/HUDItem.h"
#include "game/views/KeepAtScreenCenter.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/NetworkEventHandler.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"
#include "game/views/loading/GameTransition.h"
#include "game/views/loading/HelpTipsDataController.h"
#include "game/views/loading/LoadingBar.h"
#include "game/views/loading/MenuTransition.h"
#include "game/views/loading/ViewLoader.h"
#include "game/views/loading/ViewTransition.h"

namespace Velmora {

void InstallViews(ClassList& classes) {
  classes.Add<BackgroundV2>();
  classes.Add<BlackjackGameTransition>();
  classes.Add<ButtonHUDElementController>();
  classes.Add<CollectButtonHUDElementController>();
  classes.Add<GameTransition>();
  classes.Add<GenericHUDElementController>();
  // The base is entered beside its subclasses because it isn't abstract: it serves by itself as an
  // element without animation.
  classes.Add<HUDElementController>();
  classes.Add<HUDItem>();
  classes.Add<KeepAtScreenCenter>();
  classes.Add<LoadingBar>();
  classes.Add<MainController>();
  classes.Add<MainView>();
  classes.Add<MenuTransition>();
  classes.Add<NetworkEventHandler>();
  classes.Add<SettingsPanelHUDElementController>();
  classes.Add<StripTransition>();
  classes.Add<SubViewController>();
  classes.Add<ViewLoader>();
  classes.Add<ViewManager>();
  classes.Add<ViewTransition>();
  // The lambda is stored, not called, so the controller is made only when the makers are run. It
  // needs nothing from the start-up info, and appending leaves makers added elsewhere in place.
  The<CachedDataControllers>().make.emplace_back(
      [](const StartUpInfo&) { return MakeOwned<HelpTipsDataController>(); });
}

}  // namespace Velmora
