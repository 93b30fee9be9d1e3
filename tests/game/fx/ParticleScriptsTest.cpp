/*
 * Drives the particle scripts on a particle system that emits nothing by itself, so that what is
 * counted or measured comes from the script under test. The tests step the world, then check where
 * particles stand, how many there are, or whether emission is on. Several stop the game clock to
 * show which time a script runs on. The last one runs managed effects through their group and
 * counts the clean-ups.
 */
#include <gmock/gmock.h>

#include "game/fx/FxManager.h"
#include "game/fx/Playback.h"
#include "game/fx/celebrations/flights/ParticleFlow.h"
#include "game/fx/particles/Lightning.h"
#include "game/fx/particles/ParticleEmitControllerScript.h"
#include "game/fx/particles/ParticlePathFlow.h"
#include "game/fx/particles/ParticleScripts.h"
#include "game/fx/particles/SpriteParticles.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

struct ParticleScriptsTest : TestWorld {
  Ref<SceneObject> object = NewObject("Effect");
  Ref<ParticleSystem> system = Quiet(object);

  static Ref<ParticleSystem> Quiet(Ref<SceneObject> on) {
    const auto made = on->Add<ParticleSystem>();
    made->Stop();
    // The long lifetime keeps particles from expiring during a test, so their number is the total
    // emitted. With no speed of their own, they move only when a script moves them.
    made->startLifetime = 100, made->startSpeed = 0, made->inWorld = true;
    return made;
  }
};

TEST_F(ParticleScriptsTest, AFlowReportsItsFirstArrivalOnceAndAtTheSameTimeAtAnyFrameRate) {
  const auto flow = object->Add<ParticleFlow>();
  flow->targetPosition = {1200, 0, 400};
  std::vector<double> hits;
  double began = 0;
  flow->OnHit.Subscribe(*flow.operator->(), [&] { hits.push_back(world.clock.gameTime - began); });
  for (const int rate : {30, 120}) {
    // Switching the flow off and on arms its report again. Three particles fly in each round, but
    // one hit is expected per round, so two in all.
    flow->SetEnabled(false);
    flow->SetEnabled(true);
    began = world.clock.gameTime;
    // Two seconds of game time at either rate: 60 frames at 30 a second, 240 at 120. At long
    // frames a particle could step over the target without being caught, which the empty list
    // below rules out.
    for (int frame = 0; frame < 2 * rate; ++frame) {
      if (frame < 3) system->Emit(1);
      world.Frame(1.f / float(rate));
    }
    EXPECT_TRUE(system->particles.empty()) << "They flew past at " << rate;
  }
  EXPECT_THAT(hits, testing::ElementsAre(testing::DoubleNear(0.64, 0.05), testing::DoubleNear(0.64, 0.05)));
}

TEST_F(ParticleScriptsTest, AnEmitterPlaysBetweenItsDelayAndItsEndOnItsObjectsTime) {
  const auto emitter = object->Add<ParticleEmitControllerScript>();
  emitter->TimeDelay = 1, emitter->EmitTime = 2;
  emitter->SetEmissionRate(40);
  // With the game clock stopped, the delay of 1 s must not run down, however much real time
  // passes.
  world.clock.scale = 0;
  Seconds(2);
  EXPECT_FALSE(system->IsPlaying());
  object->Add<UnpausableEffect>();
  object->Add<UnpausableEffect>();  // a second one makes it no faster
  Seconds(2);
  // Of these 2 s the first is the delay, and the second emits 40. The next 2 s hold just one more
  // second of EmitTime, so the count stops at 80. If the second marker doubled the speed, 80 would
  // be there already.
  EXPECT_NEAR(system->particles.size(), 40, 2);
  Seconds(2);
  EXPECT_NEAR(system->particles.size(), 80, 2);
}

TEST_F(ParticleScriptsTest, AMarkerPlaysAllBelowItAtTheirOwnSpeedInAPause) {
  const Ref<ParticleSystem> below = Quiet(NewObject("Below", object));
  world.clock.scale = 0;
  // The marker sits on the parent only. AppendToChildren has to bring the system below along, and
  // both must play 2 s in 2 s, neither faster nor slower.
  object->Add<UnpausableEffect>()->AppendToChildren();
  Seconds(2);
  for (const auto& played : {system, below}) EXPECT_NEAR(played->PlaybackTime(), 2, 0.05f);
}

TEST_F(ParticleScriptsTest, ABoxGoesRoundClockwiseAndEmitsForOneLap) {
  object->Add<BoxParticles>()->Position = {1000, 0};
  // The corners lie 160 to the side and 170 up or down from Position. Each side takes 0.3 s, so a
  // lap takes 1.2 s, and the last wait ends at 1.25 s, just after emission has stopped.
  for (const Vector3 corner : {Vector3(1160, 170), {1160, -170}, {840, -170}}) {
    Seconds(0.3);
    EXPECT_LT((object->WorldPosition() - corner).Length(), 1);
    EXPECT_TRUE(system->emission);
  }
  Seconds(0.35);
  EXPECT_FALSE(system->emission);
}

TEST_F(ParticleScriptsTest, ARocketBurstsOnceWhereItEnds) {
  const auto stars = Quiet(NewObject("Stars", object));
  stars->Object()->Add<SubEmitter>()->atEnd = 7;
  // The rocket is put in by hand: 1000 a second upwards for 0.5 s ends near y 500. The remaining
  // half second would show a second burst, as there would then be 14 stars instead of 7.
  system->particles.push_back({.velocity = {0, 1000}, .remainingLifetime = 0.5f});
  Seconds(1);
  ASSERT_EQ(stars->particles.size(), 7u);
  EXPECT_NEAR(stars->particles[0].position.y, 500, 40);
}

