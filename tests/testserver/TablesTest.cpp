/*
 * Plays whole rounds at the test server's tables and compares the results, the chips told in the
 * answers and the chips in the account. The cards are fixed beforehand, and Play returns one
 * answer for the deal and one for each move, so a test can say in which answer a piece of news
 * must come. A round's chips come while it is played, but its experience and levels come when it
 * is acknowledged or the player goes on. Later tests follow what outlives a round: jackpots,
 * limits, the bold meter, Lady Luck and loyalty.
 */
#include <gmock/gmock.h>

#include "tests/testserver/CasinoTest.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

const std::string SINGLE_DECK = "singledeckblackjack/1/", FREE_BET = "freebetblackjack/1/";
const std::string PROGRESSIVE = "progressiveblackjack/1/", DRELM_JACK = "drelmjackblackjack/2/";

struct ServerTablesTest : CasinoTest {
  struct Round {
    const char *cards, *moves, *results;  // the cards of the player and the dealer in turn, then those drawn
    int won;                              // with a bet of 100
  };
  /// Each by a player who has seen all levels, so that only the cards change his chips.
  void Expect(const std::string& table, std::initializer_list<Round> rounds, int sideBet = 0) {
    // Every round starts with a newly entered player and 1000 chips, so no row depends on the one
    // before.
    for (const Round& round : rounds) {
      SCOPED_TRACE(table + round.cards + ": " + round.moves);
      Enter({.level = 30, .chips = 1000});
      const std::vector<Json> answers = Play(table, round.cards, round.moves, sideBet);
      Decimal told;
      // Bets are told as negative amounts, so the sum over all answers is the net result and must
      // agree with the account.
      for (const Json& answer : answers) told += ChipsIn(answer);
      EXPECT_EQ(answers.back()["AllowedMoves"].Text(), "1") << "the round isn't over";
      EXPECT_EQ(Results(answers.back()), round.results);
      EXPECT_EQ(told, round.won);
      EXPECT_EQ(Chips(), 1000 + round.won);
      // An acknowledgement may be repeated: the second one finds nothing left to settle and still
      // succeeds.
      for (int repeat = 0; repeat < 2; ++repeat) {
        Acknowledge(table);
        EXPECT_EQ(status, 200);
      }
      EXPECT_EQ(Get(table + "Recovery")["State"]["DealerHand"]["Cards"].Size(), 0u);
    }
  }
};

TEST_F(ServerTablesTest, TheSingleDeckTablePlaysByTheRules) {
  // With the bet of 100, insurance costs 50: against 7D the hand wins 100 and the insurance is
  // lost, which leaves 50; against KD the hand loses 100 and the insurance brings 100, which
  // leaves 0. In the split of eights, the second hand gets its second card only when the first is
  // done: 8S 3C TH is a doubled 21, then 8D 2C KS is 20. The dealer draws 5C to 16 and has 21, so
  // 200 is pushed and 100 lost.
  Expect(SINGLE_DECK,
         {
             {"AS 9H KS 8D", "", "Blackjack", 150},
             {"AS TH KS AD", "", "Push", 0},
             {"TS TH 9S AD", "", "Lose", -100},
             {"TS AH 9S 7D", "Insure Stand", "Win", 50},
             {"TS AH 9S 7D", "Decline Stand", "Win", 100},
             {"TS AH 9S KD", "Insure", "Lose", 0},
             {"TS AH 9S KD", "Decline", "Lose", -100},
             {"AS AH KS 7D", "Insure", "Blackjack", 100},  // even money
             {"AS AH KS KD", "Insure", "Push", 100},
             {"AS AH KS 7D", "Decline", "Blackjack", 150},
             {"TS 9H 6S 8D KC", "Hit", "Busted", -100},
             {"TS 9H 6S 8D 5C", "Hit", "Win", 100},  // 21 ends the hand by itself
             {"TS 6H 7S AD", "Stand", "Push", 0},    // the dealer stands on a soft 17
             {"6S 6H 5S TD TC 9C", "DoubleDown", "Win", 200},
             {"8S 6H 8D TD 3C TH 2C KS 5C", "Split DoubleDown Hit Stand", "Push Lose", -100},
             {"AS 6H AD TD 5C 9C KC", "Split", "Win Win", 200},           // aces get one card each
             {"TS 6H KD TD AC 9C 5H", "Split Stand", "Push Lose", -100},  // no blackjack after a split
             {"TS 6H 8S TD 6C", "Stand", "Win", 100},                     // 22 is a bust here
         });
}

