/*
 * Enters the component classes of game/assets into the given class list. SpriteDataPlaceholder
 * isn't among them: its `Fill` is pure virtual, so no object of that class can be made, and the
 * classes derived from it stand for it.
 */
#include "engine/scene/ClassList.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/RemoteLoadManager.h"
#include "game/assets/SpritePlaceholders.h"
#include "game/assets/WWWImageGet.h"

namespace Velmora {

void InstallAssets(ClassList& classes) {
  classes.Add<AssetBundleManager>();
  classes.Add<NestedTemplateLoader>();
  classes.Add<PlaceholderSleeper>();
  classes.Add<RemoteLoadManager>();
  classes.Add<Sprite2DBaseSpritePlaceholder>();
  classes.Add<Sprite2DSlicedSpritePlaceholder>();
  classes.Add<Sprite2DSpriteFromTexturePlaceholder>();
  classes.Add<Sprite2DSpritePlaceholder>();
  classes.Add<Sprite2DTextMeshPlaceholder>();
  classes.Add<WWWImageGet>();
}

}  // namespace Velmora
