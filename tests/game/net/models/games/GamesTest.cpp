/*
 * Checks the models of the table, video poker and slot games: how they read answers, how requests
 * are written, and how a slot machine's state changes after a spin. For the slots, a spin is read
 * first, its bonus components pick out their own events, and ApplySpinResult then carries the
 * outcome into the machine's MetaData, from which GameToLaunch names the next page. Events are
 * sent by a separate call to Announce, never by reading. Tables of cases cover empty lists,
 * missing keys and competing keys, since the answers wrap many single values in lists.
 */
#include <gmock/gmock.h>

#include "engine/value/json/ModelTable.h"
#include "game/events/EventManager.h"
#include "game/net/models/games/BlackjackTables.h"
#include "game/net/models/games/Slots.h"
#include "game/net/models/games/VideoPoker.h"
#include "tests/engine/tasks/Stage.h"
#include "tests/game/net/models/ReadModel.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Gives the message of a failed read, or "none" when the read succeeds. Other kinds of exceptions
// pass through and fail the test.
template <class T>
std::string ErrorOf(std::string_view json) {
  try {
    Read<T>(json);
    return "none";
  } catch (const JsonError& error) {
    return error.what();
  }
}

/// A pair of eights, split; the dealer of the DrelmJack table has thrown away a seven.
constexpr std::string_view SPLIT = R"({
  "Common": {"Balances": {"Credits": 4975.00}, "IsEvenMoneyActive": false, "BoldMoves": {"1": "DoubleDown"}},
  "allowedmoves": "Hit, Stand, DoubleDown",
  "Jackpot": {"Balance": {"Actual": 1000000.5}, "Payouts": [], "TotalPayout": null},
  "State": {"ActiveHandAddress": {"HandId": 1, "SeatId": 0},
    "DealerHand": {"Cards": [{"Rank": 13, "Suit": 1, "Value": 10}], "Value": 10, "SeatId": 3},
    "DiscardedDealerHands": [{"Cards": [{"Rank": "Seven", "Suit": "clubs", "Value": 7}]}],
    "Seats": [{"activeHandId": 1, "id": 0, "wager": 12.5, "sidebet": 0.50, "hands": [
      {"id": 0, "wager": 12.5, "cards": [{"rank": 8, "suit": 0, "value": 8}, {"rank": 13, "suit": 2, "value": 10}],
       "highValue": 18, "lowValue": 18, "value": 18, "values": [18], "handResult": 2, "collectibleId": "c17"},
      {"id": 1, "wager": 12.5, "cards": [{"rank": 8, "suit": 3, "value": 8}, {"rank": 1, "suit": 1, "value": 11}],
       "highValue": 19, "lowValue": 9, "value": 19, "values": [9, 19], "handResult": "InProgress",
       "collectibleId": ""}]}]}})";

// The answer mixes upper and lower case in its keys, and gives ranks, suits and results partly as
// numbers and partly as names.
TEST(BlackjackTablesTest, ReadsASplitHandInWhateverLetterCase) {
  const auto answer = Read<DrelmJackGameState>(SPLIT);
  EXPECT_EQ(answer.commonValue->boldMoves.at("1"), "DoubleDown");
  // The moves come as one text with commas and are combined into a set of flags.
  EXPECT_EQ(answer.allowedMoves, GameActions::Hit | GameActions::Stand | GameActions::DoubleDown);
  EXPECT_EQ(answer.jackpot.balance.actual.Text(), "1000000.5");

  const BlackjackState& table = answer.state;
  EXPECT_EQ(table.activeHandAddress, (HandAddress{.handId = 1, .seatId = 0}));
  EXPECT_EQ(table.dealerHand.cards[0].rank, Blackjack::Rank::King);
  EXPECT_EQ(table.discardedDealerHands.at(0).cards[0].suit, Blackjack::Suit::Clubs);
  const Seat& seat = table.seats.at(0);
  // The sum keeps the two decimals of the side bet sent as 0.50, which is why the text is 13.00
  // and not 13.
  EXPECT_EQ((seat.wager + seat.sideBet).Text(), "13.00");
  ASSERT_EQ(seat.hands.size(), 2);
  // An empty collectibleId means that the hand has none.
  EXPECT_TRUE(seat.hands[0].HasCollectible());
  EXPECT_FALSE(seat.hands[1].HasCollectible());
  EXPECT_EQ(seat.hands[0].handResult, HandResult::Waiting);
  EXPECT_EQ(seat.hands[1].cards[1], (Blackjack::Card{Blackjack::Rank::Ace, Blackjack::Suit::Spades, 11}));
  EXPECT_THAT(seat.hands[1].values, ElementsAre(9, 19));
}

