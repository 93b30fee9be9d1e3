#include "tests/game/restless/Road.h"

#include "tests/game/restless/Walker.h"
#include "testserver/areas/account/Levels.h"

namespace Velmora {

std::function<bool(Walker&)> WhenAtHome(std::function<void()> act) {
  return [act](Walker& walker) {
    if (!walker.IsAtHome() || !walker.IsTimeAgain(10)) return false;
    act();
    return true;
  };
}

std::function<void(Walker&)> AlmostAtLevel(int level) {
  return [level](Walker& walker) {
    walker.server.WithPlayer(
        [&](ServerSide::Player& player) { player.experience = ServerSide::ExperienceAt(level) - 1; });
  };
}

}  // namespace Velmora
