#pragma once
#include <chrono>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "testserver/GameApi.h"

namespace Velmora {

/// What goes wrong with one request, on purpose.
struct Fault {
  std::string path = {};  ///< hits the next request whose path ends so; without it, the very next one
  int refusal = 0;        ///< does nothing, and answers this status
  int status = 0;         ///< does it, but answers this status
  std::string body = {};  ///< answers this, such as broken JSON
  bool noAnswer = false;  ///< does it, but the answer is lost
  std::chrono::milliseconds delay{0};
};

/// The server that tests and local play talk to, on this machine only. It answers from threads of its own.
class TestServer {
 public:
  /// `content` is the folder that the packer filled; it is served below "/content/".
  explicit TestServer(const std::filesystem::path& content, ServerSide::Settings settings = {});
  ~TestServer();

  /// On a free port when none is given. Throws when the port is taken.
  void Start(int port = 0);
  void Stop();

  int Port() const { return port; }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(port); }

  void Fail(Fault fault);
  /// The next deal begins with these cards, such as "AS TH": one for each seat with a bet, from the right,
  /// one for the dealer; again for each seat, and the dealer's hidden one; then what is drawn.
  void DealNext(std::string_view cards);

 private:
  struct Network;
  std::unique_ptr<Network> network;
  int port = 0;
};

}  // namespace Velmora
