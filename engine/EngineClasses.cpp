/*
 * Registers the engine's component types with a ClassList in a single call. The template arguments
 * need complete types, so a new component takes both its header here and its name in the list.
 */
#include "engine/EngineClasses.h"

#include "engine/draw/Camera.h"
#include "engine/draw/meshes/MeshRenderer.h"
#include "engine/draw/meshes/Solid.h"
#include "engine/draw/meshes/Trail.h"
#include "engine/draw/sprites/AnimatedSprite.h"
#include "engine/draw/sprites/SpriteMask.h"
#include "engine/input/BoxCollider.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Body.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassList.h"
#include "engine/sound/SoundSource.h"
#include "engine/text/RichText.h"
#include "engine/video/VideoPlayer.h"

namespace Velmora {

void AddEngineClasses(ClassList& classes) {
  classes.Add<AnimatedSprite, Animator, Body, BoxCollider, Camera, CameraAnchor, MeshRenderer, ParticleSystem,
              RichText, SolidSprite, SortingGroup, SoundSource, Sprite, SpriteMask, Trail, VideoPlayer>();
}

}  // namespace Velmora