// Equality reaches down to the single cards, so a change deep inside is enough to tell two states
// apart. The copy shares nothing with the original, or the added card would appear in both and
// they would still be equal.
TEST(BlackjackTablesTest, ATableThatHasMovedOnDiffers) {
  const auto before = Read<DrelmJackGameState>(SPLIT).state;
  auto after = before;
  EXPECT_EQ(before, after);
  after.seats[0].hands[1].cards.push_back({Blackjack::Rank::Two, Blackjack::Suit::Hearts, 2});
  EXPECT_NE(before, after);
}

// The texts are compared exactly, so the order of the keys counts. A paid spin writes the product
// first, 40 * 25 = 1000, followed by both factors. A free spin puts the wager alone in CLP, and
// its other numbers, 3 and then 10 and 5, go into FSRT.
TEST(GameRequestsTest, AreWrittenAsTheServerExpectsThem) {
  const std::pair<Json, const char*> cases[] = {
      {ToJson(DealRequest{{25, 12.5_dec}, {0, 5}}), R"({"Wagers":[25,12.5],"SideBets":[0,5]})"},
      {ToJson(InsuranceRequest{{true, false}}), R"({"InsuranceAccepted":[true,false]})"},
      {ToJson(SlotsModels::SpinRequest::Paid(40, 25)), R"({"SO":[],"CLP":[1000,40,25],"FSRT":[]})"},
      {ToJson(SlotsModels::SpinRequest::Free(50, 3, {10, 5})), R"({"SO":[2],"CLP":[50],"FSRT":[3,10,5]})"},
      {ToJson(PickRequest{4}), R"({"Index":4})"},
  };
  for (const auto& [request, text] : cases) EXPECT_EQ(request.Write(), text);
}

// Win amounts are not part of the hands; ToSwingState takes them from the balance deltas, matched
// by HandId. Hand 1 gets 250.5. Hand 0 has a delta in another currency only, hand 7 is not on the
// table, and the delta of -75 names no hand, so these three give no win amount.
TEST(VideoPokerModelsTest, ADrawnHandWinsWhatTheBalancesSay) {
  const auto swing = Read<WireFormatSwingState>(R"({
    "Common": {"Balances": {"Deltas": [
      {"Amount": 250.5, "CurrencyType": 1, "Reason": 26, "AssociatedHand": {"HandId": 1, "SeatId": 0}},
      {"Amount": 3, "CurrencyType": 3, "Reason": 26, "AssociatedHand": {"HandId": 0, "SeatId": 0}},
      {"Amount": 9, "CurrencyType": 1, "Reason": 26, "AssociatedHand": {"HandId": 7, "SeatId": 0}},
      {"Amount": -75, "CurrencyType": 1, "Reason": 26}]}},
    "VpMeta": {"Chips": [5, 25], "CurrentWager": {"CumulativeWager": 75, "PerHandWager": 25,
                                                  "NumberOfHandsBeingPlayed": 3}},
    "State": {"InitialHand": "AHADTs9c2h", "InitialHandWinType": 17,
      "DrawnHands": ["AHADKsQcJh", "AHADACRs2h", ""], "DrawnHandsWinTypes": [17, "ThreeOfAKind", 0]}})")
                         .ToSwingState();
  EXPECT_EQ(swing.vpMeta.currentWager.numberOfHandsBeingPlayed, 3);
  const GamePlayState& play = *swing.state;
  EXPECT_EQ(play.initialHand.winType, HandWinType::NaturalJacksOrBetter);
  EXPECT_EQ(play.initialHand.cards[2].rank, VideoPoker::Rank::Ten);
  // The hand sent as an empty text still counts, which keeps the positions in line with HandId.
  ASSERT_EQ(play.drawnHands.size(), 3);
  // The answer gives this hand type 17, yet with no credits won it ends as None. The initial hand
  // keeps the same type, as it is not measured by its winnings.
  EXPECT_EQ(play.drawnHands[0].winType, HandWinType::None);
  EXPECT_FALSE(play.drawnHands[0].winAmount);
  EXPECT_EQ(play.drawnHands[1].winType, HandWinType::ThreeOfAKind);
  EXPECT_EQ(play.drawnHands[1].winAmount, 250.5_dec);
  EXPECT_THAT(play.drawnHands[2].cards, IsEmpty());

  // A null State is allowed and gives a swing without play; the meta key is again spelled in
  // another letter case.
  EXPECT_FALSE(
      Read<WireFormatSwingState>(R"({"VPMeta": {"Chips": [5]}, "State": null})").ToSwingState().state);
}

