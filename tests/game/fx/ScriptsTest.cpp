/*
 * Exercises scripts that move, spawn, tint, fade and copy a sprite object, by stepping time and
 * comparing with values worked out by hand. Markers placed in the scene serve as path nodes, look
 * targets, things to follow and templates to spawn. Scripts that read their fields on being
 * enabled are added while the object is inactive, then switched on. Several tests also disable a
 * script to see that it restores what it changed.
 */
#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Body.h"
#include "game/fx/Rhythms.h"
#include "game/fx/colour/AlphaScripts.h"
#include "game/fx/colour/ColorControls.h"
#include "game/fx/colour/RenderScripts.h"
#include "game/fx/colour/Tint.h"
#include "game/fx/meshes/MotionBlur.h"
#include "game/fx/motion/BezierCurve.h"
#include "game/fx/motion/Flythroughs.h"
#include "game/fx/motion/Followers.h"
#include "game/fx/motion/MotionScripts.h"
#include "game/fx/motion/Movers.h"
#include "game/fx/motion/ObjectSpawners.h"
#include "game/fx/motion/SplineCurveCatmullRom.h"
#include "tests/support/TestWorld.h"

namespace Velmora {

namespace {

struct EffectScriptsTest : TestWorld {
  Ref<SceneObject> object = NewObject("Shown");
  Ref<Sprite> sprite = object->Add<Sprite>();

