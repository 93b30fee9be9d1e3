/*
 * Feeds server answers and challenge events to the player's progress and checks the balances,
 * unlocks and Strip state that result. Hear parses an answer, hands its balances to the ledger and
 * then announces the rest, while FetchStrip delivers a Strip state through the session ports.
 * Handlers subscribed in the fixture write short words into a diary, so a test can check both what
 * was told and in which order. Reading the diary also empties it, which lets one test check
 * several answers in a row.
 */
#include "engine/value/Format.h"
#include "engine/value/json/ModelTable.h"
#include "game/events/EventManager.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Balances.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/RoomInformation.h"
#include "game/player/VIPColors.h"
#include "tests/game/net/NetworkTest.h"
#include "tests/support/Balances.h"

namespace Velmora {
namespace {

class PlayerProgressTest : public NetworkTest {
 protected:
  Ref<PlayerProgressManager> progress = PlayerProgressManager::GetInstance();
  Ref<BlackjackGameManager> game = BlackjackGameManager::GetInstance();

  PlayerProgressTest() {
    // The balances are set before the handlers are subscribed, so this first change leaves no
    // entry in the diary.
    Tell({.credits = 200, .experience = 2, .loyalty = 20});
    EventManager::UpdateXPDisplay.Subscribe(player, [this] { diary.push_back("xp"); });
    EventManager::UnlockedGame.Subscribe(player, [this] { diary.push_back("game"); });
    EventManager::LoyaltyAllotmentUsedUp.Subscribe(player, [this] { diary.push_back("used up"); });
    EventManager::UpdateChipDisplay.Subscribe(
        player, [this](bool rolls, bool) { diary.push_back(rolls ? "rolls" : "jumps"); });
  }

  static void Hear(std::string_view text) {
    const Common common = As<Common>(Json::Parse(text));
    // Balances go into the ledger before anything is announced, so that listeners find the new
    // amounts. An answer with null or no balances leaves the ledger alone.
    if (common.balances) The<Ledger>().Take(*common.balances, {});
    common.Announce();
  }
  std::string Wallet() const {
    return Format("{0} {1} {2}", progress->CreditsBalance(), progress->LoyaltyBalance(),
                  progress->ExperienceBalance());
  }
  static std::shared_ptr<Challenge> NewChallenge(int id, int stars, const std::vector<Decimal>& goals = {}) {
    const auto challenge = std::make_shared<Challenge>(Challenge{.challengeId = id, .completedStars = stars});
    for (const Decimal done : goals) challenge->goals.push_back({.percentComplete = done});
    return challenge;
  }
  static void FetchStrip(std::vector<std::shared_ptr<Challenge>> challenges) {
    The<SessionPorts>().processNewStripState(std::make_shared<Challenges::State>(1, std::move(challenges)));
  }
};

TEST_F(PlayerProgressTest, TheWholeBalanceCanBeSpentButNotAChipMore) {
  Stake stake;
  // One more than the 200 held is refused and leaves no trace in the diary. The two spends after
  // it use up the balance exactly: 150 + 50 = 200.
  EXPECT_FALSE(progress->SpendCredits(201, stake, {.showInsufficientFunds = false}));
  EXPECT_TRUE(progress->SpendCredits(150, stake, {.rollupDisplay = false}));
  EXPECT_TRUE(progress->SpendCredits(50, stake));
  EXPECT_EQ(Wallet(), "0 20 2");
  EXPECT_EQ(Diary(), "jumps, rolls");
  // Replacing the stake gives up what it held, and both spends come back to the wallet.
  stake = {};
  EXPECT_EQ(Wallet(), "200 20 2");
}

TEST_F(PlayerProgressTest, WhoHoldsTheLowFundsDialogBackSpendsNothingAndIsHandedItOnce) {
  Callback<bool> first, second;
  Stake stake;
  // With a callback passed in, even an affordable amount is just checked: the wallet still holds
  // 200 at the end. The callback is filled when the funds fall short.
  EXPECT_TRUE(progress->SpendCredits(200, stake, {.dialogDisplayCallback = &first}));
  EXPECT_FALSE(first);
  EXPECT_FALSE(progress->SpendCredits(201, stake, {.dialogDisplayCallback = &first}));
  // The first holder has not answered yet, so a second caller is refused but gets no callback.
  // Once the first is called, the next shortfall goes to the second.
  EXPECT_FALSE(progress->SpendCredits(201, stake, {.dialogDisplayCallback = &second}));
  EXPECT_FALSE(second);
  first(false);
  progress->SpendCredits(201, stake, {.dialogDisplayCallback = &second});
  EXPECT_TRUE(progress->WillShowInsufficientFunds());
  // Dropping the callback also ends the wait, so a closed page cannot block the dialog for good.
  second = nullptr;  // its page has closed
  EXPECT_FALSE(progress->WillShowInsufficientFunds());
  EXPECT_EQ(Wallet(), "200 20 2");
}

TEST_F(PlayerProgressTest, AnAnswerSetsTheBalancesThatItKnows) {
  // The rows build on each other. An amount of -1 or a missing one keeps the old balance, and
  // experience is told just when the answer brings it. In the last row the 300 earned by a
  // challenge is held back, 10,300 - 300 = 10,000, while the 100 from play stays in.
  const struct {
    const char *balances, *wallet, *told;
  } cases[] = {
      {R"({"Credits": -1, "Loyalty": 5, "Experience": 10})", "200 5 10", "xp"},
      {R"({"Credits": 9000000000.5, "Loyalty": -1, "Experience": -1})", "9000000000.5 5 10", ""},
      {"null", "9000000000.5 5 10", ""},
      {R"({"Experience": 10300, "Deltas": [{"Amount": 300, "CurrencyType": "Experience", "Reason": "Challenge"},
          {"Amount": 100, "CurrencyType": "Experience", "Reason": "BlackjackGamePlay"}]})",
       "9000000000.5 5 10000", "xp"},
  };
  for (const auto& [balances, wallet, told] : cases) {
    Hear(std::string(R"({"Balances": )") + balances + "}");
    EXPECT_EQ(Wallet(), wallet);
    EXPECT_EQ(Diary(), told);
  }
}

