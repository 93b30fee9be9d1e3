#pragma once
#include "engine/tasks/FrameTask.h"
#include "game/fx/celebrations/flights/MeterClaim.h"

namespace Velmora {

/// Its children named "xp_icon..." swing to the experience meter one behind the other, also while the game is
/// paused.
class XpIconsFly : public Component {
 public:
  static void Describe(ClassTable& table);

  // In seconds.
  float lifeTime = 4.5f, flyTime = 1.65f;
  /// Of the bursts at both ends.
  float EmitTime = 1.5f;

  /// Its object ends after `lifeTime`.
  void Fly(MeterClaim claim) { StartTask(coFly(std::move(claim))); }

 private:
  FrameTask coFly(MeterClaim claim);
  void Burst(std::string_view path, Vector3 position) const;
};

}  // namespace Velmora
