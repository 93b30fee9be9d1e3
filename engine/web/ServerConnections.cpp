#include "engine/web/ServerConnections.h"

#include <algorithm>
#include <cmath>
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
  using Sockets = decltype(restingSince);
  curl_easy_setopt(easy, CURLOPT_SOCKOPTDATA, &restingSince);
  curl_easy_setopt(
      easy, CURLOPT_SOCKOPTFUNCTION, +[](void* sockets, curl_socket_t opened, curlsocktype) {
        (*static_cast<Sockets*>(sockets))[opened] = Clock::now();
        return CURL_SOCKOPT_OK;
      });
  curl_easy_setopt(easy, CURLOPT_CLOSESOCKETDATA, &restingSince);
  curl_easy_setopt(
      easy, CURLOPT_CLOSESOCKETFUNCTION, +[](void* sockets, curl_socket_t closed) {
        static_cast<Sockets*>(sockets)->erase(closed);
        return close(closed);
      });
  // It is used up to the end of the second that is named.
  if (patience) curl_easy_setopt(easy, CURLOPT_MAXAGE_CONN, std::lround((*patience - MARGIN).count()) - 1);
}

bool ServerConnections::HasHungUp(int port) const {
  return std::ranges::any_of(restingSince, [port](const auto& connection) {
    return PortOf(connection.first) == port && HasEnded(connection.first);
  });
}

void ServerConnections::Rest(void* easy) {
  curl_socket_t socket = CURL_SOCKET_BAD;
  curl_easy_getinfo(easy, CURLINFO_ACTIVESOCKET, &socket);
  if (const auto found = restingSince.find(socket); found != restingSince.end()) found->second = Clock::now();
}

void ServerConnections::Watch() {
  for (const auto& [socket, since] : restingSince) {
    const Clock::duration rest = Clock::now() - since;
    if (rest >= LEAST_PATIENCE && (!patience || rest < *patience) && HasEnded(socket)) patience = rest;
  }
}

}  // namespace Velmora
