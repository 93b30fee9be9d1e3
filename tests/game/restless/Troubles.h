#pragma once
#include <span>
#include <vector>

#include "testserver/TestServer.h"

namespace Velmora {

/// What strikes one request on a road.
struct Trouble {
  enum Deed {
    Nothing,
    Kill,
    BackTwice,
    Leave,      ///< for another application, and come back
    BeginAnew,  ///< by the button of the dialog that comes after a long wait
  };
  const char* name;
  /// The first hits that request, the others those that follow it.
  std::vector<Fault> faults = {};
  /// What he does, so long after that request has left.
  Deed deed = Nothing;
  double afterSeconds = 0;
  /// From that request on.
  double offlineSeconds = 0;
  /// Bundles and other files meet it too, else only the server's operations.
  bool strikesFiles = false;
};

std::span<const Trouble> Troubles();

}  // namespace Velmora
