/*
 * Adds this folder's classes to the class list in one call, the game server among them under its
 * long name.
 */
#include "game/net/NetClasses.h"

#include "engine/scene/ClassList.h"
#include "game/net/ActivityIndicator.h"
#include "game/net/NetworkEventHandler.h"
#include "game/net/NetworkManager.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"

namespace Velmora {

void AddNetClasses(ClassList& classes) {
  classes.Add<ActivityIndicator, NetworkEventHandler, NetworkManager, RadezidarIdeDodAvazadIreror>();
}

}  // namespace Velmora
