// The store has nothing on its shelves, and so nobody has spent anything.
#include "testserver/Casino.h"

namespace Velmora::ServerSide {

void AddStore(Casino& casino) {
  casino.Route("GET", "purchase/bundles", [](Call&) { return Json::List(); });
  casino.startUp.Add([](Call&, Json& startUp) { startUp.Set("UserLTS", 0); });
}

}  // namespace Velmora::ServerSide