// A card is a rank letter and then a suit letter. Suits may be in either case, as the hands above
// show, but ranks may not: "ah" is refused. The ace counts high, as 14, and a joker is marked as
// part of the winning hand from the start.
TEST(VideoPokerModelsTest, ReadsCardsOfTwoLetters) {
  const VideoPoker::Card joker("RS"), ace("Ah");
  EXPECT_EQ(joker.rank, VideoPoker::Rank::Joker);
  EXPECT_TRUE(joker.participatesInWinningHand);
  EXPECT_EQ(int(ace.rank), 14);
  EXPECT_EQ(ace.suit, VideoPoker::Suit::Hearts);
  EXPECT_FALSE(ace.participatesInWinningHand);

  // A hand of three letters cannot be split into cards and fails as a whole; in the others the
  // message names the first letter that cannot be read. The path to the hand is put in front of
  // the message.
  const std::pair<const char*, const char*> wrong[] = {{"AhT", "Invalid compact string representation."},
                                                       {"1h", "Unexpected Rank: 1"},
                                                       {"ah", "Unexpected Rank: a"},
                                                       {"AhAx", "Unexpected Suit: x"}};
  for (const auto& [hand, error] : wrong)
    EXPECT_EQ(ErrorOf<WireFormatSwingState>(R"({"State": {"DrawnHands": [")" + std::string(hand) + "\"]}}"),
              "State.DrawnHands[0]: " + std::string(error));
}

// The rows come with the best win first and are turned round, so type 17 moves to the front and
// type 1 gets valueOrder 1. Payouts are cut to whole numbers: 4.9 becomes 4.
TEST(VideoPokerModelsTest, ThePaytableBeginsWithTheWorstWin) {
  const auto rows = Read<std::vector<PayTableEntry>>(
      R"([{"HandWinType": 1, "Payouts": [250.0, 4000]}, {"HandWinType": 17, "Payouts": [1, 4.9]}])");
  const Paytable table = ToPaytable(rows);
  EXPECT_EQ(table.winPays[0].winType, HandWinType::NaturalJacksOrBetter);
  EXPECT_THAT(table.winPays[0].pays, ElementsAre(1, 4));
  EXPECT_EQ(table.winPays[1].valueOrder, 1);
  EXPECT_THAT(table.winPays[1].pays, ElementsAre(250, 4000));
}

using SlotModelsTest = TestWorld;
using RizazedSpin = RizazedSlotsModels::SpinResult;
using RurezozuSpin = RurezozuSlotsModels::SpinResult;

