#pragma once
#include <deque>

#include "engine/scene/SceneObject.h"
#include "engine/value/Color.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class Renderer;

/// Smears a sprite or mesh: ever fainter ghosts of it stand where it was a moment ago.
class MotionBlur : public Component {
 public:
  static void Describe(ClassTable& table);

  /// `Local`: a straight streak along `localVelocity`, however it moves.
  NAMED_MEMBER_ENUM(EMotionBlurMode, World, Local);
  NAMED_MEMBER_ENUM(EFadeInType, Linear, Circular, Exponential);

  EMotionBlurMode movementMode = EMotionBlurMode::World;
  /// How many seconds they reach back, and how many they are.
  float persistenceDuration = 0.25f;
  int quality = 25;
  float opacity = 1;
  EFadeInType fadeType = EFadeInType::Circular;
  /// They drift by so many units a second, and all stand so far aside.
  Vector3 localVelocity, offset;
  /// They have the colour, and the scale, that it had then.
  bool progressiveSpriteColor = false, progressiveScale = true;

  void Awake() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  struct TransformSave {
    Vector3 position;
    Rotation rotation;
    Vector3 lossyScale;
    Color color;
    double saveTime;
  };

  void CreateGhosts();
  void UpdateTransformHistory();
  /// None for a time that it doesn't remember.
  std::optional<TransformSave> SaveAt(float secondsAgo) const;
  void Show(Ref<Renderer> ghost, const TransformSave& save, float nearness) const;

  Ref<Renderer> blurred;
  std::vector<Ref<Renderer>> ghosts;
  /// The newest first.
  std::deque<TransformSave> history;
  double now = 0;
};

}  // namespace Velmora
