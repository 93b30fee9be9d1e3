/*
 * Plays blackjack swings against a server that can be told which cards to deal and which answers
 * to spoil. The fixture adds up the chip changes that the hub announces, and the tests compare
 * these sums with the balance that the server gives when asked. Cards and faults are set before
 * the move that meets them is sent. A move may thus fail on its way, yet its stake must be taken
 * once and its win paid once.
 */
#include "game/events/EventManager.h"
#include "game/net/GameServer.h"
#include "game/net/models/Balances.h"
#include "game/net/models/games/BlackjackTables.h"
#include "tests/game/net/LiveServerTest.h"

namespace Velmora {
namespace {

struct BlackjackSwingTest : LiveServerTest {
  Ref<GameServer> game = GameServer::GetInstance();
  /// What the hub has told of the player's chips: all changes, and those by play.
  Decimal told, won;

  BlackjackSwingTest() {
    EventManager::BalancesUpdate.Subscribe(player, [this](const std::shared_ptr<const Balances>& balances) {
      for (const Balances::Delta& delta : balances->deltas)
        if (delta.currencyType == DeltaCurrencyType::Credits) told += delta.amount;
      won += balances->GetDeltaTotal(DeltaCurrencyType::Credits, DeltaReason::BlackjackGamePlay);
    });
  }

  /// A swing with every move there is. Whatever goes wrong on the way, the moves are the same.
  void PlaySwing() {
    // Making a call does not send it; Ask does so in the loop below, one move after the other,
    // since each depends on the table the last one left.
    const struct {
      ServerCall<SingleDeckGameState> call;
      GameActions allowed;
    } moves[] = {
        {game->SingleDeckBlackjack_Deal("1", {100}, {0}, 0), GameActions::Insurance},
        {game->SingleDeckBlackjack_Insurance("1", {false}),
         GameActions::Hit | GameActions::Stand | GameActions::DoubleDown | GameActions::Split},
        {game->SingleDeckBlackjack_Split("1"),
         GameActions::Hit | GameActions::Stand | GameActions::DoubleDown},
        {game->SingleDeckBlackjack_DoubleDown("1"),
         GameActions::Hit | GameActions::Stand | GameActions::DoubleDown},
        {game->SingleDeckBlackjack_Hit("1"), GameActions::Hit | GameActions::Stand},
        {game->SingleDeckBlackjack_Stand("1"), GameActions::Deal},
    };
    // The player gets 8 and 8, the dealer an ace and a 6, which makes 17. After the split the
    // first hand draws 3 and doubles on a ten for 21; the second draws 2 and hits a 9 for 19. Both
    // win.
    server.DealNext("8S AH 8D 6C 3C TH 2C 9S");
    for (const auto& [call, allowed] : moves) {
      const ServerAnswer<SingleDeckGameState> state = Ask(call);
      // A failed ASSERT leaves PlaySwing but not the test that called it, so the chip checks there
      // still run.
      ASSERT_TRUE(state) << call.Request().request.uri;
      EXPECT_EQ(state->allowedMoves, allowed) << call.Request().request.uri;
    }
    EXPECT_TRUE(Ask(game->SingleDeckBlackjack_AcknowledgeSwingResolution("1")));
    EXPECT_TRUE(Ask(game->SingleDeckBlackjack_GetRecoveryState("1"))->state.dealerHand.cards.empty());
  }
};

TEST_F(BlackjackSwingTest, ASwingCostsAndPaysTheSameWhateverAnswerIsLost) {
  const char* const MOVES[] = {
      "Deal", "Insurance", "Split", "DoubleDown", "Hit", "Stand", "AcknowledgeSwingResolution"};
  const std::pair<const char*, std::optional<Fault>> cases[] = {
      {"all is well", {}},
      {"the answer is lost", Fault{.noAnswer = true}},
      {"the answer says nothing", Fault{.body = "{}"}},
      {"refused after acting", Fault{.status = 500}},
      {"refused without acting", Fault{.refusal = 500}},
  };
  ASSERT_TRUE(Connect());
  for (const auto& [name, fault] : cases) {
    SCOPED_TRACE(name);
    for (const char* move : MOVES) {
      if (!fault) break;
      Fault one = *fault;
      one.path = move;
      server.Fail(one);
    }
    told = won = 0;
    const Decimal before = Ask(game->GetBalances())->credits;
    PlaySwing();
    EXPECT_EQ(won, 2 * 100 + 100);  // the doubled hand, and the other
    EXPECT_EQ(Ask(game->GetBalances())->credits - before, told);
  }
}

TEST_F(BlackjackSwingTest, AMoveThatWasUnderWayWhenTheGameEndedIsFoundAtTheTable) {
  ASSERT_TRUE(Connect());
  // Ten and 6 go to the player, 9 and 8 to the dealer; the 2 is left for the hit, which makes 10 +
  // 6 + 2 = 18.
  server.DealNext("TS 9H 6S 8D 2C");
  server.Fail({.path = "Deal", .noAnswer = true});
  game->SingleDeckBlackjack_Deal("1", {100}, {0}, 0).Send();
  ASSERT_TRUE(PlayUntil([this] { return !diary.empty(); }));
  ASSERT_TRUE(Connect());
  const auto table = Ask(game->SingleDeckBlackjack_GetRecoveryState("1"));
  ASSERT_TRUE(table);
  EXPECT_EQ(table->state.dealerHand.cards.size(), 1u);
  EXPECT_EQ(Ask(game->GetBalances())->credits, 5000 - 100);
  EXPECT_EQ(Ask(game->SingleDeckBlackjack_Hit("1"))->state.seats.at(1).hands.at(0).value, 18);
}

TEST_F(BlackjackSwingTest, ARefusedDealIsNotSentAgainToWhoHasSatDownAnew) {
  ASSERT_TRUE(Connect());
  server.Fail({.path = "Deal", .refusal = 500});
  // Made before the table is asked for its state but sent after it: this order is what the test is
  // about.
  const auto deal = game->SingleDeckBlackjack_Deal("1", {100}, {0}, 0);
  ASSERT_TRUE(Ask(game->SingleDeckBlackjack_GetRecoveryState("1")));
  Ask(deal);
  EXPECT_EQ(Ask(game->GetBalances())->credits, 5000);
}

}  // namespace
}  // namespace Velmora
