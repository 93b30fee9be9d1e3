/*
 * Adds the components of the three included headers to the given class list, one entry for each
 * class.
 */
#include "engine/scene/ClassList.h"
#include "game/fx/colour/AlphaScripts.h"
#include "game/fx/colour/ColorControls.h"
#include "game/fx/colour/RenderScripts.h"

namespace Velmora {

void InstallColour(ClassList& classes) {
  classes.Add<AutoFadeIn>();
  classes.Add<AutoFadeOut>();
  classes.Add<BlinkBehavior>();
  classes.Add<FadeOut>();
  classes.Add<ForceShader>();
  classes.Add<LayerOverride>();
  classes.Add<LensFlareControl>();
  classes.Add<PingPongMaterialAlpha>();
  classes.Add<PingPongSpriteAlpha>();
  classes.Add<ReplaceMaterial>();
  classes.Add<SetRenderQueue>();
  classes.Add<SpotlightFlicker>();
  classes.Add<Sprite2DFade>();
  // Its behaviour is that of `Sprite2DSpriteColorControl`; it has an entry of its own because
  // templates use its name. A new component of these headers needs a line here too.
  classes.Add<Sprite2DSlicedSpriteColorControl>();
  classes.Add<Sprite2DSpriteColorControl>();
  classes.Add<Sprite2DTextMeshColorControl>();
  classes.Add<SpriteCycleScript>();
  classes.Add<SpriteGlow>();
}

}  // namespace Velmora
