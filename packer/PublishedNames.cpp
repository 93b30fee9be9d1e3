/*
 * Checks that what one file names exists in another file, among the published bundles or in the
 * game's own lists. `CheckPublishedNames` parses all files, and `NamesIn` gathers their places,
 * rooms and click destinations into one `KnownNames`. Only then does a `NameCheck` for each file
 * get every JSON object at any depth, in two passes, and throw a `PackError` at the first unknown
 * name. The gathering must be over before any check, since a click may lead to a popup in a later
 * file.
 */
#include "packer/PublishedNames.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "engine/value/json/Json.h"
#include "game/choreography/EventTriggerLocation.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/published/PublishedWords.h"
#include "game/framework/published/RoomBundles.h"
#include "packer/Files.h"
#include "packer/Photo.h"

namespace Velmora {
namespace {

using Names = std::vector<std::string>;

/// A popup at such a place comes by a notification's link, "/trigger/Link_...".
constexpr std::string_view LINKED = "Link_";
/// So many names can be told, where none is like the one that is wrong.
constexpr std::size_t MOST_TOLD = 20;

bool Has(const Names& names, std::string_view name) {
  return std::ranges::any_of(names, [&](const std::string& each) { return EqualIgnoringCase(each, name); });
}

// Goes depth first and hands over an object before what it contains, so a slip in the outer one is
// told first.
template <class Use>
void ForEachObject(const Json& json, const Use& use) {
  if (json.Is(Json::Kind::Object)) use(json);
  for (const Json& item : json.Items()) ForEachObject(item, use);
  for (const auto [key, value] : json.Members()) ForEachObject(value, use);
}

// The one for Android wins: `Path` "a" with `Path_Android` "b" gives "b".
const Json& PathOf(const Json& object) {
  const Json& device = object.AnyCase("Path_Android");
  return device.HasValue() ? device : object.AnyCase("Path");
}

template <class Map>
Names KeysOf(const Map& map) {
  Names keys;
  for (const auto& [key, value] : map) keys.push_back(key);
  return keys;
}

// Compares exactly, so "Poker" and "poker" both stay.
void AddOnce(Names& names, std::string name) {
  if (std::ranges::count(names, name) == 0) names.push_back(std::move(name));
}

/// What these files make known to each other.
struct KnownNames {
  /// Moments of play, and what a card or a button asks for by name.
  Names places;
  /// The games of each room, all in small letters.
  std::map<std::string, Names> rooms;
  /// Where clicks can lead, by their action. Others lead to no name, or to one that only the server knows.
  std::map<DataDrivenClickType, Names> destinations;
};

void AddLocations(const Json& experiences, Names& names) {
  ForEachObject(experiences, [&](const Json& object) {
    for (const Json& place : object.AnyCase("Locations").Items()) AddOnce(names, std::string(place.Text()));
  });
}

// `contents[i]` must be the parsed `files[i]`, as a file's name decides whether its `Locations`
// count as popups.
KnownNames NamesIn(const std::vector<std::filesystem::path>& files, const std::vector<Json>& contents) {
  using enum DataDrivenClickType;
  KnownNames known;
  for (const EnumNames::Value& place : NamesOf(EventTriggerLocation()).Values())
    known.places.push_back(place.name);
  for (const std::string_view menu : BlackJackConfig::MENU_VIEWS) known.destinations[MENU].emplace_back(menu);
  // A `std::map` keeps references to its values valid while other keys are added, so these can all
  // be taken at once.
  Names &games = known.destinations[GAME], &gamesWithRooms = known.destinations[ROOM_MENU];
  Names &popups = known.destinations[DATADRIVEN_POPUP], &videos = known.destinations[VIDEO_AD];
  Names& popupIds = known.destinations[DONT_SHOW_AGAIN];
  for (std::size_t i = 0; i < files.size(); ++i) {
    if (files[i].stem() == "EventBlockersConfig") AddLocations(contents[i], popups);
    AddLocations(contents[i].AnyCase("Experiences").AnyCase("RewardedVideo"), videos);
    ForEachObject(contents[i], [&](const Json& object) {
      if (object.AnyCase("BuildDefinition").HasValue())
        AddOnce(popupIds, std::string(object.AnyCase("Id").Text()));
      // The path of such a click becomes a place that `Locations` may name. The click itself must
      // in turn lead to a place gathered above, so each side needs the other.
      for (const auto action : {DATADRIVEN_POPUP, VIDEO_AD})
        if (EqualIgnoringCase(object.AnyCase("Action").Text(), NameOf(action)))
          known.places.emplace_back(PathOf(object).Text());
      // `GameId` "Poker" with `RoomId` "Vegas" gives the room "vegas" the game "poker", and clicks
      // the destinations "Poker" for a room menu and "Poker_Vegas" for a game.
      const std::string game(object.AnyCase("GameId").Text()), room(object.AnyCase("RoomId").Text());
      if (game.empty() || room.empty()) return;
      AddOnce(known.rooms[ToLower(room)], ToLower(game));
      AddOnce(gamesWithRooms, game);
      AddOnce(games, game + '_' + room);
    });
  }
  // A game without rooms is a machine.
  for (const EnumNames::Value& game : NamesOf(CardGame()).Values()) {
    // Needs `gamesWithRooms` complete, so it can't move into the loop over the files.
    if (!Has(gamesWithRooms, game.name) && game.number != int(CardGame::Strip))
      games.push_back(fmt::format("{}_{}", BlackJackConfig::VIEW_SLOTS, game.name));
  }
  return known;
}

// Keeps only references: the path, `published` and `known` must outlive it.
class NameCheck {
 public:
  NameCheck(const std::filesystem::path& file, const Published& published, const KnownNames& known)
      : file(file), published(published), known(known) {}