TEST_F(ServerTablesTest, FreeBetsWinAsRealOnesAndCostNothing) {
  // A free double risks only the first bet: 11 and TC win 200, but 11 and 2C lose 100. After a
  // free split two lost hands cost 100 together, and with two free doubles on top, two wins bring
  // 400. A double that is not free costs its 100 even on the free hand, so 17 and 14 against 19
  // lose 200. A dealer's 22 pushes, 23 is a bust.
  Expect(FREE_BET, {
                       {"6S 9H 5S TD TC", "DoubleDown", "Win", 200},
                       {"6S 9H 5S TD 2C", "DoubleDown", "Lose", -100},
                       {"6S 9H 5S TD 8C", "DoubleDown", "Push", 0},
                       {"6S 9H 2S TD 2C", "DoubleDown", "Lose", -200},  // 8 is not free
                       {"AS 9H 8S TD 5C", "DoubleDown", "Lose", -200},  // nor with an ace
                       {"8S 9H 8D TD 9C 9S", "Split Stand Stand", "Lose Lose", -100},
                       {"8S 7H 8D TD 3C TC 2S KS", "Split DoubleDown DoubleDown", "Win Win", 400},
                       {"8S 9H 8D TD 9C 4S 2C", "Split Stand DoubleDown", "Lose Lose",
                        -200},  // a paid double on a free hand
                       {"TS 9H KD TD 7C 7S", "Split Stand Stand", "Lose Lose", -200},  // tens are not free
                       {"TS 6H 8S TD 6C", "Stand", "Push", 0},
                       {"TS 6H 8S TD 7C", "Stand", "Win", 100},
                   });
  // The bet takes all 100 chips, so the double succeeds only because it is free.
  Enter({.chips = 100});
  const Json pushed = Play(FREE_BET, "6S 6H 5S TD TC 6C", "DoubleDown").back();
  // The wager shown includes the free part, although the player put up only 100.
  EXPECT_EQ(pushed["State"]["Seats"][1]["Hands"][0]["Wager"].Text(), "200");
  // The dealer's 22 has the result of a push, not that of a bust.
  EXPECT_EQ(pushed["State"]["DealerHand"]["HandResult"].Text(), "5");
}

TEST_F(ServerTablesTest, TheDrelmJackDealerThrowsAwayGoodHandsTwiceAtMost) {
  // In the first row the dealer's 9H 9D is thrown away and TC 7C, 17, loses to 18. In the second,
  // 18 and then 20 go, but the third hand, QH 9C, stays and its 19 wins. A dealer's blackjack is
  // kept and ends the round at once.
  Expect(DRELM_JACK, {
                         {"TS 9H 8S 9D TC 7C", "Stand", "Win", 100},
                         {"TS 9H 8S 9D TC KC QH 9C", "Stand", "Lose", -100},
                         {"TS KH 8S AD", "", "Lose", -100},
                         {"TS 6H 8S TD 6C", "Stand", "Push", 0},
                     });
  // No move is made here: the hands are thrown away during the deal, before the player acts.
  const Json state = Play(DRELM_JACK, "TS 9H 8S 9D TC KC 5H 9C").back()["State"];
  EXPECT_EQ(state["DiscardedDealerHands"].Size(), 2);
  EXPECT_EQ(state["DiscardedDealerHands"][1]["Value"].Text(), "20");
  // Only the open 5H is counted while the round goes on; 9C is still hidden.
  EXPECT_EQ(state["DealerHand"]["Value"].Text(), "5");
}

