/*
 * Sends icons along a bent way to the chip or loyalty meter and makes the meter pulse when they
 * land. Each icon is copied at the starting object's place, moved under the meter's parent and
 * then flown by a task of its own on the manager. Several can therefore be in the air at once, and
 * none needs the starting object after its launch.
 */
#include "game/fx/celebrations/flights/ResourceFlyOffManager.h"

#include "engine/motion/Path.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/fx/celebrations/flights/MeterClaim.h"
#include "game/fx/motion/PulseScale.h"

namespace Velmora {
namespace {

constexpr float FLIGHT_SECONDS = 0.5f, SECONDS_BETWEEN = 0.05f, PULSE_SPEED = 8;
/// From the start to the point towards which the way is bent.
constexpr Vector3 CONTROL_DELTA{-600, -50, 0};

FrameTask coFly(Ref<SceneObject> icon, Ref<SceneObject> meter) {
  const Vector3 start = icon->LocalPosition();
  // The end point is read once, so an icon does not follow a meter that moves during the flight.
  const Path way = Path::Quadratic(start, start + CONTROL_DELTA, meter->LocalPosition());
  // The icon is checked again after each frame, since it may be destroyed on the way.
  for (float time = 0; icon && time < FLIGHT_SECONDS; time += World::Get().clock.gameStep) {
    icon->SetLocalPosition(way.At(time / FLIGHT_SECONDS));
    co_await NextFrame();
  }
  Destroy(icon);
  if (!meter) co_return;
  const Ref<PulseScale> pulse = meter->GetOrAdd<PulseScale>();
  pulse->pulseSpeed = PULSE_SPEED;
  pulse->Pulse();
}

}  // namespace

void ResourceFlyOffManager::CreateResourceFlyOff(Ref<SceneObject> start, ResourceFlyOffType type) {
  const bool isChip = type == ResourceFlyOffType::Chip;
  const Ref<SceneObject> meter = MeterIcon(isChip ? DooberHitTarget::Chip : DooberHitTarget::Loyalty);
  if (!meter) return KQLog::LogError("The view controller on [MainView] could not be found.");
  if (!start) return;
  const Ref<SceneObject> icon =
      Copy(The<TemplateLibrary>().Template(isChip ? "Prefabs/Widgets/ChipFlyoff"
                                                  : "Prefabs/Widgets/LoyaltyFlyoff"),
           {.position = start->WorldPosition()});
  if (!icon) return;
  // Has to come before the flight starts, which reads the local positions of icon and meter and
  // needs both under the same parent.
  icon->SetParent(meter->Parent());
  icon->SetLocalZ(-1);
  StartTask(coFly(icon, meter));
}

FrameTask ResourceFlyOffManager::ResourceFlyoffMultiples(Ref<SceneObject> start, ResourceFlyOffType type,
                                                         int count) {
  for (int i = 0; i < count; ++i) {
    CreateResourceFlyOff(start, type);
    // Waits between launches, not for landings: of 10 icons the last starts after 0.45 seconds,
    // and the task ends at about 0.5 while that one still flies.
    co_await GameSeconds(SECONDS_BETWEEN);
  }
}

}  // namespace Velmora
