#include "testserver/TestServer.h"

#include <algorithm>
#include <ctime>
#include <fmt/chrono.h>
#include <httplib.h>
#include <stdexcept>
#include <thread>
#include <vector>

namespace Velmora {
namespace {

using httplib::Request;
using httplib::Response;

/// Where the game looks for its operations. They can also be had without it.
constexpr std::string_view API = "/blackjack/api/";
constexpr const char* HOST = "127.0.0.1";
constexpr const char* JSON = "application/json";
constexpr std::size_t LONGEST_REQUEST = 1 << 20;

void TellCallersAddress(const Request& request, Response& response) {
  response.set_content(request.remote_addr + "\n", "text/plain");
}
void ShowTerms(const Request&, Response& response) {
  response.set_content("<h1>Terms</h1><p>Play for fun. Chips can't be exchanged for money.</p>", "text/html");
}
void ShowPrivacy(const Request&, Response& response) {
  response.set_content("<h1>Privacy</h1><p>All that is known of you stays on this machine.</p>", "text/html");
}

/// What is fetched as files are. The game's own requests are all POST.
constexpr struct {
  const char* path;
  void (*answer)(const Request&, Response&);
} PAGES[] = {{"/ip", TellCallersAddress}, {"/terms", ShowTerms}, {"/privacy", ShowPrivacy}};

void TellTime(const Request&, Response& response) {
  response.set_header("Date", fmt::format("{:%a, %d %b %Y %H:%M:%S GMT}", fmt::gmtime(std::time(nullptr))));
}

/// Ends the caller's connection before a word of the answer, which the library has no way to do.
void HangUp(const Request& request) {
  for (const auto& file : std::filesystem::directory_iterator("/proc/self/fd")) {
    const int opened = std::stoi(file.path().filename());
    sockaddr_in peer{};
    socklen_t size = sizeof peer;
    if (!getpeername(opened, reinterpret_cast<sockaddr*>(&peer), &size) &&
        ntohs(peer.sin_port) == request.remote_port)
      shutdown(opened, SHUT_RDWR);
  }
}

}  // namespace

struct TestServer::Network {
  explicit Network(ServerSide::Settings settings) : api(std::move(settings)) {}

  void Answer(const Request& request, Response& response, const std::string& address);
  Fault TakeFault(const std::string& path);

  httplib::Server server;
  std::thread listener;
  ServerSide::GameApi api;
  std::mutex faultsInUse;
  std::vector<Fault> faults;
};

void TestServer::Network::Answer(const Request& request, Response& response, const std::string& address) {
  const Fault fault = TakeFault(request.path);
  ServerSide::GameApi::Answer answer{fault.refusal};
  if (!fault.refusal) {
    answer = api.Do({.method = request.has_header("X-HTTP-Method-Override")
                                   ? request.get_header_value("X-HTTP-Method-Override")
                                   : request.method,
                     .path = request.path.substr(request.path.starts_with(API) ? API.size() : 1),
                     .authorization = request.get_header_value("Authorization"),
                     .body = request.body,
                     .address = address});
  }
  std::this_thread::sleep_for(fault.delay);

  response.status = fault.status ? fault.status : answer.status;
  if (fault.noAnswer) {
    HangUp(request);
  } else if (!fault.body.empty()) {
    response.set_content(fault.body, JSON);
  } else if (answer.body.HasValue()) {
    response.set_content(answer.body.Write(), JSON);
  }
}

Fault TestServer::Network::TakeFault(const std::string& path) {
  const std::lock_guard lock(faultsInUse);
  const auto found = std::ranges::find_if(faults, [&](auto& fault) { return path.ends_with(fault.path); });
  if (found == faults.end()) return {};
  const Fault fault = *found;
  faults.erase(found);
  return fault;
}

TestServer::TestServer(const std::filesystem::path& content, ServerSide::Settings settings)
    : network(std::make_unique<Network>(std::move(settings))) {
  auto& server = network->server;
  // The library would share a taken port with its owner.
  server.set_socket_options([](socket_t socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });
  server.set_keep_alive_max_count(1);  // so that no open connection holds up the end
  server.set_payload_max_length(LONGEST_REQUEST);
  server.set_post_routing_handler(TellTime);
  for (const auto& [path, answer] : PAGES) server.Get(path, answer);
  server.Post(".*", [this](const Request& request, Response& response) {
    network->Answer(request, response, Address());
  });
  if (!server.set_mount_point("/content", content.string())) {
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

void TestServer::Fail(Fault fault) {
  const std::lock_guard lock(network->faultsInUse);
  network->faults.push_back(std::move(fault));
}

void TestServer::DealNext(std::string_view cards) { network->api.DealNext(cards); }

}  // namespace Velmora
