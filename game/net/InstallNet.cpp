#include "engine/scene/ClassList.h"
#include "game/net/NetworkManager.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"

namespace Velmora {

void InstallNet(ClassList& classes) {
  classes.Add<NetworkManager>();
  classes.Add<RadezidarIdeDodAvazadIreror>();
}

}  // namespace Velmora
