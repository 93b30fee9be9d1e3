/*
 * Reads JSON answers into models and checks what the fields hold afterwards, with the stress on
 * odd input: keys in another letter case, numbers sent as text, nulls, short lists and missing
 * keys. Most tests go through Read, which parses and converts in one step, and then ask the
 * model's own methods for derived values. Two tests go the other way and write models back to JSON
 * text. The tests on challenges need the fixture's world, since they use the language table and
 * the log.
 */
#include <gmock/gmock.h>

#include "engine/value/json/ModelTable.h"
#include "game/localization/Language.h"
#include "game/net/models/Account.h"
#include "game/net/models/Collectibles.h"
#include "game/net/models/Index.h"
#include "game/net/models/Levels.h"
#include "game/net/models/Loyalty.h"
#include "game/net/models/StartUpInfo.h"
#include "game/net/models/TimedBonuses.h"
#include "game/net/models/games/BonusGames.h"
#include "game/net/models/games/Jackpots.h"
#include "tests/game/net/models/ReadModel.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

// One large answer covers many conversions at once, so a failure here may come from a single
// field's type rather than from the start-up model itself.
TEST(ModelsTest, ReadsAWholeStartUpAnswer) {
  auto answer = Read<StartUpInfo>(R"({
    "ACCESSTOKEN": "t0k3n", "heartbeatintervalseconds": 60, "SendDeviceInfo": null,
    "AccountSupportCode": "VX-7Q",
    "AssetManifestUrl": "https://cdn.example/mobile/SOLVANTA_Blackjack_Mobile/manifest/12.json",
    "AssetRootUrl": "https://cdn.example/mobile/content/mobile/", "CanHaveVideoAd": true,
    "Common": {"Balances": {"Credits": 12345678901234567.89, "Loyalty": "250"},
      "CollectibleEvent": {"Stats": [{"Name": "SingleDeck", "LoyaltyForCompletion": 5000000000,
        "Nodes": [{"Id": 1, "NextAwards": {"Awards": [{"AwardType": 4, "AwardValue": 0.10}]}}]}],
        "Items": [{"Id": "c1", "Quantity": null, "IsAcknowledgeRequired": true}]}},
    "Jackpots": {"BoundLowPercent": 0.80, "GameJackpots": [{"GameId": "Progressive", "RoomId": null,
      "WinEvents": [{"FacebookAppScopedId": "", "AmountWon": 10}, {"FacebookAppScopedId": "42"},
                    {"FacebookAppScopedId": 43}, {"FacebookAppScopedId": null}]}]},
    "DailyBonus": {"Day": 3, "CurrentDailyBonusGoal": {"Swings": 10, "MinimumBet": 25.5},
      "NextDailyBonusReward": {"PotentialPrizeValues": [100, 250.5]}, "LastDailyBonusReward": null},
    "LevelInfo": {"Level": 5, "ExperienceEnd": 1500.25, "LevelUpTeaser": {"Level": 8}},
    "FinalLevel": 200, "NextVideoBonusCollectAt": "2026-01-01T12:00:00Z",
    "Promos": [{"Id": "Spring", "Group": "B", "Duration": "1.00:00:00"}, {"Id": "Gold", "Duration": null}],
    "StripsUnlocked": [{"StripIsUnlocked": true, "GameType": 0}, {"GameType": "Slots"}],
    "Unlockables": {"Games": {"LevelsUnlocked": [5], "Values": ["Rizazed"]}, "SeatRight": 8, "SeatLeft": 12},
    "EconomyVersions": {"InventoryVersion": 31},
    "PendingTermsOfService": {"TermsOfServiceUrl": "https://t.example"},
    "UserLTS": 9.99, "LastPurchaseDate": null, "AuthenticationsActive": {"IsAnonymous": true}})");

  // The key was sent in capitals: names are matched without regard to letter case.
  EXPECT_EQ(answer.accessToken, "t0k3n");
  EXPECT_EQ(answer.heartbeatIntervalSeconds, 60);
  // A null leaves the flag at false instead of failing the whole answer.
  EXPECT_FALSE(answer.sendDeviceInfo);
  // Credits keep 19 digits, more than a double can hold, so they must stay decimals from reading
  // to writing. Loyalty was sent as text and is written as a number, and the missing Experience
  // becomes -1.
  EXPECT_EQ(ToJson(answer.commonValue->balances).Write(),
            R"({"Credits":12345678901234567.89,"Experience":-1,"Loyalty":250,"Deltas":[]})");
  const auto& cards = *answer.commonValue->collectibleEvent;
  // Five billion does not fit into 32 bits.
  EXPECT_EQ(cards.stats[0].loyaltyForCompletion, 5'000'000'000);
  EXPECT_EQ(cards.stats[0].nodes[0].nextAwards->awards[0].awardType, CollectionAwardTypes::RoomChipAward);
  EXPECT_TRUE(cards.items[0].isAcknowledgeRequired && !cards.items[0].quantity);
  const auto& jackpot = answer.jackpots->gameJackpots[0];
  // A null text is read as an empty one.
  EXPECT_EQ(jackpot.roomId, "");
  std::vector<std::int64_t> winners;
  // The ids come as empty text, text, number and null. Empty text and null leave the optional
  // unset, which value_or shows as 0.
  for (const auto& win : jackpot.winEvents) winners.push_back(win.facebookAppScopedId.value_or(0));
  EXPECT_THAT(winners, ElementsAre(0, 42, 43, 0));
  EXPECT_EQ(answer.dailyBonus->currentDailyBonusGoal.minimumBet.Text(), "25.5");
  EXPECT_FALSE(answer.dailyBonus->lastDailyBonusReward);
  EXPECT_EQ(answer.levelInfo->levelUpTeaser->level, 8);
  // The text "1.00:00:00" puts the days before the dot.
  EXPECT_EQ(answer.promos[0].duration, TimeSpan::FromDays(1));
  // The same enum may be sent as a number or, as here, by name.
  EXPECT_EQ(answer.stripsUnlocked[1].gameType, GameType::Slots);
  // The answer is 8, the number sent under SeatRight, and not the 12 sent under SeatLeft. The
  // table of unlocks below agrees: something unlocks at level 8 and nothing at 12.
  EXPECT_EQ(answer.unlockables->SeatLeft(), 8);
  EXPECT_EQ(answer.economyVersions["InventoryVersion"], 31);
  EXPECT_TRUE(answer.pendingTermsOfService);
  EXPECT_FALSE(answer.lastPurchaseDate);

  // The call changes the addresses in place: the mobile folders drop out of both paths, and the
  // manifest's folder becomes "manifests" while its file name 12.json is kept.
  answer.LoadOverrideConfig();
  EXPECT_EQ(answer.assetManifestUrl, "https://cdn.example/manifests/12.json");
  EXPECT_EQ(answer.assetRootUrl, "https://cdn.example/content/");
}

