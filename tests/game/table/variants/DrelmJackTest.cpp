/*
 * Plays DrelmJack, a variant of the blackjack table whose dealer chatters, has hands taken away by
 * an arm and pushes with 22, together with the ball and tent games offered there. The fixture sits
 * down with 100 on the middle seat and can bring the ball game's offer about by setting the count
 * of swings. A ball game then runs from the offer through the rigged number of hits and the throws
 * to the chips at rest. Rigging has to come before the tap that starts the game.
 */
#include "game/table/variants/drelmjack/BallGame.h"
#include "tests/game/table/TableBonusTest.h"
#include "tests/support/SoundDiary.h"

namespace Velmora {
namespace {

// 17 against 17: the swing ends without changing the chips, so what a test counts afterwards comes
// from the bonus game alone.
constexpr const char* PUSH = "TS TH 7D 7C";

class DrelmJackTest : public TableBonusTest {
 public:
  void SitDownWithDrelm(bool collects = false) {
    SitDown({.level = 30, .collects = collects}, "alderwick", "DrelmJack");
    Bet(100);
  }
  bool Says(std::string_view line) const { return Contains(Heard().Now(), line); }
  void GetBallsOffered() {
    // The count must be set before the swing is played, because the offer comes with the end of
    // that swing.
    SetSwings(OFFER_IS_NEXT);
    Play(PUSH, "Stand");
    Find("Bonusbtn");
  }
  Ref<BallGame> UntilBallsAreReady() {
    const Ref<BallGame> game = Find<BallGame>();
    // The game object is there before its balls can be thrown. The idle state of the middle one
    // tells that they are ready.
    Find("MiddleBall/Idle");
    return game;
  }
  /// Answers how many have scored.
  int ThrowAll() {
    const Ref<BallGame> game = UntilBallsAreReady();
    for (const Ref<Ball> ball : game->Balls) TapOnTable(ball->Object());
    // The waits follow the flight of the last ball: first to the moment when the arm can be seen,
    // then on to the effects by which a hit is told below.
    Seconds(1.45);
    if (game->arm->IsActive()) Picture("balls_dunk");
    Seconds(1);
    return int(std::ranges::count_if(game->Balls, [](auto ball) { return ball->poofEffect->IsActive(); }));
  }
};

TEST_F(DrelmJackTest, TheLobbysCardLeadsToTheTable) {
  Start(Regular());
  Find("DrelmJack");
  Seconds(3);
  // The card may lie beyond the edge of the lobby, and dragging 600 to the left brings it in.
  if (!CanTap("DrelmJack")) Drag({1000, 360}, {400, 360});
  WalkIn("DrelmJack", "alderwick");
  Bet(100);
  Play("TS TH 9D 7C", "Stand");
  EXPECT_EQ(ChipsAtRest(), 5100);
  EXPECT_EQ(Sent("drelmjackblackjack/1/Deal").size(), 1);
}

TEST_F(DrelmJackTest, HeChattersAfterEightQuietSecondsUntilThePlayerMoves) {
  SitDownWithDrelm();
  // The seat goes from 5 to 7 to 10, so neither Hit can end the swing and silence him for another
  // reason.
  Deal("2S TH 3D 7C 2H 3H");
  Seconds(6);
  Tap("Hit");
  // Had the Hit not started the wait afresh, 6 + 7.5 seconds would be well past eight. The 0.7
  // that follow make 8.2 since the Hit.
  Seconds(7.5);
  EXPECT_FALSE(Says("Idle"));
  Seconds(0.7);
  EXPECT_TRUE(Says("Idle"));
  Tap("Hit");
  EXPECT_FALSE(Says("Idle"));
}

TEST_F(DrelmJackTest, HeCommentsOnHowTheSwingGoes) {
  constexpr struct {
    const char *cards, *moves, *line;
  } CASES[] = {{"TS TD 9H 9S 9D 8C", "Stand Stand", "drelm_win"},
               {"TS TD 9H 5S 5D 8C", "Stand Stand", "drelmjack_Lose"},
               {"TS TD 9H 5S 5D 7C KH", "Stand Stand", "drelm_dealer_bust"},
               {"AS AD 9H KS KD 8C", "", "drelm_playerbj"}};
  SitDownWithDrelm();
  // With two seats the cards go middle, left, dealer. In each case both seats fare alike, so there
  // is one line to expect: 19 twice against 17, 15 twice against 17, a dealer who draws to 26, and
  // two blackjacks.
  Bet(100, LEFT);
  for (const auto& [cards, moves, line] : CASES) {
    SCOPED_TRACE(line);
    Deal(cards);
    if (*moves) Moves(moves);
    Until([&] { return Says(line); });
    ChipsAtRest();
  }
}

TEST_F(DrelmJackTest, TheArmTakesTwoHandsAwayBeforeTheOneThatStands) {
  SitDownWithDrelm();
  // After the seat's 19 the dealer gets K Q, then 9 9 and at last 7 T. The first two are taken
  // away, and the 17 that stays loses to the 19.
  Deal("TS KH 9D QC 9H 9C 7H TD");
  Until([&] { return Has("Arm"); });
  EXPECT_EQ(CardsOnTable(), "T 9, K Q");
  Seconds(0.45);
  Picture("drelm_arm");
  Seconds(0.4);
  Picture("drelm_slap");
  Until([&] { return CardsOnTable() == "T 9, 9 9"; });
  EXPECT_FALSE(CanTap("Stand"));
  UntilAsked();
  Picture("drelm_table");
  EXPECT_EQ(CardsOnTable(), "T 9, 7 ?");

  Restart();
  Enter();
  // The restart must bring back the third hand with its hidden card, and not replay the two that
  // were taken.
  EXPECT_EQ(CardsOnTable(), "T 9, 7 ?");
  Tap("Stand");
  EXPECT_EQ(ChipsAtRest(), 5100);
}

TEST_F(DrelmJackTest, OnlyADealers22IsHisOwnKindOfPush) {
  SitDownWithDrelm();
  Play(PUSH, "Stand");
  Sees("PUSH");
  EXPECT_FALSE(Has("FreebetPush"));
  EXPECT_EQ(ChipsAtRest(), 5000);
  // The dealer draws 10 + 6 + 6 = 22. Elsewhere that would be a bust and pay the 19, but here the
  // bet just comes back.
  Play("TS TH 9D 6C 6H", "Stand");
  Sees("DrelmJack Push");
  Until([&] { return All("FreebetPush").size() == 2; });
  Seconds(0.2);
  Picture("drelm_push");
  EXPECT_EQ(ChipsAtRest(), 5000);
}

TEST_F(DrelmJackTest, HelpTellsHisRules) {
  SitDownWithDrelm();
  // The point is taken once, before the dialog can cover the button. The second tap falls on the
  // same spot and must not open the rules twice.
  const Vector2 help = PointOf(Find("Help"));
  TapAt(help);
  TapAt(help);
  Sees("NOW YOU SEE IT");
  Look("drelm_rules", 1);
  EXPECT_EQ(All("DrelmJackRulesDialog").size(), 1);
  for (const char* page : {"drelm_rules_2", "drelm_rules_3"}) {
    Tap("RightButton");
    Look(page, 1);
  }
}

TEST_F(DrelmJackTest, AsManyBallsScoreAsTheServerSays) {
  SitDownWithDrelm(true);
  Decimal chips = 5000;
  for (const auto& [hits, prize] : {std::pair{0, 0}, {1, 50}, {2, 150}, {3, 200}}) {
    SCOPED_TRACE(hits);
    GetBallsOffered();
    Rig({hits});
    Tap("Bonusbtn");
    EXPECT_EQ(ThrowAll(), hits);
    if (hits == 0) Sees("Better Luck Next Time!");
    // The swing itself is a push, so only the price of 100 and the prize count: 4900, 4850, 4900
    // and 5000 after the four games.
    EXPECT_EQ(ChipsAtRest(), chips += prize - 100);
    UntilGone("BallGame");
    // Three hits bring a new offer at twice the stakes: a price of 200, and prizes of 100, 300 and
    // 400 instead of 50, 150 and 200.
    EXPECT_EQ(Has("Bonusbtn"), hits == 3);
  }
  EXPECT_EQ(TextOf("Bonusbtn"), "PLAY FOR | 200 | Price | 1, 2, 3 hits pay 100, 300, 400");
}

TEST_F(DrelmJackTest, ABallGameGoesOnAfterARestartAndHintsUntilABallIsThrown) {
  SitDownWithDrelm(true);
  GetBallsOffered();
  Seconds(1);
  Picture("balls_offer");
  Rig({2});
  Tap("Bonusbtn");
  Find("BallGame");
  Restart();
  Enter();
  Sees("Tap a ball to score!");
  Seconds(0.4);
  Picture("balls_ready");
  // The balls are thrown one by one so that each flight can be pictured. The hint has to be gone
  // from the first throw on.
  for (const Ref<Ball> ball : Find<BallGame>()->Balls) {
    TapOnTable(ball->Object());
    Seconds(0.7);
    Picture("balls_flight_" + ball->Object()->name);
    Seconds(0.65);
    Picture("balls_end_" + ball->Object()->name);
    EXPECT_FALSE(Shows("Tap a ball to score!"));
  }
  // 5000 - 100 for the game + 150 for two hits. The restart must neither charge again nor lose the
  // rigged outcome.
  EXPECT_EQ(ChipsAtRest(), 5050);
}

TEST_F(DrelmJackTest, ABallThatIsBouncedComesToRestWhereItLay) {
  SitDownWithDrelm(true);
  GetBallsOffered();
  Tap("Bonusbtn");
  const Ref<Ball> ball = UntilBallsAreReady()->Balls[MIDDLE];
  const float y = ball->Object()->LocalPosition().y;
  const TaskHandle bouncing = ball->StartTask(ball->coBounce());
  // Waiting until the ball is well above its place makes sure that it has really moved. Otherwise
  // a bounce that did nothing would pass the comparison below.
  Until([&] { return ball->Object()->LocalPosition().y > y + 40; });
  Until([&] { return bouncing.HasFinished(); });
  EXPECT_NEAR(ball->Object()->LocalPosition().y, y, 0.1);
  // Each call may give another offset, so many are drawn to test the limits on both axes.
  for (int draw = 0; draw < 500; ++draw) {
    const Vector3 offset = Ball::GetOffsetFromAngle();
    ASSERT_TRUE(offset.x >= -100 && offset.x <= 99 && offset.y >= -50 && offset.y <= -1);
  }
}

TEST_F(DrelmJackTest, TentsThatWereLeftComeBackAsTents) {
  SitDownWithDrelm(true);
  // The seat loses with 16 against 17, and this time the tents are offered instead of the balls.
  Play("TS TH 6D 7C", "Stand");
  Tap("TentGameBonusbtn");
  Tap("Let's Play");
  Find("TentGame");
  Restart();
  Enter();
  Find("TentGame");
  // Both games belong to the same table, so coming back has to restore the one that was left and
  // not the other.
  EXPECT_FALSE(Has("BallGame"));
}

}  // namespace
}  // namespace Velmora
