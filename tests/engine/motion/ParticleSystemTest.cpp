/*
 * Checks how a particle system sends out, moves, ends and draws its particles. The fixture starts
 * a system with 100 particles a second that live for half a second, so the expected counts follow
 * from rate times time until the first ones die. Play runs frames of 0.02 seconds, and the tests
 * then count the particles or read and write them directly in the public list. Some tests change
 * settings after SetUp has already called Play, which works because no frame has run by then.
 */
#include <gtest/gtest.h>

#include "engine/EngineClasses.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassList.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

struct ParticleSystemTest : testing::Test {
  World world;
  Scene& scene = The<Scene>();
  Ref<SceneObject> effect = NewObject("Sparks");
  Ref<ParticleSystem> sparks = effect->Add<ParticleSystem>();

  void SetUp() override {
    sparks->emissionRate = 100;
    sparks->startLifetime = 0.5f;
    sparks->Play();
  }
  // Half a frame of margin makes the count of frames independent of rounding: Play(0.1f) is five
  // frames.
  void Play(float seconds) {
    for (float played = 0; played < seconds - 0.01f; played += 0.02f) world.Frame(0.02f);
  }
  std::size_t Count() { return sparks->particles.size(); }
};

TEST_F(ParticleSystemTest, SendsOutAsManyAsItsRateSaysUntilItIsStopped) {
  Play(0.2f);
  EXPECT_NEAR(Count(), 20, 1);
  Play(1);
  // 100 a second times a life of 0.5 seconds gives a steady 50.
  EXPECT_NEAR(Count(), 50, 2);  // as many come as go
  sparks->emission = false;
  Play(0.3f);
  // After 0.3 seconds without new ones, those sent out in the last 0.2 seconds before the switch
  // are left: 20.
  EXPECT_NEAR(Count(), 20, 2);  // those on their way live on
  EXPECT_TRUE(sparks->IsPlaying());
  sparks->emission = true;
  // The limit lies below the steady 50, so the system fills up to it and stays there.
  sparks->maxCount = 25;
  Play(0.6f);
  EXPECT_EQ(Count(), 25u);
  sparks->Stop();
  Play(0.6f);
  EXPECT_EQ(Count(), 0u);
}

TEST_F(ParticleSystemTest, EndsByItselfWithoutLoop) {
  sparks->loop = false;
  sparks->duration = 0.3f;
  sparks->bursts = {{.time = 0, .count = 7}, {.time = 0.2f, .count = 5}};
  sparks->emissionRate = 0;
  Play(0.1f);
  EXPECT_EQ(Count(), 7u);
  Play(0.2f);
  EXPECT_EQ(Count(), 12u);
  // The duration of 0.3 is over, but the system counts as playing as long as particles live; the
  // later burst dies at about 0.7.
  EXPECT_TRUE(sparks->IsPlaying());
  Play(0.5f);
  EXPECT_TRUE(sparks->IsStopped() && Count() == 0);
  sparks->loop = true;  // then the bursts come again and again
  sparks->Play();
  Play(0.5f);
  // The sum holds the bursts at 0 and 0.2 and the one at 0.3 that opens the second round. The run
  // ends just at 0.5, where the first seven are still counted and the next burst of five is not.
  EXPECT_EQ(Count(), 7u + 5 + 7);
}

TEST_F(ParticleSystemTest, RunsAheadAndOnRealTime) {
  world.clock.scale = 0;
  // Simulate moves the system on by itself, whatever the clock's scale is.
  sparks->Simulate(0.3f);
  EXPECT_NEAR(Count(), 30, 1);
  Play(0.2f);
  EXPECT_NEAR(Count(), 30, 1);
  sparks->onRealTime = true;
  Play(0.1f);
  // 0.3 + 0.1 seconds is still less than a lifetime, so none has died and the counts add up to 40.
  EXPECT_NEAR(Count(), 40, 1);
}

