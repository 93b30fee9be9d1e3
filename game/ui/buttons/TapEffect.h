#pragma once
#include "game/framework/Manager.h"

namespace Velmora {

/// The sparkle under a finger that taps.
class TapEffect : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<TapEffect> GetInstance() { return Manager::GetInstance<TapEffect>(); }

  /// Named in the first scene; without it taps show nothing.
  Ref<SceneObject> sparkleTemplate;
  bool tapEffectEnabled = true;

  /// At the pointer, while it is enabled and at most one finger touches the screen.
  void CreateTapEffect();
  void CreateTapEffectAtPosition(Vector3 position, int layer);

 private:
  Ref<SceneObject> NewSparkle(Vector3 position);

  /// Those that are over are switched off, and used again.
  std::vector<Ref<SceneObject>> sparkles;
};

}  // namespace Velmora