  /// The rooms come first: a slip there would otherwise be told of a card that leads to the room.
  void CheckRoom(const Json& object) const {
    const Json &room = object.AnyCase("RoomId"), &game = object.AnyCase("GameId");
    // The room is compared with itself here, so only a missing bundle can stop it, not a missing
    // asset.
    if (const std::string name = ToLower(room.Text()); !name.empty() && game.HasValue())
      CheckBundles(room, name, name, {ToLower(game.Text())});
  }

  void Check(const Json& object) const {
    const bool isPicture = EqualIgnoringCase(object.AnyCase("Type").Text(), "Sprite");
    for (const char* asset : {"AssetLoad", "AndroidVideoFile"})
      if (const Json& named = object.AnyCase(asset); named.HasValue()) CheckAsset(named, isPicture);
    for (const Json& place : object.AnyCase("Locations").Items()) {
      const std::string name(place.Text());
      if (std::ranges::count(known.places, name) == 0 && !name.starts_with(LINKED))
        Stop(place, fmt::format("the game has no place \"{}\"", name), name, known.places);
    }
    CheckClick(object);
    const Json &room = object.AnyCase("RoomId"), &bundle = object.AnyCase("Bundle");
    if (room.HasValue() && bundle.HasValue()) CheckTakeOver(room, bundle);
  }

 private:
  // Files fetched one by one must match exactly, with their endings. Assets in bundles match in
  // any letters and without endings: "Ace" finds "ace.png". Other loader types pass unchecked.
  void CheckAsset(const Json& named, bool isPicture) const {
    const char* const wanted = isPicture ? "picture" : "file";
    const Json &path = PathOf(named), &bundle = named.AnyCase("Bundle");
    const std::string name(path.Text()), bundleName(bundle.Text());
    const std::string_view type = named.AnyCase("Type").Text();
    if (EqualIgnoringCase(type, NameOf(AssetLoaderType::LiteConfig))) {
      Names files = published.files;
      if (isPicture) std::erase_if(files, [](const std::string& file) { return !IsPhoto(file); });
      if (std::ranges::count(files, name) == 0)
        Stop(path, fmt::format("there is no {} remote/liteconfig/content/{}", wanted, name), name, files);
    } else if (type.empty() || EqualIgnoringCase(type, NameOf(AssetLoaderType::AssetBundle))) {
      // Looked up in small letters, as the keys must be. It has to stop before `AssetsIn`, whose
      // `at` would throw an error without file or line.
      if (!published.bundles.contains(ToLower(bundleName)))
        Stop(bundle.HasValue() ? bundle : named, fmt::format("there is no bundle \"{}\"", bundleName),
             bundleName, KeysOf(published.bundles));
      const Names assets = AssetsIn(ToLower(bundleName), isPicture);
      // Without a path the bundle alone is enough.
      if (path.HasValue() && !Has(assets, name))
        Stop(path, fmt::format("the bundle \"{}\" has no {} \"{}\"", bundleName, wanted, name), name, assets);
    }
  }

  /// Without their endings.
  Names AssetsIn(const std::string& bundle, bool onlyPictures = false) const {
    Names assets;
    // `IsPhoto` must see the ending, so it is asked before "cards/ace.png" becomes "cards/ace".
    for (const std::filesystem::path& asset : published.bundles.at(bundle))
      if (!onlyPictures || IsPhoto(asset)) assets.push_back(std::filesystem::path(asset).replace_extension());
    return assets;
  }

