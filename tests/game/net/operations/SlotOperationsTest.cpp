/*
 * Plays slot machines against a scripted server and checks that a call whose answer gets lost is
 * neither played twice nor forgotten. Lose enters a machine in one state, leaves the next call
 * unanswered and shows a second state when the client looks again. The client compares the two: if
 * the server has not acted, the call is sent again, otherwise its result is rebuilt from the newer
 * state. The machine sits in the world's CurrentMachine, so Lose has to come before the call under
 * test, and a spin's result must go through ApplySpinResult before the machine's free spins are
 * read.
 */
#include "game/net/models/games/Slots.h"
#include "tests/game/net/operations/OperationsTest.h"

namespace Velmora {
namespace {

// The balances test expects this answer to pay 70. None of its rebuilt results pays that, so a 70
// proves that the spin was sent a second time.
constexpr const char* SPIN = R"({"ReelIndex":[0],"ReelsBySymbolIndex":[[3]],"PLW":[3,50,7,12,20]})";

/// A player before a machine, as its page would leave it between two calls.
class SlotOperationsTest : public OperationsTest {
 protected:
  // A reference into the world: assigning to it replaces the machine against which the operations
  // compare a later state.
  std::shared_ptr<GameModels::MetaData>& machine = world.The<CurrentMachine>().metaData;

  /// Enters the machine, and has the next call's answer lost after the server has acted, or before. From then
  /// on the machine is as `now`.
  void Lose(const char* before, const char* now, const char* answer) {
    // The lambdas copy the pointers, not the texts, so the texts must outlive the last request, as
    // string literals do.
    http.answer = [=](const HttpRequest&) { return ScriptedHttp::Success(before); };
    machine = Ask(server->Game_GetMetaData("Rurezozu", false));
    // Entering the machine sends requests too; without this they would be counted with those of
    // the call under test.
    http.sent.clear();
    // The counter lives in the lambda, hence mutable, and a look at the state does not raise it.
    // So the first real call gets no answer and a later one gets `answer`, however often the state
    // is asked for in between.
    http.answer = [=, calls = 0](const HttpRequest& request) mutable {
      if (request.url.ends_with("state")) return ScriptedHttp::Success(now);
      return calls++ ? ScriptedHttp::Success(answer) : ScriptedHttp::NoAnswer();
    };
  }
};

// FSRT holds the spins left, then the size of each batch won. The paid spin wins 2, giving [2,2].
// The first free spin uses one and wins 2 more: 2 - 1 + 2 = 3, giving [3,2,2]. Then it counts down
// to 1, and the batch is gone.
TEST_F(SlotOperationsTest, FreeSpinsArePlayedUntilTheBatchIsUsedUp) {
  Answer({ScriptedHttp::Success(R"({"ReelsBySymbolIndex":[]})")});
  machine = Ask(server->Game_GetMetaData("Rizazed", true));
  const char* const WON =
      R"({"ReelIndex":[],"ReelsBySymbolIndex":[],"ReelSpinEvents":[{"FreeSpinsTriggeredInstant":[{"NumFreeSpins":2,"RequiredWager":25}]}]})";
  // Five spins are made from three answers, so the last one has to serve for the three spins that
  // win nothing new.
  Answer({ScriptedHttp::Success(WON), ScriptedHttp::Success(WON), ScriptedHttp::Success(SPIN)});
  http.sent.clear();
  machine->ApplySpinResult(Ask(server->Slots_Spin("Rizazed", 25)));
  // The state is read afresh in each round, and the loop ends once ApplySpinResult has emptied it.
  // The arguments are taken from the batch before that call changes it.
  while (const auto& batch = machine->slotsState.freeSpinState) {
    machine->ApplySpinResult(Ask(server->Slots_FreeSpin(
        "Rizazed", batch->requiredWager, batch->numRemainingFreeSpins, batch->originalTotalFreeSpins)));
  }
  EXPECT_EQ(Requests(), R"(POST rizazedslots/spin {"SO":[],"CLP":[1000,40,25],"FSRT":[]}, )"
                        R"(POST rizazedslots/spin {"SO":[2],"CLP":[25],"FSRT":[2,2]}, )"
                        R"(POST rizazedslots/spin {"SO":[2],"CLP":[25],"FSRT":[3,2,2]}, )"
                        R"(POST rizazedslots/spin {"SO":[2],"CLP":[25],"FSRT":[2,2,2]}, )"
                        R"(POST rizazedslots/spin {"SO":[2],"CLP":[25],"FSRT":[1,2,2]})");
}

TEST_F(SlotOperationsTest, AnUnfinishedBonusGameNamesThePageToLaunch) {
  Answer({ScriptedHttp::Success(R"({"ReelsBySymbolIndex":[],"HiLoGameInProgress":[{"CurrentShown":5}]})")});
  EXPECT_EQ(Ask(server->Game_GetMetaData("Rurezozu", true))->GameToLaunch(), "Rurezozu_HiLoBonus");
}

// One changed field is enough to show that the server has acted. In the last case reels and
// symbols are as before, but a spin is gone and a pick game is open. Where the spin was played,
// the count is taken as the server gives it: 12 stays 12 and is not lowered to 11.
TEST_F(SlotOperationsTest, ASpinWhoseAnswerIsLostIsFoundAtTheMachine) {
  const char* const BEFORE = R"({"ReelsBySymbolIndex":[[1]],"FreeSpinAccumulatorSymbols":4,
      "FreeSpinState":[{"NumRemainingFreeSpins":3,"RequiredWager":25}]})";
  const struct {
    const char *now, *page;
    int freeSpins, symbols;
    std::size_t requests;
  } cases[] = {
      {BEFORE, "Rurezozu", 2, 4, 3},  // the server has not acted: sent again
      {R"({"ReelsBySymbolIndex":[[2]],"FreeSpinAccumulatorSymbols":6,
           "FreeSpinState":[{"NumRemainingFreeSpins":2,"RequiredWager":25}]})",
       "Rurezozu", 2, 6, 2},
      {R"({"ReelsBySymbolIndex":[[2]],"FreeSpinState":[{"NumRemainingFreeSpins":12,"RequiredWager":50}]})",
       "Rurezozu", 12, 0, 2},
      {R"({"ReelsBySymbolIndex":[[1]],"FreeSpinAccumulatorSymbols":4,"PickGameInProgress":[{}],
           "FreeSpinState":[{"NumRemainingFreeSpins":2,"RequiredWager":25}]})",
       "Rurezozu_PickBonus", 2, 4, 2},
  };
  for (const auto& [now, page, freeSpins, symbols, requests] : cases) {
    Lose(BEFORE, now, SPIN);
    // The 3 must agree with the spins left in BEFORE, since this is the spin that takes them to 2.
    const auto spin = Ask(server->Slots_FreeSpin("Rurezozu", 25, 3, {}));
    ASSERT_TRUE(spin) << now;
    machine->ApplySpinResult(spin);
    EXPECT_EQ(machine->GameToLaunch(), page);
    EXPECT_EQ(machine->slotsState.freeSpinState->numRemainingFreeSpins, freeSpins) << now;
    EXPECT_EQ(machine->slotsState.freeSpinAccumulatorSymbols, symbols) << now;
    EXPECT_EQ(http.sent.size(), requests) << now;
    EXPECT_EQ(Diary(), "restored");
  }
}

