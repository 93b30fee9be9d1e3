#pragma once
#include "engine/scene/Component.h"

namespace Velmora {

class RichText;

/// A small text that asks for more and more patience, from the moment it is switched on. What the player
/// waits for may have stopped the game's time, so it goes by the real one.
class ActivityIndicator : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> activityMesh;

  /// He has been waiting since then, in real time.
  void SetStart(double realTime) { requestStartTime = realTime; }

  void OnEnable() override;
  void Update() override;

 private:
  double requestStartTime = 0;
};

}  // namespace Velmora
