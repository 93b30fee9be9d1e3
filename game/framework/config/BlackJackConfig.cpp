/*
 * Answers questions about games and rooms by their names: which kind of game it is, which colors a
 * room has and which asset bundles belong to it. Names from the server are brought into the form
 * of bundle names by Key and then put behind a folder prefix. Table, card and menu bundles of
 * rooms go through BundlesOf instead, which first asks the World's RoomTakeOvers which bundle
 * stands for the room. No state is kept here beyond the constant tables.
 */
#include "game/framework/config/BlackJackConfig.h"

#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/framework/published/PublishedWords.h"
#include "game/framework/published/RoomBundles.h"

namespace Velmora {
namespace {

struct TypeOfGame {
  std::string_view name;
  BlackJackConfig::GameType type;
};
// A game of another kind needs a row here, since whatever isn't listed counts as a table game.
constexpr TypeOfGame OTHER_THAN_TABLES[] = {
    {BlackJackConfig::GAME_RIZAZED, BlackJackConfig::GameType::Slots},
    {BlackJackConfig::GAME_RUREZOZU, BlackJackConfig::GameType::Slots},
    {BlackJackConfig::GAME_VIDEO_POKER, BlackJackConfig::GameType::VideoPoker},
};

constexpr Color DARK_RED = Color::Hex(0x3e0a0d);
constexpr Color GREEN = Color::Hex(0x6ca66e);
constexpr BlackJackConfig::RoomColors ROOM_COLORS[] = {
    {"corvel", Color::Hex(0x2d9259), Color::Hex(0xa9a000)},
    {"tarnhold", Color::Hex(0x4255ac), Color::Hex(0xc1c1c1)},
    {"dunecrest", Color::Hex(0x512315), Color::Hex(0xc04b03)},
    {"portenna", Color::Hex(0x242c2e), Color::Hex(0xd479d4)},
    {"liora", Color::Hex(0x54156c), GREEN},
    {"carnivelle", DARK_RED, GREEN},
    {"ombrea", Color::Hex(0x4664af), GREEN},
    {"alderwick", DARK_RED, GREEN},
};
// Also returned for an empty or unknown room name, so callers get usable colors in any case.
constexpr BlackJackConfig::RoomColors ANY_OTHER_ROOM{"", DARK_RED, DARK_RED};

/// A server's name as a part of a bundle's name.
std::string Key(std::string_view name) {
  // Must come before the filter, which keeps no capitals: "Video Poker!" becomes "videopoker", but
  // would otherwise shrink to "ideooker". Slashes stay, so a name may lead into a subfolder.
  std::string key = ToLower(name);
  std::erase_if(key, [](char letter) {
    const bool isAllowed = (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9') ||
                           letter == '_' || letter == '-' || letter == '/';
    return !isAllowed;
  });
  return key;
}

RoomBundles BundlesOf(std::string_view roomName) {
  // The name is lowered for the lookup, and the answer goes through Key as well, since it becomes
  // part of a bundle's name.
  return {Key(The<RoomTakeOvers>().bundleOf(ToLower(roomName)))};
}

}  // namespace

BlackJackConfig::RoomColors BlackJackConfig::GetRoomColors(std::string_view roomName) {
  for (const RoomColors& colors : ROOM_COLORS) {
    // Case doesn't matter here, so "Liora" finds the row "liora"; game names below have to match
    // exactly.
    if (EqualIgnoringCase(colors.room, roomName)) return colors;
  }
  return ANY_OTHER_ROOM;
}

BlackJackConfig::GameType BlackJackConfig::GetGameTypeForGameName(std::string_view gameName) {
  for (const TypeOfGame& game : OTHER_THAN_TABLES) {
    if (game.name == gameName) return game.type;
  }
  return GameType::Table;
}

std::string BlackJackConfig::GetBundleForGame(std::string_view gameName) {
  return "_games/" + Key(GetBaseGameName(gameName));
}
std::vector<std::string> BlackJackConfig::GetBundlesToPlay(std::string_view gameName) {
  // The game's own bundle comes first, followed by what its kind shares with others.
  std::vector<std::string> bundles{GetBundleForGame(gameName)};
  // The type is looked up by what GameNamed gives for the base name, or by empty text when it
  // gives nothing.
  switch (GetGameTypeForGameName(GameNamed(GetBaseGameName(gameName)).value_or(""))) {
    case GameType::Slots:
      bundles.emplace_back(BUNDLE_GAME_BLACKJACK_SLOTS_GENERIC);
      break;
    case GameType::VideoPoker:
      bundles.emplace_back(BUNDLE_GAME_BLACKJACK_GENERIC);
      bundles.emplace_back(BUNDLE_VIDEO_POKER_CARDS);
      break;
    case GameType::Table:
      // Tables add nothing, so the list holds one bundle.
      break;
  }
  return bundles;
}
std::string BlackJackConfig::GetBundleForGameCard(std::string_view gameName) {
  return "_menus/_games/" + Key(GetBaseGameName(gameName));
}
std::string BlackJackConfig::GetBundleForBonusGame(std::string_view gameName) {
  const std::string_view baseName = GetBaseGameName(gameName);
  // A bonus game whose base name is that of a slots game is taken from the folder of the games,
  // the others from "_bonusgames/".
  const bool belongsToSlots = GetGameTypeForGameName(baseName) == GameType::Slots;
  return (belongsToSlots ? "_games/" : "_bonusgames/") + Key(baseName);
}
std::string BlackJackConfig::GetBundleForPromoBlocker(std::string_view promoName) {
  return "_promos/_blockers/" + Key(promoName);
}
std::string BlackJackConfig::GetBundleForStore(std::string_view storeName) {
  return "_stores/" + Key(storeName);
}
std::string BlackJackConfig::GetBundleForRoomCard(std::string_view roomName) {
  return BundlesOf(roomName).MenuCard();
}
std::string BlackJackConfig::GetBundleForRoom(std::string_view roomName) {
  return BundlesOf(roomName).Table();
}
std::string BlackJackConfig::GetBundleForCollectibleItem(std::string_view gameName,
                                                         std::string_view roomName) {
  // The game's folder has an underscore of its own: "Lucky Star" and "Liora" give
  // "_collectibles/_luckystar/liora". The room's name is used directly, without asking
  // RoomTakeOvers.
  return "_collectibles/_" + Key(gameName) + "/" + Key(roomName);
}
std::string BlackJackConfig::GetBundleForCollectibleBackground(std::string_view roomName) {
  return "_collectibles/_backgrounds/" + Key(roomName);
}
// The bundle follows from the enumerator's name, so renaming a CardsId changes which bundle is
// asked for.
std::string BlackJackConfig::GetBundleForCards(CardsId id) { return "_cards/" + Key(NameOf(id)); }
std::string BlackJackConfig::GetBundleForCardFront(std::string_view roomName) {
  return BundlesOf(roomName).CardFront();
}

std::string BlackJackConfig::GetBundleForCardBack(std::string_view gameName, std::string_view roomName) {
  // BundlesOf cleans only the room's name; the game's has to go through Key here.
  return BundlesOf(roomName).CardBack(Key(gameName));
}

std::string BlackJackConfig::GetBundleForDealerVoice(std::string_view voice) {
  return "_voices/" + Key(voice);
}

}  // namespace Velmora
