/*
 * Walks one player from the map to a table, through a star that opens a new zone, and back to the
 * map. The pin's place ties the two visits together: it stands on c4 before the hand and on c5
 * after it.
 */
#include "game/strip/StripSubView.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

struct ChallengeStoryTest : TableTest {
  // Waits for the page to be active before looking for the pin, then compares x and y only, so a
  // difference in depth does not matter.
  void UntilPinStandsOn(const char* dot) {
    const Ref<StripSubView> page = Find<StripSubView>();
    Until([&] { return page->isViewActive; });
    Until([&] {
      return (Find("mePin")->WorldPosition().XY() - page->GetChallengeDotWithId(dot)->WorldPosition().XY())
                 .Length() < 1;
    });
    Seconds(1.5);
  }
};

TEST_F(ChallengeStoryTest, FromTheMapToATableAndBackWithThePinInTheNextZone) {
  SitDown({.level = 30, .stars = {1, 1, 1}, .playsChallenges = true});
  Tap("BackButton");
  Tap("StripQuest");
  UntilPinStandsOn("c4");
  Tap("mePin");
  Sees("LANTERN ROW #4");
  Seconds(0.6);
  Picture("story_chosen");
  Tap("Play Now");
  Until([&] { return !Has("mePin") && CanTap("BlackjackMenu"); });

  Enter();
  Bet(100);
  Deal("AS 9H KD 8C");
  Tap("Collect");
  Sees("A New Zone");
  EXPECT_TRUE(Shows("Harbour Walk"));
  Seconds(0.6);
  Picture("story_new_zone");
  Tap("Continue");
  Sees("NEW CHALLENGE");
  Tap("StripChallengeDialogV2/CloseButton");
  EXPECT_EQ(ChipsAtRest(), 5350);

  Tap("challengeAccumulator");
  Tap("stripQuestButton");
  UntilPinStandsOn("c5");
  Picture("story_moved_on");
}

}  // namespace
}  // namespace Velmora
