/*
 * Places one of several room templates behind the menus and fades from one to the next. The chosen
 * index is kept outside the component, so one that awakes later starts with the room placed last.
 */
#include "game/views/BackgroundV2.h"

#include <fmt/format.h>

#include "engine/draw/Renderer.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr float APPEAR_SECONDS = 0.5f;

struct ChosenBackground {
  int index = 0;
};

}  // namespace

void BackgroundV2::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&BackgroundV2::backgrounds>();
}

void BackgroundV2::Awake() {
  Component::Awake();
  Place(The<ChosenBackground>().index);
}

void BackgroundV2::LoadBackGround(int index) {
  const Ref<SceneObject> old = background;
  Place(index);
  // Place leaves the background as it was when the index or the template is missing. Fading then
  // would destroy the room still in use.
  if (background != old) StartTask(coAppear(old));
}

FrameTask BackgroundV2::coAppear(Ref<SceneObject> old) {
  for (const Ref<Renderer>& part : background->AllBelow<Renderer>()) {
    // Each part's own alpha is remembered as its goal, so one at 0.4 returns to 0.4 and not to
    // full.
    const float alpha = std::exchange(part->color.a, 0.f);
    FadeTo(part, alpha, APPEAR_SECONDS, Ease::Linear).OnRealTime();
  }
  co_await RealSeconds(APPEAR_SECONDS);
  Destroy(old);
}

void BackgroundV2::Place(int index) {
  if (index < 0 || std::size_t(index) >= backgrounds.size()) {
    KQLog::LogError(this, fmt::format("There is no background {}", index));
    return;
  }
  const auto found = The<TemplateLibrary>().Template("Prefabs/Transitions/Menu/" + backgrounds[index]);
  if (!found) return;
  background = Copy(found, {.parent = Object(), .position = Vector3()});
  // Stored only after the copy is made, so a failed choice isn't remembered.
  The<ChosenBackground>().index = index;
}

}  // namespace Velmora