TEST_F(ServerTablesTest, EachRoomsSideBetPaysForItsOwnEvent) {
  // Room 2 pays 15 to 1 for a pair, and a ten with a king is none, as ranks are compared and not
  // values.
  Expect("singledeckblackjack/2/",
         {{"9S 9H 9D TD", "Stand", "Lose", -100 + 150}, {"TS 9H KD TD", "Stand", "Win", 100 - 10}}, 10);
  // Room 3 pays 2 to 1 when the dealer busts, here with 22.
  Expect("singledeckblackjack/3/",
         {{"TS 6H 8S TD 6C", "Stand", "Win", 100 + 20}, {"9S 9H 9D TD", "Stand", "Lose", -100 - 10}}, 10);
  // A side bet of 50 brings 200 net for a blackjack or a 21 of three cards. The 21 of four cards
  // wins the pot, 5000 and the 100 that this deal added, less the 50 put up. After a split only
  // the first hand counts: 8D 3S TC is 21 on the second, and the 50 are lost.
  Expect(PROGRESSIVE,
         {{"AS 9H KS 8D", "", "Blackjack", 150 + 200},
          {"TS 9H 6S 8D 5C", "Hit", "Win", 100 + 200},
          {"TS 9H 2S 8D 4C 5C", "Hit Hit", "Win", 100 - 50 + 5100},
          {"8S 9H 8D TD 9C 3S TC", "Split Stand Hit", "Lose Win", -50}},
         50);
}

TEST_F(ServerTablesTest, SeatsPlayFromTheRightAndASideBetIsToldAtItsMoment) {
  Enter({.level = 30});
  // The cards go to seat 0, seat 2 and the dealer in turn, so seat 0 has the eights, seat 2 the
  // nines and the dealer 6D TD. Seat 0, the right one, plays first.
  casino.The<ServerSide::RiggedDeals>().Add("8S 9C 6D 8H 9D TD 3C TC 2S");
  Post(PROGRESSIVE + "Deal", R"({"Wagers": [10, 0, 30], "SideBets": [50, 0, 50]})");
  Post(PROGRESSIVE + "Split");
  // The hit makes 8S 3C TC, a 21 that ends the first hand, but the side bet waits for the whole
  // seat.
  EXPECT_EQ(Post(PROGRESSIVE + "Hit")["Jackpot"]["Payouts"].Size(), 0) << "the seat's second hand is to play";
  const Json seatDone = Post(PROGRESSIVE + "Stand");
  EXPECT_EQ(seatDone["State"]["ActiveHandAddress"].Write(), R"({"HandId":0,"SeatId":2})");
  // The 250 are the stake of 50 and the 200 won.
  EXPECT_EQ(ChipsIn(seatDone, "SideBet"), 250);
  const Json over = Post(PROGRESSIVE + "Stand");
  // The chips are not told a second time, though the list of payouts still names them at the end.
  EXPECT_EQ(ChipsIn(over, "SideBet"), 0);
  EXPECT_EQ(over["Jackpot"]["Payouts"].Write(),
            R"([{"Amount":250,"HandAddress":{"HandId":0,"SeatId":0},"IsJackpot":false}])");
}

TEST_F(ServerTablesTest, APotGrowsUntilThePlayerOrSomebodyElseWinsIt) {
  const Json before = Enter({.level = 30})["Jackpots"]["GameJackpots"];
  // Gives an empty value if the room has no pot.
  const auto potIn = [](const Json& jackpots, std::string_view room) {
    for (const Json& pot : jackpots.Items()) {
      if (pot["GameId"].Text() == "Progressive" && pot["RoomId"].Text() == room) return pot;
    }
    return Json();
  };
  const Json won = Play(PROGRESSIVE, "TS 9H 2S 8D 4C 5C", "Hit Hit", 50).back();
  EXPECT_EQ(ChipsIn(won, "ProgressiveJackpot"), 5100);
  EXPECT_EQ(won["Jackpot"]["Payouts"][0]["IsJackpot"].Text(), "true");
  // A won pot starts again from where it stood on entering.
  EXPECT_EQ(potIn(won["Common"]["Jackpots"]["GameJackpots"], "1").Write(), potIn(before, "1").Write());

  // Each deal adds 100 even without a side bet, so the 19th shows 6900.
  for (int deal = 1; deal < 20; ++deal)
    EXPECT_EQ(As<int>(Play(PROGRESSIVE, "AS 9H KS 8D")[0]["Jackpot"]["Balance"]["Actual"]),
              5000 + 100 * deal);
  // The 20th deal brings the pot to 7000, at which somebody else wins it.
  Play(PROGRESSIVE, "AS 9H KS 8D");
  // The %65 stands for an e, so this also checks that the server decodes the query.
  const Json after = Get("slotsprogressives/State?gameId=Progressiv%65")["GameJackpots"];
  EXPECT_EQ(after.Size(), 2);
  EXPECT_EQ(potIn(after, "1")["Balance"].Text(), "5000");
  EXPECT_EQ(potIn(after, "1")["WinEvents"][0]["AmountWon"].Text(), "7000");
  EXPECT_EQ(potIn(after, "2").Write(), potIn(before, "2").Write());
}