// A path that is not there is an empty text and no error. The same goes for "Games" itself, whose
// value is an object; its entries are reached through GetGamesPath. Joining the three results
// checks in one line that they are all empty.
TEST(ModelsTest, AnIndexLeadsToAreasAndGames) {
  const auto index =
      Read<Index>(R"({"Paths": {"Startup": "api/startup", "Games": {"SingleDeckBlackjack": "bj"}}})");
  EXPECT_EQ(index.GetPath("Startup"), "api/startup");
  EXPECT_EQ(index.GetPath("Games") + index.GetPath("Unknown") + index.GetGamesPath("Unknown"), "");
  EXPECT_EQ(index.GetGamesPath("SingleDeckBlackjack"), "bj");
}

// LevelsUnlocked and Values are matched by position: g1 at 5, g2 and g3 at 10, and nothing beside
// 20. Level 10 therefore gives g2, the first match, and level 20 counts as an unlock although its
// value is empty. Level 8 has no game, but a seat makes IsAnyUnlockAtLevel true.
TEST(ModelsTest, ThingsUnlockAtTheirLevels) {
  const auto unlockables = Read<Unlockables>(
      R"({"Games": {"LevelsUnlocked": [5, 10, 10, 20], "Values": ["g1", "g2", "g3"]},
          "SeatRight": 8, "SeatLeft": 12})");
  const auto& games = unlockables.games;
  const struct {
    int level;
    bool here, hereOrBelow, anything;
    const char* value;
  } cases[] = {{4, false, false, false, ""}, {5, true, true, true, "g1"},  {7, false, true, false, ""},
               {8, false, true, true, ""},   {10, true, true, true, "g2"}, {12, false, true, false, ""},
               {20, true, true, true, ""},   {99, false, true, false, ""}};
  for (const auto& [level, here, hereOrBelow, anything, value] : cases) {
    EXPECT_EQ(games.IsUnlockAtLevel(level), here) << level;
    EXPECT_EQ(games.IsUnlockBelowOrAtLevel(level), hereOrBelow) << level;
    EXPECT_EQ(unlockables.IsAnyUnlockAtLevel(level), anything) << level;
    EXPECT_EQ(games.GetUnlockValueAtLevel(level), value) << level;
  }
  EXPECT_EQ(games.GetUnlockLevelAtValue("g3"), 10);
  // Values are looked up with their exact letter case, unlike the names in Unlocks at the end of
  // this test.
  EXPECT_EQ(games.GetUnlockLevelAtValue("G3"), std::nullopt);
  EXPECT_FALSE(Unlockables().games.IsUnlockBelowOrAtLevel(1));
  EXPECT_TRUE(Read<Unlocks>(R"({"Games": ["Rizazed"]})").IsUnlocked("rizazed"));
}

