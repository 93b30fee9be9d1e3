/*
 * Hands the classes of this folder that scenes can use to a class list, in one call.
 */
#include "engine/motion/MotionClasses.h"

#include "engine/motion/Animator.h"
#include "engine/motion/Body.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassList.h"

namespace Velmora {

void AddMotionClasses(ClassList& classes) { classes.Add<Animator, Body, ParticleSystem>(); }

}  // namespace Velmora
