#pragma once
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Velmora {

class Animator;
class RichText;
class Sprite;

/// The jackpot's mark: a frame with the jackpot's value, which lies over a symbol of the reels.
class SlotsProgressiveSubsymbol : public Component {
 public:
  static void Describe(ClassTable& table);

  /// With the states "On" and "Off".
  Ref<Animator> currentAnimation;
  /// Templates; each is shown at the upper edge, and upside down at the lower.
  Ref<SceneObject> smallEffect, mediumEffect, largeEffect, winnerEffect;
  Ref<RichText> progressiveText;
  Ref<Sprite> topSprite, innerSprite;
  Ref<SceneObject> TopEffect, BottomEffect;

  /// Makes it so high.
  void initilize(int height);
  /// Stronger and higher in tone with each reel; what is no reel is a win.
  void showEffect(int reel);
  void hideEffect();

  void Update() override;

 private:
  int spriteSize = 0;
  std::vector<Ref<SceneObject>> effects;
};

}  // namespace Velmora
