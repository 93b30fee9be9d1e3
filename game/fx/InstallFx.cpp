#include "engine/scene/ClassList.h"
#include "game/fx/EffectsControllerScriptBase.h"
#include "game/fx/meshes/GradientController.h"
#include "game/fx/meshes/LineRenderers.h"
#include "game/fx/meshes/MeshScripts.h"
#include "game/fx/meshes/WheelWedge.h"
#include "game/fx/motion/PulseScale.h"

namespace Velmora {

void InstallFx(ClassList& classes) {
  classes.Add<CustomLineRenderer>();
  classes.Add<EffectsControllerScriptBase>();
  classes.Add<GradientController>();
  classes.Add<MeshLineRenderer>();
  classes.Add<MeshOffline>();
  classes.Add<PlaneScript>();
  classes.Add<PulseScale>();
  classes.Add<WheelWedge>();
}

}  // namespace Velmora
