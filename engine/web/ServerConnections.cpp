#include "engine/web/ServerConnections.h"

#include <algorithm>
#include <curl/curl.h>
#include <netinet/in.h>
#include <poll.h>
#include <unistd.h>

namespace Velmora {
namespace {

using namespace std::chrono_literals;

/// A connection that ends sooner doesn't end because it rests.
constexpr auto LEAST_PATIENCE = 2s;
/// So long before its end a connection isn't used any more: longer than any request is on its way.
constexpr auto MARGIN = 1s;

int PortOf(int socket) {
  sockaddr_in6 own{};  // the port of an older address is in the same place
  socklen_t size = sizeof own;
  return getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size) == 0 ? ntohs(own.sin6_port) : 0;
}

bool HasEnded(int socket) {
  pollfd end{.fd = socket, .events = POLLRDHUP};
  return poll(&end, 1, 0) > 0;
}

}  // namespace

void ServerConnections::Prepare(void* easy) {
  using Sockets = decltype(connections);
  curl_easy_setopt(easy, CURLOPT_SOCKOPTDATA, &connections);
  curl_easy_setopt(
      easy, CURLOPT_SOCKOPTFUNCTION, +[](void* sockets, curl_socket_t opened, curlsocktype) {
        (*static_cast<Sockets*>(sockets))[opened] = {};
        return CURL_SOCKOPT_OK;
      });
  curl_easy_setopt(easy, CURLOPT_CLOSESOCKETDATA, &connections);
  curl_easy_setopt(
      easy, CURLOPT_CLOSESOCKETFUNCTION, +[](void* sockets, curl_socket_t closed) {
        static_cast<Sockets*>(sockets)->erase(closed);
        return close(closed);
      });
}

bool ServerConnections::HasHungUp(int port) const {
  return std::ranges::any_of(connections, [port](const auto& each) {
    return PortOf(each.first) == port && (each.second.isOld || HasEnded(each.first));
  });
}

void ServerConnections::Rest(void* easy) {
  curl_socket_t socket = CURL_SOCKET_BAD;
  curl_easy_getinfo(easy, CURLINFO_ACTIVESOCKET, &socket);
  if (const auto found = connections.find(socket); found != connections.end()) found->second = {};
}

void ServerConnections::Watch() {
  for (auto& [socket, connection] : connections) {
    const std::chrono::duration<double> rest = Clock::now() - connection.restingSince;
    if (rest >= LEAST_PATIENCE && HasEnded(socket))
      patience = std::min(rest, patience.value_or(rest));
    else if (patience && rest > *patience)
      patience.reset();  // what had ended sooner had another reason to
    connection.isOld = patience && rest > *patience - MARGIN;
  }
}

}  // namespace Velmora