  void CheckClick(const Json& click) const {
    using enum DataDrivenClickType;
    const auto action = FromName<DataDrivenClickType>(click.AnyCase("Action").Text());
    const auto destinations = action ? known.destinations.find(*action) : known.destinations.end();
    // An unknown action ends here too, so `*action` below always has a value.
    if (destinations == known.destinations.end()) return;
    const Json& path = PathOf(click);
    const std::string name(path.Text());
    // Games and room menus may be written in any letters; the other destinations must match
    // exactly.
    const bool isInAnyLetters = *action == GAME || *action == ROOM_MENU;
    if (isInAnyLetters ? Has(destinations->second, name) : std::ranges::count(destinations->second, name) > 0)
      return;
    Stop(path.HasValue() ? path : click, fmt::format("{} leads to no \"{}\"", NameOf(*action), name), name,
         destinations->second);
  }

  /// The bundles of this name must do for the room at all of these games.
  void CheckBundles(const Json& named, const std::string& name, const std::string& room,
                    const Names& games) const {
    const std::string lack = LackOf(name, room, games);
    if (lack.empty()) return;
    Names others;
    constexpr std::string_view ROOMS = "_rooms/";
    // Tries each room bundle by the same rule, so that the hint offers only names that would pass:
    // "_rooms/paris" is tried as "paris".
    for (const auto& [bundle, assets] : published.bundles)
      if (bundle.starts_with(ROOMS) && LackOf(bundle.substr(ROOMS.size()), room, games).empty())
        others.push_back(bundle.substr(ROOMS.size()));
    Stop(named, lack, name, others);
  }

  /// What has taken the room over must have all that the room's own bundles have, by the same names.
  std::string LackOf(const std::string& name, const std::string& room, const Names& games) const {
    // Entries at the same index are compared with each other, so both lists must be equally long
    // and in the same order of purpose.
    const Names bundles = RoomBundles{name}.All(games), own = RoomBundles{room}.All(games);
    for (std::size_t i = 0; i < bundles.size(); ++i) {
      if (!published.bundles.contains(bundles[i]))
        return fmt::format("there is no bundle \"{}\"", bundles[i]);
      // A bundle that the room itself lacks demands nothing, and `AssetsIn` would throw for it.
      if (!published.bundles.contains(own[i])) continue;
      const Names assets = AssetsIn(bundles[i]);
      for (const std::string& asset : AssetsIn(own[i]))
        if (!Has(assets, asset))
          return fmt::format("the bundle \"{}\" has no \"{}\", as \"{}\" has", bundles[i], asset, own[i]);
    }
    return "";
  }

  void CheckTakeOver(const Json& room, const Json& bundle) const {
    const std::string name(room.Text());
    // Looked up as written, so the name must stand in small letters like the keys. `Stop` doesn't
    // return, so `taken` can be read after it.
    const auto taken = known.rooms.find(name);
    if (taken == known.rooms.end())
      Stop(room, fmt::format("there is no room \"{}\"", name), name, KeysOf(known.rooms));
    CheckBundles(bundle, std::string(bundle.Text()), name, taken->second);
  }

  [[noreturn]] void Stop(const Json& json, const std::string& message, const std::string& name,
                         const Names& names) const {
    // A similar name is the best hint. With none, 1 to 20 names are listed in full, and 21 or more
    // not at all.
    std::string hint = DidYouMean(name, names);
    if (hint.empty() && !names.empty() && names.size() <= MOST_TOLD) hint = "; there is " + Join(names, ", ");
    throw PackError(file, json.Line(), message + hint);
  }

  const std::filesystem::path& file;
  const Published& published;
  const KnownNames& known;
};

}  // namespace

void CheckPublishedNames(const std::vector<std::filesystem::path>& files, const Published& published) {
  std::vector<Json> contents;
  for (const std::filesystem::path& file : files) contents.push_back(Json::ParseOrNone(ReadWhole(file)));
  const KnownNames known = NamesIn(files, contents);
  // The passes are the outer loop, so the rooms of all files are checked before anything else in
  // any file.
  for (const auto check : {&NameCheck::CheckRoom, &NameCheck::Check}) {
    for (std::size_t i = 0; i < files.size(); ++i) {
      const NameCheck names(files[i], published, known);
      ForEachObject(contents[i], [&](const Json& object) { (names.*check)(object); });
    }
  }
}

}  // namespace Velmora
