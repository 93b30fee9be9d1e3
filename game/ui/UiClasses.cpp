/*
 * Adds the widget manager, the raycast manager and five button classes to the class list it is
 * given.
 */
#include "game/ui/UiClasses.h"

#include "engine/scene/ClassList.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/RaycastManager.h"
#include "game/ui/ScalingButton.h"

namespace Velmora {

void AddUiClasses(ClassList& classes) {
  classes.Add<BaseButton, GuiWidgetManager, RaycastManager, ScaleButton, ScalingButton, ScalingSpriteButton,
              URLButton>();
}

}  // namespace Velmora
