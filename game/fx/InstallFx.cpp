/*
 * Enters the effect components of this folder, its meshes and its motions in the class list that
 * the caller passes, one line for each class.
 */
#include "engine/scene/ClassList.h"
#include "game/fx/EffectsControllerScriptBase.h"
#include "game/fx/Playback.h"
#include "game/fx/meshes/GradientController.h"
#include "game/fx/meshes/LineRenderers.h"
#include "game/fx/meshes/MeshScripts.h"
#include "game/fx/meshes/MotionBlur.h"
#include "game/fx/meshes/WheelWedge.h"
#include "game/fx/motion/BounceScript.h"
#include "game/fx/motion/PulseScale.h"
#include "game/fx/motion/SplineCurveCatmullRom.h"
#include "game/fx/motion/Springs.h"

namespace Velmora {

// Kept in alphabetical order, which makes a missing class easy to spot. Derived classes have lines
// of their own beside their base, as `UnpausableAnimation` and `UnpausableEffect` do. The groups
// of `FxManager` are not among them: code adds those to objects by their type. A new class here
// needs its header above as well.
void InstallFx(ClassList& classes) {
  classes.Add<ActivationSwitch>();
  classes.Add<BounceScript>();
  classes.Add<CustomLineRenderer>();
  classes.Add<DelayedActivation>();
  classes.Add<EffectsControllerScriptBase>();
  classes.Add<EffectsLayering>();
  classes.Add<GradientController>();
  classes.Add<MeshLineRenderer>();
  classes.Add<MeshOffline>();
  classes.Add<MotionBlur>();
  classes.Add<PlaneScript>();
  classes.Add<PulseScale>();
  classes.Add<SplineCurveCatmullRom>();
  classes.Add<SpringToAlpha>();
  classes.Add<SpringToPosition>();
  classes.Add<SpringToRotation>();
  classes.Add<SpringToScale>();
  classes.Add<UnpausableAnimation>();
  classes.Add<UnpausableEffect>();
  classes.Add<WheelWedge>();
}

}  // namespace Velmora
