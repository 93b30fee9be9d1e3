/*
 * Registers the three text components with the class list and adds a maker for the controller that
 * fetches the remote sheet, so start-up can create it.
 */
#include "engine/scene/ClassList.h"
#include "engine/world/World.h"
#include "game/localization/DynamicTranslate.h"
#include "game/localization/LocalizationLoadController.h"

namespace Velmora {

void InstallLocalization(ClassList& classes) {
  classes.Add<DynamicTranslate>();
  classes.Add<LocalizeDynamicText>();
  classes.Add<OneTimeTranslate>();
  The<CachedDataControllers>().make.emplace_back(
      [](const StartUpInfo&) { return MakeOwned<LocalizationLoadController>(); });
}

}  // namespace Velmora