// The row in PastShownActualHighPaid stands in for the lost answer: [5,9,1,20] gives card 9 and
// award 20. In the first case no row has been added, so the guess is sent again and ANSWER's 7 and
// 10 come back.
TEST_F(SlotOperationsTest, AGuessIsMadeOnce) {
  const char* const BEFORE = R"({"ReelsBySymbolIndex":[],"HiLoGameInProgress":[{"CurrentShown":5}]})";
  const char* const RIGHT =
      R"({"ReelsBySymbolIndex":[],"HiLoGameInProgress":[{"PastShownActualHighPaid":[[5,9,1,20]]}]})";
  const char* const WRONG =
      R"({"ReelsBySymbolIndex":[],"HiLoGameOver":[{"PastShownActualHighPaid":[[5,2,1,0]]}]})";
  const char* const ANSWER = R"({"ActualValueFlipped":7,"AwardedForSuccessfulFlip":[10]})";
  const struct {
    const char* now;
    int card, award;
    bool isOver;
  } cases[] = {{BEFORE, 7, 10, false}, {RIGHT, 9, 20, false}, {WRONG, 2, 0, true}};
  for (const auto& [now, card, award, isOver] : cases) {
    Lose(BEFORE, now, ANSWER);
    const auto guess = Ask(server->Rurezozu_Hilo_Advance(true));
    ASSERT_TRUE(guess) << now;
    EXPECT_EQ(guess->actualValueFlipped, card);
    EXPECT_EQ(guess->awardForSuccessfulFlip, award);
    EXPECT_EQ(machine->hiloGameOverState.has_value(), isOver);
    EXPECT_EQ(machine->GameToLaunch(), isOver ? "Rurezozu" : "Rurezozu_HiLoBonus");
  }
  // The second guess is compared with the first.
  Lose(BEFORE, RIGHT, ANSWER);
  Ask(server->Rurezozu_Hilo_Advance(true));
  // RIGHT already holds one finished guess. Seeing that row again must not pass for the result of
  // the second guess, so the 7 has to come from a repeated request.
  Lose(RIGHT, RIGHT, ANSWER);
  EXPECT_EQ(Ask(server->Rurezozu_Hilo_Advance(false))->actualValueFlipped, 7);
  EXPECT_EQ(machine->hiloBonusState->pastShown, (std::vector<int>{5, 9}));
}

