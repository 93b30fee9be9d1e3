/*
 * Checks that the short forms in a template's JSON turn into the right engine values: layer names,
 * an animated material number, a mesh given as a shape and a ring of particles. Each test hands
 * its JSON to Build, which registers the engine's classes, lets the library fetch the text from
 * the fixture itself and returns a copy of the finished object.
 */
#include <gmock/gmock.h>

#include "engine/EngineClasses.h"
#include "engine/draw/Camera.h"
#include "engine/draw/meshes/MeshRenderer.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/ParticleSystem.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

struct TemplateShorthandsTest : TestWorld, AssetSource {
  std::string text;
  TemplateLibrary library{*this};

  std::optional<std::string> Text(std::string_view) override { return text; }
  std::shared_ptr<void> Asset(const std::type_info&, std::string_view) override { return {}; }
  Ref<SceneObject> Build(std::string source) {
    AddEngineClasses(The<ClassList>());
    // Has to be set before Template runs, since the library gets its source from Text, which
    // returns this string for whatever name is asked.
    text = std::move(source);
    return Copy(library.Template("thing"));
  }
};

TEST_F(TemplateShorthandsTest, LayersGoByTheirNames) {
  The<LayerNames>().names[9] = "Reels";
  const auto object = Build(
      R"({"layer": "Reels", "Camera": {"cullingMask": ["Reels", 1]}, "children": [{"layer": "Wheels"}, {"layer": 32}]})");
  EXPECT_EQ(object->layer, 9);
  // Bit 9 for "Reels" and bit 1 for the plain number: 512 + 2 = 514.
  EXPECT_EQ(object->Get<Camera>()->cullingMask.bits, 514u);
  for (const auto& child : object->Children()) EXPECT_EQ(child->layer, 9) << "There is no such layer";
}

TEST_F(TemplateShorthandsTest, AMachineInItsPlaceMovesAValueOfTheMaterial) {
  const auto object = Build(R"({"Sprite": {}, "Animator": {"machine": {"states": [{"name": "Fill", "tracks": [
      {"value": "Sprite.overrides._Cutoff", "keys": [[0, 0], [2, 1, "Linear"]]}]}]}}})");
  Seconds(0.5);
  // Half a second into a straight line from 0 to 1 over two seconds: 0.5 / 2 = 0.25.
  EXPECT_NEAR(*object->Get<Sprite>()->MaterialNumber("_Cutoff"), 0.25f, 0.01f);
}

TEST_F(TemplateShorthandsTest, AMeshIsMadeOfAShape) {
  const auto chip = Build(R"({"MeshRenderer": {"mesh": {"kind": "Cylinder", "size": [168, 168, 29]}}})");
  const Bounds box = chip->Get<MeshRenderer>()->LocalBounds();
  EXPECT_LT((box.size - Vector3(168, 168, 29)).Length(), 0.01f);
  // The 29 units of depth run from z = -29 to 0, so the shape isn't centred on its origin.
  EXPECT_EQ(box.Max().z, 0);
}

TEST_F(TemplateShorthandsTest, ParticlesStartOnARingWithOneOfTheirSprites) {
  const auto ring =
      Build(R"({"ParticleSystem": {"radius": 50, "sprites": ["a", "b"]}})")->Get<ParticleSystem>();
  ring->Emit(40);
  std::set<int> pictures;
  for (const Particle& particle : ring->particles) {
    EXPECT_NEAR(particle.position.Length(), 50, 0.01f);
    pictures.insert(particle.picture);
  }
  EXPECT_THAT(pictures, testing::ElementsAre(0, 1));
}

}  // namespace
}  // namespace Velmora
