#include "game/assets/AssetsClasses.h"

#include "engine/scene/ClassList.h"
#include "game/assets/AssetBundleManager.h"

namespace Velmora {

void AddAssetsClasses(ClassList& classes) { classes.Add<AssetBundleManager>(); }

}  // namespace Velmora
