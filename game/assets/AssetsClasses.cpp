/*
 * Adds the scene classes for loading assets and standing in for sprites to a ClassList, in one
 * call. Another class that is to be listed with them belongs in this call too.
 */
#include "game/assets/AssetsClasses.h"

#include "engine/scene/ClassList.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/RemoteLoadManager.h"
#include "game/assets/SpritePlaceholders.h"
#include "game/assets/WWWImageGet.h"

namespace Velmora {

void AddAssetsClasses(ClassList& classes) {
  classes.Add<AssetBundleManager, NestedTemplateLoader, PlaceholderSleeper, RemoteLoadManager,
              Sprite2DBaseSpritePlaceholder, Sprite2DSlicedSpritePlaceholder,
              Sprite2DSpriteFromTexturePlaceholder, Sprite2DSpritePlaceholder, Sprite2DTextMeshPlaceholder,
              WWWImageGet>();
}

}  // namespace Velmora
