#include "game/events/EventManager.h"
#include "game/lobby/HomeView.h"
#include "game/lobby/RoomsView.h"
#include "game/player/BlackjackGameManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

using LobbyTest = GameTest;

TEST_F(LobbyTest, TheHomePageLeadsToTheRoomsOfAGame) {
  Start();
  Sees("Opens at level");
  Seconds(3);
  Picture("home");
  if (Shows("DOWNLOAD NOW")) Tap("BlackjackMenu");
  Sees("READY TO PLAY");
  Tap("BlackjackMenu");
  Find<RoomsView>();
  Sees("7/10");
  Seconds(3);
  Picture("rooms");
}

}  // namespace
}  // namespace Velmora
