/*
 * Looks in each frame for touches that have just begun on one of the group's colliders and sends
 * the message that belongs to it. Every collider is tested on its own against all touches, so
 * several can answer in the same frame.
 */
#include "game/ui/scrolling/MultiTouchGroup.h"

#include <fmt/format.h>

#include "engine/input/Touches.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/ui/RaycastManager.h"

namespace Velmora {

void MultiTouchGroup::Describe(ClassTable& table) { Component::Describe(table); }

void MultiTouchGroup::AddTouchObject(Ref<BoxCollider> collider, Ref<SceneObject> receiver,
                                     std::string message) {
  ObjectGroup.push_back({collider, receiver, std::move(message)});
}

void MultiTouchGroup::Update() {
  const Ref<RaycastManager> rays = RaycastManager::GetInstance();
  const auto isTapped = [&](const MultiTouchObject& object) {
    // Two fingers that land on the same collider at once still make one message.
    return std::ranges::any_of(The<Touches>().All(), [&](const Touch& touch) {
      if (touch.phase != TouchPhase::Began) return false;
      const std::optional<RayHit> hit = rays->Raycast(object.TouchCollider, touch.position);
      // A hit that something else covers at that point doesn't count.
      return hit && !rays->IsCovered(*hit, touch.position);
    });
  };
  // A copy: a receiver may change the group.
  for (const MultiTouchObject& object : std::vector(ObjectGroup)) {
    // The order matters: `Send` runs for a tapped object with a receiver, and the log below needs
    // that receiver for its path.
    if (!isTapped(object) || !object.Receiver || Send(object.Receiver, object.ReceiverMessage)) continue;
    KQLog::LogError(fmt::format("{} has no operation {}", object.Receiver->Path(), object.ReceiverMessage));
  }
}

}  // namespace Velmora
