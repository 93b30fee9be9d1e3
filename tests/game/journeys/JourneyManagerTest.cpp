/*
 * Feeds JourneyManager with models as the server would send them and reads back which journey is
 * active, which are unlocked, how far they are and how long they last. A first model sets the
 * known journeys, and later ones update them.
 */
#include "game/journeys/JourneyManager.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using JourneyManagerTest = TestWorld;
using Stars = JourneyManager::Stars;

TEST_F(JourneyManagerTest, JourneysAreActiveFromTheServersWordUntilTheyAreDisabled) {
  const auto journeys = JourneyManager::GetInstance();
  EXPECT_FALSE(journeys->isActive());
  EXPECT_EQ(journeys->getActiveJourney(), "StripQuest");
  EXPECT_EQ(journeys->getJourneyFeatureUnlockLevel(), 5);
  journeys->setInfoModel({.journeysEnabled = true});
  // A model that doesn't enable journeys leaves them on. After disableJourneys, not even one that
  // enables them has an effect.
  journeys->setInfoModel({});
  EXPECT_TRUE(journeys->isActive());
  journeys->disableJourneys();
  journeys->setInfoModel({.journeysEnabled = true});
  EXPECT_FALSE(journeys->isActive());
}

TEST_F(JourneyManagerTest, LaterNewsChangesTheJourneysThatAreKnownAndAddsNone) {
  using Node = JourneyInfoNode;
  const auto journeys = JourneyManager::GetInstance();
  journeys->setInfoModel(
      {.activeJourney = "Town",
       .availableJourneys = {{.name = "Town", .unlockLevel = 8}, {.name = "Coast", .unlockLevel = 12}},
       .journeyProgress = {{"Coast", Node{3, 10}, Node{1, 200}, Node{0, 10}}}});
  EXPECT_FALSE(journeys->setActiveJourney("Coast"));
  // 3 of 10 is 30, and 1 of 200, half a percent, already shows as 1. The name is found whatever
  // its case.
  EXPECT_EQ(journeys->getChallengeCompletePercent("coast"), (Stars{30, 1, 0}));

  journeys->setInfoModel({.availableJourneys = {{.name = "Coast", .unlockLevel = 6, .unlocked = true},
                                                {.name = "Moon", .unlockLevel = 1, .unlocked = true}},
                          .journeyProgress = {{"Coast", Node{10, 10}, Node{0, 0}}}});
  // Moon is unlocked in the news but wasn't in the first list, so it can't be chosen. Coast keeps
  // its place there, index 1.
  EXPECT_FALSE(journeys->setActiveJourney("Moon"));
  EXPECT_TRUE(journeys->setActiveJourney("Coast"));
  EXPECT_EQ(journeys->getActiveJourneyId(), 1);
  EXPECT_EQ(journeys->getJourneyFeatureUnlockLevel(), 6);
  // A goal of 0 out of 0 counts as complete, and a star that was left out as 0.
  EXPECT_EQ(journeys->getChallengeCompletePercent("Coast"), (Stars{100, 100, 0}));
}

TEST_F(JourneyManagerTest, AJourneyOpensAtItsLevelAndEndsByTheServersClock) {
  const auto journeys = JourneyManager::GetInstance();
  EXPECT_EQ(journeys->getTimeRemainingInJourney("Town"), TimeSpan());
  journeys->setInfoModel(
      {.availableJourneys = {{.name = "Town", .lockDate = "2040-01-01T10:00:00Z", .unlockLevel = 8}}});
  // True only for the level at which a journey opens, not for those above it.
  EXPECT_TRUE(journeys->isJourneyUnlockedAtLevel(8) && !journeys->isJourneyUnlockedAtLevel(9));
  EXPECT_FALSE(journeys->isJourneyUnlocked("Town") || journeys->isFeatureUnlocked());
  journeys->SetServerTime(*DateTime::Parse("2040-01-01T09:59:00Z"));
  // One minute lies between the server's 09:59 and the lock date at 10:00. Before any model came,
  // the unknown journey had no time left.
  EXPECT_EQ(journeys->getTimeRemainingInJourney("town").TotalSeconds(), 60);
}

}  // namespace
}  // namespace Velmora
