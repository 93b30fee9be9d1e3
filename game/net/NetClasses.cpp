#include "game/net/NetClasses.h"

#include "engine/scene/ClassList.h"
#include "game/net/NetworkManager.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"

namespace Velmora {

void AddNetClasses(ClassList& classes) { classes.Add<NetworkManager, RadezidarIdeDodAvazadIreror>(); }

}  // namespace Velmora
