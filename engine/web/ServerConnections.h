#pragma once
#include <chrono>
#include <map>
#include <optional>

namespace Velmora {

/// What the network library can't tell of the connections that it keeps open to a server for the next
/// request. Servers hang up on whom they haven't heard of in a while. With https the library doesn't notice,
/// and what is sent just then is lost without a trace: nobody knows whether the server has heard it.
class ServerConnections {
 public:
  /// Before a request: hears of the connections that it opens.
  void Prepare(void* easy);
  /// Whether the server has ended the one that leaves from this port, or may be about to.
  bool HasHungUp(int port) const;
  /// After a request: its connection rests from now on.
  void Rest(void* easy);
  /// Once a frame while no request is under way: learns when the server hangs up.
  void Watch();

 private:
  using Clock = std::chrono::steady_clock;
  struct Connection {
    Clock::time_point restingSince = Clock::now();
    bool isOld = false;  // the server may be about to end it
  };
  std::map<int, Connection> connections;  // by socket
  /// After so long a rest the server hangs up; none as long as it isn't known to.
  std::optional<std::chrono::duration<double>> patience;
};

}  // namespace Velmora
