#include "testserver/TestServer.h"

#include <httplib.h>
#include <stdexcept>
#include <thread>

namespace Velmora {
namespace {

using httplib::Request;
using httplib::Response;

constexpr const char* HOST = "127.0.0.1";

void TellCallersAddress(const Request& request, Response& response) {
  response.set_content(request.remote_addr + "\n", "text/plain");
}

struct Route {
  httplib::Server& (httplib::Server::*method)(const std::string&, httplib::Server::Handler);
  const char* path;
  void (*answer)(const Request&, Response&);
};
constexpr Route ROUTES[] = {
    {&httplib::Server::Get, "/ip", TellCallersAddress},
};

}  // namespace

struct TestServer::Network {
  httplib::Server server;
  std::thread listener;
};

TestServer::TestServer(const std::filesystem::path& content) : network(std::make_unique<Network>()) {
  // The library would share a taken port with its owner.
  network->server.set_socket_options([](socket_t socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });
  for (const Route& route : ROUTES) (network->server.*route.method)(route.path, route.answer);
  if (!network->server.set_mount_point("/content", content.string())) {
    throw std::runtime_error("There is no folder " + content.string());
  }
}

TestServer::~TestServer() { Stop(); }

void TestServer::Start(int wanted) {
  auto& server = network->server;
  const bool bound =
      wanted ? server.bind_to_port(HOST, wanted) : (wanted = server.bind_to_any_port(HOST)) > 0;
  if (!bound) throw std::runtime_error("Port " + std::to_string(wanted) + " is taken");
  port = wanted;
  // Bound already, so a request that comes before the thread runs just waits.
  network->listener = std::thread([&server] { server.listen_after_bind(); });
}

void TestServer::Stop() {
  if (!network->listener.joinable()) return;
  // A server told to stop before it listens would not hear it.
  while (!network->server.is_running()) std::this_thread::yield();
  network->server.stop();
  network->listener.join();
}

}  // namespace Velmora
