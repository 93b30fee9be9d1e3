/*
 * Adds the three text components to a class list in a single call.
 */
#include "game/localization/LocalizationClasses.h"

#include "engine/scene/ClassList.h"
#include "game/localization/DynamicTranslate.h"

namespace Velmora {

void AddLocalizationClasses(ClassList& classes) {
  classes.Add<DynamicTranslate, LocalizeDynamicText, OneTimeTranslate>();
}

}  // namespace Velmora