TEST_F(PlayerProgressTest, NewGamesAndUsedUpLoyaltyAreToldOnce) {
  // FreeBet is news once, so the second answer does not tell of it again. That answer also drops
  // IsLoyaltyAvailable, and the third drops IsLoyaltyCapBalanceAvailable: each loss is told once.
  // The fourth changes nothing and is silent.
  const std::pair<const char*, const char*> answers[] = {
      {R"({"Unlocks": {"Games": ["SingleDeck", "FreeBet"]}, "IsLoyaltyAvailable": true})", "game"},
      {R"({"Unlocks": {"Games": ["FreeBet"]}, "IsLoyaltyCapBalanceAvailable": true})", "used up"},
      {"{}", "used up"},
      {"{}", ""},
  };
  for (const auto& [common, told] : answers) {
    Hear(common);
    EXPECT_EQ(Diary(), told) << common;
  }
  EXPECT_TRUE(progress->HasPlayerUnlockedGame("singledeck"));
  EXPECT_FALSE(progress->HasPlayerUnlockedGame("DrelmJack"));
}

TEST_F(PlayerProgressTest, WhoHearsOfANewLevelFindsAllOfIt) {
  progress->UpdateUserLevel(5);
  // The handler reads the state at the moment of the event. Level and unlocks from the same answer
  // must already be in place, or the entry would show the old values.
  EventManager::LevelUpStart.Subscribe(player, [this] {
    diary.push_back(
        Format("{0} {1} {2}", progress->currentLevel, game->IsBetMaxUnlocked(), game->IsAutoBetUnlocked()));
  });
  EXPECT_FALSE(game->IsBetMaxUnlocked());
  Hear(R"({"LevelUpEvent": {"Level": 6, "VipColor": "Bronze"}, "Unlocks": {"AutoRebet": true}})");
  EXPECT_EQ(Diary(), "6 True True");
  EXPECT_EQ(progress->startingLevel, 5);
  EXPECT_EQ(VIPColors::GetPlayerLevelColor(), VIPColors::BRONZE);
}

TEST_F(PlayerProgressTest, OnlyAPromotionsGroupMindsLetterCase) {
  progress->promos = {{.group = "A", .id = "Sample"}};
  EXPECT_TRUE(progress->IsInPromoGroup("SAMPLE"));
  EXPECT_TRUE(progress->IsInPromoGroup("sample", "A"));
  EXPECT_FALSE(progress->IsInPromoGroup("sample", "a"));
  EXPECT_FALSE(progress->IsInPromoGroup("other"));
}

