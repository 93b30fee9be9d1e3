/*
 * Answers requests with fixed pages, files from the content folder and the operations of the
 * casino, and goes wrong on purpose where a test has asked for it. A request from the network
 * becomes an `HttpRequest` on a pool thread and then takes the same way through `Answer` as a
 * direct call: `Answer` picks the fault, `Serve` makes the real answer. One mutex guards the
 * casino, the faults and the files, so requests and changes by tests happen one after another.
 * `Start` binds the port before its thread listens; `Stop` undoes this and also runs at
 * destruction.
 */
#include "testserver/TestServer.h"

#include <algorithm>
#include <fmt/chrono.h>
#include <httplib.h>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <vector>

#include "engine/storage/DataFolder.h"
#include "engine/value/Text.h"
#include "engine/value/Url.h"
#include "testserver/Casino.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora {
namespace {

/// Where the game looks for its operations. They can also be had without it.
constexpr std::string_view API = "/blackjack/api/";
constexpr std::string_view CONTENT = "/content/", REMOTE_CONFIGURATION = "liteconfig/";
constexpr const char* HOST = "127.0.0.1";
constexpr const char *JSON = "application/json", *HTML = "text/html", *TEXT = "text/plain";
constexpr std::size_t LONGEST_REQUEST = 1 << 20, LONGEST_FILE = 512 << 20;

constexpr struct {
  std::string_view path;
  const char *type, *text;
} PAGES[] = {
    {"/ip", TEXT, "127.0.0.1\n"},
    {"/seen", TEXT, "Thank you.\n"},
    {"/terms", HTML, "<h1>Terms</h1><p>Play for fun. Chips can't be exchanged for money.</p>"},
    {"/privacy", HTML, "<h1>Privacy</h1><p>All that is known of you stays on this machine.</p>"},
    {"/support", HTML, "<h1>Support</h1><p>This is the test server. Nobody reads your letters.</p>"},
};

constexpr struct {
  std::string_view ending;
  const char* type;
} FILE_TYPES[] = {{".json", JSON}, {".txt", TEXT}, {".xml", "application/xml"}, {".png", "image/png"}};

// Endings are compared with their case, so "a.PNG" goes out as plain bytes.
const char* TypeOf(std::string_view file) {
  for (const auto& [ending, type] : FILE_TYPES) {
    if (file.ends_with(ending)) return type;
  }
  return "application/octet-stream";
}

// Statuses below 400 are a success. A 404 becomes a `ProtocolError` with a message, but keeps its
// body. An empty body gets no Content-Type.
HttpAnswer Answered(int status, std::string body = "", const char* type = JSON) {
  HttpAnswer answer{.outcome = HttpOutcome::Success, .status = status, .body = std::move(body)};
  if (!answer.body.empty()) answer.headers.Set("Content-Type", type);
  if (status < 400) return answer;
  answer.outcome = HttpOutcome::ProtocolError;
  answer.error = fmt::format("The server answered with status {}", status);
  return answer;
}

/// Ends the connections that have this port at one end, which the library has no way to do. `end` is
/// `getpeername` or `getsockname`.
void HangUp(decltype(getpeername) end, int port) {
  // The names in this folder are the descriptor numbers of this process. For those that aren't
  // sockets `end` fails, and they are passed over.
  for (const auto& file : std::filesystem::directory_iterator("/proc/self/fd")) {
    const int opened = std::stoi(file.path().filename());
    sockaddr_in address{};
    socklen_t size = sizeof address;
    // The port is stored in network byte order. `shutdown` wakes whoever waits on the socket but
    // leaves the descriptor open, because the library still owns it and closes it itself.
    if (!end(opened, reinterpret_cast<sockaddr*>(&address), &size) && ntohs(address.sin_port) == port)
      shutdown(opened, SHUT_RDWR);
  }
}

}  // namespace

struct TestServer::Inside {
  Inside(const std::filesystem::path& content, ServerSide::Settings settings)
      : content(content), casino(std::move(settings)) {}
  Fault TakeFault(const std::string& path);

