/*
 * While enabled it holds an input lock and a touch limit, and takes the back key in each frame in
 * which the widget manager has input disabled.
 */
#include "game/ui/PageShade.h"

#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/ui/GuiWidgetManager.h"

namespace Velmora {

void PageShade::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PageShade::hidesDialogs>();
}

void PageShade::OnEnable() {
  Component::OnEnable();
  lock = hidesDialogs ? CountedLock(InputLock()) : PageLock();
  touchLimit = RayLimit(DEPTH_OF_DIALOGS);  // sliders heed no lock either
}

void PageShade::Update() {
  if (!GuiWidgetManager::GetInstance()->IsInputEnabled()) The<Touches>().Take(Key::Back);
}

void PageShade::OnDisable() {
  // The fields live on while the component is disabled, so both holds are ended by hand.
  lock.Release();
  touchLimit.Release();
  Component::OnDisable();
}

}  // namespace Velmora
