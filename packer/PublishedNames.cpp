#include "packer/PublishedNames.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/value/json/Json.h"
#include "game/choreography/EventTriggerLocation.h"
#include "game/framework/published/PublishedWords.h"
#include "packer/Files.h"

namespace Velmora {
namespace {

using Names = std::vector<std::string>;

/// A popup at such a place comes by a notification's link, "/trigger/Link_...".
constexpr std::string_view LINKED = "Link_";

bool Has(const Names& names, std::string_view name) {
  return std::ranges::any_of(names, [&](const std::string& each) { return EqualIgnoringCase(each, name); });
}

template <class Use>
void ForEachObject(const Json& json, const Use& use) {
  if (json.Is(Json::Kind::Object)) use(json);
  for (const Json& item : json.Items()) ForEachObject(item, use);
  for (const auto [key, value] : json.Members()) ForEachObject(value, use);
}

class NameCheck {
 public:
  NameCheck(const std::filesystem::path& file, const Published& published, const Names& places)
      : file(file), published(published), places(places) {}

  void Check(const Json& object) const {
    for (const char* asset : {"AssetLoad", "AndroidVideoFile"})
      if (const Json& named = object.AnyCase(asset); named.HasValue()) CheckAsset(named);
    for (const Json& place : object.AnyCase("Locations").Items()) {
      const std::string name(place.Text());
      if (std::ranges::find(places, name) == places.end() && !name.starts_with(LINKED))
        Stop(place, fmt::format("the game has no place \"{}\"", name), name, places);
    }
  }

 private:
  void CheckAsset(const Json& named) const {
    const Json& device = named.AnyCase("Path_Android");
    const Json &path = device.HasValue() ? device : named.AnyCase("Path"), &bundle = named.AnyCase("Bundle");
    const std::string name(path.Text());
    const std::string_view type = named.AnyCase("Type").Text();
    if (EqualIgnoringCase(type, NameOf(AssetLoaderType::LiteConfig))) {
      if (!Has(published.files, name))
        Stop(path, fmt::format("there is no remote/liteconfig/content/{}", name), name, published.files);
    } else if (type.empty() || EqualIgnoringCase(type, NameOf(AssetLoaderType::AssetBundle))) {
      const auto found = published.bundles.find(ToLower(bundle.Text()));
      if (found == published.bundles.end()) {
        Names bundles;
        for (const auto& [each, assets] : published.bundles) bundles.push_back(each);
        Stop(bundle.HasValue() ? bundle : named, fmt::format("there is no bundle \"{}\"", bundle.Text()),
             std::string(bundle.Text()), bundles);
      }
      if (path.HasValue() && !Has(found->second, name))
        Stop(path, fmt::format("the bundle \"{}\" has no \"{}\"", bundle.Text(), name), name, found->second);
    }
  }

  [[noreturn]] void Stop(const Json& json, const std::string& message, const std::string& name,
                         const Names& names) const {
    throw PackError(file, json.Line(), message + DidYouMean(name, names));
  }

  const std::filesystem::path& file;
  const Published& published;
  const Names& places;
};

/// A moment of play, or what a card or a button asks for by name.
Names PlacesIn(const std::vector<Json>& files) {
  Names places;
  for (const EnumNames::Value& place : NamesOf(EventTriggerLocation()).Values()) places.push_back(place.name);
  for (const Json& json : files) {
    ForEachObject(json, [&](const Json& object) {
      for (const auto action : {DataDrivenClickType::DATADRIVEN_POPUP, DataDrivenClickType::VIDEO_AD})
        if (EqualIgnoringCase(object.AnyCase("Action").Text(), NameOf(action)))
          places.emplace_back(object.AnyCase("Path").Text());
    });
  }
  return places;
}

}  // namespace

void CheckPublishedNames(const std::vector<std::filesystem::path>& files, const Published& published) {
  std::vector<Json> all;
  for (const std::filesystem::path& file : files) all.push_back(Json::ParseOrNone(ReadWhole(file)));
  const Names places = PlacesIn(all);
  for (std::size_t i = 0; i < files.size(); ++i) {
    const NameCheck check(files[i], published, places);
    ForEachObject(all[i], [&](const Json& object) { check.Check(object); });
  }
}

}  // namespace Velmora