TEST_F(SlotModelsTest, ReadsASpinWithAllThatItHasWon) {
  Story story;
  const auto listener = MakeOwned<Actor>(story);
  // Subscribed before the spin is read, so that an event sent too early would show up in the
  // story.
  EventManager::BalancesUpdate.Subscribe(*listener, [&] { story("Balances"); });
  EventManager::JackpotSpin.Subscribe(
      *listener, [&](const std::shared_ptr<const SlotsModels::JackpotSpin>& spin) {
        story(std::to_string(spin->perReelRowNumbersContainingSymbols.size()) + " reels, " +
              spin->onWin->jackpotWinAmount.Text());
      });
  const auto spin = Read<RizazedSpin>(R"({
    "Progressive": [{"Active": [{"PerReelRowNumbersContainingSymbols": [[1], [], [0, 2], [], [3]],
                                 "OnWin": [{"JackpotWinAmount": 3000000000.5}]}]}],
    "Common": {"Balances": {"Credits": 5000}},
    "ReelIndex": [4, 17, 0, 9, 22], "ReelsBySymbolIndex": [[1, 2, 3, 4], [1, 1, 5, 0], [2, 1, 7, 7], [0, 0, 0, 0],
                                                           [3, 2, 1, 0]],
    "PLW": [3, 50, 7, 12, 3000000000, 31, 14, 0, 0],
    "PaylineWins": [{"S": []}, {"S": [{"Suit": ["Hearts", "Spades"]}]}, {"S": [{}]}, {"S": [{"Suit": ["Clubs"]}]}],
    "SpinsEnd": false,
    "ReelSpinEvents": [{"FreeSpinsTriggeredInstant": [{"NumFreeSpins": 5, "RequiredWager": 25,
        "PaylineIndexToNumFreeSpins": [[3, 2], [7, 4], [9]], "SampleCompliantFreeSpinWagers": [40, 25]}]},
      {"FreeSpinsTriggeredInstant": []}]})");
  const auto wins = spin.PaylineWins();
  // PLW is a flat list of threes, so nine numbers make three wins. The second number of a three is
  // the payout and the third is the mask, here 7 or 0b111.
  ASSERT_EQ(wins.size(), 3);
  EXPECT_EQ(wins[0].mask, 0b111);
  // Suits are matched to wins by position, and the first one in a list counts. An empty S or an
  // entry without a suit gives an empty text, and the fourth entry has no win to go with.
  EXPECT_EQ(wins[0].suit + "," + wins[1].suit + "," + wins[2].suit, ",Hearts,");
  // 50 + 3000000000 + 0 is more than 32 bits can hold.
  EXPECT_EQ(spin.TotalPayout(), 3'000'000'050);
  EXPECT_FALSE(spin.drelmSpinsEnd);
  ASSERT_EQ(spin.bonusComponents.size(), 1);
  const auto freeSpins = spin.GetComponent<InstantFreeSpinsSpinResult>();
  ASSERT_TRUE(freeSpins->HasTriggered());
  // The 5 basic spins grow by the second number of each pair, 5 + 2 + 4 = 11. The lone [9] has no
  // second number and adds nothing.
  EXPECT_EQ(freeSpins->freeSpinsTriggerInstant->numFreeSpins, 11);

  // Reading has sent nothing so far; the balances then go out ahead of the jackpot.
  EXPECT_EQ(story.Told(), "");
  spin.Announce();
  EXPECT_EQ(story.Told(), "Balances 5 reels, 3000000000.5");
}

// PLWA holds the wins in parts, which are joined before the payouts are added: 10 + 5 = 15. As
// soon as PLW is there, it replaces the parts, whichever key comes first and even if it is empty,
// as in the third case.
TEST_F(SlotModelsTest, PaylineWinsMayComeInParts) {
  const std::pair<const char*, std::int64_t> cases[] = {
      {R"({"PLWA": [{"PLW": [1, 10, 3]}, {"PLW": [4, 5, 1]}]})", 15},
      {R"({"PLWA": [{"PLW": [1, 10, 3]}], "PLW": [1, 7, 3]})", 7},
      {R"({"PLW": [], "PLWA": [{"PLW": [1, 10, 3]}]})", 0},
      {"{}", 0},
  };
  for (const auto& [wins, payout] : cases) {
    Json answer = Json::Parse(wins);
    // The two reel lists are added here for each case, so the table can show the wins alone.
    answer.Set("ReelIndex", Json::List());
    answer.Set("ReelsBySymbolIndex", Json::List());
    EXPECT_EQ(As<RizazedSpin>(answer).TotalPayout(), payout) << wins;
  }
}