TEST_F(ParticleScriptsTest, APathFlowFillsItsWayAndStaysWithinItsWidth) {
  // The path script is added while the object is inactive, so that the points and the width are in
  // place before it starts.
  object->SetActive(false);
  for (const float x : {0.f, 100.f, 500.f}) NewObject("Point", object)->SetLocalX(x);
  system->maxCount = 50;
  object->Add<ParticlePathFlow>()->endPathWidth = 20;
  object->SetActive(true);
  Seconds(6);
  EXPECT_GT(system->particles.size(), 45u);
  for (const Particle& particle : system->particles) {
    // The way runs from x 0 to 500, so 255 on either side of its middle leaves 5 to spare at each
    // end.
    EXPECT_NEAR(particle.position.x, 250, 255);
    EXPECT_LE(std::abs(particle.position.y), 20);
    EXPECT_GT(particle.size, 0);
  }
  // The bounds must grow with particles that the script has moved, not stay around the place of
  // emission.
  EXPECT_GT(system->LocalBounds().size.x, 350);
}

TEST_F(ParticleScriptsTest, SpriteParticlesComeAtTheirRateAndTheirRootEndsWithTheLast) {
  const Ref<SceneObject> source = NewObject("Spark");
  source->Add<GenericParticleScript>()->LifeTime = 2;
  object->Add<ParticlesRoot>();
  NewObject("Emitter", object)->Add<ParticleEmitterScript>()->particle = source;
  // Four long frames make 0.96 s. Ten particles are due by then, so a single frame has to make
  // more than one.
  for (int i = 0; i < 4; ++i) world.Frame(0.24f);
  // The emitter itself is one child, and the ten particles hang beside it below the root.
  EXPECT_EQ(object->ChildCount(), 1u + 10u);
  Seconds(2.3);
  EXPECT_FALSE(object);
}

TEST_F(ParticleScriptsTest, ABoltReachesItsTarget) {
  NewObject("ChipIcon")->SetWorldPosition({-600, 800, 300});
  object->Add<BoldMeterLightningRotateAndScale>();
  Frames();
  // The point 1440 along the bolt's own x axis has to land on the icon. The expected point has z
  // 0, so the bolt stays in its plane although the icon stands at depth 300.
  EXPECT_LT((object->ToWorld({1440, 0}) - Vector3(-600, 800)).Length(), 2);
}

TEST_F(ParticleScriptsTest, ASwitchGoesThroughItsObjectsInTurn) {
  const Ref<SceneObject> holder = NewObject("Switch"), second = NewObject("Second");
  holder->SetActive(false);
  const auto turns = holder->Add<ActivationSwitch>();
  turns->switchActivityOnThese = {object, second};
  turns->activate = false, turns->deactivate = true;
  // Equal lower and upper limits leave nothing to chance: the switches come at 1 s and 2 s, and
  // the checks at 0.5, 1.5 and 2.5 s fall between them.
  turns->minStartDelay = turns->maxStartDelay = turns->minDelayBetweenSwitch = turns->maxDelayBetweenSwitch =
      1;
  holder->SetActive(true);
  Seconds(0.5);
  for (const int off : {0, 1, 2}) {
    EXPECT_EQ(!object->IsActive() + !second->IsActive(), off);
    Seconds(1);
  }
}

struct TimedFx : Component, IManagedFx {
  float seconds = 1;
  int cleaned = 0;
  FrameTask Play() override { co_await GameSeconds(seconds); }
  FrameTask CleanUp() override {
    // Cleaning up takes a frame before it counts, so a second request can arrive while the first
    // is still under way.
    co_await NextFrame();
    ++cleaned;
  }
};

TEST_F(ParticleScriptsTest, AGroupCleansEachEffectUpOnceWhetherItEndsOrIsStopped) {
  const auto groups = FxManager::GetInstance();
  const auto brief = object->Add<TimedFx>(), lasting = object->Add<TimedFx>();
  lasting->seconds = 100;
  groups->SpawnFX(brief, "wins");
  groups->SpawnFX(lasting, "wins");
  // The brief effect has ended by now, but the lasting one keeps the group's object in the scene.
  Seconds(2);
  EXPECT_TRUE(The<Scene>().Find("Fxgroup_wins"));
  groups->StartTask(groups->StopFXGroup("wins"));
  Seconds(1);
  EXPECT_FALSE(The<Scene>().Find("Fxgroup_wins"));
  EXPECT_EQ(std::pair(brief->cleaned, lasting->cleaned), std::pair(1, 1));

  groups->SpawnFX(brief, "wins");
  groups->SpawnFX(lasting, "wins");
  // The lasting effect is removed twice in the same frame, and both are removed while still
  // playing. Each count may rise by one only, from 1 to 2.
  for (const auto& fx : {lasting, lasting, brief}) groups->StartTask(groups->RemoveFX(fx));
  Seconds(2);
  EXPECT_FALSE(The<Scene>().Find("Fxgroup_wins"));
  EXPECT_EQ(std::pair(brief->cleaned, lasting->cleaned), std::pair(2, 2));
}

}  // namespace
}  // namespace Velmora
