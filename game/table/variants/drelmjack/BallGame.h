#pragma once
#include <vector>

#include "engine/value/Color.h"
#include "game/table/bonus/TableBonusGame.h"

namespace Velmora {

class Animator;
class Ball;

/// A ball lies on each seat, and a tap throws it at the hoop. The server has said how many score; which ones,
/// and how, is left to chance here.
class BallGame : public TableBonusGame {
 public:
  static void Describe(ClassTable& table);

  /// From the right.
  std::vector<Ref<Ball>> Balls;
  /// The middle of the rim, and all of the basket, which swings in and out.
  Ref<SceneObject> hoop, netAnchor;
  Ref<Animator> netAnimator;
  Ref<SceneObject> makeBasketEffect, dunkEffect, arm;

  FrameTask coShow() override;
  void OnSettled() override;
  std::int64_t Prize() const override { return NextWager() > 0 ? NextWager() : totalWinning; }
  static std::int64_t PrizeFor(int hits, std::int64_t price);

 private:
  enum class Shot { Swish, RimIn, Dunk, Miss };
  std::vector<Shot> ChooseShots() const;
  FrameTask coHint();
  FrameTask coShoot(int seat, Shot shot);
  FrameTask coPlayNetAnimation(int seat, float waitTime);
  FrameTask coPlayArmAnimation(int seat);
  void SpawnChips(int seat);
  FrameTask coAnimateOut();

  int hits = 0, thrown = 0, spawnCount = 0;
  std::int64_t totalWinning = 0;
  Color bandColor;
  TaskHandle hint;
};

/// It flies in arcs over the felt, from which up is -z. Its picture is the child "Upright/Ball".
class Ball : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<SceneObject> hitEffect, idleEffect, launchEffect, poofEffect, Xeffect;

  FrameTask coFadeBallIn();
  void ThrowBall();
  /// Twice, on the spot.
  FrameTask coBounce();
  /// By chance: to either side, and towards the player.
  static Vector3 GetOffsetFromAngle();
  /// To a place of the world, where it is after exactly that time.
  FrameTask coFlyTo(Vector3 destination, float seconds);
  void PlayHitRimEffect();
  /// Off the rim by way of that place, and in ever lower hops from the table.
  FrameTask coMiss(Vector3 fallOff);
  FrameTask coDropThroughNet();
  void PlayPoofEffect(Color smoke);

 private:
  Ref<SceneObject> Picture() const { return Object()->Find("Upright/Ball"); }
  void TrailRendererToggle();

  float restingDepth = 0;
};

}  // namespace Velmora
