/*
 * Wraps a deed so that it runs only at home and at most once in ten seconds.
 */
#include "tests/game/restless/Road.h"

#include "tests/game/restless/Walker.h"

namespace Velmora {

std::function<bool(Walker&)> WhenAtHome(std::function<void()> act) {
  return [act](Walker& walker) {
    if (!walker.IsAtHome() || !walker.IsTimeAgain(10)) return false;
    act();
    return true;
  };
}

}  // namespace Velmora
