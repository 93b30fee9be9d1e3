/*
 * Puts its object back at the screen's centre on every LateUpdate.
 */
#include "game/views/KeepAtScreenCenter.h"

#include "engine/scene/ClassTable.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {

void KeepAtScreenCenter::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&KeepAtScreenCenter::SpecifyLocalZDepth, &KeepAtScreenCenter::ZDepth>();
}

void KeepAtScreenCenter::LateUpdate() {
  Object()->SetWorldPosition(ScreenUtils::ScreenCenterPosition());
  // This must come second, since setting the world position also sets the depth.
  if (SpecifyLocalZDepth) Object()->SetLocalZ(ZDepth);
}

}  // namespace Velmora