  static Ref<SceneObject> At(Vector3 position) {
    const Ref<SceneObject> marker = NewObject("Marker");
    marker->SetLocalPosition(position);
    return marker;
  }
  /// Enabled only when its fields are set, as in a template.
  template <class Script>
  Ref<Script> Add(const std::function<void(Ref<Script>)>& set) {
    object->SetActive(false);
    const Ref<Script> script = object->Add<Script>();
    set(script);
    object->SetActive(true);
    return script;
  }
  float DistanceTo(Vector3 point) const { return (object->WorldPosition() - point).Length(); }
};

TEST_F(EffectScriptsTest, ACurveHasItsEndsAndWeighsItsPoints) {
  // Uneven numbers are used on purpose here: the ends must come out exactly, without the rounding
  // that a blend of such values could leave.
  const Vector3 start{0.1f, 7, 3}, end{900.7f, -5, 1};
  EXPECT_EQ(BezierCurve::Bezier2(start, {50, 50}, end, 0), start);
  EXPECT_EQ(BezierCurve::Bezier2(start, {50, 50}, end, 1), end);
  // These are the binomial coefficients for seven. At 0.5 each point weighs its coefficient
  // divided by 2 to the 7th, or 128, so a lone point at 128 yields the coefficient itself.
  const float weights[] = {1, 7, 21, 35, 35, 21, 7, 1};
  for (int i = 0; i < 8; ++i) {
    std::array<Vector3, 8> points;
    points[i].x = 128;
    EXPECT_FLOAT_EQ(BezierCurve::Bezier8(points, 0.5f).x, weights[i]);
  }
}

TEST_F(EffectScriptsTest, ACurveIsFlownInEvenSteps) {
  sprite->StartTask(BezierCurve::BezierAnimation(object, 1, {1000, 0}, {0, 50}, {100, 400}));
  std::vector<float> steps;
  // Sampling stops short of the arrival, since a cut-off last step would pull the minimum down and
  // spoil the comparison. The longest step may be at most 1.3 times the shortest, despite the
  // strongly bent curve.
  for (int frame = 0; frame < 55; ++frame) {
    const Vector3 before = object->WorldPosition();
    Frames();
    steps.push_back(DistanceTo(before));
  }
  EXPECT_LT(std::ranges::max(steps), std::ranges::min(steps) * 1.3f);
  Seconds(0.2);
  EXPECT_LT(DistanceTo({1000, 0}), 0.01f);
}

TEST_F(EffectScriptsTest, AFlightLooksAtEachTargetForItsShare) {
  const auto path = NewObject("Path")->Add<SplineCurveCatmullRom>();
  path->StartNode = At({}), path->EndNode = At({400, 0});
  const auto look = object->Add<SmoothLookAt>();
  const auto flight = object->Add<CameraFlythroughCatmullRom>();
  const Ref<SceneObject> first = At({0, 0, 100}), second = At({400, 900});
  // The path takes 4 s and its targets weigh 1 and 3, so the first is looked at for 4 * 1/4 = 1 s
  // and the second for 3 s. The checks at 0.9 and 1.1 s stand on either side of the change.
  flight->PathModels = {{first}, {path->Object(), 4, {{1, first}, {3, second}}}};
  int done = 0;
  flight->InitiateFlythrough([&] { ++done; });
  Seconds(0.9);
  EXPECT_EQ(look->target, first);
  Seconds(0.2);
  EXPECT_EQ(look->target, second);
  Seconds(3);
  EXPECT_EQ(done, 1);
  // The flight ends at (400, 0) and the second target is at (400, 900), so the object must be
  // looking straight along y.
  EXPECT_NEAR(object->Forward().y, 1, 0.01f);
}

TEST_F(EffectScriptsTest, AFlightFromNodeToNodeIsTheSameAtAnyFrameRate) {
  const auto path = NewObject("Path")->Add<SplineCurveQuadratic>();
  // One control point shapes the section from x 0 to 100. The third node must not draw the flight
  // on, which ends at 100.
  path->nodes = {At({}), At({100, 0}), At({500, 0})}, path->controlPoints = {At({50, 0})};
  const auto flight = object->Add<CameraFlythroughQuadratic>();
  flight->Initialize(path);
  for (const int rate : {30, 120}) {
    // Starting again takes the flight back to the first node, so the second rate is measured over
    // the same way as the first.
    flight->InitiateFlythrough();
    for (int frame = 0; frame < rate; ++frame) world.Frame(1.f / float(rate));
    // A follower that closes a fixed share of its distance per frame would be further along at 120
    // frames a second than at 30.
    EXPECT_NEAR(object->WorldPosition().x, 84, 3) << rate;
    Seconds(1);
    EXPECT_EQ(object->WorldPosition().x, 100);
  }
}

TEST_F(EffectScriptsTest, ASteadySpawnerKeepsItsRateAndLeavesItsTemplatesAlone) {
  const Ref<SceneObject> seed = At({}), glitter = At({});
  seed->Add<Sprite>();
  const auto spawner = Add<ObjectSpawner>([&](auto s) {
    s->objectsToSpawn = {seed}, s->particleSystemsAttachedToObjects = {glitter};
    // One piece every 0.1 s for 1.05 s makes ten, the first at 0.1 s and the last at 1.0 s.
    s->rate = 10, s->loop = false, s->systemDuration = 1.05f, s->minLifeTime = s->maxLifeTime = 2;
    s->fadeInTime = 0.2f, s->fadeOutTime = 0.5f, s->minDirectionVelocity = s->maxDirectionVelocity = {0, 100};
  });
  // Switching off and on before any time has passed must not leave two spawning runs behind, which
  // would double the count.
  spawner->SetEnabled(false);
  spawner->SetEnabled(true);
  Seconds(1.2);
  ASSERT_EQ(object->ChildCount(), 10u);
  const Ref<SceneObject> first = object->Child(0);
  // The glitter is copied below each spawned piece, while the seed it was copied from stays
  // without children.
  EXPECT_EQ(first->ChildCount(), 1u);
  EXPECT_EQ(seed->ChildCount(), 0u);
  // At 1.2 s the first piece is 1.1 s old, and at 100 a second it has risen 110. Its fade-in is
  // over at 0.2 s and its fade-out begins at 1.5 s, so its colour is full.
  EXPECT_NEAR(first->LocalPosition().y, 110, 5);
  EXPECT_EQ(Tint::Of(first->Get<Sprite>()), Color::White());
  Seconds(0.65);
  // It is now 1.75 s old, with 0.25 s of its 0.5 s fade-out left: an alpha of one half.
  EXPECT_NEAR(Tint::Of(first->Get<Sprite>()).a, 0.5f, 0.1f);
  Seconds(2);
  EXPECT_EQ(object->ChildCount(), 0u);
}

TEST_F(EffectScriptsTest, BurstsComeAtTheirTimesWithinTheCycle) {
  Add<ObjectSpawnerBurst>([&](auto s) {
    // The lifetime of 9 s outlasts the test, so the number of children is the sum of the bursts.
    s->objectsToSpawn = {At({})}, s->minLifeTime = s->maxLifeTime = 9, s->loop = true;
    s->burstAmount01 = 5, s->burstAmount02 = 3, s->burstAmount03 = 100;
    s->burstActivationTime02 = 0.5f, s->burstActivationTime03 = 1.2f;
  });
  // The counts are read at 0.25, 0.75, 1.25 and 1.75 s: 5, then 5 + 3 = 8, and the same again in
  // the next cycle, 13 and 16. The burst of 100 is set for 1.2 s, after the cycle has ended, so it
  // must not come.
  for (const std::size_t count : {5, 8, 13, 16}) {
    Seconds(0.25);
    EXPECT_EQ(object->ChildCount(), count);
    Seconds(0.25);
  }
}

TEST_F(EffectScriptsTest, AMoverGoesItsWayAndIsPutBack) {
  object->SetLocalX(10);
  const auto mover = Add<ObjectControlMovementLinear>([](auto m) {
    m->startDelay = 0.5f, m->targetLocation1 = {110, 0}, m->timeBetweenMovement1 = 1,
    m->targetLocation2 = {110, 100};
  });
  // At 1 s the mover is halfway through its first way, 10 + 50 = 60. It arrives at 1.5 s and rests
  // for a second, so at 2 s it still stands at 110. At 3 s it is halfway up the second way.
  for (const auto& [seconds, place] : {std::pair{1.0, Vector3(60, 0)}, {1.0, {110, 0}}, {1.0, {110, 50}}}) {
    Seconds(seconds);
    EXPECT_LT(DistanceTo(place), 4);
  }
  mover->SetEnabled(false);
  Seconds(1);
  // Disabling returns the object to x 10, where it stood before the mover started, and not to the
  // origin.
  EXPECT_EQ(DistanceTo({10, 0}), 0);
}

TEST_F(EffectScriptsTest, APushedWandererStandsBacksUpAndGoesOn) {
  // Without rotation the wanderer keeps to the y axis, so y alone tells how far it has gone.
  const auto wanderer = Add<Coas>([](auto c) { c->minRotation = c->maxRotation = {}; });
  Seconds(1);
  wanderer->PushDirection();
  // It walks 10 a second and is at 10 when pushed. It stands there for a second, backs up to 5 in
  // half a second, then walks on to 15.
  for (const auto& [seconds, y] : {std::pair{1.0, 10}, {0.5, 5}, {1.0, 15}}) {
    Seconds(seconds);
    EXPECT_NEAR(object->WorldPosition().y, y, 0.6f);
  }
}

TEST_F(EffectScriptsTest, AFollowingCameraSettlesBesideItsTarget) {
  const auto follower = object->Add<SmoothFollowProjectile>();
  follower->RegisterObjectToFollow(At({20, 10}));
  Seconds(3);
  // The camera comes to rest at an offset of (1, 1, -10) from its target at (20, 10), and only
  // then counts as idle.
  EXPECT_LT(DistanceTo({21, 11, -10}), 0.01f);
  EXPECT_EQ(follower->currentState, SmoothFollowProjectile::CameraFollowState::Idle);
}

TEST_F(EffectScriptsTest, WhatPopsInOvershootsAndSettles) {
  // The script has to remember a size other than one: it overshoots to about 1.2 times 2, then
  // settles on exactly 2.
  object->SetLocalScale(2);
  object->Add<PopIn>();
  EXPECT_EQ(object->LocalScale().x, 0) << "or it is seen at its full size first";
  Frames(21);
  EXPECT_NEAR(object->LocalScale().x, 2.4f, 0.2f);
  Seconds(0.2);
  EXPECT_EQ(object->LocalScale().x, 2);
}

TEST_F(EffectScriptsTest, ACycleComesStaysGoesAndHides) {
  const ShineCycle cycle{1, 2, 1};
  // Coming takes 1 s, staying 2 s and going 1 s. At 4.5 s it is hidden, and at 5.5 s it is half
  // back, so the next cycle begins at 5 s.
  for (const auto& [time, part] : {std::pair{0.5f, 0.5f}, {2, 1}, {3.5f, 0.5f}, {4.5f, 0}, {5.5f, 0.5f}}) {
    EXPECT_FLOAT_EQ(cycle.At(time), part) << time;
  }
  // With no time to come in, the part must be full at once, where a plain division of 0 by 0 would
  // give no number.
  EXPECT_EQ((ShineCycle{0, 1, 1}.At(0)), 1);
}

TEST_F(EffectScriptsTest, ATintPausesWithTheGameAndIsTakenBack) {
  const auto control = Add<Sprite2DSpriteColorControl>([&](auto c) {
    c->imageToAnimate = object, c->targetColor1 = Color::Black(), c->targetColor2 = Color::Hex(0xff0000);
    c->startDelay = 0.5f, c->timeBetweenAnims = 2, c->ignorePause = true;
  });
  world.clock.scale = 0;
  // The delay of 0.5 s and half of the first tint pass although the game is paused.
  Seconds(1);
  EXPECT_NEAR(sprite->color.r, 0.5f, 0.05f);
  // The tint reaches black, but the 2 s wait before the next one runs on game time, so it stays
  // black for as long as the pause lasts. Once the clock runs, 2.5 s cover the wait and half of
  // the way to red.
  Seconds(5);
  EXPECT_EQ(sprite->color, Color::Black());
  world.clock.scale = 1;
  Seconds(2.5);
  EXPECT_NEAR(sprite->color.r, 0.5f, 0.05f);
  control->SetEnabled(false);
  Seconds(1);
  EXPECT_EQ(sprite->color, Color::White());
}

TEST_F(EffectScriptsTest, AFadeTakesAllBelowItAndTheLastOneCounts) {
  const Ref<Sprite> below = NewObject("Below", object)->Add<Sprite>();
  const auto fade = object->Add<Sprite2DFade>();
  Frames();
  fade->FadeInTo1(2);
  Seconds(0.5);
  EXPECT_NEAR(below->color.a, 0.25f, 0.02f);
  fade->FadeOutTo0(0.5f);
  // The wait outlasts the 1.5 s that the first fade had left. Had it gone on beside the second, it
  // would have brought the alpha back to 1.
  Seconds(3);
  EXPECT_EQ(below->color.a, 0);
  EXPECT_EQ(sprite->color.a, 0);
}

TEST_F(EffectScriptsTest, AFadeThatHasBegunGoesOnInAPause) {
  sprite->color.a = 0;
  Add<AutoFadeIn>([](auto fade) { fade->Delay = 0.5f; });
  // The delay is over before the clock stops, so the fade itself has begun and must finish without
  // game time.
  Seconds(0.6);
  world.clock.scale = 0;
  Seconds(1);
  EXPECT_EQ(sprite->color.a, 1);
}

TEST_F(EffectScriptsTest, ASinglePingPongEndsAtItsLowest) {
  Add<PingPongSpriteAlpha>([](auto p) { p->loop = false, p->minAlpha = 0.2f; });
  Seconds(1);
  EXPECT_NEAR(sprite->color.a, 1, 0.02f);
  // One swing up and one down take 2 s. Without the loop it then rests exactly on minAlpha, not
  // near it.
  Seconds(1.5);
  EXPECT_EQ(sprite->color.a, 0.2f);
}

TEST_F(EffectScriptsTest, GhostsStandAlongTheWayAndFade) {
  const auto blur = Add<MotionBlur>([](auto b) { b->fadeType = MotionBlur::EFadeInType::Linear; });
  const auto body = object->Add<Body>();
  body->velocity = {100, 0}, body->useGravity = false;
  Seconds(1);
  ASSERT_EQ(object->ChildCount(), 25u);
  for (const int k : {0, 10, 24}) {
    // Ghost k trails k units behind along the way moved, and its alpha falls by 1/25 per ghost:
    // 0.6 for k 10, 0.04 for k 24. Ghost 0 stands on the object itself with full alpha.
    EXPECT_NEAR(object->Child(k)->LocalPosition().x, -k, 0.01f);
    EXPECT_NEAR(object->Child(k)->Get<Sprite>()->color.a, 1 - k / 25.f, 0.001f);
  }
  // The number of ghosts can change while the blur runs, and the surplus ones must go.
  blur->quality = 10;
  Frames(2);
  EXPECT_EQ(object->ChildCount(), 10u);
  blur->SetEnabled(false);
  // Disabling hides the ghosts but leaves them as children, so they have to be looked up below the
  // object.
  EXPECT_FALSE(object->Child(3)->Get<Sprite>()->IsEnabled());
}

}  // namespace

}  // namespace Velmora