TEST_F(SlotOperationsTest, ADoorIsOpenedOnce) {
  const char* const CLOSED = R"({"ReelsBySymbolIndex":[],"PickGameInProgress":[{}]})";
  const char* const OPEN =
      R"({"ReelsBySymbolIndex":[],"PickGameInProgress":[{"FirstPick":[["Rye"]],"FirstPickIndex":[4]}]})";
  // The state and the scripted answer name different drinks, which shows the source of the result:
  // Rye was read from the machine, Gin came from sending the pick again.
  Lose(CLOSED, OPEN, R"({"Flipped":["Gin"]})");
  EXPECT_EQ(Ask(server->Rurezozu_MatchBonus_PickA(4))->flippedValue, "Rye");
  EXPECT_EQ(machine->pickBonusState->firstPickIndex, 4);
  Lose(CLOSED, CLOSED, R"({"Flipped":["Gin"]})");
  EXPECT_EQ(Ask(server->Rurezozu_MatchBonus_PickA(4))->flippedValue, "Gin");

  Lose(OPEN, OPEN, R"({"Flipped":["Rye"],"ChipsAwardedIfWin":[500]})");
  EXPECT_EQ(Ask(server->Rurezozu_MatchBonus_PickB(5))->chipsAwarded, 500);
  EXPECT_EQ(machine->GameToLaunch(), "Rurezozu");
  EXPECT_EQ(Diary(), "restored, restored, restored");
  // What was behind the second door only the lost answer said: the session begins anew, with the game as it
  // is.
  Lose(OPEN, CLOSED, "");
  EXPECT_FALSE(Ask(server->Rurezozu_MatchBonus_PickB(5)));
  EXPECT_EQ(Diary(), "fatal");
}

// Experience tells whether the spin was played, as reels can repeat and credits can come out even.
// The win is the change in credits plus the stake, here 300 for a bet of 10: from 1000 to 1200
// makes 200 + 300 = 500, and from 1000 to 700 makes 0.
TEST_F(SlotOperationsTest, TheBalancesTellWhetherALostSpinWasPlayedAndWhatItWon) {
  const char* const BEFORE =
      R"({"ReelsBySymbolIndex":[[1]],"Common":{"Balances":{"Credits":1000,"Experience":50}}})";
  const struct {
    const char *what, *now;
    std::size_t spins;
    int win;
  } cases[] = {
      {"other reels, but not played",
       R"({"ReelsBySymbolIndex":[[2]],"Common":{"Balances":{"Credits":1000,"Experience":50}}})", 2, 70},
      {"the same reels, but won",
       R"({"ReelsBySymbolIndex":[[1]],"Common":{"Balances":{"Credits":1200,"Experience":100}}})", 1, 500},
      {"won the wager back",
       R"({"ReelsBySymbolIndex":[[1]],"Common":{"Balances":{"Credits":1000,"Experience":100}}})", 1, 300},
      {"lost", R"({"ReelsBySymbolIndex":[[1]],"Common":{"Balances":{"Credits":700,"Experience":100}}})", 1,
       0},
  };
  for (const auto& [what, now, spins, win] : cases) {
    Lose(BEFORE, now, SPIN);
    const auto spin = Ask(server->Slots_Spin("Rurezozu", 10));
    ASSERT_TRUE(spin) << what;
    // One of the requests is the look at the state, which is no spin.
    EXPECT_EQ(http.sent.size() - 1, spins) << what;
    EXPECT_EQ(spin->TotalPayout(), win) << what;
  }
}

}  // namespace
}  // namespace Velmora
