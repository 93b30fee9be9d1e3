/*
 * Adds the lobby's components to the class list. LobbyView isn't among them: its GetSetup is pure
 * virtual, so it can't be instantiated itself.
 */
#include "engine/scene/ClassList.h"
#include "game/lobby/CrossPromoView.h"
#include "game/lobby/GamesView.h"
#include "game/lobby/HomeView.h"
#include "game/lobby/LobbyNudges.h"
#include "game/lobby/MainMenuAlertBanner.h"
#include "game/lobby/RoomsView.h"

namespace Velmora {

void InstallLobby(ClassList& classes) {
  classes.Add<CrossPromoView>();
  classes.Add<GamesView>();
  classes.Add<HomeView>();
  classes.Add<LobbyNudges>();
  classes.Add<MainMenuAlertBanner>();
  classes.Add<RoomsView>();
  classes.Add<SlotsView>();
}

}  // namespace Velmora
