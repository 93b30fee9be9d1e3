#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/web/HttpClient.h"
#include "testserver/Settings.h"

namespace Velmora {

namespace ServerSide {
class Casino;
class Player;
}  // namespace ServerSide

/// What goes wrong with a request, on purpose.
struct Fault {
  std::string path = {};   ///< hits the next request whose path ends so; without it, the very next one
  int refusal = 0;         ///< does nothing, and answers this status
  int status = 0;          ///< does it, but answers this status
  std::string body = {};   ///< answers this, such as broken JSON
  bool noRequest = false;  ///< does nothing: the request is lost on its way
  bool noAnswer = false;   ///< does it, but the answer is lost
  float delaySeconds = 0;  ///< does it at once, but the answer is late
  bool isSlow = false;     ///< a late answer comes bit by bit
  int times = 1;           ///< so many such requests in a row
};

/// The server that tests and local play talk to: over the network of this machine once it is started, or by
/// calling `Answer`.
class TestServer {
 public:
  /// `content` is the folder that the packer filled; it is served below "/content/".
  explicit TestServer(const std::filesystem::path& content, ServerSide::Settings settings = {});
  ~TestServer();

  /// Answers from threads of its own, on a free port when none is given. Throws when the port is taken.
  void Start(int port = 0);
  void Stop();
  int Port() const { return port; }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(port); }

  struct Reply {
    HttpAnswer answer;  ///< a connection error for what is lost
    float delaySeconds = 0;
    bool isSlow = false;
  };
  Reply Answer(const HttpRequest& request);

  void Fail(Fault fault);
  /// What the players get who register from now on.
  void Welcome(ServerSide::Newcomer newcomer);
  /// The next deal begins with these cards, such as "AS TH": one for each seat with a bet, from the right,
  /// one for the dealer; again for each seat, and the dealer's hidden one; then what is drawn. Several calls
  /// rig several deals.
  void DealNext(std::string_view cards);
  /// For the rigging of other areas: `server.Rig([](Casino& casino) { casino.The<RiggedSpins>() ... })`.
  void Rig(const std::function<void(ServerSide::Casino&)>& change);
  /// Reads or changes what is kept of the player who called last. The game hears of it with its next answer.
  void WithPlayer(const std::function<void(ServerSide::Player&)>& use);
  /// His, as the server has them.
  Decimal Chips();

 private:
  struct Inside;
  HttpAnswer Serve(const HttpRequest& request, const std::string& path);

  std::unique_ptr<Inside> inside;
  int port = 18470;
};

}  // namespace Velmora
