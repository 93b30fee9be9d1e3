/*
 * Registers the component classes of engine and game, then gives the running World its templates,
 * fonts and icons.
 */
#include "game/ShippedContent.h"

#include "engine/EngineClasses.h"
#include "engine/assets/Bundle.h"
#include "engine/scene/ClassList.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/Fonts.h"
#include "engine/world/World.h"

namespace Velmora {

/// Calls every `Install...` below game/; written by the build.
void InstallFolders(ClassList& classes);

void OpenShippedContent() {
  AddEngineClasses(The<ClassList>());
  InstallFolders(The<ClassList>());

  Resources& resources = The<Resources>();
  World::Get().Provide(std::make_unique<TemplateLibrary>(resources));
  // Without a bundle no fonts are added here; the icons are asked for all the same.
  if (resources.bundle) The<Fonts>().Add(*resources.bundle);
  The<Fonts>().sprites = resources.Asset<SpriteCollection>("art/icons");
}

}  // namespace Velmora
