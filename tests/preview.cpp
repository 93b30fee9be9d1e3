// Draws one template by itself, as the interface camera sees it; see USE.
#include <cstdio>
#include <exception>
#include <span>

#include "engine/assets/Bundle.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/ShippedContent.h"
#include "tests/support/SavePicture.h"
#include "tests/support/SourceFolder.h"

namespace Velmora {
namespace {

constexpr const char* USE =
    R"(tests/preview TEMPLATE OUT.png [--bundle NAME] [--at SECONDS] [WIDTHxHEIGHT] [PATH=TEXT ...]
  --bundle   "main", "_games/dailybonus" ...; without it the template is one of content/resources
  --at       the moment after its start; 3 unless given
  PATH=TEXT  another text for one of its labels: Body/Title="Much longer"
)";

struct Wishes {
  std::string path, file, bundle;
  float seconds = 3;
  int width = 1280, height = 720;
  std::vector<std::string> texts;
};

// The first two plain words are the template and the picture's file; a later one must read as a
// size, such as 800x600. One that doesn't, like 800x, lands in others as a third word and brings
// up USE, so a width that sscanf has already set is never used.
Wishes ReadWishes(const std::vector<std::string>& words) {
  Wishes wishes;
  std::vector<std::string> others;
  for (std::size_t i = 0; i < words.size(); ++i) {
    const std::string& word = words[i];
    const bool hasNext = i + 1 < words.size();
    if (word == "--bundle" && hasNext) {
      wishes.bundle = ToLower(words[++i]);
    } else if (word == "--at" && hasNext) {
      wishes.seconds = std::stof(words[++i]);
    } else if (word.find('=') != word.npos) {
      wishes.texts.push_back(word);
    } else if (others.size() < 2 || std::sscanf(word.c_str(), "%dx%d", &wishes.width, &wishes.height) != 2) {
      others.push_back(word);
    }
  }
  if (others.size() != 2) throw std::runtime_error(USE);
  wishes.path = others[0];
  wishes.file = others[1];
  return wishes;
}

/// None for a bundle that is built in.
std::shared_ptr<Bundle> OpenBundle(const std::string& name) {
  const std::filesystem::path file = BuildFolder() / "content/network/assetbundles" / (name + ".bundle");
  return std::filesystem::exists(file) ? Bundle::OpenFile(file) : nullptr;
}

// Splits at the first '=' only, so the new text may hold more of them: Body/Title=a=b puts a=b
// into Body/Title.
void SetText(Ref<SceneObject> shown, std::string_view change) {
  const std::size_t end = change.find('=');
  const Ref<RichText> text = shown->Find<RichText>(change.substr(0, end));
  // Without '=' the end is npos, and npos + 1 would wrap to 0 and show the whole word as the text.
  if (!text || end == change.npos) throw std::runtime_error("There is no such text: " + std::string(change));
  text->text = change.substr(end + 1);
}

void Preview(const Wishes& wishes) {
  World world;
  world.Provide<KeyValueStore>(std::make_unique<MemoryKeyValueStore>());
  world.Provide(std::make_unique<Gpu>(wishes.width, wishes.height));
  OpenShippedContent();

  TemplateLibrary& builtIn = world.The<TemplateLibrary>();
  const std::shared_ptr<Bundle> bundle = OpenBundle(wishes.bundle);
  // Declared after the bundle and the world, so it is destroyed before both.
  const auto library = bundle ? std::make_unique<TemplateLibrary>(*bundle, &builtIn) : nullptr;
  const std::string folder = wishes.bundle.empty() ? "" : "Bundles/" + wishes.bundle + "/";
  // A bundle without a file of its own is looked up among the built-in templates:
  // _games/dailybonus and Wheel become Bundles/_games/dailybonus/Wheel.
  const Ref<SceneObject> shown =
      library ? library->Template(wishes.path) : builtIn.Template(folder + wishes.path);
  if (!shown) throw std::runtime_error("There is no template \"" + folder + wishes.path + '"');

  NewObject("Managers");
  const Ref<Camera> camera = NewObject("MainCamera", NewObject("Viewport"))->Add<Camera>();
  camera->Object()->SetLocalZ(-400);
  camera->cullingMask = ~2u;  // as in the game, what is on layer 1 is hidden
  camera->clears = true;
  camera->background = Color::Hex(0x1c0c2c);
  // The changes go to a copy, so the library's template keeps its own texts, and they are made
  // before the first frame is played.
  const Ref<SceneObject> copy = Copy(shown);
  copy->SetActive(true);
  for (const std::string& text : wishes.texts) SetText(copy, text);

  while (world.clock.realTime + Clock::SLACK_SECONDS < wishes.seconds) world.Frame(1.f / FRAMES_PER_SECOND);
  // The picture is taken while the world still stands; a failure is only remembered until Close
  // has run.
  const bool isSaved = SavePicture(wishes.file);
  world.Close();
  if (!isSaved) throw std::runtime_error(wishes.file + " can't be written");
}

}  // namespace
}  // namespace Velmora

int main(int count, char** words) {
  try {
    // The first word is the program's own name. What is thrown for wrong words, a missing template
    // or a picture that can't be written ends below as one message and exit code 1.
    Velmora::Preview(Velmora::ReadWishes({words + 1, words + count}));
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
