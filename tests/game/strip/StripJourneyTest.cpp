/*
 * Checks how the strip's page changes when it is shown as a journey: a star score stands where the
 * help button was, the pin is missing while another journey is active, and a welcome comes once.
 * Offer follows Start and precedes OpenStrip, so that the page finds the journey when it is built.
 */
#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/events/EventManager.h"
#include "game/journeys/JourneyManager.h"
#include "tests/game/strip/StripTest.h"

namespace Velmora {
namespace {

struct StripJourneyTest : StripTest {
  /// The town is the journey that is shown, and he has so many stars of it.
  static void Offer(const std::string& active, int bronze, int silver, int gold) {
    using Node = JourneyInfoNode;
    const Ref<JourneyManager> journeys = JourneyManager::GetInstance();
    journeys->currentJourney = "_games/strip";
    journeys->setInfoModel(
        {.journeysEnabled = true,
         .activeJourney = active,
         .journeyProgress = {{"Strip", Node{bronze, 12}, Node{silver, 12}, Node{gold, 12}}}});
  }
};

TEST_F(StripJourneyTest, ItsRoundelScoresTheStarsAndOpensItsDialog) {
  Start({.level = 30, .stars = {3, 2, 1, 1}});
  Offer("Strip", 4, 2, 1);
  OpenStrip();
  Picture("journey");
  // Four bronze at one point, two silver at two and one gold at three come to 4 + 4 + 3 = 11.
  EXPECT_EQ(TextOf("starRoundel"), "11");
  EXPECT_FALSE(Has("StripHelpButton"));
  EXPECT_TRUE(StandsOn(Find("mePin"), 5));
  Tap("starRoundel");
  Sees("HARBOUR WALK #1");
}

TEST_F(StripJourneyTest, OnOneThatIsNotActiveThePlayerHasNoPin) {
  Start({.level = 30});
  Offer("Coast", 0, 0, 0);
  OpenStrip();
  EXPECT_TRUE(Has("challenge-c1") && !Has("mePin"));
  EXPECT_FALSE(Has("StripWelcomeDialog")) << "the first that he ever sees isn't introduced";
}

TEST_F(StripJourneyTest, ALaterOneIsIntroducedOnceUpToItsFirstChallenge) {
  Start({.level = 30});
  // Marks a first journey as seen already, because the very first one gets no welcome.
  The<KeyValueStore>().SetInteger("seen_first_journey", 1);
  Offer("Strip", 0, 0, 0);
  OpenStrip();
  Sees("A Night on the Town");
  Picture("journey_welcome");
  EXPECT_FALSE(Has("challenge-c1"));
  Tap("StripWelcomeDialog/OKButton");
  Sees("LANTERN ROW #1");
  EXPECT_TRUE(StandsOn(Find("mePin"), 1));
  // The mark that keeps the welcome from coming a second time.
  EXPECT_EQ(The<KeyValueStore>().GetInteger("seen_games/strip"), 1);
  // Its goal counts in any game, so there is none to go to.
  Back();
  Tap("mePin");
  Sees("LANTERN ROW #1");
}

}  // namespace
}  // namespace Velmora
