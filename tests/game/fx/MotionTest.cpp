/*
 * Plays springs, pulses, bounces and jiggles on one object and samples its position or scale at
 * chosen moments. The fixture hangs the object below a parent, so that a test can set a flag on
 * the parent and watch it take effect below. Most checks step the world by frames or seconds and
 * compare with a tolerance, while end states are compared exactly. Two tests stop the game clock
 * to tell real-time motion from game-time motion.
 */
#include <gmock/gmock.h>

#include "engine/motion/ParticleSystem.h"
#include "game/fx/EffectsControllerScriptBase.h"
#include "game/fx/motion/PulseScale.h"
#include "game/fx/motion/Springs.h"
#include "game/fx/motion/TweenEffects.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

struct MotionTest : TestWorld {
  Ref<SceneObject> above = NewObject("Above"), object = NewObject("Moved", above);
};

TEST_F(MotionTest, ABounceOvershootsSwingsBackAndRestsAlsoInAPause) {
  world.clock.scale = 0;
  Frames();
  TweenEffects::BounceTransformRealTime(object, {}, {0, 10}, 0.3f, 0.2f, Ease::Linear, Ease::Linear,
                                        Ease::Linear);
  // The waits add up, so y is read at 0.3, 0.4 and 0.5 s. It reaches 10, swings to twice that on
  // the other side, -20, and is back at 0.
  for (const auto& [seconds, y] : {std::pair{0.3, 10}, {0.1, -20}, {0.1, 0}}) {
    Seconds(seconds);
    EXPECT_NEAR(object->LocalPosition().y, y, 0.1f);
  }
}

TEST_F(MotionTest, AJiggleWaitsAndSwingsOutFromWhereItStands) {
  object->SetLocalX(100);
  TweenEffects::JiggleTransform(object, {}, {40, 0}, 0.6f, Ease::Linear, 0.5f);
  // Read at 0.5, 1.1, 1.4, 1.6 and 1.75 s. The first swing goes out from where the object stands,
  // 100 + 40 = 140, but the later ones are measured from 0: -10, 4 and finally 0.
  for (const auto& [seconds, x] : {std::pair{0.5, 100}, {0.6, 140}, {0.3, -10}, {0.2, 4}, {0.15, 0}}) {
    Seconds(seconds);
    EXPECT_NEAR(object->LocalPosition().x, x, 0.1f);
  }
}

TEST_F(MotionTest, APulseComesBackToItsSize) {
  const auto pulse = object->Add<PulseScale>();
  pulse->pulseSpeed = 8;
  pulse->Pulse();
  Frames(8);
  EXPECT_NEAR(object->LocalScale().x, 1.2f, 0.02f);
  Frames(12);
  EXPECT_EQ(object->LocalScale(), Vector3::One());
}

TEST_F(MotionTest, ASpringOvershootsAndEndsExactlyOnItsTarget) {
  const auto spring = object->Add<SpringToScale>();
  int done = 0;
  float most = 0;
  spring->Spring({5, 5, 5}, [&] { done += 10; });
  // A second call replaces the first one's target and callback. If both callbacks ran, done would
  // be 11, not 1.
  spring->Spring({2, 2, 2}, [&] { ++done; });
  for (; spring->IsSpringing(); Frames()) most = std::max(most, object->LocalScale().x);
  EXPECT_GT(most, 2.05f);
  EXPECT_EQ(object->LocalScale(), Vector3(2, 2, 2));
  EXPECT_EQ(done, 1);
  // Springing back must not swing through zero, since a negative scale would show the object
  // mirrored.
  for (spring->ToggleOff(); spring->IsSpringing(); Frames()) EXPECT_GE(object->LocalScale().x, 0);
}

TEST_F(MotionTest, ASpringThatIsSwitchedOffKeepsItsSpeedAndTellsOfEachStartButOneStop) {
  struct Told : SpringToPosition {
    static void Describe(ClassTable& table) { SpringToPosition::Describe(table); }
    void OnSpringStart() override { told += "start "; }
    void OnSpringStop() override { told += "stop"; }
    std::string told;
  };
  const auto spring = object->Add<Told>();
  spring->ToggleOn({}, {600, 0});
  spring->ToggleOff();
  // The object was told to turn back before any frame had passed, so getting beyond 30 shows that
  // the speed given by ToggleOn was kept.
  Frames(5);
  EXPECT_GT(object->LocalPosition().x, 30);
  Seconds(11);
  EXPECT_EQ(spring->told, "start start stop");
}

TEST_F(MotionTest, InAPauseOnlyWhatHangsOnRealTimeGoesOn) {
  const auto sparks = object->Add<ParticleSystem>();
  const auto effect = object->Add<EffectsControllerScriptBase>();
  int completed = 0;
  effect->LifeTime = 0.4f;
  effect->DestroyOnCompletion = false;
  effect->OnCompleteCallback = [&] { ++completed; };
  MoveTo(object, {10, 0}, 0.4f);
  world.clock.scale = 0;
  for (const bool goesOn : {false, true}) {
    // The flag is set on the parent, yet the tween, the particles and the effect of the child must
    // follow it. The 0.6 s of each round outlasts the 0.4 s they need, so in the first round
    // nothing but the stopped clock holds them back.
    above->onRealTime = goesOn;
    Seconds(0.6);
    EXPECT_EQ(object->LocalPosition().x, goesOn ? 10 : 0);
    EXPECT_EQ(!sparks->particles.empty(), goesOn);
    EXPECT_EQ(completed, goesOn);
  }
  // The lifetime is already over, so setting the flag late must still remove the object on the
  // next frame.
  effect->DestroyOnCompletion = true;
  Frames();
  EXPECT_FALSE(object);
}

}  // namespace
}  // namespace Velmora