  std::mutex oneAtATime;
  DataFolder content;
  ServerSide::Casino casino;
  std::vector<Fault> faults;
  httplib::Server server;
  std::thread listener;
};

// Takes the oldest fault whose path fits; an empty path fits every request. Without a fit it
// returns a default `Fault`, which changes nothing. The caller must hold the lock.
Fault TestServer::Inside::TakeFault(const std::string& path) {
  const auto found = std::ranges::find_if(faults, [&](auto& fault) { return path.ends_with(fault.path); });
  if (found == faults.end()) return {};
  const Fault fault = *found;
  // The copy above is made first, as this may erase the original. With `times` 2 the first hit
  // leaves 1 and the second removes the fault.
  if (--found->times <= 0) faults.erase(found);
  return fault;
}

TestServer::Reply TestServer::Answer(const HttpRequest& request) {
  const std::lock_guard lock(inside->oneAtATime);
  const std::string path = UrlParts::Parse(request.url).value_or(UrlParts()).path;
  const Fault fault = inside->TakeFault(path);
  // A refused or lost request doesn't reach `Serve`, so the casino stays as it was. With
  // `noAnswer` the work is done here, and only the answer is dropped below.
  HttpAnswer answer = fault.refusal || fault.noRequest ? Answered(fault.refusal) : Serve(request, path);
  if (fault.noRequest || fault.noAnswer) return {{.error = "The connection was lost"}, fault.delaySeconds};

  // Status and body are replaced separately: a status of 500 alone keeps the real body, a body
  // alone keeps the real status. Either way the answer is built anew, as JSON.
  if (fault.status || !fault.body.empty())
    answer =
        Answered(fault.status ? fault.status : answer.status, fault.body.empty() ? answer.body : fault.body);
  const std::time_t now = inside->casino.settings.now().UnixSeconds();
  answer.headers.Set("Date", fmt::format("{:%a, %d %b %Y %H:%M:%S GMT}", fmt::gmtime(now)));
  return {std::move(answer), fault.delaySeconds, fault.isSlow};
}

/// Pages and files are fetched with GET. The game's own requests are all POST, and name their real method.
HttpAnswer TestServer::Serve(const HttpRequest& request, const std::string& path) {
  for (const auto& page : PAGES) {
    if (path == page.path) return Answered(200, page.text, page.type);
  }
  if (path.starts_with(CONTENT)) {
    const std::string name = ServerSide::Unescaped(path.substr(CONTENT.size()));
    std::optional<std::string> file = inside->content.Read(name, LONGEST_FILE);
    if (!file) return Answered(404);
    if (name.starts_with(REMOTE_CONFIGURATION) && name.ends_with(".json")) {
      const DateTime tomorrow = inside->casino.settings.now() + TimeSpan::FromDays(1);
      // Filled in at each request, since the port may be known only after `Start` and tomorrow
      // moves with the casino's clock.
      file = Replace(*file, "{{server}}", Address());
      file = Replace(*file, "{{tomorrow}}", tomorrow.Text("yyyy-MM-dd'T'HH:mm:ss'Z'"));
    }
    return Answered(200, std::move(*file), TypeOf(name));
  }
  if (request.method != "POST") return Answered(404);
  // Without the prefix just the leading slash is cut, so "/blackjack/api/purchase/bundles" and
  // "/purchase/bundles" name the same operation.
  const std::size_t root = path.starts_with(API) ? API.size() : 1;
  const auto [status, body] = inside->casino.Do(request, path.substr(root), Address());
  return Answered(status, body.HasValue() ? body.Write() : "");
}

