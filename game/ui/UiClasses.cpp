#include "game/ui/UiClasses.h"

#include "engine/scene/ClassList.h"
#include "game/ui/Carousel.h"
#include "game/ui/CheckboxBase.h"
#include "game/ui/FitToScreen.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/InputTextfield.h"
#include "game/ui/MultiTouchGroup.h"
#include "game/ui/NinePointAnchor.h"
#include "game/ui/OnOffButton.h"
#include "game/ui/PinchZoom.h"
#include "game/ui/ProgressBarController.h"
#include "game/ui/RaycastManager.h"
#include "game/ui/RollUpRichTextField.h"
#include "game/ui/Slider.h"
#include "game/ui/ToggleButton.h"
#include "game/ui/Tooltip.h"

namespace Velmora {

void AddUiClasses(ClassList& classes) {
  classes.Add<BaseButton, Carousel, CheckboxBase, FitBoxColliderToScreen, FitToScreen, GuiWidgetManager,
              InputTextfield, MultiTouchGroup, NinePointAnchor, OnOffButton, PinchZoom, ProgressBarController,
              RaycastManager, ReactBasedOnScreenCondition, RollUpDownRichTextField, RollUpRichTextField,
              ScaleButton, ScalingButton, ScalingSpriteButton, ScalingToggleButton, SceneObjectButton,
              SceneObjectCheckbox, Slider, TabButton, TabButtonGroup, ToggleButton, Tooltip,
              TooltipBGAutoSize, URLButton>();
}

}  // namespace Velmora
