#pragma once
#include <filesystem>
#include <memory>
#include <string>

namespace Velmora {

/// The server that tests and local play talk to, on this machine only. It answers from threads of its own.
class TestServer {
 public:
  /// `content` is the folder that the packer filled; it is served below "/content/".
  explicit TestServer(const std::filesystem::path& content);
  ~TestServer();

  /// On a free port when none is given. Throws when the port is taken.
  void Start(int port = 0);
  void Stop();

  int Port() const { return port; }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(port); }

 private:
  struct Network;
  std::unique_ptr<Network> network;
  int port = 0;
};

}  // namespace Velmora
