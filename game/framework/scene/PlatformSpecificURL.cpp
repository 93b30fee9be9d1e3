/*
 * Registers five addresses as fields that data can fill, and on `LaunchURL`, which is registered
 * as an operation, hands the browser the one that `getURL` picks.
 */
#include "game/framework/scene/PlatformSpecificURL.h"

#include "engine/device/Browser.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"

namespace Velmora {

void PlatformSpecificURL::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PlatformSpecificURL::IOSURL, &PlatformSpecificURL::googleURL, &PlatformSpecificURL::amazonURL,
               &PlatformSpecificURL::editorURL, &PlatformSpecificURL::webGLURL>();
  table.Operations<&PlatformSpecificURL::LaunchURL>();
}

void PlatformSpecificURL::LaunchURL() { The<Browser>().Open(getURL()); }

}  // namespace Velmora
