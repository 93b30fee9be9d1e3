#include "game/assets/ReadAhead.h"

#include <algorithm>

#include "engine/assets/Bundle.h"
#include "engine/assets/LoadQueue.h"
#include "engine/draw/gpu/Picture.h"
#include "engine/sound/SoundClip.h"
#include "engine/tasks/Answer.h"
#include "engine/value/json/Json.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

/// Every text in a template or data asset may be the path of something that it needs.
void AddPaths(const Json& json, std::vector<std::string>& paths) {
  if (json.Is(Json::Kind::Text) && std::find(paths.begin(), paths.end(), json.Text()) == paths.end())
    paths.emplace_back(json.Text());
  for (const Json& item : json.Items()) AddPaths(item, paths);
  for (const auto [key, value] : json.Members()) AddPaths(value, paths);
}

void AddPathsIn(std::string_view text, std::vector<std::string>& paths) {
  try {
    AddPaths(Json::Parse(text, {.relaxed = true}), paths);
  } catch (const JsonError&) {
    // Whoever builds the template tells what is wrong with it.
  }
}

/// `part` is held by every load until it is done.
void StartReading(const std::vector<std::shared_ptr<Bundle>>& bundles, std::string_view path,
                  const Answer<>::Giver& part) {
  LoadQueue& queue = The<LoadQueue>();
  const auto done = [part](const auto&) {};
  std::vector<std::string> paths{std::string(path)};
  for (std::size_t i = 0; i < paths.size(); ++i) {
    const std::string what = paths[i];
    // A file that is named with its ending would be read as each kind, whichever it is.
    if (what.find('.', what.rfind('/') + 1) != what.npos) continue;
    const auto found = std::find_if(bundles.begin(), bundles.end(),
                                    [&](const auto& bundle) { return bundle && bundle->Contains(what); });
    if (found == bundles.end()) continue;
    Bundle& bundle = **found;
    bundle.LoadLater<Texture>(queue, what, done);
    bundle.LoadLater<SpriteCollection>(queue, what, done);
    bundle.LoadLater<SoundClip>(queue, what, done);
    for (const char* ending : {".prefab", ".asset"})
      if (const std::optional<std::string> text = bundle.Text(what + ending)) AddPathsIn(*text, paths);
  }
}

}  // namespace

FrameTask coReadAhead(std::vector<std::shared_ptr<Bundle>> bundles, std::string path) {
  Answer<> allRead;  // is over when nobody holds a part of it any more
  StartReading(bundles, path, allRead.Callback());
  co_await allRead;
}

}  // namespace Velmora
