/*
 * Checks the rules by which a server's answer becomes a GameState, and two settings that steer the
 * table's timing. Read fills short placeholders with whole cards and hands and sends the text
 * through the same two steps for each case: JSON into the model, the model into the state. An
 * answer that cannot be shown gives an empty pointer. The timing tests need a table object but no
 * stage.
 */
#include <gtest/gtest.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "engine/world/Log.h"
#include "engine/world/World.h"
#include "game/table/GameState.h"
#include "game/table/variants/singledeck/SingleDeckSubView.h"
#include "tests/game/ui/UiTest.h"

namespace Velmora {
namespace {

std::shared_ptr<const GameState> Read(std::string text) {
  // HAND is replaced first because its text brings in CARD, which the next line fills. One HAND
  // thus becomes two fives.
  text = Replace(text, "HAND", R"({"Cards": [CARD, CARD]})");
  text = Replace(text, "CARD", R"({"Rank": 5, "Suit": 1, "Value": 5})");
  return GameState::From(As<BlackjackGameState>(Json::Parse(text)));
}

TEST(GameStateTest, OnlyAnswersThatCanBeShownAreTaken) {
  // Some pairs differ in a single thing. With no hand at the first seat, AllowedMoves 6 is refused
  // and 1 is taken. Refused as well are a missing dealer's hand while seats are played, a hand of
  // one card, an empty second hand, three hands at a seat and four seats.
  const std::pair<const char*, bool> CASES[] = {
      {R"({"Common": {}, "AllowedMoves": 1})", true},
      {R"({"AllowedMoves": 1})", false},
      {R"({"Common": {}, "AllowedMoves": 6, "State": {"DealerHand": HAND, "Seats": [{"Hands": [HAND]}]}})",
       true},
      {R"({"Common": {}, "AllowedMoves": 6, "State": {"DealerHand": HAND, "Seats": [null, {"Hands": [HAND]}]}})",
       false},
      {R"({"Common": {}, "AllowedMoves": 1, "State": {"DealerHand": HAND, "Seats": [null, {"Hands": [HAND]}]}})",
       true},
      {R"({"Common": {}, "AllowedMoves": 6, "State": {"Seats": [{"Hands": [HAND]}]}})", false},
      {R"({"Common": {}, "AllowedMoves": 1, "State": {"DealerHand": HAND, "Seats": [{"Hands": [{"Cards": [CARD]}]}]}})",
       false},
      {R"({"Common": {}, "AllowedMoves": 1, "State": {"DealerHand": HAND, "Seats": [{"Hands": [HAND, {}]}]}})",
       false},
      {R"({"Common": {}, "AllowedMoves": 1, "State": {"DealerHand": HAND, "Seats": [{"Hands": [HAND, HAND, HAND]}]}})",
       false},
      {R"({"Common": {}, "AllowedMoves": 1, "State": {"Seats": [null, null, null, null]}})", false},
  };
  for (const auto& [text, isTaken] : CASES) {
    World world;
    // Each case has a world of its own, whose log goes nowhere, so that refusals do not fill the
    // output.
    world.The<LogSink>().write = [](LogKind, std::string_view) {};
    const auto state = Read(text);
    EXPECT_EQ(bool(state), isTaken) << text;
    // A shorter list of seats, or none, is filled up, so code that goes by seat number finds an
    // entry for each.
    if (state) EXPECT_EQ(state->state.seats.size(), SEAT_COUNT);
  }
}

TEST(GameStateTest, AnUnknownMoveForbidsAll) {
  GameState state{.allowedMoves = GameActions::Hit | GameActions::Stand};
  EXPECT_TRUE(state.Allows(GameActions::Hit));
  EXPECT_FALSE(state.Allows(GameActions::Split));
  // Hit's own bit is still set; the foreign bit beside it is enough to forbid it.
  state.allowedMoves |= GameActions(64);
  EXPECT_FALSE(state.Allows(GameActions::Hit));
}

TEST(GameStateTest, OnlyWhatHandsHaveWonIsTheSwingsWinning) {
  using enum DeltaReason;
  constexpr auto CHIPS = DeltaCurrencyType::Credits;
  const HandAddress hand;
  GameState state;
  // The first two count: 150.75 + 3,000,000,000, with the fraction dropped in the sum. The stake
  // of -100, the experience, the side bet, the bonus and the level-up stay out. The large amount
  // would not fit into 32 signed bits.
  state.balances.deltas = {{150.75_dec, CHIPS, BlackjackGamePlay, hand},
                           {3'000'000'000, CHIPS, BlackjackGamePlay, hand},
                           {-100, CHIPS, BlackjackGamePlay, hand},
                           {7, DeltaCurrencyType::Experience, BlackjackGamePlay, hand},
                           {160, CHIPS, SideBet, hand},
                           {500, CHIPS, BoldPlayBonus, hand},
                           {200, CHIPS, LevelUp, {}}};
  EXPECT_EQ(state.GetGameplayWinning(), 3'000'000'150);
}

using TableTimingTest = UiTest;

TEST_F(TableTimingTest, IntervalsFollowTheSpeedAndShrinkInARecovery) {
  using enum BJSubviewConfig::PlaySpeed;
  const Ref<BlackjackSubView> table = NewObject("Table")->Add<SingleDeckSubView>();
  // The speed changes the interval of the deal but not that of the UI. A recovery brings both to
  // 0.03, whatever the speed.
  for (const auto& [speed, seconds] : {std::pair(Fast, 0.225f), {Turbo, 0.15f}, {Casual, 0.3f}}) {
    table->playSpeed = speed;
    table->isRecovering = false;
    EXPECT_FLOAT_EQ(table->DEAL_ANIMATE_INTERVAL(), seconds);
    EXPECT_FLOAT_EQ(table->UI_ANIMATE_INTERVAL(), 0.3f);
    table->isRecovering = true;
    EXPECT_FLOAT_EQ(table->DEAL_ANIMATE_INTERVAL(), 0.03f);
    EXPECT_FLOAT_EQ(table->UI_ANIMATE_INTERVAL(), 0.03f);
  }
}

TEST_F(TableTimingTest, AStoredSpeedThatNobodyKnowsIsTurbo) {
  using enum BJSubviewConfig::PlaySpeed;
  // The values on both sides of the known range fall back to Turbo; 2 shows that a known one is
  // kept.
  for (const auto& [stored, speed] : {std::pair(2, Casual), {3, Turbo}, {-1, Turbo}}) {
    The<KeyValueStore>().SetInteger("PlaySpeed", stored);
    EXPECT_EQ(BJSubviewConfig::StoredPlaySpeed(), speed);
  }
}

}  // namespace
}  // namespace Velmora