// A spin first uses up one free spin and then adds those it wins: 1 - 1 + 8 = 8, with the newer
// package in front of the older. When none are left, the whole state is dropped. Winning free
// spins also empties the symbol meter, which starts at 7.
TEST_F(SlotModelsTest, SpinsUseFreeSpinsUpAndWinNewOnes) {
  const struct {
    const char *before, *spinEvent;
    int remaining;  // -1: no free spins are played any more
    std::vector<int> packages;
    int symbols;
  } cases[] = {
      {R"([])", R"({"FreeSpinsTriggeredInstant": [{"NumFreeSpins": 10}]})", 10, {10}, 0},
      {R"([{"NumRemainingFreeSpins": 3, "OriginalTotalFreeSpins": [5]}])", "{}", 2, {5}, 7},
      {R"([{"NumRemainingFreeSpins": 1, "OriginalTotalFreeSpins": [5]}])", "{}", -1, {}, 7},
      {R"([{"NumRemainingFreeSpins": 1, "OriginalTotalFreeSpins": [5]}])",
       R"({"FreeSpinsTriggeredInstant": [{"NumFreeSpins": 8}]})",
       8,
       {8, 5},
       0},
      {R"([])", R"({"FreeSpinsTriggeredInstant": [{"NumFreeSpins": 8}, {"NumFreeSpins": 8}]})", -1, {}, 7},
      {R"([])",
       R"({"FreeSpinsTriggeredInstant": [{"NumFreeSpins": 8}],
           "FreeSpinsTriggeredFromAccumulated": [{"NumFreeSpins": 12}]})",
       12,
       {12},
       0},
      {R"([])", R"({"AccumulatedSymbols": [3]})", -1, {}, 10},
      {R"([])", R"({"AccumulatedSymbols": [3, 4]})", -1, {}, 7},
      {R"([])", R"({"AccumulatedSymbols": [-1]})", -1, {}, 7},
  };
  // A list must have exactly one entry to count: two triggers of 8 win nothing, and [3, 4] leaves
  // the meter at 7, whereas [3] fills it to 10. A symbol count of -1 changes nothing. If instant
  // and accumulated spins are both triggered, the accumulated 12 are taken.
  for (const auto& [before, spinEvent, remaining, packages, symbols] : cases) {
    auto game = Read<RurezozuGameModels::MetaData>(R"({"FreeSpinAccumulatorSymbols": 7, "FreeSpinState": )" +
                                                   std::string(before) + "}");
    const auto spin = std::make_shared<RurezozuSpin>(
        Read<RurezozuSpin>(R"({"ReelIndex": [], "ReelsBySymbolIndex": [], "ReelSpinEvents": [)" +
                           std::string(spinEvent) + "]}"));
    game.ApplySpinResult(spin);
    const auto& freeSpins = game.slotsState.freeSpinState;
    // The -1 stands for a missing state, so it cannot be confused with a state that has 0 spins
    // left.
    EXPECT_EQ(freeSpins ? freeSpins->numRemainingFreeSpins : -1, remaining) << spinEvent;
    EXPECT_EQ(freeSpins ? freeSpins->originalTotalFreeSpins : std::vector<int>(), packages) << spinEvent;
    EXPECT_EQ(game.slotsState.freeSpinAccumulatorSymbols, symbols) << spinEvent;
    // The machine holds on to the very spin it was given, not to a copy.
    EXPECT_EQ(game.slotsState.lastSpinResult, spin);
  }
}

// An empty list and null both mean that no game is under way, and the page is then the machine's
// own. If two games are unfinished, the pick game goes first.
TEST_F(SlotModelsTest, AnUnfinishedBonusGameNamesThePageToOpen) {
  const std::string hilo =
      R"("HiLoGameInProgress": [{"CurrentShown": 5, "PastShownActualHighPaid": [[7, 5, 0, 20]]}])";
  const std::string pick =
      R"("PickGameInProgress": [{"chipFactor": 2, "firstPick": [["Rye"]], "FirstPickIndex": [4]}])";
  const std::pair<std::string, const char*> cases[] = {
      {R"("HiLoGameInProgress": [], "PickGameInProgress": null)", "Rurezozu"},
      {hilo, "Rurezozu_HiLoBonus"},
      {pick + "," + hilo, "Rurezozu_PickBonus"},
  };
  for (const auto& [games, page] : cases)
    EXPECT_EQ(Read<RurezozuGameModels::MetaData>("{" + games + "}").GameToLaunch(), page) << games;
  EXPECT_EQ(Read<RizazedGameModels::MetaData>("{}").GameToLaunch(), "Rizazed");

  // The page names one game, but both unfinished games are still read into the state.
  const auto game = Read<RurezozuGameModels::MetaData>(
      "{" + hilo + "," + pick +
      R"(, "SymbolsAtIndexPosition": ["Boot", "Rye"], "ReelsBySymbolIndex": [[0, 1, 1]],
      "WinCelebrationThresholds": {"Entries": [{"Level": "EPIC", "Max": 50}]},
      "HiLoGameOver": [{"Won": true, "PossibleGameOverPrize": [50],
                        "PastShownActualHighPaid": [[5, 9, 1, 100], [9, 3, 0, 0]]}]})");
  EXPECT_EQ(game.slotsState.symbolsAtIndexPosition.at(1), "Rye");
  // The limit is sent under the key Max.
  EXPECT_EQ(game.slotsState.winCelebrationThresholds.entries.at(0).threshHold, 50);
  EXPECT_EQ(game.hiloBonusState->currentShown, 5);
  // The picks come as a list in a list and the index as a list of one; both are unwrapped to a
  // single value.
  EXPECT_EQ(game.pickBonusState->FirstPickId(), "Rye");
  EXPECT_EQ(game.pickBonusState->firstPickIndex, 4);
  // The prize of 50 and the 100 and 0 paid along the way make 150.
  EXPECT_EQ(game.hiloGameOverState->TotalWon(), 150);
}