// Keys take effect in the order in which they are sent. A positive LoyaltyAwarded sets the flag,
// and a BananaRolledOver that follows overrides it; sent the other way round, the award sets the
// flag again. Sorting the keys before reading would break this.
TEST(ModelsTest, AwardedLoyaltyMeansAFullBarUnlessTheServerSaysOtherwiseLater) {
  const std::pair<const char*, bool> cases[] = {
      {R"({"LoyaltyAwarded": 25})", true},
      {R"({"LoyaltyAwarded": 0})", false},
      {R"({"LoyaltyAwarded": 25, "BananaRolledOver": false})", false},
      {R"({"BananaRolledOver": false, "LoyaltyAwarded": 25})", true},
  };
  for (const auto& [answer, isFull] : cases)
    EXPECT_EQ(Read<LoyaltyAccumulator>(answer).bananaRolledOver, isFull) << answer;
}

// Nodes are matched by Id. Node 2 takes the new count of 7 and also loses its side bet, because
// the newer node has none; node 1 is left as it was, and node 3 is not added. The room keeps its
// own spelling of the name.
TEST(ModelsTest, NewerStatisticsReachTheRoomsThatAreHeld) {
  auto held = Read<CollectibleStatRoot>(
      R"({"Name": "singledeck", "Nodes": [{"Id": 1, "Count": 1}, {"Id": 2, "SideBetAmount": 50}]})");
  held.Update(Read<CollectibleStatRoot>(
      R"({"Name": "SingleDeck", "Count": 9, "Chips": [5],
          "Nodes": [{"Id": 2, "Count": 7}, {"Id": 3}]})"));
  EXPECT_EQ(held.name, "singledeck");
  EXPECT_EQ(held.count, 9);
  EXPECT_THAT(held.chips, ElementsAre(5));
  ASSERT_EQ(held.nodes.size(), 2);
  EXPECT_EQ(held.nodes[0].count, 1);
  EXPECT_EQ(held.nodes[1].count, 7);
  EXPECT_EQ(held.nodes[1].sideBetAmount, std::nullopt);
  EXPECT_EQ(CollectionItem({}, "c7").playerInfo.quantity, 0);
}

