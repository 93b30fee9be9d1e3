/*
 * Wins five hands at the table, closes the dialog about the new challenge and checks on the strip
 * map that the first dot shows a bronze star while the pin stands on the second.
 */
#include "engine/draw/sprites/Sprite.h"
#include "game/strip/map/MapPieces.h"
#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

using StripWalkTest = TableTest;

TEST_F(StripWalkTest, AStarWonAtTheTableShowsOnTheMapAndThePinHasMovedOn) {
  SitDown({.level = 30, .playsChallenges = true});
  Bet(100);
  for (int win = 0; win < 5; ++win) Play("TS 9H KD 8C", "Stand");
  Tap("Collect");
  Sees("NEW CHALLENGE");
  Tap("StripChallengeDialogV2/CloseButton");
  Tap("challengeAccumulator");
  Tap("stripQuestButton");

  const Ref<SceneObject> pin = Find("mePin");
  // The positions are compared exactly, so the pin must have come to rest.
  Seconds(2);
  Picture("strip_after_a_star");
  EXPECT_EQ(Find<ChallengeDotController>("challenge-c1")->stars->sprite, "Star_bronze");
  EXPECT_EQ(pin->LocalPosition().XY(), Find("challenge-c2")->LocalPosition().XY());
  Tap("BackButton");
  Find<BlackjackSubView>();
}

}  // namespace
}  // namespace Velmora