// The page's name is the machine's name with its "_Slots" ending replaced by that of the bonus
// game. Key and page need not match: the dice game is found under DiceGameInPlay but opens
// DiceBonus.
TEST_F(SlotModelsTest, AGameInProgressIsFoundUnderItsOwnKeyOnly) {
  const char* const MACHINE = "Rurezozu_Slots";
  const struct {
    std::shared_ptr<SlotsBonusComponent> component;
    const char *key, *page;
  } cases[] = {
      {std::make_shared<PickBonusInProgressComponent>(MACHINE), "PickBonusInProgress", "Rurezozu_PickBonus"},
      {std::make_shared<HiLoBonusInProgressComponent>(MACHINE), "HiLoGameInProgress", "Rurezozu_HiLoBonus"},
      {std::make_shared<WheelBonusInProgressComponent>(MACHINE), "WheelBonusInProgress",
       "Rurezozu_WheelBonus"},
      {std::make_shared<RingBonusInProgressComponent>(MACHINE), "RingBonusInProgress", "Rurezozu_RingBonus"},
      {std::make_shared<DiceBonusInProgressComponent>(MACHINE), "DiceGameInPlay", "Rurezozu_DiceBonus"},
  };
  for (const auto& [component, key, page] : cases) {
    // Both misses run first, because the same component is used for all three reads and a hit
    // might linger. Keys of other phases do not count, nor does an empty list under the right key;
    // a list with an empty object does.
    component->FromDictionary(Json::Parse(R"({"PickGameTriggered": [{}], "WheelBonusTriggered": [{}]})"));
    component->FromDictionary(Json::Object({{key, Json::List()}}));
    EXPECT_FALSE(component->HasTriggered()) << key;
    component->FromDictionary(Json::Parse(std::string("{\"") + key + "\": [{}]}"));
    EXPECT_TRUE(component->HasTriggered()) << key;
    EXPECT_EQ(component->GetName(), page);
  }
}

// A pick game may be triggered under either of two keys, but PickGameTriggered has priority even
// when its list is empty, so the fourth case opens no bonus page. The dice trigger is not one that
// this machine follows, and the page stays its own.
TEST_F(SlotModelsTest, ASpinThatWinsABonusGameLeadsToItsPage) {
  const struct {
    const char *spinEvent, *page;
  } cases[] = {
      {R"({"HiLoGameTriggered": [{"PastShownActualHighPaid": [[5, 9, 1, 20]]}, {"CurrentShown": 8}]})",
       "Rurezozu_HiLoBonus"},
      {R"({"PickGameTriggered": [{"FirstPick": [[]], "FirstPickIndex": [], "ChipFactor": 2}]})",
       "Rurezozu_PickBonus"},
      {R"({"PickBonusTriggered": [{"FirstPick": [[]]}]})", "Rurezozu_PickBonus"},
      {R"({"PickGameTriggered": [], "PickBonusTriggered": [{}], "HiLoGameTriggered": []})", "Rurezozu"},
      {R"({"DiceGameTriggered": [{}]})", "Rurezozu"},
  };
  for (const auto& [spinEvent, page] : cases) {
    RurezozuGameModels::MetaData game;
    const auto spin = std::make_shared<RurezozuSpin>(
        Read<RurezozuSpin>(R"({"ReelIndex": [], "ReelsBySymbolIndex": [], "ReelSpinEvents": [)" +
                           std::string(spinEvent) + "]}"));
    game.ApplySpinResult(spin);
    EXPECT_EQ(game.GameToLaunch(), page) << spinEvent;
    // The component's view and the state built from it must agree, also in the cases where nothing
    // was won.
    EXPECT_EQ(spin->GetComponent<HiLoBonusTriggeredComponent>()->HasTriggered(),
              game.hiloBonusState.has_value());
    EXPECT_EQ(spin->GetComponent<PickBonusTriggeredComponent>()->HasTriggered(),
              game.pickBonusState.has_value());
    // The first of the two triggered games is used; it has no CurrentShown and so gives -1, not
    // the 8 of the second.
    if (game.hiloBonusState) EXPECT_EQ(game.hiloBonusState->currentShown, -1);
    // An empty or missing first pick is shown as "Wild".
    if (game.pickBonusState) EXPECT_EQ(game.pickBonusState->FirstPickId(), "Wild");
  }
  // A value of the wrong type is not passed over like a missing one but fails the read. The path
  // names the inner keys and positions, though not the position in ReelSpinEvents.
  EXPECT_EQ(
      ErrorOf<RurezozuSpin>(
          R"({"ReelIndex": [], "ReelsBySymbolIndex": [], "ReelSpinEvents": [{"PickGameTriggered": [{"FirstPickIndex": [true]}]}]})"),
      "ReelSpinEvents.PickGameTriggered[0].FirstPickIndex: expected a number, found true");
}

