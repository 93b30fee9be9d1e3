/*
 * Plays slot machines with a challenge running and follows the progress from a spin to the meter
 * and on to the dialog behind it. The fixture opens a machine for a player with given stars, and
 * the tests then read the first star's fill or tap through the dialog to other games. They cover
 * machines that count, machines that do not, and a player with nothing left to earn.
 */
#include "game/challenges/ChallengeAccumulator.h"
#include "game/events/EventManager.h"
#include "game/net/GameServer.h"
#include "game/player/BlackjackGameManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "tests/game/slots/SlotsTest.h"

namespace Velmora {
namespace {

struct ChallengeMachineTest : SlotsTest {
  ChallengeMachineTest() { patienceSeconds = 60; }
  void OpenWith(std::vector<int> stars, std::string machine = "Rurezozu") {
    Open(std::move(machine),
         {.level = 30, .chips = 100'000, .stars = std::move(stars), .playsChallenges = true});
  }
  int Percent() { return (Find<ChallengeAccumulator>()->Stars()[0].CurrentProgress * 100).ToInt(); }
};

TEST_F(ChallengeMachineTest, EveryMachineShowsTheChallengeThatItsSpinsMoveOn) {
  for (const char* machine : {"Rurezozu", "Rizazed", "Lava"}) {
    SCOPED_TRACE(machine);
    // Lava is reached by redeeming a coupon for the player of the round before and restarting, not
    // by OpenWith, so it has to come after a machine that was opened that way.
    if (std::string_view(machine) == "Lava") {
      GameServer::GetInstance()->Coupon_Redeem("LAVA").Send();
      Seconds(0.5);
      Restart();
      Enter();
    } else {
      OpenWith({1, 0}, machine);
    }
    // Progress can carry over between rounds, so the spin is measured against this value and not
    // against zero.
    const int before = Percent();
    Tap("SpinButton");
    Seconds(0.5);
    EXPECT_FALSE(CanTap("stripButton")) << "He could leave the spin";
    ChipsAtRest();
    Until([&] { return Percent() > before; });
    Picture(std::string("challenge_at_") + machine);
    Tap("stripButton");
    Sees("Experience");
    Back();
    UntilGone("StripChallengeDialogV2");
  }
  Tap("stripButton");
  Tap("stripQuestButton");
  Find("mePin");
  Seconds(2);
  Tap("BackButton");
  Until([&] { return CanTap("SpinButton"); });
}

TEST_F(ChallengeMachineTest, WhereItDoesNotCountHeIsOfferedTheGamesThatDo) {
  OpenWith({});  // to win hands
  Picture("challenge_grey_at_machine");
  Tap("stripButton");
  Sees("RUREZOZU doesn't count");
  Look("wrong_game_at_machine");
  // The next table has no room where he last was.
  BlackjackGameManager::GetInstance()->roomName = "ombrea";
  Tap("Logo_FreeBet");
  Until([&] { return Has("BJMPF"); });
  // The last room was set to ombrea, but the free bet game opens in corvel.
  EXPECT_EQ(BlackjackGameManager::GetInstance()->GetGameName(), "freebet_corvel");
}

/// The plaque reaches beyond the roundel.
TEST_F(ChallengeMachineTest, TheWordChallengeBelongsToItsButton) {
  OpenWith({1, 0});
  Until([&] { return CanTap("stripButton"); });
  TapAt(PointOf(Find("stripButton/core/Plaque")) - Pixels({0, 20}));
  Find("StripChallengeDialogV2");
}

TEST_F(ChallengeMachineTest, TheServerMayWriteAMachineInAnyLetters) {
  // This answer has to be in place before the machine opens. It names the machine in small letters
  // while the test opens one in capitals, and its 0.4 is what Percent later reads as 40.
  server.Fail(
      {.path = "strip/Blackjack", .body = R"({"ActiveChallengeId": 1, "Challenges": [{"ChallengeId": 1,
      "CurrentGoals": [{"ActionId": "rizazed", "TargetImage": "XP", "PercentComplete": 0.4}]}]})"});
  OpenWith({1, 0}, "RUREZOZU");
  Tap("stripButton");
  Sees("RUREZOZU doesn't count");
  Tap("Logo_Rizazed");
  UntilGone("RurezozuSubView");
  Find("RizazedSubView");
  Until([&] { return CanTap("SpinButton"); });
  EXPECT_EQ(Percent(), 40);
  EXPECT_FALSE(Has("ChallengeUnavailable"));
}

TEST_F(ChallengeMachineTest, WhoHasEveryStarIsSentToNoOtherGame) {
  // Twelve challenges with three stars each leave no current one, and the meter then shows full
  // stars instead of empty or grey ones.
  OpenWith(std::vector(12, 3));
  for (const StarController& star : Find<ChallengeAccumulator>()->Stars()) EXPECT_EQ(star.CurrentProgress, 1);
  EXPECT_FALSE(Has("ChallengeUnavailable"));
  Picture("challenge_all_stars_at_machine");
  Tap("stripButton");
  Sees("You have completed all 3 Stars!");
  Sees("100%");
}

}  // namespace
}  // namespace Velmora
