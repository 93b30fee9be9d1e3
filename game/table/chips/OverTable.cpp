/*
 * Links interface and table through the scene camera: one function tests the pointer against a
 * thing's box collider, and a component keeps an interface object over a place of a thing. Pin
 * sets the target, and LateUpdate then follows it each frame.
 */
#include "game/table/chips/OverTable.h"

#include "engine/input/Touches.h"
#include "engine/world/World.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {
namespace {

/// Behind the heads-up display and all dialogs.
constexpr Vector3 DEPTH{0, 0, 500};

}  // namespace

bool IsPointerOver(Ref<BlackjackSubView> table, Ref<SceneObject> object) {
  return RaycastManager::GetInstance()->Raycast3D(object->Get<BoxCollider>(),
                                                  The<Touches>().Primary().position,
                                                  table->cameraController->sceneCamera, true);
}

void OverTable::Pin(Ref<SceneObject> object, Ref<BlackjackSubView> table, Ref<SceneObject> thing,
                    Vector3 place) {
  // Pinning an object again moves the existing pin, where a second one would pull against the
  // first.
  const Ref<OverTable> pin = object->GetOrAdd<OverTable>();
  pin->table = table;
  pin->thing = thing;
  pin->place = place;
  // Placed at once, so that it needn't wait for the next late update.
  pin->LateUpdate();
}

void OverTable::LateUpdate() {
  Component::LateUpdate();
  if (!table || !thing) return;
  CameraPositionUtility::PositionUIAtPosition(table->cameraController->sceneCamera, Object(),
                                              thing->ToWorld(place), DEPTH);
}

}  // namespace Velmora
