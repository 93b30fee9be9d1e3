/*
 * Plays whole hands against the test server to check the life of a collectible card at the table:
 * it is dealt, won or lost with the hand, flown to the meter, acknowledged to the server, and
 * recovered if the game ended in between. Most tests first set the player's count on the server,
 * restart so that the client reads it, and then deal a fixed row of cards. Chips, meter text and
 * the acknowledgements sent are compared afterwards. Chips start at 5,000, so a plain win of the
 * bet of 100 ends at 5,100.
 */
#include "game/framework/time/TimeManager.h"
#include "game/menus/GameLaunch.h"
#include "game/menus/MenuCard.h"
#include "game/player/BlackjackGameManager.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/hands/BJHandController.h"
#include "game/tutorial/BlackjackTutorialManager.h"
#include "tests/game/table/TableTest.h"
#include "testserver/Player.h"
#include "testserver/areas/tables/Collectibles.h"

namespace Velmora {
namespace {

// Cards go to player and dealer in turn: here the player holds ten and king, 20, against nine and
// eight, 17. Standing wins.
constexpr const char *WIN = "TS 9H KD 8C", *ACKNOWLEDGE = "acknowledgeaward";

class CollectibleSwingTest : public TableTest {
 public:
  /// His next swing deals a card.
  void SitDownWith(int cards) {
    Start({.level = 30, .collects = true});
    // Changes the server's state behind the client's back; the restart after it makes the client
    // load the new count.
    server.WithPlayer([cards](auto& player) {
      player.template State<ServerSide::Collection>().counts["SingleDeck/1"] = cards;
    });
    Restart();
    Enter();
    Bet(100);
  }
  void ChangeCards(const std::function<void(ServerSide::CollectedCards&)>& change) {
    server.WithPlayer(
        [&](ServerSide::Player& player) { change(player.State<ServerSide::CollectedCards>()); });
  }
  std::size_t Unacknowledged() {
    // The count is taken through the same access as the changes, so it shows what the server holds
    // at that moment, not what the client believes.
    std::size_t count = 0;
    ChangeCards([&](auto& cards) { count = cards.unacknowledged.size(); });
    return count;
  }
  std::string Meter() { return TextOf("collectibleAccumulator"); }
};

TEST_F(CollectibleSwingTest, AWonCardFliesToTheMeter) {
  SitDownWith(7);
  Deal(WIN);
  // Waits for the card to grow close to its largest, so that the picture shows it presented and
  // not on its way.
  Until([&] { return Has("Collectible") && Find("Collectible")->LocalScale().x > 2.75f; });
  Picture("collectible_presented");
  UntilAsked();
  Picture("collectible_lying");
  Tap("Stand");
  Sees("Collectible!");
  Seconds(0.6);
  Picture("collectible_won");
  EXPECT_FALSE(CanTap("UISpeed/Speed") || CanTap("BackButton"));
  // The server has already counted the card, but the meter must wait until it lands. ChipsAtRest
  // lets the flight end, after which the text is 8/10.
  EXPECT_EQ(Meter(), "7/10");
  EXPECT_EQ(ChipsAtRest(), 5100);
  EXPECT_EQ(Meter(), "8/10");
  EXPECT_EQ(Sent(ACKNOWLEDGE).at(0).Text(), "MobileBlackjackItem_117");
  EXPECT_FALSE(Has("Collectible"));
  // The button that was blocked during the flight must work again.
  Tap("UISpeed/Speed");
}

TEST_F(CollectibleSwingTest, TheHandDecidesTheCard) {
  // One row for each way that a hand can end. With 0 swings before, the card comes with the deal;
  // with 2 it needs a card drawn by a hit or a double, so the last row wins its hand and gets
  // none. In the split the first hand has 8 + 10 = 18 against 17 and wins, which is enough
  // although the second loses with 10.
  constexpr struct {
    const char *what, *cards, *moves;
    int swingsBefore;
    bool isWon;
  } CASES[] = {
      {"a push", "TS TH KD QC", "Stand", 0, false},
      {"a loss", "TS TH 8D QC", "Stand", 0, false},
      {"a bust", "TS TH 6D QC KH", "Hit", 0, false},
      {"a blackjack", "AS 9H KD 8C", "", 0, true},
      {"a blackjack under an ace", "AS AH KD 8C", "InsureDone", 0, true},
      {"blackjack against blackjack", "AS TH KD AC", "", 0, false},
      {"the first hand of a split", "8S TH 8D 7C KH 2S", "Split Stand Stand", 0, true},
      {"one that comes with a hit", "5S 9H 4D 8C 2H 9S", "Hit Hit Stand", 2, true},
      {"one that comes with a double", "5S 9H 6D 8C 9S", "Double", 2, true},
      {"no hit", WIN, "Stand", 2, false},
  };
  SitDownWith(0);
  // Adds up over the rows, as they share one table. Meter and acknowledgements are compared with
  // this sum, so the order of the rows matters.
  std::size_t won = 0;
  for (const auto& [what, cards, moves, swingsBefore, isWon] : CASES) {
    SCOPED_TRACE(what);
    ChangeCards([swings = swingsBefore](auto& kept) { kept.swings = swings; });
    Play(cards, moves);
    ChipsAtRest();
    won += isWon;
    EXPECT_EQ(Meter(), std::to_string(won) + "/10");
    EXPECT_EQ(Sent(ACKNOWLEDGE).size(), won);
    // A collectible may remain on the table after the hand only when the controller has reserved
    // it.
    EXPECT_EQ(Has("Collectible"), table->collectibleController->IsReservedForBonus());
  }
}

TEST_F(CollectibleSwingTest, ABlackjackWinsItsCardWhileAnotherSeatStillPlays) {
  SitDownWith(7);
  Bet(100, RIGHT);
  // One seat gets ace and king, the other ten and queen against the dealer's 17. That pays 150 for
  // the blackjack and 100 for the win, so 5,250 in the end.
  Deal("AS TS 9H KD QD 8C");
  Find("Collectible");
  Look("collectible_at_last_seat", 0.85);
  Until([&] { return Meter() == "8/10"; });
  Tap("Stand");
  EXPECT_EQ(ChipsAtRest(), 5250);
  EXPECT_EQ(Sent(ACKNOWLEDGE).size(), 1);
}

TEST_F(CollectibleSwingTest, TheLastSeatsCardsAndTheirCountKeepClearOfTheMeterWhenTheScreenNarrows) {
  SitDown();
  Bet(100, RIGHT);
  // With three hits the hand is 2 + 3 + 4 + 5 + 2 = 16: five cards without a bust, which makes a
  // wide row.
  Deal("2S 9H 3D 8C 4H 5S 2C");
  Moves("Hit Hit Hit");
  UntilAsked();
  Seconds(1);
  Picture("last_seat");
  Resize(1024, 768);
  Seconds(0.2);
  constexpr float HALF_A_CARD_AND_HALF_THE_METER = 135;  // pixels
  const Ref<CardList> cards = table->handController->players[RIGHT]->CurrentCards();
  // The last card lies nearest to the meter, so it stands for the whole row.
  const Vector2 card = PointOf(cards->cardList.back()->Object());
  EXPECT_GT(PointOf(Find("collectibleAccumulator")).x - card.x, HALF_A_CARD_AND_HALF_THE_METER);
  EXPECT_LT((PointOf(cards->marker->Object()) - card - Vector2{75, 90}).Length(), 20) << "on its corner";
}

TEST_F(CollectibleSwingTest, TheTenthCardPaysAndOpensTheNextRoom) {
  SitDownWith(9);
  Play(WIN, "Stand");
  Until([&] { return All("Collectible_SingleDeck").size() == 11; });
  Seconds(1);
  Picture("collectible_set");
  Find<MenuCard>("UnlockRoomDialog");
  Sees("2,000");
  Look("room_unlocked", 6);
  // The chips already show 5,000 + 100 for the hand + 2,000 for the set while the dialog is still
  // open.
  EXPECT_TRUE(Shows("7,100"));
  Tap("CONTINUE");
  EXPECT_EQ(ChipsAtRest(), 7100);
  EXPECT_EQ(table->maxBetLimit, 2500);
}

TEST_F(CollectibleSwingTest, WhoLeavesAtOnceIsToldOfANewRoomAtTheNextTable) {
  SitDownWith(9);
  Deal(WIN);
  Tap("Stand");
  // Just long enough for the hand to be sent, but too short for the show of the new room. The
  // dialog then has to come at the next table, and the award must not be lost.
  Seconds(0.1);
  Back();
  Find("HomeView");
  Enter();
  Find<MenuCard>("UnlockRoomDialog");
  Look("room_unlocked_later", 1);
  Tap("CONTINUE");
  EXPECT_EQ(ChipsAtRest(), 7100);
}

TEST_F(CollectibleSwingTest, TheNewRoomsCardLeadsThere) {
  SitDownWith(9);
  Play(WIN, "Stand");
  const Ref<MenuCard> room = Find<MenuCard>("UnlockRoomDialog");
  Tap(room->Object());
  // The first tap gets the room ready; only once its card says READY does the second one enter it.
  Until([&] { return room->CurrentCardStatus() == MenuCardStatus::READY; });
  Tap(room->Object());
  UntilGone("UnlockRoomDialog");
  Until([&] { return !table; });
  Until([&] { return Find<BlackjackSubView>()->inputEnabled; });
  EXPECT_EQ(BlackjackGameManager::GetInstance()->roomName, "tarnhold");
  Sees("7,100");
}

TEST_F(CollectibleSwingTest, ALaterSetPaysAtTheMeter) {
  // One more makes 20, which completes a second set. It pays 2,000 like the first, but the next
  // room is open already, so no dialog comes and the meter starts again at 0.
  SitDownWith(19);
  Play(WIN, "Stand");
  EXPECT_EQ(ChipsAtRest(), 7100);
  EXPECT_EQ(Meter(), "0/10");
  EXPECT_FALSE(Has("UnlockRoomDialog"));
}

TEST_F(CollectibleSwingTest, LostAnswersDontStopTheSwing) {
  SitDownWith(19);
  // Here the request arrives and only its answer is lost. The server has done its part, which is
  // why nothing is left unacknowledged in the end.
  server.Fail({.path = ACKNOWLEDGE, .noAnswer = true});
  server.Fail({.path = "singledeck/1", .noAnswer = true});
  ExpectError("collectibles/");
  Deal(WIN);
  Tap("Stand");
  // The second is lost while the dialog about the first is still closing.
  for (int lost = 0; lost < 2; ++lost) Tap("InformationDialog/OKButton");
  EXPECT_EQ(ChipsAtRest(), 7100);
  EXPECT_EQ(Unacknowledged(), 0);
}

TEST_F(CollectibleSwingTest, ACardSurvivesRestartsBeforeAndAfterItIsWon) {
  SitDownWith(7);
  Deal(WIN);
  UntilAsked();
  Restart();
  Enter();
  EXPECT_TRUE(Has("Collectible"));
  Tap("Stand");
  // The server has counted the card, but the client has not yet acknowledged it. A restart at this
  // point is what calls for the recovery.
  Until([&] { return Unacknowledged() == 1; });
  Restart();
  GameLaunch::OpenRoom("SingleDeck", "corvel");
  Find("CollectibleRecoveryDialog/Item");
  // The words for further cards belong to a recovery of more than one.
  EXPECT_FALSE(Shows("as well as"));
  Tap("COLLECT");
  Until([&] { return Unacknowledged() == 0; });
  EXPECT_EQ(Meter(), "8/10");
  EXPECT_EQ(server.Chips(), 5100);
}

TEST_F(CollectibleSwingTest, ThreeCardsAreRecoveredThoughTheSecondFails) {
  Start({.level = 30});
  ChangeCards([](auto& cards) {
    cards.unacknowledged = {"MobileBlackjackItem_114", "MobileBlackjackItem_115", "MobileBlackjackItem_116"};
  });
  GameLaunch::OpenRoom("SingleDeck", "corvel");
  Sees("as well as 2 more!");
  Seconds(3);
  Picture("collectible_recovered");
  Tap("COLLECT");
  Until([&] { return Sent(ACKNOWLEDGE).size() == 1; });
  // Set after the first acknowledgement has gone out, so that it hits the second. This request
  // does not reach the server at all, yet all three cards must be acknowledged in the end.
  server.Fail({.path = ACKNOWLEDGE, .noRequest = true});
  ExpectError(ACKNOWLEDGE);
  Tap("InformationDialog/OKButton");
  Until([&] { return Unacknowledged() == 0; });
}

TEST_F(CollectibleSwingTest, ARecoveryThatClosesByItselfAcknowledgesNothing) {
  Start({.level = 30});
  ChangeCards([](auto& cards) { cards.unacknowledged = {"MobileBlackjackItem_116"}; });
  GameLaunch::OpenRoom("SingleDeck", "corvel");
  Sees("COLLECT");
  Seconds(3);
  TimeManager::PauseGameTime(false);
  Seconds(1.5);
  EXPECT_TRUE(CanTap("COLLECT"));
  UntilGone("CollectibleRecoveryDialog");
  // Closing without a tap on COLLECT must send nothing, so the card remains unacknowledged on the
  // server.
  EXPECT_TRUE(Sent(ACKNOWLEDGE).empty());
}

TEST_F(CollectibleSwingTest, TheFourthLevelBringsTheMeterAndItsLesson) {
  SitDown({.level = 3, .levelsUp = true, .collects = true});
  EXPECT_FALSE(Has("collectibleAccumulator"));
  Bet(100);
  // Brings the player so close to level 4 that the next hand crosses it.
  ComeNearLevel(4);
  Play(WIN, "Stand");
  Tap("COLLECT");
  Find("CollectibleEducationDialog");
  // The lesson counts as in progress while its dialog is open and is complete once GOT IT has
  // closed it.
  EXPECT_TRUE(BlackjackTutorialManager::GetInstance()->IsTutorialInProgress(TutorialStep::Collectibles));
  Sees("to open the next room");
  Look("collectible_help", 3.3);
  Tap("GOT IT");
  ChipsAtRest();
  EXPECT_TRUE(BlackjackTutorialManager::GetInstance()->IsTutorialComplete(TutorialStep::Collectibles));
  EXPECT_EQ(Meter(), "5/10");
  Deal(WIN);
  Find("Collectible");
}

}  // namespace
}  // namespace Velmora
