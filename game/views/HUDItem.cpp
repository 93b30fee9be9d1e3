/*
 * Slides an object in from one position and out to another, and switches it off once it is out.
 * The shown flag turns as soon as either is asked, while the object stays active until the slide
 * out has ended.
 */
#include "game/views/HUDItem.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/config/CommonConfig.h"

namespace Velmora {
namespace {

constexpr float POSITION_INTERVAL = 0.25f;
constexpr float SLIDE_SECONDS = CommonConfig::MasterAnimationTuner(POSITION_INTERVAL);

}  // namespace

void HUDItem::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&HUDItem::showingPosition, &HUDItem::visiblePosition, &HUDItem::hidingPosition>();
}

void HUDItem::Show() {
  shown = true;
  // Moved before it is activated, so it doesn't flash up where the last slide left it.
  Object()->SetLocalPosition(showingPosition);
  Object()->SetActive(true);
  MoveTo(Object(), visiblePosition, SLIDE_SECONDS, Ease::CubicIn);
}

TaskHandle HUDItem::Hide() {
  shown = false;
  // An object that is inactive, itself or through a parent, gets no slide, and the caller an empty
  // handle.
  return Object()->IsActiveInScene() ? StartTask(coHide()) : TaskHandle();
}

FrameTask HUDItem::coHide() {
  const bool arrived = co_await MoveTo(Object(), hidingPosition, SLIDE_SECONDS, Ease::CubicOut);
  // It may have been called back on its way.
  if (arrived) Object()->SetActive(false);
}

}  // namespace Velmora
