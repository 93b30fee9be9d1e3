/*
 * Checks how a room dresses its table: felt and font colours, decorators, the dealer's things, and
 * what a full table costs to draw. Tests on CardsTest build a bare stage with SetTable and read
 * its sprites, while those on TableTest and RoomTest sit down in the running game. A take-over
 * comes in through processConfigData, before the table is built or during a visit, and that moment
 * decides whether the table shows it.
 */
#include "tests/game/table/CardsTest.h"

#include "engine/draw/Drawing.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/storage/KeyValueStore.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/remoteconfig/RoomTakeOverController.h"
#include "game/table/controllers/TableProp.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

TEST_F(CardsTest, TheChosenVoiceIsRememberedAndAnUnknownOneIsNot) {
  using Type = VoiceManager::VoiceType;
  // A stored name that is no voice falls back to Male, be it a path or a number.
  const std::pair<std::string_view, Type> cases[] = {
      {"Female", Type::Female}, {"None", Type::None}, {"../x", Type::Male}, {"7", Type::Male}};
  Start();
  for (const auto& [stored, type] : cases) {
    The<KeyValueStore>().SetText("VoiceType", stored);
    VoiceManager::GetInstance()->Initialize();
    EXPECT_EQ(VoiceManager::GetInstance()->GetVoice(), type);
    EXPECT_EQ(VoiceManager::GetInstance()->IsVoiceEnabled(), type != Type::None);
  }
}

TEST_F(CardsTest, EachRoomHasItsTableInItsColour) {
  Start();
  // An empty configuration leaves no take-over, so the rooms show their own colours.
  RoomTakeOverController::GetInstance()->processConfigData({});
  int blackjacks = 0;
  for (const std::string room : {"corvel", "tarnhold", "carnivelle", "alderwick", "brennholt"}) {
    // The counter is raised further down, so the first three rooms get SingleDeck and the last two
    // DrelmJack.
    BlackjackGameManager::GetInstance()->gameID = blackjacks < 3 ? "SingleDeck" : "DrelmJack";
    SetTable(room);
    ASSERT_TRUE(isSet);
    EXPECT_EQ(table->mpf->FindBelow("Left")->Get<Sprite>()->color, BlackJackConfig::GetRoomColors(room).felt);
    table->themeController->UpdateBJCounterText(1, 0);
    const auto score = [&](std::string_view name) {
      return table->mpf->FindBelow(name)->Get<RichText>()->text;
    };
    // The table is new in each round and is told of one blackjack, yet the score climbs from 1 to
    // 5: the count outlives the table.
    EXPECT_EQ(score("PlayerScore"), std::to_string(++blackjacks));
    EXPECT_EQ(score("DealerScore"), "0");
  }
  // The error has to be announced before the call that raises it.
  ExpectError("nowhere");
  SetTable("nowhere");
  EXPECT_FALSE(isSet);
}

TEST_F(CardsTest, ATakeOverDressesTheTableThoughOneOfItsPicturesIsMissing) {
  Start();
  RoomTakeOverController::GetInstance()->processConfigData(Json::Parse(R"({"RoomTakeOver": [
      {"RoomId": "corvel", "Bundle": "corvel", "FeltColor": "0,0,255", "TableFontColor": "255,0,0", "Decorators": [
        {"Type": "Sprite", "Label": "Lost", "AssetLoad": {"Bundle": "_menus/_rooms/alderwick", "Path": "nothing"}},
        {"Type": "Sprite", "Label": "Sponsor", "AssetLoad": {"Bundle": "_menus/_rooms/alderwick", "Path": "alderwick_foreground@2x"}}]}]})"));
  // The first decorator's picture does not exist. The error is expected, and the second decorator
  // must still appear.
  ExpectError("nothing");
  SetTable();
  ASSERT_TRUE(isSet);
  // Colours are written from 0 to 255 and kept from 0 to 1, so "0,0,255" becomes {0, 0, 1}.
  EXPECT_EQ(table->mpf->FindBelow("Left")->Get<Sprite>()->color, (Color{0, 0, 1}));
  EXPECT_EQ(table->mpf->FindBelow("DealerScore")->Get<RichText>()->top, (Color{1, 0, 0}));
  Find("Table/Sponsor");
}

