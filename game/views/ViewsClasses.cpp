/*
 * Hands the view classes to the given list in a single call; a class that is to be known through
 * this list needs its name added there.
 */
#include "game/views/ViewsClasses.h"

#include "engine/scene/ClassList.h"
#include "game/views/BackgroundV2.h"
#include "game/views/HUDItem.h"
#include "game/views/LoadingBar.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/MenuTransition.h"
#include "game/views/ViewLoader.h"
#include "game/views/ViewManager.h"

namespace Velmora {

void AddViewsClasses(ClassList& classes) {
  classes.Add<BackgroundV2, HUDItem, LoadingBar, MainController, MainView, MenuTransition, ViewLoader,
              ViewManager, ViewTransition>();
}

}  // namespace Velmora
