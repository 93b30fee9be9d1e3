#include "engine/web/ServerConnections.h"

#include <algorithm>
#include <curl/curl.h>
#include <netinet/in.h>
#include <poll.h>
#include <unistd.h>

namespace Velmora {
namespace {

/// A connection that ends sooner doesn't end because it rests.
constexpr double LEAST_PATIENCE_SECONDS = 2;
/// So long before its end a connection isn't used any more: longer than any request is on its way.
constexpr double MARGIN_SECONDS = 1;
/// No frame takes so long.
constexpr double SLEEP_SECONDS = 2;

int PortOf(int socket) {
  sockaddr_in6 own{};  // the port of an older address is in the same place
  socklen_t size = sizeof own;
  return getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size) == 0 ? ntohs(own.sin6_port) : 0;
}

auto FindIn(auto& connections, int port) {
  return std::ranges::find_if(connections, [port](const auto& each) { return PortOf(each.first) == port; });
}

bool HasEnded(int socket) {
  pollfd end{.fd = socket, .events = POLLRDHUP};
  return poll(&end, 1, 0) > 0;
}

}  // namespace

void ServerConnections::Prepare(void* easy) {
  using Connections = decltype(connections);
  curl_easy_setopt(easy, CURLOPT_SOCKOPTDATA, &connections);
  curl_easy_setopt(
      easy, CURLOPT_SOCKOPTFUNCTION, +[](void* connections, curl_socket_t opened, curlsocktype) {
        static_cast<Connections*>(connections)->emplace(opened, Connection());
        return CURL_SOCKOPT_OK;
      });
  curl_easy_setopt(easy, CURLOPT_CLOSESOCKETDATA, &connections);
  curl_easy_setopt(
      easy, CURLOPT_CLOSESOCKETFUNCTION, +[](void* connections, curl_socket_t closed) {
        static_cast<Connections*>(connections)->erase(closed);
        return close(closed);
      });
}

bool ServerConnections::MayHaveEnded(int port) const {
  const auto found = FindIn(connections, port);
  if (found == connections.end()) return false;
  const auto& [socket, connection] = *found;
  if (HasSlept() || connection.asked < awakeSince || HasEnded(socket)) return true;
  return patienceSeconds && !connection.requests.IsLocked() &&
         SecondsSinceBoot() - connection.asked > *patienceSeconds - MARGIN_SECONDS;
}

CountedLock ServerConnections::Use(int port) {
  const auto found = FindIn(connections, port);
  if (found == connections.end()) return {};
  found->second.asked = found->second.answered = SecondsSinceBoot();
  return CountedLock(found->second.requests);
}

bool ServerConnections::HasSlept() const { return SecondsSinceBoot() - watched > SLEEP_SECONDS; }

void ServerConnections::Watch() {
  const double now = SecondsSinceBoot();
  if (HasSlept()) awakeSince = now;
  watched = now;
  for (auto& [socket, connection] : connections) {
    if (connection.requests.IsLocked()) {
      connection.answered = now;
    } else if (connection.asked < awakeSince) {
      continue;  // how long it has rested tells nothing
    } else if (HasEnded(socket)) {
      const double rest = now - connection.asked;
      if (rest >= LEAST_PATIENCE_SECONDS) patienceSeconds = std::min(rest, patienceSeconds.value_or(rest));
    } else if (patienceSeconds && now - connection.answered > *patienceSeconds) {
      patienceSeconds.reset();  // what had ended sooner had another reason to
    }
  }
}

}  // namespace Velmora