TEST_F(TableTest, ATakeOverThatBeginsDuringAVisitWaitsForTheNext) {
  SitDown();
  RoomTakeOverController::GetInstance()->processConfigData(Json::Parse(R"({"RoomTakeOver": [
      {"RoomId": "corvel", "Bundle": "tarnhold", "FeltColor": "0,0,255", "TableFontColor": "255,0,0"}]})"));
  EXPECT_EQ(BlackJackConfig::GetBundleForRoom("corvel"), "_rooms/corvel") << "of which all is loaded";
  Back();
  // The new bundle takes over once the table is gone and some frames have passed, not at the
  // moment of leaving.
  Until([&] { return !table; });
  Frames();
  EXPECT_EQ(BlackJackConfig::GetBundleForRoom("corvel"), "_rooms/tarnhold");
}

/// The game has stayed open for days.
TEST_F(TableTest, ATakeOverThatCountsDownIsGoneAfterItsDeadline) {
  SitDown({.level = 30, .rooms = 2}, "tarnhold");
  Find("StampNight");
  // Two days away, 172,800 seconds, carry the clock past the deadline while the game stays open.
  Leave(2 * 86400);
  Back();
  Until([&] { return !table; });
  Enter();
  Seconds(2);
  EXPECT_FALSE(Has("StampNight"));
}

struct Room {
  const char *game, *room;
};
// Runs once for each pair of game and room below; the pair also names the test, as in
// "FreeBet_corvel".
class RoomTest : public TableTest, public testing::WithParamInterface<Room> {};
INSTANTIATE_TEST_SUITE_P(, RoomTest,
                         testing::Values(Room{"SingleDeck", "corvel"}, Room{"SingleDeck", "tarnhold"},
                                         Room{"SingleDeck", "carnivelle"}, Room{"FreeBet", "corvel"},
                                         Room{"FreeBet", "tarnhold"}, Room{"Progressive", "corvel"},
                                         Room{"Progressive", "tarnhold"}, Room{"DrelmJack", "alderwick"},
                                         Room{"DrelmJack", "brennholt"}),
                         [](const auto& info) {
                           return std::string(info.param.game) + '_' + info.param.room;
                         });

TEST_P(RoomTest, TheDealersThingsAreAwayForTheBetsAndBackForTheCards) {
  const auto [game, room] = GetParam();
  // Counts the props that are not for bets and whose point lies below the top edge of the screen;
  // those moved away stand above it.
  const auto dealersInSight = [this] {
    return std::ranges::count_if(table->mpf->AllBelow<TableProp>(), [this](Ref<TableProp> prop) {
      return !prop->isForBets &&
             PointOf(prop->Object()).y < table->cameraController->sceneCamera->Look().screen.y;
    });
  };
  SitDown(Regular(20'000, 3), room, game);
  Seconds(3);
  EXPECT_EQ(dealersInSight(), 0);
  for (const int seat : {RIGHT, MIDDLE, LEFT}) Bet(100, seat);
  Look(fmt::format("room_{}_{}_bets", game, room), 1);
  // The first hand stands on 10 + 9, the second hits A + 3 and gets a 4, the third has a
  // blackjack. At 18 the second hand is asked again, so the picture is taken with the swing still
  // open.
  Deal("TD AH AS 7S 9S 3D QH KC 4C");
  Moves("Stand Hit");
  UntilAsked();
  Look(fmt::format("room_{}_{}", game, room), 2);
  EXPECT_EQ(dealersInSight(), 4) << "shoe, discards, chips and counters";
}

TEST_F(TableTest, AFullTableTakesFewDrawCallsAndSwingsLeaveNothingBehind) {
  SitDown(Regular(20'000));
  Tap("BetMax");
  std::vector<int> objects;
  for (int swing = 0; swing < 5; ++swing) {
    // The hands are 8 8, T 6 and A Q against 6 T. The split makes 11 and 18, the king takes 16 to
    // 26, and the dealer's 9 takes 16 to 25.
    Deal("8S TH AS 6C 8D 6D QH TC 3H TD KS 9H");  // a split, a bust and a blackjack; the dealer busts
    Moves("Split Stand Stand");
    UntilAsked();
    The<Drawing>();
    Frames();
    // The lower bound keeps an empty frame from passing as a cheap one.
    EXPECT_THAT(The<Gpu>().drawCalls, testing::AllOf(testing::Gt(0u), testing::Le(60u)));
    Moves("Hit");
    Until([&] { return table->mpf->Find<BlackjackDealer>("Dealer")->CurrentCards()->value.IsBust(); });
    if (swing == 0) Picture("dealer_draws");
    ChipsAtRest();
    objects.push_back(ObjectsAtRest());
  }
  // The first two swings may still create things that are kept for later; from the third on the
  // number must not grow.
  EXPECT_EQ(objects.back(), objects[2]);
}

}  // namespace
}  // namespace Velmora
