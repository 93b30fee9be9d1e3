/*
 * Enters the user interface's components and managers in the class list, one call for each class.
 */
#include "engine/scene/ClassList.h"
#include "game/ui/ActivityIndicator.h"
#include "game/ui/CardSnipe.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/InGameWebView.h"
#include "game/ui/PageShade.h"
#include "game/ui/ProgressBarController.h"
#include "game/ui/RaycastManager.h"
#include "game/ui/VideoPlayerController.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/ui/buttons/CheckboxBase.h"
#include "game/ui/buttons/OnOffButton.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/ui/buttons/SceneObjectButton.h"
#include "game/ui/buttons/TapEffect.h"
#include "game/ui/buttons/ToggleButton.h"
#include "game/ui/layout/FitToScreen.h"
#include "game/ui/layout/NinePointAnchor.h"
#include "game/ui/layout/SpriteLayouts.h"
#include "game/ui/scrolling/CardSliderPageIndicator.h"
#include "game/ui/scrolling/Carousel.h"
#include "game/ui/scrolling/MultiTouchGroup.h"
#include "game/ui/scrolling/PinchZoom.h"
#include "game/ui/scrolling/Slider.h"
#include "game/ui/scrolling/TableController.h"
#include "game/ui/text/BlinkText.h"
#include "game/ui/text/HyperLinkRichText.h"
#include "game/ui/text/InputTextfield.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/ui/text/Sprite2DCurvedTextMesh.h"
#include "game/ui/text/TextPlate.h"
#include "game/ui/text/Tooltip.h"

namespace Velmora {

// A new class needs its line here and its header above. Some headers bring several classes, as
// with TabButton, which has no header of its own name here. GuiWidgetBase has no entry: it is the
// base on which pressable widgets build, and its own HandlePress ends a press at once.
void InstallUi(ClassList& classes) {
  // Its Describe names activityMesh, without which the indicator keeps time but shows nothing.
  classes.Add<ActivityIndicator>();
  classes.Add<AutoAnchor>();
  classes.Add<BaseButton>();
  classes.Add<BlinkText>();
  classes.Add<TextPlate>();
  classes.Add<ButtonSizer>();
  classes.Add<CardSliderPageIndicator>();
  classes.Add<CardSnipe>();
  classes.Add<Carousel>();
  classes.Add<CheckboxBase>();
  classes.Add<DestroyOnDisable>();
  classes.Add<FitBoxColliderToScreen>();
  classes.Add<FitToScreen>();
  // Widgets enter themselves with this manager in their Awake and use its instance unchecked, so
  // it must exist before the first of them wakes.
  classes.Add<GuiWidgetManager>();
  classes.Add<HyperLinkRichText>();
  // Besides its fields, this one also describes an operation, SetUrl.
  classes.Add<InGameWebView>();
  classes.Add<InputTextfield>();
  classes.Add<MultiTouchGroup>();
  classes.Add<NinePointAnchor>();
  classes.Add<OnOffButton>();
  classes.Add<PageShade>();
  classes.Add<PinchZoom>();
  classes.Add<ProgressBarController>();
  // Widgets cast their rays through this one, and ask it what covers them and, without a camera of
  // their own, which camera shows them.
  classes.Add<RaycastManager>();
  classes.Add<ReactBasedOnScreenCondition>();
  classes.Add<RollUpDownRichTextField>();
  classes.Add<RollUpRichTextField>();
  classes.Add<ScaleButton>();
  classes.Add<ScalingButton>();
  classes.Add<ScalingSpriteButton>();
  classes.Add<ScalingToggleButton>();
  classes.Add<SceneObjectButton>();
  classes.Add<SceneObjectCheckbox>();
  classes.Add<Slider>();
  classes.Add<Sprite2DAnchorSafeAreaAdjustment>();
  classes.Add<Sprite2DChildFirstSortOrder>();
  classes.Add<Sprite2DCurvedTextMesh>();
  classes.Add<Sprite2DPerspectiveSortManager>();
  classes.Add<Sprite2DPerspectiveSortOrder>();
  classes.Add<Sprite2DPerspectiveSortOrderAlt>();
  classes.Add<Sprite2DRepeatingSprite>();
  classes.Add<Sprite2DSpriteInfo>();
  classes.Add<Sprite2DTexelAutoScale>();
  classes.Add<TabButton>();
  classes.Add<TabButtonGroup>();
  classes.Add<TableController>();
  classes.Add<TableRow>();
  classes.Add<TableTitleRow>();
  classes.Add<TapEffect>();
  classes.Add<ToggleButton>();
  // TutorialManager looks for this on its copied bubble and hands it to the caller.
  classes.Add<Tooltip>();
  // The shroud's tip calls Show on this without a check, so the TooltipRight template must carry
  // it.
  classes.Add<TooltipBGAutoSize>();
  classes.Add<VideoPlayerController>();
}

}  // namespace Velmora
