/*
 * Interrupts swings by killing the game, losing requests or answers and leaving the table, and
 * checks that play goes on from what the server holds, with nothing taken or paid twice. The
 * table-driven tests play up to a chosen moment, break off there, get back into the swing, make
 * the remaining moves and compare chips and cards with those of an undisturbed swing. They share
 * two seats with fixed bets of 100 and 10, on which their expected amounts rest.
 */
#include "game/events/EventManager.h"
#include "game/net/NetworkManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "tests/game/table/TableTest.h"
#include "tests/support/AnalyticsLines.h"

namespace Velmora {
namespace {

/// The right seat stands on 19, the middle one splits eights into a bust and a doubled 20, and the dealer
/// makes 17 with a third card. With an ace up there is insurance first, which the first seat takes and loses.
constexpr const char* UNDER_A_NINE = "TC 8S 9H 9D 8D 4C 6S KS 3S 9S 4H";
constexpr const char* UNDER_AN_ACE = "TC 8S AH 9D 8D 2C 6S KS 3S 9S 4H";
constexpr const char* ALL_MOVES = "Stand Split Hit Double";

class TwoSeatsTest : public TableTest {
 protected:
  void BetOnTwoSeats() {
    SitDown();
    Bet(100, RIGHT);
    Bet(10, MIDDLE);
  }
};

// In cardsFound a comma separates the seats and the dealer, a slash the hands of a split, and a
// question mark stands for the hidden card. won is the result of the whole swing: 110 is 100 for
// the right seat, -10 for the bust and 20 for the doubled hand, and a lost insurance of 50 makes
// it 60.
struct Moment {
  const char *name, *cards, *movesBefore, *cardsFound, *movesAfter;
  Decimal won;
};
const Moment MOMENTS[] = {
    {"Dealt", UNDER_A_NINE, "", "T 9, 8 8, 9 ?", ALL_MOVES, 110},
    {"InsuranceOpen", UNDER_AN_ACE, "", "T 9, 8 8, A ?", "InsureButton InsureDone Stand Split Hit Double",
     60},
    {"InsuranceLost", UNDER_AN_ACE, "InsureButton InsureDone", "T 9, 8 8, A ?", ALL_MOVES, 60},
    {"SecondSeat", UNDER_A_NINE, "Stand", "T 9, 8 8, 9 ?", "Split Hit Double", 110},
    {"FirstHandOfASplit", UNDER_A_NINE, "Stand Split", "T 9, 8 6 / 8, 9 ?", "Hit Double", 110},
    {"SecondHandOfASplit", UNDER_A_NINE, "Stand Split Hit", "T 9, 8 6 K / 8 3, 9 ?", "Double", 110},
    {"DealerDrawing", UNDER_A_NINE, ALL_MOVES, "T 9, 8 6 K / 8 3 9, 9 4 4", "", 110},
    {"AfterADoubledSeat", "5C 8S 9H 6D 9D 8C 9S", "Double", "5 6 9, 8 9, 9 ?", "Stand", 200},
    {"BlackjacksBeingPaid", "AC AS 9H KD KS 8C", "", "A K, A K, 9 8", "", 165},
    {"AfterABlackjack", "AC 8S 9H KD TD 8C", "", "A K, 8 T, 9 ?", "Stand", 160},
};

class KilledTest : public TwoSeatsTest, public testing::WithParamInterface<Moment> {};
INSTANTIATE_TEST_SUITE_P(Table, KilledTest, testing::ValuesIn(MOMENTS),
                         [](const auto& info) { return info.param.name; });

TEST_P(KilledTest, TheSwingLiesAsItDidAndGoesOn) {
  const Moment& moment = GetParam();
  BetOnTwoSeats();
  Play(moment.cards, moment.movesBefore);
  Seconds(0.6);
  Restart();
  Enter();
  UntilAsked();
  Picture(std::string("recovered_") + moment.name);
  EXPECT_EQ(CardsOnTable(), moment.cardsFound);
  Moves(moment.movesAfter);
  EXPECT_EQ(ChipsAtRest(), 5000 + moment.won);

  // No bets are placed here, so the seats must still know theirs: two wins with 20 bring 100 + 10.
  Play("TS TH 9H KD KH 8C", "Stand Stand");
  EXPECT_EQ(ChipsAtRest(), 5110 + moment.won) << "the same bets again";
}

/// The right seat busts, the middle one has a blackjack, which is paid at once, and the left one still plays.
TEST_F(TwoSeatsTest, TheAnalystsAreToldOnceWhatAHandHasBroughtThoughTheGameIsKilled) {
  BetOnTwoSeats();
  Bet(100, LEFT);
  Play("TS AS TH 9H 6S KS 9C 8C KC", "Hit");
  UntilAsked();
  Restart();
  // Listening starts after the kill, so the middle seat's blackjack, told before it, must not come
  // again. The right seat's 0 and the left one's 200, stake included, are still to be told.
  const AnalyticsLines told(Listener());
  Enter();
  Moves("Stand");
  ChipsAtRest();
  told.ExpectOnce({{"Winnings", "st3: HR v: 0"}, {"Winnings", "st3: HL v: 200"}});
  told.ExpectNever({{"Winnings", "st3: HC"}});
}

// movesBefore ends with the move that sends the failing request, and movesAfter holds what is left
// of the swing. Deal goes out before any move, AcknowledgeSwingResolution after the last.
struct Mishap {
  const char *request, *movesBefore, *movesAfter;
};
constexpr Mishap MISHAPS[] = {
    {"Deal", "", "InsureButton InsureDone Stand Split Hit Double"},
    {"Insurance", "InsureButton InsureDone", "Stand Split Hit Double"},
    {"Stand", "InsureButton InsureDone Stand", "Split Hit Double"},
    {"Split", "InsureButton InsureDone Stand Split", "Hit Double"},
    {"Hit", "InsureButton InsureDone Stand Split Hit", "Double"},
    {"DoubleDown", "InsureButton InsureDone Stand Split Hit Double", ""},
    {"AcknowledgeSwingResolution", "InsureButton InsureDone Stand Split Hit Double", ""},
};

class LostTest : public TwoSeatsTest, public testing::WithParamInterface<std::tuple<Mishap, bool>> {};
INSTANTIATE_TEST_SUITE_P(Table, LostTest, testing::Combine(testing::ValuesIn(MISHAPS), testing::Bool()),
                         [](const auto& info) {
                           return std::get<0>(info.param).request +
                                  std::string(std::get<1>(info.param) ? "Answer" : "Request");
                         });

TEST_P(LostTest, NothingIsPlayedOrPaidTwice) {
  const auto& [mishap, hasServerActed] = GetParam();
  BetOnTwoSeats();
  ExpectError("Internet may not be reachable");
  ExpectError("The connection was lost");
  server.Fail({.path = mishap.request, .noRequest = !hasServerActed, .noAnswer = hasServerActed});
  Play(UNDER_AN_ACE, mishap.movesBefore);
  Tap("OKButton");
  Moves(mishap.movesAfter);
  EXPECT_EQ(ChipsAtRest(), 5060);
  EXPECT_EQ(CardsOnTable(), "T 9, 8 6 K / 8 3 9, A 2 4");
  // A request that never reached the server is sent again after the OK. If only the answer was
  // lost, the server has already acted, so no second request may go out.
  EXPECT_EQ(Sent(mishap.request).size(), hasServerActed ? 1 : 2);
}

TEST_F(TableTest, ASecondFailureOfOneMoveRestartsTheSessionAndTheSwingGoesOn) {
  SitDown();
  Bet(100);
  ExpectError("Internet may not be reachable");
  ExpectError("The connection was lost");
  // The first failure takes the stand and the second its repetition after OKButton; then the
  // session ends and the table goes away.
  server.Fail({.path = "Stand", .noRequest = true, .times = 2});
  Play("TS 9H KD 8C", "Stand OKButton");
  Sees("CONNECTION ERROR");
  Tap("OKButton");
  Until([&] { return !table; });
  Seconds(5);
  Enter();
  Moves("Stand");
  EXPECT_EQ(ChipsAtRest(), 5100);
}

TEST_F(TableTest, AnAnswerWithoutCardsRestartsTheSession) {
  SitDown();
  Bet(100);
  ExpectError("can't be played");
  // The state names a hand but no cards, which the client must refuse rather than play on.
  server.Fail({.path = "Deal", .body = R"({"Common": {}, "State": {"Seats": [{"Hands": [{}]}]}})"});
  Deal("TS 9H KD 8C");
  Sees("CONNECTION ERROR");
}

TEST_F(TableTest, ChipsThatWereNeverDealtOnGoBackToWhoLeaves) {
  SitDown();
  Bet(100);
  Play("TS 9H KD 8C", "Stand");
  ChipsAtRest();
  Deal();
  // The win had made it 5100; the next bet is taken at once, before its request goes out.
  EXPECT_EQ(PlayerProgressManager::GetInstance()->CreditsBalance(), 5000);
  table->DestroyView();  // while the cards are being shuffled
  Seconds(3);
  // This one belongs to the first swing. The second was never sent, so its 100 come back.
  EXPECT_EQ(Sent("Deal").size(), 1);
  EXPECT_EQ(PlayerProgressManager::GetInstance()->CreditsBalance(), 5100);
}

TEST_F(TableTest, ASwingThatIsLeftWaitsAtItsTable) {
  SitDown();
  Bet(100);
  Play("5S 9H 4D 8C KS", "Hit");
  UntilAsked();
  Back();
  Until([&] { return !table; });
  Seconds(5);
  Enter();
  Moves("Stand");
  EXPECT_EQ(ChipsAtRest(), 5100);
}

}  // namespace
}  // namespace Velmora