TEST_F(PlayerProgressTest, AGoalIsJustCompletedOnceAlsoWhenOthersAreMissing) {
  FetchStrip({NewChallenge(1, 0, {0.5_dec, 0.25_dec})});
  // The update carries one goal of the two. The first time it turns 50% into 100% and is news; the
  // second time the stored goal is already complete. The flag is written into the update itself,
  // and the goal it lacks keeps its 25%.
  for (const bool isNews : {true, false}) {
    const auto update = NewChallenge(1, 0, {1});
    EventManager::OnChallengeProgress(update);
    EXPECT_EQ(update->goals[0].justCompleted, isNews);
  }
  EXPECT_EQ(progress->GetMetaForCurrentChallenge()->goals[1].percentComplete, 0.25_dec);
}

TEST_F(PlayerProgressTest, CompletedChallengesOpenTheStripAndLeadOn) {
  // No Strip state has been fetched yet. The completion must open the Strip and start the clock of
  // the next challenge without making up a state.
  EventManager::OnChallengeCompleted(NewChallenge(0, 3), NewChallenge(1, 0));
  EXPECT_TRUE(progress->stripIsUnlocked);
  EXPECT_FALSE(The<SessionPorts>().hasStripState());
  const auto begun = PlayerProgressManager::GetChallengeStartTime(1);
  EXPECT_EQ(begun, UtcNow());

  FetchStrip({NewChallenge(0, 3), NewChallenge(1, 1), NewChallenge(2, 2), NewChallenge(3, 2, {0})});
  const auto third = NewChallenge(3, 3, {1});
  EventManager::OnChallengeCompleted(third, NewChallenge(4, 0));
  EXPECT_TRUE(third->goals[0].justCompleted);
  EXPECT_EQ(progress->GetHighestChallenge(), progress->GetMetaForCurrentChallenge());
  const auto [bronze, silver, gold] = progress->GetStarsCompleted();
  // A challenge counts for each grade up to its own. Numbers 1, 2 and 3 hold 1, 2 and 3 stars,
  // which gives 3 bronze, 2 silver and 1 gold; the three stars of number 0 are left out.
  EXPECT_EQ(Format("{0} {1} {2}", bronze, silver, gold), "3 2 1");

  // Time has to pass here, or a start time written anew would equal the old one. Naming challenge
  // 1 as next again must neither restart it nor add a sixth entry.
  Seconds(1);
  EventManager::OnChallengeCompleted(NewChallenge(4, 1), NewChallenge(1, 1));
  EXPECT_EQ(progress->currentStripState->challenges.size(), 5);
  EXPECT_EQ(PlayerProgressManager::GetChallengeStartTime(1), begun);
}

TEST_F(PlayerProgressTest, AutomaticSpinsAreOpenFromTheStart) {
  EXPECT_TRUE(game->IsAutoSpinUnlockedAtLevel(0));
  EXPECT_FALSE(game->IsAutoSpinUnlockedAtLevel(1));
  EXPECT_EQ(game->GetAutoSpinUnlockedAtLevel(0), 10);
}

TEST_F(PlayerProgressTest, ARoomIsEnteredByItsNameIfTheGameHasIt) {
  RoomInformation& rooms = The<RoomInformation>();
  rooms.SetRoomId("SingleDeck", "corvel", 1);
  rooms.SetRoomId("SingleDeck", "tarnhold", 3);
  // Setting a room again replaces its id, so tarnhold follows corvel as 2 after 1 and has no
  // successor.
  rooms.SetRoomId("SingleDeck", "tarnhold", 2);
  EXPECT_EQ(rooms.GetNextRoomName("SingleDeck", "corvel"), "tarnhold");
  EXPECT_EQ(rooms.GetNextRoomId("SingleDeck", "tarnhold"), std::nullopt);
  EXPECT_EQ(rooms.GetNextRoomId("SingleDeck", "nowhere"), std::nullopt);
  rooms.SetRoomId("SingleDeck", "cellar", 0);
  // An unknown room behaves as if it stood just before id 0: it found nothing while the ids were 1
  // and 2, and finds cellar now.
  EXPECT_EQ(rooms.GetNextRoomId("SingleDeck", "nowhere"), 0);

  EXPECT_TRUE(game->SetCurrentRoomByName("TARNHOLD", "SingleDeck"));
  // FreeBet has no such room. The refusal must leave the earlier choice untouched, as the next
  // check shows.
  EXPECT_FALSE(game->SetCurrentRoomByName("corvel", "FreeBet"));
  EXPECT_EQ(game->roomId + " " + game->GetGameName(), "2 singledeck_tarnhold");
  game->gameID = "Rizazed";
  EXPECT_EQ(game->GetGameName(), "rizazed");
}

}  // namespace
}  // namespace Velmora
