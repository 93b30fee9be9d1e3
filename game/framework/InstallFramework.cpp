#include "engine/scene/ClassList.h"
#include "game/framework/scene/AnimationTriggerController.h"
#include "game/framework/scene/CameraManager.h"
#include "game/framework/scene/InterfaceComponents.h"
#include "game/framework/scene/MaterialOverrideController.h"
#include "game/framework/scene/PlatformSpecificURL.h"
#include "game/framework/scene/ScreenFitting.h"
#include "game/framework/scene/TabSetController.h"

namespace Velmora {

void InstallFramework(ClassList& classes) {
  classes.Add<AnimationTriggerController>();
  classes.Add<AutoScale>();
  classes.Add<CameraManager>();
  classes.Add<CopyTextMesh>();
  classes.Add<DestroySelf>();
  classes.Add<DialogInformationElement>();
  classes.Add<DialogLockableInformationElement>();
  classes.Add<MaterialOverrideController>();
  classes.Add<OnDestroyCallAction>();
  classes.Add<ParticleSizeMirrorRectT>();
  classes.Add<PlatformSpecificURL>();
  classes.Add<PositionSetter>();
  classes.Add<RetainScale>();
  classes.Add<SceneObject1to2Multiplexor>();
  classes.Add<SceneObject2to4Multiplexor>();
  classes.Add<SolvantaBoolDataSource>();
  classes.Add<Sprite2DCameraNinePointAnchor>();
  classes.Add<TabSetController>();
}

}  // namespace Velmora