TEST_F(SlotModelsTest, AChoiceIsAnsweredWithAPackage) {
  const char* answer = R"({"NumFreeSpins": 5, "PaylineIndexToNumFreeSpins": [[3, 2]],
      "SampleCompliantFreeSpinWagers": [40, 25, 30, 10]})";
  const FreeSpinPackage package = Read<FreeSpinSelectResult>(answer).package;
  // As with a triggered win, the pair [3, 2] adds its second number: 5 + 2 = 7.
  EXPECT_EQ(package.numFreeSpins, 7);
  EXPECT_EQ(package.payLineIndexToNumFreeSpins.at(0).at(0), 3);
  // The package adds up every second wager, 25 + 10 = 35, while a FreeSpinState read from the same
  // answer adds up all four to 105. The two methods share a name but not a rule.
  EXPECT_EQ(package.ParsedWagers(), 35);
  EXPECT_EQ(Read<FreeSpinState>(answer).ParsedWagers(), 105);
}

// The event leaves the reading to the function it is given and passes it the name of the phase.
// The function builds its own key from that, here "Ring" and "Triggered", and what it finds
// becomes bonusTrigger.
TEST_F(SlotModelsTest, AMachineReadsABonusEventInItsOwnWay) {
  const auto check = [](const std::string& phase, const Json& tree) { return As<int>(tree["Ring" + phase]); };
  EXPECT_EQ(BonusEvent<int>(Json::Parse(R"({"RingTriggered": 3})"), check).bonusTrigger, 3);
}

// A choice counts once it offers something: with an empty list the 2 new symbols are simply added
// to the 7, while a single option empties the meter. Instant free spins empty it too, without any
// choice.
TEST_F(SlotModelsTest, AChoiceOfFreeSpinsEmptiesTheMeter) {
  const std::pair<const char*, int> cases[] = {
      {R"({"AccumulatedSymbols": [2], "FreeSpinChoiceTriggered": [{"Choices": []}]})", 9},
      {R"({"AccumulatedSymbols": [2], "FreeSpinChoiceTriggered": [{"Choices": [{"SpinCount": 5}]}]})", 0},
      {R"({"FreeSpinsTriggeredInstant": [{"NumFreeSpins": 5}]})", 0},
  };
  for (const auto& [spinEvent, symbols] : cases) {
    RurezozuGameModels::MetaData game;
    game.slotsState.freeSpinAccumulatorSymbols = 7;
    ChoiceBasedAccumFreeSpinResult component;
    component.FromDictionary(Json::Parse(spinEvent));
    // Reading the event leaves the game alone; the meter changes in this call, which needs the
    // event to have been read before.
    component.ApplyTo(game);
    EXPECT_EQ(game.slotsState.freeSpinAccumulatorSymbols, symbols) << spinEvent;
  }
}

// Of several flipped values the first is shown, and an empty list means "Wild". The chips are left
// unset when their list is empty, so no win can be told apart from a win of 0.
TEST_F(SlotModelsTest, ADoorShowsWhatIsBehindItAndASecondOnePays) {
  const auto first = Read<PickGameAResponse>(R"({"Common": {}, "flipped": ["Rye", "Gin"]})");
  EXPECT_EQ(first.flippedValue, "Rye");
  const auto match = Read<PickGameBResponse>(R"({"flipped": [], "chipsAwardedIfWin": [500]})");
  EXPECT_EQ(match.flippedValue, "Wild");
  EXPECT_EQ(match.chipsAwarded, 500);
  EXPECT_FALSE(Read<PickGameBResponse>(R"({"flipped": ["Gin"], "chipsAwardedIfWin": []})").chipsAwarded);
}

}  // namespace
}  // namespace Velmora