TEST_F(ServerTablesTest, TheLimitsGrowWithTheOpenRoomsAndRoomZeroIsTheFirst) {
  for (const auto [rooms, greatest] : {std::pair(1, 500), {2, 2500}, {3, 10'000}}) {
    const Json stats = Enter({.chips = 50'000, .rooms = rooms})["Common"]["CollectibleEvent"]["Stats"];
    EXPECT_EQ(stats.Size(), 4);
    EXPECT_EQ(As<int>(stats[0]["MaxBet"]), greatest);
    // The second game's limit stops at 2500 even with three rooms open.
    EXPECT_EQ(As<int>(stats[1]["MaxBet"]), std::min(greatest, 2500));
    EXPECT_EQ(As<bool>(stats[0]["Nodes"][1]["IsNextRoomUnlocked"]), rooms == 3);
    EXPECT_FALSE(As<bool>(stats[0]["Nodes"][2]["IsNextRoomUnlocked"]));
    // The bet that is one too high comes first, because the accepted one leaves a round open.
    for (const int over : {1, 0}) {
      Post("singledeckblackjack/0/Deal", fmt::format(R"({{"Wagers": [0, {}]}})", greatest + over));
      EXPECT_EQ(status, over ? 400 : 200);
    }
    // The deal was sent to room 0 and is found again in room 1.
    EXPECT_EQ(As<int>(Get(SINGLE_DECK + "Recovery")["State"]["Seats"][1]["Wager"]), greatest);
    EXPECT_FALSE(Get(FREE_BET + "Recovery")["State"]["Seats"][1].HasValue());
  }
}

TEST(ServerRoomsTest, AFourthRoomKeepsTheLastLimits) {
  const ServerSide::TableGame game{"SingleDeck", {}, {{"one"}, {"two"}, {"three"}, {"four"}}};
  ServerSide::Player player;
  std::vector<int> greatest;
  for (int room = 1; room <= 4; ++room) {
    // The limit is read before this room's collection is filled, so it reflects only the rooms
    // before it.
    greatest.push_back(ServerSide::LimitsOf(player, game).greatest);
    player.State<ServerSide::Collection>().CountAt({game, room}) = ServerSide::Collection::SET;
  }
  EXPECT_THAT(greatest, ElementsAre(500, 2500, 10'000, 10'000));
}

TEST_F(ServerTablesTest, TheFourthBoldMovePaysAndEmptiesTheMeter) {
  // At level 4 even the double of an 11 moves no meter.
  Enter({.level = 4});
  EXPECT_FALSE(
      Play(SINGLE_DECK, "6S 9H 5S TD TC", "DoubleDown").back()["Common"]["BoldPlayEvent"].HasValue());

  Enter({.level = 30});
  // Doubling an 8 is not a bold move, unlike doubling the 11 below.
  EXPECT_FALSE(
      Play(SINGLE_DECK, "6S 9H 2S TD TC", "DoubleDown").back()["Common"]["BoldPlayEvent"].HasValue());
  Play(SINGLE_DECK, "6S 9H 5S TD TC", "DoubleDown");
  Acknowledge(SINGLE_DECK);
  // The recovery still tells the meter's level after the round was acknowledged.
  EXPECT_EQ(Get(SINGLE_DECK + "Recovery")["Common"]["BoldPlayEvent"]["BoldMeterLevel"].Text(), "25");

  const auto answers = Play(SINGLE_DECK, "5S 9H 5D TD 4C TC 6C KS", "Split DoubleDown DoubleDown");
  // The deal already tells which moves would be bold: a pair of fives can be split or doubled as a
  // 10.
  EXPECT_EQ(answers[0]["Common"]["BoldMoves"].Write(), R"({"Split":"Split","DoubleDown":"DoubleDown"})");
  std::vector<std::string> told;
  for (const Json& answer : answers) {
    told.push_back(fmt::format("{} {}", answer["Common"]["BoldPlayEvent"]["BoldMeterLevel"].Text(),
                               ChipsIn(answer, "BoldPlayBonus").ToInt()));
  }
  // The meter stands at 25 from the round before. The deal tells nothing, the split makes it 50
  // and the first double 75; the second double fills it, which pays 500 and sets it back to 0.
  EXPECT_THAT(told, ElementsAre(" 0", "50 0", "75 0", "0 500"));
}

TEST_F(ServerTablesTest, LadyLuckComesAfterThreeLossesInARowToWhoHasFewChips) {
  Enter({.chips = 1500, .meetsLadyLuck = true});
  const char *lost = "TS TH 9S AD", *pushed = "AS TH KS AD";
  std::vector<int> gifts;
  // Five losses leave 1000 chips and bring no gift, though there are more than three in a row. The
  // gift of 300 comes with the third loss after the push, at 700 chips, and the next loss brings
  // none.
  for (const char* cards : {lost, lost, lost, lost, lost, pushed, lost, lost, lost, lost})
    gifts.push_back(ChipsIn(Play(SINGLE_DECK, cards)[0], "LadyLuckBonus").ToInt());
  EXPECT_THAT(gifts, ElementsAre(0, 0, 0, 0, 0, 0, 0, 0, 300, 0));
}

TEST_F(ServerTablesTest, LevelsComeOneByOneEachWithItsUnlock) {
  Enter({.levelsUp = true});
  std::vector<int> swings;
  Json common;
  for (int swing = 1; swing <= 90; ++swing) {
    // Each round was acknowledged in the pass before, so a deal has no level left to tell.
    EXPECT_FALSE(Play(SINGLE_DECK, "AS TH KS AD")[0]["Common"]["LevelUpEvent"].HasValue());
    const Json answer = Acknowledge(SINGLE_DECK);
    common = answer["Common"];
    if (!common["LevelUpEvent"].HasValue()) continue;
    swings.push_back(swing);
    EXPECT_EQ(ChipsIn(answer, "LevelUp"), 100 * As<int>(common["LevelUpEvent"]["Level"]));
  }
  // A swing gives 100 points, so a level that begins at 250 comes with the third swing.
  EXPECT_THAT(swings, ElementsAre(3, 10, 23, 40, 63, 90));
  EXPECT_EQ(common["Unlocks"].Write(),
            R"({"Games":["SingleDeck","FreeBet"],"SeatRight":true,"Collectibles":true,"BoldPlay":true,)"
            R"("AutoRebet":true,"Strip":false})");
}

TEST_F(ServerTablesTest, ASwingsExperienceIsToldOnceThoughItIsNeverAcknowledged) {
  const auto experience = [](const Json& common) { return As<int>(common["Balances"]["Experience"]); };
  const struct {
    const char* what;
    std::function<Json()> common;
  } CASES[] = {
      {"he acknowledges it", [&] { return Acknowledge(SINGLE_DECK)["Common"]; }},
      {"he deals again", [&] { return Play(SINGLE_DECK, "TS 9H KD 8C")[0]["Common"]; }},
      {"he plays elsewhere", [&] { return Play(FREE_BET, "TS 9H KD 8C")[0]["Common"]; }},
      {"the game was killed", [&] { return StartUp()["Common"]; }},
  };
  for (const auto& [what, common] : CASES) {
    SCOPED_TRACE(what);
    Enter({.unlocks = {"FreeBet"}});
    // The blackjack ends the round with the deal, but its experience is not told yet.
    EXPECT_EQ(experience(Play(SINGLE_DECK, "AS 9H KS 8D")[0]["Common"]), 0);
    EXPECT_EQ(experience(common()), 100);
    // Nothing was played at this table; neither this call nor the next start may count the swing
    // again.
    EXPECT_EQ(experience(Acknowledge(DRELM_JACK)["Common"]), 100);
    EXPECT_EQ(experience(StartUp()["Common"]), 100);
  }
}

TEST_F(ServerTablesTest, TheNewsOfAnAcknowledgementComesAgainOnlyForWhoHasLostItsAnswer) {
  Enter({.levelsUp = true});
  // The second and third deals settle the rounds before them, so only the third round waits for
  // the acknowledgement, which brings 300 points.
  for (int swing = 0; swing < 3; ++swing) Play(SINGLE_DECK, "AS 9H KS 8D");
  const auto level = [](const Json& answer) { return As<int>(answer["Common"]["LevelUpEvent"]["Level"]); };
  EXPECT_EQ(level(Acknowledge(SINGLE_DECK)), 2);
  // Only with this header does the recovery repeat the level and its 200 chips; the table itself
  // is already cleared.
  const Json asked = Ask("GET", SINGLE_DECK + "Recovery", "", {{"X-Lost-Answer", "true"}});
  EXPECT_EQ(level(asked), 2);
  EXPECT_EQ(ChipsIn(asked, "LevelUp"), 200);
  EXPECT_EQ(asked["State"]["DealerHand"]["Cards"].Size(), 0u);
  // Without the header there is no event, and the missing level reads as 0.
  EXPECT_EQ(level(Get(SINGLE_DECK + "Recovery")), 0);
}

TEST_F(ServerTablesTest, ALevelAndLadyLuckWaitWhileABonusGameIsOffered) {
  bool offers = true;
  casino.roundEnds.Add([&](ServerSide::Call& call, auto&) {
    if (offers) call.news.events.Set("BonusGameEvent", 3);
  });
  Enter({.chips = 500, .levelsUp = true, .meetsLadyLuck = true});
  // Exactly -100 in each deal shows that no gift was added, although the third loss leaves only
  // 200 chips.
  for (int swing = 0; swing < 3; ++swing) EXPECT_EQ(ChipsIn(Play(SINGLE_DECK, "TS TH 9S AD")[0]), -100);
  offers = false;
  // The gift that was held back comes with the next round, even though this one is won.
  EXPECT_EQ(ChipsIn(Play(SINGLE_DECK, "AS 9H KS 8D")[0], "LadyLuckBonus"), 300);
  EXPECT_EQ(Acknowledge(SINGLE_DECK)["Common"]["LevelUpEvent"]["Level"].Text(), "2");
}

TEST_F(ServerTablesTest, LoyaltyComesWithTimeAndPlayUpToItsCap) {
  Enter({.level = 30});
  const auto claimAfter = [&](int seconds) {
    // The clock moves only by hand, which makes the remaining seconds exact.
    now = now + TimeSpan::FromSeconds(seconds);
    return Post("loyaltytimer/claimloyaltyversion2");
  };
  // Loyalty can be claimed every 60 seconds, so 15 are left after 45.
  EXPECT_EQ(claimAfter(45).Write(), R"({"ClaimSuccess":false,"SecondsRemaining":15.0})");
  EXPECT_EQ(claimAfter(15)["Common"]["Balances"].Write(),
            R"({"Credits":-1,"Experience":-1,"Loyalty":25,"Deltas":[]})");
  // The fishbowl rolls over with every 500 wagered, five bets of 100, and the fourth time brings
  // 25 loyalty.
  for (int swing = 1; swing <= 20; ++swing) {
    const Json meters = Play(SINGLE_DECK, "AS TH KS AD")[0]["Common"]["LoyaltyAccumulator"];
    EXPECT_EQ(As<bool>(meters["FishbowlRolledOver"]), swing % 5 == 0);
    EXPECT_EQ(As<int>(meters["LoyaltyAwarded"]), swing == 20 ? 25 : 0);
  }
  // The player has 50 by now, 25 from the claim and 25 from play. Ten more claims reach 300, and
  // those after them add nothing.
  for (int minute = 0; minute < 12; ++minute) claimAfter(60);
  const Json common = claimAfter(60)["Common"];
  EXPECT_EQ(common["Balances"]["Loyalty"].Text(), "300");
  EXPECT_EQ(common["IsLoyaltyAvailable"].Text(), "false");
}

}  // namespace
}  // namespace Velmora