// A row of PastShownActualHighPaid holds the card shown, the actual card, whether high was chosen
// and the chips paid. A short row such as [9, 3] counts as not high and 0 paid, so the total is
// 1000 + 20 = 1020. Lists that wrap a single value give their first entry, and an empty GameOver
// list means that the game goes on.
TEST(ModelsTest, AHiLoAnswerTellsOfTheFirstGameThatEnded) {
  const auto over =
      Read<HiLoAdvanceResponse>(R"({"ActualValueFlipped": 9, "awardedForSuccessfulFlip": [250, 500],
    "GameOver": [{"Won": true, "PossibleGameOverPrize": [1000],
      "PastShownActualHighPaid": [[5, 9, 1, 20], [9, 3]]}]})");
  EXPECT_EQ(over.awardForSuccessfulFlip, 250);
  EXPECT_THAT(over.gameOver->pastActuals, ElementsAre(9, 3));
  EXPECT_THAT(over.gameOver->pastDecisions, ElementsAre(true, false));
  EXPECT_EQ(over.gameOver->TotalWon(), 1020);

  const auto goesOn = Read<HiLoAdvanceResponse>(R"({"GameOver": [], "awardedForSuccessfulFlip": []})");
  EXPECT_FALSE(goesOn.gameOver);
  EXPECT_EQ(goesOn.awardForSuccessfulFlip, 0);
}

// The text is compared as a whole, so key order, letter case and nulls for unset fields matter.
// The enum is written as its number.
TEST(ModelsTest, RequestsAreWrittenAsTheServerExpectsThem) {
  EXPECT_EQ(ToJson(HiLoAdvance{.high = false}).Write(), R"({"high":false})");
  EXPECT_EQ(ToJson(CredentialsRequest{.facebookAccessToken = "t",
                                      .migrationStrategy = MigrationStrategy::MigrateAll})
                .Write(),
            R"({"FacebookAccessToken":"t","EmailAddress":null,"Password":null,"MigrationStrategy":1})");
}

struct ChallengesTest : TestWorld {};

TEST_F(ChallengesTest, AChallengeIsNamedAfterItsStreet) {
  const auto challenge = Read<Challenge>(
      R"({"Zone": "2", "ChallengeGroup": "no", "ZoneChallengeIndex": 5, "ChallengeTitleLocKey": "MAIN"})");
  // Zone is taken as the group even though the answer also has a ChallengeGroup.
  EXPECT_EQ(challenge.challengeGroup, "2");
  // The street's name is looked up under "STRIP_ZONE_" followed by the title key, so the text must
  // be set before a name is asked for. The result is put in capitals and gets the index after "#".
  The<Language>().Set("STRIP_ZONE_MAIN", "Main Street");
  EXPECT_EQ(challenge.GetFullChallengeName(), "MAIN STREET #5");

  const auto pal = Read<StripFriend>(
      R"({"ZoneChallengeIndex": "3", "ChallengeTitleLocKey": "MAIN", "StarsCompletedTotals": [4, 2]})");
  EXPECT_EQ(pal.GetFullChallengeName(), "MAIN STREET #3");
  // The totals are in the order bronze, silver, gold; a medal beyond the end of the list counts as
  // 0.
  EXPECT_THAT((std::vector{pal.BronzeStarsCompleted(), pal.SilverStarsCompleted(), pal.GoldStarsCompleted()}),
              ElementsAre(4, 2, 0));
}

TEST_F(ChallengesTest, OnlyChallengesOfTheStripMakeProgress) {
  auto strip = Read<Challenges::State>(R"({"ChallengeTotal": 12, "Challenges": [{"ChallengeId": 1}]})");
  // The total is held as one less than the 12 that was sent.
  EXPECT_EQ(strip.challengeTotal, 11);
  const auto next = std::make_shared<Challenge>();
  // The list has one entry, so 1 and -1 both miss it. Each miss is logged and leaves the list as
  // it was.
  strip.UpdateProgress(1, next);
  strip.UpdateProgress(-1, next);
  EXPECT_EQ(log.size(), 2);
  EXPECT_EQ(strip.challenges[0]->challengeId, 1);
  strip.UpdateProgress(0, next);
  // Shared pointers are compared by address, so this proves that the very object passed in now
  // stands in the list.
  EXPECT_EQ(strip.challenges, std::vector{next});
}

}  // namespace
}  // namespace Velmora
