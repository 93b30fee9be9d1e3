/*
 * Measures and switches things in a running scene through three debug components that share no
 * state. The leak check counts live assets and scene objects, waits, frees unused built-in assets
 * and counts again in one task. The frame rate label has two halves: Update gathers a rate per
 * frame, and a looping task shows the mean and resets the sums. The set switcher looks up its
 * three objects in Start, and its button operations then go through Show.
 */
#include "game/debug/DebugOverlays.h"

#include <fmt/format.h>

#include "engine/assets/Bundle.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/sound/SoundClip.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

// Counts the list itself and then everything below it: two roots, one of them with three childless
// children, give 2 + 3 = 5.
std::size_t CountObjects(const std::vector<Ref<SceneObject>>& objects) {
  std::size_t count = objects.size();
  for (const Ref<SceneObject>& object : objects) count += CountObjects(object->Children());
  return count;
}

// The sum is logged first under the label, so all counts are taken before the first line is
// written. It adds assets, objects and components together, so it serves to compare two runs
// rather than to say how much of one kind there is.
void LogCounts(Ref<Component> component, std::string_view label) {
  const std::vector<Ref<SceneObject>> roots = The<Scene>().Roots();
  const std::size_t objects = CountObjects(roots);
  std::size_t components = 0;
  for (const Ref<SceneObject>& root : roots)
    components += root->AllBelow<Component>(Inactive::Include).size();
  const std::pair<const char*, std::size_t> counts[] = {
      {"Textures", Counted<Texture>::alive},
      {"AudioClips", Counted<SoundClip>::alive},
      {"Meshes", Counted<Mesh>::alive},
      {"Materials", Counted<Material>::alive},
      {"GameObjects", objects},
      {"Components", components},
  };
  std::size_t all = 0;
  for (const auto& [kind, count] : counts) all += count;
  KQLog::Log(component, fmt::format("{}{}", label, all));
  for (const auto& [kind, count] : counts) KQLog::Log(component, fmt::format("{} {}", kind, count));
}

}  // namespace

void DetectLeaks::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Operations<&DetectLeaks::Unload>();
}

FrameTask DetectLeaks::coUnload() {
  LogCounts(this, "Startunloading Count");
  co_await GameSeconds(5);
  // Without a bundle nothing is released, but the second count is still logged.
  if (const auto& builtIn = The<Resources>().bundle) builtIn->ReleaseUnused();
  LogCounts(this, "stopunloading Count");
}

void FPSCounter::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&FPSCounter::updateColor, &FPSCounter::frequency, &FPSCounter::precision>();
}

void FPSCounter::Update() {
  const Clock& clock = World::Get().clock;
  // A frame in which game time stands still would divide by zero, so it isn't counted.
  if (clock.gameStep <= 0) return;
  // Dividing the scale by the scaled step gives the real rate: at scale 0.5 a step of 0.01 adds
  // 50.
  accum += clock.scale / clock.gameStep;
  ++frames;
}

FrameTask FPSCounter::coSample() {
  const Ref<RichText> label = Object()->GetOrAdd<RichText>();
  while (true) {
    // This is the mean of the single rates, so frames at 30 and 60 give 45. Before the first
    // counted frame it is 0.
    const double framesPerSecond = frames ? accum / frames : 0;
    // The precision can be set from outside, and fmt refuses a negative one, hence the clamp.
    label->text = fmt::format("{:.{}f} FPS", framesPerSecond, std::clamp(precision, 0, 10));
    label->color = !updateColor            ? Color::White()
                   : framesPerSecond >= 30 ? Color::Hex(0x00ff00)
                   : framesPerSecond > 10  ? Color::Hex(0xff0000)
                                           : Color::Hex(0xffff00);
    // Both go back to zero together, so that a reading covers just its own interval.
    accum = frames = 0;
    co_await GameSeconds(frequency);
  }
}

void QuickGUI::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Operations<&QuickGUI::ShowCards, &QuickGUI::ShowCharms, &QuickGUI::ShowCollectables>();
}

void QuickGUI::Start() {
  Component::Start();
  const Scene& scene = The<Scene>();
  // The charms count as shown from the beginning; they aren't switched on here, the other two are
  // switched off.
  charmsCollection = shown = scene.Find("Charms");
  cardsCollection = scene.Find("Cards");
  collectablesCollection = scene.Find("Collectables");
  SetActive(cardsCollection, false);
  SetActive(collectablesCollection, false);
}

// A missing set, or the one already shown, changes nothing. The rotations are copied before the
// switch, so the new set appears already turned.
void QuickGUI::Show(Ref<SceneObject> collection) {
  if (!collection || collection == shown) return;
  for (int quarter = 1; shown && quarter <= 4; ++quarter) {
    const auto find = [quarter](const Ref<SceneObject>& set) {
      // For the set "Cards" and quarter 2 this looks for "Cards 02 - Quarter".
      return set->FindBelow(fmt::format("{} 0{} - Quarter", set->name, quarter));
    };
    const Ref<SceneObject> from = find(shown), to = find(collection);
    // A quarter that either set lacks is passed over, and the other one keeps its rotation.
    if (from && to) to->SetLocalRotation(from->LocalRotation());
  }
  SetActive(shown, false);
  collection->SetActive(true);
  shown = collection;
}

}  // namespace Velmora
