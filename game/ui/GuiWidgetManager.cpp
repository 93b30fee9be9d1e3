#include "game/ui/GuiWidgetManager.h"

#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/ui/GuiWidgetBase.h"

namespace Velmora {
namespace {

/// From the end of a press to the next tap, as phones count it.
constexpr double DOUBLE_TAP_SECONDS = 0.3;

}  // namespace

void GuiWidgetManager::Describe(ClassTable& table) { Manager::Describe(table); }

void GuiWidgetManager::EnableInput(bool enable) {
  inputEnabled = enable;
  KQLog::LogWithFilter(KQLog::LogFilter::UI,
                       enable ? "SETTING INPUT TO ENABLED" : "SETTING INPUT TO DISABLED");
}

void GuiWidgetManager::Update() {
  if (!IsInputEnabled()) return;
  SortByDepth();
  bool consumed = false;
  // A copy: a press may create and destroy widgets.
  for (const Ref<GuiWidgetBase>& widget : std::vector(widgets)) {
    if (!widget) continue;
    if (consumed) {
      widget->NotBeingPressed();
    } else {
      consumed = widget->UpdateWidget();
    }
  }
}

/// Who leaves with a gesture has his finger on the screen.
void GuiWidgetManager::OnApplicationPause(bool paused) {
  if (paused) The<Touches>().Forget();
}

bool GuiWidgetManager::IsMeantFor(Ref<Component> taker, Vector2 tap) const {
  const auto& [pressed, point, endTime] = lastPress;
  const bool isSecondHalf = RealTime() - endTime < DOUBLE_TAP_SECONDS && Touches::IsSlip(tap - point);
  return !isSecondHalf || taker == pressed || (pressed && pressed->IsTouchedAt(point));
}

void GuiWidgetManager::RememberPress(Ref<GuiWidgetBase> widget, Vector2 point) {
  lastPress = {widget, point, RealTime()};
}

void GuiWidgetManager::SortByDepth() {
  std::erase_if(widgets, [](const Ref<GuiWidgetBase>& widget) { return !widget; });
  const auto isNearer = [](const Ref<GuiWidgetBase>& a, const Ref<GuiWidgetBase>& b) {
    return a->Depth() < b->Depth();
  };
  const auto begin = widgets.begin();
  // Hardly ever is one out of its place; of two at one depth the older stays first.
  for (auto next = std::is_sorted_until(begin, widgets.end(), isNearer); next != widgets.end(); ++next) {
    std::rotate(std::upper_bound(begin, next, *next, isNearer), next, next + 1);
  }
}

}  // namespace Velmora
