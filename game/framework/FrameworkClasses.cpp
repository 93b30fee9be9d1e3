/*
 * Names the framework's component classes to the caller's list, in three calls on that same list.
 * They are passed as template arguments, without any object of theirs, so a class can be named
 * here only once its header is included above. Nothing is returned: the result is what the list
 * holds afterwards.
 */
#include "game/framework/FrameworkClasses.h"

#include "engine/scene/ClassList.h"
#include "game/framework/AnimationTriggerController.h"
#include "game/framework/CameraManager.h"
#include "game/framework/InterfaceComponents.h"
#include "game/framework/MaterialOverrideController.h"
#include "game/framework/MetaControllers.h"
#include "game/framework/PlatformSpecificURL.h"
#include "game/framework/ScreenFitting.h"
#include "game/framework/TabSetController.h"

namespace Velmora {

void AddFrameworkClasses(ClassList& classes) {
  classes.Add<AnimationTriggerController, CameraManager, MaterialOverrideController, MetaControllers,
              PlatformSpecificURL, TabSetController>();
  classes
      .Add<AutoScale, ParticleSizeMirrorRectT, PositionSetter, RetainScale, Sprite2DCameraNinePointAnchor>();
  classes.Add<CopyTextMesh, DestroySelf, DialogInformationElement, DialogLockableInformationElement,
              OnDestroyCallAction, SceneObject1to2Multiplexor, SceneObject2to4Multiplexor,
              SolvantaBoolDataSource>();
}

}  // namespace Velmora
