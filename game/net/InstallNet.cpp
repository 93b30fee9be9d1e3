/*
 * Registers the network manager and the game server with the class list.
 */
#include "engine/scene/ClassList.h"
#include "game/net/GameServer.h"
#include "game/net/NetworkManager.h"

namespace Velmora {

void InstallNet(ClassList& classes) {
  classes.Add<NetworkManager>();
  classes.Add<GameServer>();
}

}  // namespace Velmora