TestServer::TestServer(const std::filesystem::path& content, ServerSide::Settings settings)
    : inside(std::make_unique<Inside>(content, std::move(settings))) {
  if (!std::filesystem::is_directory(content))
    throw std::runtime_error("There is no folder " + content.string());
  auto& server = inside->server;
  // The library would share a taken port with its owner.
  server.set_socket_options([](socket_t socket) {
    // Lets a port be bound again while closed connections of an earlier run still linger.
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });
  // Connections are kept, as a real server would, each by a thread. A new one waits as long for its first
  // request, which the game may send only after a slow frame.
  server.set_tcp_nodelay(true).set_keep_alive_max_count(100).set_keep_alive_timeout(15);
  server.new_task_queue = [] { return new httplib::ThreadPool(32); };
  server.set_payload_max_length(LONGEST_REQUEST);
  const auto overTheNetwork = [this](const httplib::Request& arrived, httplib::Response& response) {
    HttpRequest request{.method = arrived.method, .url = Address() + arrived.target, .body = arrived.body};
    for (const auto& [name, value] : arrived.headers) request.headers.Add(name, value);
    auto [answer, delaySeconds, isSlow] = Answer(request);
    // `Answer` has released the lock by now, so a late answer doesn't hold up requests on other
    // connections.
    std::this_thread::sleep_for(std::chrono::duration<float>(delaySeconds));
    // The port of the caller's end tells this connection from the others. Looking at the peer
    // finds the server's socket even if the caller lives in the same process.
    if (answer.outcome == HttpOutcome::ConnectionError) return HangUp(getpeername, arrived.remote_port);
    response.status = answer.status;
    response.body = std::move(answer.body);
    for (const auto& [name, value] : answer.headers) response.set_header(name, value);
  };
  server.Get(".*", overTheNetwork).Post(".*", overTheNetwork);
}

TestServer::~TestServer() { Stop(); }

// Needs a `Stop` before it is called again, since assigning to a thread that is still joinable
// ends the program.
void TestServer::Start(int wanted) {
  auto& server = inside->server;
  const bool bound =
      wanted ? server.bind_to_port(HOST, wanted) : (wanted = server.bind_to_any_port(HOST)) > 0;
  if (!bound) throw std::runtime_error("Port " + std::to_string(wanted) + " is taken");
  // Set before the thread starts, because the handlers read it through `Address`.
  port = wanted;
  // Bound already, so a request that comes before the thread runs just waits.
  inside->listener = std::thread([&server] { server.listen_after_bind(); });
}

void TestServer::Stop() {
  // Makes a second call harmless, such as the one from the destructor, and also a call without any
  // `Start`.
  if (!inside->listener.joinable()) return;
  // A server told to stop before it listens would not hear it.
  while (!inside->server.is_running()) std::this_thread::yield();
  inside->server.stop();
  // A kept connection would hold up the end.
  HangUp(getsockname, port);
  inside->listener.join();
}

void TestServer::Fail(Fault fault) {
  const std::lock_guard lock(inside->oneAtATime);
  inside->faults.push_back(std::move(fault));
}

// `change` runs under the lock, which is not recursive: it must not call `Answer`, `Fail` or `Rig`
// itself, nor anything built on them.
void TestServer::Rig(const std::function<void(ServerSide::Casino&)>& change) {
  const std::lock_guard lock(inside->oneAtATime);
  change(inside->casino);
}

void TestServer::Welcome(ServerSide::Newcomer newcomer) {
  Rig([&](ServerSide::Casino& casino) { casino.settings.newcomer = std::move(newcomer); });
}

void TestServer::DealNext(std::string_view cards) {
  Rig([&](ServerSide::Casino& casino) { casino.The<ServerSide::RiggedDeals>().Add(cards); });
}

// Saves the account once `use` returns, even if it only read. If `use` throws, `Save` is not
// reached.
void TestServer::WithPlayer(const std::function<void(ServerSide::Player&)>& use) {
  Rig([&](ServerSide::Casino& casino) {
    ServerSide::Account account = casino.accounts.Open(casino.LastCaller());
    use(account.player);
    casino.accounts.Save(account);
  });
}

Decimal TestServer::Chips() {
  Decimal chips;
  WithPlayer([&](ServerSide::Player& player) { chips = player.credits; });
  return chips;
}

}  // namespace Velmora
