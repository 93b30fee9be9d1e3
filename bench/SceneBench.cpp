/*
 * Times the scene's basic operations: copying and destroying trees of objects, finding components,
 * switching an object off and on, and reading places after a move. Each benchmark makes its own
 * World before any object and builds its scene ahead of the timed loop. The two copying benchmarks
 * share the tree from NewDialog, and PressButton and Spinner give the objects something to hold
 * and to do.
 */
#include <benchmark/benchmark.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/BoxCollider.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

// Stands for a typical component with references, strings and an update. In NewDialog its target
// is the root of the tree and its picture a child of its own button, so a copied dialog holds
// references both up and down. The label is not among the described fields; Awake looks it up
// instead.
class PressButton : public Component {
 public:
  static void Describe(ClassTable& table) {
    table
        .Fields<&PressButton::target, &PressButton::message, &PressButton::argument, &PressButton::picture>();
    table.Operations<&PressButton::Press>();
  }
  void Awake() override { label = Object()->FirstBelow<RichText>(Inactive::Include); }
  void Update() override { ++steps; }
  void Press() { ++steps; }
  Ref<SceneObject> target;
  std::string message = "Answer", argument = "yes";
  Ref<Sprite> picture;
  Ref<RichText> label;
  int steps = 0;
};

// Moves its object in each update, so that a place read after a frame can't be the one read before
// it.
class Spinner : public Component {
 public:
  void Update() override {
    angle += 1;
    Object()->SetLocalPosition({angle, 2 * angle, 0});
  }
  float angle = 0;
};

/// 30 objects: a panel with a title, six buttons of three objects each, and ten rows.
Ref<SceneObject> NewDialog() {
  const Ref<SceneObject> dialog = NewObject("Dialog");
  dialog->Add<Sprite>()->sprite = "panel_night";
  NewObject("Title", dialog)->Add<RichText>()->text = "Collect your daily bonus";
  for (int i = 0; i < 6; ++i) {
    const Ref<SceneObject> button = NewObject("Button" + std::to_string(i), dialog);
    button->Add<BoxCollider>();
    button->Add<PressButton>()->target = dialog;
    const Ref<SceneObject> picture = NewObject("Picture", button), text = NewObject("Text", button);
    // The picture can be set only now, because its object is made after the button's component.
    button->Get<PressButton>()->picture = picture->Add<Sprite>();
    text->Add<RichText>();
  }
  for (int i = 0; i < 10; ++i) NewObject("Row", dialog)->Add<Sprite>();
  return dialog;
}

void CopyADialogOf30Objects(benchmark::State& state) {
  World world;
  const Ref<SceneObject> dialog = NewDialog();
  for (auto _ : state) {
    std::vector<Ref<SceneObject>> copies;
    for (int i = 0; i < 1000; ++i) copies.push_back(Copy(dialog));
    // Destroying the copies and the frame after it stay outside the measured time, so the result
    // is the cost of copying alone, with the growth of the vector in it. Without this step the
    // scene would gain 1000 dialogs with each pass.
    state.PauseTiming();
    for (const auto& copy : copies) Destroy(copy);
    world.Frame(0.016f);
    state.ResumeTiming();
  }
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(CopyADialogOf30Objects)->Unit(benchmark::kMillisecond);

void CopyAndDestroy300ObjectsInAFrame(benchmark::State& state) {
  World world;
  const Ref<SceneObject> dialog = NewDialog();
  for (auto _ : state) {
    // Ten copies of 30 objects make the 300. Here the destruction and the frame are timed too, and
    // each copy is destroyed before it has seen a frame.
    for (int i = 0; i < 10; ++i) Destroy(Copy(dialog));
    world.Frame(0.016f);
  }
}
BENCHMARK(CopyAndDestroy300ObjectsInAFrame)->Unit(benchmark::kMicrosecond);

void FindAComponentByItsType(benchmark::State& state) {
  World world;
  const Ref<SceneObject> object = NewObject("Object");
  object->Add<Sprite>();
  object->Add<RichText>();
  object->Add<PressButton>();
  for (auto _ : state) {
    // Asks for the first and the last component added, so the result doesn't rest on one position;
    // the two lookups are why the items are counted twice per pass.
    benchmark::DoNotOptimize(object->Get<Sprite>());
    benchmark::DoNotOptimize(object->Get<PressButton>());
  }
  state.SetItemsProcessed(state.iterations() * 2);
}
BENCHMARK(FindAComponentByItsType);

void SwitchAnObjectOffAndOn(benchmark::State& state) {
  World world;
  const Ref<SceneObject> object = NewObject("Object");
  object->Add<PressButton>();
  world.Frame(0.016f);
  for (auto _ : state) {
    object->SetActive(false);
    object->SetActive(true);
  }
}
BENCHMARK(SwitchAnObjectOffAndOn);

void Move5000ObjectsAndReadTheirPlaces(benchmark::State& state) {
  World world;
  std::vector<Ref<SceneObject>> objects;
  const Ref<SceneObject> top = NewObject("Top");
  for (int i = 0; i < 5000; ++i) {
    objects.push_back(NewObject("Object", top));
    objects.back()->Add<Spinner>();
    // Every other object is turned by 30 degrees and the rest by 0, so both turned and unturned
    // places are worked out.
    objects.back()->SetLocalAngles({0, 0, static_cast<float>(i % 2 * 30)});
  }
  world.Frame(0.016f);
  for (auto _ : state) {
    world.Frame(0.016f);
    float sum = 0;
    // Reads each world place after the frame has moved its object; the sum gives the reads a use,
    // so they can't be optimised away.
    for (const auto& object : objects) sum += object->World().origin.x;
    benchmark::DoNotOptimize(sum);
  }
}
BENCHMARK(Move5000ObjectsAndReadTheirPlaces)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Velmora
