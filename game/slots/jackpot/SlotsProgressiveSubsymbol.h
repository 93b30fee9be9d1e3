#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Velmora {

class Animator;
class RichText;
class Sprite;

/// The jackpot's mark: a frame over a symbol of the reels, with the jackpot's value, or with what it has
/// paid.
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
  void showWin(std::int64_t sum);
  void hideEffect();

  void OnDisable() override;
  void Update() override;

 private:
  int spriteSize = 0;
  std::optional<std::int64_t> wonSum;
  std::vector<Ref<SceneObject>> effects;
};

}  // namespace Velmora