TEST_F(ParticleSystemTest, PlaysAndStopsWithTheSystemsBelowIt) {
  const Ref<ParticleSystem> flash = NewObject("Flash", effect)->Add<ParticleSystem>();
  flash->loop = false;
  flash->duration = 0.1f;
  flash->startLifetime = 0.1f;
  flash->emissionRate = 100;
  Play(0.5f);
  // Its duration of 0.1 and the last particle's life of 0.1 are both over after 0.2 seconds.
  EXPECT_TRUE(flash->IsStopped());
  sparks->Simulate(0.1f);  // what is over below it doesn't begin again with each step
  // Play on a system that is already playing doesn't start the finished one below it again; that
  // takes a Stop first, as the next lines show.
  sparks->Play();
  EXPECT_TRUE(flash->IsStopped());
  sparks->Stop();
  sparks->Play();
  EXPECT_TRUE(flash->IsPlaying());
  sparks->Pause();
  // Both systems are counted together, so a particle born or lost in either of them during the
  // pause would show.
  const std::size_t count = flash->particles.size() + Count();
  Play(1);
  EXPECT_EQ(flash->particles.size() + Count(), count);
  sparks->Play();
  sparks->Stop();
  EXPECT_TRUE(flash->IsStopped());
}

TEST_F(ParticleSystemTest, TheSameSeedGivesTheSameParticlesEachTime) {
  // Switching the object off and on starts the system afresh. front() needs a particle to be
  // there, and 0.1 seconds at this rate bring about ten.
  const auto playAnew = [this] {
    effect->SetActive(false);
    effect->SetActive(true);
    Play(0.1f);
    return sparks->particles.front().position;
  };
  EXPECT_NE(playAnew(), playAnew());
  sparks->seed = 42;
  const Vector3 first = playAnew();
  EXPECT_EQ(playAnew(), first);
}

TEST_F(ParticleSystemTest, WhatFliesFallsByItsGravityAndSlowsDownByItsDrag) {
  sparks->emissionRate = 0;
  sparks->Emit(1);
  // The whole particle is replaced, so its path is known; a life of 10 seconds outlasts both runs.
  sparks->particles[0] = {.velocity = {100, 0}, .remainingLifetime = 10, .startLifetime = 10};
  sparks->gravity = 50;
  Play(1);
  EXPECT_NEAR(sparks->particles[0].velocity.x, 100, 0.1f);
  EXPECT_NEAR(sparks->particles[0].velocity.y, -50, 0.1f);
  // Falling for a second at 50 gives half of 50 * 1^2, which is 25 downwards.
  EXPECT_NEAR(sparks->particles[0].position.y, -25, 1);
  sparks->gravity = 0;
  sparks->drag = 1;
  Play(1);
  // Drag of 1 leaves about 1 / e of the speed after a second, some 36.8.
  EXPECT_NEAR(sparks->particles[0].velocity.x, 100 / std::numbers::e, 1);
}

TEST_F(ParticleSystemTest, ItsParticlesCanBeSteeredFromOutside) {
  sparks->emission = false;
  Play(1);
  // Emit works although emission is off; that setting holds back just the steady stream.
  sparks->Emit(3);
  sparks->particles[0].remainingLifetime = 0;
  sparks->particles[1] = {
      .position = {5, 0}, .velocity = {100, 0}, .remainingLifetime = 10, .startLifetime = 10};
  Play(0.1f);
  ASSERT_EQ(Count(), 2u);
  // The particle without life left was removed, so the former second one is now the first: 5 + 100
  // * 0.1 = 15.
  EXPECT_NEAR(sparks->particles[0].position.x, 15, 0.01f);
  // The list may also be replaced as a whole between frames; particles given nothing but a
  // position live through the next 0.1 seconds.
  sparks->particles = {{.position = {1, 1}}, {.position = {2, 2}}, {.position = {3, 3}}};
  Play(0.1f);
  EXPECT_EQ(Count(), 3u);
}

