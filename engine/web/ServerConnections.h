#pragma once
#include <limits>
#include <map>
#include <optional>

#include "engine/tasks/CountedLock.h"
#include "engine/value/DateTime.h"

namespace Velmora {

/// What the network library can't tell of the connections that it keeps open to a server for the next
/// request. Servers hang up on whom they haven't heard of in a while. With https the library doesn't notice,
/// and what is sent just then is lost without a trace: nobody knows whether the server has heard it.
class ServerConnections {
 public:
  /// Before a request: hears of the connections that it opens.
  void Prepare(void* easy);
  /// Whether the server has ended the one that leaves from this port, or may be about to.
  bool MayHaveEnded(int port) const;
  /// To be held by a request that goes out from this port, until it is over.
  CountedLock Use(int port);
  /// Once a frame: learns after what time the server hangs up.
  void Watch();

 private:
  struct Connection {
    LockCount requests;
    /// Its rest began between these, on the clock that runs on while the device sleeps: the server may have
    /// been done long before all of its answer had arrived.
    double asked = std::numeric_limits<double>::infinity(), answered = asked;
  };
  /// The device has, when no frame came for a while. Nobody tells which connections have outlived that, so
  /// none is used again.
  bool HasSlept() const;

  std::map<int, Connection> connections;  // by socket
  /// So long a connection may rest before the server ends it; none as long as that isn't known.
  std::optional<double> patienceSeconds;
  double watched = SecondsSinceBoot(), awakeSince = watched;
};

}  // namespace Velmora
