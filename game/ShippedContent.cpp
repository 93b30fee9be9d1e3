#include "game/ShippedContent.h"

#include "engine/EngineClasses.h"
#include "engine/assets/Bundle.h"
#include "engine/scene/ClassList.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/Fonts.h"
#include "engine/world/World.h"
#include "game/assets/AssetsClasses.h"
#include "game/audio/AudioClasses.h"
#include "game/debug/DebugClasses.h"
#include "game/dialogs/DialogsClasses.h"
#include "game/events/EventsClasses.h"
#include "game/framework/FrameworkClasses.h"
#include "game/localization/LocalizationClasses.h"
#include "game/localization/LocalizationLoadController.h"
#include "game/net/NetClasses.h"
#include "game/platform/PlatformClasses.h"
#include "game/startup/StartupClasses.h"
#include "game/ui/UiClasses.h"
#include "game/views/ViewsClasses.h"

namespace Velmora {
namespace {

// clang-format off
constexpr auto ADD_CLASSES = {
    AddEngineClasses,
    AddAssetsClasses,
    AddAudioClasses,
    AddDebugClasses,
    AddDialogsClasses,
    AddEventsClasses,
    AddFrameworkClasses,
    AddLocalizationClasses,
    AddNetClasses,
    AddPlatformClasses,
    AddStartupClasses,
    AddUiClasses,
    AddViewsClasses,
};
// clang-format on

}  // namespace

void OpenShippedContent() {
  for (const auto add : ADD_CLASSES) add(The<ClassList>());

  Resources& resources = The<Resources>();
  World::Get().Provide(std::make_unique<TemplateLibrary>(resources));
  if (resources.bundle) The<Fonts>().Add(*resources.bundle);
  The<Fonts>().sprites = resources.Asset<SpriteCollection>("art/icons");
  The<CachedDataControllers>().make.emplace_back(
      [](const StartUpInfo&) { return MakeOwned<LocalizationLoadController>(); });
}

}  // namespace Velmora