TEST_F(ParticleSystemTest, WhatFliesInTheWorldStaysBehindItsObject) {
  // Without speed the particles stay where they were born, so a change of place can come only from
  // the object. Clear keeps those of the first round out of the second.
  sparks->startSpeed = 0;
  for (const bool inWorld : {false, true}) {
    sparks->inWorld = inWorld;
    sparks->Clear();
    effect->SetLocalPosition({10, 0});
    Play(0.1f);
    effect->SetLocalPosition({500, 0});
    const Vector3 first = sparks->particles[0].position;
    // In the world, positions are world positions and stay at 10. Otherwise they are in the
    // object's space and have to go through ToWorld, which follows the object to 500.
    EXPECT_EQ((inWorld ? first : effect->ToWorld(first)).x, inWorld ? 10 : 500);
    // What is seen of them is measured in the object's own space.
    EXPECT_EQ(effect->ToWorld(sparks->LocalBounds().center).x, inWorld ? 10 : 500);
  }
}

struct OneText : AssetSource {
  std::string text;
  std::optional<std::string> Text(std::string_view) override { return text; }
  std::shared_ptr<void> Asset(const std::type_info&, std::string_view) override { return {}; }
};

TEST_F(ParticleSystemTest, IsReadFromATemplate) {
  // The class list has to know the engine's classes before a template can name ParticleSystem.
  AddEngineClasses(The<ClassList>());
  OneText file;
  file.text = R"({"ParticleSystem": {
    "startSize": {"low": 5, "high": 9}, "startLifetime": 2, "emissionRate": 0,
    "startColor": {"low": "#ff0000", "high": "#ffff00"}, "colorOverLife": ["#ffffff", "#ffffff00"],
    "bursts": [{"time": 0.01, "count": 40}]}})";
  // The library is a temporary that is gone after this statement, while the copied object stays in
  // the scene.
  const Ref<ParticleSystem> read = Copy(TemplateLibrary(file).Template("sparks"))->Get<ParticleSystem>();
  ASSERT_TRUE(read);
  Play(0.1f);
  ASSERT_EQ(read->particles.size(), 40u);
  for (const Particle& particle : read->particles) {
    EXPECT_TRUE(particle.size >= 5 && particle.size < 9 && particle.startLifetime == 2);
    // Both ends of the color range have full red and no blue, so whatever lies between them does
    // too; green is left free.
    EXPECT_TRUE(particle.color.r == 1 && particle.color.b == 0);
  }
}

TEST_F(ParticleSystemTest, IsDrawnInOneBatchFacingTheCamera) {
  // Drawing has to be there before the frames run, or there would be no draw calls to count.
  The<Drawing>();
  const auto texture = std::make_shared<Texture>();
  // 4 * 4 pixels of four bytes make the 64 bytes.
  texture->picture = {4, 4, std::vector<std::uint8_t>(64, 255)};
  texture->name = "spark";
  sparks->collection = CollectionOf(texture);
  sparks->sprite = "spark";
  const Ref<SceneObject> eye = NewObject("Camera");
  eye->SetLocalPosition({0, 0, -100});
  eye->Add<Camera>();
  Play(0.2f);
  // The number is that of the last frame alone: ten frames have run, and about 20 particles went
  // out in one call.
  EXPECT_EQ(The<Gpu>().drawCalls, 1u);
  sparks->collection = nullptr;
  sparks->OwnMaterial()->texture = texture;
  Play(0.1f);
  EXPECT_EQ(The<Gpu>().drawCalls, 1u);
  // Emission goes off as well, since new particles would otherwise be drawn in the next frames. An
  // empty system makes no draw call.
  sparks->Clear();
  sparks->emission = false;
  Play(0.1f);
  EXPECT_EQ(The<Gpu>().drawCalls, 0u);
}

}  // namespace
}  // namespace Velmora
