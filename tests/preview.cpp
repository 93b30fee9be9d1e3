// preview TEMPLATE OUT.png [WIDTHxHEIGHT] [PATH=TEXT ...]: draws a built-in template by itself, as the
// interface camera sees it, with other texts if wanted: Body/Title="Much longer".
#include <cstdio>
#include <exception>
#include <fstream>
#include <span>

#include "engine/assets/PictureFile.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Gpu.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/ShippedContent.h"

namespace Velmora {
namespace {

/// Long enough for what moves in to have arrived.
constexpr int FRAMES = 180;

void SetText(Ref<SceneObject> shown, std::string_view change) {
  const std::size_t end = change.find('=');
  const Ref<RichText> text = shown->Find<RichText>(change.substr(0, end));
  if (!text || end == change.npos) throw std::runtime_error("There is no such text: " + std::string(change));
  text->text = change.substr(end + 1);
}

int Preview(const char* path, const char* file, ScreenOptions screen, std::span<char*> texts) {
  World world;
  world.Provide<KeyValueStore>(std::make_unique<MemoryKeyValueStore>());
  world.Provide<Gpu>(OpenScreen(screen));
  OpenShippedContent();

  const Ref<SceneObject> shown = world.The<TemplateLibrary>().Template(path);
  if (!shown) {
    std::fprintf(stderr, "There is no template \"%s\"\n", path);
    return 1;
  }
  NewObject("Managers");
  const Ref<Camera> camera = NewObject("MainCamera", NewObject("Viewport"))->Add<Camera>();
  camera->Object()->SetLocalZ(-400);
  camera->clears = true;
  camera->background = Color::Hex(0x1c0c2c);
  const Ref<SceneObject> copy = Copy(shown);
  copy->SetActive(true);
  for (const char* text : texts) SetText(copy, text);

  Drawing& drawing = world.The<Drawing>();
  for (int i = 0; i < FRAMES; ++i) world.Frame(1 / 60.f);
  std::ofstream out(file, std::ios::binary);
  out << WritePng(drawing.TakePicture());
  return out.good() ? 0 : 1;
}

}  // namespace
}  // namespace Velmora

int main(int count, char** words) {
  Velmora::ScreenOptions screen{.title = "Preview", .offscreen = true};
  if (count < 3 || (count > 3 && std::sscanf(words[3], "%dx%d", &screen.width, &screen.height) != 2)) {
    std::fprintf(stderr, "preview TEMPLATE OUT.png [WIDTHxHEIGHT] [PATH=TEXT ...]\n");
    return 2;
  }
  try {
    return Velmora::Preview(words[1], words[2], screen, std::span(words, count).subspan(std::min(count, 4)));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
