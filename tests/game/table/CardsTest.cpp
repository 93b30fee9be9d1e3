#include "tests/game/table/CardsTest.h"

#include "engine/draw/Drawing.h"
#include "engine/draw/Sprite.h"
#include "engine/storage/KeyValueStore.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/remoteconfig/RoomTakeOverController.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

TEST_F(CardsTest, TheChosenVoiceIsRememberedAndAnUnknownOneIsNot) {
  using Type = VoiceManager::VoiceType;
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
  RoomTakeOverController::GetInstance()->processConfigData({});
  int blackjacks = 0;
  for (const std::string room : {"corvel", "tarnhold", "carnivelle", "alderwick", "brennholt"}) {
    BlackjackGameManager::GetInstance()->gameID = blackjacks < 3 ? "SingleDeck" : "DrelmJack";
    SetTable(room);
    ASSERT_TRUE(isSet);
    EXPECT_EQ(table->mpf->FindBelow("Left")->Get<Sprite>()->color, BlackJackConfig::GetRoomColors(room).felt);
    table->themeController->UpdateBJCounterText(1, 0);
    const auto score = [&](std::string_view name) {
      return table->mpf->FindBelow(name)->Get<RichText>()->text;
    };
    EXPECT_EQ(score("PlayerScore"), std::to_string(++blackjacks));
    EXPECT_EQ(score("DealerScore"), "0");

    const Ref<BlackjackHand> left = PlainHand("HandLeft"), right = PlainHand("HandRight");
    Deal(left, "AS QH");
    Deal(seat, "AH 3D");
    Deal(right, "TD TS");
    Deal(dealer, "KS ??");
    left->CurrentCards()->marker->ShowBlackjack();
    Play(seat->coSetStatusActive());
    Hit("4C");
    table->StartTask(right->CurrentCards()->coSetWin(false, false));
    Wait(1);
    Picture(room);
  }
  ExpectError("nowhere");
  SetTable("nowhere");
  EXPECT_FALSE(isSet);
}

TEST_F(CardsTest, ATakeOverDressesTheTableThoughOneOfItsPicturesIsMissing) {
  Start();
  RoomTakeOverController::GetInstance()->processConfigData(Json::Parse(R"({"RoomTakeOver": [
      {"RoomId": "corvel", "Bundle": "corvel", "FeltColor": "0,0,255", "TableFontColor": "255,0,0", "Decorators": [
        {"Type": "Sprite", "Label": "Lost", "AssetLoad": {"Bundle": "_menus/_rooms/alderwick", "Path": "nothing"}},
        {"Type": "Sprite", "Label": "Sponsor", "AssetLoad": {"Bundle": "_menus/_rooms/alderwick", "Path": "logo"}}]}]})"));
  ExpectError("nothing");
  SetTable();
  ASSERT_TRUE(isSet);
  EXPECT_EQ(table->mpf->FindBelow("Left")->Get<Sprite>()->color, (Color{0, 0, 1}));
  EXPECT_EQ(table->mpf->FindBelow("DealerScore")->Get<RichText>()->top, (Color{1, 0, 0}));
  Find("Table/Sponsor");
}

TEST_F(TableTest, AFullTableTakesFewDrawCallsAndSwingsLeaveNothingBehind) {
  SitDown(Regular(20'000));
  Tap("BetMax");
  std::vector<int> objects;
  for (int swing = 0; swing < 5; ++swing) {
    Deal("8S TH AS 6C 8D 6D QH TC 3H TD KS 9H");  // a split, a bust and a blackjack; the dealer busts
    Moves("Split Stand Stand");
    UntilAsked();
    The<Drawing>();
    Frames();
    EXPECT_THAT(The<Gpu>().drawCalls, testing::AllOf(testing::Gt(0u), testing::Lt(60u)));
    Moves("Hit");
    Until([&] { return table->mpf->Find<BlackjackDealer>("Dealer")->CurrentCards()->value.IsBust(); });
    if (swing == 0) Picture("dealer_draws");
    ChipsAtRest();
    objects.push_back(ObjectsAtRest());
  }
  EXPECT_EQ(objects.back(), objects[2]);
}

}  // namespace
}  // namespace Velmora
