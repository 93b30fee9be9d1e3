/*
 * Adds component types for motion to the class list it is given, in the order of their names. A
 * derived class such as `SplineCurveCubic` has its own entry beside that of its base.
 */
#include "engine/scene/ClassList.h"
#include "game/fx/motion/Flythroughs.h"
#include "game/fx/motion/Followers.h"
#include "game/fx/motion/MotionScripts.h"
#include "game/fx/motion/Movers.h"
#include "game/fx/motion/ObjectSpawners.h"
#include "game/fx/motion/Spinners.h"

namespace Velmora {

void InstallMotion(ClassList& classes) {
  classes.Add<AutoRotate>();
  classes.Add<AutoSlideToZero>();
  classes.Add<CameraFacingObject>();
  classes.Add<CameraFlythroughCatmullRom>();
  classes.Add<CameraFlythroughQuadratic>();
  classes.Add<Coas>();
  classes.Add<FollowTransform>();
  // Needs its namespace, as plain `Rotation` means the value type that the other scripts turn
  // their objects with.
  classes.Add<Fx::Rotation>();
  classes.Add<ObjectControlMovementLinear>();
  classes.Add<ObjectDestroyTimer>();
  classes.Add<ObjectSpawner>();
  classes.Add<ObjectSpawnerBurst>();
  classes.Add<PingPongSize>();
  classes.Add<PopIn>();
  classes.Add<RingTest>();
  classes.Add<Rotate>();
  classes.Add<SmoothFollowProjectile>();
  classes.Add<SmoothLookAt>();
  classes.Add<SplineCurveCubic>();
  classes.Add<SplineCurveQuadratic>();
  classes.Add<StarShiningScript>();
}

}  // namespace Velmora
