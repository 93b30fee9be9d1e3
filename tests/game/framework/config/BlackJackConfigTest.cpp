/*
 * Compares bundle names, built from the names of games, rooms, cards and stores, with the paths
 * expected for them. The names are put in lower case behind a folder for their kind, and a room
 * can first be exchanged for other content through RoomTakeOvers. Game types, in contrast, are
 * looked up with the letter case as given.
 */
#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "game/framework/config/BlackJackConfig.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

TEST(BlackJackConfig, BuildsTheNamesOfBundlesFromNamesOfAnyLetterCase) {
  World world;
  // "Rizazed_WheelBonus" shares the bundle of its game, while "Cups" has its own under
  // _bonusgames. The store's name loses dots and blanks but keeps its slashes, so two of them
  // follow the one after _stores.
  const struct {
    std::string built, expected;
  } CASES[] = {
      {Config::GetBundleForGame("SingleDeck_Room2"), Config::BUNDLE_GAME_BLACKJACK_SINGLE_DECK.data()},
      {Config::GetBundleForGameCard("Rizazed"), "_menus/_games/rizazed"},
      {Config::GetBundleForBonusGame("Rizazed_WheelBonus"), "_games/rizazed"},
      {Config::GetBundleForBonusGame("Cups"), "_bonusgames/cups"},
      {Config::GetBundleForRoom("Corvel"), "_rooms/corvel"},
      {Config::GetBundleForCollectibleItem("SingleDeck", "Liora"), "_collectibles/_singledeck/liora"},
      {Config::GetBundleForCards(Config::CardsId::Classic), "_cards/classic"},
      {Config::GetBundleForStore("../../Other Store.zip"), "_stores///otherstorezip"},
  };
  for (const auto& [built, expected] : CASES) EXPECT_EQ(built, expected);
}

TEST(BlackJackConfig, APromotionCanTakeOverTheContentOfARoom) {
  World world;
  // Is asked with the name already in lower case, and its answer is put in lower case again:
  // "Corvel" arrives as "corvel", and "Corvel-Winter" ends up as "corvel-winter".
  The<RoomTakeOvers>().bundleOf = [](const std::string& room) {
    return room == "corvel" ? "Corvel-Winter" : room;
  };
  EXPECT_EQ(Config::GetBundleForRoom("Corvel"), "_rooms/corvel-winter");
  EXPECT_EQ(Config::GetBundleForRoomCard("Corvel"), "_menus/_rooms/corvel-winter");
  EXPECT_EQ(Config::GetBundleForRoom("Liora"), "_rooms/liora");
}

TEST(BlackJackConfig, AGameOfUnknownNameIsATable) {
  EXPECT_EQ(Config::GetGameTypeForGameName("Rurezozu"), Config::GameType::Slots);
  EXPECT_EQ(Config::GetGameTypeForGameName("rurezozu"), Config::GameType::Table);
  EXPECT_EQ(Config::GetBundleForBonusGame(Config::SongBonusGameName("Rizazed")), "_games/rizazed");
  // Unlike the song bonus above, the missile bonus doesn't share the bundle of its game.
  EXPECT_EQ(Config::GetBundleForBonusGame(Config::MissileBonusGameName("Rizazed")),
            "_bonusgames/rizazedmissilebonus");
  // The part after the underscore is exchanged, so the name of one bonus game leads to another of
  // the same game.
  EXPECT_EQ(Config::GetGameName("Rurezozu_PickBonus", Config::CommonGameTypes::HiLoBonus),
            "Rurezozu_HiLoBonus");
}

}  // namespace
}  // namespace Velmora
