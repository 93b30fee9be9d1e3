#include "tests/game/table/TableTest.h"

namespace Velmora {
namespace {

using LostAnswerTest = TableTest;

TEST_F(LostAnswerTest, AHandSurvivesItAndARestart) {
  SitDown({.level = 3, .chips = 1000});  // the real start-up, and on to a table
  Bet(100);
  Deal("TS 9H 6D 7C 5S");  // seat, dealer, seat, dealer's hidden, drawn
  server.Fail({.path = "Hit", .noAnswer = true});
  ExpectError("/Hit");
  Tap("Hit");
  Sees("NO CONNECTION");
  Restart();  // the same device, the same account
  Enter();
  Sees("21");
  Picture("recovered");
}

}  // namespace
}  // namespace Velmora
