/*
 * Answers where things lie on the screen and tints sprites for effects. Nothing is stored here:
 * each answer is worked out anew from the graphics device, the cameras, the view manager or the
 * scene, so it holds only for the moment of the call. Positions come back as world positions, and
 * several queries have a fallback for a missing source.
 */
#include "game/views/ScreenUtils.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"
#include "game/framework/scene/CameraManager.h"
#include "game/views/MainController.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr std::string_view SPIN_BUTTONS[] = {"spinButton(Clone)", "SpinButton(Clone)", "WheelCenter(Clone)"};
// Only x is stretched: a place 22 units right of the reels' camera lands 37 units right of the
// reels' centre, while y and z offsets carry over unchanged.
constexpr Vector3 SUBVIEW_TO_MAIN(37.0f / 22, 1, 1);

}  // namespace

float ScreenUtils::screenWidth() { return The<Gpu>().Size().x; }
float ScreenUtils::screenHeight() { return The<Gpu>().Size().y; }

float ScreenUtils::ScreenToWorldFactor() {
  const Ref<Camera> camera = CameraManager::GetInstance()->mainCamera;
  // With 20 world units across 1000 pixels this gives 0.02. Without a main camera a pixel counts
  // as one unit.
  return camera ? camera->ScreenExtents().width / screenWidth() : 1;
}

Vector3 ScreenUtils::ScreenCenterPosition() {
  // Asking for the manager would make one, and with it the backdrop.
  const Ref<ViewManager> views = Manager::GetManagersContainer()->FirstBelow<ViewManager>();
  // Zero until both the manager and its anchor exist, so callers can't tell that case from a true
  // zero position.
  return views && views->backgroundAnchor ? views->backgroundAnchor->WorldPosition() : Vector3();
}

Ref<SceneObject> ScreenUtils::GetReelsCenter() { return ViewManager::GetInstance()->dialogAnchor; }

Vector3 ScreenUtils::SubviewPositionToMainPosition(Vector3 position) {
  const Vector3 way = position - CameraManager::GetInstance()->subViewCamera->Object()->WorldPosition();
  return GetReelsCenter()->WorldPosition() + way * SUBVIEW_TO_MAIN;
}

Ref<SceneObject> ScreenUtils::GetSubview() {
  const Ref<MainController> pages = ViewManager::GetInstance()->GetMainController();
  return pages && pages->GetSubview() ? pages->GetSubview()->Object() : nullptr;
}

void ScreenUtils::SetColorRecursively(Ref<SceneObject> object, Color color) {
  if (!object) return;
  // Inactive objects are included, so a part that is hidden now has the colour when it comes up.
  // Alpha is overwritten too.
  for (const Ref<Sprite>& sprite : object->AllBelow<Sprite>(Inactive::Include)) sprite->color = color;
}

void ScreenUtils::DimObjectNonRecursively(Ref<SceneObject> object, float value) {
  if (const Ref<Sprite> sprite = object ? object->Get<Sprite>() : nullptr)
    sprite->color = {value, value, value, 1};
}

// Looks for the first name only, so it can be null where GetSpinButtonPos still finds a button.
Ref<SceneObject> ScreenUtils::GetSpinButton() { return The<Scene>().Find(SPIN_BUTTONS[0]); }

Vector3 ScreenUtils::GetSpinButtonPos() {
  // The order decides: the first name found in the scene wins.
  for (const std::string_view name : SPIN_BUTTONS) {
    if (const Ref<SceneObject> button = The<Scene>().Find(name)) return button->WorldPosition();
  }
  return {};
}

}  // namespace Velmora
